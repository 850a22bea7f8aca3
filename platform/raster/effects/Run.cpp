#include "raster/effects/Run.h"

#include <cerrno>

#include "base/Strings.h"
#include "names/texts/bitmap-effects.h"

namespace raster::effects {

Result unsuitable() {
  return Result::failure(texts::effectUnsuitable, ENOTSUP);
}

Outcome<Builder> emptyLike(const Image& image) {
  auto made = Builder::make(image.kind(), image.size(), image.planes());
  if (made) made->properties = image.properties();
  return made;
}

Outcome<Copy> Copy::like(const Image& image) {
  auto pixels = emptyLike(image);
  if (!pixels) return pixels.result();
  Copy copy{std::move(*pixels), {}};
  if (image.alpha()) {
    auto alpha = emptyLike(*image.alpha());
    if (!alpha) return alpha.result();
    copy.alpha = std::move(*alpha);
  }
  return copy;
}

ImagePtr Copy::finish() {
  if (alpha) pixels.properties.alpha = alpha->finish();
  return pixels.finish();
}

}  // namespace raster::effects
