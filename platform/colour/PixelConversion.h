// Turns rows of pixels from one format into another.
#pragma once

#include <cstddef>
#include <cstdint>

namespace colour {

/// How a pixel lies in memory. Samples of 16 bits stand in the machine's byte order.
enum class PixelFormat : std::uint8_t {
  grey8,
  grey16,
  rgb8,   ///< blue, green, red
  rgb16,  ///< blue, green, red
  cmyk8,  ///< 255 is full ink
  lab8,   ///< L, a, b from 0 to 255; a and b are neutral at 128
};

constexpr std::size_t bytesPerPixel(PixelFormat format) {
  constexpr std::size_t bytes[] = {1, 2, 3, 6, 4, 3};
  return bytes[static_cast<std::size_t>(format)];
}

/// Never changes once made; any number of threads may use it.
class PixelConversion {
 public:
  virtual ~PixelConversion() = default;

  /// Both rows may be one and the same where the two formats are equally large.
  virtual void row(const void* from, void* to, std::size_t pixels) const = 0;
};

}  // namespace colour
