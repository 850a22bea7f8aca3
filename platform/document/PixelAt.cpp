#include "document/PixelAt.h"

#include <algorithm>

#include "raster/Image.h"

namespace document {

std::optional<RealPoint> inPixels(const Node& bitmap, Point place) {
  const Details* const details = bitmap.details.get();
  if (!details || !details->image || !bitmap.transformation.isInvertible()) return {};
  const Rect& box = details->imageBox;
  if (box.width() == 0 || box.height() == 0) return {};
  const RealPoint at = bitmap.transformation.inverted().map(RealPoint(place));
  return RealPoint{(at.x - box.left) / double(box.width()) * details->image->width(),
                   (box.top - at.y) / double(box.height()) * details->image->height()};
}

RealPoint onPage(const Node& bitmap, RealPoint pixel) {
  const Rect& box = bitmap.details->imageBox;
  const raster::Image& image = *bitmap.details->image;
  return bitmap.transformation.map(
      RealPoint{box.left + pixel.x / image.width() * double(box.width()),
                box.top - pixel.y / image.height() * double(box.height())});
}

std::optional<colour::Colour> pixelAt(const Node& bitmap, Point place) {
  const auto at = inPixels(bitmap, place);
  if (!at) return {};
  const raster::Image& image = *bitmap.details->image;
  // The last pixel reaches up to the edge.
  if (at->x < 0 || at->y < 0 || at->x > image.width() || at->y > image.height()) return {};
  return image.colourAt(
      {std::min(int(at->x), image.width() - 1), std::min(int(at->y), image.height() - 1)});
}

}  // namespace document
