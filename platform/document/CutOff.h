// Bitmaps of which the outline shows only a part.
#pragma once

#include "document/Node.h"
#include "raster/Image.h"

namespace document {

/// Its picture, without a view of what the outline cuts off: for whoever counts or traces what
/// people see. The same picture where nothing is cut off.
raster::ImagePtr seenPicture(const Node& bitmap);

/// Its outline as far as the picture lies in it: nodes can be dragged beyond, where nothing is.
std::shared_ptr<const geometry::Path> seenOutline(const Node& bitmap);

}  // namespace document
