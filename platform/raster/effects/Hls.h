// Hue, lightness and saturation in whole numbers, for effects that turn the colours of every pixel.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>

namespace raster::effects {

constexpr int fullTurn = 6144;  ///< of the hue: 1024 from red to yellow, as many to green and so on
constexpr int fullPart = 1024;  ///< of lightness and saturation

/// How far the levels of a scanned or photographed grey lie apart, of 255: its hue is chance, and
/// changes from one pixel to the next.
constexpr int greySpread = 12;

struct Hls {
  int hue = 0;
  int lightness = 0;
  int saturation = 0;

  friend bool operator==(const Hls&, const Hls&) = default;
};

using RgbLevels = std::array<int, 3>;  ///< red, green, blue

/// `full` is the highest level: 255 or 65535.
inline Hls toHls(const RgbLevels& rgb, int full) {
  const auto [red, green, blue] = rgb;
  const int high = std::max({red, green, blue});
  const int low = std::min({red, green, blue});
  const int sum = high + low;
  Hls hls{0, sum * 512 / full, 0};
  if (high == low) return hls;

  const int spread = high - low;
  hls.saturation = spread * fullPart / (hls.lightness > 512 ? 2 * full - sum : sum);
  if (red == high) {
    hls.hue = (green - blue) * 1024 / spread;
  } else if (green == high) {
    hls.hue = (blue - red) * 1024 / spread + 2048;
  } else {
    hls.hue = (red - green) * 1024 / spread + 4096;
  }
  if (hls.hue < 0) hls.hue += fullTurn;
  return hls;
}

inline RgbLevels toRgb(const Hls& hls, int full) {
  if (hls.saturation == 0) {
    const int level = hls.lightness * full / fullPart;
    return {level, level, level};
  }
  const int product = hls.lightness * hls.saturation / fullPart;
  const int high = hls.lightness > 512 ? hls.lightness - product + hls.saturation
                                       : (hls.saturation + fullPart) * hls.lightness / fullPart;
  const int low = 2 * hls.lightness - high;
  const auto part = [=](int hue) {
    if (hue >= fullTurn) hue -= fullTurn;
    if (hue < 0) hue += fullTurn;
    if (hue >= 1024 && hue <= 3072) return high * full / fullPart;
    if (hue >= 4096) return low * full / fullPart;
    const int way = hue < 1024 ? hue : 4096 - hue;
    return int(std::int64_t(low * 1024 + (high - low) * way) * full / (1024 * 1024));
  };
  return {part(hls.hue + 2048), part(hls.hue), part(hls.hue - 2048)};
}

}  // namespace raster::effects
