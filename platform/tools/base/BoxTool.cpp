#include "tools/base/BoxTool.h"

#include <cmath>

#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "tools/base/Creation.h"
#include "tools/base/Readouts.h"

namespace tools {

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

void BoxTool::drag(CZozivorView& view, const Pointer& from, const Pointer& to) {
  const Frame frame = frameOf(from, to);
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
  cancel(view);
  const Frame frame = frameOf(from, to);
  if (!frame.isEmpty()) report(draw(view, frame));
}

}  // namespace tools
