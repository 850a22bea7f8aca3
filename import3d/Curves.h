// Curves in space as curves on the page. For this folder's own .cpp files.
#pragma once

#include <Adaptor3d_Curve.hxx>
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

}  // namespace import3d
