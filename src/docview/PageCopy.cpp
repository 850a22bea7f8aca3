#include "module/docview/PageCopy.h"

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/PageTree.h"
#include "module/docview/PageCommands.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/pages.h"

namespace {

using document::Node;
using document::NodeId;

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
    layer.children.fromBack([&](NodeId id) { objects.push_back(id); });
  });
  draft.copy(objects, [&](const Node& object) {
    return document::Spot::frontOf(counterpart(*before.parent(object)));
  });
}

}  // namespace

Result copyPage(WVGDoc& document) {
  return copyPageTo(document, currentPageNumber(document) - 1);
}

Result copyPageTo(WVGDoc& document, int place) {
  const NodeId source = document.version().data().activePage;
  const bool isBefore = place + 1 < currentPageNumber(document);
  return document::allOrNothing(document, [&] {
    document.GetTransactionMgr()->NameStep(loadString(texts::pagesDuplicate));
    if (Result made = InsertOnePage(document, place + 1, isBefore); !made) return made;
    return document.edit([&](document::Draft& draft) {
      copyContents(draft, source, draft.version().data().activePage);
      return Result();
    });
  });
}
