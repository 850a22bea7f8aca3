#include "document/StandingBodies.h"

#include <ranges>
#include <unordered_set>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/Reach.h"
#include "document/Stacking.h"
#include "document/Standing.h"
#include "document/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/snapping/ObjectPoints.h"

namespace document {

bool goOnStanding(const Version& version, const std::vector<NodeId>& nodes,
                  const MeasuringGround& ground) {
  if (ground.isPage()) return false;
  if (!ground.plane().IsIdentity()) return true;
  int bodies = 0, extrudedBack = 0;
  for (const Node* const piece : piecesOf(version, withSources(version, nodes), {})) {
    const Node* const body = bodyAround(version, *piece) ? nullptr : bodyOf(version, *piece);
    if (!body) continue;
    ++bodies;
    if (!lidOf(version, *body)) ++extrudedBack;
  }
  return bodies > 0 && extrudedBack <= 1;
}

namespace {

/// Among these alone: who turns a screw without its plate turns it where it is seen.
Standing standingOf(const Version& version, const std::vector<NodeId>& nodes, const Matrix& plane) {
  std::unordered_set<const Node*> pulledUp;
  for (const Node* const piece : piecesOf(version, withSources(version, nodes), {}))
    if (wayToTop(version, *piece) != RealPoint()) pulledUp.insert(piece);
  return {version, plane,
          [pulledUp = std::move(pulledUp)](const Node& body) { return pulledUp.contains(&body); }};
}

/// Above the ground, as far as that is known.
RealPoint heightOf(Standing& standing, const Face& face) {
  const auto heights = standing.heightsOf(face, {});
  return heights ? heights->first : RealPoint();
}

/// The corners and the middle of the box are those of the shapes.
bool isOnBox(const Version& version, const std::vector<NodeId>& nodes,
             const MeasuringGround& ground, Point place) {
  const Rect box = ground.wholeBoxOf(version, nodes);
  return std::ranges::any_of(std::views::iota(1, 10), [&](int number) {
    constexpr double rounding = 2;
    const RealPoint known(referencePoint(box, number));
    return length(ground.plane().GetMatrix().map(known) - place) <= rounding;
  });
}

}  // namespace

Point onGround(const Version& version, const std::vector<NodeId>& nodes,
               const MeasuringGround& ground, Point place) {
  if (!goOnStanding(version, nodes, ground) || isOnBox(version, nodes, ground, place)) return place;
  Standing standing = standingOf(version, nodes, ground.plane().GetMatrix());
  return rounded(place - heightOf(standing, standing.at(RealPoint(place))));
}

Heights heightsOf(const Draft& draft, const std::vector<NodeId>& nodes,
                  const MeasuringGround& ground) {
  // A picture stays together as it is.
  if (!draft.planeOfMoves()) return {};
  const Version& version = draft.version();
  Standing standing = standingOf(version, nodes, *draft.planeOfMoves());
  Heights heights;
  for (const Node* const piece : piecesOf(version, inStackingOrder(version, nodes), {})) {
    if (isPartOfDimension(version, *piece) || bodyAround(version, *piece)) continue;
    // A symbol stands where the hindmost part of it does.
    const Node* const symbol = symbolAround(version, *piece);
    heights.parts.try_emplace(symbol ? symbol->id : piece->id,
                              heightOf(standing, standing.below(*piece)));
  }
  std::erase_if(heights.parts, [](const auto& part) { return part.second == RealPoint(); });
  for (const NodeId id : nodes) {
    const auto& details = version.find(id)->details;
    if (!details || !details->centre || isOnBox(version, {id}, ground, *details->centre)) continue;
    const RealPoint height = heightOf(standing, standing.at(RealPoint(*details->centre)));
    if (height != RealPoint()) heights.centres[id] = {*details->centre - height, height};
  }
  return heights;
}

void holdTogether(Draft& draft, const Heights& heights, const Matrix& change) {
  const CDrawingProfile& profile = draft.version().data().drawingProfile;
  const double growth = growthOnPlane(change, profile, draft.planeOfMoves()).value_or(1);
  for (const auto& [id, height] : heights.parts) {
    const RealPoint way = height * growth - change.mapVector(height);
    if (!isSamePlace(way, {})) draft.transform(id, Matrix::translation(way.x, way.y));
  }
  for (const auto& [id, centre] : heights.centres) {
    const auto& [below, height] = centre;
    const Point now = rounded(change.map(below) + height * growth);
    draft.changeDetails(id, [&](Details& details) { details.centre = now; });
  }
}

}  // namespace document
