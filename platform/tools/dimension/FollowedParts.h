// What becomes of a dimension when the parts change that it measures.
#pragma once

#include "document/Draft.h"
#include "document/Recipe.h"

namespace tools {

/// Before the change; null when it is new.
const document::DimensionRecipe* recipeBefore(const document::Draft& draft,
                                              const document::Node& dimension);

/// The text of an angle says which side is meant: it comes to stand on that on which the last one
/// did.
void keepSideOfLegs(const document::DimensionRecipe& last, document::DimensionRecipe& recipe);

struct Followed {
  document::DimensionRecipe recipe;
  /// The dimension was moved, and its parts were not.
  bool staysBehind = false;
};
/// Where its ends lie now, on which plane it measures, and where its text stands.
Followed followParts(document::Draft& draft, document::NodeId dimension);

}  // namespace tools
