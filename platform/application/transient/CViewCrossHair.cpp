#include "application/transient/CViewCrossHair.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/snapping/SnapMark.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/DocumentData.h"

namespace Tarmis {

void CViewCrossHair::StartCrossHair() {
  if (std::exchange(isActive_, true)) return;
  view_.GetTransientObjectMgr().AddObject(*this);
  view_.SetCursor(Cursor::blank);
}

void CViewCrossHair::MoveCrossHair(PixelPoint position) {
  if (std::exchange(position_, position) != position) changed();
}

void CViewCrossHair::EndCrossHair() {
  if (!std::exchange(isActive_, false)) return;
  view_.GetTransientObjectMgr().RemoveObject(*this);
  view_.SendMessage(WM_SETCURSOR);
}

void CViewCrossHair::Draw(IDrawingSurface& surface) {
  std::vector<RealPoint> ways{{1, 0}, {0, 1}};
  if (!view_.GetDrawingPlane().IsIdentity()) {
    const auto axes = view_.GetDocument()->version().data().drawingProfile.axes();
    ways.assign(axes.begin(), axes.end());
  }
  const Point centre = view_.zoom().toDrawing(position_);
  for (const RealPoint& way : ways) {
    // Seen from the side an axis is a point.
    if (length(way) > 1e-6) surface.DrawPolyline(acrossView(surface, centre, way));
  }
}

}  // namespace Tarmis
