#include "tools/base/HandleBox.h"

#include <array>
#include <cstdlib>

#include "application/CZozivorView.h"
#include "geometry/Shapes.h"

namespace tools {

namespace {

constexpr int handleSize = 6;
/// How far from a handle's middle one may press.
constexpr int reach = 5;
/// From the top of the box to the handle that turns it.
constexpr int turnDistance = 20;

constexpr std::array aroundBox = {Handle::bottomLeft, Handle::bottom,   Handle::bottomRight,
                                  Handle::right,      Handle::topRight, Handle::top,
                                  Handle::topLeft,    Handle::left};

}  // namespace

void HandleBox::setBox(const Rect& box) {
  box_ = box;
  centre_ = box.centre();
  changed();
}

void HandleBox::setMode(Mode mode) {
  if (mode == mode_) return;
  mode_ = mode;
  changed();
}

void HandleBox::moveCentre(RealPoint centre) {
  centre_ = centre;
  changed();
}

RealPoint HandleBox::placeOf(Handle handle) const {
  const RealPoint middle = box_.centre();
  switch (handle) {
    case Handle::bottomLeft:
      return {double(box_.left), double(box_.bottom)};
    case Handle::bottom:
      return {middle.x, double(box_.bottom)};
    case Handle::bottomRight:
      return {double(box_.right), double(box_.bottom)};
    case Handle::right:
      return {double(box_.right), middle.y};
    case Handle::topRight:
      return {double(box_.right), double(box_.top)};
    case Handle::top:
      return {middle.x, double(box_.top)};
    case Handle::topLeft:
      return {double(box_.left), double(box_.top)};
    case Handle::left:
      return {double(box_.left), middle.y};
    case Handle::turn:
      return {middle.x, box_.top + view_.zoom().pixelsInDrawing(turnDistance)};
    default:
      return centre_;
  }
}

RealPoint HandleBox::nearestHandle(RealPoint to) const {
  RealPoint nearest = box_.centre();
  for (const Handle handle : aroundBox) {
    if (length(placeOf(handle) - to) < length(nearest - to)) nearest = placeOf(handle);
  }
  return nearest;
}

PixelPoint HandleBox::pixelOf(Handle handle) const {
  return view_.zoom().ZMCgiLPtoDP(rounded(placeOf(handle)));
}

Handle HandleBox::handleAt(PixelPoint place) const {
  if (box_.isEmpty()) return Handle::none;
  const auto isHit = [&](Handle handle) {
    const PixelPoint at = pixelOf(handle);
    return std::abs(at.x - place.x) <= reach && std::abs(at.y - place.y) <= reach;
  };
  if (mode_ == Mode::turn && isHit(Handle::centre)) return Handle::centre;
  if (mode_ == Mode::stretch && isHit(Handle::turn)) return Handle::turn;
  // Corners first: in a small box they lie on the others.
  for (const bool corners : {true, false}) {
    for (const Handle handle : aroundBox) {
      if (isCorner(handle) == corners && isHit(handle)) return handle;
    }
  }
  return Handle::none;
}

Cursor HandleBox::cursorFor(Handle handle) const {
  switch (handle) {
    case Handle::none:
      return Cursor::arrow;
    case Handle::centre:
      return Cursor::move;
    case Handle::turn:
      return Cursor::hand;
    default:
      break;
  }
  const bool turns = mode_ == Mode::turn;
  if (isCorner(handle)) {
    if (turns) return Cursor::hand;
    return handle == Handle::bottomLeft || handle == Handle::topRight ? Cursor::diagonalUp
                                                                      : Cursor::diagonalDown;
  }
  const bool isSide = handle == Handle::left || handle == Handle::right;
  return isSide != turns ? Cursor::horizontal : Cursor::vertical;
}

void HandleBox::Draw(Tarmis::IDrawingSurface& surface) {
  if (box_.isEmpty()) return;
  surface.DrawCurve(geometry::rectangle(box_));
  surface.PushBrushStyle({display::white});
  if (mode_ == Mode::stretch) {
    const std::array stem = {rounded(placeOf(Handle::top)), rounded(placeOf(Handle::turn))};
    surface.DrawPolyline(stem);
    surface.DrawEllipseOnPoint(stem[1], {handleSize + 1, handleSize + 1});
  } else {
    surface.DrawEllipseOnPoint(rounded(centre_), {handleSize + 3, handleSize + 3});
    surface.DrawEllipseOnPoint(rounded(centre_), {2, 2});
  }
  for (const Handle handle : aroundBox) {
    const Point place = rounded(placeOf(handle));
    if (mode_ == Mode::turn && isCorner(handle)) {
      surface.DrawEllipseOnPoint(place, {handleSize + 1, handleSize + 1});
    } else {
      surface.DrawRectangleOnPoint(place, {handleSize, handleSize});
    }
  }
  surface.PopBrushStyle();
}

}  // namespace tools
