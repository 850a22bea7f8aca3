#include "document/operations/shapes/Parting.h"

#include <algorithm>
#include <functional>
#include <ranges>

#include "base/Directions.h"
#include "document/EffectGroups.h"
#include "document/Masters.h"
#include "document/PointSharing.h"
#include "document/Stacking.h"
#include "document/Succession.h"
#include "document/TextShapes.h"
#include "document/operations/shapes/PagePaths.h"
#include "document/operations/shapes/Ties.h"
#include "geometry/Areas.h"
#include "geometry/Regions.h"

namespace document {

namespace {

/// The way in which the walls of the object's body run below what lies beside its face. None
/// without a body, or towards a vanishing point.
RealPoint wayOfWalls(const Version& version, const Node& object) {
  const Node* const body = version.find(effectFor(version, object, PathType::extrude));
  const RealPoint toTop = wayToTop(version, object);
  return toTop != RealPoint() ? toTop * -1 : body ? wayOf(effectOf(*body)) : RealPoint();
}

/// Whether one piece of a body lies nearer to the eye: more of the other one's walls run below it
/// than the other way round.
bool isNearer(const geometry::Path& piece, const geometry::Path& other, RealPoint wayOfWalls) {
  if (wayOfWalls == RealPoint()) return false;
  constexpr double little = 0.1 * unitsPerMillimetre;
  const RealPoint way = unit(wayOfWalls) * little;
  const auto hidden = [&](geometry::Path walls, const geometry::Path& below) {
    walls.transform(Matrix::translation(way.x, way.y));
    return geometry::areaOf(geometry::intersect(walls, below));
  };
  return hidden(other, piece) > hidden(piece, other);
}

/// Effects of a kind that lie behind the pieces from which they were made.
std::vector<NodeId> effectsBehind(const Version& version, const std::vector<NodeId>& pieces,
                                  PathType kind) {
  std::vector<NodeId> found;
  for (const NodeId piece : pieces) {
    const Node* const effect = version.find(effectFor(version, *version.find(piece), kind));
    if (effect && version.isBehind(*effect, *version.find(piece))) found.push_back(effect->id);
  }
  return found;
}

/// No shadow of a piece falls on another one, and no contour covers it: they lie beside those that
/// the whole had.
void layEffectsBehind(Draft& draft, const std::vector<NodeId>& pieces) {
  const std::vector<NodeId> ofFirst = inStackingOrder(
      draft.version(), effectsOnAlone(draft.version(), *draft.find(pieces.front())));
  std::vector<NodeId> front = pieces;
  for (const NodeId first : ofFirst | std::views::reverse) {
    const PathType kind = draft.find(first)->pathType;
    const std::vector<NodeId> effects = effectsBehind(draft.version(), pieces, kind);
    if (std::ranges::count(effects, first) == 0) continue;
    const NodeId hindmost = inStackingOrder(draft.version(), front).front();
    front.insert(front.end(), effects.begin(), effects.end());
    // Bodies are stacked by which of them is nearer.
    if (kind == PathType::extrude) continue;
    if (!draft.version().isBehind(*draft.find(first), *draft.find(hindmost)))
      draft.move(first, Spot::directlyBehind(*draft.find(hindmost)));
    for (const NodeId effect : effects)
      if (effect != first) draft.move(effect, Spot::directlyInFrontOf(*draft.find(first)));
  }
}

}  // namespace

Outcome<Nodes> part(ZAdadTransDoc& document, NodeId object,
                    const std::vector<geometry::Path>& parts, Selects selects) {
  return addObjects(
      document, Operation::replaceObject, selects,
      [&](Draft& draft) -> Outcome<std::vector<NodeId>> {
        const Version before = draft.version();
        if (parts.size() > 1) leaveToClones(draft, object, {.shape = true});
        std::vector<NodeId> made{object};
        std::vector<NodeId> stacked = effectsOnAlone(before, *before.find(object));
        stacked.push_back(object);
        stacked = inStackingOrder(before, stacked);
        const RealPoint walls = wayOfWalls(before, *before.find(object));
        while (made.size() < parts.size()) {
          const bool isBehind = isNearer(parts.front(), parts[made.size()], walls);
          made.push_back(
              draft.copy(object, isBehind ? Spot::directlyBehind(*draft.find(stacked.front()))
                                          : Spot::directlyInFrontOf(*draft.find(stacked.back()))));
          stacked.insert(isBehind ? stacked.begin() : stacked.end(), made.back());
        }
        for (std::size_t i = 0; i < parts.size(); ++i) {
          setPathOnPage(draft, made[i], parts[i]);
          keepShades(draft, made[i], *before.find(object));
          keepArrowheads(draft, made[i], *before.find(object));
        }
        tellOnce(draft, object, {made.begin() + 1, made.end()});
        keepTiesToPieces(draft, before, object, made);
        // Each has its own shadow, or body with some of the corners.
        const geometry::Path whole = pathOnPage(before, *before.find(object));
        for (const NodeId effect : effectsOnAlone(before, *before.find(object))) {
          const EffectPtr own = effectOf(*draft.find(effect));
          const EffectPtr first = onRest(own, whole, parts.front());
          first == own ? rebuildEffect(draft, effect) : changeEffect(draft, effect, first);
          std::vector<NodeId> shown = partsOf(draft.version(), effect);
          for (std::size_t i = 1; i < made.size(); ++i) {
            const NodeId other =
                addEffect(draft, onRest(own, whole, parts[i]), {{LinkRole::control, made[i]}});
            std::ranges::copy(partsOf(draft.version(), other), std::back_inserter(shown));
          }
          takeTiesAlong(draft, before, partsOf(before, effect), shown, stayThere, true);
        }
        if (made.size() > 1) layEffectsBehind(draft, made);
        return made;
      });
}

}  // namespace document
