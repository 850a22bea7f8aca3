// One colour: by pointing, by its components in any of the usual models, or from a palette.
#pragma once

#include "colour/WClrPaletteMgr.h"
#include "panels/BoundPage.h"
#include "panels/ColourField.h"
#include "panels/SwatchGrid.h"

namespace panels {

class ColourPage : public BoundPage {
 public:
  /// No colour begins as black.
  explicit ColourPage(const colour::Colour& before);

  const colour::Colour& colour() const { return colour_; }

 protected:
  void bind() override;
  void showRest() override;

 private:
  /// The colour in the model that is shown.
  colour::Colour components() const;
  void bindComponent(int component);
  void bindPalettes();
  void addToPalette();

  const colour::Colour before_;
  colour::Colour colour_;
  /// The place of the model in the list.
  int model_ = 0;
  std::vector<WClrPaletteMgr::Known> palettes_;
  int palette_ = 0;
  ColourField field_;
  SwatchGrid swatches_;
};

}  // namespace panels
