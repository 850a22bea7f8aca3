/*
 * Draws a path, with letters beside it, as large as its window allows. show stores the shape and
 * asks for a repaint; OnPaint derives the scale afresh from the bounds and the client area.
 */
#include "module/controls/PathPreview.h"

#include "geometry/Bounds.h"
#include "windows/PaintDC.h"

const MessageMap& PathPreview::GetMessageMap() const {
  static const auto map =
      MessageMapOf<PathPreview>(CWnd::GetMessageMap()).message(WM_PAINT, &PathPreview::OnPaint);
  return map;
}

void PathPreview::show(geometry::Path path, std::vector<Mark> marks) {
  if (path == path_ && marks == marks_) return;
  path_ = std::move(path);
  marks_ = std::move(marks);
  Invalidate();
}

void PathPreview::OnPaint() {
  CPaintDC dc(*this);
  const surface::Palette& colours = surface::Palette::current();
  const PixelRect room = GetClientRect();
  dc.FillSolidRect(room, colours.window);
  if (path_.isEmpty()) return;
  // The letters stand outside the shape and need the wider margin.
  const int margin = marks_.empty() ? 8 : 18;
  const Rect box = geometry::bounds(path_);
  // The smaller ratio keeps the proportions: a box of 1000 by 500 in 116 by 116 pixels with margin
  // 8 gives 0.1 and 0.2, so 0.1. The lower limit of 1 avoids a division by zero for flat shapes.
  const double scale = std::min((room.width() - 2 * margin) / std::max(double(box.width()), 1.0),
                                (room.height() - 2 * margin) / std::max(double(box.height()), 1.0));
  const RealPoint middle = box.centre();
  // Moves the centre of the box to the origin, scales with y turned over because pixels count
  // downwards, then moves to the middle of the window.
  const Matrix toPixels = then(Matrix::translation(-middle.x, -middle.y),
                               then(Matrix::scaling(scale, -scale, {}),
                                    Matrix::translation(room.width() / 2.0, room.height() / 2.0)));
  std::vector<PixelPoint> points;
  std::vector<PointType> types;
  for (std::size_t i = 0; i < path_.points.size(); ++i) {
    const RealPoint point = toPixels.map(RealPoint(path_.points[i]));
    points.push_back({int(std::lround(point.x)), int(std::lround(point.y))});
    const geometry::PointKind kind = path_.types[i].kind();
    // PolyDraw takes Bézier points in threes, two control points and an end.
    types.push_back(kind == geometry::PointKind::start  ? PT_MOVETO
                    : kind == geometry::PointKind::line ? PT_LINETO
                                                        : PT_BEZIERTO);
  }
  const auto selected = dc.select(CPen{PS_SOLID, 1, colours.text}, CBrush(RGB(0xdc, 0xec, 0xf0)));
  dc.PolyDraw(points, types, true);
  dc.SetTextColor(colours.text);
  for (const Mark& mark : marks_) {
    const RealPoint at = toPixels.map(RealPoint(mark.place));
    // The offset is added after the mapping, so it stays the same at any scale.
    const int x = int(std::lround(at.x)) + mark.away.x, y = int(std::lround(at.y)) + mark.away.y;
    constexpr int half = 10;
    dc.DrawText(mark.text, {x - half, y - half, x + half, y + half},
                DT_CENTER | DT_VCENTER | DT_SINGLELINE);
  }
}
