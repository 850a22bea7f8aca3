// How the user works in a view: leaving a tool, what tools show, closing the window.

#include "module/app/WVGApp.h"
#include "module/docview/ViewCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/states/ZAdadStateMachine.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
#include "tools/base/LetterState.h"
#include "windows/CFrameWnd.h"

namespace {

bool canLeaveState(const WVGView& view) {
  return view.GetStateMachine() && !view.GetDocument()->GetSelectionInfo().IsEditingText();
}

/// A task gives way to the tool that called it, a tool to the one used before.
void leaveState(WVGView& view) {
  if (!canLeaveState(view)) return;
  ZAdadStateMachine& machine = *view.GetStateMachine();
  // The nodes of letters are a part of the node tool.
  const bool isTask =
      machine.GetDepth() > 0 && SMGetCurrentStateID(&machine) != tools::letterStateNumber;
  if (isTask) return machine.DispatchMessage(SM_END, {}, {});
  tools::report(machine.ActivateBaseState());
}

template <auto get, auto set>
void addSwitch(ViewCommands& map, UINT command) {
  map.command(command,
              [](WVGView& view) {
                WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
                (preferences.*set)(!(preferences.*get)());
                // A drawing tool looks at them when it begins.
                ZAdadStateMachine* const machine = view.GetStateMachine();
                if (machine && machine->GetDepth() == 0) {
                  const GUID tool = machine->GetStateAt(0)->GetStateID();
                  tools::report(machine->GotoState(tool, SM_START, {}, {}));
                }
              })
      .update(command, [](WVGView&, CCmdUI& ui) {
        ui.Enable();
        ui.SetCheck((g_pVGApp->GetAppPrefs().*get)());
      });
}

}  // namespace

void addWorkCommands(ViewCommands& map) {
  addSwitch<&WPrefsApp::GetNodeTracking, &WPrefsApp::SetNodeTracking>(map,
                                                                      cmd::editNodesWhileDrawing);
  addSwitch<&WPrefsApp::GetSelectionAfterDrawing, &WPrefsApp::SetSelectionAfterDrawing>(
      map, cmd::selectAfterDrawing);
  map.command(cmd::previousTool, &leaveState)
      .update(cmd::previousTool, [](WVGView& view, CCmdUI& ui) { ui.Enable(canLeaveState(view)); })
      .command(cmd::closeWindow,
               [](WVGView& view) { view.GetParentFrame()->PostMessage(WM_CLOSE); });
}
