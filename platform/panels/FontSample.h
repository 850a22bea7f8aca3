// What a font looks like.
#pragma once

#include <string>

#include "surface/Bitmap.h"

namespace panels {

/// Black on clear ground; none for a family that is not installed. A font that cannot write the
/// words shows letters that it has.
CBitmap fontSample(const std::string& family, const std::string& words, PixelSize size,
                   double scale);

}  // namespace panels
