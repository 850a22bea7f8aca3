// Lays one picture over another.
#pragma once

#include "base/Result.h"
#include "raster/Builder.h"

namespace raster {

/// Paints an image into an area of the one that is being made, as large as the area. The image's
/// alpha, and an opacity from 0 to 255, let shine through what lies below. For RGB, CMYK, Lab and
/// greys of 8 bits.
Result paint(Builder& target, const PixelRect& area, const Image& image,
             const colour::Conversion& conversion, int opacity = 255);

/// The picture on white paper.
Outcome<ImagePtr> flattened(const Image& image, const colour::Conversion& conversion);

/// For formats where a place is clear or not: what is half seen, such as a fine line, gets the
/// colour that it has on white paper. The image has alpha.
Outcome<ImagePtr> withoutHalfSeen(const Image& image, const colour::Conversion& conversion);

}  // namespace raster
