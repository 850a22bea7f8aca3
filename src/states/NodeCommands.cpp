// Commands on the chosen nodes of the curve that is being edited. The node tool carries them out.

#include "module/docview/ViewCommands.h"
#include "names/commands.h"
#include "tools/base/StateMachine.h"
#include "tools/node/NodeTool.h"

namespace {

void passOn(WVGView&, UINT command) {
  SMDispatchMessage(command);
}

void update(WVGView&, CCmdUI& ui) {
  const CRVCommandState state = stateOfNodeCommand(ui.m_nID);
  ui.Enable(state.isEnabled);
  ui.SetCheck(state.isChecked);
}

}  // namespace

void addNodeCommands(ViewCommands& map) {
  map.commands(cmd::firstNodeCommand, cmd::elasticNodes, &passOn)
      .commands(cmd::scaleNodes, cmd::lastNodeCommand, &passOn)
      .updates(cmd::firstNodeCommand, cmd::lastNodeCommand, &update);
  for (const UINT command : {cmd::reduceNodes, cmd::chooseAllNodes})
    map.command(command, &passOn).update(command, &update);
}
