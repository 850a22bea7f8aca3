/*
 * Keeps a tree of the active page and the frames beside it in step with the active document.
 * Refresh is the way in for changes of the document: it updates the model of the rows, goes over
 * to another document where needed, then sets buttons, selected rows and scroll bars. The other
 * way, notices of the tree become selections or operations on the document. selected_ and
 * activeFrame_ hold what was shown last, so that the panel neither answers its own changes nor
 * scrolls without need.
 */
#include "module/animation/WAnimationDockWnd.h"

#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/operations/Behaviours.h"
#include "document/operations/Layers.h"
#include "document/operations/Rollovers.h"
#include "document/operations/TimeLines.h"
#include "module/animation/Player.h"
#include "module/animation/TimelineSelection.h"
#include "module/app/WVGApp.h"
#include "module/display/WDesktopPageView.h"
#include "module/display/WTabView.h"
#include "module/docview/ShowingObjects.h"
#include "module/docview/WVGView.h"
#include "module/frame/CMainFrame.h"
#include "module/objectmanager/TreeSelection.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CSliderCtrl.h"
#include "windows/menus/PopUpSlider.h"

namespace ui = dialogs::Timeline;

namespace {

struct Button {
  int id;
  const char* icon;
  /// 0 for what the panel does itself.
  UINT command;
};
// OnInitDialog, GetMessageMap and Refresh all go through this table. An entry with a command needs
// nothing more, while one with 0 needs its own handler in the message map and its own line in
// Refresh that enables it.
constexpr Button buttons[] = {
    {ui::newLayer, "layer-new", cmd::newLayer},
    {ui::deleteLayer, "layer-delete", cmd::deleteSelectedLayers},
    {ui::onionSkin, "edit-opacity", 0},
    {ui::insertKeyFrame, "keyframe-add", cmd::insertKeyFrame},
    {ui::deleteKeyFrame, "keyframe-remove", cmd::deleteKeyFrame},
    {ui::insertFrames, "edit-table-insert-column-right", cmd::insertFrames},
    {ui::deleteFrames, "edit-table-delete-column", cmd::deleteFrames},
    {ui::actions, "system-run", 0}};

/// The buttons below the drawing are those of frames while the timeline is open.
void showFramesBelowDrawing() {
  WVGView* const view = GetActiveVGView();
  WDesktopPageView* const page = view ? view->pageView() : nullptr;
  if (page) page->tabView().followPages();
}

/// Faint frames are seen in the drawing that the timeline shows, and go with the panel.
void hideOnionSkinsBut(const WVGDoc* kept) {
  // With null for `kept` no drawing is spared, which is how the destructor uses it. Drawings
  // without an onion skin are passed over, so they get no needless change.
  for (CDocument* const each : g_pVGApp->documents()) {
    auto* const drawing = dynamic_cast<WVGDoc*>(each);
    if (drawing && drawing != kept && drawing->version().data().shownFrames.hasOnionSkin())
      drawing->SetShownFrames({drawing->GetActiveFrame()});
  }
}

/// Whether a command could be given now.
bool isEnabled(UINT command) {
  // Asks the update handlers through the main frame, so a button here is enabled by the same
  // answer as the command elsewhere.
  CCmdUI state(command);
  state.DoUpdate(*g_pVGApp->mainFrame());
  return state.isEnabled();
}

}  // namespace

WAnimationDockWnd::WAnimationDockWnd() : WDrawDockPPage(dialogs::timeline) {}

WAnimationDockWnd::~WAnimationDockWnd() {
  // Without an application there are no documents to go through, and without a main frame no view
  // whose buttons could follow.
  if (g_pVGApp) hideOnionSkinsBut(nullptr);
  if (g_pVGApp && g_pVGApp->mainFrame()) showFramesBelowDrawing();
}

