// Looking at pictures in tests.
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "surface/DeviceContext.h"

/// A black picture with a context for all of it.
struct Picture {
  explicit Picture(PixelSize size, double scale = 1,
                   surface::Feedback feedback = surface::Feedback::inThePicture)
      : surface({int(size.width * scale + 0.5), int(size.height * scale + 0.5)}, scale, feedback),
        dc(surface, {0, 0, surface.size().width, surface.size().height}) {}

  surface::Surface surface;
  CDC dc;

  std::vector<std::uint32_t> pixels() const {
    return {surface.pixels().begin(), surface.pixels().end()};
  }
  COLORREF at(int x, int y) const {
    const std::uint32_t pixel = surface.pixels()[std::size_t(y) * surface.size().width + x];
    return RGB(pixel >> 16 & 0xFF, pixel >> 8 & 0xFF, pixel & 0xFF);
  }
  /// One sign for each pixel: a dot where it is black.
  std::string drawing() const {
    std::string result;
    for (int y = 0; y < surface.size().height; ++y) {
      result += '\n';
      for (int x = 0; x < surface.size().width; ++x) result += at(x, y) ? '#' : '.';
    }
    return result;
  }
};

constexpr COLORREF white = RGB(255, 255, 255);
