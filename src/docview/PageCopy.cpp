/*
 * Copies pages by first inserting new ones and then filling them from their sources.
 * CopyPagesToNewPages checks the sources, lets InsertOnePage and LogPageCreate make the pages, and
 * has copyContents carry over page details, layer flags and objects in one draft. Sources and new
 * pages are matched by index, so both lists must keep the same order. The whole runs inside
 * allOrNothing, so a failure on the way leaves no half-filled pages behind.
 */
#include "module/docview/PageCopy.h"

#include <algorithm>
#include <map>

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/LinkPlaces.h"
#include "document/OneStep.h"
#include "document/PageTree.h"
#include "document/Recipe.h"
#include "document/Step.h"
#include "document/operations/Pages.h"
#include "module/docview/PageCommands.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/operations.h"
#include "names/texts/pages.h"

namespace {

using document::Node;
using document::NodeId;

/// The drawing makes them for each page by itself.
bool isPresetGuide(const Node& node) {
  // Objects without details or recipe, or with a recipe of another kind, are no guides and get
  // copied.
  const auto* const guide = node.details && node.details->recipe
                                ? node.details->recipe->as<document::GuidelineRecipe>()
                                : nullptr;
  return guide && guide->isPreset;
}

/// All objects in one go, the locked ones too, so that what ties them across layers and pages holds
/// among the copies.
void copyContents(document::Draft& draft, const document::Nodes& sources,
                  const document::Nodes& targets) {
  // Source and target are looked up in this version, so the references to them hold while the
  // draft changes. tellApart later needs the same earlier state.
  const document::Version before = draft.version();
  std::vector<NodeId> objects;
  std::map<NodeId, NodeId> layers, pages;
  for (std::size_t i = 0; i < sources.size(); ++i) {
    const Node& source = *before.find(sources[i].GetStaticID());
    const Node& target = *before.find(targets[i].GetStaticID());
    pages.emplace(source.id, target.id);
    // The new page was made with the size for new pages; this gives it the size and paper type of
    // its source.
    draft.changeDetails(target.id,
                        [&](document::Details& details) { details.page = source.details->page; });
    describeLike(draft, target.id, source);
    before.forEachChild(source, [&](const Node& layer) {
      // No layers are made here. The new page has its own, and the counterpart is the one with the
      // same onMasterPage.
      const NodeId copy = layerOnPage(before, target, layer.details->layer->onMasterPage)->id;
      layers.emplace(layer.id, copy);
      draft.change(copy, [&](Node& node) { node.flags = layer.flags; });
      // Gathered from the back, because copies are put at the front of their layer: with A behind
      // B, A is copied first and B then lands in front of it again.
      layer.children.fromBack([&](NodeId id) {
        if (!isPresetGuide(*before.find(id))) objects.push_back(id);
      });
    });
  }
  // The lookup succeeds because the objects were gathered as children of layers that are in the
  // map.
  const auto copies = draft.copy(objects, [&](const Node& object) {
    return document::Spot::frontOf(layers.at(object.parent));
  });
  document::leadToCopies(draft, copies, pages);
  document::tellApart(draft, copies, before);
}

bool isPageOf(const WVGDoc& document, const WNodeHandle& page) {
  return page.GetDocument() == &document && page.IsPage() &&
         page.GetAbove().GetStaticID() == document::pagesRoot;
}

}  // namespace

Outcome<document::Nodes> CopyPagesToNewPages(WVGDoc& document, const document::Nodes& sources,
                                             int reference, bool isBefore, bool goesThere) {
  const bool areAllPages = std::ranges::all_of(
      sources, [&](const WNodeHandle& page) { return isPageOf(document, page); });
  // all_of is true for an empty list, so that case needs its own test. Nothing has been changed
  // yet when this refuses.
  if (sources.empty() || !areAllPages) return document::refused(texts::operationNoPage);
  document::Nodes copies;
  const Result copied = document::allOrNothing(document, [&]() -> Result {
    document.GetTransactionMgr()->NameStep(loadString(texts::pagesDuplicate));
    // The first page alone follows the caller's reference, side and goesThere; the others are
    // placed by it.
    const auto first = InsertOnePage(document, reference, isBefore, goesThere);
    if (!first) return first.result();
    copies = {*first};
    if (sources.size() > 1) {
      // Read again after the insertion, which has shifted the page numbers. If three sources go
      // before page 2, the first copy becomes page 2, found at index 1, and the other two are
      // requested at page 1 + 1 = 2. They leave the active page alone.
      const auto pages = document.version().pages();
      const auto place = std::ranges::find(pages, first->GetStaticID(), &Node::id);
      const auto others = LogPageCreate(document, {.count = int(sources.size()) - 1,
                                                   .page = int(place - pages.begin()) + 1,
                                                   .goesThere = false});
      if (!others) return others.result();
      copies.insert(copies.end(), others->begin(), others->end());
    }
    return changeDrawing(document, document::Operation::createPages, [&](document::Draft& draft) {
      copyContents(draft, sources, copies);
      return Result();
    });
  });
  if (!copied) return copied;
  return copies;
}

Outcome<WNodeHandle> CopyPageToNewPage(WVGDoc& document, WNodeHandle source, int reference,
                                       bool isBefore, bool goesThere) {
  const auto copies = CopyPagesToNewPages(document, {source}, reference, isBefore, goesThere);
  if (!copies) return copies.result();
  return copies->front();
}
