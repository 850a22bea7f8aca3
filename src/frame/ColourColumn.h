// The colours at the right edge of the main window: a click fills the selected objects, the right
// button colours their outlines.
#pragma once

#include "colour/Colour.h"
#include "windows/CWnd.h"

class ColourColumn : public CWnd {
 public:
  static constexpr int width = 24;

 protected:
  const MessageMap& GetMessageMap() const override;

  void OnPaint();
  void OnSize();
  LRESULT OnFill(WPARAM keys, LPARAM place);
  LRESULT OnOutline(WPARAM keys, LPARAM place);
  LRESULT OnMouseWheel(WPARAM wheel, LPARAM place);
  LRESULT OnMouseMove(WPARAM keys, LPARAM place);

 private:
  int colourCount() const;
  /// The first one is no colour.
  colour::Colour colourAt(int index) const;
  std::string nameAt(int index) const;
  /// -1 beside the colours; the count for the arrow below them.
  int indexAt(PixelPoint place) const;
  bool hasMore() const;
  int shownCount() const;
  void scroll(int colours);

  int first_ = 0;
  int pointed_ = -1;
};
