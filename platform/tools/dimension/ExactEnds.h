// Where exactly the ends of a dimension lie that were clicked some pixels beside that.
#pragma once

#include <optional>
#include <span>

#include "document/Recipe.h"
#include "tools/base/Ties.h"

namespace tools {

/// Who clicks two places across the middle of a circle means its diameter. Hands miss that by some
/// pixels, and a hole of 11 mm would read 10.95. On a turned plate it has its nodes elsewhere, too.
void layAcrossCircle(const document::Version& version, const document::DimensionRecipe& dimension,
                     std::span<End> ends, double within);

/// Who measures along an axis and clicks right beside the place where an arc reaches farthest means
/// that. Circles have a node there, but not the round ends of a tilted lever: 31 mm would
/// read 30.7.
void layOnOutermost(const document::Version& version, const document::DimensionRecipe& dimension,
                    std::span<End> ends, double within);

/// Who clicks on a round corner and in its middle means its radius, which ends on the arc and not
/// where the sides would meet. No if they lie elsewhere.
bool layOnArcOfCorner(const document::Version& version, std::span<End> ends);

/// Who ends on a side right beside the place that is nearest to the other end means how far this
/// lies from it: a slot of 12 mm would read 12.05. `plane` is the one on which he measures.
void layAtRightAngles(const document::Version& version, const Matrix& plane, std::span<End> ends,
                      double within);

/// Where the straight side of a part on which a place lies is nearest to another one. None in a
/// corner: that is a place of its own.
std::optional<RealPoint> footOnSide(const document::Node& part, const Matrix& plane, Point place,
                                    Point other);

/// Who clicks the middle of a side, level with a hole, means how far that lies from the side: the
/// end isn't tied to the middle, which goes elsewhere when the part grows.
void holdOnSides(const document::Version& version, const Matrix& plane, std::span<End> ends);

}  // namespace tools
