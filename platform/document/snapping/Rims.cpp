#include "document/snapping/Rims.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace document {

RealPoint Rim::towards(RealPoint way) const {
  const double radius =
      std::hypot(cross(way, last), cross(first, way)) / std::abs(cross(first, last));
  return middle + way * (1 / radius);
}

std::optional<Rim> rimOf(const geometry::Segment& arc) {
  const RealPoint out = arc.control1 - arc.start, back = arc.control2 - arc.end;
  const double turn = cross(out, back);
  if (arc.isLine || turn == 0) return std::nullopt;
  // However an arc is stretched and skewed, its handles reach equally far towards the place where
  // its tangents meet, and the less far, the more it turns.
  const double reach = turn / cross(arc.end - arc.start, back);
  const double other = turn / cross(arc.end - arc.start, out);
  if (!(reach > 0 && std::abs(reach - other) < 0.002)) return std::nullopt;
  double angle = 4 * std::atan(std::sqrt(std::max(0.0, 1 - 0.75 * (reach + other))));
  // Lengths in whole units tell it less exactly than the tangents of what isn't skewed, and
  // programs draw quarters in slightly different ways.
  const double seen = std::atan2(std::abs(turn), -dot(out, back));
  constexpr double quarter = std::numbers::pi / 2;
  if (std::abs(angle - seen) < 0.002) angle = seen;
  if (std::abs(angle - quarter) < 0.012) angle = quarter;
  // The middle of an arc that hardly turns can't be told from whole units.
  constexpr double leastTurn = 0.7;
  if (angle < leastTurn) return std::nullopt;
  const RealPoint tip = arc.start + out * (1 / reach), between = (arc.start + arc.end) * 0.5;
  const double sine = std::sin(angle / 2);
  const RealPoint middle = tip + (between - tip) * (1 / (sine * sine));
  return Rim{middle, arc.start - middle, out * (0.75 / std::tan(angle / 4))};
}

std::optional<Rim> rimAt(const Node& object, RealPoint place, double within) {
  const auto side = sideThrough(object, place, within);
  return side && !side->isLine ? rimOf(*side) : std::nullopt;
}

}  // namespace document
