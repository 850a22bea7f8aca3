/*
 * Takes the exact box of a path, point by point and then curve by curve, after a map has been put
 * on the points. The plain and the matrix variant share that loop. A pen's stroke is first made a
 * path itself and then measured.
 */
#include "geometry/Bounds.h"

namespace geometry {

namespace {

template <class Map>
Box boxOf(const Path& path, Map map) {
  Box box;
  for (std::size_t i = 0; i < path.points.size(); ++i) {
    // A start counts by itself: a subpath may be no more than that.
    if (path.types[i].isStart()) box.include(map(RealPoint(path.points[i])));
  }
  for (const SegmentPlace place : segmentsOf(path)) {
    const Segment s = place.segment();
    const Segment mapped{map(s.start), map(s.control1), map(s.control2), map(s.end), s.isLine};
    // A curve stays within the hull of its four points, so when these are inside, its costlier
    // exact box is spared. The start needs no test, being a subpath's start or the end before it.
    if (!box.contains(mapped.end) || !box.contains(mapped.control1) ||
        !box.contains(mapped.control2)) {
      box.include(mapped.box());
    }
  }
  return box;
}

}  // namespace

Rect bounds(const Path& path) {
  return boxOf(path, [](RealPoint p) { return p; }).outer();
}

Rect bounds(const Path& path, const Matrix& matrix) {
  return exactBounds(path, matrix).outer();
}

Box exactBounds(const Path& path, const Matrix& matrix) {
  return boxOf(path, [&](RealPoint p) { return matrix.map(p); });
}

Rect bounds(const Path& path, const Pen& pen) {
  return bounds(stroke(path, pen));
}

Rect enabledBounds(const Path& path) {
  Rect box;
  for (std::size_t i = 0; i < path.points.size(); ++i) {
    if (path.types[i].isNode() && path.types[i].isEnabled()) box.include(path.points[i]);
  }
  return box;
}

}  // namespace geometry
