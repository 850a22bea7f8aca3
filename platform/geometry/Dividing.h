// Outlines parted into equal stretches.
#pragma once

#include <vector>

#include "geometry/Path.h"

namespace geometry {

/// Parts each subpath into so many stretches of one length, with gaps between them. An open one
/// keeps its ends; a closed one has a gap where it began, too. Empty when the gaps are longer than
/// a subpath.
std::vector<Path> divided(const Path& path, int count, double gap);

}  // namespace geometry
