/*
 * Carries out the commands on layers: creating, deleting, switching states, editing properties and
 * choosing which layers are meant. One record shared by the whole file, chosen, keeps the layers
 * picked in a list along with the layer that was active at the time. chosenLayers trusts that
 * record while the same layer is still active and otherwise falls back to the active one.
 * addLayerCommands ties command ids to handlers and updaters, and several handlers serve more than
 * one id and tell them apart by the command they are given. Changes go through the LogLayer
 * functions, whose results are reported to the user.
 */
#include "module/docview/LayerCommands.h"

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/PageTree.h"
#include "document/operations/Arranging.h"
#include "document/operations/BegunOnLayers.h"
#include "document/operations/Layers.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/LayerDialog.h"
#include "module/docview/WTransactionManagerUser.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "names/commands.h"
#include "names/texts/editing.h"
#include "names/texts/operations.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"
#include "windows/CWinApp.h"

namespace {

using document::Node;
using document::Version;

// There is one record for all documents, so a choice made in one replaces that of another. The
// active handle serves as the key: once it no longer matches, the list counts for nothing.
struct Chosen {
  document::Nodes layers;
  /// When they were chosen.
  WNodeHandle active;
  bool onThisPageOnly = false;
  /// Nothing marks them any more when objects are selected.
  Subscription selectionChanged;
} chosen;

// Relies on every version having an active layer that can be found; the result is not tested.
const Node& activeLayer(const WVGDoc& document) {
  const Version& version = document.version();
  return *version.find(version.data().activeLayer);
}

/// No tool goes on drawing where nothing can be put any more.
void reportAndLeaveTool(const WVGDoc& document, const Result& result) {
  tools::report(result);
  if (!placeOfNewObjects(document.version())) restartBaseState();
}

/// Where layers are listed, the user gives the new one its name at once.
void createLayer(WVGDoc& document, UINT command) {
  const auto made = CreateNewLayer(document, command == cmd::newLayerOnEveryPage);
  tools::report(made.result());
  if (!made) return;
  // This has to follow the creation, because chooseLayers notes the layer that is active now as
  // its key, and the new layer has become the active one.
  chooseLayers(document, {*made});
  auto& frame = dynamic_cast<CMainFrame&>(*AfxGetMainWnd());
  const CWnd* const list = frame.dockerWindow(dockerIds::objectManager);
  // Posted, not sent: the command waits in the queue until this handler has returned.
  if (list && list->IsWindowVisible()) frame.PostMessage(WM_COMMAND, cmd::renameLayer);
}

bool isOrdinary(const WNodeHandle& layer) {
  return isOrdinaryLayer(*layer.GetDocument()->version().find(layer.GetStaticID()));
}

/// Nobody means the active layer by "selected" who has selected nothing but objects.
document::Nodes deletableLayers(const WVGDoc& document, UINT command) {
  // The choice still stands if the same layer is active, the list is not empty and no objects are
  // selected. Without that, deleteSelectedLayers finds nothing, while deleteLayer goes on with
  // what chosenLayers gives, which may be the active layer.
  const bool areChosen = chosen.active == document.handle(activeLayer(document)) &&
                         !chosen.layers.empty() && document.selection().isEmpty();
  if (command == cmd::deleteSelectedLayers && !areChosen) return {};
  document::Nodes layers = chosenLayers(document);
  // Layers that are not ordinary drop out silently. If none is left, the list is empty and
  // updateDelete disables the command.
  std::erase_if(layers, [](const WNodeHandle& layer) { return !isOrdinary(layer); });
  return layers;
}

// A layer has nodes on several pages. Those of the active page are passed over, since the user
// sees what is on them: a layer with two objects here and empty nodes elsewhere needs no question.
bool haveContentsElsewhere(const WVGDoc& document, const document::Nodes& layers) {
  const Version& version = document.version();
  return std::ranges::any_of(layers, [&](const WNodeHandle& layer) {
    const auto nodes = nodesOfLayer(version, *version.find(layer.GetStaticID()));
    return std::ranges::any_of(nodes, [&](document::NodeId id) {
      const Node& each = *version.find(id);
      return each.parent != version.data().activePage && !each.children.isEmpty();
    });
  });
}

/// With all that lies on them, locked or not.
void deleteLayers(WVGDoc& document, UINT command) {
  const document::Nodes layers = deletableLayers(document, command);
  // The question comes up just when contents on other pages would go. Any answer but OK leaves the
  // document as it was.
  if (haveContentsElsewhere(document, layers) &&
      AfxMessageBox(loadString(texts::deleteLayersOfOtherPages), MB_OKCANCEL | MB_ICONQUESTION) !=
          IDOK) {
    return;
  }
  tools::report(LogLayerDelete(document, layers));
}

/// Layers stay as they are while the user is inside a container.
void updateOutside(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(!document.IsEditingContainer());
}

void updateDelete(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(!document.IsEditingContainer() && !deletableLayers(document, ui.m_nID).empty());
}

// Editable is the opposite of the stored lock flag. The last branch takes whatever is left for
// printable, so callers must pass one of the four state commands.
bool stateOf(const Node& layer, UINT command) {
  if (command == cmd::layerEditable) return !layer.flags.isLockedItself;
  if (command == cmd::layerOnEveryPage) return layer.flags.master;
  return command == cmd::layerVisible ? layer.flags.isVisibleItself : layer.flags.isPrintableItself;
}

/// All get the state that the first one did not have.
void toggleState(WVGDoc& document, UINT command) {
  const document::Nodes layers = chosenLayers(document);
  // Looks the node up afresh at every call, because SetLayerState may have changed the document's
  // version since the last one.
  const auto nodeOf = [&](const WNodeHandle& layer) -> const Node& {
    return *document.version().find(layer.GetStaticID());
  };
  // With the first layer hidden and the second visible, the new state is visible for both; a
  // second call then hides both.
  const bool state = !stateOf(nodeOf(layers.front()), command);
  // The limit to one page belongs to the list it was chosen with. If a layer of that list is gone,
  // or the active layer stands in for it, the change is made without the limit.
  const bool onThisPageOnly = layers == chosen.layers && chosen.onThisPageOnly;
  // Concerns hiding and locking, not printing, and comes before the step that changes the layers.
  if (!state && (command == cmd::layerVisible || command == cmd::layerEditable))
    keepWhatIsBegunOn(document, layers);
  reportAndLeaveTool(
      document, document::allOrNothing(document, [&] {
        for (const WNodeHandle& layer : layers) {
          // A layer that cannot have the state is skipped and does not stop the others, as when
          // the grid is among those to be printed.
          if (!canHaveLayerState(nodeOf(layer), command)) continue;
          // The first failure ends the loop, and allOrNothing then keeps none of the changes made
          // before it.
          if (const Result set = SetLayerState(document, layer, command, state, onThisPageOnly);
              !set)
            return set;
        }
        return Result();
      }));
}

void updateState(WVGDoc& document, CCmdUI& ui) {
  // The first layer decides for the menu, just as it decides the new state in toggleState.
  const Node& layer = *document.version().find(chosenLayers(document).front().GetStaticID());
  ui.Enable(!document.IsEditingContainer() && canHaveLayerState(layer, ui.m_nID));
  ui.SetCheck(stateOf(layer, ui.m_nID));
}

void ToggleMultiLayer(WVGDoc& document) {
  tools::report(LogLayerMulti(document));
}

void updateMultiLayer(WVGDoc& document, CCmdUI& ui) {
  // Stays enabled inside a container, unlike the commands that change layers.
  ui.Enable();
  ui.SetCheck(document.version().data().editsAllLayers);
}

void askForProperties(WVGDoc& document) {
  reportAndLeaveTool(document, EditLayerProperties(document, chosenLayers(document)));
}

}  // namespace

