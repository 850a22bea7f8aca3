// Which parts the ends of a dimension are meant to hold on.
#pragma once

#include <span>

#include "document/Recipe.h"
#include "tools/base/Ties.h"

namespace tools {

/// The sides of a body are made anew whenever that changes. Where the part of which it is made has
/// the same corner, that is meant.
End onSourceOfEffect(const document::Version& version, const End& end);

/// Where a body is round, it is as high as the line is long along which it is seen to end. Both
/// ends of a length that lie so near to those of one are meant to be there: small round corners
/// have other points right beside them. Tells whether there is one.
bool layOnSeenEdge(const document::Version& version, std::span<End> ends, double within);

/// On the left and right a body is seen to end somewhere on the arc of a round corner. It is as wide
/// as from where its sides would meet. The ends of an arc so small mean that, too.
void layOnRoundCorners(const document::Version& version, std::span<End> ends, double within);

/// Several parts can lie at the places that were pointed at: neighbours that touch, a hole and its
/// plate, axes and helper lines, hatching. Of all these the ones are chosen that a draughtsman
/// means: one part for all ends if there is any, else those that belong together.
void tieToMeasured(const document::Version& version, const document::DimensionRecipe& dimension,
                   std::span<End> ends);

}  // namespace tools
