// Asks for the inks with which a bitmap is printed, and how much of each its greys get.
#pragma once

#include "module/bitmaps/ColourModeDialog.h"
#include "panels/CurveEditor.h"

/// Begins with the inks that the bitmap has.
class DuotoneDialog : public ColourModeDialog {
 public:
  explicit DuotoneDialog(const raster::ImagePtr& image);

  raster::ColourMode mode() const override { return duotone_; }

 protected:
  void bind() override;
  void showRest() override;

 private:
  raster::Duotone::Ink& ink() { return duotone_.inks[std::size_t(shownInk_)]; }
  std::array<int, 4>& overprintInks() { return duotone_.overprints[std::size_t(shownOverprint_)]; }
  void bindFiles();
  void bindOverprints();

  raster::Duotone duotone_;
  int shownInk_ = 0;
  int shownOverprint_ = 0;
  panels::CurveEditor curve_;
};
