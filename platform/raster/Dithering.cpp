/*
 * Prepares the weights and row buffers with which Diffusion passes rounding errors on, and
 * computes the patterns that need no neighbours.
 */
#include "raster/Dithering.h"

#include <cmath>

namespace raster {

template <std::size_t channels>
Diffusion<channels>::Diffusion(Dither method, int strength, int width) : width_(width) {
  const auto add = [&](int ahead, std::size_t down, int part, int whole) {
    // At strength 50 a share of 7/16 becomes 0.21875.
    shares_.push_back({ahead, down, float(part) / float(whole) * float(strength) / 100});
  };
  if (method == Dither::floydSteinberg) {
    add(1, 0, 7, 16);
    add(-1, 1, 3, 16);
    add(0, 1, 5, 16);
    add(1, 1, 1, 16);
  } else {
    constexpr int jarvis[] = {7, 5, 3, 5, 7, 5, 3, 1, 3, 5, 3, 1};
    constexpr int stucki[] = {8, 4, 2, 4, 8, 4, 2, 1, 2, 4, 2, 1};
    const bool isJarvis = method == Dither::jarvis;
    const int* parts = isJarvis ? jarvis : stucki;
    const int whole = isJarvis ? 48 : 42;
    add(1, 0, parts[0], whole);
    add(2, 0, parts[1], whole);
    // The first five parts go to the next row, the other five to the one after, each from two
    // pixels behind to two ahead.
    for (int i = 0; i < 10; ++i) add(i % 5 - 2, i < 5 ? 1 : 2, parts[i + 2], whole);
  }
  // Two spare places on each side take shares that leave the image.
  for (auto& row : errors_) row.resize(static_cast<std::size_t>(width) + 4);
}

// The constructor is defined here, so other channel counts need a line too.
template class Diffusion<1>;
template class Diffusion<3>;

float liftAt(Dither method, int x, int y) {
  if (method == Dither::scattered) {
    // Neighbours get values far apart, and no row or column is like another.
    const double slope = 0.06711056 * x + 0.00583715 * y;
    const double value = 52.9829189 * (slope - std::floor(slope));
    return static_cast<float>(value - std::floor(value) - 0.5);
  }
  // The bits of x ^ y and y, interleaved and reversed, give the classic 8 x 8 pattern.
  int place = 0;
  // For x = 1, y = 0 the place is 32.
  for (int bit = 0; bit < 3; ++bit) {
    place = place << 2 | ((x ^ y) >> bit & 1) << 1 | (y >> bit & 1);
  }
  return (float(place) + 0.5f) / 64 - 0.5f;
}

}  // namespace raster
