// The drawing profiles that come with the program.
#pragma once

#include <vector>

#include "document/CDrawingProfile.h"

namespace samples {

std::vector<DrawingProfileParams> profiles();

}  // namespace samples
