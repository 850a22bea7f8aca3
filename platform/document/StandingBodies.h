// Bodies that are turned, mirrored or scaled on the plane on which they stand, and what stands on
// them.
#pragma once

#include <map>

#include "document/Draft.h"
#include "document/MeasuringGround.h"

namespace document {

/// Whether bodies go on standing where their shapes are turned or mirrored, and don't lean. In
/// cabinet projection the front lies as the page does. Several that were extruded from their fronts
/// would come apart there where they lie before each other: they are changed as a picture.
bool goOnStanding(const Version& version, const std::vector<NodeId>& nodes,
                  const MeasuringGround& ground);

/// What a part covers of those on which it stands, on the page. Others beside it share its outline.
geometry::Path footprintOf(const Version& version, const Node& part);

/// How much higher than their ground parts are seen that stand on bodies pulled up from that.
using Heights = std::map<NodeId, RealPoint>;
/// Above the top on which the centre of a turn is seen, if it is seen on one.
Heights heightsOf(const Draft& draft, const std::vector<NodeId>& nodes,
                  std::optional<Point> centre = {});
/// Bodies go on leading the same way when their shapes are turned or mirrored, and so do the ways
/// to what stands on them.
void holdTogether(Draft& draft, const Heights& heights, const Matrix& change);

}  // namespace document
