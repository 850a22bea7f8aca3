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

void RuledPictures::picture(const Picture& picture) {
  if (!picture.image) return;
  const raster::Image& image = *picture.image;
  const bool isBlackWhite = image.kind() == Kind::blackWhite;
  const bool isGrey = image.kind() == Kind::grey || image.kind() == Kind::grey16;
  const PictureRules::Limit& most = isBlackWhite ? rules_.blackWhite
                                    : isGrey     ? rules_.grey
                                                 : rules_.colour;
  // As wide as it lies on the page, however it is turned.
  const double inches = std::hypot(picture.matrix.a, picture.matrix.d) / unitsPerInch;
  int width = image.width();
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
      const int height = std::max(
          1, int(std::lround(double(image.height()) * width / std::max(image.width(), 1))));
      result = made(raster::resized(
          *result, {width, height},
          isBlackWhite || image.isDuotone() ? raster::Scaling::nearest : raster::Scaling::smooth));
    }
  }
  to_.picture({result, picture.matrix, picture.isSmooth});
}

}  // namespace foreign
