#include "module/filters/CropFrame.h"

#include <algorithm>
#include <cmath>

#include "surface/Palette.h"
#include "windows/PaintDC.h"

namespace {

/// So far from an edge the pointer still has it; the picture leaves as much room for the handles.
constexpr int reach = 6;
constexpr int handleSize = 3;
constexpr int mostPixelsShown = 1600;
/// Lies over what is left out.
constexpr std::uint32_t veil = 0x90000000;

}  // namespace

CropFrame::CropFrame(const raster::Image& image) : size_(image.size()), area_(image.area()) {
  int halvings = 0;
  while (std::max(size_.width, size_.height) >> halvings > mostPixelsShown) ++halvings;
  const auto picture = image.picture(halvings, *colour::Conversion::plain());
  picture_ = {{picture->width, picture->height}, picture->pixels};
}

const MessageMap& CropFrame::GetMessageMap() const {
  static const auto map = MessageMapOf<CropFrame>(CWnd::GetMessageMap())
                              .message(WM_PAINT, &CropFrame::OnPaint)
                              .message(WM_SIZE, &CropFrame::Invalidate)
                              .message(WM_LBUTTONDOWN, &CropFrame::OnLButtonDown)
                              .message(WM_MOUSEMOVE, &CropFrame::OnMouseMove)
                              .message(WM_LBUTTONUP, &CropFrame::OnLButtonUp);
  return map;
}

void CropFrame::setArea(const PixelRect& area) {
  area_.left = std::clamp(area.left, 0, size_.width - 1);
  area_.top = std::clamp(area.top, 0, size_.height - 1);
  area_.right = std::clamp(area.right, area_.left + 1, size_.width);
  area_.bottom = std::clamp(area.bottom, area_.top + 1, size_.height);
  Invalidate();
}

double CropFrame::zoom() const {
  const PixelRect room = GetClientRect().grown(-reach);
  return std::min(std::max(room.width(), 1) / double(size_.width),
                  std::max(room.height(), 1) / double(size_.height));
}

PixelRect CropFrame::shown() const {
  const PixelRect room = GetClientRect();
  const int width = int(std::lround(size_.width * zoom()));
  const int height = int(std::lround(size_.height * zoom()));
  const PixelPoint corner{(room.width() - width) / 2, (room.height() - height) / 2};
  return {corner.x, corner.y, corner.x + width, corner.y + height};
}

PixelRect CropFrame::inWindow(const PixelRect& area) const {
  const PixelRect whole = shown();
  const auto zoomed = [this](int pixels) { return int(std::lround(pixels * zoom())); };
  return {whole.left + zoomed(area.left), whole.top + zoomed(area.top),
          whole.left + zoomed(area.right), whole.top + zoomed(area.bottom)};
}

PixelPoint CropFrame::inImage(PixelPoint point) const {
  const PixelRect whole = shown();
  return {int(std::lround((point.x - whole.left) / zoom())),
          int(std::lround((point.y - whole.top) / zoom()))};
}

std::optional<CropFrame::Grip> CropFrame::gripAt(PixelPoint point) const {
  const PixelRect frame = inWindow(area_);
  if (!frame.grown(reach).contains(point)) return std::nullopt;
  Grip grip{.right = std::abs(point.x - frame.right) <= reach,
            .bottom = std::abs(point.y - frame.bottom) <= reach};
  grip.left = !grip.right && std::abs(point.x - frame.left) <= reach;
  grip.top = !grip.bottom && std::abs(point.y - frame.top) <= reach;
  if (grip.left || grip.top || grip.right || grip.bottom) return grip;
  // A frame around everything can't be moved.
  if (area_.size() == size_) return std::nullopt;
  return Grip{true, true, true, true};
}

void CropFrame::OnPaint() {
  CPaintDC dc(*this);
  const surface::Palette& colours = surface::Palette::current();
  const PixelRect whole = shown();
  const PixelRect frame = inWindow(area_);
  dc.FillSolidRect(GetClientRect(), colours.desktop);
  dc.FillSolidRect(whole, RGB(255, 255, 255));
  dc.DrawTransparent(whole, picture_);
  const CBitmap dark({1, 1}, std::vector{veil});
  for (const PixelRect& side : {PixelRect{whole.left, whole.top, whole.right, frame.top},
                                {whole.left, frame.bottom, whole.right, whole.bottom},
                                {whole.left, frame.top, frame.left, frame.bottom},
                                {frame.right, frame.top, whole.right, frame.bottom}}) {
    if (!side.isEmpty()) dc.DrawTransparent(side, dark);
  }
  dc.FrameRect(frame, colours.highlight);
  const PixelPoint middle{(frame.left + frame.right) / 2, (frame.top + frame.bottom) / 2};
  for (const int x : {frame.left, middle.x, frame.right}) {
    for (const int y : {frame.top, middle.y, frame.bottom}) {
      if (PixelPoint{x, y} == middle) continue;
      const PixelRect handle = PixelRect{x, y, x, y}.grown(handleSize);
      dc.FillSolidRect(handle.grown(1), colours.highlight);
      dc.FillSolidRect(handle, colours.base);
    }
  }
}

void CropFrame::OnLButtonDown(WPARAM, LPARAM point) {
  const PixelPoint from = inImage(point.point());
  const std::optional<Grip> grip = gripAt(point.point());
  drag_ = grip ? Drag{*grip, from, area_}
               : Drag{{.right = true, .bottom = true}, from, {from.x, from.y, from.x, from.y}};
  SetCapture();
}

void CropFrame::OnMouseMove(WPARAM, LPARAM point) {
  if (!drag_) {
    const std::optional<Grip> grip = gripAt(point.point());
    const bool isAcross = grip && (grip->left || grip->right);
    const bool isUpright = grip && (grip->top || grip->bottom);
    return SetCursor(!grip                     ? Cursor::cross
                     : grip->isWhole()         ? Cursor::move
                     : !isUpright              ? Cursor::horizontal
                     : !isAcross               ? Cursor::vertical
                     : grip->left == grip->top ? Cursor::diagonalDown
                                               : Cursor::diagonalUp);
  }
  const auto& [grip, from, before] = *drag_;
  const PixelPoint to = inImage(point.point());
  PixelPoint way{to.x - from.x, to.y - from.y};
  if (way == PixelPoint() && before.isEmpty()) return;
  if (grip.isWhole()) {
    way = {std::clamp(way.x, -before.left, size_.width - before.right),
           std::clamp(way.y, -before.top, size_.height - before.bottom)};
  }
  // An edge that is dragged past the other becomes that one.
  const auto [left, right] =
      std::minmax({before.left + grip.left * way.x, before.right + grip.right * way.x});
  const auto [top, bottom] =
      std::minmax({before.top + grip.top * way.y, before.bottom + grip.bottom * way.y});
  setArea({left, top, right, bottom});
  if (onChange) onChange();
}

void CropFrame::OnLButtonUp() {
  if (std::exchange(drag_, std::nullopt)) ReleaseCapture();
}