document::Nodes chosenLayers(const WVGDoc& document) {
  const WNodeHandle active = document.handle(activeLayer(document));
  // The result is never empty: layers no longer in use are removed, and the active one stands in
  // if nothing remains. toggleState and updateState rely on this when they take the front.
  document::Nodes layers = chosen.active == active ? chosen.layers : document::Nodes();
  std::erase_if(layers, [](const WNodeHandle& layer) { return !layer.NodeInUse(); });
  return layers.empty() ? document::Nodes{active} : layers;
}

void chooseLayers(WVGDoc& document, document::Nodes layers, bool onThisPageOnly) {
  // Assigning the record also replaces the earlier subscription, so a single listener is left.
  // Clearing the list is enough to end the choice, because chosenLayers then falls back to the
  // active layer.
  chosen = {std::move(layers), document.handle(activeLayer(document)), onThisPageOnly,
            document.selectionChanged.listen([&document] {
              if (!document.selection().isEmpty()) chosen.layers.clear();
            })};
}

bool canHaveLayerState(const Node& layer, UINT command) {
  if (command == cmd::layerOnEveryPage) return isOrdinaryLayer(layer);
  return command == cmd::layerVisible || layer.pathType != document::PathType::gridLayer;
}

Result SetLayerState(WVGDoc& document, WNodeHandle layer, UINT command, bool state,
                     bool onThisPageOnly) {
  // Being on every page cannot be limited to one, so the last branch does not pass onThisPageOnly
  // on. It also takes any command that is none of the other three.
  return command == cmd::layerVisible ? LogLayerVisible(document, layer, state, onThisPageOnly)
         : command == cmd::layerPrintable
             ? LogLayerPrintable(document, layer, state, onThisPageOnly)
         : command == cmd::layerEditable ? LogLayerEditable(document, layer, state, onThisPageOnly)
                                         : LogLayerOnAllPages(document, layer, state);
}

