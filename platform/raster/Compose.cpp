#include "raster/Compose.h"

#include <algorithm>
#include <utility>

#include "raster/Convert.h"
#include "raster/Transform.h"

namespace raster {

Result paint(Builder& target, const PixelRect& area, const Image& image,
             const colour::Conversion& conversion, int opacity) {
  const Kind kind = target.kind();
  if (bitsPerPlane(kind) != 8 || kind == Kind::palette || kind == Kind::deviceN) {
    return Result::failure("Nothing can be painted into a picture of this kind.");
  }
  auto colours = converted(image, kind, conversion);
  if (colours && (*colours)->size() != area.size()) colours = resized(**colours, area.size());
  if (!colours) return colours.result();

  const Image& source = **colours;
  const PixelRect seen = area.intersected({0, 0, target.size().width, target.size().height});
  const int planes = target.planes();
  opacity = std::clamp(opacity, 0, 255);
  for (int y = seen.top; y < seen.bottom; ++y) {
    const std::uint8_t* from = source.row(y - area.top) + (seen.left - area.left) * planes;
    const std::uint8_t* alpha =
        source.alpha() ? source.alpha()->row(y - area.top) + (seen.left - area.left) : nullptr;
    std::uint8_t* to = target.row(y) + seen.left * planes;
    for (int x = seen.left; x < seen.right; ++x) {
      const int part = alpha ? *alpha++ * opacity / 255 : opacity;
      for (int i = 0; i < planes; ++i, ++to, ++from) {
        *to = static_cast<std::uint8_t>((*from * part + *to * (255 - part) + 127) / 255);
      }
    }
  }
  return {};
}

Outcome<ImagePtr> flattened(const Image& image, const colour::Conversion& conversion) {
  const Kind kind = image.kind();
  const bool canBePainted = kind == Kind::rgb || kind == Kind::cmyk || kind == Kind::grey;
  auto paper = Builder::make(canBePainted ? kind : Kind::rgb, image.size());
  if (!paper) return paper.result();
  paper->fill(image.area(), colour::Colour::white(), conversion);
  Properties own = image.properties();
  if (canBePainted) paper->properties.profile = std::exchange(own.profile, nullptr);
  const Result painted = paint(*paper, image.area(), *image.with(own), conversion);
  if (!painted) return painted;
  paper->properties.horizontal = own.horizontal;
  paper->properties.vertical = own.vertical;
  return paper->finish();
}

Outcome<ImagePtr> withoutHalfSeen(const Image& image, const colour::Conversion& colours) {
  const auto flat = flattened(image, colours);
  auto alpha = Builder::make(Kind::mask, image.size());
  if (!flat || !alpha) return flat ? alpha.result() : flat.result();
  constexpr std::uint8_t hardlySeen = 16;
  for (int y = 0; y < image.height(); ++y)
    std::transform(image.alpha()->row(y), image.alpha()->row(y) + image.width(), alpha->row(y),
                   [](std::uint8_t seen) { return std::uint8_t(seen < hardlySeen ? 0 : 255); });
  Properties properties = (*flat)->properties();
  properties.alpha = alpha->finish();
  return (*flat)->with(std::move(properties));
}

}  // namespace raster
