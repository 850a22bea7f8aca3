// Curves in space as curves on the page. For this folder's own .cpp files.
#pragma once

#include <Adaptor3d_Curve.hxx>
#include <TopoDS_Edge.hxx>
#include <vector>

#include "geometry/Segment.h"
#include "import3d/View.h"

namespace import3d {

/// Of a distance in millimetres.
inline RealPoint onPage(const gp_XYZ& way, const View& view) {
  return (view.x * way.X() + view.y * way.Y() + view.z * way.Z()) * unitsPerMillimetre;
}

/// The part between two parameters. Circles and ellipses stay exact ones; other curves keep within
/// a fraction of a micrometre.
std::vector<geometry::Segment> curveOnPage(const Adaptor3d_Curve& curve, double from, double to,
                                           const View& view);

/// What is seen of an edge, between two parameters.
struct Part {
  TopoDS_Edge edge;
  double from = 0;
  double to = 0;
};
using Parts = std::vector<Part>;
/// Each as a line of its own, but those of one circle that meet are one.
std::vector<std::vector<geometry::Segment>> linesOnPage(const Parts& parts, const View& view);

}  // namespace import3d
