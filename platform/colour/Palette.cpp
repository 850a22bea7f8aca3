/*
 * Sorts palette entries and turns palettes into text and back. toBytes() writes one line for each
 * entry and paletteFrom() reads them with takeLine(), so line() must keep names free of line
 * breaks.
 */
#include "colour/Palette.h"

#include <algorithm>
#include <tuple>

#include "base/Text.h"
#include "colour/ColourText.h"
#include "colour/Conversion.h"

namespace colour {

namespace {

constexpr std::string_view mark = "Pelitrex palette 1";

/// A name stays on its line.
std::string line(std::string_view name) {
  std::string text(trimmed(name));
  for (char& c : text) {
    // Without the cast, bytes of UTF-8 above 127 would be negative where char is signed, and would
    // be blanked as well.
    if (static_cast<unsigned char>(c) < ' ') c = ' ';
  }
  return text;
}

std::string_view takeLine(std::string_view& rest) {
  // A last line without a line break runs to the end of the text.
  const std::size_t end = std::min(rest.find('\n'), rest.size());
  const std::string_view line = rest.substr(0, end);
  rest.remove_prefix(std::min(end + 1, rest.size()));
  return trimmed(line);
}

}  // namespace

void sort(std::vector<PaletteEntry>& entries) {
  std::ranges::stable_sort(entries, {}, [](const PaletteEntry& entry) {
    const Colour colour = Conversion::plain()->convert(entry.colour, Model::hsb);
    constexpr int barelyColoured = 13;
    // Saturation below 13 of 255 counts as grey. Hues start at 0, so -1 puts greys first, and
    // brightness orders equal keys.
    return colour[1] < barelyColoured ? std::tuple(-1, colour[2])
                                      : std::tuple(colour[0], colour[2]);
  });
}

std::string toBytes(const Palette& palette, bool withInks) {
  std::string bytes = std::string(mark) + "\n" + line(palette.name) + "\n";
  for (const auto& [colour, name] : palette.entries) {
    const bool standsIn = colour.isSpot() && !withInks;
    const Colour kept = standsIn ? Conversion::plain()->convert(colour, Model::cmyk) : colour;
    bytes += toText(kept) + " " + line(name) + "\n";
  }
  return bytes;
}

Outcome<Palette> paletteFrom(std::string_view bytes) {
  std::string_view rest = bytes;
  if (takeLine(rest) != mark || !isUtf8(bytes)) {
    return Result::failure("This is not a colour palette.");
  }
  Palette palette;
  // This line is taken even if it is blank, so a palette without a name doesn't lose its first
  // colour.
  palette.name = takeLine(rest);
  while (!rest.empty()) {
    std::string_view line = takeLine(rest);
    if (line.empty()) continue;
    const Colour colour = takeColour(line);
    // The check stands before the entry is added: 20,000 colours pass, and one more fails.
    if (colour.isNone() || palette.entries.size() == largestPalette) {
      return Result::failure("The colour palette is damaged.");
    }
    palette.entries.push_back({colour, std::string(trimmed(line))});
  }
  return palette;
}

}  // namespace colour
