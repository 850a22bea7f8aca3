// The characters of a font in cells. One is chosen with the mouse or the arrow keys, and can be
// dragged away.
#pragma once

#include <functional>

#include "module/characters/SymbolInfo.h"
#include "windows/CWnd.h"

class InsertCharGrid : public CWnd {
 public:
  /// Outlives it.
  explicit InsertCharGrid(SYMBOLINFO& info) : info_(info) {}

  std::function<void()> onChoose;
  /// The chosen one was double-clicked, or Enter was pressed.
  std::function<void()> onInsert;
  /// The mouse carries the chosen one out of the grid, to a place on the screen.
  std::function<void(PixelPoint place)> onDrag;
  std::function<void()> onScroll;

  int columns() const;
  int rows() const;
  /// Of all characters.
  int allRows() const;
  int firstRow() const { return first_ / columns(); }
  void scrollTo(int row);
  /// Brings the chosen one into sight.
  void showChosen();
  /// The place of the character there; -1 beside them.
  int InsertCharHitTest(PixelPoint point) const;
  PixelRect cellOf(int place) const;

 protected:
  const MessageMap& GetMessageMap() const override;

 private:
  int cell() const;
  void choose(int place);
  void OnPaint();
  LRESULT OnKeyDown(WPARAM key);

  SYMBOLINFO& info_;
  int first_ = 0;
  bool isHeld_ = false;
};
