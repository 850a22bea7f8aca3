// On which drawing plane a dimension measures.
#pragma once

#include "document/CDrawingProfile.h"
#include "document/Recipe.h"
#include "document/Version.h"

namespace tools {

/// Finds the drawing plane on which its ends have their true measure. What runs along an axis has
/// its length on the two planes of that axis alone: the one is taken on which the text stands more
/// straight beside the middle of the line. Parts that were drawn on a plane are measured there also
/// when the user draws flat. `inUse` tells the page from a plane that lies as it does, like the
/// front in cabinet projection.
void choosePlane(const document::Version& version, const std::vector<document::Link>& ties,
                 document::DimensionRecipe& recipe, EDrawingPlane inUse = EDrawingPlane::flat);

}  // namespace tools
