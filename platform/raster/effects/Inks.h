// Process inks as the light that they leave on paper.
#pragma once

#include <algorithm>
#include <array>

#include "raster/effects/Hls.h"

namespace raster::effects {

using InkLevels = std::array<int, 4>;  ///< cyan, magenta, yellow, black

/// Each ink lets through a part of the light that the others leave.
inline RgbLevels lightOf(const InkLevels& ink) {
  const auto left = [&](int part) { return ((255 - part) * (255 - ink[3]) + 127) / 255; };
  return {left(ink[0]), left(ink[1]), left(ink[2])};
}

/// Inks that leave this light, with as much black as is wanted and has room.
inline void leaveLight(InkLevels& ink, const RgbLevels& light, int black) {
  ink[3] = std::min(black, 255 - std::ranges::max(light));
  const int left = 255 - ink[3];
  if (left == 0) return;  // black with any other inks
  for (std::size_t i = 0; i < 3; ++i) ink[i] = 255 - (light[i] * 255 + left / 2) / left;
}

}  // namespace raster::effects
