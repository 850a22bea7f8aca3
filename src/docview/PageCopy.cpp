#include "module/docview/PageCopy.h"

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/LinkPlaces.h"
#include "document/OneStep.h"
#include "document/PageTree.h"
#include "document/Recipe.h"
#include "document/Step.h"
#include "module/docview/PageCommands.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/operations.h"
#include "names/texts/pages.h"

namespace {

using document::Node;
using document::NodeId;

/// The drawing makes them for each page by itself.
bool isPresetGuide(const Node& node) {
  const auto* const guide = node.details && node.details->recipe
                                ? node.details->recipe->as<document::GuidelineRecipe>()
                                : nullptr;
  return guide && guide->isPreset;
}

/// All objects in one go, the locked ones too, so that what ties them across layers holds among the
/// copies.
void copyContents(document::Draft& draft, NodeId source, NodeId target) {
  const document::Version before = draft.version();
  const auto counterpart = [&](const Node& layer) {
    return layerOnPage(before, *before.find(target), layer.details->layer->onMasterPage)->id;
  };
  draft.changeDetails(target, [&](document::Details& details) {
    details.page = before.find(source)->details->page;
  });
  std::vector<NodeId> objects;
  before.forEachChild(*before.find(source), [&](const Node& layer) {
    draft.change(counterpart(layer), [&](Node& copy) { copy.flags = layer.flags; });
    layer.children.fromBack([&](NodeId id) {
      if (!isPresetGuide(*before.find(id))) objects.push_back(id);
    });
  });
  const auto copies = draft.copy(objects, [&](const Node& object) {
    return document::Spot::frontOf(counterpart(*before.parent(object)));
  });
  document::forgetBookmarks(draft, copies);
}

}  // namespace

Outcome<WNodeHandle> CopyPageToNewPage(WVGDoc& document, WNodeHandle source, int reference,
                                       bool isBefore, bool goesThere) {
  if (source.GetDocument() != &document || !source.IsPage() ||
      source.GetAbove().GetStaticID() != document::pagesRoot) {
    return document::refused(texts::operationNoPage);
  }
  WNodeHandle copy;
  const Result copied = document::allOrNothing(document, [&]() -> Result {
    document.GetTransactionMgr()->NameStep(loadString(texts::pagesDuplicate));
    const auto made = InsertOnePage(document, reference, isBefore, goesThere);
    if (!made) return made.result();
    copy = *made;
    return changeDrawing(document, document::Operation::createPages, [&](document::Draft& draft) {
      copyContents(draft, source.GetStaticID(), copy.GetStaticID());
      return Result();
    });
  });
  if (!copied) return copied;
  return copy;
}
