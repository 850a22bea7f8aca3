// How the ends of lines go along with the objects to which they are tied.
//
// An end on a point of an object goes with that. One on an edge or a face keeps its place there,
// and on a body its part of the way from the shape to the other end. One that was led away from its
// point, to where both ends of a dimension lie level, stays as far from that, and turns with all
// that is measured. So does one amid an edge of a body, from the corner there, once that has
// turned: other sides are seen then. What was cut or welded has not moved.
#pragma once

#include <optional>
#include <utility>

#include "document/Draft.h"
#include "document/Links.h"

namespace tools {

using Ends = std::pair<Point, Point>;
/// Of a connector; none for anything without a line.
std::optional<Ends> endsOf(const document::Node* connector);
/// Whether all of a line was moved by the same way.
bool isOnlyMoved(const document::Node& before, const document::Node& after);
/// For an end that is tied to a connector, or to the line of a dimension: as near as can be to
/// where it lay, which goes with that when all of it is moved, turned, mirrored or scaled. None for
/// other objects: these tell by how they lie where it has gone.
std::optional<RealPoint> placeOnLine(const document::Draft& draft, document::NodeId line,
                                     RealPoint last);

/// Where the point lies to which an end of `follower` is tied; none for an end that has no point. A
/// line that lies in the group it is tied to goes with that anyway, and would push its sides away.
std::optional<RealPoint> placeOf(const document::Version& version, const document::Node& follower,
                                 const document::Link& tie);
/// Whether an object lies or looks otherwise since the last step.
bool hasChanged(const document::Draft& draft, document::NodeId object);
/// How an object has been moved, turned and stretched since the last step.
std::optional<Matrix> moveOfObject(const document::Draft& draft, document::NodeId object);
/// What has led all places from where they lay to where they lie as it did one of the objects. What
/// lies below a part that turns goes round with its middle, and so a little further.
std::optional<Matrix> moveOfPlaces(const document::Draft& draft,
                                   const std::vector<document::NodeId>& objects,
                                   const std::vector<std::pair<RealPoint, RealPoint>>& places);
/// What has turned, mirrored or scaled the parts at all ends alike, or moved them together.
std::optional<Matrix> moveOfAll(const document::Draft& draft, const document::Node& follower);
/// Where the place on a part lies now on which an end of `follower` holds, also if that was led
/// away from there. None for an end that is new.
std::optional<RealPoint> placeHeldBy(const document::Draft& draft, const document::Node& follower,
                                     const document::Link& tie);
/// Where a tied end of `follower` lies now. One that is tied to no point of its object, but lies on
/// an edge or a face, goes with the whole.
std::optional<RealPoint> placeOfEnd(const document::Draft& draft, const document::Node& follower,
                                    const document::Link& tie);

}  // namespace tools
