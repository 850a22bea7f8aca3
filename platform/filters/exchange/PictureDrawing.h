// Pictures made of pixels as drawings that hold nothing else.
#pragma once

#include "base/Result.h"
#include "document/Draft.h"
#include "raster/Image.h"

namespace filters {

/// As large as its resolution says, with its middle in the middle of the page.
Outcome<document::Drawing> drawingOf(const raster::ImagePtr& image);

}  // namespace filters
