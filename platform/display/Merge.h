// How the colour of an object and the colour below it become one.
#pragma once

#include "display/Pixel.h"
#include "fills/Lens.h"

namespace display {

/// `front` over `back`, both premultiplied; where both cover, the mode decides what is seen.
Pixel merged(Pixel front, Pixel back, fills::MergeMode mode);

}  // namespace display
