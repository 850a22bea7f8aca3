// Finds the quickest way from one pixel format to another.
#pragma once

#include <memory>

#include "colour/Conversion.h"

namespace colour {

/// Of the profiles that tell what such pixels look like.
Model modelOf(PixelFormat format);

std::shared_ptr<const PixelConversion> pixelConversion(const WorkingSpace& space, PixelFormat from,
                                                       PixelFormat to, const ProfilePtr& embedded);

}  // namespace colour
