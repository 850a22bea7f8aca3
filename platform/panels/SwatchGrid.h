// Colours side by side, to choose from with the mouse or the arrow keys. Where there is no room
// for all, the last cell is an arrow that turns to the next ones.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "colour/Palette.h"
#include "panels/ColourUser.h"
#include "windows/CWnd.h"

namespace panels {

class SwatchGrid : public CWnd {
 public:
  static constexpr int cell = 20;

  ~SwatchGrid() override { endDrag(); }

  /// Colours can be dragged out of the grid; null where they cannot. Not owned.
  ColourUser* user = nullptr;
  /// That on which a button went down.
  const std::optional<colour::Colour>& held() const { return held_; }

  /// The user has gone to another colour.
  std::function<void(int place)> onChoose;
  /// The pointer has come to another; -1 for none.
  std::function<void(int place)> onPoint;
  /// He has let the button go over the chosen one.
  std::function<void()> onClick;
  /// After a colour was held, unless it was dragged away.
  std::function<void()> onRelease;
  /// He has double-clicked the chosen one.
  std::function<void()> onOpen;
  /// He drags it to another place; without this, colours stay where they are.
  std::function<void(int place)> onMove;

  void setEntries(std::vector<colour::PaletteEntry> entries);
  const std::vector<colour::PaletteEntry>& entries() const { return entries_; }
  /// -1 for none.
  int chosen() const { return chosen_; }
  /// Brings it into sight, and tells nobody.
  void setChosen(int place);
  std::string nameAt(int place) const;
  /// Empty for one that is out of sight.
  PixelRect cellOf(int place) const;

  bool PreTranslateMessage(MSG& message) override;

 protected:
  const MessageMap& GetMessageMap() const override;
  /// -1 beside the colours.
  int placeAt(PixelPoint point) const;
  virtual bool marksChosen() const { return true; }
  virtual std::string tipOf(int place) const { return nameAt(place); }
  /// The pointer has come to another colour; -1 for none.
  virtual void pointAt(int place);

  LRESULT OnLButtonDown(WPARAM keys, LPARAM point);
  LRESULT OnMouseMove(WPARAM keys, LPARAM point);
  LRESULT OnKeyDown(WPARAM key);

  bool isDragged() const { return isDragged_; }
  enum class Drop { none, onSwatches, away };
  /// Ends what began when a button went down.
  Drop letGo(PixelPoint point, bool isForOutline);

 private:
  int count() const { return int(entries_.size()); }
  int columns() const;
  int rows() const;
  /// How many colours are seen at once.
  int room() const;
  bool hasMore() const { return count() > columns() * rows(); }
  PixelRect rectOf(int cellNumber) const;
  void scrollTo(int first);
  void choose(int place);
  void OnPaint();
  void endDrag();

  std::vector<colour::PaletteEntry> entries_;
  int first_ = 0;
  int chosen_ = -1;
  int pointed_ = -1;
  std::optional<colour::Colour> held_;
  /// It has left the grid since.
  bool isDragged_ = false;
};

}  // namespace panels
