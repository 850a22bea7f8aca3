#include "styles/ColourUses.h"

#include <algorithm>
#include <cstdlib>
#include <unordered_map>

namespace styles {

using colour::Colour;
using colour::Conversion;
using colour::Model;

bool isGrey(const Colour& colour, const Conversion& conversion) {
  const colour::Rgb c = conversion.rgb(colour);
  const auto [least, most] = std::minmax({c.red, c.green, c.blue});
  return most - least <= 2;
}

bool isHueWithin(int hue, int other, int tolerance) {
  const int distance = std::abs(hue - other) % 360;
  return std::min(distance, 360 - distance) <= tolerance;
}

bool isShadeWithin(const Colour& colour, const Colour& other, int tolerance,
                   const Conversion& conversion) {
  const Colour a = conversion.convert(colour, Model::hsb);
  const Colour b = conversion.convert(other, Model::hsb);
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
  std::unordered_map<Colour, std::size_t> places;
  const auto add = [&](const Colour& colour, ColourUse::Place place) {
    if (colour.isNone()) return;
    auto& list = colour.isSpot() ? uses.spot : uses.process;
    const auto [known, isNew] = places.emplace(colour, list.size());
    if (isNew) {
      const int hue = isGrey(colour, conversion) ? 0 : conversion.convert(colour, Model::hsb)[0];
      list.push_back({colour, hue, {}});
    }
    list[known->second].places.push_back(std::move(place));
  };
  for (const fills::FillPtr& fill : fills) {
    const auto colours = fill->colours();
    uses.isIncomplete = uses.isIncomplete || (colours.empty() && !fill->isNone());
    for (std::size_t slot = 0; slot < colours.size(); ++slot) {
      add(*colours[slot], {fill, nullptr, static_cast<std::uint16_t>(slot)});
    }
  }
  for (const fills::OutlinePtr& outline : outlines) {
    if (!outline->isNone()) add(outline->colour, {nullptr, outline, 0});
  }
  std::ranges::stable_sort(uses.process, {}, &ColourUse::hue);
  return uses;
}

}  // namespace styles
