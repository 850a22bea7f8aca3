// Layers, as far as they need no list to choose from.

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "document/operations/Layers.h"
#include "module/dialogs/LayerDialog.h"
#include "module/docview/DocumentCommands.h"
#include "tools/base/Creation.h"

namespace {

constexpr UINT newLayer = 36622;
constexpr UINT newMasterLayer = 36623;

const document::Node& activeLayer(const WVGDoc& document) {
  const document::Version& version = document.version();
  return *version.find(version.data().activeLayer);
}

void createLayer(WVGDoc& document, UINT command) {
  const IDrawLayerCreateData data{.name = loadString("layer.new"),
                                  .isMaster = command == newMasterLayer};
  tools::report(LogLayerCreate(document, data).result());
}

void deleteLayer(WVGDoc& document) {
  tools::report(LogLayerDelete(document, {document.handle(activeLayer(document))}));
}

void updateDelete(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(document::isOrdinaryLayer(activeLayer(document)));
}

void editOnAllLayers(WVGDoc& document) {
  tools::report(LogLayerMulti(document));
}

void updateOnAllLayers(WVGDoc& document, CCmdUI& ui) {
  ui.Enable();
  ui.SetCheck(document.version().data().editsAllLayers);
}

void askForProperties(WVGDoc& document) {
  const document::Node& layer = activeLayer(document);
  LayerPropertiesDialog dialog(layer);
  if (dialog.DoModal() != IDOK) return;
  IDrawLayerEditData data = dialog.changes;
  data.layers = {document.handle(layer)};
  tools::report(LogLayerEdit(document, data));
}

}  // namespace

void addLayerCommands(DocumentCommands& map) {
  map.command(newLayer, &createLayer)
      .command(newMasterLayer, &createLayer)
      .command(36597, &deleteLayer)
      .update(36597, &updateDelete)
      .command(36599, &askForProperties)
      .command(36627, &editOnAllLayers)
      .update(36627, &updateOnAllLayers);
}
