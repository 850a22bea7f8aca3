#include "effects/extrusion/Shades.h"

#include <algorithm>
#include <cmath>

#include "geometry/Extrusion.h"

namespace effects {

using colour::Colour;

bool hasLights(const Extrusion& record) {
  return std::ranges::any_of(record.lights, [](const auto& light) { return light.strength > 0; });
}

const Colour* wallColour(const fills::Fill* fill) {
  const auto colours = fill ? fill->colours() : std::vector<const Colour*>();
  if (colours.empty()) return nullptr;
  const bool hasGround = fill->as<fills::Hatch>() || fill->as<fills::DotPattern>();
  const Colour* const colour = hasGround ? colours.back() : colours.front();
  return colour->isNone() ? nullptr : colour;
}

Shades::Shades(const Extrusion& record, const Looks& looks, Light light)
    : record_(record), light_(light) {
  const bool isAsObject = record.shading == Extrusion::Shading::asObject;
  const Colour* const own = isAsObject ? wallColour(looks.fill.get()) : &record.colour;
  hasFill_ = own != nullptr;
  base_ = own ? *own : record.colour;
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
