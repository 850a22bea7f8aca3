// The pixels of a PNG file before they are packed: in pieces that threads make side by side.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

#include "raster/Image.h"

namespace raster::files {

/// The image must outlive it.
class PngRows {
 public:
  PngRows(const Image& image, bool joinsAlpha, bool isInterlaced);

  std::size_t pieces() const { return pieces_.size(); }
  std::string piece(std::size_t number) const;

 private:
  /// Pixels that come together: of an interlaced picture every so many, of others all.
  struct Pass {
    int x, y, across, down;
  };
  struct Piece {
    Pass pass;
    int firstRow;
    int endRow;
  };

  bool isBits() const { return image_.bitsPerPlane() == 1; }
  /// Of one row what belongs to a pass.
  void take(const Pass& pass, int y, std::uint8_t* to) const;
  template <class Sample>
  void takeSamples(const Pass& pass, int y, std::uint8_t* to) const;

  const Image& image_;
  const Image* alpha_;
  int sampleBytes_;
  int colourBytes_;
  int pixelBytes_;
  std::vector<Piece> pieces_;
};

}  // namespace raster::files
