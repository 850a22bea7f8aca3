#include "module/dockers/WViewMgrDockWnd.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "framework/Commands.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/frame/DockerEvents.h"
#include "names/commands.h"
#include "names/texts/view.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"
#include "windows/controls/CButton.h"
#include "windows/menus/CMenu.h"

namespace ui = dialogs::SavedViews;

namespace {

constexpr int zoomButtons[] = {ui::zoomIn, ui::zoomOut, ui::zoomToSelection, ui::zoomToAll};
enum Column { nameColumn, pageColumn, zoomColumn };

/// Of the panel's menu alone: a column for all views.
constexpr UINT allPages = 43074, allZooms = 43075;

bool document::SavedView::*tickedBy(UINT command) {
  return command == allPages ? &document::SavedView::restoresPage
                             : &document::SavedView::restoresArea;
}

/// As the user wants them, for as long as the program runs.
bool hasZoomButtons = true;

void returnToDrawing() {
  if (WVGView* const view = GetActiveVGView()) view->SetFocus();
}

}  // namespace

/// A row is the place of its view. All that is shown is looked up beforehand: a list is painted
/// once more when its drawing has gone.
class WViewMgrDockWnd::Rows : public RowModel {
 public:
  explicit Rows(WViewMgrDockWnd& panel) : panel_(panel) {}

  void show(WVGDoc* document) {
    document_ = document ? document->handle(document::pagesRoot) : WNodeHandle();
    views_ = document ? CViewMgr(*document).views() : CViewMgr::Views();
    pages_.clear();
    if (!document) return;
    const auto pages = document->version().pages();
    for (const document::SavedView& view : views_) {
      const auto page = std::ranges::find(pages, view.page, &document::Node::id);
      pages_.push_back(std::to_string(page - pages.begin() + 1));
    }
  }
  const CViewMgr::Views& views() const { return views_; }

  std::vector<RowId> rowsIn(RowId) const override {
    std::vector<RowId> rows(views_.size());
    for (std::size_t row = 0; row < rows.size(); ++row) rows[row] = row;
    return rows;
  }
  RowCell cell(RowId row, int column) const override {
    const document::SavedView& view = views_[row];
    if (column == nameColumn) return {.text = view.name, .isEditable = true};
    if (column == pageColumn) return {.text = pages_[row], .tick = view.restoresPage};
    return {.text = std::to_string(CViewMgr::percentOf(view)) + "%", .tick = view.restoresArea};
  }
  void edit(RowId row, int, const std::string& text) override {
    const std::string name(trimmed(text));
    if (!document() || name.empty()) return;
    if (!CViewMgr(*document()).RenameView(row, name))
      tools::report(Result::failure(texts::viewsNameTaken));
    show(document());
  }
  /// All chosen ones follow the one that was clicked.
  void tick(RowId row, int column, bool on) override {
    if (!document()) return;
    std::vector<RowId> rows = panel_.list().selectedRows();
    if (std::ranges::count(rows, row) == 0) rows = {row};
    CViewMgr(*document()).change([&](CViewMgr::Views& views) {
      for (const RowId each : rows) {
        (column == pageColumn ? views[each].restoresPage : views[each].restoresArea) = on;
      }
    });
    show(document());
    panel_.list().RefreshCells();
  }

 private:
  WVGDoc* document() const { return static_cast<WVGDoc*>(document_.GetDocument()); }

  WViewMgrDockWnd& panel_;
  /// A node that every drawing has: it tells whether that is still open.
  WNodeHandle document_;
  CViewMgr::Views views_;
  std::vector<std::string> pages_;
};

WViewMgrDockWnd::WViewMgrDockWnd()
    : WDrawDockPPage(dialogs::savedViews), rows_(std::make_shared<Rows>(*this)) {}

