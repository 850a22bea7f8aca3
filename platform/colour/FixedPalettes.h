// Palettes that come with the program, are known by their number and never change.
#pragma once

#include <span>
#include <string_view>

#include "colour/Palette.h"

namespace colour {

struct FixedPalette {
  int number;
  std::string_view file;
  Palette content;
};

std::span<const FixedPalette> fixedPalettes();

/// Null where the number stands for none.
const FixedPalette* fixedPalette(int number);

}  // namespace colour
