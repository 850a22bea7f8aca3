/*
 * Computes the contents of the built-in palettes and finds a palette by its number. One function
 * builds each palette; fixedPalettes() calls them all once, at its first use, and keeps the
 * results. fixedPalette() searches that same table, so the pointers it returns stay valid until
 * the program ends. Three of the palettes mark their colours with their own number through
 * inPalette(), while the inks refer to the delivered table.
 */
#include "colour/FixedPalettes.h"

#include <algorithm>
#include <array>

#include "colour/DeliveredInks.h"

namespace colour {

namespace {

constexpr int processPalette = 7;
constexpr int greyPalette = 13;
constexpr int webPalette = 25;

/// What two of the inks give, round the circle of hues: darkened, full, and in three tints.
Palette processColours() {
  constexpr std::array<int, 3> hues[] = {{0, 100, 100}, {0, 75, 100}, {0, 50, 100}, {0, 25, 100},
                                         {0, 0, 100},   {25, 0, 100}, {50, 0, 100}, {100, 0, 100},
                                         {100, 0, 50},  {100, 0, 0},  {100, 25, 0}, {100, 50, 0},
                                         {100, 100, 0}, {50, 100, 0}, {0, 100, 0},  {0, 100, 50}};
  constexpr std::pair<int, int> shades[] = {{100, 40}, {100, 0}, {60, 0}, {40, 0}, {20, 0}};
  Palette palette{"Process colours", {}};
  for (const auto& [cyan, magenta, yellow] : hues) {
    for (const auto& [tint, black] : shades) {
      // The whole numbers divide evenly here: 75 at a tint of 60 gives 45, and 25 at a tint of 20
      // gives 5.
      const Colour mixed =
          Colour::cmyk(cyan * tint / 100, magenta * tint / 100, yellow * tint / 100, black);
      palette.entries.push_back({mixed.inPalette(processPalette), {}});
    }
  }
  return palette;
}

/// Tints of the black ink alone, for manuals that are printed in one colour.
Palette greys() {
  Palette palette{"Greys", {}};
  for (int black = 100; black >= 0; black -= 5) {
    // Full black and bare paper, at 100 and 0, get no name; the 19 tints between them do.
    const bool isTint = black % 100 != 0;
    palette.entries.push_back({Colour::cmyk(0, 0, 0, black).inPalette(greyPalette),
                               isTint ? std::to_string(black) + " % black" : ""});
  }
  return palette;
}

/// The colours that every browser has always shown alike: six steps of each channel.
Palette webColours() {
  Palette palette{"Web colours", {}};
  for (int red = 0; red < 256; red += 51) {
    for (int green = 0; green < 256; green += 51) {
      for (int blue = 0; blue < 256; blue += 51) {
        constexpr char digits[] = "0123456789ABCDEF";
        std::string name = "#";
        // Levels are multiples of 51, which is 33 in hexadecimal, so both digits of a channel are
        // alike: 204 / 17 is 12 and gives CC.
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
    // The count before the entry is added is the ink's place in deliveredInks(), so no ink may be
    // skipped here.
    const auto number = static_cast<int>(palette.entries.size());
    palette.entries.push_back({Colour::ofPalette(inkPalette, number), ink.name});
  }
  return palette;
}

}  // namespace

std::span<const FixedPalette> fixedPalettes() {
  static const std::array palettes{FixedPalette{processPalette, "process.npl", processColours()},
                                   FixedPalette{greyPalette, "greys.npl", greys()},
                                   FixedPalette{webPalette, "web.npl", webColours()},
                                   FixedPalette{inkPalette, "inks.npl", inks()}};
  return palettes;
}

const FixedPalette* fixedPalette(int number) {
  const auto palettes = fixedPalettes();
  const auto found = std::ranges::find(palettes, number, &FixedPalette::number);
  return found == palettes.end() ? nullptr : &*found;
}

}  // namespace colour
