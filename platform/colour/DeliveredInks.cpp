/*
 * Holds the fixed table of named CMYK inks and finds one by palette and number. An ink's number is
 * its place in the table, counted from 0; inks() in FixedPalettes.cpp numbers its entries the same
 * way.
 */
#include "colour/DeliveredInks.h"

namespace colour {

std::span<const Ink> deliveredInks() {
  // Drawings keep these by number: add at the end only.
  static const Ink inks[] = {
      {"Signal red", Colour::cmyk(0, 95, 85, 5)},
      {"Warning orange", Colour::cmyk(0, 60, 100, 0)},
      {"Machine yellow", Colour::cmyk(0, 30, 100, 0)},
      {"Light green", Colour::cmyk(55, 0, 90, 0)},
      {"Safety green", Colour::cmyk(85, 10, 80, 20)},
      {"Turquoise", Colour::cmyk(80, 5, 40, 5)},
      {"Drawing blue", Colour::cmyk(90, 45, 0, 0)},
      {"Deep blue", Colour::cmyk(100, 80, 10, 25)},
      {"Violet", Colour::cmyk(65, 85, 0, 0)},
      {"Warm brown", Colour::cmyk(30, 70, 85, 30)},
      {"Sand", Colour::cmyk(10, 20, 45, 0)},
      {"Cool grey", Colour::cmyk(20, 10, 10, 40)},
      {"Dark grey", Colour::cmyk(30, 20, 20, 70)},
      {"Copper", Colour::cmyk(15, 55, 70, 15)},
      {"Silver", Colour::cmyk(10, 5, 5, 25)},
      {"Cyan", Colour::cmyk(100, 0, 0, 0)},
      {"Magenta", Colour::cmyk(0, 100, 0, 0)},
      {"Yellow", Colour::cmyk(0, 0, 100, 0)},
      {"Black", Colour::cmyk(0, 0, 0, 100)},
  };
  return inks;
}

const Ink* deliveredInk(int palette, int number) {
  const auto inks = deliveredInks();
  // Signal red is 0 and Black is 18, so 19 gives null. A negative number must be turned away
  // before the cast to size_t, which would make it huge.
  if (palette != inkPalette || number < 0 || number >= static_cast<int>(inks.size())) {
    return nullptr;
  }
  return &inks[static_cast<std::size_t>(number)];
}

}  // namespace colour
