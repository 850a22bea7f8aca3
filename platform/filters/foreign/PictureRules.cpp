/*
 * Fits pictures to a printer on their way to the next port. Each falls under one of three limits
 * by its kind, and is brought to the wanted colours before it loses pixels. Results are kept by
 * picture and width, so that the same pair is not worked out twice; the matrix passes through
 * unchanged. A conversion that fails ends in an exception.
 */
#include "filters/foreign/PictureRules.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "raster/Convert.h"
#include "raster/Transform.h"

namespace foreign {

namespace {

using raster::ImagePtr;
using raster::Kind;

ImagePtr made(const Outcome<ImagePtr>& image) {
  if (!image) throw std::runtime_error(image.reason());
  return *image;
}

}  // namespace

bool hasInkedDots(const raster::Image& image) {
  if (image.kind() != Kind::deviceN || image.planes() != 2) return false;
  for (int y = 0; y < image.height(); ++y) {
    const std::uint8_t* dot = image.row(y);
    // Only 255 with 0, or 0 with 255, passes. A dot without any ink, 0 and 0, fails just as a half
    // tone does.
    for (int x = 0; x < image.width(); ++x, dot += 2)
      if ((dot[0] != 0 && dot[0] != 255) || dot[0] + dot[1] != 255) return false;
  }
  return true;
}

void RuledPictures::picture(const Picture& picture) {
  if (!picture.image) return;
  const raster::Image& image = *picture.image;
  const bool isBlackWhite = image.kind() == Kind::blackWhite;
  const bool isGrey = image.kind() == Kind::grey || image.kind() == Kind::grey16;
  const bool hasDots = isBlackWhite || hasInkedDots(image);
  const bool hasOneInk = isGrey || (image.kind() == Kind::deviceN && image.planes() == 1);
  const PictureRules::Limit& most = hasDots     ? rules_.blackWhite
                                    : hasOneInk ? rules_.grey
                                                : rules_.colour;
  // As wide as it lies on the page, however it is turned.
  const double inches = std::hypot(picture.matrix.a, picture.matrix.d) / unitsPerInch;
  int width = image.width();
  // Pixels are taken away, never added: 2 inches at 300 to the inch leave 600 of 1000, but all of
  // 400.
  if (most.isOn) width = std::clamp(int(std::ceil(inches * most.perInch)), 1, width);
  ImagePtr& result = made_[{picture.image, width}];
  if (!result) {
    result = picture.image;
    // Inks of a picture's own are not told in colours, but in greys.
    const bool hasInks = image.isDuotone() || image.kind() == Kind::deviceN;
    const bool becomesGrey = rules_.colours == PictureRules::Colours::grey && !isGrey;
    const bool becomesRgb = rules_.colours == PictureRules::Colours::rgb && !isGrey && !hasInks;
    if (!isBlackWhite && (becomesGrey || becomesRgb))
      result = made(raster::converted(image, becomesGrey ? Kind::grey : Kind::rgb, *colours_));
    // Places in a palette have nothing between them.
    if (width < image.width() && result->kind() == Kind::palette && !hasInks)
      result = made(raster::converted(*result, Kind::rgb, *colours_));
    if (width < image.width()) {
      // The sides keep their proportion: 1000 by 500 at a width of 600 becomes 300 high. Very flat
      // pictures keep one row.
      const int height = std::max(
          1, int(std::lround(double(image.height()) * width / std::max(image.width(), 1))));
      // Smooth scaling would put half tones between dots that are wholly on or off.
      result = made(raster::resized(
          *result, {width, height},
          hasDots || image.isDuotone() ? raster::Scaling::nearest : raster::Scaling::smooth));
    }
  }
  to_.picture({result, picture.matrix, picture.isSmooth});
}

}  // namespace foreign
