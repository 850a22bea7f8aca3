/*
 * Puts a frame with handles around a box, tells which of them the pointer means, and draws them.
 * The box is kept in its own coordinates, and the plane leads from there to the drawing. has()
 * decides by contents, abilities and mode which handles exist, and both pointing and painting ask
 * it. Locked contents still show their marks, but none of these can be grasped.
 */
#include "tools/base/HandleBox.h"

#include <array>
#include <cstdlib>
#include <numbers>

#include "application/CZozivorView.h"
#include "base/Directions.h"

namespace tools {

namespace {

// In pixels.
constexpr int handleSize = 6;
/// From what the box holds to its frame; around tiny things a little more.
constexpr double apart = 8;
constexpr double apartFromTiny = 10;
constexpr double tiny = 6;
/// From the frame to the handle that turns it.
constexpr double turnDistance = 18;

constexpr display::Pixel symbolColour = display::pixel(0x5F, 0x3D, 0xC4);
constexpr display::Pixel lockedColour = display::pixel(0x5D, 0x65, 0x6D);

constexpr std::array aroundBox = {Handle::bottomLeft, Handle::bottom,   Handle::bottomRight,
                                  Handle::right,      Handle::topRight, Handle::top,
                                  Handle::topLeft,    Handle::left};

/// From the middle of the box, in halves of its sides.
RealPoint sideOf(Handle handle) {
  // Indexed by the number of the handle, so the entries must keep the order of Handle. y grows
  // upwards.
  constexpr RealPoint sides[] = {{0, 0}, {-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1},
                                 {0, 1}, {-1, 1},  {-1, 0}, {0, 0},  {0, 1}, {0, 0}};
  return sides[int(handle)];
}

}  // namespace

// Puts the centre back into the middle of the box, so one that was moved has to be given again
// with moveCentre after this call. centre_ lies in the drawing, box_ does not.
void HandleBox::setBox(const Rect& box, const Matrix& plane) {
  box_ = box;
  plane_ = plane;
  centre_ = plane.map(box.centre());
  changed();
}

void HandleBox::setContents(Holds holds, Abilities abilities) {
  holds_ = holds;
  abilities_ = abilities;
  changed();
}

void HandleBox::setMode(Mode mode) {
  if (std::exchange(mode_, mode) != mode) changed();
}

void HandleBox::moveCentre(RealPoint centre) {
  centre_ = centre;
  changed();
}

// A box 100 wide and 40 high around (50, 20) has its top right handle at (50, 20) + (100, 40) *
// 0.5 = (100, 40). The centre needs the inverse, being kept in the drawing.
RealPoint HandleBox::flatPlaceOf(Handle handle) const {
  if (handle == Handle::centre) return plane_.inverted().map(centre_);
  const RealPoint side = sideOf(handle);
  return box_.centre() +
         RealPoint{side.x * double(box_.width()), side.y * double(box_.height())} * 0.5;
}

RealPoint HandleBox::shownAt(Handle handle) const {
  const double pixel = view_.zoom().pixelsInDrawing(1);
  // Counted in pixels, the gap looks the same at each zoom. A box whose longer side is under 6
  // pixels gets 10 instead of 8.
  const double gap =
      double(std::max(box_.width(), box_.height())) < tiny * pixel ? apartFromTiny : apart;
  const RealPoint side = sideOf(handle);
  // At a right angle the two unit vectors add up to a length of 1.41, which keeps the full gap
  // from both sides. Where a corner opens wider than 120 degrees the sum is shorter than 1, and is
  // stretched to 1.
  RealPoint outwards = unit(plane_.mapVector({side.x, 0})) + unit(plane_.mapVector({0, side.y}));
  // Beside a blunt corner it would come too near to that.
  if (length(outwards) < 1) outwards = unit(outwards);
  return placeOf(handle) + outwards * ((handle == Handle::turn ? gap + turnDistance : gap) * pixel);
}

RealPoint HandleBox::nearestHandle(RealPoint to) const {
  RealPoint nearest = placeOf(aroundBox.front());
  const auto offer = [&](Handle handle) {
    if (length(placeOf(handle) - to) < length(nearest - to)) nearest = placeOf(handle);
  };
  for (const Handle handle : aroundBox) offer(handle);
  offer(Handle::middle);
  return nearest;
}

// A box 200 wide and 1 high keeps its left and right handles but loses top and bottom, unless it
// is locked; the corners stay in either mode.
bool HandleBox::has(Handle handle) const {
  if (box_.isEmpty()) return false;
  const bool isLocked = holds_ == Holds::locked;
  const bool turns = mode() == Mode::turn;
  if (handle == Handle::centre) return turns;
  if (handle == Handle::middle) return !isLocked && !turns && abilities_.moves;
  if (handle == Handle::turn) return !isLocked && !turns && abilities_.turns;
  if (isLocked || isCorner(handle)) return true;
  if (turns && !abilities_.skews) return false;
  // A straight line has no thickness that could be stretched or skewed.
  return (sideOf(handle).x != 0 ? box_.width() : box_.height()) > 1;
}

bool HandleBox::isNear(RealPoint place, PixelPoint pixel, int reach) const {
  const RealPoint at = view_.zoom().toExactPixels(place);
  return std::abs(at.x - pixel.x) <= reach + 0.5 && std::abs(at.y - pixel.y) <= reach + 0.5;
}

Handle HandleBox::handleAt(PixelPoint place, int reach) const {
  if (holds_ == Holds::locked) return Handle::none;
  Handle nearest = Handle::none;
  double least = HUGE_VAL;
  const RealPoint pointed(view_.zoom().toDrawing(place));
  // Walks the numbers of the enumeration, so a handle numbered outside this range could not be
  // grasped. The nearest in reach wins, and the lower number on a tie.
  for (int number = int(Handle::bottomLeft); number <= int(Handle::middle); ++number) {
    const Handle handle = Handle(number);
    if (!has(handle) || !isNear(shownAt(handle), place, reach)) continue;
    const double distance = length(shownAt(handle) - pointed);
    if (distance < least) {
      least = distance;
      nearest = handle;
    }
  }
  // The centre can be moved onto a hold, so it is not given up for one. Other handles may be
  // further from the pointer than the nearest hold by one unit of the drawing at most.
  if (nearest == Handle::none || nearest == Handle::centre) return nearest;
  // Who misses a corner or a side by a pixel or two means that, and not the handle beside it.
  return least <= length(nearestHold(pointed) - pointed) + 1 ? nearest : Handle::none;
}

Cursor HandleBox::cursorFor(Handle handle) const {
  if (handle == Handle::none) return Cursor::arrow;
  if (handle == Handle::centre || handle == Handle::middle) return Cursor::move;
  const bool turns = mode() == Mode::turn;
  if (handle == Handle::turn || (turns && isCorner(handle))) return Cursor::turn;
  // A side is stretched outwards, and skewed along itself.
  const RealPoint side = sideOf(handle);
  const RealPoint way = plane_.mapVector(turns ? RealPoint{side.y, side.x} : side);
  constexpr Cursor byEighths[] = {Cursor::horizontal, Cursor::diagonalUp, Cursor::vertical,
                                  Cursor::diagonalDown};
  // Counts the angle in steps of 45 degrees, from -4 to 4. Adding 4 avoids a negative remainder,
  // and opposite ways share a cursor: 180 degrees gives (4 + 4) % 4 = 0, and -45 degrees gives 3.
  return byEighths[(std::lround(std::atan2(way.y, way.x) / (std::numbers::pi / 4)) + 4) % 4];
}

// Each head starts 5 pixels along from `at`, one to either side. The shaft between them passes 2
// pixels further outwards, which bends the arrow.
void HandleBox::drawArrow(Tarmis::IDrawingSurface& surface, RealPoint at, RealPoint along,
                          RealPoint outwards) const {
  const double pixel = view_.zoom().pixelsInDrawing(1);
  const RealPoint ahead = unit(along) * pixel, out = unit(outwards) * pixel;
  const RealPoint top = at + out * 2;
  surface.PushBrushStyle({Tarmis::accent});
  for (const double sense : {-1.0, 1.0}) {
    const RealPoint neck = top + ahead * (5 * sense) - out * 2;
    const RealPoint way = unit(ahead * sense - out * 0.9) * pixel, aside{-way.y, way.x};
    geometry::Path head;
    head.moveTo(rounded(neck + way * 4));
    head.lineTo(rounded(neck + aside * 2.5));
    head.lineTo(rounded(neck - aside * 2.5));
    head.close();
    surface.DrawCurve(head);
    surface.PushBrushStyle({});
    surface.DrawPolyline(
        std::array{rounded(top), rounded(top + ahead * (2.5 * sense) - out * 0.5), rounded(neck)});
    surface.PopBrushStyle();
  }
  surface.PopBrushStyle();
}

void HandleBox::drawCentre(Tarmis::IDrawingSurface& surface) const {
  surface.PushBrushStyle({display::white});
  surface.DrawEllipseOnPoint(rounded(centre_), {handleSize + 4, handleSize + 4});
  surface.DrawEllipseOnPoint(rounded(centre_), {2, 2});
  surface.PopBrushStyle();
}

void HandleBox::drawLock(Tarmis::IDrawingSurface& surface, RealPoint at) const {
  // Not led through the plane, so the lock stays upright when the box is tilted. The body is drawn
  // second to cover the lower end of the ring.
  const RealPoint up{0, view_.zoom().pixelsInDrawing(1)};
  surface.DrawEllipseOnPoint(rounded(at + up * 2), {5, 7});
  surface.PushBrushStyle({lockedColour});
  surface.DrawRectangleOnPoint(rounded(at - up * 1.5), {handleSize, 4});
  surface.PopBrushStyle();
}

void HandleBox::drawHandle(Tarmis::IDrawingSurface& surface, Handle handle) const {
  const RealPoint at = shownAt(handle);
  if (holds_ == Holds::locked) return drawLock(surface, at);
  if (mode() == Mode::turn) {
    // At a corner the arrow runs across the way from the corner to its handle: (3, 4) gives (-4,
    // 3).
    const RealPoint side = sideOf(handle), out = at - placeOf(handle);
    return isCorner(handle) ? drawArrow(surface, at, {-out.y, out.x}, out)
                            : drawArrow(surface, at, plane_.mapVector({side.y, side.x}));
  }
  if (holds_ == Holds::members) {
    surface.DrawEllipseOnPoint(rounded(at), {handleSize + 1, handleSize + 1});
  } else {
    surface.DrawRectangleOnPoint(rounded(at), {handleSize, handleSize});
  }
}

void HandleBox::Draw(Tarmis::IDrawingSurface& surface) {
  if (box_.isEmpty()) return;
  const display::Pixel colour = holds_ == Holds::locked    ? lockedColour
                                : holds_ == Holds::symbols ? symbolColour
                                                           : Tarmis::accent;
  const auto shown = [this](Handle handle) { return rounded(shownAt(handle)); };
  // Pale, so that nobody takes it for a line of the drawing.
  surface.PushPenStyle({.colour = display::scaled(colour, 120)});
  surface.DrawPolyline(std::array{shown(Handle::bottomLeft), shown(Handle::bottomRight),
                                  shown(Handle::topRight), shown(Handle::topLeft),
                                  shown(Handle::bottomLeft)});
  if (has(Handle::turn)) surface.DrawPolyline(std::array{shown(Handle::top), shown(Handle::turn)});
  surface.PopPenStyle();

  // Handles come after the pale lines, to lie on top of them. Those that are not in aroundBox are
  // drawn one by one before the loop.
  surface.PushPenStyle({.colour = colour});
  if (has(Handle::middle)) {
    const double arm = view_.zoom().pixelsInDrawing(3);
    for (const RealPoint way : {RealPoint{arm, arm}, RealPoint{arm, -arm}}) {
      const RealPoint middle = placeOf(Handle::middle);
      surface.DrawPolyline(std::array{rounded(middle - way), rounded(middle + way)});
    }
  }
  if (has(Handle::centre)) drawCentre(surface);
  surface.PushBrushStyle({display::white});
  if (has(Handle::turn)) {
    surface.DrawEllipseOnPoint(shown(Handle::turn), {handleSize + 1, handleSize + 1});
  }
  for (const Handle handle : aroundBox) {
    if (has(handle)) drawHandle(surface, handle);
  }
  surface.PopBrushStyle();
  surface.PopPenStyle();
}

}  // namespace tools
