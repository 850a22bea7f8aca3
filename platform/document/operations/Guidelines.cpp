#include "document/operations/Guidelines.h"

#include "document/DocumentData.h"
#include "document/HelpLayers.h"
#include "document/Log.h"
#include "document/PageTree.h"
#include "document/Reach.h"
#include "document/TransactionTable.h"
#include "fills/Outline.h"
#include "names/texts/operations.h"

Result LogGuidelineModify(const document::Subject& document, WNodeHandle guideline,
                          const document::GuidelineRecipe& recipe) {
  IDrawGuidelineData data{guideline, recipe};
  return document::log(document, document::Operation::changeGuide, data);
}

namespace document {

NodeId addGuideline(Draft& draft, const GuidelineRecipe& recipe, NodeId page) {
  const Node* const guides = helpLayer(
      draft.version(), *draft.find(page == noNode ? draft.version().data().activePage : page),
      PathType::guidesLayer);
  Node node;
  node.pathType = PathType::guideline;
  node.path = std::make_shared<geometry::Path>(outlineOf(Recipe(recipe)));
  const WPrefsDoc& preferences = draft.version().preferences();
  fills::Outline outline(fills::Outline::hairline,
                         recipe.isPreset ? preferences.GetDefaultPresetGuidelineColor()
                                         : preferences.GetDefaultGuidelineColor());
  outline.kind = fills::OutlineKind::dashed;
  outline.dashes = {4, 4};
  node.outline = std::make_shared<fills::Outline>(std::move(outline));
  auto details = std::make_shared<Details>();
  details->recipe = std::make_shared<Recipe>(recipe);
  node.details = std::move(details);
  return draft.add(std::move(node), Spot::frontOf(holderOf(*guides)));
}

namespace operations {

Result changeGuideline(Work& work, IDrawGuidelineData& data) {
  const Node* guideline = work.find(data.guideline);
  if (!guideline || guideline->pathType != PathType::guideline)
    return refused(texts::operationNoReference);
  if (!isFree(work.version(), *guideline, toChange)) return refused(texts::operationNoObject);
  const NodeId id = guideline->id;
  const auto recipe = std::make_shared<Recipe>(data.recipe);
  work.draft.changeDetails(id, [&](Details& details) { details.recipe = recipe; });
  work.draft.change(
      id, [&](Node& node) { node.path = std::make_shared<geometry::Path>(outlineOf(*recipe)); });
  return {};
}

}  // namespace operations

}  // namespace document
