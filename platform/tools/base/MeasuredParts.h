// Which part the ends of a dimension are meant to hold on.
#pragma once

#include <span>

#include "document/Recipe.h"
#include "tools/base/Ties.h"

namespace tools {

/// Nothing is snapped to in the middle of a hole in a plate, or where the sides of one with round
/// corners would meet. Who measures from there all the same means that.
End onHiddenPoint(const CZozivorView& view, const End& end);
/// The middle of a plate is that of the hole there, which stays when the plate gets longer.
End inHole(const document::Version& version, End end);

/// The sides of a body are made anew whenever that changes. Where the part of which it is made has
/// the same corner, that is meant.
End onSourceOfEffect(const document::Version& version, const End& end);

/// Where parts touch or cross each other, the one on which all ends of a dimension lie is measured,
/// and not its neighbours; else those whose lines run across the measure, and that go on to one
/// another.
void tieToMeasured(const document::Version& version, const document::DimensionRecipe& dimension,
                   std::span<End> ends);

}  // namespace tools
