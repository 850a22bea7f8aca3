#include "geometry/Path.h"

namespace geometry {

void Path::moveTo(Point p) {
  points.push_back(p);
  types.emplace_back(PointKind::start);
  types.back().setEnd(true);
}

void Path::lineTo(Point p) {
  if (types.back().kind() != PointKind::start) types.back().setEnd(false);
  points.push_back(p);
  types.emplace_back(PointKind::line);
  types.back().setEnd(true);
}

void Path::curveTo(Point control1, Point control2, Point end) {
  if (types.back().kind() != PointKind::start) types.back().setEnd(false);
  points.insert(points.end(), {control1, control2, end});
  types.insert(types.end(), {PointKind::control, PointKind::control, PointKind::curve});
  types.back().setEnd(true);
}

void Path::close() {
  size_t first = points.size();
  while (first > 0 && types[--first].kind() != PointKind::start) {
  }
  if (first + 1 >= points.size()) return;
  if (points.back() != points[first]) lineTo(points[first]);
  types[first].setClosed(true);
  types.back().setClosed(true);
  types.back().setEnd(false);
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

}  // namespace geometry
