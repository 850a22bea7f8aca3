// Fills an image with a smooth copy of another one in a different size.
#pragma once

#include "raster/Builder.h"

namespace raster {

/// Both are of one kind with as many planes, and not of the kind `palette`. Black and white becomes
/// grey.
void resample(const Image& from, Builder& to);

}  // namespace raster