const MessageMap& WAnimationDockWnd::GetMessageMap() const {
  using Panel = WAnimationDockWnd;
  // Built once, at the first call, and used by every later panel. The handlers therefore get the
  // panel as an argument and must not capture `this`.
  static const auto map = [](const MessageMap& base) {
    auto map = MessageMapOf<Panel>(base)
                   .notify(RWN_PRESS, ui::tree, &Panel::OnPress)
                   .notify(RWN_SELCHANGED, ui::tree, &Panel::OnChoice)
                   .notify(RWN_ACTIVATED, ui::tree, &Panel::OnActivated)
                   .notify(RWN_BUTTON, ui::tree, &Panel::OnButton)
                   .notify(RWN_SCROLLED, ui::tree, &Panel::OnRowsScrolled)
                   .command(ui::zoom, &Panel::OnZoom)
                   .message(WM_CONTEXTMENU, &Panel::OnContextMenu)
                   .message(WM_HSCROLL, &Panel::OnScroll)
                   .message(WM_VSCROLL, &Panel::OnScroll)
                   .command(ui::actions,
                            [](Panel&) {
                              if (WVGDoc* const document = GetActiveVGDocIfIdle())
                                animation::frameActionsWanted().tell(*document);
                            })
                   .command(ui::onionSkin, [](Panel& panel) {
                     panel.timeline_.showOnionSkin(!panel.timeline_.hasOnionSkin());
                   });
    for (const Button& button : buttons) {
      // The entries with 0 have their handlers above and no command that could be sent on.
      if (button.command == 0) continue;
      map.command(button.id, [command = button.command](Panel&) {
        g_pVGApp->mainFrame()->SendMessage(WM_COMMAND, command);
      });
    }
    return map;
  }(WDrawDockPPage::GetMessageMap());
  return map;
}

bool WAnimationDockWnd::OnInitDialog() {
  timeline_.SubclassDlgItem(ui::frames, *this);
  timeline_.follow(tree());
  timeline_.scrolled = [this] { showScrollBars(); };
  // The frames have no rows of their own to scroll: the wheel moves the tree, and the frames are
  // drawn again in OnRowsScrolled.
  timeline_.wheeled = [this](int rows) { tree().ScrollTo(tree().GetRowsInSight().first + rows); };
  for (const Button& button : buttons) GetDlgItem<CButton>(button.id)->SetIcon(button.icon);
  GetDlgItem<CButton>(ui::zoom)->SetIcon("zoom");
  constexpr int column = 22;
  tree().SetColumns({{"", 0}, {"", column}, {"", column}});
  tree().SetModel(rows_);
  // The row is looked up in the document that is active when the name is entered, not in one
  // captured here. If no idle document is there, the name is dropped.
  rows_->renamed = [](RowId row, const std::string& name) {
    if (WVGDoc* const document = GetActiveVGDocIfIdle())
      tools::report(LogLayerRename(*document, document->handle(row), std::string(trimmed(name))));
  };
  // The bar at ui::rows takes its place and serves the tree and the frames together.
  tree().HideScrollBar();
  return WDrawDockPPage::OnInitDialog();
}

// Takes leave of the last document and starts with this one, which may be null. Refresh calls it
// only when the document is another one.
void WAnimationDockWnd::followDocument(WVGDoc* document) {
  shown_ = document;
  // Ends the listening to the last document before anything else, so that with no new document
  // none is left.
  documentChanged_ = {};
  tree().SetModel(rows_);
  // Frames count from 1, so Refresh will see a difference and bring the active frame into sight.
  activeFrame_ = 0;
  hideOnionSkinsBut(document);
  if (!document) return;
  // The switch belongs to the panel and outlasts a change of document. Setting it again applies it
  // to the drawing that is active now.
  if (timeline_.hasOnionSkin()) timeline_.showOnionSkin(true);
  // Another frame is no step of the history, of which panels are told.
  documentChanged_ = document->changed.listen([this](const ZAdadTransDoc::Changed& change) {
    // Only a difference in the shown frames is posted, since other changes reach the panel anyway.
    // Posting lets the document finish its change before the panel reads it.
    if (change.before.data().shownFrames != change.after.data().shownFrames)
      PostMessage(WM_DOCKEREVENT);
  });
  tree().Expand(document->version().data().activeLayer);
}

