// Where lines and curves cross each other or themselves.
#pragma once

#include <optional>
#include <vector>

#include "geometry/Segment.h"

namespace geometry {

struct Crossing {
  /// The parameters on the first and on the second.
  double t = 0;
  double u = 0;
  RealPoint point;
};

/// All crossings of two segments, up to nine for two curves, in the order of the first. An end that
/// lies on the other counts; of a stretch where both run along each other only its ends do. Lines
/// that look like one run along each other, too, unless `isExact`.
std::vector<Crossing> crossings(const Segment& a, const Segment& b, bool isExact = false);

/// All crossings with the endless line through two points: u is 0 at `p` and 1 at `q`.
std::vector<Crossing> crossingsWithLine(const Segment& curve, RealPoint p, RealPoint q);

/// Where a curve forms a loop.
std::optional<Crossing> selfCrossing(const Segment& curve);

/// A crossing of two paths: on the segments that end at these points.
struct PathCrossing : Crossing {
  std::size_t last = 0;
  std::size_t otherLast = 0;
};
std::vector<PathCrossing> crossings(const Path& a, const Path& b);

}  // namespace geometry
