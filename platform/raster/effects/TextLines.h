// The direction of text and rules on a page.
#pragma once

#include <optional>

#include "raster/effects/Page.h"

namespace raster::effects {

/// In whole degrees, downwards to the right; from -90 to 90. Lines drawn along text cross the most
/// ink on it and none between it, so at the right angle their counts differ most.
std::optional<int> directionOfText(const Page& page, double dotsPerInch);

}  // namespace raster::effects
