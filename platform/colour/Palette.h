// A palette as its file holds it: a name, and colours with names.
//
// The file is text: a first line that tells what it is, the palette's name, then a colour and its
// name on each line (see ColourText.h).
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Result.h"
#include "colour/Colour.h"

namespace colour {

struct PaletteEntry {
  Colour colour;
  std::string name;

  friend bool operator==(const PaletteEntry&, const PaletteEntry&) = default;
};

/// Greys from dark to light, then the circle of hues.
void sort(std::vector<PaletteEntry>& entries);

struct Palette {
  std::string name;
  std::vector<PaletteEntry> entries;

  friend bool operator==(const Palette&, const Palette&) = default;
};

/// More colours than anybody can look through are a damaged file.
constexpr std::size_t largestPalette = 20'000;

/// `withInks` false writes spot colours as the process colours that stand in for them.
std::string toBytes(const Palette& palette, bool withInks = true);
Outcome<Palette> paletteFrom(std::string_view bytes);

}  // namespace colour
