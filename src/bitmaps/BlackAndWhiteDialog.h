// Asks how a bitmap becomes black and white.
#pragma once

#include "module/bitmaps/ColourModeDialog.h"

class BlackAndWhiteDialog : public ColourModeDialog {
 public:
  explicit BlackAndWhiteDialog(raster::ImagePtr image);

  raster::ColourMode mode() const override;

 protected:
  void bind() override;
  void showRest() override;
  void OnOK() override;

 private:
  bool isDiffused() const;
  bool isHalftone() const;

  /// The place in the list.
  int method_ = 0;
  int threshold_;
  int strength_;
  int dot_;
  int angle_;
  int distance_;
};
