#include "module/frame/ColourColumn.h"

#include <algorithm>

#include "base/Strings.h"
#include "colour/WClrPaletteMgr.h"
#include "document/operations/Properties.h"
#include "module/docview/WVGDoc.h"
#include "panels/Swatch.h"
#include "tools/base/Creation.h"
#include "windows/PaintDC.h"

namespace {

constexpr int step = 20;
constexpr int swatch = 16;
constexpr int arrow = 20;

PaletteID palette() {
  return WClrPaletteMgr::Instance().GetDefaultPalette();
}

}  // namespace

const MessageMap& ColourColumn::GetMessageMap() const {
  static const auto map = MessageMapOf<ColourColumn>(CWnd::GetMessageMap())
                              .message(WM_PAINT, &ColourColumn::OnPaint)
                              .message(WM_SIZE, &ColourColumn::OnSize)
                              .message(WM_MOUSEMOVE, &ColourColumn::OnMouseMove)
                              .message(WM_MOUSEWHEEL, &ColourColumn::OnMouseWheel)
                              .message(WM_LBUTTONUP, &ColourColumn::OnFill)
                              .message(WM_RBUTTONUP, &ColourColumn::OnOutline);
  return map;
}

int ColourColumn::colourCount() const {
  return WClrPaletteMgr::Instance().GetPaletteSize(palette()) + 1;
}

colour::Colour ColourColumn::colourAt(int index) const {
  return index == 0 ? colour::Colour()
                    : WClrPaletteMgr::Instance().GetPaletteColor(palette(), index - 1);
}

std::string ColourColumn::nameAt(int index) const {
  return index == 0 ? loadString(28914)
                    : WClrPaletteMgr::Instance().GetColorName(palette(), index - 1);
}

int ColourColumn::shownCount() const {
  const int room = GetClientRect().height() / step;
  const int all = colourCount();
  return room >= all ? all : std::max(1, (GetClientRect().height() - arrow) / step);
}

bool ColourColumn::hasMore() const {
  return shownCount() < colourCount();
}

int ColourColumn::indexAt(PixelPoint place) const {
  const int row = place.y / step;
  if (place.y < 0 || !GetClientRect().contains(place)) return -1;
  if (row >= shownCount()) return hasMore() ? colourCount() : -1;
  const int index = first_ + row;
  return index < colourCount() ? index : -1;
}

void ColourColumn::OnPaint() {
  CPaintDC dc(*this);
  const surface::Palette& colours = surface::Palette::current();
  dc.FillSolidRect(GetClientRect(), colours.window);
  const int left = (GetClientRect().width() - swatch) / 2;
  const int last = std::min(first_ + shownCount(), colourCount());
  for (int index = first_; index < last; ++index) {
    const int top = (index - first_) * step + (step - swatch) / 2;
    dc.DrawBitmap(PixelPoint{left, top}, swatches::ofColour(colourAt(index), {swatch, swatch}));
  }
  if (hasMore()) {
    const int top = GetClientRect().height() - arrow;
    dc.DrawIcon({0, top, GetClientRect().width(), top + arrow}, "go-down");
  }
}

void ColourColumn::OnSize() {
  scroll(0);
  Invalidate();
}

void ColourColumn::scroll(int colours) {
  const int last = std::max(0, colourCount() - shownCount());
  const int first = std::clamp(first_ + colours, 0, last);
  if (first != first_) Invalidate();
  first_ = first;
}

LRESULT ColourColumn::OnMouseWheel(WPARAM wheel, LPARAM) {
  scroll(wheel.high() < 0 ? 3 : -3);
  return 1;
}

LRESULT ColourColumn::OnMouseMove(WPARAM, LPARAM place) {
  const int index = indexAt(place.point());
  if (index != pointed_) SetToolTip(index < 0 || index >= colourCount() ? "" : nameAt(index));
  pointed_ = index;
  return Default();
}

LRESULT ColourColumn::OnFill(WPARAM, LPARAM place) {
  const int index = indexAt(place.point());
  if (index == colourCount()) {
    // From the last colours back to the first ones.
    const bool isAtEnd = first_ + shownCount() >= colourCount();
    scroll(isAtEnd ? -colourCount() : shownCount());
  } else if (WVGDoc* document = GetActiveVGDoc(); document && index >= 0) {
    const colour::Colour colour = colourAt(index);
    tools::report(
        LogFill(*document, colour.isNone() ? WFillHandle() : WFillHandle(fills::Fill(colour))));
  }
  return 0;
}

LRESULT ColourColumn::OnOutline(WPARAM, LPARAM place) {
  const int index = indexAt(place.point());
  WVGDoc* document = GetActiveVGDoc();
  if (document && index >= 0 && index < colourCount()) {
    tools::report(LogOutline(*document, colourAt(index)));
  }
  return 0;
}
