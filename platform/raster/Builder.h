// Makes an image: reserve it, write its rows, finish.
#pragma once

#include <cstdint>
#include <memory>

#include "base/Result.h"
#include "raster/Image.h"

namespace raster {

/// The most that one image may take.
constexpr std::uint64_t largestImage = std::uint64_t(4) << 30;
constexpr int longestSide = 1'000'000;
constexpr int mostPlanes = 32;

class Builder {
 public:
  /// All samples begin as 0. Fails for empty and for enormous sizes, and when memory is short.
  /// `planes` counts for deviceN only.
  static Outcome<Builder> make(Kind kind, PixelSize size, int planes = 1);

  Kind kind() const { return kind_; }
  PixelSize size() const { return size_; }
  int planes() const { return planes_; }
  std::size_t rowBytes() const { return rowBytes_; }
  std::uint8_t* row(int y) { return pixels_.get() + rowBytes_ * std::size_t(y); }

  /// Paints an area, as far as it lies in the image, with the colour or what comes closest to it.
  void fill(const PixelRect& area, const colour::Colour& colour,
            const colour::Conversion& conversion);
  /// Copies an area of an image of the same kind to a place; what sticks out is left out.
  void copy(PixelPoint to, const Image& from, const PixelRect& area);

  Properties properties;

  /// The builder is empty afterwards.
  ImagePtr finish();

 private:
  Builder() = default;
  std::size_t bytesPerPixel() const {
    return std::size_t(planes_) * std::size_t(bitsPerPlane(kind_)) / 8;
  }

  Kind kind_ = Kind::rgb;
  PixelSize size_;
  int planes_ = 0;
  std::size_t rowBytes_ = 0;
  std::shared_ptr<std::uint8_t[]> pixels_;
};

}  // namespace raster
