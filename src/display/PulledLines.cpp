/*
 * Draws dotted lines through one point, each to both sides of it, as a transient object that is
 * registered with its view for as long as it lives. show replaces what Draw reads and asks for the
 * redraw.
 */
#include "module/display/PulledLines.h"

#include <array>

#include "module/docview/WVGView.h"

PulledLines::PulledLines(WVGView& view) : view_(view) {
  view_.GetTransientObjectMgr().AddObject(*this);
}

PulledLines::~PulledLines() {
  view_.GetTransientObjectMgr().RemoveObject(*this);
}

void PulledLines::show(RealPoint place, std::vector<RealPoint> directions) {
  place_ = place;
  directions_ = std::move(directions);
  changed();
  view_.GetTransientObjectMgr().UpdateObjects();
}

void PulledLines::Draw(Tarmis::IDrawingSurface& surface) {
  const Rect view = surface.GetVisibleBounds();
  // Long enough from any place of the view to the other side.
  const double reach = double(view.width() + view.height());
  surface.PushPenStyle({.dotted = true});
  for (const RealPoint& direction : directions_) {
    // Divided by its length, a direction may have any length but 0.
    const RealPoint way = direction * (reach / length(direction));
    surface.DrawPolyline(std::array{rounded(place_ - way), rounded(place_ + way)});
  }
  surface.PopPenStyle();
}
