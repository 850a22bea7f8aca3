// Finds the nearest colour of a palette for millions of pixels.
#pragma once

#include <cstdint>
#include <vector>

#include "raster/Palette.h"

namespace raster {

/// Answers exactly what Palette::nearest does, and much quicker. For any number of threads.
class PaletteSearch {
 public:
  explicit PaletteSearch(const Palette& palette);

  int nearest(Rgb colour) const;

 private:
  // The cube of all colours is cut into cells, each with the few colours that can be nearest to any
  // point in it.
  static constexpr int cellBits = 4;

  std::vector<Rgb> colours_;
  std::vector<std::uint32_t> starts_;
  std::vector<std::uint8_t> candidates_;
};

}  // namespace raster
