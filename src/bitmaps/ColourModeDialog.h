// What the dialogs that change the colours of a bitmap share: they show what becomes of it, at any
// zoom.
#pragma once

#include "panels/BoundPage.h"
#include "panels/PictureView.h"
#include "raster/ColourMode.h"

class ColourModeDialog : public panels::BoundPage {
 public:
  /// What the user wants.
  virtual raster::ColourMode mode() const = 0;
  /// The same for parts of the picture, which say little of the whole.
  virtual raster::ColourMode modeOfParts() const { return mode(); }

 protected:
  ColourModeDialog(int templateId, raster::ImagePtr image)
      : BoundPage(templateId), image_(std::move(image)) {}

  const raster::Image& image() const { return *image_; }
  bool OnInitDialog() override;
  void showRest() override;

 private:
  raster::ImagePtr image_;
  panels::PictureView view_;
};
