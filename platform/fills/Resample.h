// Pictures made larger or smaller without losing or doubling any of their lines.
#pragma once

#include <functional>

#include "fills/Shading.h"

namespace fills {

/// Each pixel of the result is the average of what it covers. `read` fills in one row of the
/// source.
raster::Picture resampled(PixelSize from, PixelSize to,
                          const std::function<void(int row, std::uint32_t* pixels)>& read);

}  // namespace fills
