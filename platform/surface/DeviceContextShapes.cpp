// Lines and areas of a CDC.
#include "surface/DeviceContext.h"
#include "surface/Drawing.h"

namespace {

using surface::Context;
using surface::Outline;
using surface::Overlap;

// Serves Point, PixelPoint and the RealPoint of LineTo. A double holds any 32-bit coordinate
// exactly.
template <class Place>
RealPoint toScreen(const Context& context, Place place) {
  return context.toScreen(RealPoint{double(place.x), double(place.y)});
}

// A pen of 5 pixels at a scale of 1.5 grows the visible part by int(7.5) + 1 = 8.
Outline emptyOutline(const Context& context) {
  // Curves just beside the picture still show the width of their pen.
  return Outline(context.visible().grown(int(context.state.pen.width * context.scale()) + 1));
}

// Makes one open run, or none without points. Polygon can use it as well, since drawPolygons asks
// for closed lines itself.
template <class Place>
Outline lines(const Context& context, std::span<const Place> points) {
  Outline outline = emptyOutline(context);
  if (points.empty()) return outline;
  outline.moveTo(toScreen(context, points[0]));
  for (const Place point : points.subspan(1)) outline.lineTo(toScreen(context, point));
  return outline;
}

template <class Place>
Outline curves(const Context& context, std::span<const Place> points) {
  Outline outline = emptyOutline(context);
  if (points.empty()) return outline;
  outline.moveTo(toScreen(context, points[0]));
  // Takes whole curves only: 7 points give two, and of 6 points the last two are left out.
  for (std::size_t i = 1; i + 2 < points.size(); i += 3) {
    outline.curveTo(toScreen(context, points[i]), toScreen(context, points[i + 1]),
                    toScreen(context, points[i + 2]));
  }
  return outline;
}

template <class Place>
Outline linesAndCurves(const Context& context, std::span<const Place> points,
                       std::span<const PointType> types) {
  Outline outline = emptyOutline(context);
  const std::size_t count = std::min(points.size(), types.size());
  for (std::size_t i = 0; i < count; ++i) {
    const RealPoint point = toScreen(context, points[i]);
    // PT_MOVETO is 6, the bits of PT_LINETO and PT_BEZIERTO together, so once the closing flag is
    // off kinds are compared whole and not bit by bit.
    const int kind = types[i] & ~PT_CLOSEFIGURE;
    // The first point begins a run whatever its type says.
    if (kind == PT_MOVETO || outline.runCount() == 0) {
      outline.moveTo(point);
    } else if (kind == PT_BEZIERTO && i + 2 < count) {
      outline.curveTo(point, toScreen(context, points[i + 1]), toScreen(context, points[i + 2]));
      // Steps to the end point of the curve, so the closing flag below is read from there. A curve
      // with fewer than three points left is drawn as lines instead.
      i += 2;
    } else {
      outline.lineTo(point);
    }
    if (types[i] & PT_CLOSEFIGURE) outline.close();
  }
  return outline;
}

void draw(const Context& context, const Outline& outline, bool filled) {
  if (filled) {
    drawPolygons(context, outline, Overlap::hole);
  } else {
    drawLines(context, outline);
  }
}

void fill(Context& context, const surface::RealRect& box, BlitOp operation) {
  const RasterOp withBrush = surface::withoutSource(operation);
  // An R2 code less one is a table of four bits: the lower two are the results where the brush has
  // a 0, the upper two where it has a 1. Equal halves mean that the brush has no influence. R2_NOT
  // is 6, and 5 is 01 01; R2_COPYPEN is 13, and 12 is 11 00. In the first case BLACK_BRUSH stands
  // in, so that a hollow or patterned selection plays no part.
  const bool brushCounts = ((withBrush - 1) & 3) != (withBrush - 1) >> 2;
  context.fill(box.within(context.visible()), brushCounts ? context.state.brush : BLACK_BRUSH,
               withBrush);
}

}  // namespace

// The position is kept in logical coordinates, so LineTo maps it with whatever mapping holds by
// then.
void CDC::MoveTo(int x, int y) {
  context_->state.position = Point{x, y};
}

void CDC::LineTo(int x, int y) {
  const RealPoint from = context_->state.position, to = Point{x, y};
  // Moves on even if the pen draws nothing. Polyline, PolyBezier and PolyDraw leave the position
  // alone.
  context_->state.position = to;
  const RealPoint ends[] = {from, to};
  drawLines(*context_, lines(*context_, std::span<const RealPoint>(ends)));
}

void CDC::Polyline(std::span<const Point> points) {
  drawLines(*context_, lines(*context_, points));
}

void CDC::Polyline(std::span<const PixelPoint> points) {
  drawLines(*context_, lines(*context_, points));
}

void CDC::PolyBezier(std::span<const Point> points) {
  drawLines(*context_, curves(*context_, points));
}

void CDC::PolyBezier(std::span<const PixelPoint> points) {
  drawLines(*context_, curves(*context_, points));
}

void CDC::PolyDraw(std::span<const Point> points, std::span<const PointType> types, bool filled) {
  draw(*context_, linesAndCurves(*context_, points, types), filled);
}

void CDC::PolyDraw(std::span<const PixelPoint> points, std::span<const PointType> types,
                   bool filled) {
  draw(*context_, linesAndCurves(*context_, points, types), filled);
}

void CDC::Polygon(std::span<const Point> points) {
  drawPolygons(*context_, lines(*context_, points), Overlap::hole);
}

void CDC::Polygon(std::span<const PixelPoint> points) {
  drawPolygons(*context_, lines(*context_, points), Overlap::hole);
}

void CDC::Rectangle(const PixelRect& rect) {
  drawBox(*context_, context_->toScreen(rect));
}
void CDC::Rectangle(const Rect& rect) {
  drawBox(*context_, context_->toScreen(rect));
}

void CDC::RoundRect(const PixelRect& rect, int radius) {
  drawRoundBox(*context_, context_->toScreen(rect), radius * context_->scale());
}

void CDC::Ellipse(const PixelRect& rect) {
  drawEllipse(*context_, context_->toScreen(rect));
}
void CDC::Ellipse(const Rect& rect) {
  drawEllipse(*context_, context_->toScreen(rect));
}

// Copies whatever operation is selected, and takes the brush as an argument, so the state of the
// context is not touched.
void CDC::FillRect(const PixelRect& rect, const CBrush& brush) {
  context_->fill(context_->toScreen(rect).within(context_->visible()), brush, R2_COPYPEN);
}

void CDC::FillSolidRect(const PixelRect& rect, COLORREF colour) {
  FillRect(rect, CBrush(colour));
}

void CDC::FrameRect(const PixelRect& rect, COLORREF colour) {
  // Has to be held by a name: pen, brush and operation return when it ends, which must be after
  // Rectangle has drawn.
  const auto selected = select(CPen{PS_SOLID, 1, colour}, NULL_BRUSH, R2_COPYPEN);
  Rectangle(rect);
}

void CDC::PatBlt(const PixelRect& rect, BlitOp operation) {
  fill(*context_, context_->toScreen(rect), operation);
}

void CDC::PatBlt(const Rect& rect, BlitOp operation) {
  fill(*context_, context_->toScreen(rect), operation);
}
