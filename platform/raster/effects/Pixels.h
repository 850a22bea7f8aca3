// Effects that change each pixel for itself.
#pragma once

#include <functional>

#include "raster/effects/Run.h"

namespace raster::effects {

/// Reads and writes some pixels of a kind: `from` and `to` may be the same.
using RowWork =
    std::function<void(Kind kind, const std::uint8_t* from, std::uint8_t* to, int pixels)>;

/// How many samples the work finds in a pixel.
int planesOf(Kind kind);

/// For all kinds whose samples have 8 or 16 bits. A picture with a palette gets another palette and
/// keeps its pixels; the work sees the palette as RGB.
Outcome<ImagePtr> eachPixel(const Image& image, const Run& run, const RowWork& work);

/// The same for work that only knows RGB of 8 bits: inks and Lab are turned into RGB and back.
Outcome<ImagePtr> eachRgbPixel(
    const Image& image, const Run& run,
    const std::function<void(const std::uint8_t* from, std::uint8_t* to, int pixels)>& work);

}  // namespace raster::effects