Outcome<WNodeHandle> CreateNewLayer(WVGDoc& document, bool isMaster) {
  return LogLayerCreate(document,
                        {.name = GetUniqueLayerName(document.version()), .isMaster = isMaster});
}

void SetActiveLayerCommand(WVGDoc& document, WNodeHandle layer) {
  if (layer == document.handle(activeLayer(document)) || !document.SetActiveLayer(layer)) return;
}

Result EditLayerProperties(WVGDoc& document, const document::Nodes& layers) {
  // An empty list is refused as well; the dialog takes its first layer without asking whether
  // there is one.
  if (layers.empty() || !std::ranges::all_of(layers, &WNodeHandle::IsLayer)) {
    return document::refused(texts::operationNoLayer);
  }
  LayerPropertiesDialog dialog(layers);
  // Cancelling counts as success without a step, so nothing is reported as an error.
  return dialog.DoModal() == IDOK ? LogLayerEdit(document, dialog.changes) : Result();
}

void addLayerCommands(DocumentCommands& map) {
  map.command(cmd::newLayer, &createLayer)
      .update(cmd::newLayer, &updateOutside)
      .command(cmd::newLayerOnEveryPage, &createLayer)
      .update(cmd::newLayerOnEveryPage, &updateOutside)
      .command(cmd::layerSettings, &askForProperties)
      .update(cmd::layerSettings, &updateOutside)
      .command(cmd::editOnAllLayers, &ToggleMultiLayer)
      .update(cmd::editOnAllLayers, &updateMultiLayer);
  for (const UINT command :
       {cmd::layerVisible, cmd::layerPrintable, cmd::layerEditable, cmd::layerOnEveryPage}) {
    map.command(command, &toggleState).update(command, &updateState);
  }
  for (const UINT command : {cmd::deleteLayer, cmd::deleteSelectedLayers}) {
    map.command(command, &deleteLayers).update(command, &updateDelete);
  }
}
