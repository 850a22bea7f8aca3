// A table whose cells the user edits in place: texts, boxes to tick, and choices.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "windows/CWnd.h"

struct GridColumn {
  enum class Kind { text, editedText, checkBox, choice };

  /// Without titles in all columns there is no header.
  std::string title;
  Kind kind = Kind::text;
  /// 0: the column takes what the others leave.
  int width = 0;
  /// What a cell of a choice offers; asked each time it opens.
  std::function<std::vector<std::string>(int row)> choices = {};
};

struct GridCell {
  std::string text;
  /// Of a box to tick. A negative one shows no box.
  int state = 0;
  std::string icon = {};

  friend bool operator==(const GridCell&, const GridCell&) = default;
};

struct NMGRID {
  int column = -1;
  int row = -1;
  /// Of GRN_KEYDOWN.
  int key = 0;
};
constexpr NotificationWith<NMGRID> GRN_SELCHANGED{1030};
constexpr NotificationWith<NMGRID> GRN_DBLCLK{1040};
/// The user has edited, ticked or chosen.
constexpr NotificationWith<NMGRID> GRN_CELLCHANGED{1041};
/// While no cell is edited. Refusing keeps the key from the table.
constexpr NotificationWith<NMGRID> GRN_KEYDOWN{1038};

/// Changes by the program tell nobody.
class WCtrlContainerList : public CWnd {
 public:
  void AddColumns(const std::vector<GridColumn>& columns);

  void AppendRows(int count = 1) { InsertRow(GetRowCount(), count); }
  void InsertRow(int row, int count = 1);
  void RemoveRow(int row);
  void ResetContents();
  int GetRowCount() const;

  void SetCell(int column, int row, const GridCell& cell);
  GridCell GetCell(int column, int row) const;

  void SetCurrentSelection(int column, int row);
  int currentColumn() const;
  /// -1 when none is chosen.
  int currentRow() const;
  std::vector<int> selectedRows() const;

  void BeginEdit(int column, int row);
  /// Takes what is being typed.
  void EndEdit();

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
