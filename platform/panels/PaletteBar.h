// A palette at the edge of the main window. A click or Enter fills, the right button or Shift+Enter
// colours the outline; a colour can also be dragged onto an object.
#pragma once

#include "panels/Palettes.h"
#include "panels/SwatchGrid.h"

namespace panels {

/// What the user wants done with a colour of a palette; no colour takes fill or outline away.
struct ColourUse {
  colour::Colour colour;
  bool isForOutline = false;
  /// Where on the screen it was dragged to; none for what is selected.
  std::optional<PixelPoint> at;
};

class PaletteBar : public SwatchGrid {
 public:
  static constexpr int width = 24;

  PaletteBar(OpenPalette palette, std::function<void(const ColourUse&)> use);

  const OpenPalette& palette() const { return palette_; }
  /// After the palette or the colour settings have changed.
  void refresh();

 protected:
  const MessageMap& GetMessageMap() const override;
  bool marksChosen() const override { return HasFocus(); }
  std::string tipOf(int place) const override;

 private:
  LRESULT OnButtonDown(WPARAM keys, LPARAM point);
  void release(PixelPoint point, bool isForOutline);

  OpenPalette palette_;
  std::function<void(const ColourUse&)> use_;
  /// The colour on which a button went down; -1 for none.
  int held_ = -1;
};

}  // namespace panels
