// Reads the pixels of an image of any kind as rows of one plain format.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

#include "colour/PixelConversion.h"
#include "raster/Image.h"

namespace raster {

/// How pixels of a kind lie in memory, or are unpacked to.
colour::PixelFormat pixelFormatOf(Kind kind);

/// For any number of threads. The image must outlive it.
class Rows {
 public:
  Rows(const Image& image, colour::PixelFormat format, const colour::Conversion& conversion);

  /// `to` has room for `count` pixels of the format.
  void read(int y, int left, int count, void* to) const;

 private:
  void readPlain(const std::uint8_t* row, int left, int count, std::uint8_t* to) const;

  const Image& image_;
  /// The format in which the image's pixels lie, or are unpacked to.
  colour::PixelFormat plain_;
  colour::PixelFormat format_;
  bool isPacked_;
  std::shared_ptr<const colour::PixelConversion> conversion_;
  std::array<std::array<std::uint8_t, 4>, 256> palette_{};
  std::vector<std::array<std::uint8_t, 4>> inks_;
};

}  // namespace raster
