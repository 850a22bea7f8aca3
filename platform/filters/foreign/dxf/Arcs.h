// Finds the circles in curves: CAD programs measure and snap to them, and to no other curves.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "geometry/Segment.h"

namespace foreign::dxf {

struct Arc {
  RealPoint centre;
  double radius = 0;
  /// In radians; counter-clockwise above 0.
  double from = 0;
  double sweep = 0;
};

/// None for lines and other curves.
std::optional<Arc> arcOf(const geometry::Segment& segment);

/// Where all segments are parts of one circle, following each other.
std::optional<Arc> arcOf(std::span<const geometry::Segment> line);

/// By the tangent of a quarter of the angle of each segment, which is 0 for a line. Empty where one
/// is neither a line nor an arc.
std::vector<double> bulgesOf(std::span<const geometry::Segment> line);

/// From the circle with the radius 1 around the zero point to a whole ellipse.
std::optional<Matrix> ellipseOf(std::span<const geometry::Segment> line);

}  // namespace foreign::dxf
