// What cameras write beside their pictures.
#pragma once

#include <cstdint>
#include <span>

#include "base/Resolution.h"

namespace raster::files {

struct Exif {
  /// 1 for upright; otherwise how the picture must be turned.
  int orientation = 1;
  /// Dots per metre, 0 where nothing is said.
  double horizontal = 0;
  double vertical = 0;
};

/// `block` begins with the mark "Exif". Whatever is damaged counts as not said.
Exif readExif(std::span<const std::uint8_t> block);

}  // namespace raster::files
