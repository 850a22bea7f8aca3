// A few words beside the pointer, or beside something that is shown above the drawing.
#pragma once

#include <string_view>

#include "surface/Bitmap.h"

namespace Tarmis {

/// White on the accent, with as many pixels to the desktop's as the view has.
CBitmap tipPicture(std::string_view text, double scale);

}  // namespace Tarmis
