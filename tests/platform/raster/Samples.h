// Pictures for tests.
#pragma once

#include <cstdlib>

#include "raster/Builder.h"
#include "raster/Convert.h"

namespace raster::test {

inline const colour::Conversion& plain() {
  return *colour::Conversion::plain();
}

inline Builder builder(Kind kind, int width, int height, int planes = 1) {
  return *Builder::make(kind, {width, height}, planes);
}

/// Red grows to the right, green downwards, blue towards the top right; nothing repeats.
inline ImagePtr gradient(int width, int height) {
  Builder made = builder(Kind::rgb, width, height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      std::uint8_t* pixel = made.row(y) + x * 3;
      pixel[2] = static_cast<std::uint8_t>(x * 255 / width);
      pixel[1] = static_cast<std::uint8_t>(y * 255 / height);
      pixel[0] = static_cast<std::uint8_t>((x + height - y) * 255 / (width + height));
    }
  }
  return made.finish();
}

/// With some noise, as a photograph has it.
inline ImagePtr grainy(int width, int height) {
  const ImagePtr smooth = gradient(width, height);
  Builder made = builder(Kind::rgb, width, height);
  std::uint32_t state = 1;
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width * 3; ++x) {
      state = state * 1664525 + 1013904223;
      made.row(y)[x] = static_cast<std::uint8_t>(smooth->row(y)[x] * 15 / 16 + (state >> 28));
    }
  }
  return made.finish();
}

/// The same with 16 bits, all of which tell something.
inline ImagePtr grainy16(int width, int height) {
  const ImagePtr bytes = grainy(width, height);
  Builder made = builder(Kind::rgb16, width, height);
  std::uint32_t state = 1;
  for (int y = 0; y < height; ++y) {
    auto* const row = reinterpret_cast<std::uint16_t*>(made.row(y));
    for (int x = 0; x < width * 3; ++x) {
      state = state * 1664525 + 1013904223;
      row[x] = static_cast<std::uint16_t>(bytes->row(y)[x] << 8 | state >> 24);
    }
  }
  return made.finish();
}

/// Opaque at the left, clear at the right.
inline ImagePtr fading(int width, int height) {
  Builder made = builder(Kind::mask, width, height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      made.row(y)[x] = static_cast<std::uint8_t>(255 - x * 255 / width);
    }
  }
  return made.finish();
}

/// How far the painted pictures are apart: the mean difference of a channel, from 0 to 255.
inline double difference(const Image& a, const Image& b) {
  if (a.size() != b.size()) return 255;
  const auto first = a.picture(0, plain());
  const auto second = b.picture(0, plain());
  double sum = 0;
  for (std::size_t i = 0; i < first->pixels.size(); ++i) {
    for (int shift = 0; shift < 32; shift += 8) {
      const auto channel = [shift](std::uint32_t pixel) { return int(pixel >> shift & 255); };
      sum += std::abs(channel(first->pixels[i]) - channel(second->pixels[i]));
    }
  }
  return sum / double(first->pixels.size()) / 4;
}

}  // namespace raster::test
