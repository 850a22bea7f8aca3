// Each tool of the toolbox is chosen by a command of its own.

#include "module/app/AppCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/states/Tools.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/base/StateMachine.h"

namespace {

// The tool is remembered before its state starts. The result of findTool is used unchecked, so
// only commands of known tools may come here; addToolCommands takes them from allTools.
void chooseTool(WVGApp&, UINT command) {
  rememberTool(command);
  tools::report(SMStartAtState(tools::findTool(command)->state(), SM_START, command));
}

void updateTool(WVGApp&, CCmdUI& ui) {
  IDrawStateMachine* machine = SMGetActiveStateMachine();
  const IDrawState* tool = machine ? machine->GetBaseState() : nullptr;
  updateCommandEnable(ui, tool && canUseTool(ui.m_nID));
  // Without a state machine or a base state, tool is null, and the command is neither enabled nor
  // checked.
  ui.SetCheck(tool && tool->GetCommandID() == ui.m_nID);
}

}  // namespace

void addToolCommands(AppCommands& map) {
  for (const tools::ToolId& tool : tools::allTools())
    map.command(tool.command, &chooseTool).update(tool.command, &updateTool);
}
