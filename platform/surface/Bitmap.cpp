/*
 * Allocates a picture for a size in desktop pixels at a given scale, and turns its real size back
 * into desktop pixels.
 */
#include "surface/Bitmap.h"

namespace {

/// Nobody needs a picture with more pixels; it would only take all memory.
constexpr double mostPixels = 1 << 28;

surface::Surface pictureFor(PixelSize size, double scale) {
  if (size.isEmpty() || double(size.width) * scale * size.height * scale > mostPixels) return {};
  return surface::Surface({int(size.width * scale + 0.5), int(size.height * scale + 0.5)}, scale);
}

}  // namespace

CBitmap::CBitmap(PixelSize size, double scale) : picture_(pictureFor(size, scale)) {}

CBitmap::CBitmap(PixelSize size, std::span<const std::uint32_t> pixels) : CBitmap(size) {
  picture_.put({0, 0, size.width, size.height}, pixels);
}

// Undoes the rounding of pictureFor: 101 pixels at scale 1.5 are stored as 152, and 152 / 1.5 +
// 0.5 is cut to 101.
PixelSize CBitmap::size() const {
  const double scale = picture_.scale();
  const PixelSize size = picture_.size();
  return {int(size.width / scale + 0.5), int(size.height / scale + 0.5)};
}
