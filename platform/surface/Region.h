// An area of any shape made of pixels: what is to be painted, and what drawing is kept to.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "base/Geometry.h"

enum RegionOp { RGN_AND = 1, RGN_OR, RGN_XOR, RGN_DIFF };

/// A value: cheap to copy, and copies don't touch each other.
class CRgn {
 public:
  /// Nothing.
  CRgn() = default;
  CRgn(const PixelRect& rect);
  /// The pixels whose centres lie inside, also where the outline winds around them twice.
  static CRgn CreatePolygonRgn(std::span<const PixelPoint> corners);

  bool isEmpty() const;
  PixelRect box() const;
  /// The region as rectangles that don't overlap, from top to bottom and left to right.
  std::vector<PixelRect> rects() const;

  bool PtInRegion(PixelPoint point) const;

  void CombineRgn(const CRgn& other, RegionOp how);

  friend bool operator==(const CRgn& a, const CRgn& b);

 private:
  struct Shape;
  std::shared_ptr<const Shape> shape_;
};

using HRGN = CRgn;
