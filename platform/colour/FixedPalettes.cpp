#include "colour/FixedPalettes.h"

#include <algorithm>
#include <array>

#include "colour/DeliveredInks.h"

namespace colour {

namespace {

constexpr int webPalette = 25;

/// The colours that every browser has always shown alike: six steps of each channel.
Palette webColours() {
  Palette palette{"Web colours", {}};
  for (int red = 0; red < 256; red += 51) {
    for (int green = 0; green < 256; green += 51) {
      for (int blue = 0; blue < 256; blue += 51) {
        constexpr char digits[] = "0123456789ABCDEF";
        std::string name = "#";
        for (const int level : {red, green, blue}) name.append(2, digits[level / 17]);
        palette.entries.push_back({Colour::rgb(red, green, blue).inPalette(webPalette), name});
      }
    }
  }
  return palette;
}

Palette inks() {
  Palette palette{"Inks", {}};
  for (const Ink& ink : deliveredInks()) {
    const auto number = static_cast<int>(palette.entries.size());
    palette.entries.push_back({Colour::ofPalette(inkPalette, number), ink.name});
  }
  return palette;
}

}  // namespace

std::span<const FixedPalette> fixedPalettes() {
  static const std::array palettes{FixedPalette{webPalette, "web.npl", webColours()},
                                   FixedPalette{inkPalette, "inks.npl", inks()}};
  return palettes;
}

const FixedPalette* fixedPalette(int number) {
  const auto palettes = fixedPalettes();
  const auto found = std::ranges::find(palettes, number, &FixedPalette::number);
  return found == palettes.end() ? nullptr : &*found;
}

}  // namespace colour
