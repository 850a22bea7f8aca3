// What becomes of a dimension when the parts change that it measures.
//
// First its ends go along with what they are tied to (tools/base/MovedTies.h). Where all of them
// went as one, or all was turned on a plane, text and plane do the same. Where they went different
// ways, it is measured on its plane as before, and an end that has left that is led back there
// (LeftPlane.h); only then another plane is chosen. At last the text goes along with the ends.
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
