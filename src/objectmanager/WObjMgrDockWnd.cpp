#include "module/objectmanager/WObjMgrDockWnd.h"

#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/LayerData.h"
#include "document/OneStep.h"
#include "document/PageTree.h"
#include "document/Pick.h"
#include "document/operations/Layers.h"
#include "module/app/WVGApp.h"
#include "module/display/ZAdadTabBehavior.h"
#include "module/docview/LayerCommands.h"
#include "module/docview/WVGView.h"
#include "module/frame/CMainFrame.h"
#include "module/states/ContextMenus.h"
#include "module/states/SelectionDrag.h"
#include "names/commands.h"
#include "panels/ColourDialog.h"
#include "tools/base/Creation.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CEdit.h"

using document::Node;
using document::TreeNodeType;
namespace ui = dialogs::ObjectManager;

namespace {

CMainFrame& frame() {
  return *g_pVGApp->mainFrame();
}

/// The layer as the active page has it: there the user works on those that are on every page.
WNodeHandle whereUsed(const WVGDoc& document, const Node& layer) {
  if (layer.parent != document::masterPage) return document.handle(layer);
  const document::Version& version = document.version();
  const Node* here = layerOnPage(version, *version.find(version.data().activePage), layer.id);
  return here ? document.handle(*here) : document.handle(layer);
}

UINT commandOf(int column) {
  return column == DrawingTree::visible     ? cmd::layerVisible
         : column == DrawingTree::printable ? cmd::layerPrintable
                                            : cmd::layerEditable;
}

bool stateOf(const Node& layer, int column) {
  return column == DrawingTree::visible     ? layer.flags.visible
         : column == DrawingTree::printable ? layer.flags.printable
                                            : !layer.flags.locked;
}

}  // namespace

WObjMgrDockWnd::WObjMgrDockWnd() : WDrawDockPPage(dialogs::objectManager) {}

const MessageMap& WObjMgrDockWnd::GetMessageMap() const {
  using Panel = WObjMgrDockWnd;
  static const auto map =
      MessageMapOf<Panel>(WDrawDockPPage::GetMessageMap())
          .notify(RWN_SELCHANGED, ui::tree, &Panel::OnChoice)
          .notify(RWN_BUTTON, ui::tree, &Panel::OnButton)
          .notify(RWN_ACTIVATED, ui::tree, &Panel::OnActivated)
          .notify(RWN_BEGINDRAG, ui::tree, &Panel::OnDrag)
          .notify(RWN_DELETE, ui::tree,
                  [](Panel&, NMROWS&) { frame().SendMessage(WM_COMMAND, cmd::deleteSelection); })
          .control(EN_CHANGE, ui::filter, &Panel::Refresh)
          .command(ui::newLayer, &Panel::OnNewLayer)
          .command(ui::options, &Panel::OnOptions)
          .message(WM_CONTEXTMENU, &Panel::OnContextMenu)
          .message(objectmanager::askAfterDrop, [](Panel&, WPARAM, LPARAM place) {
            frame().showPanelMenu("Dropped on an item", place.point());
            objectmanager::leaveOpen({});
          });
  return map;
}

bool WObjMgrDockWnd::OnInitDialog() {
  constexpr int column = 22;
  tree().SetColumns({{"", 0}, {"", column}, {"", column}, {"", column}, {"", column}});
  tree().SetModel(rows_);
  tree().SetDraggable();
  drops_.Register(tree());
  rows_->renamed = [this](RowId row, const std::string& name) { rename(row, name); };
  GetDlgItem<CButton>(ui::newLayer)->SetIcon("list-add");
  GetDlgItem<CButton>(ui::options)->SetIcon("overflow-menu");
  return WDrawDockPPage::OnInitDialog();
}

DrawingTree::View WObjMgrDockWnd::view() const {
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  return {.layersOnly = preferences.GetShowLayersManagerView(),
          .showsLooks = preferences.GetDisplayObjectProperties(),
          .filter = std::string(trimmed(GetDlgItemText(ui::filter)))};
}

