// Corners of bodies that others cover.
#pragma once

#include <span>

#include "document/Recipe.h"
#include "tools/base/Ties.h"

namespace tools {

/// Who measures a side from one corner as far as it is seen means all of it if it ends at the part
/// that covers the rest: an apron of 98 mm between the legs of a table would read 96.
void layOnCoveredCorners(const document::Version& version,
                         const document::DimensionRecipe& dimension, std::span<End> ends,
                         std::span<End> pointed, double within);

}  // namespace tools
