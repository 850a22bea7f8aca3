// Single bits in a row of a black and white image.
#pragma once

#include <cstdint>

namespace raster {

inline bool bit(const std::uint8_t* row, int x) {
  return row[x / 8] & 0x80 >> x % 8;
}

inline void setBit(std::uint8_t* row, int x, bool on) {
  const int mask = 0x80 >> x % 8;
  row[x / 8] = static_cast<std::uint8_t>(on ? row[x / 8] | mask : row[x / 8] & ~mask);
}

}  // namespace raster