void WAnimationDockWnd::Refresh() {
  WVGDoc* const document = GetActiveVGDoc();
  // Brings the model up to date and tells what differs from the last call. This has to come before
  // the tree is drawn again from that model.
  const DrawingTree::Changed changed = rows_->show(
      document ? std::optional(document->latest()) : std::nullopt, {.activePageOnly = true});
  // Kept in a variable because followDocument overwrites shown_, and the answer is needed again
  // for the selection.
  const bool isAnother = shown_ != document;
  if (isAnother) {
    followDocument(document);
    showFramesBelowDrawing();
  } else if (changed.all) {
    tree().Refresh();
  } else {
    // Only changed branches are built again. The cells are refreshed in any case, as they can
    // change while the rows stay the same.
    for (const RowId branch : changed.branches) tree().RefreshRow(branch);
    tree().RefreshCells();
  }
  GetDlgItem<CButton>(ui::onionSkin)->SetCheck(timeline_.hasOnionSkin());
  enableItem(ui::onionSkin, document != nullptr);
  for (const Button& button : buttons) {
    // Without a document the button is disabled at once and the command is not asked.
    if (button.command != 0) enableItem(button.id, document && isEnabled(button.command));
  }
  // An open rollover has actions of its own.
  enableItem(ui::actions,
             document && !document->IsAnimationPlaying() && !openRollover(document->version()));
  if (document) {
    // Rows are selected again only for another document, a rebuilt tree or a selection that
    // differs from the one shown last. OnChoice notes its own result in selected_, so a choice
    // made in the tree does not come back here and disturb the rows.
    if (isAnother || changed.all || !(document->selection() == selected_)) {
      selected_ = document->selection();
      std::vector<RowId> rows;
      for (const document::NodeId id : selected_.ids()) {
        // An id that this version does not hold is left out.
        if (const document::Node* const node = document->version().find(id))
          rows.push_back(mainKeyFrame(document->version(), *node));
      }
      // Key frames of one object have one row.
      tree().SelectRows(document::Selection(rows).ids());
    }
    const int frame = document->GetActiveFrame();
    // exchange stores the new frame and gives back the last one. The timeline thus scrolls only
    // when the active frame has changed, and a user who has scrolled away is not pulled back by
    // each refresh.
    if (frame != std::exchange(activeFrame_, frame)) timeline_.ensureVisible(frame);
  }
  showScrollBars();
  timeline_.Invalidate();
}

/// A row that is chosen already means another key frame when the user has gone to another frame.
bool WAnimationDockWnd::OnPress(NMROWPRESS& press) {
  buttons_.begin();
  // Such a press does not change the selection of the tree, so OnChoice is called from here. Right
  // presses, the sign that opens a branch and a selection of several rows are left to the tree.
  if (!press.isRight && !press.isOnSign && tree().selectedRows() == std::vector{press.row}) {
    NMROWS chosen{press.row};
    OnChoice(chosen);
  }
  return false;
}

void WAnimationDockWnd::OnChoice(NMROWS& chosen) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document) return;
  std::vector<RowId> nodes;
  std::ranges::transform(tree().selectedRows(), std::back_inserter(nodes), &DrawingTree::nodeOf);
  // Puts the chosen rows into the selection of the document, which the loop below then reads. When
  // it refuses, the selection is not widened.
  if (!SelectFromTree(*document, DrawingTree::nodeOf(chosen.row), nodes)) return;
  // A row stands for an object with all its key frames. Who works on it changes what he sees.
  std::vector<document::NodeId> all;
  // Widens each object to what is meant at the active frame. One with key frames seen at 1 and at
  // 10 gives both and their blend at frame 5, but only the first key frame at frame 1.
  for (const document::NodeId id : document->selection().ids()) {
    std::ranges::copy(animation::meantIn(document->version(), *document->version().find(id),
                                         document->GetActiveFrame()),
                      std::back_inserter(all));
  }
  selectInAnyFrame(*document, document::Selection(all));
  // Read back from the document, so that Refresh compares with what was really selected.
  selected_ = document->selection();
  timeline_.Invalidate();
}

