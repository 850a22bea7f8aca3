#include "geometry/Shapes.h"

namespace geometry {

namespace {

/// How far the control points of a quarter circle lie from its ends, as a part of the radius.
constexpr double quarterArc = 0.5522847498307936;

}  // namespace

Path rectangle(const Rect& box) {
  Path path;
  path.moveTo({box.left, box.bottom});
  path.lineTo({box.right, box.bottom});
  path.lineTo({box.right, box.top});
  path.lineTo({box.left, box.top});
  path.close();
  return path;
}

Path ellipse(const Rect& box) {
  const RealPoint centre = box.centre();
  const double x = box.width() / 2.0;
  const double y = box.height() / 2.0;
  const auto at = [&](double dx, double dy) { return rounded(centre + RealPoint{dx * x, dy * y}); };
  constexpr double k = quarterArc;
  Path path;
  path.moveTo(at(1, 0));
  path.curveTo(at(1, k), at(k, 1), at(0, 1));
  path.curveTo(at(-k, 1), at(-1, k), at(-1, 0));
  path.curveTo(at(-1, -k), at(-k, -1), at(0, -1));
  path.curveTo(at(k, -1), at(1, -k), at(1, 0));
  path.close();
  return path;
}

}  // namespace geometry
