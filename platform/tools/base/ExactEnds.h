// Where exactly the ends of a dimension lie that were clicked or pulled there, or told by a macro.
#pragma once

#include <functional>
#include <optional>
#include <span>

#include "document/Recipe.h"
#include "tools/base/Ties.h"

namespace tools {

/// Puts the ends onto what is measured, and ties them to it. `pointed` are those among them that
/// have just been placed; the others only move where both tell together what is meant.
/// A hand misses places by some pixels, of which each is `pixel` long in the drawing. Macros don't:
/// for 0 the ends stay with their parts, and are only led to where both are as high.
/// `dimension` answers how it measures between the ends as they lie by then.
void layOnMeasured(const document::Version& version, double pixel, std::span<End> ends,
                   std::span<End> pointed,
                   const std::function<document::DimensionRecipe()>& dimension);

/// Where the straight side of a part on which a place lies is nearest to another one. None in a
/// corner: that is a place of its own.
std::optional<RealPoint> footOnSide(const document::Node& part, const Matrix& plane, Point place,
                                    Point other);

}  // namespace tools
