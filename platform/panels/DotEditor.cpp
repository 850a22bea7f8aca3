/*
 * Draws a grid of dots and changes it in place through the reference it was given. Presses, drags
 * and the space bar all go through set, which ignores places outside the grid and dots that
 * already are as wanted; otherwise it stores the dot, repaints and calls onChange. Painting and
 * finding the dot under the pointer both start from side, so they agree at any window size.
 */
#include "panels/DotEditor.h"

#include <algorithm>
#include <cmath>

#include "windows/Keys.h"
#include "windows/PaintDC.h"

namespace panels {

namespace {

/// In pixels. Between smaller dots no lines are drawn.
constexpr double smallestParted = 6;

}  // namespace

const MessageMap& DotEditor::GetMessageMap() const {
  const auto paintAnew = [](DotEditor& self) {
    self.Invalidate();
    return self.Default();
  };
  static const auto map = MessageMapOf<DotEditor>(CWnd::GetMessageMap())
                              .message(WM_PAINT, &DotEditor::OnPaint)
                              .message(WM_SETFOCUS, paintAnew)
                              .message(WM_KILLFOCUS, paintAnew)
                              .message(WM_LBUTTONDOWN, &DotEditor::OnLButtonDown)
                              .message(WM_LBUTTONDBLCLK, &DotEditor::OnLButtonDown)
                              .message(WM_MOUSEMOVE, &DotEditor::OnMouseMove)
                              .message(WM_KEYDOWN, &DotEditor::OnKeyDown);
  return map;
}

double DotEditor::side() const {
  // The smaller ratio keeps the dots square and the whole grid visible. For 32 by 16 dots in a
  // window of 160 by 160 pixels it is 5, and the lower half stays free.
  return std::min(GetClientRect().width() / double(dots_.width),
                  GetClientRect().height() / double(dots_.height));
}

PixelPoint DotEditor::dotAt(PixelPoint point) const {
  // Rounding down matters left of and above the grid: with dots of 5 pixels, -3 gives dot -1,
  // which has() rejects, where a plain cast would give dot 0.
  return {int(std::floor(point.x / side())), int(std::floor(point.y / side()))};
}

bool DotEditor::has(PixelPoint dot) const {
  return PixelRect{0, 0, dots_.width, dots_.height}.contains(dot);
}

void DotEditor::set(PixelPoint dot, bool on) {
  if (!has(dot) || dots_.at(dot.x, dot.y) == on) return;
  dots_.set(dot.x, dot.y, on);
  current_ = dot;
  Invalidate();
  if (onChange) onChange();
}

void DotEditor::OnPaint() {
  CPaintDC dc(*this);
  const surface::Palette& colours = surface::Palette::current();
  // Edges are rounded, not sizes, so neighbouring boxes meet without gaps. With a side of 2.5 the
  // first dot runs from 0 to 3 and the second from 3 to 5.
  const auto edge = [side = side()](int dot) { return int(std::lround(dot * side)); };
  const auto boxOf = [&](int left, int right, int y) {
    return PixelRect{edge(left), edge(y), edge(right), edge(y + 1)};
  };
  const PixelRect all{0, 0, edge(dots_.width), edge(dots_.height)};
  dc.FillSolidRect(GetClientRect(), colours.window);
  dc.FillSolidRect(all, colours.base);
  for (int y = 0; y < dots_.height; ++y) {
    for (int x = 0; x < dots_.width; ++x) {
      // A run of set dots is filled as one box. The inner loop stops at a clear dot or the end of
      // the row, and the outer step then passes over it.
      const int first = x;
      while (x < dots_.width && dots_.at(x, y)) ++x;
      if (x > first) dc.FillSolidRect(boxOf(first, x, y), colours.text);
    }
  }
  // One loop serves both directions; the intersection drops lines beyond the shorter side.
  for (int i = 1; side() >= smallestParted && i < std::max(dots_.width, dots_.height); ++i) {
    dc.FillSolidRect(all.intersected({edge(i), 0, edge(i) + 1, all.bottom}), colours.border);
    dc.FillSolidRect(all.intersected({0, edge(i), all.right, edge(i) + 1}), colours.border);
  }
  dc.FrameRect(all, colours.border);
  if (HasFocus() && has(current_)) {
    dc.FrameRect(boxOf(current_.x, current_.x + 1, current_.y), colours.highlight);
  }
}

LRESULT DotEditor::OnLButtonDown(WPARAM, LPARAM point) {
  const PixelPoint dot = dotAt(point.point());
  // The first dot decides what the drag does, so passing over a dot twice does not flip it back.
  if (has(dot)) set(dot, sets_ = !dots_.at(dot.x, dot.y));
  return 0;
}

LRESULT DotEditor::OnMouseMove(WPARAM keys, LPARAM point) {
  if (keys.low() & MK_LBUTTON) set(dotAt(point.point()), sets_);
  return 0;
}

LRESULT DotEditor::OnKeyDown(WPARAM key) {
  const auto step = [&key](int less, int more) {
    return (key.number() == more) - (key.number() == less);
  };
  const PixelPoint way{step(VK_LEFT, VK_RIGHT), step(VK_UP, VK_DOWN)};
  if (way == PixelPoint() && key.number() != VK_SPACE) return Default();
  // The space bar passes here too, with no step. That brings current_ back into the grid if the
  // dots have been exchanged for a smaller tile, before at() reads them.
  current_ = {std::clamp(current_.x + way.x, 0, dots_.width - 1),
              std::clamp(current_.y + way.y, 0, dots_.height - 1)};
  if (key.number() == VK_SPACE) set(current_, !dots_.at(current_.x, current_.y));
  Invalidate();
  return 0;
}

}  // namespace panels
