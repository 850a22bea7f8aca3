/*
 * Parts paths into broken lines, appended to whatever the store already holds. Each point goes
 * through the matrix first, so that step counts and the test for visibility are reckoned on mapped
 * curves. A curve then gets equal steps of its parameter, as many as its bend demands, and its end
 * is taken over as it is.
 */
#include "geometry/Flatten.h"

namespace geometry {

namespace {

/// All four points lie beyond the same border of the area.
bool surelyOutside(const RealPoint (&p)[4], const Box& area) {
  const auto all = [&](auto beyond) {
    return beyond(p[0]) && beyond(p[1]) && beyond(p[2]) && beyond(p[3]);
  };
  return all([&](RealPoint q) { return q.x < area.left; }) ||
         all([&](RealPoint q) { return q.x > area.right; }) ||
         all([&](RealPoint q) { return q.y < area.bottom; }) ||
         all([&](RealPoint q) { return q.y > area.top; });
}

// With a bend of 48 and a tolerance of 0.25 this gives the root of 144, so 12 steps. A straight
// and evenly spaced curve has no bend and keeps one step.
int stepsFor(const RealPoint (&p)[4], double tolerance) {
  const RealPoint a = p[0] - p[1] * 2 + p[2], b = p[1] - p[2] * 2 + p[3];
  // A step of h strays from its chord by h * h / 8 times the second derivative, 6 a to 6 b.
  const double bend = std::sqrt(std::max(dot(a, a), dot(b, b)));
  const double steps = std::ceil(std::sqrt(0.75 * bend / std::max(tolerance, 1e-6)));
  // The cap is applied before the cast, as an int could not hold a huge number.
  return steps < 1 ? 1 : static_cast<int>(std::min(steps, 65536.0));
}

}  // namespace

int stepsFor(const Segment& s, double tolerance) {
  if (s.isLine) return 1;
  return stepsFor({s.start, s.control1, s.control2, s.end}, tolerance);
}

void flatten(const Path& path, const Matrix& matrix, double tolerance, Polylines& lines,
             const Box* visible) {
  const std::size_t count = std::min(path.points.size(), path.types.size());
  lines.points.reserve(lines.points.size() + count);
  RealPoint last;
  for (std::size_t i = 0; i < count; ++i) {
    const PointKind kind = path.types[i].kind();
    if (kind != PointKind::control) {
      if (kind == PointKind::start && i > 0) lines.ends.push_back(lines.points.size());
      last = matrix.map(RealPoint(path.points[i]));
      lines.points.push_back(last);
      continue;
    }
    if (i + 2 >= count) break;
    const RealPoint p[4] = {last, matrix.map(RealPoint(path.points[i])),
                            matrix.map(RealPoint(path.points[i + 1])),
                            matrix.map(RealPoint(path.points[i + 2]))};
    i += 2;
    last = p[3];
    // A curve skipped here still gives its end below, so the line goes on from the right place.
    if (!visible || !surelyOutside(p, *visible)) {
      const int steps = stepsFor(p, tolerance);
      const RealPoint c = (p[1] - p[0]) * 3, b = (p[2] - p[1]) * 3 - c, a = p[3] - p[0] - c - b;
      const double step = 1.0 / steps;
      for (int k = 1; k < steps; ++k) {
        const double t = k * step;
        lines.points.push_back(((a * t + b) * t + c) * t + p[0]);
      }
    }
    lines.points.push_back(last);
  }
  if (count > 0) lines.ends.push_back(lines.points.size());
}

}  // namespace geometry