void WObjMgrDockWnd::Refresh() {
  const WVGDoc* const document = GetActiveVGDoc();
  const bool isAnother = std::exchange(shown_, document) != document;
  const DrawingTree::Changed changed =
      rows_->show(document ? std::optional(document->latest()) : std::nullopt, view());
  if (isAnother) {
    // Rows of different drawings have the same numbers.
    tree().SetModel(rows_);
    openedPage_ = openedLayer_ = {};
  } else if (changed.all) {
    tree().Refresh();
  } else {
    for (const RowId branch : changed.branches) tree().RefreshRow(branch);
    tree().RefreshCells();
  }
  enableItem(ui::newLayer, document && document->version().data().openContainers.empty());
  enableItem(ui::options, document != nullptr);
  if (!document) return;
  if (rows_->hasFilter()) {
    if (changed.all) {
      for (const RowId row : rows_->found()) tree().EnsureVisible(row);
    }
  } else {
    // Only where the user comes to: he may close it again.
    const document::DocumentData& data = document->version().data();
    for (auto& [opened, now] : {std::pair(&openedPage_, document->handle(data.activePage)),
                                std::pair(&openedLayer_, document->handle(data.activeLayer))}) {
      // What is empty cannot be opened yet.
      if (*opened == now || !rows_->hasRows(now.GetStaticID())) continue;
      *opened = now;
      tree().Expand(now.GetStaticID());
    }
  }
  showChosen(*document, isAnother || changed.all || !changed.branches.empty());
}

void WObjMgrDockWnd::showChosen(const WVGDoc& document, bool isAnother) {
  const document::Selection& selection = document.selection();
  if (!isAnother && selection == selected_) return;
  selected_ = selection;
  std::vector<RowId> rows = selection.ids();
  if (rows.empty()) {
    // A page or layers that were chosen in the tree stay so.
    rows = tree().selectedRows();
    std::erase_if(rows, [&](RowId row) {
      const Node* node = document.version().find(row);
      return !node || !isStructural(node->treeNodeType);
    });
  }
  tree().SelectRows(rows,
                    !selection.isEmpty() && g_pVGApp->GetAppPrefs().GetExpandToShowSelection());
}

void WObjMgrDockWnd::choose(RowId row) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  const Node* const current = document ? document->version().find(row) : nullptr;
  if (!current) return;
  // What lies on another page is selected there.
  const Node* const page = document->version().pageOf(*current);
  const TreeNodeType type = current->treeNodeType;
  if (page && !page->flags.master && page->id != document->version().data().activePage) {
    tools::report(document->SetCurrentPage(document->handle(*page)));
  }
  std::vector<document::NodeId> objects;
  document::Nodes layers;
  for (const RowId each : tree().selectedRows()) {
    const Node* const node = document->version().find(each);
    if (!node) continue;
    if (node->treeNodeType == TreeNodeType::layer) {
      layers.push_back(whereUsed(*document, *node));
    } else if (!isStructural(node->treeNodeType) &&
               (node->flags.locked || isWithinReach(document->version(), *node))) {
      objects.push_back(each);
    }
  }
  // In the order in which they were chosen: others are aligned to the last one.
  const document::Selection chosen(objects);
  document::Selection selection = document->selection();
  for (const document::NodeId id : selection.ids()) {
    if (!chosen.contains(id)) selection.remove(id);
  }
  for (const document::NodeId id : objects) {
    if (id != row) selection.add(id);
  }
  if (chosen.contains(row)) selection.add(row);
  document->TreeMgr()->restore(selection);
  selected_ = document->selection();
  if (type != TreeNodeType::layer) return;
  SetActiveLayerCommand(*document, whereUsed(*document, *document->version().find(row)));
  chooseLayers(*document, layers);
}

