// Whether an outline cuts anything off what lies in a box.
#pragma once

#include "geometry/Path.h"

namespace geometry {

/// A path that is the box itself, from whichever corner on. One that only touches all its sides,
/// such as an ellipse, is not.
bool isBox(const Path& path, const Rect& box);

}  // namespace geometry
