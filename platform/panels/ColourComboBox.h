// Makes a combo box of a dialog one for colours: it shows the present one, and opens a palette.
#pragma once

#include <optional>

#include "colour/Colour.h"

class CComboBox;
class CWnd;
struct PixelRect;

namespace panels {

/// Opens a palette below a place on the screen. None when the user thinks better of it.
std::optional<colour::Colour> askForColour(CWnd& parent, const PixelRect& place,
                                           const colour::Colour& present, bool offersNone);

class ColourComboBox {
 public:
  ColourComboBox(CComboBox& box, bool offersNone);

  void show(const colour::Colour& colour);
  /// At CBN_DROPDOWN.
  std::optional<colour::Colour> choose() const;

 private:
  CComboBox& box_;
  bool offersNone_;
  std::optional<colour::Colour> shown_;
};

}  // namespace panels
