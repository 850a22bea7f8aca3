// Lengths along a path: where a distance from its start leads, and how far along a place lies.
#pragma once

#include <vector>

#include "geometry/Segment.h"

namespace geometry {

/// Measures a path once for many questions. Distances run on from one subpath to the next; the gap
/// between them has no length.
class Ruler {
 public:
  /// Lengths are those that are seen once `toFlat` has brought the path onto its own plane.
  explicit Ruler(const Path& path, const Matrix& toFlat = {});

  double length() const { return stretches_.empty() ? 0 : stretches_.back().end; }

  struct Place {
    RealPoint point;
    /// Of length 1, or (0, 0) where the path is only a point.
    RealPoint direction;
    /// On the segment that ends at this point of the path.
    std::size_t last = 0;
    double t = 0;
  };
  /// Distances before the start and beyond the end lead to those.
  Place at(double distance) const;
  double distanceOf(std::size_t last, double t) const;
  /// Distance from the start to the place nearest to a point.
  double nearestDistance(RealPoint point) const;

 private:
  struct Stretch {
    Segment segment;
    std::size_t last = 0;
    double start = 0;
    double end = 0;
  };
  Segment flat(const Segment& segment) const {
    return toFlat_.isIdentity() ? segment : segment.mapped(toFlat_);
  }

  Matrix toFlat_;
  std::vector<Stretch> stretches_;
  RealPoint origin_;
};

/// The parts of a path between distances along it, in order. Neighbours share their ends exactly.
std::vector<Path> cutAt(const Path& path, std::vector<double> distances);

}  // namespace geometry
