// Smooth curves along a row of points: lines drawn by hand, stretches with too many nodes.
#pragma once

#include <span>
#include <vector>

#include "geometry/Segment.h"

namespace geometry {

/// The cubic from the first point to the last that keeps closest to those between.
struct PointFit {
  Segment curve;
  double farthest = 0;
  /// Which point lies farthest off.
  std::size_t worst = 0;
};
/// The directions, of length 1, are those in which the curve leaves and arrives.
PointFit fitPoints(std::span<const RealPoint> points, RealPoint leaving, RealPoint arriving);
/// One segment in place of several: a line if they are lines.
PointFit fitSegments(std::span<const Segment> segments);

struct LineDrawnByHand {
  std::vector<RealPoint> points;
  /// Ends where it began.
  bool closed = false;
  /// How an open line begins and ends, when that is known: directions of length 1.
  RealPoint leaving{};
  RealPoint arriving{};
};
/// As few curves as keep within the tolerance. The line stays smooth but where it turns by more
/// than `sharpestTurn` degrees on the spot: there it gets a corner.
Path fitLine(const LineDrawnByHand& line, double tolerance, double sharpestTurn = 60);

}  // namespace geometry
