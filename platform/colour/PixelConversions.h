// Finds the quickest way from one pixel format to another.
#pragma once

#include <memory>

#include "colour/Conversion.h"

namespace colour {

std::shared_ptr<const PixelConversion> pixelConversion(const WorkingSpace& space, PixelFormat from,
                                                       PixelFormat to, const ProfilePtr& embedded);

}  // namespace colour
