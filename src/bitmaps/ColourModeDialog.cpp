/*
 * Shows the picture as the chosen mode would make it: the view gets a function that converts parts
 * with modeOfParts(), or gives null on failure, and showRest() makes it look again.
 */
#include "module/bitmaps/ColourModeDialog.h"

#include "names/dialogs/BlackAndWhite.h"
#include "panels/Swatch.h"

bool ColourModeDialog::OnInitDialog() {
  // All these dialogs have the picture under one id.
  view_.SubclassDlgItem(dialogs::BlackAndWhite::preview, *this);
  const bool takesFocus = BoundPage::OnInitDialog();
  const auto look = [this](const raster::ImagePtr& part) {
    const auto changed = raster::inMode(*part, modeOfParts(), swatches::conversion());
    return changed ? *changed : nullptr;
  };
  view_.setImage(image_, look, std::holds_alternative<raster::BlackAndWhite>(mode()));
  return takesFocus;
}

void ColourModeDialog::showRest() {
  view_.lookAgain();
}
