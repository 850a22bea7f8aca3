/*
 * Keeps the tree of pages, layers and objects in step with the active drawing, in both directions.
 * Refresh() compares the drawing with what is shown, updates as few rows as it can, opens the page
 * and layer that the user comes to and marks the selection; choose() passes a choice made in the
 * tree to the drawing. The members selected_, openedPage_ and openedLayer_ note what has been
 * dealt with already, so that the tree does not scroll or open again by itself. Presses can also
 * answer a running question for a layer or target, which is settled by a posted message after the
 * press.
 */
#include "module/objectmanager/WObjMgrDockWnd.h"

#include "application/text/OnscreenText.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/LayerData.h"
#include "document/PageTree.h"
#include "document/Pick.h"
#include "document/operations/Layers.h"
#include "module/app/WVGApp.h"
#include "module/display/ZAdadTabBehavior.h"
#include "module/docview/LayerCommands.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/ShowingObjects.h"
#include "module/docview/WVGView.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "module/objectmanager/TreeSelection.h"
#include "module/selection/ObjectDescription.h"
#include "module/states/ContextMenus.h"
#include "module/states/SelectionDrag.h"
#include "module/states/TargetPicking.h"
#include "names/commands.h"
#include "names/texts/objectmanager.h"
#include "panels/ColourDialog.h"
#include "tools/base/Creation.h"
#include "windows/Keys.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CEdit.h"

using document::Node;
using document::TreeNodeType;
namespace ui = dialogs::ObjectManager;

namespace {

CMainFrame& frame() {
  return *g_pVGApp->mainFrame();
}

/// Comes to the panel when the user has clicked where objects shall go.
constexpr UINT layerPicked = WM_USER + 0x74;

/// " – Fill: White, Outline: Black, 0.70 mm"
std::string looksOf(const WVGDoc& document, RowId row) {
  const ObjectDescription looks = describeObjects(document, {row});
  std::string text;
  for (const auto& [word, look] : {std::pair(texts::objectsFill, &looks.fillText),
                                   std::pair(texts::objectsOutline, &looks.outlineText)}) {
    // A look without text is left out. If there is no fill, the outline comes first and gets the
    // dash in place of the comma.
    if (look->empty()) continue;
    text += (text.empty() ? " – " : ", ") +
            filled(loadString(texts::objectsLooks), {loadString(word), *look});
  }
  return text;
}

}  // namespace

WObjMgrDockWnd::WObjMgrDockWnd() : WDrawDockPPage(dialogs::objectManager) {}

const MessageMap& WObjMgrDockWnd::GetMessageMap() const {
  using Panel = WObjMgrDockWnd;
  static const auto map =
      MessageMapOf<Panel>(WDrawDockPPage::GetMessageMap())
          .notify(RWN_PRESS, ui::tree, &Panel::OnPress)
          .notify(RWN_SELCHANGED, ui::tree, &Panel::OnChoice)
          .notify(RWN_BUTTON, ui::tree, &Panel::OnButton)
          .notify(RWN_ACTIVATED, ui::tree, &Panel::OnActivated)
          .notify(RWN_BEGINDRAG, ui::tree, &Panel::OnDrag)
          .notify(RWN_DELETE, ui::tree, &Panel::OnDelete)
          .control(EN_CHANGE, ui::filter, &Panel::Refresh)
          .command(ui::newLayer,
                   [](Panel& panel) {
                     // True just when the row of the master page is the sole one chosen; a new
                     // layer then goes to every page.
                     const bool isForAll =
                         panel.tree().selectedRows() == std::vector{RowId(document::masterPage)};
                     frame().SendMessage(WM_COMMAND,
                                         isForAll ? cmd::newLayerOnEveryPage : cmd::newLayer);
                   })
          .command(ui::options, &Panel::OnOptions)
          .message(WM_CONTEXTMENU, &Panel::OnContextMenu)
          .message(layerPicked, &Panel::OnPicked)
          .message(objectmanager::askAfterDrop, [](Panel&, WPARAM, LPARAM place) {
            frame().showPanelMenu("Dropped on an item", place.point());
            objectmanager::leaveOpen({});
          });
  return map;
}

