// One cubic that follows a line known at a few places.
#pragma once

#include <optional>
#include <span>

#include "geometry/Segment.h"

namespace geometry {

/// Where a line runs, and in which direction (of length 1).
struct Course {
  RealPoint place;
  RealPoint direction;
};

/// The cubic that leaves and arrives as the line does and keeps closest to it between; none when it
/// strays by more than the tolerance. `parameters` say where on the cubic the places between are
/// expected; they, and the lengths of both handles, need only be a good guess.
std::optional<Segment> fitCurve(const Course& from, const Course& to,
                                std::span<const Course> between, std::span<double> parameters,
                                double handle1, double handle2, double tolerance);

}  // namespace geometry
