// Cuts pictures into tiles that several threads draw at once.
#pragma once

#include <functional>

#include "display/Canvas.h"
#include "raster/Image.h"

namespace display {

constexpr int tileSide = Rasteriser::widest;

/// Calls `draw` for all tiles of an area, from several threads, each with a canvas of its own.
void forTiles(const PixelRect& area, const std::function<void(Canvas&, const PixelRect&)>& draw);

/// The picture of an area. `draw` must begin the canvas with the tile given.
raster::Picture drawInTiles(const PixelRect& area,
                            const std::function<void(Canvas&, const PixelRect&)>& draw);

}  // namespace display
