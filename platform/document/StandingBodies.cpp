#include "document/StandingBodies.h"

#include <ranges>

#include "base/Directions.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/PointSharing.h"
#include "document/Reach.h"
#include "document/Stacking.h"
#include "document/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Areas.h"
#include "geometry/Hits.h"
#include "geometry/Shapes.h"

namespace document {

bool goOnStanding(const Version& version, const std::vector<NodeId>& nodes,
                  const MeasuringGround& ground) {
  if (ground.isPage()) return false;
  if (!ground.plane().IsIdentity()) return true;
  return std::ranges::any_of(
      piecesOf(version, withSources(version, nodes), {}),
      [&](const Node* piece) { return !bodyAround(version, *piece) && bodyOf(version, *piece); });
}

geometry::Path footprintOf(const Version& version, const Node& part) {
  const Rect box = version.box(part);
  geometry::Path footprint = geometry::rectangle(box);
  if (part.path) {
    footprint = *part.path;
    footprint.transform(part.transformation);
  }
  footprint.transform(Matrix::scaling(0.999, 0.999, box.centre()));
  return footprint;
}

namespace {

struct Standing {
  std::map<NodeId, RealPoint> parts;
  std::map<NodeId, RealPoint> tops;

  /// Objects turn where they were drawn, and not at the feet of bodies that were sunk.
  void countFromLowestShape() {
    const auto lowest =
        std::ranges::min_element(parts, {}, [](const auto& part) { return length(part.second); });
    if (lowest == parts.end()) return;
    const RealPoint ground = lowest->second;
    for (auto* const heights : {&parts, &tops})
      for (auto& [id, height] : *heights) height = height - ground;
  }

  RealPoint at(const Version& version, Point place) const {
    const Node* const page = version.find(version.data().activePage);
    return below(version, page, geometry::rectangle(Rect::between(place, place).grown(samePlace)));
  }
  /// What juts out over several tops, as a board over two rails, lies on the highest.
  RealPoint below(const Version& version, const Node* page, const geometry::Path& footprint) const {
    RealPoint height;
    if (!page || tops.empty()) return height;
    for (const Node* const each : version.drawn(*page, footprint.pointBox())) {
      const auto top = tops.find(each->id);
      if (top == tops.end() || length(top->second) <= length(height)) continue;
      geometry::Path area = *each->path;
      area.transform(each->transformation);
      if (!geometry::intersect(footprint, area).isEmpty()) height = top->second;
    }
    return height;
  }
};

/// From the top of a body that was sunk from it down to its foot. None for others.
RealPoint wayToFoot(const Version& version, const Node& shape) {
  const Node* const body = version.find(effectFor(version, shape, PathType::extrude));
  if (!body || lidOf(version, *body)) return {};
  const RealPoint way = wayOf(effectOf(*body)), up = version.data().drawingProfile.axes()[1];
  return isAlong(way, up) && dot(way, up) < 0 ? way : RealPoint();
}

/// How far along `way` a place lies on the side of a body that leads there from its front.
double depthOnSide(const Node& front, RealPoint way, RealPoint place) {
  double least = HUGE_VAL;
  for (const geometry::Segment& side : sidesOf(front)) {
    const RealPoint along = side.end - side.start, from = place - side.start;
    const double area = cross(along, way);
    const double deep = cross(along, from) / area, across = cross(from, way) / area;
    if (side.isLine && deep >= 0 && across >= 0 && across <= 1) least = std::min(least, deep);
  }
  return least <= 1 ? least : 0;
}

/// A body that was extruded back from its front stands where its foot is seen near the back, or it
/// sticks on the front of another one there.
RealPoint heightOfFront(const Version& version, const Node& shape, const Standing& all) {
  const Node* const body = version.find(effectFor(version, shape, PathType::extrude));
  const RealPoint way = body && !lidOf(version, *body) ? wayOf(effectOf(*body)) : RealPoint();
  const Node* const page = version.pageOf(shape);
  if (way == RealPoint() || !page) return {};
  const CDrawingProfile& profile = version.data().drawingProfile;
  const Matrix plane =
      profile.matrixOf(isAlong(way, profile.wayToViewer()) ? EDrawingPlane::xy : EDrawingPlane::zy);
  const geometry::Box box = boxIn(plane.inverted(), version, {shape.id});
  constexpr double share = 0.85;
  const RealPoint foot = plane.map(RealPoint{(box.left + box.right) / 2, box.bottom}) + way * share;
  const Rect there = Rect::between(rounded(foot), rounded(foot));
  for (const Node* const each : version.drawn(*page, there) | std::views::reverse) {
    const NodeId other = shapeOfBody(version, each->id);
    const auto known = all.parts.find(other);
    if (known == all.parts.end() || other == shape.id || !each->path ||
        !geometry::isInFill(*each->path, each->transformation.inverted().map(foot)))
      continue;
    const Node* const carrier = bodyOf(version, *each);
    const RealPoint its = carrier ? wayOf(effectOf(*carrier)) : RealPoint();
    // Holes reach as deep as their plate, and flat parts lie in the same face.
    const bool isInFace = !carrier || isSamePlace(its, way);
    if (each->id == other) return known->second - (isInFace ? RealPoint() : way);
    return known->second + its * depthOnSide(*version.find(other), its, foot) - way * share;
  }
  return {};
}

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
      const RealPoint down = wayToFoot(version, *piece);
      RealPoint& height = all.parts[whole];
      if (!all.tops.empty()) {
        geometry::Path foot = footprintOf(version, *piece);
        foot.transform(Matrix::translation(down.x, down.y));
        height = all.below(version, version.pageOf(*piece), foot);
      }
      if (height == RealPoint() && down == RealPoint())
        height = heightOfFront(version, *piece, all);
      if (down != RealPoint()) all.tops[piece->id] = height = height - down;
    }
  }
  all.countFromLowestShape();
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