const MessageMap& WViewMgrDockWnd::GetMessageMap() const {
  using Panel = WViewMgrDockWnd;
  static const auto map =
      MessageMapOf<Panel>(WDrawDockPPage::GetMessageMap())
          .notify(RWN_SELCHANGED, ui::views, &Panel::OnChoose)
          .notify(RWN_ACTIVATED, ui::views, &Panel::OnGo)
          .notify(RWN_BEGINDRAG, ui::views, &Panel::OnDrag)
          .message(WM_CONTEXTMENU, &Panel::OnContextMenu)
          .command(cmd::saveCurrentView, &Panel::OnSave)
          .update(cmd::saveCurrentView,
                  [](Panel&, CCmdUI& ui) {
                    const WVGDoc* const document = GetActiveVGDocIfIdle();
                    ui.Enable(document && document->version().data().openContainers.empty() &&
                              SMGetCurrentStateID(SMGetActiveStateMachine()) != pageSorterNumber);
                  })
          .command(cmd::goToSavedView, &Panel::OnGo)
          .update(cmd::goToSavedView, &Panel::updateWithChoice)
          .command(cmd::deleteSavedView, &Panel::OnDelete)
          .update(cmd::deleteSavedView, &Panel::updateWithChoice)
          .command(cmd::renameSavedView, &Panel::OnRename)
          .update(cmd::renameSavedView, &Panel::updateWithChoice)
          .command(cmd::showZoomButtons, &Panel::OnZoomButtons)
          .update(cmd::showZoomButtons,
                  [](Panel&, CCmdUI& ui) {
                    ui.Enable();
                    ui.SetCheck(hasZoomButtons);
                  })
          .command(allPages, &Panel::OnTickAll)
          .update(allPages, &Panel::updateTickAll)
          .command(allZooms, &Panel::OnTickAll)
          .update(allZooms, &Panel::updateTickAll)
          .command(cmd::helpOnSavedViews, [](Panel& panel) { panel.SendMessage(WM_HELP); });
  return map;
}

bool WViewMgrDockWnd::OnInitDialog() {
  list().SetColumns({{loadString(texts::savedViewColumn), 0},
                     {loadString(texts::savedViewPageColumn), 56},
                     {loadString(texts::savedViewZoomColumn), 72}});
  list().SetModel(rows_);
  list().SetDraggable();
  order_.Register(list());
  for (const int button : {int(ui::save), int(ui::remove), int(ui::zoomIn), int(ui::zoomOut),
                           int(ui::zoomToSelection), int(ui::zoomToAll)}) {
    const framework::Command& command = *framework::Commands::all().find(UINT(button));
    GetDlgItem<CButton>(button)->SetIcon(command.icon);
    GetDlgItem(button)->SetToolTip(command.caption);
  }
  showZoomButtons();
  return WDrawDockPPage::OnInitDialog();
}

void WViewMgrDockWnd::Refresh() {
  rows_->show(GetActiveVGDoc());
  list().Refresh();
}

void WViewMgrDockWnd::updateWithChoice(CCmdUI& ui) {
  ui.Enable(!list().selectedRows().empty() && GetActiveVGDocIfIdle());
}

void WViewMgrDockWnd::OnSave() {
  const auto saved = CViewMgr(*GetActiveVGDoc()).AddView();
  Refresh();
  if (saved) list().SelectRows({*saved});
  returnToDrawing();
}

/// The keyboard stays, to go on to the next one. Who clicks on a tick means that alone, and who
/// chooses several goes to none.
void WViewMgrDockWnd::OnChoose(NMROWS& chosen) {
  if (chosen.column == nameColumn && list().selectedRows().size() == 1) goToChosen();
}

void WViewMgrDockWnd::OnGo() {
  goToChosen();
  returnToDrawing();
}

void WViewMgrDockWnd::goToChosen() {
  const std::vector<RowId> chosen = list().selectedRows();
  if (chosen.empty() || !GetActiveVGDocIfIdle()) return;
  CViewMgr(*GetActiveVGDoc()).GoToView(rows_->views()[chosen.front()]);
}

