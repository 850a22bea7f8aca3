// Dimensions and callouts: link groups that hold their lines and their text, and follow the objects
// to which they are tied.
#pragma once

#include "document/Draft.h"
#include "document/Recipe.h"

namespace tools {

/// `ties` name what lies at the points: the start, the end and, of an angle, the vertex.
document::NodeId addDimension(document::Draft& draft, const document::DimensionRecipe& recipe,
                              std::vector<document::Link> ties, const document::Spot& spot);

/// Brings the lines and the text up to date with the recipe, and that with what it is tied to.
void rebuildDimension(document::Draft& draft, document::NodeId dimension);

}  // namespace tools
