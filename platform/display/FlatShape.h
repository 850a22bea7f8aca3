// An outline as the rasteriser wants it: straight lines between points of 1/256 pixel.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "display/SketchMemory.h"
#include "geometry/Flatten.h"

namespace display {

/// Whole numbers, so that a picture is the same however it is cut into tiles.
struct FinePoint {
  std::int32_t x = 0;
  std::int32_t y = 0;

  friend bool operator==(FinePoint, FinePoint) = default;
};

constexpr int fineUnits = 256;

/// Shapes are the same in every reach that begins and ends at multiples of this many pixels, and at
/// least so far from what is looked at.
constexpr int reachStep = 4096;

constexpr std::size_t longestStrip = 64;

/// Places are counted from a pixel of the shape's own, so that they stay small at any zoom.
class FlatShape {
 public:
  /// A run of connected lines and the box around it, so that runs far from a tile cost nothing.
  struct Strip {
    std::uint32_t first = 0;
    std::uint32_t count = 0;
    FinePoint least;
    FinePoint most;
  };

  FlatShape() = default;
  /// Closes each line. What lies outside `reach` (in pixels; at most four million across) is moved
  /// to its border, which changes nothing inside.
  FlatShape(const geometry::Polylines& lines, const PixelRect& reach, bool mayOverlap = false);

  bool isEmpty() const { return strips_.empty(); }
  /// Whether parts of it may lie on each other within a pixel, where that can be seen. Such a shape
  /// takes longer to draw, and is always filled by the non-zero rule.
  bool mayOverlap() const { return mayOverlap_; }
  PixelPoint origin() const { return origin_; }
  /// The pixels that the shape can touch.
  const PixelRect& box() const { return box_; }
  std::span<const Strip> strips() const { return strips_; }
  std::span<const FinePoint> points(const Strip& strip) const {
    return {points_.data() + strip.first, strip.count};
  }
  std::size_t bytes() const {
    return sizeof *this + strips_.capacity() * sizeof(Strip) +
           points_.capacity() * sizeof(FinePoint);
  }

 private:
  PixelPoint origin_;
  bool mayOverlap_ = false;
  PixelRect box_;
  std::vector<Strip, SketchAllocator<Strip>> strips_;
  std::vector<FinePoint, SketchAllocator<FinePoint>> points_;
};

}  // namespace display
