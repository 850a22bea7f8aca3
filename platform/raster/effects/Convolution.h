// Filters that weigh a pixel against its neighbours.
#pragma once

#include <array>

#include "raster/effects/Run.h"

namespace raster::effects {

/// Weights for the 5 x 5 pixels around each pixel, row by row from the top left.
struct Kernel {
  std::array<int, 25> weights{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1};
  /// At least 1.
  int divisor = 1;
  /// Added after the division, in steps of 1/255.
  int offset = 0;
  /// Colours keep their hue and saturation.
  int onlyLightness = 0;
};

constexpr int largestWeight = 999;

/// Hidden pixels count for nothing: weights are multiplied by alpha.
Outcome<ImagePtr> convolved(const Image& image, const Kernel& kernel, const Run& run);

struct BoxBlur {
  int width = 3;  ///< 1 to 5
  int height = 3;
};

/// The mean of a rectangle in which the pixel itself counts twice.
Outcome<ImagePtr> boxBlurred(const Image& image, const BoxBlur& blur, const Run& run);

/// A mix of the pixel and a mean of the 3 x 3 pixels around it, in percent.
struct Smoothing {
  int amount = 50;
};
/// All count the same, but for the pixel itself, which counts twice.
Outcome<ImagePtr> softened(const Image& image, const Smoothing& smoothing, const Run& run);
/// The nearer ones count more.
Outcome<ImagePtr> smoothed(const Image& image, const Smoothing& smoothing, const Run& run);

struct Detail {
  int amount = 127;  ///< 1 to 255 percent
};
/// Moves each pixel away from the mean of its neighbourhood.
Outcome<ImagePtr> detailed(const Image& image, const Detail& detail, const Run& run);

struct Sharpening {
  int strength = 25;  ///< 1 to 100 percent
  /// Smaller differences are left alone, in steps of 1/255.
  int threshold = 0;
  int onlyLightness = 0;
};
Outcome<ImagePtr> sharpened(const Image& image, const Sharpening& sharpening, const Run& run);

}  // namespace raster::effects
