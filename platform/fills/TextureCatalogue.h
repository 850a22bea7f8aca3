// The textures that come with the program, and what can be set in them.
#pragma once

#include <span>
#include <string_view>

#include "fills/Texture.h"
#include "raster/Image.h"

namespace fills {

/// A value of a texture, as dialogs and macros offer it.
struct TextureParameter {
  enum class Kind : std::uint8_t { number, rgb, hsb, cmyk };

  Kind kind = Kind::number;
  /// The fixed identifier of its name.
  std::string_view name;
  std::int16_t least = 0;
  std::int16_t most = 0;
};

/// Their first values, by library.
std::span<const Texture> textureCatalogue();

/// What the values of a texture mean, in their order; empty for an unknown style.
std::span<const TextureParameter> parametersOf(std::string_view style);

/// Makes a texture the one with this name; resolution and tile width stay. False, and no change,
/// when there is none.
bool selectTexture(Texture& texture, std::string_view library, std::string_view name);

/// One tile, whose edges fit each other. Empty for an unknown style.
raster::Picture paintTexture(const Texture& texture, PixelSize size,
                             const colour::Conversion& conversion);

}  // namespace fills
