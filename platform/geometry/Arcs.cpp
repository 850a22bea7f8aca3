#include "geometry/Arcs.h"

#include <numbers>

namespace geometry {

void appendArc(std::vector<Segment>& line, RealPoint from, RealPoint centre, double angle,
               double tolerance) {
  const RealPoint arm = from - centre;
  const double radius = length(arm);
  // A quarter of a circle strays by 0.00027 of its radius, half of it by 64 times less.
  constexpr double quarter = std::numbers::pi / 2;
  const double size = std::abs(angle);
  // Corners of turned shapes lie at whole numbers, and are not quite as right as they were.
  constexpr double imprecise = 1e-3;
  int parts = std::max(1, static_cast<int>(std::ceil(size / quarter - imprecise)));
  while (parts < 64 && 0.00027 * radius * std::pow(size / parts / quarter, 6) > tolerance) {
    ++parts;
  }
  const double step = angle / parts, handle = 4.0 / 3 * std::tan(step / 4);
  RealPoint at = from, spoke = arm;
  for (int i = 1; i <= parts; ++i) {
    const double c = std::cos(step * i), s = std::sin(step * i);
    const RealPoint to{arm.x * c - arm.y * s, arm.x * s + arm.y * c};
    const RealPoint control1 = spoke + RealPoint{-spoke.y, spoke.x} * handle;
    const RealPoint control2 = to - RealPoint{-to.y, to.x} * handle;
    line.push_back(Segment::curve(at, centre + control1, centre + control2, centre + to));
    at = centre + to;
    spoke = to;
  }
}

}  // namespace geometry
