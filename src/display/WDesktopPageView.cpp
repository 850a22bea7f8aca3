#include "module/display/WDesktopPageView.h"

#include "com/Turn.h"
#include "module/display/ContainerOutline.h"
#include "module/display/WRuler.h"
#include "module/display/WTabView.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "windows/CFrameWnd.h"

WDesktopPageView::WDesktopPageView() = default;
WDesktopPageView::~WDesktopPageView() = default;

namespace {

/// Posted, so that objects which are selected one by one are measured once.
constexpr UINT WM_FOLLOW_SELECTION = WM_USER + 1;
/// The same for the many steps of a macro.
constexpr UINT WM_FOLLOW_DOCUMENT = WM_USER + 2;

}  // namespace

const MessageMap& WDesktopPageView::GetMessageMap() const {
  static const auto map = MessageMapOf<WDesktopPageView>(CWnd::GetMessageMap())
                              .message(WM_SIZE, &WDesktopPageView::OnSize)
                              .message(WM_DESTROY, &WDesktopPageView::OnDestroy)
                              .message(WM_FOLLOW_SELECTION, &WDesktopPageView::followSelection)
                              .message(WM_FOLLOW_DOCUMENT,
                                       [](WDesktopPageView& pages) {
                                         pages.isDocumentNew_ = false;
                                         if (pages.view_) pages.followDocument();
                                       })
                              .message(WM_HSCROLL, &WDesktopPageView::OnScroll)
                              .message(WM_VSCROLL, &WDesktopPageView::OnScroll);
  return map;
}

bool WDesktopPageView::create(CWnd& frame, WVGView& view) {
  if (!Create(&frame, {}, AFX_IDW_PANE_FIRST) || !view.Create(this, {}, AFX_IDW_PANE_FIRST)) {
    return false;
  }
  tabView_ = std::make_unique<WTabView>(view);
  if (!tabView_->create(*this) || !upright_.Create(this, {}, 0, WS_CHILD | SBS_VERT)) return false;
  rulers_ = std::make_unique<WRuler>(view, *this);
  containerOutline_ = std::make_unique<ContainerOutline>(view);
  view_ = &view;
  return true;
}

void WDesktopPageView::attachDocument() {
  WVGDoc& document = *view_->GetDocument();
  zoomChanged_ = view_->ZoomMgr()->changed.listen([this] { followView(); });
  documentChanged_ = document.changed.listen([this, &document](const ZAdadTransDoc::Changed&) {
    const bool isMacro = com::MacrosTurn::now() != nullptr;
    // One of many: measuring all objects each time would take longer than the changes.
    const bool goesOn = isMacro || document.GetTransactionMgr()->GetOpenGroups() > 0;
    if (!goesOn) return followDocument();
    if (!isMacro) tabView_->followPages();
    if (!std::exchange(isDocumentNew_, true)) PostMessage(WM_FOLLOW_DOCUMENT);
  });
  selectionChanged_ = document.selectionChanged.listen([this] {
    if (!std::exchange(isSelectionNew_, true)) PostMessage(WM_FOLLOW_SELECTION);
  });
  followDocument();
  RecalcLayout();
}

/// The view ends after this window has begun to, and before it is gone.
void WDesktopPageView::OnDestroy() {
  zoomChanged_ = {};
  documentChanged_ = {};
  selectionChanged_ = {};
  view_ = nullptr;
  rulers_.reset();
  containerOutline_.reset();
  Default();
}

LRESULT WDesktopPageView::OnSize() {
  const LRESULT answer = Default();
  RecalcLayout();
  return answer;
}

void WDesktopPageView::cover(CWnd* window) {
  cover_ = window;
  RecalcLayout();
}

void WDesktopPageView::RecalcLayout() {
  const PixelRect client = GetClientRect();
  if (!view_ || client.isEmpty()) return;
  if (cover_) cover_->MoveWindow(client);
  const int row = client.bottom - WTabView::height;
  PixelRect pane = rulers_->UpdateLayout({0, 0, client.right, row});
  pane.right = std::max(pane.right, pane.left + 1);
  pane.bottom = std::max(pane.bottom, pane.top + 1);
  tabView_->MoveWindow({0, row, client.right, client.bottom});
  upright_.MoveWindow({pane.right - ViewScrollBar::thickness, pane.top, pane.right, pane.bottom});
  view_->MoveWindow(pane);
  if (!view_->GetDocument()) return;
  rulers_->followSelection();
  followView();
}

void WDesktopPageView::followDocument() {
  objects_ = boxOfObjects(view_->GetDocument()->version());
  tabView_->followPages();
  containerOutline_->followDocument();
  rulers_->followSelection();
  followView();
}

void WDesktopPageView::followSelection() {
  isSelectionNew_ = false;
  if (view_) rulers_->followSelection();
}

void WDesktopPageView::followView() {
  const WZoomManager& zoom = view_->zoom();
  rulers_->followView();
  ViewScrollBar& level = tabView_->scrollBar();
  level.follow(zoom, objects_);
  upright_.follow(zoom, objects_);
  tabView_->showScrollBar(level.isNeeded(zoom));
  upright_.ShowWindow(upright_.isNeeded(zoom) ? SW_SHOW : SW_HIDE);
}

void WDesktopPageView::TrackRulerCursor(std::optional<PixelPoint> place) {
  if (rulers_) rulers_->TrackCursorPoint(place);
}

ViewScrollBar& WDesktopPageView::GetScrollBarCtrl(bool isUpright) {
  return isUpright ? upright_ : tabView_->scrollBar();
}

void WDesktopPageView::OnScroll(WPARAM what, LPARAM bar) {
  if (!view_) return;
  GetScrollBarCtrl(bar.window() == upright_.GetSafeHwnd())
      .OnScroll(*view_->ZoomMgr(), what.low(), what.high());
  if (what.low() == SB_ENDSCROLL) followView();
}
