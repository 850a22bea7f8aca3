// How the colour of an object and the colour below it become one.
#pragma once

#include "display/Pixel.h"
#include "fills/Lens.h"

namespace display {

/// What `front` becomes where it lies over `back`, both premultiplied; it covers as much as before.
Pixel merged(Pixel front, Pixel back, fills::MergeMode mode);

}  // namespace display
