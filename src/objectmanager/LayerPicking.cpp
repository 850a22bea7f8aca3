#include "module/objectmanager/LayerPicking.h"

#include "application/Status.h"
#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "document/operations/Arranging.h"
#include "module/app/WVGApp.h"
#include "module/objectmanager/TreeDrop.h"
#include "module/objectmanager/TreeSelection.h"
#include "names/commands.h"
#include "names/texts/objectmanager.h"
#include "tools/base/Creation.h"

using document::Node;
using document::PathType;

namespace {

/// None for rows that are no ordinary layers of the active page.
WNodeHandle targetAt(const WVGDoc& document, RowId row) {
  const document::Version& version = document.version();
  const Node* const layer = version.find(row);
  if (!layer || layer->treeNodeType != document::TreeNodeType::layer || !isOrdinaryLayer(*layer)) {
    return {};
  }
  const WNodeHandle here = layerInUse(document, *layer);
  return here.GetAbove() == document.handle(version.data().activePage) ? here : WNodeHandle();
}

/// Fields and their like belong to the page itself.
void leaveOutWebObjects(WVGDoc& document) {
  for (const WNodeHandle& each : document.TreeMgr()->selectedNodes()) {
    const PathType type = each.GetPathType();
    if (type == PathType::formObject || type == PathType::activeObject) {
      document.TreeMgr()->UnSelectNode(each);
    }
  }
}

}  // namespace

bool LayerPicking::canStart(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  const auto isForWeb = [&](document::NodeId id) {
    const PathType type = document.version().find(id)->pathType;
    return type == PathType::formObject || type == PathType::activeObject;
  };
  return info.HasSelection() && !info.HasGuideline() && !info.HasSound() &&
         !info.IsEditingContainerContents() &&
         !std::ranges::all_of(document.selection().ids(), isForWeb);
}

LayerPicking::LayerPicking(const WVGDoc& document, CRowsCtrl& tree, UINT command)
    : tree_(tree.GetSafeHwnd()),
      command_(command),
      drawing_(document.handle(document::pagesRoot)),
      objects_(document.selection()) {
  tree.SetFocus();
  tree.SetCursor(Cursor::forbidden);
  StatusSetCategoryText(loadString(texts::objectsPickLayer), StatusPane::prompt);
}

LayerPicking::~LayerPicking() {
  if (CWnd* const tree = CWnd::FromHandle(tree_)) tree->SetCursor(Cursor::arrow);
  StatusSetCategoryText({}, StatusPane::prompt);
}

bool LayerPicking::isFor(const WVGDoc& document) const {
  return document.handle(document::pagesRoot) == drawing_ && document.selection() == objects_;
}

void LayerPicking::pointAt(const WVGDoc& document, RowId row) const {
  const WNodeHandle layer = targetAt(document, row);
  CWnd::FromHandle(tree_)->SetCursor(layer && !layer.GetLocked() ? Cursor::hand
                                                                 : Cursor::forbidden);
}

bool LayerPicking::take(WVGDoc& document, RowId row) const {
  const WNodeHandle layer = targetAt(document, row);
  if (!layer) {
    return AfxMessageBox(loadString(texts::objectsNoTargetLayer), MB_YESNO | MB_ICONQUESTION) !=
           IDYES;
  }
  leaveOutWebObjects(document);
  tools::report(command_ == cmd::moveToLayer ? objectmanager::moveSelectionToLayer(document, layer)
                                             : LogLayerCopyTo(document, layer));
  return true;
}
