#include "document/operations/shapes/Parting.h"

#include <algorithm>

#include "document/EffectGroups.h"
#include "document/Masters.h"
#include "document/Succession.h"
#include "document/operations/shapes/PagePaths.h"
#include "document/operations/shapes/Ties.h"

namespace document {

Outcome<Nodes> part(ZAdadTransDoc& document, NodeId object,
                    const std::vector<geometry::Path>& parts, Selects selects) {
  return addObjects(
      document, Operation::replaceObject, selects,
      [&](Draft& draft) -> Outcome<std::vector<NodeId>> {
        const Version before = draft.version();
        if (parts.size() > 1) leaveToClones(draft, object, {.shape = true});
        std::vector<NodeId> made{object};
        while (made.size() < parts.size())
          made.push_back(draft.copy(object, Spot::directlyInFrontOf(*draft.find(made.back()))));
        for (std::size_t i = 0; i < parts.size(); ++i) setPathOnPage(draft, made[i], parts[i]);
        tellOnce(draft, object, {made.begin() + 1, made.end()});
        keepTiesToPieces(draft, before, object, made);
        // Each has its own shadow, or body with some of the corners.
        for (const NodeId effect : effectsOnAlone(before, *before.find(object))) {
          rebuildEffect(draft, effect);
          std::vector<NodeId> shown = partsOf(draft.version(), effect);
          for (std::size_t i = 1; i < made.size(); ++i) {
            const NodeId other =
                addEffect(draft, effectOf(*draft.find(effect)), {{LinkRole::control, made[i]}});
            std::ranges::copy(partsOf(draft.version(), other), std::back_inserter(shown));
          }
          takeTiesAlong(
              draft, before, partsOf(before, effect), shown, [](RealPoint place) { return place; },
              true);
        }
        return made;
      });
}

}  // namespace document
