// Commands that keep the pointer to one kind of place as long as their key is held, or as their
// button is down.

#include "application/snapping/SnapKeys.h"
#include "module/guides/GuideCommands.h"
#include "names/commands.h"

void addSnapKeyCommands(ViewCommands& map) {
  map.commands(cmd::firstSnapKey, cmd::lastSnapKey,
               [](WVGView&, UINT command) { switchSnapKey(command); })
      .updates(cmd::firstSnapKey, cmd::lastSnapKey,
               [](WVGView&, CCmdUI& ui) { ui.SetCheck(isSnapKeyOn(ui.m_nID)); });
}
