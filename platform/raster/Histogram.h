// How often each level occurs in a picture.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "raster/Image.h"

namespace raster {

using Counts = std::array<std::uint32_t, 256>;

struct Histogram {
  /// The greys that the colours have; for Lab its L.
  Counts all{};
  /// Red, green and blue; the inks; L, a and b. One for pictures without colours.
  std::vector<Counts> channels;
};

/// Pixels that the image's alpha hides, or a mask as large as the image, are left out.
Histogram histogram(const Image& image, const PixelRect& area, const colour::Conversion& conversion,
                    const Image* mask = nullptr);

}  // namespace raster
