// The plane on which a view draws: flat on the page, or one of the three between projected axes.

#include <array>

#include "document/CDrawingProfile.h"
#include "module/docview/ViewCommands.h"

namespace {

constexpr UINT firstPlane = 42384;
constexpr std::array planes = {EDrawingPlane::flat, EDrawingPlane::xz, EDrawingPlane::xy,
                               EDrawingPlane::zy};

Matrix planeOf(UINT command) {
  return CDrawingProfile().matrixOf(planes[command - firstPlane]);
}

void choose(WVGView& view, UINT command) {
  view.setDrawingPlane(planeOf(command));
}

void update(WVGView& view, CCmdUI& ui) {
  ui.Enable(true);
  ui.SetRadio(view.drawingPlane() == planeOf(ui.m_nID));
}

}  // namespace

void addPlaneCommands(ViewCommands& map) {
  constexpr UINT lastPlane = firstPlane + planes.size() - 1;
  map.commands(firstPlane, lastPlane, &choose).updates(firstPlane, lastPlane, &update);
}
