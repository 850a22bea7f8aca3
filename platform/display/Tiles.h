// Cuts pictures into tiles that several threads draw at once.
#pragma once

#include <functional>

#include "display/Canvas.h"
#include "raster/Image.h"

namespace display {

constexpr int tileSide = Rasteriser::widest;

/// The picture of an area. Calls `draw` from several threads, each with a canvas of its own, which
/// it must begin with the tile given.
raster::Picture drawInTiles(const PixelRect& area,
                            const std::function<void(Canvas&, const PixelRect&)>& draw);

}  // namespace display