bool WObjMgrDockWnd::OnInitDialog() {
  constexpr int column = 22;
  // The first column holds the name, the other four are narrow ones of 22 pixels.
  tree().SetColumns({{"", 0}, {"", column}, {"", column}, {"", column}, {"", column}});
  tree().SetModel(rows_);
  tree().SetDraggable();
  drops_.Register(tree());
  rows_->looksOf = [](RowId row) {
    const WVGDoc* const document = GetActiveVGDoc();
    return document ? looksOf(*document, row) : std::string();
  };
  rows_->renamed = [this](RowId row, const std::string& name) { rename(row, name); };
  GetDlgItem<CButton>(ui::newLayer)->SetIcon("list-add");
  GetDlgItem<CButton>(ui::options)->SetIcon("overflow-menu");
  return WDrawDockPPage::OnInitDialog();
}

// Blanks around the filter are cut off, so typing nothing but spaces counts as no filter.
DrawingTree::View WObjMgrDockWnd::view() const {
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  return {.layersOnly = preferences.GetShowLayersManagerView(),
          .showsLooks = preferences.GetDisplayObjectProperties(),
          .filter = std::string(trimmed(GetDlgItemText(ui::filter))),
          .contentsOnly = true};
}

void WObjMgrDockWnd::Refresh() {
  const WVGDoc* const document = GetActiveVGDoc();
  // Notes the new drawing and tells whether it differs from the last one, which decides between
  // swapping the whole tree and updating it.
  const bool isAnother = std::exchange(shown_, document) != document;
  if (isAnother) followFrames();
  const DrawingTree::Changed changed =
      rows_->show(document ? std::optional(document->latest()) : std::nullopt, view());
  // Another drawing brings its own open branches, a thorough change reads all rows again, and
  // otherwise the changed branches are enough. Cells are drawn again in that last case too, as
  // names or switches may differ where no row came or went.
  if (isAnother) {
    showOther(document);
  } else if (changed.all) {
    tree().Refresh();
  } else {
    for (const RowId branch : changed.branches) tree().RefreshRow(branch);
    tree().RefreshCells();
  }
  enableItem(ui::newLayer, document && document->version().data().openContainers.empty());
  enableItem(ui::options, document != nullptr);
  // Without a drawing there is nothing to pick a layer for either.
  if (!document) return picking_.reset();
  if (rows_->hasFilter()) {
    // Scrolls to what was found when the rows are new, not at each refresh, which would take the
    // user away from where he has scrolled.
    if (changed.all) {
      for (const RowId row : rows_->found()) tree().EnsureVisible(row);
    }
  } else {
    // Only where the user comes to: he may close it again.
    const document::DocumentData& data = document->version().data();
    // Has to be worked out before the loop, which overwrites openedPage_.
    const bool isOtherPage = openedPage_ != document->handle(data.activePage);
    // The page comes before its layer, so that the layer's branch lies in an open one.
    for (auto& [opened, now] : {std::pair(&openedPage_, document->handle(data.activePage)),
                                std::pair(&openedLayer_, document->handle(data.activeLayer))}) {
      // What is empty cannot be opened yet.
      if (*opened == now || !rows_->hasRows(now.GetStaticID())) continue;
      *opened = now;
      tree().Expand(now.GetStaticID());
    }
    // True if the loop has just opened the page. An empty page is not noted there and gets its
    // turn at a later refresh, once it has rows.
    if (isOtherPage && openedPage_ == document->handle(data.activePage)) {
      // The page comes last, so that it is the one in view if both do not fit.
      for (const RowId row : {data.activeLayer, data.activePage}) tree().EnsureVisible(row);
    }
  }
  const bool opens = g_pVGApp->GetAppPrefs().GetExpandToShowSelection();
  // True at the one refresh after the preference was switched on, so that the present selection is
  // opened without being chosen again.
  const bool isOpening = !std::exchange(opensToSelection_, opens) && opens;
  // Changed rows need the selection marked again even if it is the same as before.
  showChosen(*document, isAnother || isOpening || changed.all || !changed.branches.empty());
  if (picking_ && !picking_->isFor(*document)) picking_.reset();
}

/// Another frame is no step of the history, of which panels are told.
void WObjMgrDockWnd::followFrames() {
  // Stops listening to the former drawing, also when no other takes its place.
  frameChanged_ = {};
  WVGDoc* const document = GetActiveVGDoc();
  if (!document) return;
  // The refresh is posted and not done at once, so that the panel reads the document after the
  // change has been dealt with.
  frameChanged_ = document->changed.listen([this](const ZAdadTransDoc::Changed& change) {
    if (change.before.data().shownFrames != change.after.data().shownFrames)
      PostMessage(WM_DOCKEREVENT);
  });
}

