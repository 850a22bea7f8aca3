// Work on the rows of an image, shared among the processor's cores.
#pragma once

#include <algorithm>
#include <cstddef>

#include "base/Threads.h"

namespace raster {

/// Calls work(first, last) for stripes of rows, on several threads where that pays.
template <class Work>
void inStripes(int rows, int width, Work work) {
  constexpr int stripe = 32;
  const auto count = static_cast<std::size_t>((rows + stripe - 1) / stripe);
  const auto one = [&](std::size_t i) {
    const int first = static_cast<int>(i) * stripe;
    work(first, std::min(rows, first + stripe));
  };
  if (std::size_t(rows) * std::size_t(width) < 100'000) {
    for (std::size_t i = 0; i < count; ++i) one(i);
  } else {
    parallelFor(count, one);
  }
}

}  // namespace raster
