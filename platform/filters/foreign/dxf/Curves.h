// The curves of DXF files as paths.
#pragma once

#include <vector>

#include "geometry/Path.h"

namespace foreign::dxf {

/// A part of the unit circle, from one angle to another.
void appendArc(geometry::Path& path, const Matrix& toPage, double from, double to, bool begins);

/// A corner of a polyline. The way to the next is an arc when it bulges: by the tangent of a
/// quarter of the arc's angle.
struct Vertex {
  RealPoint place;
  double bulge = 0;
};
void appendPolyline(geometry::Path& path, const Matrix& toPage, const std::vector<Vertex>& corners,
                    bool isClosed);

/// Broken lines through the controls where the degree is above 3 or the knots don't fit.
void appendSpline(geometry::Path& path, const Matrix& toPage, int degree, std::vector<double> knots,
                  std::vector<RealPoint> controls);

}  // namespace foreign::dxf
