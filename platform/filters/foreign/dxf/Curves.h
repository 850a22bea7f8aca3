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
  /// Of the way to the next.
  double startWidth = 0;
  double endWidth = 0;
};
void appendPolyline(geometry::Path& path, const Matrix& toPage, const std::vector<Vertex>& corners,
                    bool isClosed);

/// The area of a polyline that is wider in some places than in others.
geometry::Path areaOfPolyline(const Matrix& toPage, const std::vector<Vertex>& corners,
                              bool isClosed);

/// Dashes and gaps in turn, of lengths that are dashes above 0, gaps below it, and dots at 0.
std::vector<double> dashesOf(std::vector<double> lengths, double scale);

struct Spline {
  int degree = 3;
  std::vector<double> knots;
  std::vector<RealPoint> controls;
  /// Of the controls; empty where all are the same.
  std::vector<double> weights;
  /// It passes through these, where it has no controls.
  std::vector<RealPoint> fitPoints;
  bool isClosed = false;
  /// How it sets out from the first of these, and comes to the last one; zero where nobody tells.
  RealPoint startWay, endWay;
};
/// Exact where Bézier curves can be; a broken line through the controls where the knots don't fit.
geometry::Path pathOf(const Spline& spline, const Matrix& toPage);

}  // namespace foreign::dxf
