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
  /// The first one stands on the button until another is used.
  std::initializer_list<UINT> tools;
  int (WPrefsApp2::*current)() const;
  bool (WPrefsApp2::*setCurrent)(const int&);
};

const Group groups[] = {
    {cmd::nodeTools,
     {cmd::nodeTool, cmd::knifeTool, cmd::eraserTool},
     &WPrefsApp2::GetCurrentNodeEditTool,
     &WPrefsApp2::SetCurrentNodeEditTool},
    {cmd::zoomTools,
     {cmd::zoomTool, cmd::panTool},
     &WPrefsApp2::GetCurrentZoomTool,
     &WPrefsApp2::SetCurrentZoomTool},
    {cmd::curveTools,
     {cmd::freehandTool, cmd::bezierTool, cmd::brushTool, cmd::connectorTool,
      cmd::angledConnectorTool},
     &WPrefsApp2::GetCurrentCurveTool,
     &WPrefsApp2::SetCurrentCurveTool},
    {cmd::rectangleTools,
     {cmd::rectangleTool},
     &WPrefsApp2::GetCurrentRectangleTool,
     &WPrefsApp2::SetCurrentRectangleTool},
    {cmd::ellipseTools,
     {cmd::ellipseTool},
     &WPrefsApp2::GetCurrentEllipseTool,
     &WPrefsApp2::SetCurrentEllipseTool},
    {cmd::shapeTools,
     {cmd::polygonTool, cmd::spiralTool, cmd::graphPaperTool},
     &WPrefsApp2::GetCurrentShapeTool,
     &WPrefsApp2::SetCurrentShapeTool},
    {cmd::dimensionTools,
     {cmd::horizontalDimensionTool, cmd::verticalDimensionTool, cmd::slantedDimensionTool,
      cmd::angularDimensionTool, cmd::calloutTool},
     &WPrefsApp2::GetCurrentDimensionTool,
     &WPrefsApp2::SetCurrentDimensionTool},
    {cmd::effectTools,
     {cmd::blendTool, cmd::contourTool, cmd::extrudeTool, cmd::distortTool, cmd::envelopeTool,
      cmd::dropShadowTool, cmd::transparencyTool},
     &WPrefsApp2::GetCurrentOsffTool,
     &WPrefsApp2::SetCurrentOsffTool},
    {cmd::fillTools,
     {cmd::fillTool, cmd::meshFillTool},
     &WPrefsApp2::GetCurrentFillTool,
     &WPrefsApp2::SetCurrentFillTool},
    {cmd::eyedropperTools,
     {cmd::eyedropperTool, cmd::paintBucketTool},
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
  const bool isUsable = canUseTool(currentTool(group));
  // Its nodes have gone out of reach under the hand.
  if (group.command == cmd::nodeTools && tool && GetActiveVGDoc() && !isUsable &&
      tool->GetStateID() == nodeState) {
    restartBaseState();
    tool = machine->GetBaseState();
  }
  updateCommandEnable(ui, tool && isUsable);
  ui.SetFlyoutTool(currentTool(group));
  ui.SetCheck(tool && std::ranges::find(group.tools, tool->GetCommandID()) != group.tools.end());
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
  if (!document || !toolOfCommand(command)) return false;
  if (command == cmd::addPerspective) return !isStiff(*document);
  if (std::ranges::count(groupOf(cmd::nodeTools).tools, command) == 0) return true;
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
