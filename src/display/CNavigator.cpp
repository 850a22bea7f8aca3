#include "module/display/CNavigator.h"

#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "windows/Keys.h"
#include "windows/Pointer.h"

namespace {

constexpr double longerSide = 150;
constexpr int border = 1;
constexpr double roomAroundObjects = 12700;

/// All that can be found around the page.
Rect areaOf(const WVGView& view) {
  Rect area = view.zoom().page().grown(view.zoom().pixelsInDrawing(10));
  area.include(boxOfObjects(view.GetDocument()->version()).grown(roomAroundObjects));
  return area;
}

/// How far a stretch has to move until it touches another one.
double distance(double from, double to, double start, double end) {
  if (to < start) return start - to;
  return from > end ? end - from : 0;
}

}  // namespace

void CNavigator::open(WVGView& view, PixelPoint pointer) {
  (new CNavigator(view))->show(pointer);
}

const MessageMap& CNavigator::GetMessageMap() const {
  const auto close = [](CNavigator&) { ReleaseCapture(); };
  static const auto map =
      MessageMapOf<CNavigator>(CWnd::GetMessageMap())
          .message(WM_PAINT, &CNavigator::OnPaint)
          .message(LivePicture::ready, [](CNavigator& map) { map.picture_.paintFinished(); })
          .message(WM_MOUSEMOVE, &CNavigator::OnMouseMove)
          .message(WM_KEYDOWN, &CNavigator::OnKeyDown)
          .message(WM_LBUTTONUP, close)
          .message(WM_RBUTTONUP, close)
          .message(WM_CAPTURECHANGED, [](CNavigator& navigator) {
            SetCursorPos(navigator.pointer_);
            navigator.DestroyWindow();
          });
  return map;
}

void CNavigator::show(PixelPoint pointer) {
  WZoomManager& zoom = *view_.ZoomMgr();
  Rect area = areaOf(view_);
  // From far away the page is brought within reach.
  const Rect seen = zoom.GetCurrentZoomRect();
  const RealPoint way{distance(seen.left, seen.right, area.left, area.right),
                      distance(seen.bottom, seen.top, area.bottom, area.top)};
  if (way != RealPoint()) zoom.centreOn(seen.centre() + way);
  area.include(zoom.GetCurrentZoomRect());

  const double scale = longerSide / double(std::max(area.width(), area.height()));
  toMap_ = {scale, 0, border - area.left * scale, 0, -scale, border + area.top * scale};
  const PixelSize size{std::max(int(area.width() * scale), 1) + 2 * border,
                       std::max(int(area.height() * scale), 1) + 2 * border};
  const PixelRect marked = frame();
  const PixelPoint corner{pointer.x - (marked.left + marked.right) / 2,
                          pointer.y - (marked.top + marked.bottom) / 2};
  const PixelRect place =
      onScreen({corner.x, corner.y, corner.x + size.width, corner.y + size.height});
  Create(&view_, place, 0, WS_POPUP | WS_VISIBLE);

  picture_.setWindow(*this);
  const document::Version version = view_.GetDocument()->latest();
  picture_->show(previewDesktopOf(version, true).scene(version, lookOf(version, 4)));
  const double pixels = GetScale();
  picture_->move(then(toMap_, Matrix::scaling(pixels, pixels)),
                 {int(size.width * pixels), int(size.height * pixels)});
  SetActiveWindow();
  SetFocus();
  SetCapture();
  pointer_ = pointer;
  // The map may have had to keep away from the edge of the screen.
  const PixelRect held = frame();
  SetCursorPos(ClientToScreen({std::clamp((held.left + held.right) / 2, 0, size.width - 1),
                               std::clamp((held.top + held.bottom) / 2, 0, size.height - 1)}));
  SetCursor(Cursor::cross);
}

PixelRect CNavigator::frame() const {
  const Rect seen = toMap_.mapBox(view_.zoom().GetCurrentZoomRect());
  return {seen.left, seen.bottom, seen.right, seen.top};
}

void CNavigator::OnPaint() {
  CPaintDC dc(*this);
  picture_.paint(dc);
  const surface::Palette& colours = surface::Palette::current();
  dc.FrameRect(frame(), colours.highlight);
  dc.FrameRect(GetClientRect(), colours.border);
}

void CNavigator::OnMouseMove(WPARAM keys, LPARAM place) {
  const PixelRect client = GetClientRect();
  // From the menu it opens without a button held: the pointer may leave it.
  if (!(keys.low() & MK_LBUTTON) && !client.contains(place.point())) return;
  const RealPoint at{double(std::clamp(place.point().x, client.left, client.right)),
                     double(std::clamp(place.point().y, client.top, client.bottom))};
  view_.ZoomMgr()->centreOn(toMap_.inverted().map(at));
  view_.UpdateWindow();
  Invalidate();
}

void CNavigator::OnKeyDown(WPARAM key) {
  if (key.number() == VK_ESCAPE) ReleaseCapture();
}
