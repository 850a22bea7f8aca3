// The plane on which a view draws: flat on the page, or one of the three between projected axes.

#include <array>

#include "document/CDrawingProfile.h"
#include "module/technical/PlaneCommands.h"

namespace {

constexpr UINT firstPlane = 42384;
constexpr std::array planes = {EDrawingPlane::flat, EDrawingPlane::xz, EDrawingPlane::xy,
                               EDrawingPlane::zy};

void choose(WVGView& view, UINT command) {
  view.setActivePlane(planes[command - firstPlane]);
}

void update(WVGView& view, CCmdUI& ui) {
  ui.Enable(true);
  ui.SetRadio(view.activePlane() == planes[ui.m_nID - firstPlane]);
}

}  // namespace

void addPlaneCommands(ViewCommands& map) {
  constexpr UINT lastPlane = firstPlane + planes.size() - 1;
  map.commands(firstPlane, lastPlane, &choose).updates(firstPlane, lastPlane, &update);
}
