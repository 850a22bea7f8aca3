#include "document/operations/shapes/Parting.h"

#include <algorithm>
#include <functional>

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

/// Words go on in the piece that lies where they have their middle.
void keepWords(Draft& draft, const Version& before, NodeId object,
               const std::vector<NodeId>& pieces) {
  const Node& was = *before.find(object);
  if (!was.details) return;
  for (const NodeId id : was.details->links.followers) {
    const Node& text = *before.find(id);
    if (shapeFilledBy(text) != object) continue;
    const NodeId piece = nearest(draft.version(), pieces, before.box(text).centre());
    if (piece != object) fillShape(draft, id, piece);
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
        keepWords(draft, before, object, made);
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
          takeTiesAlong(draft, before, partsOf(before, effect), shown, std::identity(), true);
        }
        return made;
      });
}

}  // namespace document
