#include "module/display/WDesktopPageView.h"

#include <cmath>
#include <numbers>

#include "application/snapping/CSnappingManager.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "module/app/WVGApp.h"
#include "module/display/CNavigator.h"
#include "module/docview/PageCopy.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/frame/CMainFrame.h"
#include "module/guides/GuidelineCommands.h"
#include "module/guides/PulledLines.h"
#include "tools/base/Creation.h"
#include "windows/CFrameWnd.h"
#include "windows/CWinApp.h"

namespace {

constexpr int scrollBarWidth = 14;
/// Room around the page that scroll bars lead to, in pixels.
constexpr int margin = 200;

constexpr UINT renamePageCommand = 34015;
constexpr UINT choosePageCommand = 33569;
constexpr UINT rulerOptionsCommand = 33571;

constexpr GUID pageMenu = "83d62464-9728-49c9-ac8a-68e60cc757c7"_guid;
constexpr GUID rulerMenu = "3f0a6a52-5d0e-4c1b-9a55-8c7b1c2de904"_guid;

void start(UINT command) {
  AfxGetMainWnd()->SendMessage(WM_COMMAND, command);
}

}  // namespace

WDesktopPageView::WDesktopPageView() = default;
WDesktopPageView::~WDesktopPageView() = default;

WVGDoc& WDesktopPageView::document() const {
  return *view_->GetDocument();
}

const MessageMap& WDesktopPageView::GetMessageMap() const {
  static const auto map = MessageMapOf<WDesktopPageView>(CWnd::GetMessageMap())
                              .message(WM_SIZE, &WDesktopPageView::OnSize)
                              .message(WM_HSCROLL, &WDesktopPageView::OnScroll)
                              .message(WM_VSCROLL, &WDesktopPageView::OnScroll);
  return map;
}

bool WDesktopPageView::create(CWnd& frame, WVGView& view) {
  view_ = &view;
  if (!Create(&frame, {}, AFX_IDW_PANE_FIRST) || !view.Create(this, {}, AFX_IDW_PANE_FIRST)) {
    return false;
  }
  for (CWnd* part : std::initializer_list<CWnd*>{&across_, &down_, &corner_, &pages_}) {
    part->Create(this, {});
  }
  scrollAcross_.Create(this, {}, 0, WS_CHILD);
  scrollDown_.Create(this, {}, 0, WS_CHILD | SBS_VERT);

  zoomChanged_ = view.ZoomMgr()->changed.listen([this] { zoomChanged(); });
  return true;
}

void WDesktopPageView::attachDocument() {
  documentChanged_ = document().changed.listen([this](const ZAdadTransDoc::Changed&) {
    showPages();
    showSelection();
  });
  selectionChanged_ = document().selectionChanged.listen([this] { showSelection(); });
  showPages();
  RecalcLayout();
}

LRESULT WDesktopPageView::OnSize() {
  const LRESULT answer = Default();
  RecalcLayout();
  return answer;
}

bool WDesktopPageView::areRulersShown() const {
  return view_->GetViewPrefs().GetShowRuler();
}

void WDesktopPageView::RecalcLayout() {
  if (!view_ || isLayingOut_) return;
  isLayingOut_ = true;
  const PixelRect client = GetClientRect();
  const int ruler = areRulersShown() ? RulerWnd::thickness : 0;
  for (CWnd* each : std::initializer_list<CWnd*>{&across_, &down_, &corner_}) {
    each->ShowWindow(ruler > 0 ? SW_SHOW : SW_HIDE);
  }
  const PixelPoint corner{std::clamp(rulers_.x, 0, std::max(client.right - ruler, 0)),
                          std::clamp(rulers_.y, 0, std::max(client.bottom - ruler, 0))};
  PixelRect middle{corner.x == 0 ? ruler : 0, corner.y == 0 ? ruler : 0, client.right,
                   client.bottom - WSheetTabWnd::height};

  // Scroll bars take room from the view, which can make the other one necessary.
  const WZoomManager& zoom = *view_->ZoomMgr();
  const double pixels = 1 / zoom.pixelsInDrawing(1);
  const int pageWidth = int(double(zoom.page().width()) * pixels);
  const int pageHeight = int(double(zoom.page().height()) * pixels);
  const bool scrollsDown = pageHeight > middle.height();
  if (scrollsDown) middle.right -= scrollBarWidth;
  const bool scrollsAcross = pageWidth > middle.width();
  if (scrollsAcross) middle.bottom -= scrollBarWidth;

  corner_.MoveWindow({corner.x, corner.y, corner.x + ruler, corner.y + ruler});
  across_.MoveWindow({middle.left, corner.y, client.right, corner.y + ruler});
  down_.MoveWindow({corner.x, middle.top, corner.x + ruler, middle.bottom});
  view_->MoveWindow(middle);
  scrollDown_.MoveWindow({middle.right, middle.top, client.right, middle.bottom});
  scrollDown_.ShowWindow(scrollsDown ? SW_SHOW : SW_HIDE);
  scrollAcross_.MoveWindow(
      {middle.left, middle.bottom, middle.right, middle.bottom + scrollBarWidth});
  scrollAcross_.ShowWindow(scrollsAcross ? SW_SHOW : SW_HIDE);
  pages_.MoveWindow({0, client.bottom - WSheetTabWnd::height, client.right, client.bottom});
  isLayingOut_ = false;
  placeRulers();
  showScrollBars();
  showSelection();
}

