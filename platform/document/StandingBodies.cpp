#include "document/StandingBodies.h"

#include <ranges>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/Reach.h"
#include "document/Stacking.h"
#include "document/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Hits.h"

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

/// Places on a part. Others touch it at its outline.
std::vector<RealPoint> placesOn(const Version& version, const Node& part) {
  const RealPoint middle = version.box(part).centre();
  std::vector<RealPoint> places{middle};
  if (!part.path) return places;
  for (const Point node : part.path->points)
    places.push_back(middle + (part.transformation.map(RealPoint(node)) - middle) * 0.9);
  return places;
}

struct Standing {
  std::map<NodeId, RealPoint> parts;
  /// Those of bodies that were pulled up.
  std::map<NodeId, RealPoint> tops;

  RealPoint at(const Version& version, Point place) const {
    const Node* const page = version.find(version.data().activePage);
    return at(version, page, Rect::between(place, place), {RealPoint(place)});
  }
  /// That of the foremost top on which one of these places is seen.
  RealPoint at(const Version& version, const Node* page, Rect room,
               const std::vector<RealPoint>& places) const {
    if (!page || tops.empty()) return {};
    for (const Node* const each : version.drawn(*page, room) | std::views::reverse) {
      const auto top = tops.find(each->id);
      if (top == tops.end()) continue;
      const Matrix inPath = each->transformation.inverted();
      for (const RealPoint place : places)
        if (runsThrough(*each, place) || geometry::isInFill(*each->path, inPath.map(place)))
          return top->second;
    }
    return {};
  }
};

Standing standingOf(const Version& version, const std::vector<NodeId>& nodes) {
  Standing all;
  for (const Node* const piece :
       piecesOf(version, inStackingOrder(version, withBodies(version, nodes)), {})) {
    if (isPartOfDimension(version, *piece)) continue;
    // A symbol stands where the hindmost part of it does.
    const Node* const symbol = symbolAround(version, *piece);
    const NodeId shape = shapeOfBody(version, piece->id), whole = symbol ? symbol->id : shape;
    if (isLid(version, *piece)) {
      all.tops[piece->id] = all.parts[whole] + wayToTop(version, *version.find(shape));
    } else if (!bodyAround(version, *piece) && !all.parts.contains(whole)) {
      all.parts[whole] =
          all.at(version, version.pageOf(*piece), version.box(*piece), placesOn(version, *piece));
    }
  }
  return all;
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
  return rounded(place - standingOf(version, nodes).at(version, place));
}

Heights heightsOf(const Draft& draft, const std::vector<NodeId>& nodes,
                  const MeasuringGround& ground) {
  // A picture stays together as it is.
  if (!draft.planeOfMoves()) return {};
  const Version& version = draft.version();
  Standing all = standingOf(version, nodes);
  Heights heights;
  for (const NodeId id : nodes) {
    const auto& details = version.find(id)->details;
    if (!details || !details->centre || isOnBox(version, {id}, ground, *details->centre)) continue;
    const RealPoint height = all.at(version, *details->centre);
    if (height != RealPoint()) heights.centres[id] = {*details->centre - height, height};
  }
  heights.parts = std::move(all.parts);
  std::erase_if(heights.parts, [](const auto& part) { return part.second == RealPoint(); });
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
