/*
 * Makes a combo box hold a single entry, the name and swatch of the present colour, and opens a
 * palette instead of its list. If the user asks there for another colour, a full dialog follows.
 */
#include "panels/ColourComboBox.h"

#include "base/Strings.h"
#include "names/texts/status.h"
#include "panels/ColourDialog.h"
#include "panels/ColourNames.h"
#include "panels/ColourPopUp.h"
#include "panels/Swatch.h"
#include "windows/controls/CComboBox.h"

namespace panels {

ColourComboBox::ColourComboBox(CComboBox& box, bool offersNone)
    : box_(box), offersNone_(offersNone) {
  box.LeaveOpeningToOwner();
}

void ColourComboBox::show(const colour::Colour& colour) {
  // shown_ is empty at first, so the first colour is written in any case; later the entry is
  // rebuilt only for a different one.
  if (std::exchange(shown_, colour) == colour) return;
  box_.ResetContent();
  box_.SetItemBitmap(box_.AddString(nameOf(colour)), swatches::ofColour(colour));
  box_.SetCurSel(0);
}

std::optional<colour::Colour> ColourComboBox::choose() const {
  return askForColour(*box_.GetParent(), box_.GetWindowRect(), shown_.value_or(colour::Colour()),
                      offersNone_);
}

std::optional<colour::Colour> askForColour(CWnd& parent, const PixelRect& place,
                                           const colour::Colour& present, bool offersNone) {
  const ColourAnswer answer =
      popUpColours(parent, place, {present, offersNone, loadString(texts::colourOther)});
  if (!answer.wantsOther) return answer.colour;
  ColourDialog dialog(present);
  // Cancel gives no colour, which tells the caller to leave its value alone.
  return dialog.DoModal() == IDOK ? std::optional(dialog.colour) : std::nullopt;
}

}  // namespace panels
