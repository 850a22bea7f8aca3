// What all filters share that look around each pixel.
#pragma once

#include <functional>

#include "raster/Mask.h"
#include "raster/effects/Grid.h"
#include "raster/effects/Run.h"

namespace raster::effects {

/// Changes the samples of an image, and knows nothing of palettes.
using Filter = std::function<Outcome<ImagePtr>(const Image& image, const Run& run)>;

/// Lets a filter work on any image but black and white ones. Where places in a palette can't be
/// mixed, it sees RGB and the outcome is made of the palette's colours again.
Outcome<ImagePtr> filtered(const Image& image, const Run& run, const Filter& filter);

/// The same for filters that make lighter or darker: more ink is less light, and the axes of Lab's
/// colours have grey in their middle.
Outcome<ImagePtr> filteredInLight(const Image& image, const Run& run, const Filter& filter);
/// The same for filters that don't look at alpha: they get it as a picture of its own.
Outcome<ImagePtr> filteredWithAlpha(const Image& image, const Run& run, const Filter& filter);

/// Only the lightness goes through the filter.
Outcome<ImagePtr> filteredLightness(const Image& image, const Run& run, const Filter& filter);

/// Calls work(Sample()) for the samples that an image has.
template <class Work>
auto forSamples(const Image& image, Work work) {
  return image.bitsPerPlane() == 16 ? work(std::uint16_t()) : work(std::uint8_t());
}

}  // namespace raster::effects
