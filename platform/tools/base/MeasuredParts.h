// Which parts the ends of a dimension are meant to hold on.
#pragma once

#include <span>
#include <vector>

#include "document/Recipe.h"
#include "tools/base/Ties.h"

namespace tools {

/// What an end can hold on there: also parts that have a round corner there, whose sides would meet
/// beside them.
std::vector<const document::Node*> partsAt(const document::Version& version, Point place);

/// Several parts can lie at the places that were pointed at: neighbours that touch, a hole and its
/// plate, axes and helper lines, hatching. Of all these the ones are chosen that a draughtsman
/// means: one part for all ends if there is any, else those that belong together.
void tieToMeasured(const document::Version& version, const document::DimensionRecipe& dimension,
                   std::span<End> ends);

}  // namespace tools
