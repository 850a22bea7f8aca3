// Asks to which colours a bitmap is limited.
#pragma once

#include "module/bitmaps/ColourModeDialog.h"
#include "raster/effects/ConversionPalette.h"

class PalettedDialog : public ColourModeDialog {
 public:
  explicit PalettedDialog(raster::ImagePtr image);

  raster::ColourMode mode() const override;
  raster::ColourMode modeOfParts() const override;

 protected:
  void bind() override;
  void showRest() override;
  void OnOK() override;

 private:
  bool isDiffused() const;
  void makePalette();

  raster::effects::PaletteOptions options_;
  raster::Favourite favourite_{.colour = {255, 255, 255}, .importance = 500};
  bool prefers_ = false;
  int dither_ = 0;
  int strength_ = 100;
  /// Small enough to count its colours while the user chooses.
  raster::ImagePtr sample_;
  raster::PalettePtr palette_;
};
