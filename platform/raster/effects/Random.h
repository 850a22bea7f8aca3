// Random numbers that are the same each time, for any number of threads: every row has its own.
#pragma once

#include <cstdint>

namespace raster::effects {

class Random {
 public:
  explicit Random(int row) : state_(std::uint32_t(row) * 2654435761u + 1) {
    // Neighbouring rows begin alike.
    for (int i = 0; i < 4; ++i) next();
  }

  /// From 0 to 32767.
  int next() {
    state_ = state_ * 1664525u + 1013904223u;
    return int(state_ >> 17);
  }

 private:
  std::uint32_t state_;
};

}  // namespace raster::effects
