#include "module/arrange/CornerPreview.h"

#include "geometry/Corners.h"
#include "geometry/Nodes.h"
#include "windows/PaintDC.h"

namespace {

using Kind = CornerPreview::Kind;

/// A square of 100 with its upper right corner cut.
geometry::Path plate(Kind kind) {
  geometry::Path path;
  path.moveTo({0, 0});
  path.lineTo({100, 0});
  path.lineTo({100, 100});
  path.lineTo({0, 100});
  path.close();
  constexpr std::size_t corner = 2;
  constexpr double size = 45;
  geometry::setEnabled(path, corner);
  switch (kind) {
    case Kind::fillet:
      geometry::fillet(path, size);
      break;
    case Kind::scallop:
      geometry::scallop(path, size);
      break;
    case Kind::chamfer:
      geometry::chamfer(path, size, size);
      break;
  }
  return path;
}

}  // namespace

const MessageMap& CornerPreview::GetMessageMap() const {
  static const auto map =
      MessageMapOf<CornerPreview>(CWnd::GetMessageMap()).message(WM_PAINT, &CornerPreview::OnPaint);
  return map;
}

void CornerPreview::show(Kind kind) {
  if (std::exchange(kind_, kind) != kind) Invalidate();
}

void CornerPreview::OnPaint() {
  CPaintDC dc(*this);
  const surface::Palette& colours = surface::Palette::current();
  const PixelRect room = GetClientRect();
  constexpr int margin = 8;
  const double scale = (std::min(room.width(), room.height()) - 2 * margin) / 100.0;
  const Matrix toPixels =
      then(Matrix::scaling(scale, -scale, {}),
           Matrix::translation(room.width() / 2.0 - 50 * scale, room.height() - margin));
  const geometry::Path outline = plate(kind_);
  std::vector<PixelPoint> points;
  std::vector<PointType> types;
  for (std::size_t i = 0; i < outline.points.size(); ++i) {
    const RealPoint point = toPixels.map(RealPoint(outline.points[i]));
    points.push_back({int(std::lround(point.x)), int(std::lround(point.y))});
    const geometry::PointKind kind = outline.types[i].kind();
    types.push_back(kind == geometry::PointKind::start  ? PT_MOVETO
                    : kind == geometry::PointKind::line ? PT_LINETO
                                                        : PT_BEZIERTO);
  }
  dc.FillSolidRect(room, colours.window);
  const auto selected = dc.select(CPen{PS_SOLID, 1, colours.text}, CBrush(RGB(0xdc, 0xec, 0xf0)));
  dc.PolyDraw(points, types, true);
}