void WAnimationDockWnd::OnActivated(NMROWS& row) {
  const WVGDoc* const document = GetActiveVGDocIfIdle();
  const document::Node* const node = document ? document->version().find(row.row) : nullptr;
  // The first click has selected the object, which the actions are of then.
  if (node && row.column == DrawingTree::shownOrActive && !isStructural(node->treeNodeType) &&
      doesSomething(document->version(), *node)) {
    g_pVGApp->mainFrame()->SendMessage(WM_COMMAND, cmd::webBehaviours);
  } else {
    // Also reached without an idle document, since opening a branch changes only the panel.
    tree().Expand(row.row, !tree().IsExpanded(row.row));
  }
}

void WAnimationDockWnd::OnButton(NMROWS& pushed) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  const document::Node* const node = document ? document->version().find(pushed.row) : nullptr;
  // Neither loops nor layers can be switched while a container is open or the animation plays.
  if (!node || !document->version().data().openContainers.empty() || document->IsAnimationPlaying())
    return;
  const bool isOfObject = !isStructural(node->treeNodeType);
  // One column has two meanings: for an object it switches the loop of its time line, for layers
  // and other structural nodes whether they can be edited.
  if (isOfObject && pushed.column == DrawingTree::editableOrLooping) {
    tools::report(
        LogObjectTimeLineLoop({*document, {document->handle(*node)}}, !timeLineOf(*node)->loop));
    return;
  }
  const auto column = pushed.column == DrawingTree::editableOrLooping ? DrawingTree::editable
                                                                      : DrawingTree::visible;
  tools::report(
      buttons_.push(*document, tree(), pushed.row, column, node->parent != document::masterPage));
}

void WAnimationDockWnd::showScrollBars() {
  const RowsInSight rows = tree().GetRowsInSight();
  auto& upright = *GetDlgItem<CScrollBar>(ui::rows);
  // The end of each range is one past the last place: rows count from 0 to rows.all - 1, and the
  // frames below from 1 to mostFrames. The third value is how much is in sight at once.
  upright.SetScrollRange(0, rows.all, rows.seen);
  upright.SetScrollPos(rows.first);
  auto& level = *GetDlgItem<CScrollBar>(ui::columns);
  const int columns = timeline_.columnsInSight();
  level.SetScrollRange(1, document::mostFrames + 1, columns);
  level.SetScrollPos(timeline_.firstFrame());
}

void WAnimationDockWnd::OnRowsScrolled(NMROWS&) {
  // Setting the bars can make the tree tell of scrolling again. The flag drops such a nested
  // notice, which would otherwise go round in a circle.
  if (std::exchange(isScrolling_, true)) return;
  showScrollBars();
  timeline_.Invalidate();
  isScrolling_ = false;
}

void WAnimationDockWnd::OnScroll(WPARAM what, LPARAM bar) {
  const int place = what.high();
  // Both bars send their notices here and are told apart by their window. The place is a row from
  // 0 for this one and a frame from 1 for the other.
  if (bar.window() == GetDlgItem(ui::rows)->GetSafeHwnd()) {
    // The tree is moved first, and its notice then sets the bars and draws the frames.
    tree().ScrollTo(place);
  } else if (what.low() != SB_ENDSCROLL) {
    // SB_ENDSCROLL only says that the user has let go, so the frames stay where they are.
    timeline_.scrollTo(place);
  }
}

void WAnimationDockWnd::OnZoom() {
  trackPopUpSlider(*this, GetDlgItem(ui::zoom)->GetWindowRect(),
                   {.lowest = 0, .highest = 100, .position = timeline_.zoom()},
                   [this](int zoom) { timeline_.setZoom(zoom); });
}

/// Over the tree: what can be done with a layer, or with an object in time.
void WAnimationDockWnd::OnContextMenu(WPARAM, LPARAM screenPlace) {
  const WVGDoc* const document = GetActiveVGDocIfIdle();
  const PixelPoint place = tree().ScreenToClient(screenPlace.point());
  if (!document || !tree().GetClientRect().contains(place)) return;
  // Below the last row the handle is empty, and neither menu opens.
  const WNodeHandle row = document->handle(DrawingTree::nodeOf(tree().HitTest(place)));
  CMainFrame& frame = *g_pVGApp->mainFrame();
  if (row.IsLayer()) {
    frame.showPanelMenu("Layer in the tree", screenPlace.point());
  } else if (row) {
    frame.showContextMenu(animation::objectsMenu, screenPlace.point());
  }
}
