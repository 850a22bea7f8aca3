// A colour transform as a table: values between its points are interpolated. Several times as quick
// as computing every pixel.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>

#include "colour/PixelConversion.h"

namespace colour {

/// Turns `count` pixels with samples of 16 bits into others. Is called by several threads at once.
using FineConversion =
    std::function<void(const std::uint16_t* from, std::uint16_t* to, std::size_t count)>;

/// Between formats of 8 bits, doing what `fine` does.
std::shared_ptr<const PixelConversion> gridOf(const FineConversion& fine, PixelFormat from,
                                              PixelFormat to);

/// For pixels of blue, green, red, and a byte that stays as it is.
std::shared_ptr<const PixelConversion> screenGridOf(const FineConversion& fine);

}  // namespace colour
