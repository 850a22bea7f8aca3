// A colour transform as a table: values between its points are interpolated. Several times as quick
// as computing every pixel.
#pragma once

#include <memory>

#include "colour/Engine.h"
#include "colour/PixelConversion.h"

namespace colour {

/// Between formats of 8 bits. `transform` does the same with samples of 16 bits.
std::shared_ptr<const PixelConversion> gridOf(const engine::Transform& transform, PixelFormat from,
                                              PixelFormat to);

}  // namespace colour
