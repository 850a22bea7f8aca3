// Corners cut off, rounded or hollowed out, and open ends brought together. All work on enabled
// nodes and answer whether anything was changed; what they cannot do leaves the path as it was.
#pragma once

#include "geometry/Path.h"

namespace geometry {

// A cut stays within the two segments of its corner, or goes on along those that continue them
// smoothly.

/// Rounds the corner by an arc that touches both of its segments, lines or curves.
bool fillet(Path& path, double radius, bool crossesSmooth = false);
/// Hollows the corner out by an arc around it.
bool scallop(Path& path, double radius, bool crossesSmooth = false);
/// Cuts the corner off, so far before it and so far behind it.
bool chamfer(Path& path, double before, double behind, bool crossesSmooth = false);

/// Prolongs two enabled open ends straight on until they meet; `join` makes one node of them.
bool extendEnds(Path& path, bool join);
/// Moves two enabled open ends to the middle between them.
bool averageEnds(Path& path, bool join);
/// The same with one enabled open end in each of two paths. With `join` the first path takes over
/// the other, which is empty then.
bool extendEnds(Path& path, Path& other, bool join);
bool averageEnds(Path& path, Path& other, bool join);

}  // namespace geometry
