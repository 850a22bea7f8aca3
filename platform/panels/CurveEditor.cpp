/*
 * Draws a curve over a histogram and edits its handles in place, in the vector that setCurve was
 * given. Mouse and keys lead to adding, moving or removing a handle, and each real change goes
 * through tell, which repaints and calls onChange. placeOf and handleAt convert between levels
 * from 0 to 255 and pixels, with ink growing upwards. chosen_ is an index into that vector, so it
 * has to be adjusted when handles come and go.
 */
#include "panels/CurveEditor.h"

#include <algorithm>
#include <cmath>

#include "windows/Keys.h"
#include "windows/PaintDC.h"

namespace panels {

namespace {

using Handle = raster::Duotone::Handle;

constexpr int top = 255;
/// Half the side of a handle, and how near to it the pointer counts.
constexpr int size = 3;
constexpr int reach = 7;

}  // namespace

const MessageMap& CurveEditor::GetMessageMap() const {
  // The chosen handle is filled differently while the window has the focus, so gaining or losing
  // it needs a repaint. Default() still lets the usual handling run.
  const auto paintAnew = [](CurveEditor& self) {
    self.Invalidate();
    return self.Default();
  };
  static const auto map = MessageMapOf<CurveEditor>(CWnd::GetMessageMap())
                              .message(WM_PAINT, &CurveEditor::OnPaint)
                              .message(WM_SIZE, &CurveEditor::Invalidate)
                              .message(WM_SETFOCUS, paintAnew)
                              .message(WM_KILLFOCUS, paintAnew)
                              .message(WM_LBUTTONDOWN, &CurveEditor::OnPress)
                              .message(WM_LBUTTONDBLCLK, &CurveEditor::OnPress)
                              .message(WM_MOUSEMOVE, &CurveEditor::OnMouseMove)
                              .message(WM_LBUTTONUP, &CurveEditor::OnRelease)
                              .message(WM_KEYDOWN, &CurveEditor::OnKeyDown);
  return map;
}

void CurveEditor::setHistogram(const raster::Counts& counts) {
  counts_ = counts;
  Invalidate();
}

void CurveEditor::setCurve(Handles* curve, std::function<Levels(const Handles&)> levels,
                           std::size_t mostHandles) {
  curve_ = curve;
  levels_ = std::move(levels);
  mostHandles_ = mostHandles;
  // The old index and drag belonged to the former curve; kept, they could point past the end of a
  // shorter one or move a handle that nobody pressed.
  chosen_ = 0;
  isDragging_ = false;
  Invalidate();
}

void CurveEditor::setLimit(int level) {
  if (limit_ == level) return;
  limit_ = level;
  Invalidate();
}

PixelRect CurveEditor::plot() const {
  // The margin of 4 pixels leaves room for the whole box of a handle at the very edge, which
  // reaches 3 pixels from its centre.
  return GetClientRect().grown(-size - 1);
}

PixelPoint CurveEditor::placeOf(const Handle& handle) const {
  const PixelRect area = plot();
  // One less than the length is used so that level 255 falls on the last pixel inside. In a plot
  // 101 pixels wide, darkness 128 lies at 128 * 100 / 255 = 50 pixels from the left.
  return {area.left + handle.darkness * (area.width() - 1) / top,
          area.bottom - 1 - handle.ink * (area.height() - 1) / top};
}

Handle CurveEditor::handleAt(PixelPoint point) const {
  const PixelRect area = plot();
  const auto level = [](int distance, int length) {
    // The reverse of placeOf: 50 pixels of 101 give 127.5, rounded to 128. The clamp takes in
    // points outside the plot, and the inner max avoids a division by zero when it is only one
    // pixel long.
    return std::clamp(int(std::lround(double(distance) * top / std::max(length - 1, 1))), 0, top);
  };
  return {level(point.x - area.left, area.width()),
          level(area.bottom - 1 - point.y, area.height())};
}

std::size_t CurveEditor::find(PixelPoint point) const {
  const auto isThere = [&](const Handle& handle) {
    const PixelPoint place = placeOf(handle);
    return std::abs(place.x - point.x) <= reach && std::abs(place.y - point.y) <= reach;
  };
  // When two handles are within reach, the one earlier in the vector wins.
  return std::size_t(std::ranges::find_if(*curve_, isThere) - curve_->begin());
}

void CurveEditor::tell() {
  Invalidate();
  if (onChange) onChange();
}

void CurveEditor::move(const Handle& to) {
  Handle& handle = (*curve_)[chosen_];
  Handle next{handle.darkness, to.ink};
  // The ends stay at their sides, all others between their neighbours.
  if (chosen_ > 0 && chosen_ + 1 < curve_->size()) {
    // Between neighbours at 40 and 90 a handle dragged to 95 stops at 89. The max keeps the upper
    // bound from falling below the lower one, which std::clamp does not allow.
    next.darkness = std::clamp(
        to.darkness, (*curve_)[chosen_ - 1].darkness + 1,
        std::max((*curve_)[chosen_ + 1].darkness - 1, (*curve_)[chosen_ - 1].darkness + 1));
  }
  // A pointer that moves within the same level changes nothing, so onChange is not called for it.
  if (next == handle) return;
  handle = next;
  tell();
}

void CurveEditor::removeChosen() {
  if (!raster::removeHandle(*curve_, chosen_)) return;
  // After the last handle has gone, the index moves back to the new last one.
  chosen_ = std::min(chosen_, curve_->size() - 1);
  // The mouse button may still be down. Without this, the next move would drag whichever handle
  // has taken over the index.
  isDragging_ = false;
  tell();
}

void CurveEditor::OnPaint() {
  CPaintDC dc(*this);
  const surface::Palette& colours = surface::Palette::current();
  const PixelRect area = plot();
  dc.FillSolidRect(GetClientRect(), colours.window);
  dc.FillSolidRect(area, colours.base);
  dc.FrameRect(area.grown(1), colours.border);
  if (area.isEmpty()) return;

  // One level that fills most of the picture must not press all others flat.
  std::vector<std::uint32_t> sorted(counts_.begin(), counts_.end());
  constexpr std::size_t spikes = 5;
  // The fifth largest count sets the scale, with a tenth of headroom, and taller columns are cut
  // off at the top. If the largest counts are 9000, 400, 300, 200 and 100, full height stands for
  // 110. The max with 1 avoids a division by zero for an empty histogram.
  std::ranges::nth_element(sorted, sorted.end() - spikes);
  const double most = std::max(1u, *(sorted.end() - spikes)) * 1.1;
  for (int x = 0; x < area.width(); ++x) {
    // Each column shows the largest count of the levels it covers. At a width of 128, column 10
    // covers levels 20 and 21; at 512 it covers level 5 alone, since at least one level is always
    // taken.
    const std::size_t first = std::size_t(x * 256 / area.width());
    const std::size_t last = std::max(first + 1, std::size_t((x + 1) * 256 / area.width()));
    const std::uint32_t count =
        *std::max_element(counts_.begin() + std::ptrdiff_t(first),
                          counts_.begin() + std::ptrdiff_t(std::min<std::size_t>(last, 256)));
    const int height = std::min(int(std::ceil(count / most * area.height())), area.height());
    dc.FillSolidRect({area.left + x, area.bottom - height, area.left + x + 1, area.bottom},
                     colours.label);
  }
  if (limit_ >= 0) {
    const int x = placeOf({limit_, 0}).x;
    dc.FillSolidRect({x, area.top, x + 1, area.bottom}, colours.highlight);
  }
  if (!curve_) return;

  for (const int quarter : {1, 2, 3}) {
    const PixelPoint at = placeOf({quarter * top / 4, quarter * top / 4});
    dc.FillSolidRect({at.x, area.top, at.x + 1, area.bottom}, colours.border);
    dc.FillSolidRect({area.left, at.y, area.right, at.y + 1}, colours.border);
  }
  // A curve needs its levels function: calling an empty std::function throws.
  const Levels levels = levels_(*curve_);
  std::vector<PixelPoint> line;
  for (int level = 0; level <= top; ++level) {
    line.push_back(placeOf({level, levels[std::size_t(level)]}));
  }
  const auto pen = dc.select(CPen{PS_SOLID, 2, colours.highlight});
  dc.Polyline(line);
  for (std::size_t i = 0; i < curve_->size(); ++i) {
    const PixelPoint at = placeOf((*curve_)[i]);
    const PixelRect box{at.x - size, at.y - size, at.x + size + 1, at.y + size + 1};
    dc.FillSolidRect(box, i == chosen_ && HasFocus() ? colours.highlight : colours.base);
    dc.FrameRect(box, colours.text);
  }
}

LRESULT CurveEditor::OnPress(WPARAM, LPARAM point) {
  if (!curve_) return 0;
  SetFocus();
  chosen_ = find(point.point());
  // The size as an index means that no handle was hit, so the press adds one there. If the curve
  // is full or the handle is refused, chosen_ has to return to a valid index before leaving.
  if (chosen_ == curve_->size()) {
    const Handle handle = handleAt(point.point());
    if (curve_->size() >= mostHandles_ || !raster::addHandle(*curve_, handle)) {
      chosen_ = 0;
      return 0;
    }
    // The new handle need not be at the end of the vector, so it is looked up by value.
    chosen_ = std::size_t(std::ranges::find(*curve_, handle) - curve_->begin());
    tell();
  }
  isDragging_ = true;
  Invalidate();
  return 0;
}

LRESULT CurveEditor::OnMouseMove(WPARAM keys, LPARAM point) {
  // The button is checked as well, since a release that this window never received would leave
  // isDragging_ set.
  if (!curve_ || !isDragging_ || !(keys.low() & MK_LBUTTON)) return 0;
  // Far out of the window a handle is thrown away.
  constexpr int far = 30;
  if (!GetClientRect().grown(far).contains(point.point())) {
    removeChosen();
  } else {
    move(handleAt(point.point()));
  }
  return 0;
}

LRESULT CurveEditor::OnRelease() {
  isDragging_ = false;
  return 0;
}

LRESULT CurveEditor::OnKeyDown(WPARAM key) {
  if (!curve_) return Default();
  const int code = int(key.number());
  if (code == VK_DELETE || code == VK_BACK) {
    removeChosen();
    return 0;
  }
  if (code == VK_SPACE) {
    // After the last handle the choice wraps round to the first.
    chosen_ = (chosen_ + 1) % curve_->size();
    Invalidate();
    return 0;
  }
  const int right = (code == VK_RIGHT) - (code == VK_LEFT);
  const int up = (code == VK_UP) - (code == VK_DOWN);
  if (right == 0 && up == 0) return Default();
  const Handle now = (*curve_)[chosen_];
  // Only ink is limited here; move keeps darkness between the neighbours and ignores it for the
  // two ends.
  move({now.darkness + right, std::clamp(now.ink + up, 0, top)});
  return 0;
}

}  // namespace panels
