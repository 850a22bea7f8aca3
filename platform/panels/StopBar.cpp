/*
 * Paints a gradient as a straight band with marks below it, and lets mouse and keys edit its stops
 * in place. The stops must stay sorted with distinct positions on a scale of 0 to 100, because
 * searching and clamping rely on it. chosen_ is an index, so whatever adds, removes or reverses
 * stops has to put it right as well. The handlers change the gradient first and call tell last;
 * the public editing methods do not tell by themselves.
 */
#include "panels/StopBar.h"

#include <algorithm>

#include "colour/Conversion.h"
#include "panels/ColourDialog.h"
#include "panels/Swatch.h"
#include "windows/Keys.h"
#include "windows/PaintDC.h"

namespace panels {

namespace {

using fills::Stop;

constexpr int wholeWay = 100;
/// Half the width of a mark.
constexpr int reach = 8;

}  // namespace

const MessageMap& StopBar::GetMessageMap() const {
  static const auto map = MessageMapOf<StopBar>(CWnd::GetMessageMap())
                              .message(WM_PAINT, &StopBar::OnPaint)
                              .message(WM_SIZE, &StopBar::Invalidate)
                              .message(WM_LBUTTONDOWN, &StopBar::OnLButtonDown)
                              .message(WM_MOUSEMOVE, &StopBar::OnMouseMove)
                              .message(WM_KEYDOWN, &StopBar::OnKeyDown)
                              .message(WM_LBUTTONDBLCLK, &StopBar::OnDoubleClick);
  return map;
}

// A stop stays at least one step away from its neighbours, which keeps the order strict. Between
// stops at 20 and 60 it can go from 21 to 59.
void StopBar::moveChosen(int position) {
  if (!isChosenInside()) return;
  chosen().position = std::clamp(position, fountain_.stops[chosen_ - 1].position + 1,
                                 fountain_.stops[chosen_ + 1].position - 1);
}

// Finds the first stop at or after the position. The new stop comes in just before it and so takes
// its index, which becomes chosen_. With stops at 20 and 60, position 30 gives a share of 25
// percent. Both neighbours are copied before setColour changes the stops. A position before the
// first stop must not be passed, as next[-1] would not exist.
void StopBar::add(int position) {
  const auto next = std::ranges::lower_bound(fountain_.stops, position, {}, &Stop::position);
  if (next == fountain_.stops.end() || next->position == position) return;
  const Stop before = next[-1], after = *next;
  chosen_ = std::size_t(next - fountain_.stops.begin());
  const double share = 100.0 * (position - before.position) / (after.position - before.position);
  fountain_.setColour(position, swatches::conversion().mix(before.colour, after.colour, share));
}

// The last stop has no next one, so the gap before it is used instead. Between 20 and 21 the
// middle rounds down to 20, where add does nothing. There must be at least two stops.
void StopBar::addBesideChosen() {
  const std::size_t first = std::min(chosen_, fountain_.stops.size() - 2);
  add((fountain_.stops[first].position + fountain_.stops[first + 1].position) / 2);
}

void StopBar::removeChosen() {
  if (isChosenInside() && fountain_.removeStop(chosen().position)) --chosen_;
}

// Positions are mirrored as well as the order, so that they rise again: 20 becomes 80. The same
// stop stays chosen under its new index.
void StopBar::reverse() {
  std::ranges::reverse(fountain_.stops);
  for (Stop& stop : fountain_.stops) stop.position = wholeWay - stop.position;
  fountain_.midPoint = wholeWay - fountain_.midPoint;
  chosen_ = fountain_.stops.size() - 1 - chosen_;
}

// A margin of reach at both ends leaves room for half a mark. In a bar 216 pixels wide, position
// 50 lies at 8 + 50 * 200 / 100 = 108.
int StopBar::xOf(int position) const {
  return reach + position * (GetClientRect().width() - 2 * reach) / wholeWay;
}

// The inverse of xOf, rounded to the nearest position; points beyond the ends count as 0 or 100.
// The length is at least 1, so a very narrow bar does not divide by zero.
int StopBar::positionAt(int x) const {
  const int length = std::max(1, xOf(wholeWay) - reach);
  return std::clamp(((x - reach) * wholeWay + length / 2) / length, 0, wholeWay);
}

void StopBar::tell() {
  if (onChange) onChange();
}

void StopBar::OnPaint() {
  CPaintDC dc(*this);
  const surface::Palette& colours = surface::Palette::current();
  dc.FillSolidRect(GetClientRect(), colours.window);
  const int marks = GetClientRect().bottom - 2 * reach;
  const PixelRect band{xOf(0), 0, xOf(wholeWay), marks - 2};
  if (band.isEmpty()) return;

  // Only stops, blend and middle are taken over, so that the other settings of the gradient do not
  // affect the band.
  fills::Fill straight;
  auto& run = straight.content.emplace<fills::Fountain>();
  run.stops = fountain_.stops;
  run.blend = fountain_.blend;
  run.midPoint = fountain_.midPoint;
  dc.DrawTransparent(band, swatches::inTrueSize(straight, band.size()));
  const auto mark = [&](const Stop& stop, COLORREF edge) {
    const int x = xOf(stop.position);
    const PixelRect inner{x - reach + 2, marks + 2, x + reach - 2, marks + 2 * reach - 2};
    dc.FillSolidRect({x - reach, marks, x + reach, marks + 2 * reach}, edge);
    dc.FillSolidRect({x - 1, marks - 4, x + 1, marks}, edge);
    dc.DrawTransparent(inner, swatches::ofColour(stop.colour, inner.size()));
  };
  for (const Stop& stop : fountain_.stops) mark(stop, colours.label);
  // Drawn once more at the end, so that the chosen mark lies on top of those it overlaps.
  mark(chosen(), colours.highlight);
}

LRESULT StopBar::OnLButtonDown(WPARAM, LPARAM point) {
  const auto distance = [&](const Stop& stop) {
    return std::abs(xOf(stop.position) - point.point().x);
  };
  const auto nearest = std::ranges::min_element(fountain_.stops, {}, distance);
  // A press further than 8 pixels from the nearest mark starts no drag and leaves the choice as it
  // was.
  isDragging_ = distance(*nearest) <= reach;
  if (isDragging_) chosen_ = std::size_t(nearest - fountain_.stops.begin());
  tell();
  return 0;
}

LRESULT StopBar::OnDoubleClick(WPARAM keys, LPARAM point) {
  OnLButtonDown(keys, point);
  // The flag is cleared before the dialog opens, so that the second press of the double click does
  // not go on as a drag afterwards. Away from the marks, a new stop is made instead.
  if (std::exchange(isDragging_, false)) {
    ColourDialog dialog(chosen().colour);
    if (dialog.DoModal() == IDOK) chosen().colour = dialog.colour;
  } else {
    add(positionAt(point.point().x));
  }
  tell();
  return 0;
}

LRESULT StopBar::OnMouseMove(WPARAM keys, LPARAM point) {
  // The release of the button is not handled by itself; the drag lapses at the first move without
  // it.
  isDragging_ = isDragging_ && keys.low() & MK_LBUTTON;
  if (!isDragging_) return 0;
  moveChosen(positionAt(point.point().x));
  tell();
  return 0;
}

LRESULT StopBar::OnKeyDown(WPARAM key) {
  switch (key.number()) {
    case VK_LEFT:
      chosen_ -= chosen_ > 0;
      break;
    case VK_RIGHT:
      chosen_ += chosen_ + 1 < fountain_.stops.size();
      break;
    case VK_INSERT:
      addBesideChosen();
      break;
    case VK_DELETE:
      removeChosen();
      break;
    default:
      return Default();
  }
  tell();
  return 0;
}

}  // namespace panels
