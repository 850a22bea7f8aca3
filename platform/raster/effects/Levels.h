// Curves that are computed from a picture's histogram, or from colours that it should get.
#pragma once

#include <array>
#include <span>

#include "raster/effects/Replace.h"
#include "raster/effects/Tones.h"

namespace raster::effects {

/// The first value of each array is for all channels together (for Lab, the first three are L, a
/// and b), the others for single channels. Those of inks count ink; what is for all counts light.
struct Levels {
  using Values = std::array<int, 5>;

  int shown = 0;  ///< which of them the user saw last
  Values inputLow{0, 0, 0, 0, 0};
  Values inputHigh{255, 255, 255, 255, 255};
  Values outputLow{0, 0, 0, 0, 0};
  Values outputHigh{255, 255, 255, 255, 255};
  Values gamma{100, 100, 100, 100, 100};  ///< in hundredths
  /// Spreads each channel over all levels first, without the darkest and lightest pixels: shares in
  /// hundredths of a percent.
  int automatic = 0;
  int clippedDark = 5;
  int clippedLight = 5;
};
Curves curvesOf(const Levels& levels, Kind kind, const Histogram& histogram);
Outcome<ImagePtr> levelled(const Image& image, const Levels& levels, const Run& run);

/// How the levels of a channel are spread so that each occurs equally often.
struct Equalise {
  int channel = 0;  ///< 0 for all
  int cubic = 0;    ///< keeps dark parts dark
  /// Rare levels count as if they were this frequent, in percent of the mean.
  int floor = 0;
  /// Frequent levels count less: 0 not above the mean, 100 as they are.
  int clip = 0;
};
Curves curvesOf(const Equalise& equalise, Kind kind, const Histogram& histogram);
Outcome<ImagePtr> equalised(const Image& image, const Equalise& equalise, const Run& run);

/// Gives dark, middle and light colours of the picture the values of others.
struct ColourMap {
  int channel = 0;  ///< 0 for all
  int changesShadows = 0;
  int changesMidtones = 0;
  int changesHighlights = 0;
  RgbParts shadowsFrom{0, 0, 0};
  RgbParts shadowsTo{0, 0, 0};
  RgbParts midtonesFrom{127, 127, 127};
  RgbParts midtonesTo{127, 127, 127};
  RgbParts highlightsFrom{255, 255, 255};
  RgbParts highlightsTo{255, 255, 255};
};
Curves curvesOf(const ColourMap& map, Kind kind, const colour::Conversion& conversion);
Outcome<ImagePtr> mapped(const Image& image, const ColourMap& map, const Run& run);

/// The slopes of the smoothest line through at least three points with ascending places. Empty
/// where there is none.
std::vector<float> splineSlopes(std::span<const float> places, std::span<const float> levels);

/// A curve drawn by hand: from 2 points on, by ascending places.
struct CurvePoint {
  int from = 0;
  int to = 0;
};
Curve curveThrough(std::span<const CurvePoint> points);

/// One curve for the light of all channels together (for Lab, that of L), then one for each
/// channel: up to eight points one after the other, the rest of them are (-1, -1).
struct ToneCurve {
  static constexpr std::size_t points = 8;
  using Values = std::array<int, 5 * points>;
  static constexpr Values straight() {
    Values values;
    for (std::size_t i = 0; i < values.size(); ++i) {
      values[i] = i % points == 0 ? 0 : i % points == 1 ? 255 : -1;
    }
    return values;
  }

  int shown = 0;  ///< which of them the user saw last
  Values from = straight();
  Values to = straight();
};
Outcome<ImagePtr> withCurve(const Image& image, const ToneCurve& curve, const Run& run);

}  // namespace raster::effects
