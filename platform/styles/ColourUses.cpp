/*
 * Gathers the different colours of fills and outlines, mixed ones sorted by hue and spot colours
 * apart, and answers how near two colours are to each other. Each colour passes through one set,
 * so that a second sighting is dropped whether it comes from a fill or an outline. The hues found
 * on the way are what neighboursOf() compares.
 */
#include "styles/ColourUses.h"

#include <algorithm>
#include <cstdlib>
#include <unordered_set>

namespace styles {

using colour::Colour;
using colour::Conversion;
using colour::Model;

bool isGrey(const Colour& colour, const Conversion& conversion) {
  const colour::Rgb c = conversion.rgb(colour);
  const auto [least, most] = std::minmax({c.red, c.green, c.blue});
  // Small differences from rounding still pass as grey: 120, 121, 122 does, 120, 121, 123 does
  // not.
  return most - least <= 2;
}

bool isHueWithin(int hue, int other, int tolerance) {
  const int distance = std::abs(hue - other) % 360;
  // The shorter way round: 350 and 10 are 340 apart one way and 20 the other, so 20 counts.
  return std::min(distance, 360 - distance) <= tolerance;
}

bool isShadeWithin(const Colour& colour, const Colour& other, int tolerance,
                   const Conversion& conversion) {
  const Colour a = conversion.convert(colour, Model::hsb);
  const Colour b = conversion.convert(other, Model::hsb);
  // The hue, at 0, is left out on purpose; isHueWithin() compares that.
  return std::abs(a[1] - b[1]) <= tolerance && std::abs(a[2] - b[2]) <= tolerance;
}

int neighboursOf(const ColourUse& use, std::span<const ColourUse> uses, int tolerance) {
  return static_cast<int>(std::ranges::count_if(uses, [&](const ColourUse& other) {
    return other.colour != use.colour && isHueWithin(other.hue, use.hue, tolerance);
  }));
}

ColourUses colourUses(std::span<const fills::FillPtr> fills,
                      std::span<const fills::OutlinePtr> outlines, const Conversion& conversion) {
  ColourUses uses;
  std::unordered_set<Colour> known;
  const auto add = [&](const Colour& colour) {
    if (colour.isNone() || !known.insert(colour).second) return;
    const int hue = isGrey(colour, conversion) ? 0 : conversion.convert(colour, Model::hsb)[0];
    (colour.isSpot() ? uses.spot : uses.process).push_back({colour, hue});
  };
  for (const fills::FillPtr& fill : fills) {
    const auto colours = fill->colours();
    // A fill that is there but shows no colours sets this, and later fills cannot take it back.
    uses.isIncomplete = uses.isIncomplete || (colours.empty() && !fill->isNone());
    for (const Colour* const colour : colours) add(*colour);
  }
  for (const fills::OutlinePtr& outline : outlines) {
    if (!outline->isNone()) add(outline->colour);
  }
  // Stable, so colours of one hue stay in the order in which they were met; greys, with 0, come to
  // the front.
  std::ranges::stable_sort(uses.process, {}, &ColourUse::hue);
  return uses;
}

}  // namespace styles
