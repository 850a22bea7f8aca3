#include "module/display/WDesktopPageView.h"

#include <cmath>

#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/operations/Guidelines.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "tools/base/Creation.h"
#include "windows/CFrameWnd.h"
#include "windows/CWinApp.h"

namespace {

constexpr int scrollBarWidth = 14;
/// Room around the page that scroll bars lead to, in pixels.
constexpr int margin = 200;

constexpr UINT renamePageCommand = 34015;

}  // namespace

/// The guide, or the two lines of the origin, that are pulled out of a ruler.
class WDesktopPageView::PulledLine : public Tarmis::CBaseTransientObject {
 public:
  PulledLine(WVGView& view, bool isUpright, bool isLevel)
      : view_(view), isUpright_(isUpright), isLevel_(isLevel) {
    view_.GetTransientObjectMgr().AddObject(*this);
  }
  ~PulledLine() override { view_.GetTransientObjectMgr().RemoveObject(*this); }

  void moveTo(Point place) {
    place_ = place;
    changed();
    view_.GetTransientObjectMgr().UpdateObjects();
  }

  void Draw(Tarmis::IDrawingSurface& surface) override {
    const Rect view = surface.GetVisibleBounds();
    surface.PushPenStyle({.dotted = true});
    if (isUpright_) {
      surface.DrawPolyline(std::array{Point{place_.x, view.top}, Point{place_.x, view.bottom}});
    }
    if (isLevel_) {
      surface.DrawPolyline(std::array{Point{view.left, place_.y}, Point{view.right, place_.y}});
    }
    surface.PopPenStyle();
  }

 private:
  WVGView& view_;
  bool isUpright_;
  bool isLevel_;
  Point place_;
};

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

void WDesktopPageView::showRulers(bool on) {
  rulersShown_ = on;
  for (CWnd* ruler : std::initializer_list<CWnd*>{&across_, &down_, &corner_}) {
    ruler->ShowWindow(on ? SW_SHOW : SW_HIDE);
  }
  RecalcLayout();
}

void WDesktopPageView::RecalcLayout() {
  if (!view_ || isLayingOut_) return;
  isLayingOut_ = true;
  const PixelRect client = GetClientRect();
  const int ruler = rulersShown_ ? RulerWnd::thickness : 0;
  PixelRect middle{ruler, ruler, client.right, client.bottom - WSheetTabWnd::height};

  // Scroll bars take room from the view, which can make the other one necessary.
  const WZoomManager& zoom = *view_->ZoomMgr();
  const double pixels = 1 / zoom.pixelsInDrawing(1);
  const int pageWidth = int(double(zoom.page().width()) * pixels);
  const int pageHeight = int(double(zoom.page().height()) * pixels);
  const bool scrollsDown = pageHeight > middle.height();
  if (scrollsDown) middle.right -= scrollBarWidth;
  const bool scrollsAcross = pageWidth > middle.width();
  if (scrollsAcross) middle.bottom -= scrollBarWidth;

  corner_.MoveWindow({0, 0, ruler, ruler});
  across_.MoveWindow({ruler, 0, client.right, ruler});
  down_.MoveWindow({0, ruler, ruler, middle.bottom});
  view_->MoveWindow(middle);
  scrollDown_.MoveWindow({middle.right, middle.top, client.right, middle.bottom});
  scrollDown_.ShowWindow(scrollsDown ? SW_SHOW : SW_HIDE);
  scrollAcross_.MoveWindow({ruler, middle.bottom, middle.right, middle.bottom + scrollBarWidth});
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
  if (!rulersShown_) return;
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
  if (!rulersShown_) return;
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

// Guides and the origin, pulled out of the rulers.

namespace {

bool isUpright(RulerWnd::Part part, bool crosswise) {
  return (part == RulerWnd::Part::vertical) != crosswise;
}

}  // namespace

void WDesktopPageView::pull(RulerWnd::Part part, PixelPoint place, bool crosswise) {
  const bool isCorner = part == RulerWnd::Part::corner;
  const bool upright = isUpright(part, crosswise);
  if (!pulled_) {
    pulled_ = std::make_unique<PulledLine>(*view_, isCorner || upright, isCorner || !upright);
  }
  pulled_->moveTo(view_->ZoomMgr()->ZMCgiDPtoLP(view_->ScreenToClient(place)));
}

void WDesktopPageView::stopPulling() {
  pulled_.reset();
}

void WDesktopPageView::drop(RulerWnd::Part part, PixelPoint place, bool crosswise) {
  const PixelPoint inView = view_->ScreenToClient(place);
  if (!view_->GetClientRect().contains(inView)) return;
  const Point at = view_->ZoomMgr()->ZMCgiDPtoLP(inView);
  if (part == RulerWnd::Part::corner) {
    document().GetDocPrefs()->SetDrawingOrigin(at);
    return placeRulers();
  }
  const Angle angle = isUpright(part, crosswise) ? toAngle(90) : 0;
  document::NodeId guide = document::noNode;
  const Result made = document().edit([&](document::Draft& draft) {
    guide = document::addGuideline(draft, {.angle = angle, .through = at});
    return Result();
  });
  tools::report(made ? LogObjectCreate({document(), {document().handle(guide)}}) : made);
}

void WDesktopPageView::doubleClick(RulerWnd::Part part) {
  if (part != RulerWnd::Part::corner) return;
  const Rect& page = view_->ZoomMgr()->page();
  document().GetDocPrefs()->SetDrawingOrigin({page.left, page.bottom});
  placeRulers();
}

void WDesktopPageView::contextMenu(RulerWnd::Part, PixelPoint) {}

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
  if (copies) return;
  const std::vector<const document::Node*> pages = document().version().pages();
  tools::report(LogPageMove(document(), document().handle(*pages[page]),
                            document().handle(*pages[to]), to < page));
}

void WDesktopPageView::renamePage(int) {
  AfxGetMainWnd()->SendMessage(WM_COMMAND, renamePageCommand);
}

void WDesktopPageView::contextMenu(int, PixelPoint) {}

std::string WDesktopPageView::status(int page, int count) const {
  return filled(loadString("pages.status"), {std::to_string(page + 1), std::to_string(count)});
}
