// Commands on the chosen nodes of the curve that is being edited. The node tool carries them out.

#include "module/docview/ViewCommands.h"
#include "tools/base/StateMachine.h"
#include "tools/node/NodeTool.h"

namespace {

void passOn(WVGView&, UINT command) {
  SMDispatchMessage(command);
}

void update(WVGView&, CCmdUI& ui) {
  const CRVCommandState state = CRVGetCommandState(ui.m_nID);
  ui.Enable(state.isEnabled);
  ui.SetCheck(state.isChecked);
}

}  // namespace

void addNodeCommands(ViewCommands& map) {
  map.commands(33922, 33934, &passOn)
      .commands(33936, 33940, &passOn)
      .updates(33922, 33940, &update);
  for (const UINT command : {33962u, 35108u})
    map.command(command, &passOn).update(command, &update);
}
