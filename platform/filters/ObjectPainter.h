// Paints objects for the operation that makes a bitmap of them.
#pragma once

#include "document/operations/BitmapMaking.h"

namespace filters {

Outcome<document::PaintedObjects> paintObjects(const document::Version& version,
                                               const std::vector<document::NodeId>& objects,
                                               const IDrawConvertToBitmapData& wanted,
                                               const Progress* progress = nullptr);

}  // namespace filters
