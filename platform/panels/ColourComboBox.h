// Makes a combo box of a dialog one for colours: it shows the present one, and opens a palette.
#pragma once

#include <optional>

#include "colour/Colour.h"

class CComboBox;

namespace panels {

class ColourComboBox {
 public:
  ColourComboBox(CComboBox& box, bool offersNone);

  void show(const colour::Colour& colour);
  /// At CBN_DROPDOWN. None when the user thinks better of it.
  std::optional<colour::Colour> choose() const;

 private:
  CComboBox& box_;
  bool offersNone_;
  std::optional<colour::Colour> shown_;
};

}  // namespace panels
