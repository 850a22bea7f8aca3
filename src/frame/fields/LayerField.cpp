// The layer on which the user draws, and the list from which he chooses another.

#include "document/DocumentData.h"
#include "module/docview/LayerCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "names/commands.h"

namespace {

using framework::Choice;

Choice choiceOf(const document::Node& layer) {
  return {layer.name(), !layer.flags.visible ? "view-hidden"
                        : layer.flags.locked ? "object-locked"
                        : layer.flags.master ? "document-multiple"
                                             : "dialog-layers"};
}

std::vector<Choice> layerChoices() {
  std::vector<Choice> choices;
  if (const WVGDoc* document = GetActiveVGDoc()) {
    for (const WNodeHandle& layer : layersOf(*document)) {
      choices.push_back(choiceOf(*document->version().find(layer.GetStaticID())));
    }
  }
  return choices;
}

Choice shownLayer() {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document) return {};
  return choiceOf(*document->version().find(document->version().data().activeLayer));
}

void chooseLayer(std::size_t place) {
  WVGDoc* document = GetActiveVGDoc();
  const document::Nodes layers = document ? layersOf(*document) : document::Nodes();
  // Where only one layer is edited, what is selected on another can't be worked on.
  if (place < layers.size()) {
    SetActiveLayerCommand2(*document, layers[place], !document->version().data().editsAllLayers);
  }
}

}  // namespace

void registerLayerField(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(cmd::activeLayer,
                       {framework::ChoiceField{{}, 136, &layerChoices, &shownLayer, &chooseLayer}});
}
