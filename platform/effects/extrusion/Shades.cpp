#include "effects/extrusion/Shades.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "colour/Conversion.h"
#include "fills/TextureCatalogue.h"
#include "geometry/Extrusion.h"

namespace effects {

using colour::Colour;

bool hasLights(const Extrusion& record) {
  return std::ranges::any_of(record.lights, [](const auto& light) { return light.strength > 0; });
}

namespace {

/// White where all is clear.
Colour meanOf(const raster::Picture& picture) {
  // Blue, green, red, and how opaque all is, by which these are multiplied.
  std::array<std::uint64_t, 4> sums{};
  for (const std::uint32_t pixel : picture.pixels)
    for (unsigned part = 0; part < sums.size(); ++part) sums[part] += pixel >> 8 * part & 255;
  if (sums[3] == 0) return Colour::white();
  const auto mean = [&](int part) { return int((255 * sums[part] + sums[3] / 2) / sums[3]); };
  return Colour::rgb(mean(2), mean(1), mean(0));
}

/// Of a pattern made of shapes, or of a texture. Those of printers are drawn on white.
Colour seenFromAfar(const fills::Fill& fill) {
  if (const auto* const texture = fill.as<fills::Texture>())
    return meanOf(paintTexture(*texture, {32, 32}, *colour::Conversion::plain()));
  const auto* const pattern = fill.as<fills::ImagePattern>();
  return pattern && pattern->image ? wallColour(*pattern->image) : Colour::white();
}

}  // namespace

std::optional<Colour> wallColour(const fills::Fill* fill) {
  if (!fill || fill->isNone()) return std::nullopt;
  const auto colours = fill->colours();
  if (colours.empty()) return seenFromAfar(*fill);
  const bool hasGround = fill->as<fills::Hatch>() || fill->as<fills::DotPattern>();
  const Colour& colour = hasGround ? *colours.back() : *colours.front();
  return colour.isNone() ? std::nullopt : std::optional(colour);
}

Colour wallColour(const raster::Image& picture) {
  constexpr int fewest = 32;
  int halvings = 0;
  while (std::max(picture.width(), picture.height()) >> halvings > fewest) ++halvings;
  return meanOf(*picture.picture(halvings, *colour::Conversion::plain()));
}

Shades::Shades(const Extrusion& record, const Looks& looks, Light light)
    : record_(record), light_(light) {
  const bool isAsObject = record.shading == Extrusion::Shading::asObject;
  const auto own = isAsObject ? wallColour(looks.fill.get()) : std::optional(record.colour);
  hasFill_ = own.has_value();
  base_ = own.value_or(record.colour);
}

fills::FillPtr Shades::at(double shade) {
  if (!hasFill_) return nullptr;
  const int level = int(std::lround(shade * 255));
  fills::FillPtr& fill = made_[level];
  if (!fill) {
    fill = std::make_shared<const fills::Fill>(shaded(level / 255.0));
  }
  return fill;
}

Colour Shades::shaded(double light) const {
  constexpr auto straight = fills::FountainBlend::straight;
  const bool usesFullRange = record_.usesFullRange;
  switch (light_) {
    case Light::none:
      return base_;
    case Light::lightens: {
      const double falling =
          std::max(light - geometry::Extrusion::ambient, 0.0) / (1 - geometry::Extrusion::ambient);
      return fills::between(base_, Colour::white(), straight, falling * (usesFullRange ? 1 : 0.5));
    }
    case Light::shades:
      break;
  }
  if (usesFullRange && hasLights(record_)) {
    light *= 2;
    if (light > 1) return fills::between(base_, Colour::white(), straight, light - 1);
  }
  const bool isShaded = record_.shading == Extrusion::Shading::shaded;
  return fills::between(base_, isShaded ? record_.shade : Colour::black(), straight, 1 - light);
}

}  // namespace effects
