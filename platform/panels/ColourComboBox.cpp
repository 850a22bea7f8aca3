#include "panels/ColourComboBox.h"

#include "base/Strings.h"
#include "panels/ColourDialog.h"
#include "panels/ColourNames.h"
#include "panels/Palettes.h"
#include "panels/Swatch.h"
#include "windows/controls/CComboBox.h"

namespace panels {

namespace {

enum Place { present, other, firstOffered };

}  // namespace

ColourComboBox::ColourComboBox(CComboBox& box, bool offersNone) : box_(box) {
  box.AddString("");
  box.SetItemIcon(box.AddString(loadString("colour.other")), "colours");
  if (offersNone) offered_.emplace_back();
  for (const colour::PaletteEntry& entry : OpenPalette::standard().content().entries) {
    offered_.push_back(entry.colour);
  }
  for (const colour::Colour& colour : offered_) {
    box.SetItemBitmap(box.AddString(nameOf(colour)), swatches::ofColour(colour));
  }
}

void ColourComboBox::show(const colour::Colour& colour) {
  if (std::exchange(shown_, colour) != colour) {
    box_.DeleteString(present);
    box_.InsertString(present, nameOf(colour));
    box_.SetItemBitmap(present, swatches::ofColour(colour));
  }
  box_.SetCurSel(present);
}

std::optional<colour::Colour> ColourComboBox::chosen() const {
  const int place = box_.GetCurSel();
  if (place >= firstOffered) return offered_[place - firstOffered];
  if (place != other) return shown_;
  ColourDialog dialog(shown_.value_or(colour::Colour()));
  return dialog.DoModal() == IDOK ? std::optional(dialog.colour) : std::nullopt;
}

}  // namespace panels
