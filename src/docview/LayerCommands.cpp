#include "module/docview/LayerCommands.h"

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "document/operations/Arranging.h"
#include "document/operations/Layers.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/LayerDialog.h"
#include "module/docview/WTransactionManagerUser.h"
#include "names/commands.h"
#include "names/texts/editing.h"
#include "names/texts/operations.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"

namespace {

using document::Node;
using document::Version;

const Node& activeLayer(const WVGDoc& document) {
  const Version& version = document.version();
  return *version.find(version.data().activeLayer);
}

/// No tool goes on drawing where nothing can be put any more.
void reportAndLeaveTool(const WVGDoc& document, const Result& result) {
  tools::report(result);
  if (!checkActiveLayer(document.version())) restartBaseState();
}

void createLayer(WVGDoc& document, UINT command) {
  tools::report(CreateNewLayer(document, command == cmd::newLayerOnEveryPage).result());
}

/// With all that lies on it, locked or not.
void deleteLayer(WVGDoc& document) {
  tools::report(LogLayerDelete(document, {document.handle(activeLayer(document))}));
}

void updateWithOrdinary(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(isOrdinaryLayer(activeLayer(document)));
}

bool stateOf(const Node& layer, UINT command) {
  if (command == cmd::layerEditable) return !layer.flags.locked;
  if (command == cmd::layerOnEveryPage) return layer.flags.master;
  return command == cmd::layerVisible ? layer.flags.visible : layer.flags.printable;
}

void toggleState(WVGDoc& document, UINT command) {
  const WNodeHandle layer = document.handle(activeLayer(document));
  const bool state = !stateOf(activeLayer(document), command);
  reportAndLeaveTool(document,
                     command == cmd::layerVisible     ? LogLayerState119(document, layer, state)
                     : command == cmd::layerPrintable ? LogLayerState120(document, layer, state)
                     : command == cmd::layerEditable  ? LogLayerState121(document, layer, state)
                                                      : LogLayerState150(document, layer, state));
}

void updateState(WVGDoc& document, CCmdUI& ui) {
  const Node& layer = activeLayer(document);
  const bool isGrid = layer.pathType == document::PathType::gridLayer;
  ui.Enable(ui.m_nID == cmd::layerOnEveryPage ? isOrdinaryLayer(layer)
                                              : ui.m_nID == cmd::layerVisible || !isGrid);
  ui.SetCheck(stateOf(layer, ui.m_nID));
}

WNodeHandle neighbourOf(const WVGDoc& document, UINT command) {
  const WNodeHandle layer = document.handle(activeLayer(document));
  return command == cmd::raiseLayer ? layer.GetPrev() : layer.GetNext();
}

void moveLayer(WVGDoc& document, UINT command) {
  tools::report(LogLayerMove(document, neighbourOf(document, command),
                             document.handle(activeLayer(document)), command == cmd::raiseLayer));
}

void updateMove(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(neighbourOf(document, ui.m_nID).NodeInUse());
}

void putOnLayer(WVGDoc& document, UINT command) {
  document::Nodes open = layersOf(document);
  std::erase_if(open, [](const WNodeHandle& layer) { return layer.GetLocked(); });
  LayerChoiceDialog dialog(
      loadString(command == cmd::moveToLayer ? texts::layerMoveTo : texts::layerCopyTo), open,
      document.handle(activeLayer(document)));
  if (dialog.DoModal() != IDOK) return;
  tools::report(command == cmd::moveToLayer ? LogLayerMoveTo(document, dialog.layer)
                                            : LogLayerCopyTo(document, dialog.layer));
}

void updatePutOnLayer(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(document.TreeMgr()->NumSelected() > 0);
}

void ToggleMultiLayer(WVGDoc& document) {
  tools::report(LogLayerMulti(document));
}

void updateMultiLayer(WVGDoc& document, CCmdUI& ui) {
  ui.Enable();
  ui.SetCheck(document.version().data().editsAllLayers);
}

void askForProperties(WVGDoc& document) {
  reportAndLeaveTool(document,
                     EditLayerProperties(document, {document.handle(activeLayer(document))}));
}

}  // namespace

document::Nodes layersOf(const WVGDoc& document) {
  const Version& version = document.version();
  document::Nodes layers;
  version.find(version.data().activePage)->children.fromFront([&](document::NodeId id) {
    layers.push_back(document.handle(id));
  });
  return layers;
}

Outcome<WNodeHandle> CreateNewLayer(WVGDoc& document, bool isMaster) {
  return LogLayerCreate(document,
                        {.name = GetUniqueLayerName(document.version()), .isMaster = isMaster});
}

void SetActiveLayerCommand(WVGDoc& document, WNodeHandle layer) {
  if (layer == document.handle(activeLayer(document)) || !document.SetActiveLayer(layer)) return;
  SMDispatchMessage(SM_LOOK_AGAIN);
}

void SetActiveLayerCommand2(WVGDoc& document, WNodeHandle layer, bool clearsSelection) {
  if (layer == document.handle(activeLayer(document))) return;
  if (clearsSelection) document.TreeMgr()->ClearSel();
  SetActiveLayerCommand(document, layer);
  reportAndLeaveTool(document, {});
}

Result EditLayerProperties(WVGDoc& document, const document::Nodes& layers) {
  if (layers.empty() || !std::ranges::all_of(layers, &WNodeHandle::IsLayer)) {
    return document::refused(texts::operationNoLayer);
  }
  LayerPropertiesDialog dialog(layers);
  return dialog.DoModal() == IDOK ? LogLayerEdit(document, dialog.changes) : Result();
}

void addLayerCommands(DocumentCommands& map) {
  map.command(cmd::newLayer, &createLayer)
      .command(cmd::newLayerOnEveryPage, &createLayer)
      .command(cmd::deleteLayer, &deleteLayer)
      .update(cmd::deleteLayer, &updateWithOrdinary)
      .command(cmd::layerSettings, &askForProperties)
      .command(cmd::editOnAllLayers, &ToggleMultiLayer)
      .update(cmd::editOnAllLayers, &updateMultiLayer);
  for (const UINT command :
       {cmd::layerVisible, cmd::layerPrintable, cmd::layerEditable, cmd::layerOnEveryPage}) {
    map.command(command, &toggleState).update(command, &updateState);
  }
  for (const UINT command : {cmd::raiseLayer, cmd::lowerLayer}) {
    map.command(command, &moveLayer).update(command, &updateMove);
  }
  for (const UINT command : {cmd::moveToLayer, cmd::copyToLayer}) {
    map.command(command, &putOnLayer).update(command, &updatePutOnLayer);
  }
}
