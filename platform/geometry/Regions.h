// The regions into which lines part the plane.
#pragma once

#include <span>

#include "geometry/Path.h"

namespace geometry {

/// The region around a place, as it would run full of paint: its border, and those of the islands
/// in it. Lines that enclose it need not be closed; open ends that miss another line by no more
/// than `gap` meet it all the same. Empty when the place is not enclosed.
Path regionAround(std::span<const Path> outlines, Point place, double gap = 0);

/// Greater than 0 for a border that runs counter-clockwise.
double areaOf(const Path& border);

}  // namespace geometry
