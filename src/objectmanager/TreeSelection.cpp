#include "module/objectmanager/TreeSelection.h"

#include "application/Status.h"
#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "module/app/WVGApp.h"
#include "module/docview/LayerCommands.h"
#include "module/docview/ShowingObjects.h"
#include "tools/base/Pointing.h"

using document::Node;
using document::TreeNodeType;
using document::Version;

namespace {

/// Whether two nodes can be chosen together.
bool areBeside(const Version& version, const Node& a, const Node& b) {
  if (isStructural(a.treeNodeType) != isStructural(b.treeNodeType)) return false;
  if (a.parent == b.parent) return true;
  const auto isOnLayer = [&](const Node& node) {
    return version.parent(node)->treeNodeType == TreeNodeType::layer;
  };
  return !isStructural(a.treeNodeType) && version.data().editsAllLayers && isOnLayer(a) &&
         isOnLayer(b) && pageWhereSeen(version, a) == pageWhereSeen(version, b);
}

/// In the order in which they were chosen: others are aligned to the last one.
void selectObjects(WVGDoc& document, document::NodeId last, const std::vector<RowId>& objects) {
  const document::Selection chosen(objects);
  document::Selection selection = document.selection();
  for (const document::NodeId id : selection.ids()) {
    if (!chosen.contains(id)) selection.remove(id);
  }
  for (const document::NodeId id : objects) {
    if (id != last) selection.add(id);
  }
  if (chosen.contains(last)) {
    selection.remove(last);
    selection.add(last);
  }
  selectInAnyFrame(document, selection);
}

/// Those that are listed with their page are hidden and locked there alone.
void chooseLayerRows(WVGDoc& document, RowId clicked, const std::vector<RowId>& rows) {
  const auto nodeOf = [&](RowId row) -> const Node& { return *document.version().find(row); };
  document::Nodes layers;
  for (const RowId row : rows) layers.push_back(layerInUse(document, nodeOf(row)));
  const bool isOfPage = nodeOf(clicked).parent != document::masterPage &&
                        !g_pVGApp->GetAppPrefs().GetShowLayersManagerView();
  const bool isChosen = std::ranges::count(rows, clicked) > 0;
  const WNodeHandle layer = isChosen ? layerInUse(document, nodeOf(clicked)) : layers.front();
  // What is drawn there would be for the web alone.
  if (nodeOf(layer.GetStaticID()).pathType != document::PathType::webLayer)
    SetActiveLayerCommand(document, layer);
  chooseLayers(document, layers, isOfPage);
}

}  // namespace

WNodeHandle layerInUse(const WVGDoc& document, const Node& layer) {
  return document.handle(*document::layerInUse(document.version(), layer));
}

std::optional<std::vector<RowId>> SelectFromTree(WVGDoc& document, RowId clicked,
                                                 const std::vector<RowId>& chosen) {
  const Version version = document.latest();
  const Node* const row = version.find(clicked);
  if (!row || chosen.empty()) {
    document.TreeMgr()->ClearSel();
    return std::vector<RowId>();
  }
  const bool isObject = !isStructural(row->treeNodeType);
  // The body of a locked part is chosen with that, as by a click on it: it stays as it is, too.
  const auto meantBy = [&](const Node& chosen) -> const Node& {
    return isObject ? lockedOrItself(version, chosen) : chosen;
  };
  const Node& node = isObject ? meantBy(tools::wholeOf(version, *row)) : *row;
  if (isObject && !canGoTo(version, node)) return std::nullopt;

  std::vector<RowId> rows;
  for (const RowId each : chosen) {
    const Node* other = version.find(each == clicked ? node.id : each);
    if (!other || !areBeside(version, node, *other)) continue;
    if (!isObject || canGoTo(version, *other)) rows.push_back(meantBy(*other).id);
  }
  rows = document::Selection(rows).ids();
  if (const Result gone = goToPageOf(document, node.id); !gone) {
    // No box may say so: the user still presses the button.
    StatusSetMessageText(gone.reason());
    return std::nullopt;
  }
  if (isObject) {
    selectObjects(document, node.id, rows);
    return rows;
  }
  document.TreeMgr()->ClearSel();
  if (node.treeNodeType == TreeNodeType::layer && !rows.empty()) {
    chooseLayerRows(document, node.id, rows);
  }
  return rows;
}
