// Fills whose picture is worked out from a few numbers and colours.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "fills/Pattern.h"

namespace fills {

/// A value of a texture: one number, or a colour as red, green and blue in percent, as hue,
/// saturation and brightness, or as cyan, magenta, yellow and black.
using TextureValue = std::array<std::int16_t, 4>;

struct Texture {
  static constexpr int mostValues = 12;

  /// Each a name or one of the fixed identifiers of what comes with the program.
  std::string library;
  std::string name;
  /// Tells how the texture is worked out and what its values mean.
  std::string style;
  std::array<TextureValue, mostValues> values{};
  /// Dots to the inch, 1 to 10,000.
  std::uint16_t resolution = 120;
  /// In dots, from 33.
  std::uint16_t greatestTileWidth = 2049;
  Tiling tiling;

  friend bool operator==(const Texture&, const Texture&) = default;
};

/// A texture of the printer's language, with a number from the catalogue of those.
struct PrinterTexture {
  std::uint16_t number = 0;
  std::uint16_t valueCount = 0;
  std::array<std::int16_t, 5> values{};

  friend bool operator==(const PrinterTexture&, const PrinterTexture&) = default;
};

}  // namespace fills
