#include "document/StandingBodies.h"

#include <ranges>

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
  return std::ranges::any_of(
      piecesOf(version, withSources(version, nodes), {}),
      [&](const Node* piece) { return !bodyAround(version, *piece) && bodyOf(version, *piece); });
}

namespace {

/// How high the shapes lie from which all was made. A symbol lies where the hindmost part of it
/// does.
std::map<NodeId, double> levelsOf(Standing& standing, const Version& version,
                                  const std::vector<NodeId>& nodes) {
  std::map<NodeId, double> levels;
  for (const Node* const piece : piecesOf(version, inStackingOrder(version, nodes), {})) {
    if (isPartOfDimension(version, *piece) || bodyAround(version, *piece)) continue;
    const Node* const symbol = symbolAround(version, *piece);
    levels.try_emplace(symbol ? symbol->id : piece->id, standing.levelOf(standing.of(*piece)));
  }
  return levels;
}

/// All turns about a place as high as the lowest shape, also where bodies were drawn by their tops.
double lowestOf(const std::map<NodeId, double>& levels) {
  return levels.empty() ? 0 : std::ranges::min(levels | std::views::values);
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
  const auto standing = standingOn(version, ground.plane().GetMatrix());
  const double lowest = lowestOf(levelsOf(*standing, version, nodes));
  return rounded(place - standing->way(standing->levelOf(standing->at(RealPoint(place))) - lowest));
}

Heights heightsOf(const Draft& draft, const std::vector<NodeId>& nodes,
                  const MeasuringGround& ground) {
  // A picture stays together as it is.
  if (!draft.planeOfMoves()) return {};
  const Version& version = draft.version();
  const auto standing = standingOn(version, *draft.planeOfMoves());
  const std::map<NodeId, double> levels = levelsOf(*standing, version, nodes);
  const double lowest = lowestOf(levels);
  Heights heights;
  for (const auto& [id, level] : levels)
    if (level != lowest) heights.parts[id] = standing->way(level - lowest);
  for (const NodeId id : nodes) {
    const auto& details = version.find(id)->details;
    if (!details || !details->centre || isOnBox(version, {id}, ground, *details->centre)) continue;
    const RealPoint height =
        standing->way(standing->levelOf(standing->at(RealPoint(*details->centre))) - lowest);
    if (height != RealPoint()) heights.centres[id] = {*details->centre - height, height};
  }
  heights.order = SeenOrder(*standing, version, nodes);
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
  heights.order.layAnew(draft, change, growth);
}

}  // namespace document
