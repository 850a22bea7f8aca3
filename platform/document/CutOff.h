// Bitmaps of which the outline shows only a part.
#pragma once

#include "base/Result.h"
#include "colour/Conversion.h"
#include "document/Node.h"
#include "raster/Image.h"

namespace document {

/// Its picture, without a view of what the outline cuts off: for whoever counts or traces what
/// people see. The same picture where nothing is cut off.
raster::ImagePtr seenPicture(const Node& bitmap);

/// The pixels that the outline reaches.
PixelRect seenPixels(const Node& bitmap);

/// What leaves the drawing as a picture of its own, of all the pixels that the bitmap or its file
/// has: nothing that was cut off, no room in its place, and dots in their colours.
Outcome<raster::ImagePtr> cutOut(const Node& bitmap, const raster::ImagePtr& whole,
                                 const colour::Conversion& conversion);

/// Its outline as far as the picture lies in it: nodes can be dragged beyond, where nothing is.
std::shared_ptr<const geometry::Path> seenOutline(const Node& bitmap);

}  // namespace document
