// Where extruded bodies with round corners are measured.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "document/Recipe.h"
#include "document/snapping/Rims.h"
#include "tools/base/Ties.h"

namespace tools {

/// A circle at an end of a body, and what of the body has it.
struct HeldRim : document::Rim {
  document::NodeId part;
};

/// Those on which a place lies: at the end of a body of which it holds a point, or at either one,
/// as at the shoulder of a shaft. Of free lines an edge may meet them there.
std::vector<HeldRim> rimsAt(const document::Version& version, const document::Node& part, int point,
                            RealPoint place);
/// The one that is a circle on a plane. In isometry the rims of both ends of a bush as long as its
/// radius meet there: it is rather the one right `across`.
std::optional<HeldRim> rimRightAcross(const std::vector<HeldRim>& rims, RealPoint place,
                                      const Matrix& plane, RealPoint across);

/// Such a body is as high as the line is long along which it is seen to end. Both ends of a length
/// that lie so near to those of one are meant to be there: small round corners have other points
/// right beside them. Tells whether there is one.
bool layOnSeenEdge(const document::Version& version, std::span<End> ends, double within);

/// It is as wide as from where its sides would meet. On the left and right it is seen to end
/// somewhere on the arc between them: that means the corner, and so do the ends of a small arc and
/// the empty space beside it.
void layOnRoundCorners(const document::Version& version, std::span<End> ends, double within);

/// The line along which a rod is seen to end lies nearer to the viewer than its axis, or less near:
/// 18 mm across would read 25.46, and a tank 40 mm high 34.14. Who measures from there means the
/// place that is outermost on the plane in use. Tells whether both ends lie on the gap between two
/// columns now, which is as wide wherever these end.
bool layOnRoundSides(const document::Version& version, document::DimensionRecipe::Kind kind,
                     std::span<End> ends, std::span<End> pointed, double within);

/// Who measures how far the ends of two pieces of a shaft lie apart may click on different sides of
/// their rims. There they are laid on the plane on which he measures: the lines that lead from
/// other places to the dimension could be as long as the page.
void layOnRims(const document::Version& version, document::DimensionRecipe::Kind kind,
               std::span<End> ends);

}  // namespace tools
