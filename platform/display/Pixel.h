// One pixel of a picture: alpha, red, green and blue from the highest byte down, the colours
// already multiplied by alpha.
#pragma once

#include <cstdint>

namespace display {

using Pixel = std::uint32_t;

constexpr Pixel clearPixel = 0;
constexpr Pixel white = 0xFFFFFFFF;

constexpr unsigned alphaOf(Pixel p) {
  return p >> 24;
}

/// All four parts times `factor` / 255, rounded.
constexpr Pixel scaled(Pixel p, unsigned factor) {
  constexpr std::uint64_t everySecondByte = 0x00FF00FF00FF00FF;
  constexpr std::uint64_t half = 0x0080008000800080;
  std::uint64_t spread = ((std::uint64_t(p) | (std::uint64_t(p) << 24)) & everySecondByte) * factor;
  spread += half;
  spread = ((spread + ((spread >> 8) & everySecondByte)) >> 8) & everySecondByte;
  return static_cast<Pixel>(spread) | static_cast<Pixel>(spread >> 24);
}

constexpr Pixel over(Pixel front, Pixel back) {
  return front + scaled(back, 255 - alphaOf(front));
}

/// From colours that are not yet multiplied by alpha.
constexpr Pixel pixel(unsigned red, unsigned green, unsigned blue, unsigned alpha = 255) {
  return scaled(0xFF000000u | red << 16 | green << 8 | blue, alpha);
}

}  // namespace display
