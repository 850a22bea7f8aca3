// Which parts the ends of a dimension are meant to hold on.
#pragma once

#include <span>

#include "document/Recipe.h"
#include "tools/base/Ties.h"

namespace tools {

/// The sides of a body are made anew whenever that changes. Where the part of which it is made has
/// the same corner, that is meant.
End onSourceOfEffect(const document::Version& version, const End& end);

/// Who clicks two places across the middle of a circle means its diameter. Hands miss that by some
/// pixels, and a hole of 11 mm would read 10.95. On a turned plate it has its nodes elsewhere, too.
void layAcrossCircle(const document::Version& version, const document::DimensionRecipe& dimension,
                     std::span<End> ends, double within);

/// Who clicks on a round corner and in its middle means its radius, which ends on the arc and not
/// where the sides would meet. No if they lie elsewhere.
bool layOnArcOfCorner(const document::Version& version, std::span<End> ends);

/// Who ends on a side right beside the place that is nearest to the other end means how far this
/// lies from it: a slot of 12 mm would read 12.05. `plane` is the one on which he measures.
void layAtRightAngles(const document::Version& version, const Matrix& plane, std::span<End> ends,
                      double within);

/// Several parts can lie at the places that were pointed at: neighbours that touch, a hole and its
/// plate, axes and helper lines, hatching. Of all these the ones are chosen that a draughtsman
/// means: one part for all ends if there is any, else those that belong together.
void tieToMeasured(const document::Version& version, const document::DimensionRecipe& dimension,
                   std::span<End> ends);

}  // namespace tools
