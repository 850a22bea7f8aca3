#include "effects/extrusion/Facets.h"

#include <algorithm>

#include "document/EffectGroups.h"
#include "document/Reach.h"
#include "document/Step.h"
#include "document/ZAdadTransDoc.h"

namespace effects {

namespace {

/// Nothing else tells it that its walls are not what they were.
void makeAnew(document::Draft& draft, document::NodeId body) {
  document::EffectRecipe recipe = *document::effectRecipeOf(*draft.find(body));
  recipe.made = nullptr;
  draft.changeDetails(body, [&](document::Details& details) {
    details.recipe = std::make_shared<const document::Recipe>(std::move(recipe));
  });
  document::rebuildEffect(draft, body);
}

}  // namespace

double shadeStepFor(const WPrefsDoc& preferences) {
  constexpr double usualSize = 25'400, usualStep = 1.0 / 64;
  // Finer ones would have the same colours.
  constexpr double finest = 1.0 / 256, coarsest = 1;
  return std::clamp(usualStep * preferences.GetExtFacetSize() / usualSize, finest, coarsest);
}

Result setFacetSize(ZAdadTransDoc& drawing, int size, bool isKeptWithDrawing) {
  const WPrefsDoc& before = drawing.version().preferences();
  const bool isSameSize = before.GetExtFacetSize() == size;
  if (isSameSize && before.GetSaveExtFacetSize() == isKeptWithDrawing) return {};
  return document::changeDrawing(
      drawing, document::Operation::changeSettings, [&](document::Draft& draft) -> Result {
        draft.preferences().SetExtFacetSize(size);
        draft.preferences().SetSaveExtFacetSize(isKeptWithDrawing);
        if (isSameSize) return {};
        std::vector<document::NodeId> bodies;
        const document::Version& version = draft.version();
        for (const document::Node* const node : document::everything(version))
          bodies.push_back(effectFor(version, *node, document::PathType::extrude));
        std::erase(bodies, document::noNode);
        for (const document::NodeId body : bodies) makeAnew(draft, body);
        return {};
      });
}

}  // namespace effects
