#include "geometry/Runs.h"

#include "geometry/Roots.h"

namespace geometry {

namespace {

/// Shorter than this a segment has no direction worth following.
constexpr double pointSize = 0.5;

/// Where a curve stops and turns on the spot, between its ends.
Numbers<3> turningPoints(const Segment& s) {
  const RealPoint a = s.control1 - s.start, b = s.control2 - s.control1, c = s.end - s.control2;
  Numbers<3> places;
  if (dot(a, b) >= 0 && dot(b, c) >= 0 && dot(a, c) >= 0) return places;
  const double ab = cross(a, b), bc = cross(b, c), ca = cross(c, a);
  if (std::min({ab, bc, ca}) < 0 && std::max({ab, bc, ca}) > 0) return places;

  // The speed is least where velocity and acceleration are at right angles.
  const RealPoint d = b - a, e = c - b;
  const Bernstein<3> product{dot(a, d), (dot(a, e) + 2 * dot(b, d)) / 3,
                             (dot(c, d) + 2 * dot(b, e)) / 3, dot(c, e)};
  const double fast = length(a) + length(b) + length(c);
  for (const double t : rootsOf<3>(product)) {
    if (t > 1e-6 && t < 1 - 1e-6 && length(s.derivative(t)) < fast * 1e-8) places.add(t);
  }
  return places;
}

}  // namespace

Runs::Runs(const Path& path, const Matrix& matrix) {
  segments_.reserve(path.types.size());
  const bool moved = !matrix.isIdentity();
  SegmentWalk walk(path);
  for (std::size_t i = 0; i < path.types.size(); ++i) {
    if (!path.types[i].isStart()) continue;
    std::size_t next = i + 1;
    while (next < path.types.size() && !path.types[next].isStart()) ++next;
    Run run{segments_.size(), 0, path.types[i].isClosed(), matrix.map(RealPoint(path.points[i]))};
    for (; !(walk == SegmentWalk::End{}) && (*walk).last() < next; ++walk) {
      const Segment segment = (*walk).segment();
      add(moved ? segment.mapped(matrix) : segment);
    }
    run.count = segments_.size() - run.first;
    // Points left out at the end must not leave a gap.
    if (run.closed && run.count > 0) segments_[run.first].start = segments_.back().end;
    runs_.push_back(run);
    i = next - 1;
  }
}

void Runs::add(const Segment& segment) {
  const Box hull = segment.hull();
  if (hull.right - hull.left < pointSize && hull.top - hull.bottom < pointSize) return;
  double from = 0;
  if (!segment.isLine) {
    for (const double t : turningPoints(segment)) {
      segments_.push_back(segment.part(from, t));
      from = t;
    }
  }
  segments_.push_back(from == 0 ? segment : segment.part(from, 1));
}

}  // namespace geometry