void WDesktopPageView::zoomChanged() {
  if (isLayingOut_) return;
  RecalcLayout();
}

void WDesktopPageView::placeRulers() {
  const WZoomManager& zoom = *view_->ZoomMgr();
  const double pixels = 1 / zoom.pixelsInDrawing(1);
  const WPrefsDoc& preferences = *document().GetDocPrefs();
  const RealPoint origin = zoom.ZMCgiLPtoDPDbl(preferences.GetDrawingOrigin());
  const double worldScale = preferences.GetWorldScale();
  across_.setPlace({preferences.GetXRulerUnits(), origin.x, pixels, worldScale});
  down_.setPlace({preferences.GetYRulerUnits(), origin.y, -pixels, worldScale});
  corner_.setPlace({preferences.GetXRulerUnits(), 0, pixels, worldScale});
}

void WDesktopPageView::showSelection() {
  if (!areRulersShown()) return;
  const document::Version& version = document().version();
  Rect box;
  for (const document::NodeId id : document().selection().ids()) {
    if (const document::Node* node = version.find(id)) box.include(version.box(*node));
  }
  if (box.isEmpty()) {
    across_.setSelection({});
    down_.setSelection({});
    return;
  }
  const WZoomManager& zoom = *view_->ZoomMgr();
  const RealPoint corner = zoom.ZMCgiLPtoDPDbl({double(box.left), double(box.top)});
  const RealPoint opposite = zoom.ZMCgiLPtoDPDbl({double(box.right), double(box.bottom)});
  across_.setSelection(std::pair{corner.x, opposite.x});
  down_.setSelection(std::pair{corner.y, opposite.y});
}

void WDesktopPageView::TrackRulerCursor(std::optional<PixelPoint> place) {
  if (!areRulersShown()) return;
  across_.track(place ? std::optional(place->x) : std::nullopt);
  down_.track(place ? std::optional(place->y) : std::nullopt);
}

// Scroll bars. Their places are pixels from the drawing's origin.

void WDesktopPageView::showScrollBars() {
  const WZoomManager& zoom = *view_->ZoomMgr();
  const double pixels = 1 / zoom.pixelsInDrawing(1);
  const RealPoint origin = zoom.ZMCgiLPtoDPDbl({0, 0});
  const auto show = [](CScrollBar& bar, double pageStart, double pageEnd, double from, int size) {
    const int lowest = toUnit(std::min(pageStart - margin, from));
    const int highest = toUnit(std::max(pageEnd + margin, from + size));
    bar.SetScrollRange(lowest, highest, size);
    bar.SetScrollPos(toUnit(from));
  };
  const Rect& page = zoom.page();
  show(scrollAcross_, page.left * pixels, page.right * pixels, -origin.x, zoom.size().width);
  show(scrollDown_, -page.top * pixels, -page.bottom * pixels, -origin.y, zoom.size().height);
}

void WDesktopPageView::OnScroll(WPARAM what, LPARAM bar) {
  if (what.low() == SB_ENDSCROLL) return;
  const bool isAcross = bar.window() == scrollAcross_.GetSafeHwnd();
  const RealPoint origin = view_->ZoomMgr()->ZMCgiLPtoDPDbl({0, 0});
  const int from = toUnit(isAcross ? -origin.x : -origin.y);
  const int distance = from - what.high();
  view_->ZoomMgr()->ScrollView(isAcross ? distance : 0, isAcross ? 0 : distance);
}

// What is pulled out of the rulers.

