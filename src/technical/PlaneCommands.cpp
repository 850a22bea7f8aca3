// The plane on which a view draws: flat on the page, or one of the three between projected axes.

#include <array>

#include "document/CDrawingProfile.h"
#include "module/technical/PlaneCommands.h"
#include "names/commands.h"

namespace {

constexpr std::array planes = {EDrawingPlane::flat, EDrawingPlane::xz, EDrawingPlane::xy,
                               EDrawingPlane::zy};

void choose(WVGView& view, UINT command) {
  view.setActivePlane(planes[command - cmd::firstPlane]);
}

void update(WVGView& view, CCmdUI& ui) {
  ui.Enable(true);
  ui.SetRadio(view.activePlane() == planes[ui.m_nID - cmd::firstPlane]);
}

}  // namespace

void addPlaneCommands(ViewCommands& map) {
  constexpr UINT lastPlane = cmd::firstPlane + planes.size() - 1;
  map.commands(cmd::firstPlane, lastPlane, &choose).updates(cmd::firstPlane, lastPlane, &update);
}
