/*
 * Paints a cube as the three axes of a drawing profile show it, in the preview control or in any
 * device context given to drawCube. From each pair of axes it builds one face, fits all three into
 * the room and fills them in different shades. Only the faces turned to the viewer are built, so
 * no order of painting is needed to hide others.
 */
#include "module/technical/AxesPreview.h"

#include <algorithm>
#include <array>

#include "geometry/Segment.h"
#include "windows/PaintDC.h"

const MessageMap& AxesPreview::GetMessageMap() const {
  static const auto map =
      MessageMapOf<AxesPreview>(CWnd::GetMessageMap()).message(WM_PAINT, &AxesPreview::OnPaint);
  return map;
}

void AxesPreview::OnPaint() {
  CPaintDC dc(*this);
  drawCube(dc, GetClientRect(), profile_);
}

void drawCube(CDC& dc, const PixelRect& room, const DrawingProfileParams& params) {
  const surface::Palette& colours = surface::Palette::current();
  dc.FillSolidRect(room, colours.base);
  const CDrawingProfile profile(params);
  // An invalid profile leaves just the background.
  if (!profile.isValid()) return;

  const std::array<RealPoint, 3> axes = profile.axes();
  // Where both other axes turn the right way round, one looks at the far end of an axis.
  const auto isFarSeen = [&](int axis) {
    // With z at (0, 1), x at (-0.87, -0.5) and y at (0.87, -0.5), the cross product of x and y is
    // about 0.87. So the face across z is moved to the end of z and becomes the top.
    return cross(axes[(axis + 1) % 3], axes[(axis + 2) % 3]) > 0;
  };
  using Face = std::array<RealPoint, 4>;
  std::array<Face, 3> faces;
  geometry::Box box;
  for (int axis = 0; axis < 3; ++axis) {
    const RealPoint start = isFarSeen(axis) ? axes[axis] : RealPoint();
    const RealPoint a = axes[(axis + 1) % 3], b = axes[(axis + 2) % 3];
    // The corners go round the face in turn, as Polygon joins them in this order.
    faces[axis] = {start, start + a, start + a + b, start + b};
    for (const RealPoint corner : faces[axis]) box.include(corner);
  }
  constexpr int margin = 12;
  // The smaller scale wins, so that both directions fit. A room of 112 by 92 and a box of 2 by 2
  // give 50 and 40, and 40 is used.
  const double scale = std::min((room.width() - margin) / (box.right - box.left),
                                (room.height() - margin) / (box.top - box.bottom));
  const RealPoint middle{(box.left + box.right) / 2, (box.bottom + box.top) / 2};
  // Sides, top and front differ as if light came from above.
  constexpr std::array shades{RGB(0x8f, 0xb8, 0xc4), RGB(0xdc, 0xec, 0xf0), RGB(0xb8, 0xd4, 0xdc)};
  for (int axis = 0; axis < 3; ++axis) {
    std::array<PixelPoint, 4> corners;
    std::ranges::transform(faces[axis], corners.begin(), [&](RealPoint corner) {
      return PixelPoint{room.width() / 2 + int(std::lround((corner.x - middle.x) * scale)),
                        room.height() / 2 - int(std::lround((corner.y - middle.y) * scale))};
    });
    const auto selected = dc.select(CPen{PS_SOLID, 1, colours.text}, CBrush(shades[axis]));
    dc.Polygon(corners);
  }
}
