/*
 * Draws smooth areas and lines with Qt straight into the pixels of a context's target. An outline
 * is first cut to the surroundings of what is visible and made into a path; the path's bounds then
 * tell a ScreenPainter which pixels will be touched. That object brackets the drawing: it toggles
 * feedback and sets the clip at the start, and at its end toggles again and reports the change. It
 * must therefore live until the last stroke is done.
 */
#include "surface/ScreenPainter.h"

#include <QPainterPath>
#include <QPainterPathStroker>

namespace surface {
namespace {

/// Qt's coordinates are not made for places far away, so that it only gets what can be seen.
RealRect nearby(const Context& context, double margin) {
  const PixelRect visible = context.visible();
  return RealRect{double(visible.left), double(visible.top), double(visible.right),
                  double(visible.bottom)}
      .grown(margin);
}

// Rounds outwards, so that pixels covered only in part belong to the box: 1.2 to 3.4 becomes 1 to
// 4.
PixelRect boxAround(const QRectF& rect) {
  return {int(std::floor(rect.left())), int(std::floor(rect.top())), int(std::ceil(rect.right())),
          int(std::ceil(rect.bottom()))};
}

/// Cuts a polygon at a line: `inside` tells how far a point lies within, in any measure.
template <class Inside>
void cutPolygon(std::vector<RealPoint>& polygon, Inside inside) {
  // Walks round the edges, the last point leading back to the first. Corners within stay, and each
  // edge that changes sides adds its crossing.
  std::vector<RealPoint> result;
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    const RealPoint a = polygon[i], b = polygon[(i + 1) % polygon.size()];
    const double fromA = inside(a), fromB = inside(b);
    if (fromA >= 0) result.push_back(a);
    // The signs differ here, so the divisor can't be zero. With 3 at one end and -1 at the other,
    // the crossing lies 3 / 4 of the way along.
    if ((fromA >= 0) != (fromB >= 0)) result.push_back(a + (b - a) * (fromA / (fromA - fromB)));
  }
  polygon = std::move(result);
}

QPainterPath insidePath(const Context& context, const Outline& outline, Overlap overlap) {
  // Cutting leaves new edges along this box. The margin of 2 pixels keeps them out of sight.
  const RealRect box = nearby(context, 2);
  QPainterPath path;
  path.setFillRule(overlap == Overlap::hole ? Qt::OddEvenFill : Qt::WindingFill);
  for (std::size_t i = 0; i < outline.runCount(); ++i) {
    const auto run = outline.run(i);
    std::vector<RealPoint> polygon(run.begin(), run.end());
    cutPolygon(polygon, [&](RealPoint p) { return p.x - box.left; });
    cutPolygon(polygon, [&](RealPoint p) { return box.right - p.x; });
    cutPolygon(polygon, [&](RealPoint p) { return p.y - box.top; });
    cutPolygon(polygon, [&](RealPoint p) { return box.bottom - p.y; });
    if (polygon.size() < 3) continue;
    path.moveTo(polygon[0].x, polygon[0].y);
    for (std::size_t k = 1; k < polygon.size(); ++k) path.lineTo(polygon[k].x, polygon[k].y);
    path.closeSubpath();
  }
  return path;
}

QPainterPath linePath(const Context& context, const Outline& outline, Stroke stroke) {
  // Lines are cut here and get square caps at the cuts. The margin grows with the width so that
  // these caps, and lines whose middle is just outside, come out right: a width of 3 gives 8
  // pixels.
  const RealRect box = nearby(context, 2 * stroke.width + 2);
  const RealPoint shift{stroke.shift, stroke.shift};
  QPainterPath path;
  for (std::size_t i = 0; i < outline.runCount(); ++i) {
    const auto run = outline.run(i);
    const std::size_t lines = stroke.closed ? run.size() : run.size() - 1;
    // `joins` tells whether the path now ends where the next line starts; `whole` tells whether no
    // line of the run has been cut so far.
    bool joins = false, whole = true;
    for (std::size_t k = 0; k < lines; ++k) {
      const RealPoint start = run[k] + shift, end = run[(k + 1) % run.size()] + shift;
      RealPoint from = start, to = end;
      // A line without length is passed over and leaves both flags as they were.
      if (start == end) continue;
      if (!cutLine(from, to, box)) {
        joins = whole = false;
        continue;
      }
      if (!joins || from != start) path.moveTo(from.x, from.y);
      path.lineTo(to.x, to.y);
      joins = to == end;
      whole = whole && joins && from == start;
    }
    // Closing gives the first corner a round join like the others. After a cut it would draw a
    // line between ends that don't belong together.
    if (stroke.closed && whole && !path.isEmpty()) path.closeSubpath();
  }
  return path;
}

}  // namespace

