// The groups of the toolbox: a button of each stands for the tool of its group that was used last.

#include "document/Bends.h"
#include "document/DocumentData.h"
#include "document/operations/Containers.h"
#include "document/operations/shapes/PagePaths.h"
#include "module/app/AppCommands.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/WVGDoc.h"
#include "module/states/Tools.h"
#include "names/commands.h"
#include "tools/base/StateMachine.h"

namespace {

struct Group {
  UINT command;
  int (WPrefsApp2::*current)() const;
  bool (WPrefsApp2::*setCurrent)(const int&);
};

const Group groups[] = {
    {cmd::nodeTools, &WPrefsApp2::GetCurrentNodeEditTool, &WPrefsApp2::SetCurrentNodeEditTool},
    {cmd::zoomTools, &WPrefsApp2::GetCurrentZoomTool, &WPrefsApp2::SetCurrentZoomTool},
    {cmd::curveTools, &WPrefsApp2::GetCurrentCurveTool, &WPrefsApp2::SetCurrentCurveTool},
    {cmd::rectangleTools, &WPrefsApp2::GetCurrentRectangleTool,
     &WPrefsApp2::SetCurrentRectangleTool},
    {cmd::ellipseTools, &WPrefsApp2::GetCurrentEllipseTool, &WPrefsApp2::SetCurrentEllipseTool},
    {cmd::shapeTools, &WPrefsApp2::GetCurrentShapeTool, &WPrefsApp2::SetCurrentShapeTool},
    {cmd::liveShapeTools, &WPrefsApp2::GetCurrentLiveShapeTool,
     &WPrefsApp2::SetCurrentLiveShapeTool},
    {cmd::dimensionTools, &WPrefsApp2::GetCurrentDimensionTool,
     &WPrefsApp2::SetCurrentDimensionTool},
    {cmd::effectTools, &WPrefsApp2::GetCurrentOsffTool, &WPrefsApp2::SetCurrentOsffTool},
    {cmd::fillTools, &WPrefsApp2::GetCurrentFillTool, &WPrefsApp2::SetCurrentFillTool},
    {cmd::eyedropperTools, &WPrefsApp2::GetCurrentEyedropperTool,
     &WPrefsApp2::SetCurrentEyedropperTool},
};

bool isIn(const Group& group, UINT command) {
  const tools::ToolId* const tool = tools::findTool(command);
  return tool && tool->group == group.command;
}

UINT currentTool(const Group& group) {
  const UINT chosen = (g_pVGApp->GetAppPrefs().*group.current)();
  return isIn(group, chosen)
             ? chosen
             : std::ranges::find(tools::allTools(), group.command, &tools::ToolId::group)->command;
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
  const bool isUsable = canUseTool(currentTool(group));
  // Its nodes have gone out of reach under the hand.
  if (group.command == cmd::nodeTools && tool && GetActiveVGDoc() && !isUsable &&
      tool->GetStateID() == nodeState) {
    restartBaseState();
    tool = machine->GetBaseState();
  }
  updateCommandEnable(ui, tool && isUsable);
  ui.SetFlyoutTool(currentTool(group));
  ui.SetCheck(tool && isIn(group, tool->GetCommandID()));
}

/// Pictures, symbols and lines between objects can't be seen in perspective.
bool isStiff(const WVGDoc& document) {
  const document::Node* const single = document.GetSelectionInfo().single();
  return single && single->treeNodeType == document::TreeNodeType::object &&
         !(canBend(*single) && canBeShaped(document.version(), *single));
}

}  // namespace

bool canUseTool(UINT command) {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document || !tools::findTool(command)) return false;
  if (command == cmd::addPerspective) return !isStiff(*document);
  if (!isIn(groupOf(cmd::nodeTools), command)) return true;
  // What lies in a container is reshaped only while that is open.
  const document::Version& version = document->version();
  const document::Node* first = version.find(document->selection().first());
  const document::Node* container = first ? document::containerOf(version, *first) : nullptr;
  return !container || std::ranges::count(version.data().openContainers, container->id) > 0;
}

void rememberTool(UINT command) {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  for (const Group& group : groups)
    if (isIn(group, command)) (preferences.*group.setCurrent)(int(command));
  preferences.SetCurrentActiveTool(int(command));
}

void addToolGroupCommands(AppCommands& map) {
  for (const Group& group : groups)
    map.command(group.command, &choose).update(group.command, &update);
}
