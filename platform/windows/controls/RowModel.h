// What a tree or a table shows. The control asks only for the rows that are in sight, and for the
// order of those in branches that are open: 100,000 rows cost little more than 50.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "surface/Bitmap.h"

/// Names a row for as long as it is there, wherever it moves: the number of an object, of a step.
using RowId = std::uint64_t;
/// Holds the outermost rows.
constexpr RowId topRow = ~RowId(0);

struct RowCell {
  std::string text;
  std::string icon = {};
  /// In place of the icon, such as a colour.
  CBitmap picture = {};
  bool isBold = false;
  bool isItalic = false;
  bool isFaint = false;
  /// In the colour of what is chosen.
  bool isAccented = false;
  bool isEditable = false;
  /// What the user edits, where that is not the text.
  std::optional<std::string> edited = {};
  /// What is offered to him there; he may type something else.
  std::vector<std::string> choices = {};
  /// The end of a name that stays when the user types another.
  std::string ending = {};
  /// A click tells RWN_BUTTON and chooses nothing.
  bool isButton = false;
  /// With a box to tick: whether it is.
  std::optional<bool> tick = {};
};

class RowModel {
 public:
  virtual ~RowModel() = default;

  /// In their order; none for a row that has gone.
  virtual std::vector<RowId> rowsIn(RowId parent) const = 0;
  virtual RowCell cell(RowId row, int column) const = 0;
  /// Of sheets, at the start of the row; empty for its number.
  virtual std::string title(RowId /*row*/) const { return {}; }
  /// The arrow keys step over the others.
  virtual bool canChoose(RowId /*row*/) const { return true; }

  /// What appears beside the pointer that rests on the row; without it, a text that is cut off.
  virtual std::string tip(RowId /*row*/) const { return {}; }

  /// The user finds a row by typing how its name begins. In other lists letters are keys of
  /// commands.
  virtual bool isSearchable() const { return false; }
  /// Asked of many rows then.
  virtual std::string searchName(RowId row) const { return cell(row, 0).text; }

  /// The column of the current row that typing begins to edit; in other lists letters are keys of
  /// commands.
  virtual std::optional<int> typedColumn() const { return {}; }

  // Of trees.
  /// Shows the sign that opens the row.
  virtual bool hasRows(RowId /*row*/) const { return false; }
  virtual RowId parentOf(RowId /*row*/) const { return topRow; }

  /// The user has typed something or ticked a box: the control shows what the model says
  /// afterwards.
  virtual void edit(RowId /*row*/, int /*column*/, const std::string& /*text*/) {}
  virtual void tick(RowId /*row*/, int /*column*/, bool /*on*/) {}
};
