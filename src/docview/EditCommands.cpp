// Delete, copies, and what is selected.

#include <algorithm>

#include "application/text/OnscreenText.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "effects/blend/KeyFrames.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WDrawingInfo.h"
#include "module/docview/WSmartDupMan.h"
#include "module/states/ToolMeasures.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"

namespace {

using document::Node;
using document::PathType;
using document::Version;

/// The tool in use knows what is meant: a letter, a node or the selected objects. Of a single
/// object that changes in the course of an animation it is the key frame alone.
void deleteMeant(WVGDoc& document) {
  const Version& version = document.version();
  const std::vector<document::NodeId> meant = document::selectedNow(document);
  const std::vector<document::NodeId> keyFrames =
      meant.empty() ? meant : sequenceOf(version, *version.find(meant.front()));
  const auto isOne = [&](document::NodeId id) { return std::ranges::count(keyFrames, id) > 0; };
  if (meant.empty() || !std::ranges::all_of(meant, isOne) || isToolInUse(cmd::nodeTool) ||
      OnscreenText::of(document)) {
    SMDispatchMessage(cmd::deleteSelection);
  } else {
    tools::report(LogKeyFrameDelete(document));
  }
}

void duplicateObjects(WVGDoc& document) {
  restartBaseState();
  tools::report(document.GetSmartDupMan().duplicate());
}

void clearTransformations(WVGDoc& document) {
  restartBaseState();
  tools::report(LogDistortResetTransfo(document));
}

void updateWithSelection(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(document.TreeMgr()->NumSelected() > 0);
}

void selectWhere(WVGDoc& document, bool (*isMeant)(const Version&, const Node&)) {
  document::Selection meant;
  for (const Node* const node : selection::allToSelect(document.version()))
    if (isMeant(document.version(), *node)) meant.add(node->id);
  document.TreeMgr()->restore(meant);
}

void selectGuidelines(WVGDoc& document) {
  restartBaseState();
  selectWhere(document, [](const Version&, const Node& node) {
    return node.pathType == PathType::guideline;
  });
}

/// Groups too that hold nothing else.
void selectTexts(WVGDoc& document) {
  restartBaseState();
  selectWhere(document, [](const Version& version, const Node& node) {
    return std::ranges::all_of(everythingIn(version, {node.id}), [](const Node* each) {
      return isText(*each) || each->treeNodeType == document::TreeNodeType::group;
    });
  });
}

bool isOneCurveSelected(const WVGDoc& document) {
  const Node* single = document.GetSelectionInfo().single();
  return single && single->pathType == PathType::curve && single->flags.nodeEditable &&
         isFree(document.version(), *single, document::toReshape);
}

void selectNodes(WVGDoc&) {
  if (SMStartAtState(nodeState)) SMDispatchMessage(cmd::chooseAllNodes);
}

/// Also of letters and of meshes.
void updateSelectNodes(WVGDoc& document, CCmdUI& ui) {
  const Node* single = document.GetSelectionInfo().single();
  const bool hasOthers =
      single && isFree(document.version(), *single, document::toChange) &&
      (single->pathType == PathType::artisticText || single->pathType == PathType::mesh);
  ui.Enable(hasOthers || isOneCurveSelected(document));
}

bool toolStays() {
  const IDrawStateMachine* const machine = SMGetActiveStateMachine();
  const IDrawState* const state = machine ? machine->GetStateAt(0) : nullptr;
  return state && state->staysWhenAllIsSelected();
}

/// The knife and the eraser work on what they touch, and would have to be given up.
bool isCutting() {
  return isToolInUse(cmd::knifeTool) || isToolInUse(cmd::eraserTool);
}

void updateUnlessEmpty(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(document.GetDrawingStatistics().objects > 0 &&
            !(ui.m_nID == cmd::selectAll && isCutting()));
}

}  // namespace

// While a text is being edited, its tool takes the command.
void WVGDoc::SelectAll() {
  const Node* single = GetSelectionInfo().single();
  if (single && single->pathType == PathType::guideline) return selectGuidelines(*this);
  isOneCurveSelected(*this) ? selectNodes(*this) : SelectAllObjects();
}

void WVGDoc::SelectAllObjects() {
  if (!toolStays()) restartBaseState();
  GetSelectionInfo().PickSelectableObjectsItf();
}

void addEditCommands(DocumentCommands& map) {
  map.command(cmd::deleteSelection, &deleteMeant)
      .command(cmd::duplicate, &duplicateObjects)
      .command(cmd::clearTransformations, &clearTransformations)
      .update(cmd::clearTransformations, &updateWithSelection);
  map.command(cmd::selectAll, &WVGDoc::SelectAll)
      .command(cmd::selectAllObjects, &WVGDoc::SelectAllObjects)
      .command(cmd::selectAllNodes, &selectNodes)
      .update(cmd::selectAllNodes, &updateSelectNodes)
      .command(cmd::selectAllGuides, &selectGuidelines)
      .command(cmd::selectAllText, &selectTexts);
  for (const UINT command :
       {cmd::selectAll, cmd::selectAllObjects, cmd::selectAllGuides, cmd::selectAllText}) {
    map.update(command, &updateUnlessEmpty);
  }
}
