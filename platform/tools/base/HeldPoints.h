// Which point of a part an end of a dimension holds on.
#pragma once

#include <optional>

#include "document/Recipe.h"
#include "tools/base/Ties.h"

namespace tools {

/// From the page to where a dimension measures from left to right; nothing for angles.
using Way = std::optional<Matrix>;
Way wayOf(const document::DimensionRecipe& dimension);

/// The end on that part, where this lies at the place, too; untied where it doesn't. What lies on a
/// corner stays on one unless the side there is measured: the foot of a column tells how thick its
/// base is, and not the end of a shelf how high a wall.
End endOn(const document::Version& version, const document::Node& part, const End& end,
          const Way& way = std::nullopt);

/// Whether the sides of a body would meet there, where a corner of its shape was rounded or cut off
/// or below that. They may have no point for it: the body can be seen to end before.
bool isCutCorner(const document::Version& version, const document::Node& side, RealPoint place);

/// Nothing is snapped to in the middle of a hole in a plate, or where the sides of one with round
/// corners would meet. Who measures from there all the same means that.
End onHiddenPoint(const CZozivorView& view, const End& end);
/// The middle of a plate is that of the hole there, which stays when the plate gets longer.
End inHole(const document::Version& version, End end);

}  // namespace tools
