// Circular arcs as curves.
#pragma once

#include <vector>

#include "geometry/Segment.h"

namespace geometry {

/// Appends the arc that leads from a point around a centre, by an angle in radians,
/// counter-clockwise when it is positive. A curve spans a quarter of the circle at most, which is
/// true to 0.03 % of the radius, and less where the tolerance asks for it.
void appendArc(std::vector<Segment>& line, RealPoint from, RealPoint centre, double angle,
               double tolerance = HUGE_VAL);

}  // namespace geometry
