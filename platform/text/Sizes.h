// Type sizes that go up and down in steps.
#pragma once

#include <cstdint>
#include <span>

#include "base/Geometry.h"

namespace text {

/// What lists of sizes offer, in points.
std::span<const std::int16_t> listedSizes();
/// The next size of the list that is larger, or smaller; the size itself beyond the list's ends.
std::int32_t nextListedSize(std::int32_t size, bool larger);

/// By an amount up or down, from one point to 3000.
std::int32_t steppedSize(std::int32_t size, std::int32_t by);

}  // namespace text

/// As large as a text of the size looks under a matrix, or the size that looks so large.
std::int32_t sizeUnder(const Matrix& matrix, std::int32_t size, bool toLook);
