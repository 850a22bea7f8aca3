// Outlines at a distance from those of a shape.
#pragma once

#include "geometry/Path.h"
#include "geometry/Stroke.h"

namespace geometry {

/// The shape grown by a distance, or shrunk when it is negative; empty when nothing is left.
/// Corners sharper than `sharpestMitre` degrees are bevelled.
Path contour(const Path& shape, double distance, Join join = Join::mitred,
             double sharpestMitre = 10, FillRule rule = FillRule::evenOdd);

}  // namespace geometry
