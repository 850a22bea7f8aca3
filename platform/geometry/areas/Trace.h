// Leads the polygons that an operation on areas gives back onto the curves they came from.
#pragma once

#include "geometry/areas/Sources.h"

namespace geometry::areas {

/// Appends each polygon as a closed subpath of as few curves as will do. Slivers that only rounding
/// has made are left out.
void trace(const ClipperLib::Paths& polygons, const Sources& sources, Path& path);

}  // namespace geometry::areas
