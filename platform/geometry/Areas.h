// What filled shapes make of each other. The results are few, true Bézier curves that lie on those
// of the sources, and the same under both fill rules: outlines run counter-clockwise, holes
// clockwise.
#pragma once

#include <span>

#include "geometry/Path.h"

namespace geometry {

/// All shapes as one. Thousands are quick: several threads share the work.
Path weld(std::span<const Path> shapes, FillRule rule = FillRule::evenOdd);

/// What both shapes cover. Open subpaths of the first have no area: their lines are cut, and those
/// inside the other shape are kept.
Path intersect(const Path& shape, const Path& other, FillRule rule = FillRule::evenOdd);

/// The shape without what the cutter covers. Open subpaths of the shape keep their lines outside
/// it.
Path trim(const Path& shape, const Path& cutter, FillRule rule = FillRule::evenOdd);

/// What only one of both shapes covers.
Path exclude(const Path& shape, const Path& other, FillRule rule = FillRule::evenOdd);

/// The same area with outlines that neither cross nor overlap.
Path cleaned(const Path& shape, FillRule rule = FillRule::evenOdd);

}  // namespace geometry