/// What stood before those that have gone is chosen next.
void WViewMgrDockWnd::OnDelete() {
  const std::vector<RowId> chosen = list().selectedRows();
  if (chosen.empty()) return;
  CViewMgr(*GetActiveVGDoc()).DeleteBookMarkSet({chosen.begin(), chosen.end()});
  Refresh();
  if (rows_->views().empty()) return;
  const RowId last = *std::ranges::max_element(chosen);
  list().SelectRows({last - std::min<RowId>(last, chosen.size())});
}

void WViewMgrDockWnd::OnRename() {
  list().EditCell(list().selectedRows().front(), nameColumn);
}

bool WViewMgrDockWnd::areAllTicked(UINT command) const {
  return std::ranges::all_of(rows_->views(), tickedBy(command));
}

void WViewMgrDockWnd::OnTickAll(UINT command) {
  const bool on = !areAllTicked(command);
  CViewMgr(*GetActiveVGDoc()).change([&](CViewMgr::Views& views) {
    for (document::SavedView& view : views) view.*tickedBy(command) = on;
  });
  Refresh();
}

void WViewMgrDockWnd::updateTickAll(CCmdUI& ui) {
  ui.Enable(!rows_->views().empty() && GetActiveVGDocIfIdle());
  ui.SetCheck(!rows_->views().empty() && areAllTicked(ui.m_nID));
}

void WViewMgrDockWnd::OnZoomButtons() {
  hasZoomButtons = !hasZoomButtons;
  showZoomButtons();
}

void WViewMgrDockWnd::showZoomButtons() {
  for (const int button : zoomButtons) showItem(button, hasZoomButtons);
}

void WViewMgrDockWnd::OnDrag(NMROWS& dragged) {
  if (!GetActiveVGDocIfIdle()) return;
  dragged_ = dragged.row;
  COleDataSource data;
  data.CacheData("Nubix Saved View", "");
  data.DoDragDrop(list(), DROPEFFECT_MOVE);
  dragged_.reset();
}

unsigned WViewMgrDockWnd::Order::OnDragOver(CWnd&, const COleDataObject&, UINT, PixelPoint at) {
  if (!panel_.dragged_) return DROPEFFECT_NONE;
  panel_.list().ShowSpot(panel_.list().GetSpot(at, true));
  return DROPEFFECT_MOVE;
}

void WViewMgrDockWnd::Order::OnDragLeave(CWnd&) {
  panel_.list().ShowSpot(std::nullopt);
}

bool WViewMgrDockWnd::Order::OnDrop(CWnd& list, const COleDataObject&, unsigned, PixelPoint at) {
  OnDragLeave(list);
  WVGDoc* const document = GetActiveVGDocIfIdle();
  const std::size_t count = panel_.rows_->views().size();
  if (!panel_.dragged_ || *panel_.dragged_ >= count || !document) return false;
  const std::size_t from = *panel_.dragged_;
  const RowSpot spot = panel_.list().GetSpot(at, true);
  // Counted without the one that moves.
  std::size_t to = spot.row == topRow ? count : spot.row + (spot.side == RowSpot::Side::below);
  if (to > from) --to;
  if (to == from) return true;
  CViewMgr(*document).MoveView(from, to);
  panel_.Refresh();
  panel_.list().SelectRows({to});
  return true;
}

void WViewMgrDockWnd::OnContextMenu(WPARAM, LPARAM place) {
  CMenu menu;
  for (const UINT command :
       {cmd::goToSavedView, cmd::saveCurrentView, cmd::renameSavedView, cmd::deleteSavedView})
    menu.AppendMenu(command);
  menu.AppendSeparator();
  menu.AppendMenu(allPages, loadString(texts::savedViewsAllPages));
  menu.AppendMenu(allZooms, loadString(texts::savedViewsAllZooms));
  menu.AppendSeparator();
  menu.AppendMenu(cmd::showZoomButtons);
  menu.TrackPopupMenu(*this, place.point());
}
