// Each tool of the toolbox is chosen by a command of its own.

#include "module/app/AppCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/states/Tools.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/base/StateMachine.h"

namespace {

constexpr UINT firstTool = 37377;
constexpr UINT lastTool = 40299;
constexpr UINT textTool = 32922;

void chooseTool(WVGApp&, UINT command) {
  if (const GUID* tool = toolOfCommand(command)) {
    rememberTool(command);
    tools::report(SMStartAtState(*tool, SM_START, command));
  }
}

void updateTool(WVGApp&, CCmdUI& ui) {
  IDrawStateMachine* machine = SMGetActiveStateMachine();
  const IDrawState* tool = machine ? machine->GetBaseState() : nullptr;
  updateCommandEnable(ui, tool && canUseTool(ui.m_nID));
  ui.SetCheck(tool && tool->GetCommandID() == ui.m_nID);
}

}  // namespace

void addToolCommands(AppCommands& map) {
  map.commands(firstTool, lastTool, &chooseTool).updates(firstTool, lastTool, &updateTool);
  map.command(textTool, &chooseTool).update(textTool, &updateTool);
}
