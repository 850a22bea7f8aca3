// Dimensions say what they measure until somebody writes something else there.
#pragma once

#include "document/Draft.h"
#include "document/Recipe.h"

namespace text {
class Story;
}

namespace document {

/// After the story of a text has changed. Words around the measure of a dimension stay around it,
/// such as a tolerance; others stay in its place. A different look leaves it as it is.
void keepWritten(Draft& draft, NodeId text, const text::Story& before);
/// Gives a text other words as if somebody had written them there. Its lines stay in their place.
void rewrite(Draft& draft, NodeId text, std::shared_ptr<const text::Story> story);

/// Whether words that were written elsewhere would take the place of what a dimension measures:
/// they tell an older number, since its part has changed.
bool replaceMeasure(const Version& version, const Node& text, const std::string& words);

/// When a dimension measures in another unit, the one that somebody wrote beside the number makes
/// way for it: 80mm becomes 3.15 in.
DimensionRecipe withUnitInUse(const DimensionRecipe& before, DimensionRecipe now);

/// Words that somebody wrote in place of the measure stand between the signs that he chooses, too.
/// Signs that they don't show count for none.
void changeAffixes(Draft& draft, NodeId dimension, const DimensionRecipe& before,
                   DimensionRecipe& now);

}  // namespace document
