// Makes a combo box of a dialog one for colours: the present one, "Other colour…" and the default
// palette.
#pragma once

#include <optional>
#include <vector>

#include "colour/Colour.h"

class CComboBox;

namespace panels {

class ColourComboBox {
 public:
  ColourComboBox(CComboBox& box, bool offersNone);

  void show(const colour::Colour& colour);
  /// After CBN_SELENDOK. It may open the dialog for colours; none when the user leaves that.
  std::optional<colour::Colour> chosen() const;

 private:
  CComboBox& box_;
  std::vector<colour::Colour> offered_;
  std::optional<colour::Colour> shown_;
};

}  // namespace panels
