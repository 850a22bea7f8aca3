/*
 * Turns a drag, or Control and Return, into a Frame and hands it to draw, which the derived tool
 * supplies. While the drag lasts, its outline is shown in band_, which release and cancel take
 * away. Both drag and release get their frame from frameDragged, so that the same pointer gives
 * the same box shown and drawn.
 */
#include "tools/base/BoxTool.h"

#include <cmath>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/PageData.h"
#include "tools/base/ByKey.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/base/Readouts.h"

namespace tools {

// The way is measured flat, so that equal sides are equal on the drawing plane, not on the page. A
// way of (30, -12) that constrains becomes (30, -30); if it centres too, start is (-30, 30), the
// corner (-30, -30) and both sides are 60.
Frame frameOf(const Pointer& from, const Pointer& to) {
  RealPoint way = to.plane.inverted().mapVector(to.exact - from.exact);
  if (to.constrains()) {
    const double side = std::max(std::abs(way.x), std::abs(way.y));
    way = {std::copysign(side, way.x), std::copysign(side, way.y)};
  }
  const RealPoint start = to.centres() ? way * -1 : RealPoint();
  const Point corner = rounded({std::min(start.x, way.x), std::min(start.y, way.y)});
  const Matrix flat = Matrix::translation(corner.x, corner.y);
  return {toUnit(std::abs(way.x - start.x)), toUnit(std::abs(way.y - start.y)),
          then(then(flat, to.plane), Matrix::translation(from.exact.x, from.exact.y))};
}

namespace {

/// Who comes back to where he began has given up, whatever else is near to snap to.
Frame frameDragged(const CZozivorView& view, const Pointer& from, const Pointer& to) {
  Pointer end = to;
  // Tested twice, since from.place need not lie where the button was pressed. Equal exact places
  // make an empty frame, which release doesn't draw.
  if (!hasMoved(from.pixel, to.pixel) || !hasMoved(view.zoom().toPixels(from.place), to.pixel))
    end.exact = from.exact;
  return frameOf(from, end);
}

}  // namespace

std::optional<CSnappingManager::How> BoxTool::snapping(CZozivorView& view, const Pointer& at) {
  auto how = DrawingTool::snapping(view, at);
  if (how && isDragging()) how->boxFrom = pressedPlace();
  return how;
}

void BoxTool::drag(CZozivorView& view, const Pointer& from, const Pointer& to) {
  const Frame frame = frameDragged(view, from, to);
  geometry::Path shown = outline(frame.width, frame.height);
  shown.transform(frame.placement);
  band_.show(std::move(shown));
  view.GetTransientObjectMgr().AddObject(band_);
  tell(view, to, boxReadout(view, frame.width, frame.height, frame.placement));
}

void BoxTool::cancel(CZozivorView& view) {
  view.GetTransientObjectMgr().RemoveObject(band_);
}

void BoxTool::release(CZozivorView& view, const Pointer& from, const Pointer& to) {
  // Comes first, so that the band goes even when the frame is empty.
  cancel(view);
  const Frame frame = frameDragged(view, from, to);
  if (!frame.isEmpty()) report(draw(view, frame));
}

namespace {

/// For the middle of a new object: below the selected one and all that lies there, while the page
/// has room.
RealPoint freePlace(const CZozivorView& view, const Rect& shown) {
  constexpr double gap = 10 * unitsPerMillimetre;
  const document::Version& version = view.GetDocument()->version();
  const document::Node* const page = activePage(version);
  const RealPoint usual(placeInSight(view));
  RealPoint place = usual;
  const auto goBelow = [&](const Rect& box) {
    // Upwards is positive: below a box whose bottom is at 0, something 20 mm high gets its middle
    // at -20 mm.
    place.y = box.bottom - gap - double(shown.height()) / 2;
  };
  if (const document::Node* const above = onlySelected(*view.GetDocument())) {
    place.x = version.box(*above).centre().x;
    goBelow(version.box(*above));
  }
  for (;;) {
    const Rect area = Matrix::translation(place.x, place.y).mapBox(shown);
    if (!page || !page->details->page->area().contains(area)) return usual;
    Rect taken;
    for (const document::Node* const object : version.drawn(*page, area)) {
      const Rect box = version.box(*object);
      // What holds the whole area, such as a backdrop, doesn't count as an obstacle; going below
      // it could lead off the page.
      const bool isBackground = box.contains(area);
      // Each that counts leads farther down, so that this comes to an end.
      if (!isBackground && box.touches(area)) taken.include(box);
    }
    if (taken.isEmpty()) return place;
    goBelow(taken);
  }
}

}  // namespace

bool BoxTool::key(CZozivorView& view, int key) {
  if (!isDrawingKey(key)) return DrawingTool::key(view, key);
  constexpr std::int32_t width = 40 * unitsPerMillimetre, height = 20 * unitsPerMillimetre;
  // Centres the box on the origin before the plane applies, so that place becomes its middle.
  const Matrix plane = then(Matrix::translation(-width / 2, -height / 2), view.drawingPlane());
  const RealPoint place = freePlace(view, plane.mapBox({0, height, width, 0}));
  report(draw(view, {width, height, then(plane, Matrix::translation(place.x, place.y))}));
  return true;
}

}  // namespace tools
