// Effects in which a sample's new level depends on its old one alone.
#pragma once

#include <array>
#include <cstdint>

#include "raster/Histogram.h"
#include "raster/effects/Run.h"

namespace raster::effects {

// In RGB: inks and Lab are turned into it and back. Greys have one curve.

struct Brightness {
  int brightness = 0;  ///< all from -100 to 100
  int contrast = 0;
  int intensity = 0;

  friend bool operator==(const Brightness&, const Brightness&) = default;
};
Outcome<ImagePtr> brightened(const Image& image, const Brightness& change, const Run& run);

struct Gamma {
  int gamma = 100;  ///< in hundredths, from 1 to 10000; more is lighter
};
Outcome<ImagePtr> withGamma(const Image& image, const Gamma& gamma, const Run& run);

struct Posterise {
  int levels = 4;  ///< 2 to 32 for each channel
};
Outcome<ImagePtr> posterised(const Image& image, const Posterise& posterise, const Run& run);

struct ColourBalance {
  /// Which levels change.
  int shadows = 1;
  int midtones = 1;
  int highlights = 1;
  int keepsLuminance = 1;
  int cyanToRed = 0;  ///< all from -100 to 100
  int magentaToGreen = 0;
  int yellowToBlue = 0;
};
Outcome<ImagePtr> balanced(const Image& image, const ColourBalance& balance, const Run& run);

struct Solarise {
  int height = 127;  ///< 0 to 255: what becomes of the middle; black and white become black
};
Outcome<ImagePtr> solarised(const Image& image, const Solarise& solarise, const Run& run);

// In the image's own channels.

using Curve = std::array<std::uint8_t, 256>;

/// Red, green, blue; cyan, magenta, yellow, black; L, a, b; or grey.
using Curves = std::array<Curve, 4>;

constexpr Curve straightCurve() {
  Curve curve{};
  for (std::size_t i = 0; i < curve.size(); ++i) curve[i] = std::uint8_t(i);
  return curve;
}
constexpr Curves straightCurves() {
  return {straightCurve(), straightCurve(), straightCurve(), straightCurve()};
}

/// What a curve of light is for inks: less of them is more light.
Curve inInk(const Curve& light);

Outcome<ImagePtr> withCurves(const Image& image, const Curves& curves, const Run& run);

Outcome<ImagePtr> inverted(const Image& image, const Run& run);

/// Lightens pictures that print or scan too dark.
struct Lighten {
  /// 1 by a quarter, 2 by half, 3 evenly in density, 4 as a gamma of 1.8.
  int curve = 4;
};
Outcome<ImagePtr> lightened(const Image& image, const Lighten& lighten, const Run& run);

}  // namespace raster::effects