void WObjMgrDockWnd::showOther(const WVGDoc* document) {
  // Forgets the open branches of drawings that have been closed.
  std::erase_if(open_, [](const auto& each) { return !each.first.NodeInUse(); });
  const auto place = [&](const WNodeHandle& root) {
    return std::ranges::find(open_, root, &std::pair<WNodeHandle, std::vector<RowId>>::first);
  };
  // The former drawing may be gone by now; just one that still exists has its open branches noted.
  // This has to happen before the tree gets its model anew.
  if (root_.NodeInUse()) {
    const auto known = place(root_);
    if (known != open_.end()) open_.erase(known);
    open_.emplace_back(root_, tree().GetExpandedRows());
  }
  // Rows of different drawings have the same numbers.
  tree().SetModel(rows_);
  root_ = document ? document->handle(document::pagesRoot) : WNodeHandle();
  // Clearing these makes Refresh() open the active page and layer of a drawing that has not been
  // shown before. For a known one noteWhereabouts() marks them as visited, so branches that the
  // user had closed stay closed.
  openedPage_ = openedLayer_ = {};
  if (const auto known = place(root_); document && known != open_.end()) {
    tree().SetExpandedRows(known->second);
    noteWhereabouts(*document);
  }
}

void WObjMgrDockWnd::noteWhereabouts(const WVGDoc& document) {
  openedPage_ = document.handle(document.version().data().activePage);
  openedLayer_ = document.handle(document.version().data().activeLayer);
}

// The second argument forces the rows to be marked even though the selection is the one shown
// last; Refresh() needs that after rows have changed, choose() after a choice was refused.
void WObjMgrDockWnd::showChosen(const WVGDoc& document, bool isAnother) {
  const document::Selection& selection = document.selection();
  if (!isAnother && selection == selected_) return;
  selected_ = selection;
  std::vector<RowId> rows = selection.ids();
  // An empty selection of objects is no reason to lose a chosen page or layer. Rows of objects are
  // dropped, and so are those that are no longer in the document.
  if (rows.empty()) {
    // A page or layers that were chosen in the tree stay so.
    rows = tree().selectedRows();
    std::erase_if(rows, [&](RowId row) {
      const Node* node = document.version().find(row);
      return !node || !isStructural(node->treeNodeType);
    });
  }
  // An effect lies in the row of its object, which looks like any other while it is closed.
  const Node* const first = document.version().find(selection.first());
  const bool isEffect = selection.size() == 1 && first && document::isEffectGroup(*first);
  const bool opens = isEffect || g_pVGApp->GetAppPrefs().GetExpandToShowSelection();
  // Branches are opened for selected objects, not for the pages and layers kept from above.
  tree().SelectRows(rows, !selection.isEmpty() && opens);
}

void WObjMgrDockWnd::choose(RowId row) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document) return;
  const std::vector<RowId> rows = tree().selectedRows();
  // What is said of an object stands for it.
  std::vector<RowId> nodes;
  // Several rows can lead to the same object, so nodes may hold it more than once.
  std::ranges::transform(rows, std::back_inserter(nodes), &DrawingTree::nodeOf);
  const auto chosen = SelectFromTree(*document, DrawingTree::nodeOf(row), nodes);
  // When the choice is refused, the tree is put back to what the drawing has selected.
  if (!chosen) return showChosen(*document, true);
  // Who chooses another state of an object wants to see it.
  if (const Node* const node = document->version().find(DrawingTree::nodeOf(row)))
    document->SetActiveFrame(frameWhereSeen(document->version(), *node));
  // Noted at once, so that the refresh that follows finds nothing new and leaves the tree where it
  // is.
  selected_ = document->selection();
  // The rows stay where they are under the pointer, which may be about to drag one.
  noteWhereabouts(*document);
  // Marks the rows again just if the drawing accepted others than those chosen.
  if (*chosen != rows) tree().SelectRows(*chosen);
}

