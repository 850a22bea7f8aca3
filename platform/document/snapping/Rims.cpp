#include "document/snapping/Rims.h"

#include <cmath>

#include "document/snapping/HiddenPoints.h"

namespace document {

RealPoint Rim::towards(RealPoint way) const {
  const double radius =
      std::hypot(cross(way, last), cross(first, way)) / std::abs(cross(first, last));
  return middle + way * (1 / radius);
}

std::optional<Rim> rimOf(const geometry::Segment& arc) {
  const auto middle = middleOfArc(arc);
  if (!middle) return std::nullopt;
  const RealPoint first = arc.start - *middle, last = arc.end - *middle;
  const auto isOfQuarter = [](RealPoint handle, RealPoint side) {
    return std::abs(length(handle) / length(side) - 0.5523) < 0.002;
  };
  if (!isOfQuarter(arc.control1 - arc.start, last) || !isOfQuarter(arc.control2 - arc.end, first))
    return std::nullopt;
  return Rim{*middle, first, last};
}

std::optional<Rim> rimAt(const Node& object, RealPoint place, double within) {
  const auto side = sideThrough(object, place, within);
  return side && !side->isLine ? rimOf(*side) : std::nullopt;
}

}  // namespace document
