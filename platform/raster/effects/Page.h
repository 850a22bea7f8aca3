// A small grey copy of a scanned page, as its measuring needs it.
#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <vector>

#include "base/Geometry.h"
#include "base/Result.h"
#include "raster/effects/Run.h"

namespace raster::effects {

class Page {
 public:
  explicit Page(const Image& grey);

  int width() const { return width_; }
  int height() const { return height_; }
  std::uint8_t at(int x, int y) const { return pixels_[std::size_t(y * width_ + x)]; }

  Page mirrored(bool leftToRight) const;
  /// Only white (above the threshold) and black.
  void cut(int threshold);

 private:
  int width_;
  int height_;
  std::vector<std::uint8_t> pixels_;
};

/// Greys with at most 50 dots per inch.
Outcome<ImagePtr> reducedPage(const Image& image, const Run& run);

/// The extremes of a row or column, and those next to them.
class LineLevels {
 public:
  void add(int level);
  /// Whether anything dark stands on light paper. Paper darker than `darkestPaper` is none.
  bool hasContent(int darkestPaper) const;

 private:
  int low_ = 255, nextLow_ = 255;
  int high_ = 0, nextHigh_ = 0;
};

/// The rows and columns between which there is content; all four are inside.
struct Edges {
  int left = 0, top = 0, right = 0, bottom = 0;
  bool areFound = false;  ///< all of them
};

/// Each edge must be confirmed three lines further in, so that dust doesn't count.
Edges edgesOf(const Page& page, int darkestPaper);

}  // namespace raster::effects
