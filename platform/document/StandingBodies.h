// Bodies that are turned, mirrored or scaled on the plane on which they stand, and what stands on
// them.
#pragma once

#include <map>

#include "document/Draft.h"
#include "document/EffectGroups.h"
#include "document/MeasuringGround.h"
#include "document/SeenOrder.h"

namespace document {

bool holdBodies(const Version& version, const std::vector<NodeId>& nodes);
/// Whether bodies go on standing where their shapes are turned or mirrored, and don't lean. In
/// cabinet projection they do so on the front, too, which lies as the page does.
bool goOnStanding(const Version& version, const std::vector<NodeId>& nodes,
                  const MeasuringGround& ground);

/// How much higher than the lowest shape is seen what the user shows at a place: on the top of a
/// body that was pulled up he means it as high as that.
RealPoint heightAt(const Version& version, const std::vector<NodeId>& nodes,
                   const MeasuringGround& ground, Point place);
/// The place below it, around which shapes turn. The corners and the middle of their box lie there.
Point onGround(const Version& version, const std::vector<NodeId>& nodes,
               const MeasuringGround& ground, Point place);

/// How much higher than their ground parts are seen that stand on others, or how much farther back.
struct Heights {
  std::map<NodeId, RealPoint> parts;
  /// Of the places on tops around which the user turns objects. Each with that below it.
  std::map<NodeId, std::pair<RealPoint, RealPoint>> centres;
  SeenOrder order;
};
Heights heightsOf(const Draft& draft, const std::vector<NodeId>& nodes,
                  const MeasuringGround& ground);
/// Of copies that are moved on a plane, off their originals. Nothing else covers others than
/// before.
SeenOrder orderOfCopies(const Version& version, const std::vector<NodeId>& nodes,
                        const Matrix& plane, bool leadAway);
/// Bodies go on leading the same way when their shapes are turned or mirrored, and so do the ways
/// to what stands on them. The nearer ones cover the others.
void holdTogether(Draft& draft, const Heights& heights, const Matrix& change);
/// The same for nodes that lay on no page `before`, as in the definition of a symbol. Their bodies
/// tell by where they led and lead now what was done to heights.
void holdTogether(Draft& draft, const Version& before, const std::vector<NodeId>& nodes,
                  const Matrix& change, const BodyWays& bodies);

/// The same for who lays flat things onto a plane, or takes them off it: how much further parts
/// have to go then that stand on others.
std::map<NodeId, RealPoint> furtherOnceLaid(const Version& version,
                                            const std::vector<NodeId>& nodes,
                                            const CDrawingPlane& plane, bool isBack);

}  // namespace document
