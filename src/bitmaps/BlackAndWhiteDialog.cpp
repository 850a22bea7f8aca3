/*
 * Asks for one of seven ways to turn a bitmap black and white: six dithers or, after them, a
 * halftone. The constructor begins with the usual values, lets the kept ones replace them and
 * limits those that choose from a list. The controls then work on these fields, showRest enables
 * the ones that the method uses, and mode builds the answer from them. Settings are kept on OK
 * only.
 */
#include "module/bitmaps/BlackAndWhiteDialog.h"

#include "module/bitmaps/KeptSettings.h"
#include "names/dialogs/BlackAndWhite.h"
#include "names/texts/bitmap-pixels.h"

using enum dialogs::BlackAndWhite::Control;
using raster::Dither;

namespace {

/// In the order of the list. After them comes the halftone.
constexpr Dither dithers[] = {Dither::none,   Dither::ordered, Dither::floydSteinberg,
                              Dither::jarvis, Dither::stucki,  Dither::scattered};
constexpr const char* kept = "BlackAndWhite";

}  // namespace

BlackAndWhiteDialog::BlackAndWhiteDialog(raster::ImagePtr image)
    : ColourModeDialog(dialogs::blackAndWhite, std::move(image)),
      threshold_(raster::Reduction().threshold),
      strength_(raster::Reduction().strength),
      dot_(int(raster::Halftone().dot)),
      angle_(raster::Halftone().angle),
      distance_(raster::Halftone().distance) {
  KeptSettings(kept).read({&method_, &threshold_, &strength_, &dot_, &angle_, &distance_});
  // The upper limit is 6 and not 5, because the place after the last dither means the halftone. A
  // kept 9 becomes 6, and a kept -1 becomes 0.
  method_ = std::clamp(method_, 0, int(std::size(dithers)));
  dot_ = std::clamp(dot_, 0, int(raster::Dot::cross));
}

bool BlackAndWhiteDialog::isDiffused() const {
  // Places 2 to 4 are floydSteinberg, jarvis and stucki, so this depends on the order of dithers.
  return method_ >= 2 && method_ <= 4;
}

bool BlackAndWhiteDialog::isHalftone() const {
  return method_ == std::ssize(dithers);
}

raster::ColourMode BlackAndWhiteDialog::mode() const {
  raster::BlackAndWhite how;
  if (isHalftone()) {
    how.halftone = {.dot = raster::Dot(dot_), .angle = angle_, .distance = distance_};
  } else {
    // What can't be set here is as usual.
    how.reduction.dither = dithers[method_];
    if (isDiffused()) how.reduction.strength = strength_;
    if (method_ == 0) how.reduction.threshold = threshold_;
  }
  return how;
}

void BlackAndWhiteDialog::bind() {
  // One text for each entry of dithers, in the same order, then the halftone. A new dither needs
  // its text at the same place here.
  bindChoice(
      method,
      {texts::bitmapLineArt, texts::bitmapOrdered, texts::bitmapDiffused,
       texts::bitmapDiffusedWidely, texts::bitmapDiffusedSharply, texts::bitmapScattered,
       texts::bitmapHalftone},
      [this] { return method_; }, [this](int place) { method_ = place; });
  bindChoice(
      dotShape,
      {texts::bitmapDotSquare, texts::bitmapDotRound, texts::bitmapDotLine, texts::bitmapDotCross},
      [this] { return dot_; }, [this](int place) { dot_ = place; });
  bindWhole(threshold, 0, 255, threshold_);
  bindWhole(strength, 1, 100, strength_);
  bindWhole(dotAngle, 0, 360, angle_);
  bindWhole(dotDistance, 1, 100, distance_);
}

void BlackAndWhiteDialog::showRest() {
  enableItem(threshold, method_ == 0);
  enableItem(strength, isDiffused());
  for (const int id : {dotShape, dotAngle, dotDistance}) enableItem(id, isHalftone());
  ColourModeDialog::showRest();
}

void BlackAndWhiteDialog::OnOK() {
  ColourModeDialog::OnOK();
  KeptSettings(kept).write({method_, threshold_, strength_, dot_, angle_, distance_});
}
