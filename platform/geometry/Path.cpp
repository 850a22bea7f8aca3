/*
 * Builds outlines by appending points and types together, so that both lists stay equally long.
 * Closing looks back for the last start and marks that subpath's two ends. The check for
 * well-formedness goes through the types once, counting the control points before each node.
 */
#include "geometry/Path.h"

namespace geometry {

void Path::moveTo(Point p) {
  points.push_back(p);
  types.emplace_back(PointKind::start);
}

void Path::lineTo(Point p) {
  points.push_back(p);
  types.emplace_back(PointKind::line);
}

void Path::curveTo(Point control1, Point control2, Point end) {
  for (const Point& point : {control1, control2, end}) points.push_back(point);
  for (const PointKind kind : {PointKind::control, PointKind::control, PointKind::curve})
    types.emplace_back(kind);
}

void Path::close() {
  size_t first = points.size();
  while (first > 0 && types[--first].kind() != PointKind::start) {
  }
  // An empty path or a lone start has nothing to close and stays as it is.
  if (first + 1 >= points.size()) return;
  if (points.back() != points[first]) lineTo(points[first]);
  // Marked only once the repeated point is there: the flag takes the node bit from the last point,
  // while a start keeps it.
  types[first].setClosed(true);
  types.back().setClosed(true);
}

void Path::append(const Path& other) {
  points.insert(points.end(), other.points.begin(), other.points.end());
  types.insert(types.end(), other.types.begin(), other.types.end());
}

void Path::transform(const Matrix& matrix) {
  for (Point& p : points) p = matrix.map(p);
}

Rect Path::pointBox() const {
  Rect box;
  for (const Point p : points) box.include(p);
  return box;
}

bool Path::isWellFormed() const {
  if (points.size() != types.size()) return false;
  if (types.empty()) return true;
  if (!types.front().isStart()) return false;
  int controls = 0;
  for (const NodeType type : types) {
    if (type.isControl()) {
      ++controls;
    } else {
      if (controls != (type.kind() == PointKind::curve ? 2 : 0)) return false;
      controls = 0;
    }
  }
  return controls == 0;
}

}  // namespace geometry
