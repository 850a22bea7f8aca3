// A path taken apart into runs of segments that a pen can follow.
#pragma once

#include <span>
#include <vector>

#include "geometry/Segment.h"

namespace geometry {

/// Each segment begins where the last one ended and has a direction everywhere: those that are mere
/// points are left out, and curves are parted where they turn on the spot.
class Runs {
 public:
  /// The matrix is applied first.
  Runs(const Path& path, const Matrix& matrix);

  struct Run {
    std::size_t first = 0;
    std::size_t count = 0;
    bool closed = false;
    /// Where it begins: all there is of a subpath that is only a point.
    RealPoint start;
  };
  const std::vector<Run>& runs() const { return runs_; }
  std::span<const Segment> segments(const Run& run) const {
    return {segments_.data() + run.first, run.count};
  }

 private:
  void add(const Segment& segment);

  std::vector<Segment> segments_;
  std::vector<Run> runs_;
};

}  // namespace geometry
