/*
 * Shows the swatches of a palette in a pop-up and returns what the user picked there. Choosing or
 * pointing only changes the name that is shown; a click on a swatch goes through OnOK, which
 * copies the chosen swatch into the answer. The button for other colours sets its own flag
 * instead. Each of these ends sets isDone, the condition that popUpColours hands to trackPopUp
 * before it reads the answer.
 */
#include "panels/ColourPopUp.h"

#include "names/dialogs/ColourPopUp.h"
#include "panels/BoundPage.h"
#include "panels/ColourNames.h"
#include "panels/PaletteChooser.h"
#include "windows/controls/CComboBox.h"
#include "windows/dialogs/PopUp.h"

namespace panels {

namespace {

using enum dialogs::ColourPopUp::Control;

class ColourPopUp : public BoundPage {
 public:
  static constexpr int layout = dialogs::colourPopUp;

  explicit ColourPopUp(const ColourOffer& offer)
      : BoundPage(layout), offer_(offer), palettes_(offer.present, offer.offersNone) {}

  ColourAnswer answer;
  bool isDone = false;

 protected:
  void bind() override {
    palettes_.attach(*this, grid, *GetDlgItem<CComboBox>(paletteList));
    palettes_.swatches.onChoose = [this](int) { show(); };
    palettes_.swatches.onPoint = [this](int place) { name(place); };
    palettes_.swatches.onClick = [this] { OnOK(); };
    bindChoice(
        paletteList, [this] { return palettes_.place(); },
        [this](int place) {
          // Another palette has other swatches, so the present colour has to be looked for and
          // marked anew.
          palettes_.showPalette(place);
          palettes_.mark(offer_.present);
        });
    palettes_.mark(offer_.present);
    SetDlgItemText(otherButton, offer_.other);
    bindButton(otherButton, [this] { answer.wantsOther = isDone = true; });
  }

  void showRest() override { name(-1); }

  void OnOK() override {
    const SwatchGrid& swatches = palettes_.swatches;
    // With no swatch chosen the answer keeps its empty colour, though the pop-up still ends.
    if (swatches.chosen() >= 0) answer.colour = swatches.entries()[swatches.chosen()].colour;
    isDone = true;
  }
  void OnCancel() override { isDone = true; }

 private:
  /// The colour that is pointed at, or else the chosen one.
  void name(int pointed) {
    const int place = pointed >= 0 ? pointed : palettes_.swatches.chosen();
    SetDlgItemText(nameLabel,
                   place >= 0 ? palettes_.swatches.nameAt(place) : nameOf(offer_.present));
  }

  // Only a reference: the offer has to outlive the page, as it does within popUpColours.
  const ColourOffer& offer_;
  PaletteChooser palettes_;
};

}  // namespace

ColourAnswer popUpColours(CWnd& owner, const PixelRect& below, const ColourOffer& offer) {
  ColourPopUp page(offer);
  if (page.Create(ColourPopUp::layout, &owner)) {
    trackPopUp(page, below, [&page] { return page.isDone; });
  }
  return page.answer;
}

}  // namespace panels
