// The room that a path takes, bare or drawn with a pen.
#pragma once

#include "geometry/Segment.h"
#include "geometry/Stroke.h"

namespace geometry {

/// The exact box of the lines and curves, not of their control points.
Rect bounds(const Path& path);
/// The exact box of what the matrix makes of the path: closer than the box of a mapped box.
Rect bounds(const Path& path, const Matrix& matrix);
/// The same unrounded, for sizes by which something is scaled.
Box exactBounds(const Path& path, const Matrix& matrix);
/// The exact box of the path drawn with a pen.
Rect bounds(const Path& path, const Pen& pen);

/// The box of the nodes chosen for editing; empty when there is none.
Rect enabledBounds(const Path& path);

}  // namespace geometry
