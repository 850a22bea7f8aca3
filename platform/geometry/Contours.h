// Outlines at a distance from those of a shape.
#pragma once

#include "geometry/Path.h"
#include "geometry/Stroke.h"

namespace geometry {

/// The shape grown by a distance, or shrunk when it is negative; empty when nothing is left.
/// Corners sharper than `sharpestMitre` degrees are bevelled.
Path contour(const Path& shape, double distance, Join join = Join::mitred,
             double sharpestMitre = 10, FillRule rule = FillRule::evenOdd);

/// The line that runs beside a path, on its left at a positive distance. It may cross itself where
/// the path turns tightly.
Path lineBeside(const Path& path, double distance, Join join = Join::mitred);

}  // namespace geometry