// Comes before the tree acts on the press; the answer true means that it has been used here.
// Presses on the sign that opens a branch are left to the tree.
bool WObjMgrDockWnd::OnPress(NMROWPRESS& press) {
  buttons_.begin();
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document || press.isOnSign) return false;
  if (picking_) {
    // A press with the right button gives up the picking.
    if (press.isRight) {
      picking_.reset();
      return false;
    }
    // What is told then waits for an answer: the press has to be over.
    picked_ = press.row;
    PostMessage(layerPicked);
    return true;
  }
  // Another part of the program may be waiting for an object. Pages and layers cannot be the
  // answer, so a press on them goes on as usual.
  const Node* const node = document->version().find(DrawingTree::nodeOf(press.row));
  if (node && !press.isRight && !isStructural(node->treeNodeType) && IsTargetWanted()) {
    picked_ = DrawingTree::nodeOf(press.row);
    PostMessage(layerPicked);
    return true;
  }
  // Colours and keys would go on meaning the letters.
  if (OnscreenText::of(*document)) return true;
  const std::vector<RowId> chosen = tree().selectedRows();
  // A press beside all rows while none is chosen changes nothing in the tree, so the drawing's
  // selection has to be cleared from here.
  if (press.row == topRow && chosen.empty()) {
    // Objects in closed branches are selected too, where no row shows it.
    document->TreeMgr()->ClearSel();
  } else if (!press.isRight && chosen == std::vector{press.row}) {
    // That is no other choice, but the user may have gone elsewhere since.
    choose(press.row);
  }
  return false;
}

void WObjMgrDockWnd::PickLayer(UINT command) {
  const WVGDoc* const document = GetActiveVGDoc();
  // The former picking goes first, so that two of them do not hold the tree at the same time.
  picking_.reset();
  if (document) picking_ = std::make_unique<LayerPicking>(*document, tree(), command);
}

void WObjMgrDockWnd::OnPicked() {
  // Asked for again, because the message arrives some time after the press and the document may be
  // busy or gone.
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document) return;
  // Without a picking of a layer, the press was meant for whoever waits for a target.
  if (!picking_) return void(GiveTarget(document->handle(picked_)));
  // A picking that take() does not finish stays and waits for the next press.
  if (picking_->take(*document, picked_)) picking_.reset();
}

bool WObjMgrDockWnd::PreTranslateMessage(MSG& message) {
  const WVGDoc* const document = GetActiveVGDocIfIdle();
  // While a layer is being picked, the picking follows the pointer over the tree and Escape ends
  // it. Moves of the mouse are passed on as well; Escape is used up.
  if (picking_ && document && message.hwnd == tree().GetSafeHwnd()) {
    if (message.message == WM_MOUSEMOVE) {
      picking_->pointAt(*document, tree().HitTest(message.lParam.point()));
    } else if (message.message == WM_KEYDOWN && message.wParam.number() == VK_ESCAPE) {
      picking_.reset();
      return true;
    }
  }
  return WDrawDockPPage::PreTranslateMessage(message);
}

void WObjMgrDockWnd::OnButton(NMROWS& pushed) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  const Node* const node = document ? document->version().find(pushed.row) : nullptr;
  // Nothing is switched while a container is open, the same condition under which Refresh()
  // disables the button for new layers.
  if (!node || !document->version().data().openContainers.empty()) return;
  if (pushed.column == DrawingTree::colour) {
    ColourDialog dialog(node->details->layer->colour);
    if (dialog.DoModal() == IDOK)
      tools::report(LogLayerColor(*document, document->handle(*node), dialog.colour));
    return;
  }
  // In a list of layers they are those of all pages.
  const bool isOfPage =
      !g_pVGApp->GetAppPrefs().GetShowLayersManagerView() && node->parent != document::masterPage;
  tools::report(
      buttons_.push(*document, tree(), pushed.row, DrawingTree::Column(pushed.column), isOfPage));
}

void WObjMgrDockWnd::OnDelete() {
  const WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document) return;
  const auto isLayer = [&](RowId row) {
    const Node* const node = document->version().find(row);
    return node && node->treeNodeType == TreeNodeType::layer && isOrdinaryLayer(*node);
  };
  // One ordinary layer among the chosen rows is enough to make this a deletion of layers; selected
  // objects are considered just when there is none.
  if (std::ranges::any_of(tree().selectedRows(), isLayer)) {
    frame().SendMessage(WM_COMMAND, cmd::deleteSelectedLayers);
  } else if (!document->selection().isEmpty()) {
    frame().SendMessage(WM_COMMAND, cmd::deleteSelection);
  }
}

