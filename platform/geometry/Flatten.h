// Curves as broken lines, for drawing and for calculations that know only lines.
#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "geometry/Segment.h"

namespace geometry {

/// Broken lines one behind the other in one store, so that thousands cost no allocation each.
/// A closed one repeats its first point.
struct Polylines {
  std::vector<RealPoint> points;
  /// For each line the index behind its last point.
  std::vector<std::size_t> ends;

  std::size_t size() const { return ends.size(); }
  std::span<const RealPoint> operator[](std::size_t i) const {
    const std::size_t first = i == 0 ? 0 : ends[i - 1];
    return {points.data() + first, ends[i] - first};
  }
  /// Keeps the store for the next use.
  void clear() {
    points.clear();
    ends.clear();
  }
};

/// Appends each subpath, taken through the matrix, as a line that stays within the tolerance of the
/// curve. Both are measured behind the matrix: in pixels when it leads to pixels. A subpath of one
/// point gives a line of one point.
///
/// With `visible`, curves that surely lie outside that area become single lines. Filling gives the
/// same picture inside it, and enlarged drawings stay quick.
void flatten(const Path& path, const Matrix& matrix, double tolerance, Polylines& lines,
             const Box* visible = nullptr);

/// Into how many equal steps of the parameter a curve must be parted.
int stepsFor(const Segment& segment, double tolerance);

}  // namespace geometry
