// What is measured on a part: its corners, sides and arcs, in millimetres where it was drawn.
#pragma once

#include <numbers>

#include "geometry/Arcs.h"
#include "src/states/UnsteadyHand.h"

inline RealPoint towards(double degrees) {
  const double angle = degrees * std::numbers::pi / 180;
  return {std::cos(angle), std::sin(angle)};
}
inline double degreesOf(RealPoint way) {
  return std::atan2(way.y, way.x) * 180 / std::numbers::pi;
}

/// A place on a part that moves by itself.
struct Spot {
  std::size_t part;
  RealPoint place;
};
struct Side {
  std::size_t part;
  RealPoint from, to;
  RealPoint at(double share) const { return from + (to - from) * share; }
  SeenLine seenOn(const Matrix& plane) const {
    const auto onPage = [&](RealPoint place) { return plane.map(place * unitsPerMillimetre); };
    return {geometry::Segment::line(onPage(from), onPage(to))};
  }
};
struct Arc {
  std::size_t part;
  RealPoint middle;
  double radius, begins = 0, turns = 360;
  RealPoint at(double degrees) const { return middle + towards(degrees) * radius; }
  SeenLine seenOn(const Matrix& plane) const {
    SeenLine line;
    geometry::appendArc(line, at(begins) * unitsPerMillimetre, middle * unitsPerMillimetre,
                        turns * std::numbers::pi / 180);
    for (geometry::Segment& each : line) each = each.mapped(plane);
    return line;
  }
};
