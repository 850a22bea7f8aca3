#include "effects/extrusion/Shades.h"

#include <cmath>

namespace effects {

using colour::Colour;

Shades::Shades(const Extrusion& record, const Looks& looks, bool isLit)
    : record_(record), isLit_(isLit) {
  const bool isFilled = looks.fill && !looks.fill->isNone() && !looks.fill->colours().empty();
  hasFill_ = record.shading != Extrusion::Shading::asObject || isFilled;
  if (record.shading == Extrusion::Shading::asObject && isFilled) {
    base_ = *looks.fill->colours().front();
  } else {
    base_ = record.colour;
  }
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
  const bool isShaded = record_.shading == Extrusion::Shading::shaded;
  if (!isLit_ && !isShaded) return base_;
  if (isLit_ && record_.usesFullRange) {
    light *= 2;
    if (light > 1) return fills::between(base_, Colour::white(), straight, light - 1);
  }
  return fills::between(base_, isShaded ? record_.shade : Colour::black(), straight, 1 - light);
}

}  // namespace effects