void WObjMgrDockWnd::OnActivated(NMROWS& row) {
  tree().Expand(row.row, !tree().IsExpanded(row.row));
}

void WObjMgrDockWnd::OnDrag(NMROWS& dragged) {
  const WVGDoc* const document = GetActiveVGDocIfIdle();
  WVGView* const view = GetActiveVGView();
  const WNodeHandle node = document ? document->handle(dragged.row) : WNodeHandle();
  // With a filter the tree shows a part of the drawing, and a place between two rows would not say
  // where something goes.
  if (!node || !view || rows_->hasFilter()) return;
  // A page or layer is offered by itself and can just be moved, whereas an object takes the whole
  // selection along, held at its centre.
  if (node.IsStructuralObject()) {
    objectmanager::offerRows({node}).DoDragDrop(tree(), DROPEFFECT_MOVE);
  } else if (document->selection().contains(dragged.row)) {
    // They can be dropped on drawings and in other programs too.
    DragSelection(*view, rounded(document->GetSelectionInfo().GetSelectionBBox().centre()));
  }
}

void WObjMgrDockWnd::OnContextMenu(WPARAM, LPARAM screenPlace) {
  const WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document || OnscreenText::of(*document)) return;
  const PixelPoint at = screenPlace.point();
  // A row that tells of an object's looks counts as the object itself.
  const RowId row = DrawingTree::nodeOf(tree().HitTest(tree().ScreenToClient(at)));
  const Node* const node = document->version().find(row);
  if (!node) {
    frame().showPanelMenu("Objects and layers", at);
  } else if (node->treeNodeType == TreeNodeType::layer) {
    frame().showPanelMenu("Layer in the tree", at);
  } else if (node->treeNodeType == TreeNodeType::page) {
    // The master page gets the general menu, because the one for pages is meant for those of the
    // drawing.
    if (row == document::masterPage)
      frame().showPanelMenu("Objects and layers", at);
    else
      frame().showContextMenu(pageMenu, at);
  } else if (selection::isSelected(*document, node->id)) {
    showSelectionContextMenu(*document, at);
  } else {
    // What cannot be selected has left the selection alone, which is not meant.
    frame().showPanelMenu("Objects and layers", at);
  }
}

void WObjMgrDockWnd::OnOptions() {
  const PixelRect button = GetDlgItem(ui::options)->GetWindowRect();
  frame().showPanelMenu("Objects and layers", {button.left, button.bottom});
}

void WObjMgrDockWnd::rename(RowId row, const std::string& name) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (document) {
    tools::report(LogLayerRename(*document, document->handle(row), std::string(trimmed(name))));
  }
}

void WObjMgrDockWnd::RenameLayer() {
  const WVGDoc* const document = GetActiveVGDoc();
  if (!document || !tree().IsWindowVisible()) return;
  // A layer made a moment ago may have no row yet.
  Refresh();
  // At least one layer has to be chosen and still exist, as both results are used without a test.
  const Node& layer = *document->version().find(chosenLayers(*document).front().GetStaticID());
  // In the whole tree what is on every page is listed once.
  const bool isElsewhere =
      layer.flags.master && !g_pVGApp->GetAppPrefs().GetShowLayersManagerView();
  // The row to edit is then the one beneath the master page, not that of the layer on the active
  // page.
  const RowId row = isElsewhere ? layer.details->layer->onMasterPage : layer.id;
  // The row is brought into view, chosen and given the keyboard before its cell is opened for
  // typing.
  tree().EnsureVisible(row);
  tree().SelectRows({row});
  tree().SetFocus();
  tree().EditCell(row);
}

void WObjMgrDockWnd::ActivateCaretItem() {
  const RowId row = tree().currentRow();
  // Has to come first, because choose() reads the chosen rows from the tree.
  tree().SelectRows({row});
  choose(row);
}

void WObjMgrDockWnd::CollapseToTopLevel() {
  tree().CollapseAll();
  // Opening the rows at the top again leaves what lies directly beneath them in view.
  for (const RowId page : rows_->rowsIn(topRow)) tree().Expand(page);
}

void WObjMgrDockWnd::CollapseAllButPage() {
  tree().CollapseAll();
  // The branch that stays open is that of the master page, whichever page is active.
  tree().Expand(document::masterPage);
}