// At this density a point is a pixel, so a font of 12 points comes out 12 pixels high.
QImage withPixelFonts(QImage image) {
  constexpr int dotsPerMetre = 2835;  // 72 to the inch
  image.setDotsPerMeterX(dotsPerMetre);
  image.setDotsPerMeterY(dotsPerMetre);
  return image;
}

// The image borrows the target's memory, so it must not outlive the target. It must also stay
// unshared: Qt copies a shared image before writing to it, and the drawing would then miss the
// target.
QImage toImage(Target& target) {
  if (target.size().isEmpty()) return {};
  return withPixelFonts(QImage(reinterpret_cast<uchar*>(target.row(0)), target.size().width,
                               target.size().height, target.size().width * 4,
                               QImage::Format_ARGB32_Premultiplied));
}

QColor toColor(COLORREF colour) {
  // QColor wants red in the high byte, which toPixel() sees to.
  return QColor::fromRgb(toPixel(colour));
}

ScreenPainter::ScreenPainter(const Context& context, const PixelRect& touched)
    : target_(context.target()),
      touched_(touched.intersected(context.visible())),
      image_(toImage(target_)) {
  if (touched_.isEmpty()) touched_ = {};
  // Pairs with the toggle in the destructor, so `touched_` must stay the same in between.
  target_.toggleFeedback(touched_);
  painter_.begin(&image_);
  QRegion clip;
  context.forEachVisible(touched_, [&](const PixelRect& piece) {
    clip += QRect(piece.left, piece.top, piece.width(), piece.height());
  });
  painter_.setClipRegion(clip);
}

ScreenPainter::~ScreenPainter() {
  // Painting ends before the feedback is toggled again, and the change is reported last, when the
  // pixels are final.
  painter_.end();
  target_.toggleFeedback(touched_);
  target_.changed(touched_);
}

void fillSmoothly(const Context& context, const Outline& outline, Overlap overlap,
                  COLORREF colour) {
  const QPainterPath path = insidePath(context, outline, overlap);
  ScreenPainter painter(context, boxAround(path.boundingRect()));
  painter->setRenderHint(QPainter::Antialiasing);
  painter->fillPath(path, toColor(colour));
}

void strokeSmoothly(const Context& context, const Outline& outline, Stroke stroke,
                    COLORREF colour) {
  const QPainterPath path = linePath(context, outline, stroke);
  // The path's bounds know nothing of the pen. The corner of a square cap reaches about 0.71 of
  // the width, so a width of 3 needs some 2.1 pixels and gets 4.
  ScreenPainter painter(context, boxAround(path.boundingRect()).grown(int(stroke.width) + 1));
  painter->setRenderHint(QPainter::Antialiasing);
  painter->strokePath(
      path, QPen(toColor(colour), stroke.width, Qt::SolidLine, Qt::SquareCap, Qt::RoundJoin));
}

// Gives the border of the stroke as runs of straight lines, with the same caps and joins as
// strokeSmoothly(), for callers that fill it themselves.
Outline strokeOutline(const Context& context, const Outline& outline, Stroke stroke) {
  QPainterPathStroker stroker;
  stroker.setWidth(stroke.width);
  stroker.setCapStyle(Qt::SquareCap);
  stroker.setJoinStyle(Qt::RoundJoin);
  Outline result(context.visible());
  const QPainterPath path = stroker.createStroke(linePath(context, outline, stroke));
  for (const QPolygonF& polygon : path.toSubpathPolygons()) {
    for (qsizetype i = 0; i < polygon.size(); ++i) {
      const RealPoint point{polygon[i].x(), polygon[i].y()};
      i ? result.lineTo(point) : result.moveTo(point);
    }
  }
  return result;
}

}  // namespace surface
