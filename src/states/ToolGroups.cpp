// The groups of the toolbox: a button of each stands for the tool of its group that was used last.

#include "document/DocumentData.h"
#include "document/operations/Containers.h"
#include "module/app/AppCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/states/Tools.h"
#include "tools/base/StateMachine.h"

namespace {

struct Group {
  UINT command;
  /// The first one stands on the button until another is used.
  std::initializer_list<UINT> tools;
  int (WPrefsApp2::*current)() const;
  bool (WPrefsApp2::*setCurrent)(const int&);
};

constexpr UINT nodeTools = 32895;

const Group groups[] = {
    {nodeTools,
     {39901, 40002, 40101},
     &WPrefsApp2::GetCurrentNodeEditTool,
     &WPrefsApp2::SetCurrentNodeEditTool},
    {32899, {39194, 39195}, &WPrefsApp2::GetCurrentZoomTool, &WPrefsApp2::SetCurrentZoomTool},
    {32903,
     {38992, 39295, 38487, 38588, 38589},
     &WPrefsApp2::GetCurrentCurveTool,
     &WPrefsApp2::SetCurrentCurveTool},
    {32908, {37781}, &WPrefsApp2::GetCurrentRectangleTool, &WPrefsApp2::SetCurrentRectangleTool},
    {32909, {37377}, &WPrefsApp2::GetCurrentEllipseTool, &WPrefsApp2::SetCurrentEllipseTool},
    {32918,
     {37478, 37579, 37680},
     &WPrefsApp2::GetCurrentShapeTool,
     &WPrefsApp2::SetCurrentShapeTool},
    {38689,
     {38691, 38690, 38692, 38694, 38693},
     &WPrefsApp2::GetCurrentDimensionTool,
     &WPrefsApp2::SetCurrentDimensionTool},
    {32929,
     {38084, 38185, 38791, 37882, 39497, 38286, 39397},
     &WPrefsApp2::GetCurrentOsffTool,
     &WPrefsApp2::SetCurrentOsffTool},
    {32950,
     {40201, 40202},
     &WPrefsApp2::GetCurrentEyedropperTool,
     &WPrefsApp2::SetCurrentEyedropperTool},
};

UINT currentTool(const Group& group) {
  const UINT chosen = (g_pVGApp->GetAppPrefs().*group.current)();
  return std::ranges::find(group.tools, chosen) != group.tools.end() ? chosen
                                                                     : *group.tools.begin();
}

const Group& groupOf(UINT command) {
  return *std::ranges::find(groups, command, &Group::command);
}

void choose(WVGApp&, UINT command) {
  AfxGetMainWnd()->PostMessage(WM_COMMAND, currentTool(groupOf(command)));
}

void update(WVGApp&, CCmdUI& ui) {
  const Group& group = groupOf(ui.m_nID);
  IDrawStateMachine* machine = SMGetActiveStateMachine();
  const IDrawState* tool = machine ? machine->GetBaseState() : nullptr;
  updateCommandEnable(ui, tool && canUseTool(currentTool(group)));
  ui.SetFlyoutTool(currentTool(group));
  ui.SetCheck(tool && std::ranges::find(group.tools, tool->GetCommandID()) != group.tools.end());
}

}  // namespace

bool canUseTool(UINT command) {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document || !toolOfCommand(command)) return false;
  if (std::ranges::count(groupOf(nodeTools).tools, command) == 0) return true;
  // What lies in a container is reshaped only while that is open.
  const document::Version& version = document->version();
  const document::Node* first = version.find(document->selection().first());
  const document::Node* container = first ? document::containerOf(version, *first) : nullptr;
  return !container || std::ranges::count(version.data().openContainers, container->id) > 0;
}

void rememberTool(UINT command) {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  for (const Group& group : groups) {
    if (std::ranges::find(group.tools, command) != group.tools.end()) {
      (preferences.*group.setCurrent)(int(command));
    }
  }
  preferences.SetCurrentActiveTool(int(command));
}

void addToolGroupCommands(AppCommands& map) {
  for (const Group& group : groups)
    map.command(group.command, &choose).update(group.command, &update);
}