void WObjMgrDockWnd::OnButton(NMROWS& pushed) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  const Node* const layer = document ? document->version().find(pushed.row) : nullptr;
  if (!layer || !document->version().data().openContainers.empty()) return;
  const WNodeHandle node = document->handle(*layer);
  if (pushed.column == DrawingTree::colour) {
    ColourDialog dialog(layer->details->layer->colour);
    if (dialog.DoModal() == IDOK) tools::report(LogLayerColor(*document, node, dialog.colour));
    return;
  }
  const bool state = !stateOf(*layer, pushed.column);
  // In a list of layers they are those of all pages.
  const bool isOfPage =
      !g_pVGApp->GetAppPrefs().GetShowLayersManagerView() && layer->parent != document::masterPage;
  document::Nodes layers{node};
  const std::vector<RowId> chosen = tree().selectedRows();
  if (std::ranges::count(chosen, pushed.row) > 0) layers = document->handles(chosen);
  tools::report(document::allOrNothing(*document, [&] {
    for (const WNodeHandle& each : layers) {
      if (!each.IsLayer()) continue;
      if (const Result set =
              SetLayerState(*document, each, commandOf(pushed.column), state, isOfPage);
          !set) {
        return set;
      }
    }
    return Result();
  }));
}

void WObjMgrDockWnd::OnActivated(NMROWS& row) {
  tree().Expand(row.row, !tree().IsExpanded(row.row));
}

void WObjMgrDockWnd::OnDrag(NMROWS& dragged) {
  const WVGDoc* const document = GetActiveVGDocIfIdle();
  WVGView* const view = GetActiveVGView();
  const WNodeHandle node = document ? document->handle(dragged.row) : WNodeHandle();
  if (!node || !view || rows_->hasFilter()) return;
  if (node.IsStructuralObject()) {
    objectmanager::offerRows({node}).DoDragDrop(tree(), DROPEFFECT_MOVE);
  } else if (document->selection().contains(dragged.row)) {
    // They can be dropped on drawings and in other programs too.
    DragSelection(*view, rounded(document->GetSelectionInfo().GetSelectionBBox().centre()));
  }
}

void WObjMgrDockWnd::OnContextMenu(WPARAM, LPARAM screenPlace) {
  const WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document) return;
  const PixelPoint at = screenPlace.point();
  const RowId row = tree().HitTest(tree().ScreenToClient(at));
  const Node* const node = document->version().find(row);
  if (!node) {
    frame().showPanelMenu("Objects and layers", at);
  } else if (node->treeNodeType == TreeNodeType::layer) {
    frame().showPanelMenu("Layer in the tree", at);
  } else if (node->treeNodeType == TreeNodeType::page) {
    if (row != document::masterPage) frame().showContextMenu(pageMenu, at);
  } else if (!document->selection().isEmpty()) {
    showSelectionContextMenu(*document, at);
  }
}

void WObjMgrDockWnd::OnOptions() {
  const PixelRect button = GetDlgItem(ui::options)->GetWindowRect();
  frame().showPanelMenu("Objects and layers", {button.left, button.bottom});
}

void WObjMgrDockWnd::OnNewLayer() {
  frame().SendMessage(WM_COMMAND, cmd::newLayer);
  const WVGDoc* const document = GetActiveVGDoc();
  if (!document) return;
  Refresh();
  tree().EnsureVisible(document->version().data().activeLayer);
  tree().EditCell(document->version().data().activeLayer);
}

void WObjMgrDockWnd::rename(RowId row, const std::string& name) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (document) {
    tools::report(LogLayerRename(*document, document->handle(row), std::string(trimmed(name))));
  }
}

void WObjMgrDockWnd::RenameCaretItem() {
  tree().SetFocus();
  tree().EditCell(tree().currentRow());
}

void WObjMgrDockWnd::CollapseToTopLevel() {
  tree().CollapseAll();
  for (const RowId page : rows_->rowsIn(topRow)) tree().Expand(page);
}

void WObjMgrDockWnd::CollapseAllButPage() {
  tree().CollapseAll();
  tree().Expand(document::masterPage);
}
