#include "document/PixelAt.h"

#include <algorithm>

#include "raster/Image.h"

namespace document {

std::optional<colour::Colour> pixelAt(const Node& bitmap, Point place) {
  const Details* const details = bitmap.details.get();
  if (!details || !details->image || !bitmap.transformation.isInvertible()) return {};
  const Rect& box = details->imageBox;
  const RealPoint at = bitmap.transformation.inverted().map(RealPoint(place));
  if (box.width() == 0 || box.height() == 0 || !box.contains(rounded(at))) return {};
  const PixelSize size = details->image->size();
  const auto pixel = [](double part, int pixels) {
    return std::clamp(int(part * pixels), 0, pixels - 1);
  };
  return details->image->colourAt({pixel((at.x - box.left) / double(box.width()), size.width),
                                   pixel((box.top - at.y) / double(box.height()), size.height)});
}

}  // namespace document
