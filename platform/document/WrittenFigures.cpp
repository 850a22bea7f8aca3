#include "document/WrittenFigures.h"

#include "document/Masters.h"
#include "document/Recipe.h"
#include "text/Story.h"

namespace document {

void keepWritten(Draft& draft, NodeId text, const text::Story& before) {
  const Node* const node = draft.find(text);
  const Node* const around = node ? draft.version().parent(*node) : nullptr;
  const Recipe* const recipe = around && around->details ? around->details->recipe.get() : nullptr;
  const auto* const dimension = recipe ? recipe->as<DimensionRecipe>() : nullptr;
  if (!dimension || !dimension->isDynamic || dimension->kind == DimensionRecipe::Kind::leader ||
      node->details->story->text() == before.text())
    return;
  DimensionRecipe written = *dimension;
  written.isDynamic = false;
  setMeasures(draft, around->id, written);
}

}  // namespace document
