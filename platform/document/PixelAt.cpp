/*
 * Converts between places on the page and pixels of a bitmap, and finds the colours there. Both
 * directions go through the node's transformation and the image box, which the whole image fills.
 * Colours are read from the image first; for black-and-white ones the pen and fill of the node may
 * then replace them, for one place or for a whole copy.
 */
#include "document/PixelAt.h"

#include <algorithm>

#include "raster/Bits.h"
#include "raster/Builder.h"
#include "raster/Profiles.h"

namespace document {

std::optional<RealPoint> inPixels(const Node& bitmap, Point place) {
  const Details* const details = bitmap.details.get();
  if (!details || !details->image || !bitmap.transformation.isInvertible()) return {};
  const Rect& box = details->imageBox;
  // Both sides are divisors below.
  if (box.width() == 0 || box.height() == 0) return {};
  // The box's y grows upwards while rows count down, hence top minus y. With a box from 0 to 200
  // across and 0 to 100 up, and 20 by 10 pixels, the point (50, 75) in the box becomes (5, 2.5).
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

std::optional<colour::Colour> pixelAt(const Node& bitmap, Point place,
                                      const colour::Conversion& conversion) {
  const auto at = inPixels(bitmap, place);
  if (!at) return {};
  const raster::Image& image = *bitmap.details->image;
  // The last pixel reaches up to the edge.
  if (at->x < 0 || at->y < 0 || at->x > image.width() || at->y > image.height()) return {};
  // In a picture 20 pixels wide, x = 20 still gives column 19.
  const PixelPoint pixel{std::min(int(at->x), image.width() - 1),
                         std::min(int(at->y), image.height() - 1)};
  return raster::seenColourAt(image, pixel, conversion);
}

std::optional<std::array<colour::Colour, 2>> dotColoursOf(const Node& bitmap) {
  const raster::Image* const image = bitmap.details ? bitmap.details->image.get() : nullptr;
  if (!image || image->kind() != raster::Kind::blackWhite) return {};
  const fills::Uniform* const paper = bitmap.fill ? bitmap.fill->as<fills::Uniform>() : nullptr;
  const bool hasPen = bitmap.outline && !bitmap.outline->isNone();
  // One of the two is enough: the missing one stays plain black or white. A fill that isn't
  // uniform counts as missing.
  if (!paper && !hasPen) return {};
  return std::array{hasPen ? bitmap.outline->colour : colour::Colour::black(),
                    paper ? paper->colour : colour::Colour::white()};
}

std::optional<colour::Colour> colourSeenAt(const Node& bitmap, Point place,
                                           const colour::Conversion& conversion) {
  const auto pixel = pixelAt(bitmap, place, conversion);
  const auto colours = pixel ? dotColoursOf(bitmap) : std::nullopt;
  // A first component of zero picks the pen's colour, any other the fill's.
  return colours ? colours->at((*pixel)[0] != 0) : pixel;
}

raster::ImagePtr inDotColours(const Node& bitmap, const colour::Conversion& conversion,
                              raster::Kind kind) {
  const raster::ImagePtr& dots = bitmap.details->image;
  const auto colours = dotColoursOf(bitmap);
  if (!colours) return dots;
  // Serves as a palette: pixel 0 gets the pen's colour and pixel 1 the fill's, so each is
  // converted just once.
  auto both = raster::Builder::make(kind, {2, 1});
  auto coloured = raster::Builder::make(kind, dots->size());
  if (!both || !coloured) return dots;
  both->fill({0, 0, 1, 1}, colours->front(), conversion);
  both->fill({1, 0, 2, 1}, colours->back(), conversion);
  const auto bytes = std::size_t(coloured->planes());
  for (int y = 0; y < dots->height(); ++y) {
    std::uint8_t* pixel = coloured->row(y);
    // The bit selects the palette entry: with three planes, a set bit copies bytes 3 to 5. copy_n
    // returns the end of what it wrote, which moves on to the next pixel.
    for (int x = 0; x < dots->width(); ++x)
      pixel = std::copy_n(both->row(0) + raster::bit(dots->row(y), x) * bytes, bytes, pixel);
  }
  coloured->properties = dots->properties();
  coloured->properties.profile = nullptr;
  return coloured->finish();
}

}  // namespace document
