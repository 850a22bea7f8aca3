// A palette at the edge of the main window. A click or Enter fills, the right button or Shift+Enter
// colours the outline; a colour can also be dragged onto an object.
#pragma once

#include "panels/Palettes.h"
#include "panels/SwatchGrid.h"

namespace panels {

class PaletteBar : public SwatchGrid {
 public:
  static constexpr int width = 24;

  PaletteBar(OpenPalette palette, ColourUser& user);

  const OpenPalette& palette() const { return palette_; }
  /// After the palette or the colour settings have changed.
  void refresh();

 protected:
  const MessageMap& GetMessageMap() const override;
  bool marksChosen() const override { return HasFocus(); }
  std::string tipOf(int place) const override;
  void pointAt(int place) override;

 private:
  LRESULT OnKeyDown(WPARAM key);
  void release(PixelPoint point, bool isForOutline);

  OpenPalette palette_;
};

}  // namespace panels