namespace {

constexpr RealPoint level{1, 0};
constexpr RealPoint upright{0, 1};

std::vector<RealPoint> linesOf(RulerWnd::Part part, RulerWnd::Pulled what, const Matrix& plane) {
  using Pulled = RulerWnd::Pulled;
  if (part == RulerWnd::Part::corner) return {level, upright};
  const RealPoint line =
      (part == RulerWnd::Part::vertical) != (what == Pulled::crossGuide) ? upright : level;
  return {what == Pulled::ruler ? line : plane.mapVector(line)};
}

}  // namespace

void WDesktopPageView::pull(RulerWnd::Part part, RulerWnd::Pulled what, PixelPoint place) {
  if (!pulled_) pulled_ = std::make_unique<PulledLines>(*view_);
  const RealPoint at = view_->ZoomMgr()->ZMCgiDPtoLP(view_->ScreenToClient(place));
  pulled_->show(what == RulerWnd::Pulled::ruler ? at : view_->GetSnappingMgr().Snap(at),
                linesOf(part, what, view_->drawingPlane()));
}

void WDesktopPageView::stopPulling() {
  pulled_.reset();
  view_->GetSnappingMgr().hideMark();
}

void WDesktopPageView::drop(RulerWnd::Part part, RulerWnd::Pulled what, PixelPoint place) {
  if (what == RulerWnd::Pulled::ruler) return moveRulers(part, ScreenToClient(place));
  const PixelPoint inView = view_->ScreenToClient(place);
  if (!view_->GetClientRect().contains(inView)) return;
  CSnappingManager& snapping = view_->GetSnappingMgr();
  const Point at = rounded(snapping.Snap(view_->ZoomMgr()->ZMCgiDPtoLP(inView)));
  snapping.hideMark();
  if (part == RulerWnd::Part::corner) {
    document().GetDocPrefs()->SetDrawingOrigin(at);
    return placeRulers();
  }
  const RealPoint along = linesOf(part, what, view_->drawingPlane()).front();
  const Angle angle = toAngle(std::atan2(along.y, along.x) * 180 / std::numbers::pi);
  tools::report(RecordGuideline(document(), {.angle = angle, .through = at}));
}

void WDesktopPageView::moveRulers(RulerWnd::Part part, PixelPoint place) {
  // Near the edge they are back beside the drawing.
  const auto placed = [](int at) { return at < RulerWnd::thickness ? 0 : at; };
  if (part != RulerWnd::Part::horizontal) rulers_.x = placed(place.x);
  if (part != RulerWnd::Part::vertical) rulers_.y = placed(place.y);
  RecalcLayout();
}

void WDesktopPageView::doubleClick(RulerWnd::Part part, bool withShift) {
  if (withShift) {
    rulers_ = {};
    return RecalcLayout();
  }
  if (part != RulerWnd::Part::corner) return start(rulerOptionsCommand);
  const Rect& page = view_->ZoomMgr()->page();
  document().GetDocPrefs()->SetDrawingOrigin({page.left, page.bottom});
  placeRulers();
}

void WDesktopPageView::contextMenu(RulerWnd::Part, PixelPoint place) {
  g_pVGApp->mainFrame()->showContextMenu(rulerMenu, place);
}

// Pages.

void WDesktopPageView::showPages() {
  const document::Version& version = document().version();
  std::vector<std::string> names;
  int selected = 0;
  for (const document::Node* page : version.pages()) {
    if (page->id == version.data().activePage) selected = int(names.size());
    names.push_back(document().pageName(int(names.size())));
  }
  pages_.setPages(std::move(names), selected);
}

void WDesktopPageView::selectPage(int page) {
  document().GoToPage(page);
}

void WDesktopPageView::addPage() {
  const int count = int(document().version().pages().size());
  tools::report(LogPageCreate(document(), {.page = count}).result());
}

void WDesktopPageView::movePage(int page, int to, bool copies) {
  // The tab that is dragged has been chosen by that.
  if (copies) return tools::report(copyPageTo(document(), to));
  const std::vector<const document::Node*> pages = document().version().pages();
  tools::report(LogPageMove(document(), document().handle(*pages[page]),
                            document().handle(*pages[to]), to < page));
}

void WDesktopPageView::renamePage(int) {
  start(renamePageCommand);
}

void WDesktopPageView::choosePage() {
  start(choosePageCommand);
}

void WDesktopPageView::navigate(PixelPoint place) {
  CNavigator::open(*view_, place);
}

void WDesktopPageView::contextMenu(int, PixelPoint place) {
  g_pVGApp->mainFrame()->showContextMenu(pageMenu, place);
}

std::string WDesktopPageView::status(int page, int count) const {
  return filled(loadString("pages.status"), {std::to_string(page + 1), std::to_string(count)});
}
