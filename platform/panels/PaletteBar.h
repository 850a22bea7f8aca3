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

/// Who does it.
class ColourUser {
 public:
  virtual ~ColourUser() = default;

  virtual void use(const ColourUse& use) = 0;
  /// The colour is dragged over a place. False where it cannot be let go.
  virtual bool dragOver(const ColourUse& use) = 0;
  /// After every drag, whether the colour was used or not.
  virtual void endDrag() = 0;
};

class PaletteBar : public SwatchGrid {
 public:
  static constexpr int width = 24;

  PaletteBar(OpenPalette palette, ColourUser& user);
  ~PaletteBar() override { endDrag(); }

  const OpenPalette& palette() const { return palette_; }
  /// After the palette or the colour settings have changed.
  void refresh();

  bool PreTranslateMessage(MSG& message) override;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool marksChosen() const override { return HasFocus(); }
  std::string tipOf(int place) const override;
  void pointAt(int place) override;

 private:
  LRESULT OnButtonDown(WPARAM keys, LPARAM point);
  LRESULT OnMouseMove(WPARAM keys, LPARAM point);
  LRESULT OnKeyDown(WPARAM key);
  void release(PixelPoint point, bool isForOutline);
  void endDrag();

  OpenPalette palette_;
  ColourUser& user_;
  /// The colour on which a button went down.
  std::optional<colour::Colour> held_;
  /// It has left the bar since.
  bool isDragged_ = false;
};

}  // namespace panels
