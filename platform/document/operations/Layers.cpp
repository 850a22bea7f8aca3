#include "document/operations/Layers.h"

#include "document/DesktopObjects.h"
#include "document/DocumentData.h"
#include "document/HelpLayers.h"
#include "document/KeyFrames.h"
#include "document/Log.h"
#include "document/PageTree.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/TransactionTable.h"
#include "document/UnderWay.h"
#include "document/operations/BegunOnLayers.h"
#include "names/texts/operations.h"

using document::Subject;

namespace {

bool isAmong(const ZAdadTransDoc& document, const document::Nodes& layers,
             const document::Node& layer) {
  return std::ranges::any_of(layers, [&](const WNodeHandle& each) {
    return each.GetDocument() == &document && each.IsLayer() &&
           document.version().find(each.GetStaticID())->details->layer->onMasterPage ==
               layer.details->layer->onMasterPage;
  });
}

/// Whether the user can go on drawing on the active page without these.
bool isAnyOpenBeside(const ZAdadTransDoc& document, const document::Nodes& layers) {
  const document::Version& version = document.version();
  constexpr document::Bars closed{document::Bar::hiddenLayer, document::Bar::lockedLayer};
  bool isAny = false;
  version.forEachChild(*version.find(version.data().activePage), [&](const document::Node& each) {
    isAny = isAny || (isOrdinaryLayer(each) && !each.flags.master &&
                      isFree(version, each, closed) && !isAmong(document, layers, each));
  });
  return isAny;
}

}  // namespace

void keepWhatIsBegunOn(ZAdadTransDoc& document, const document::Nodes& layers) {
  const document::Version& version = document.version();
  if (isAmong(document, layers, *version.find(version.data().activeLayer)))
    document::leave(document, document::Ground::place);
}

Outcome<WNodeHandle> LogLayerCreate(const Subject& document, IDrawLayerCreateData data) {
  if (Result result = document::log(document, document::Operation::createLayer, data); !result)
    return result;
  return data.layer;
}

Result LogLayerDelete(const Subject& document, document::Nodes layers) {
  if (!isAnyOpenBeside(document.document(), layers)) keepWhatIsBegunOn(document.document(), layers);
  IDrawLayerDeleteData data{std::move(layers)};
  return document::log(document, document::Operation::deleteLayers, data);
}

Result LogLayerEdit(const Subject& document, IDrawLayerEditData data) {
  if (data.isVisible == false || data.isEditable == false)
    keepWhatIsBegunOn(document.document(), data.layers);
  return document::log(document, document::Operation::editLayer, data);
}

Result LogLayerMove(const Subject& document, WNodeHandle reference, WNodeHandle layer,
                    bool isAbove) {
  IDrawLayerMoveData data{reference, layer, isAbove};
  return document::log(document, document::Operation::moveLayer, data);
}

Result LogLayerVisible(const Subject& document, WNodeHandle layer, bool state,
                       bool onThisPageOnly) {
  if (!state) keepWhatIsBegunOn(document.document(), {layer});
  IDrawLayerStateData data{layer, IDrawLayerStateData::visible, state, onThisPageOnly};
  return document::log(document, document::Operation::showLayer, data);
}

Result LogLayerPrintable(const Subject& document, WNodeHandle layer, bool state,
                         bool onThisPageOnly) {
  IDrawLayerStateData data{layer, IDrawLayerStateData::printable, state, onThisPageOnly};
  return document::log(document, document::Operation::printLayer, data);
}

Result LogLayerEditable(const Subject& document, WNodeHandle layer, bool state,
                        bool onThisPageOnly) {
  if (!state) keepWhatIsBegunOn(document.document(), {layer});
  IDrawLayerStateData data{layer, IDrawLayerStateData::editable, state, onThisPageOnly};
  return document::log(document, document::Operation::lockLayer, data);
}

Result LogLayerOnAllPages(const Subject& document, WNodeHandle layer, bool state) {
  IDrawLayerStateData data{layer, IDrawLayerStateData::master, state};
  return document::log(document, document::Operation::showLayerOnAllPages, data);
}

Result LogLayerColor(const Subject& document, WNodeHandle layer, const colour::Colour& colour) {
  IDrawLayerColorData data{layer, colour};
  return document::log(document, document::Operation::colourLayer, data);
}

Result LogLayerRename(const Subject& document, WNodeHandle node, std::string name) {
  IDrawLayerRenameData data{node, std::move(name)};
  return document::log(document, document::Operation::rename, data);
}

Result LogLayerMulti(const Subject& document) {
  return document::log(document, document::Operation::editAllLayers);
}

namespace document::operations {

namespace {

const Node* layerOf(const Work& work, const WNodeHandle& handle) {
  const Node* node = work.find(handle);
  return node && node->treeNodeType == TreeNodeType::layer ? node : nullptr;
}

template <class Edit>
void changeLayer(Work& work, const Node& layer, bool onThisPageOnly, Edit&& edit) {
  const auto nodes = onThisPageOnly ? std::vector{layer.id} : nodesOfLayer(work.version(), layer);
  for (const NodeId id : nodes) work.draft.change(id, edit);
}

template <class Edit>
void changeLayerData(Work& work, const Node& layer, Edit&& edit) {
  for (const NodeId id : nodesOfLayer(work.version(), layer)) {
    work.draft.changeDetails(id, [&](Details& details) {
      auto data = std::make_shared<LayerData>(*details.layer);
      edit(*data);
      details.layer = std::move(data);
    });
  }
}

Result renameLayer(Work& work, const Node& layer, const std::string& name) {
  if (name == layer.name()) return {};
  if (!isOrdinaryLayer(layer)) return refused(texts::operationLayerFixed);
  if (Result allowed = checkLayerName(work.version(), layer, name); !allowed) return allowed;
  const std::string before = layer.name();
  for (const NodeId id : nodesOfLayer(work.version(), layer)) {
    work.draft.changeDetails(id, [&](Details& details) { details.name = name; });
  }
  followRenamedLayer(work.draft, before, name);
  return {};
}

/// What the user can no longer see or change is no longer selected.
void keepEditableSelected(Work& work) {
  work.result = work.given;
  std::erase_if(*work.result, [&](NodeId id) {
    return !isFree(work.version(), work.node(id), toStay | Bars{Bar::otherLayer});
  });
}

/// What lies on the layer comes along: from its page to the master page, and back.
void makeMaster(Work& work, const Node& layer, bool isMaster) {
  if (layer.flags.master == isMaster) return;
  const NodeId onMasterPage = layer.details->layer->onMasterPage;
  const NodeId onPage = layerInUse(work.version(), layer)->id;
  const NodeId from = isMaster ? onPage : onMasterPage;
  const NodeId to = isMaster ? onMasterPage : onPage;
  changeLayer(work, layer, false, [&](Node& each) { each.flags.master = isMaster; });
  std::vector<NodeId> objects;
  work.node(from).children.fromBack([&](NodeId id) { objects.push_back(id); });
  for (const NodeId id : objects) work.draft.move(id, Spot::frontOf(to));
}

}  // namespace

Result createLayer(Work& work, IDrawLayerCreateData& data) {
  const DocumentData& now = work.version().data();
  const Node& active = work.node(now.activeLayer);
  NewLayer layer{freeLayerName(work.version(), data.name), data.colour, {}};
  layer.flags.isVisibleItself = data.isVisible;
  layer.flags.isPrintableItself = data.isPrintable;
  layer.flags.isLockedItself = !data.isEditable;
  layer.flags.master = data.isMaster;
  const NodeId id =
      addLayer(work.draft, layer,
               isOrdinaryLayer(active)
                   ? Spot::directlyInFrontOf(work.node(active.details->layer->onMasterPage))
                   : Spot::frontOf(masterPage));
  const Node* here = layerOnPage(work.version(), work.node(now.activePage), id);
  work.draft.data().activeLayer = here->id;
  data.layer = work.document.handle(*here);
  keepEditableSelected(work);
  return {};
}

Result deleteLayers(Work& work, IDrawLayerDeleteData& data) {
  bool isDone = false;
  for (const WNodeHandle& handle : data.layers) {
    const Node* layer = layerOf(work, handle);
    if (!layer) continue;
    if (!isOrdinaryLayer(*layer)) return refused(texts::operationLayerFixed);
    for (const NodeId id : nodesOfLayer(work.version(), *layer)) work.draft.remove(id);
    isDone = true;
  }
  if (!isDone) return refused(texts::operationNoLayer);
  bool isAnyLeft = false;
  work.version().forEachChild(work.version().masterPage(),
                              [&](const Node& layer) { isAnyLeft |= isOrdinaryLayer(layer); });
  return isAnyLeft ? Result() : refused(texts::operationLastLayer);
}

Result editLayers(Work& work, IDrawLayerEditData& data) {
  bool isDone = false;
  for (const WNodeHandle& handle : data.layers) {
    const Node* layer = layerOf(work, handle);
    if (!layer) continue;
    const NodeId id = layer->id;
    changeLayer(work, *layer, data.onThisPageOnly, [&](Node& node) {
      if (data.isVisible) node.flags.isVisibleItself = *data.isVisible;
      if (data.isPrintable) node.flags.isPrintableItself = *data.isPrintable;
      if (data.isEditable) node.flags.isLockedItself = !*data.isEditable;
    });
    if (data.isVisible) takeOverHelpLayers(work.draft);
    if (data.colour || data.overridesColour) {
      changeLayerData(work, work.node(id), [&](LayerData& layerData) {
        layerData.colour = data.colour.value_or(layerData.colour);
        layerData.overridesColours = data.overridesColour.value_or(layerData.overridesColours);
      });
    }
    if (data.name) {
      if (Result named = renameLayer(work, work.node(id), *data.name); !named) return named;
    }
    if (data.isMaster) makeMaster(work, work.node(id), *data.isMaster);
    isDone = true;
  }
  if (!isDone) return refused(texts::operationNoLayer);
  if (data.isVisible == false || data.isEditable == false) keepEditableSelected(work);
  return {};
}

Result moveLayer(Work& work, IDrawLayerMoveData& data) {
  const Node* layer = layerOf(work, data.layer);
  const Node* reference = layerOf(work, data.reference);
  if (!layer || !reference) return refused(texts::operationNoLayer);
  const NodeId id = layer->details->layer->onMasterPage;
  const NodeId besideIt = reference->details->layer->onMasterPage;
  if (id == besideIt) return {};
  std::vector<const Node*> pages = work.version().pages();
  pages.push_back(&work.version().masterPage());
  std::vector<NodeId> pageIds;
  for (const Node* page : pages) pageIds.push_back(page->id);
  for (const NodeId page : pageIds) {
    const Node& beside = *layerOnPage(work.version(), work.node(page), besideIt);
    const NodeId moved = layerOnPage(work.version(), work.node(page), id)->id;
    work.draft.move(moved,
                    data.isAbove ? Spot::directlyInFrontOf(beside) : Spot::directlyBehind(beside));
  }
  return {};
}

Result setLayerState(Work& work, IDrawLayerStateData& data) {
  IDrawLayerEditData edit;
  edit.layers = {data.layer};
  edit.onThisPageOnly = data.onThisPageOnly;
  switch (data.kind) {
    case IDrawLayerStateData::visible:
      edit.isVisible = data.state;
      break;
    case IDrawLayerStateData::printable:
      edit.isPrintable = data.state;
      break;
    case IDrawLayerStateData::editable:
      edit.isEditable = data.state;
      break;
    case IDrawLayerStateData::master:
      edit.isMaster = data.state;
      break;
  }
  return editLayers(work, edit);
}

Result colourLayer(Work& work, IDrawLayerColorData& data) {
  IDrawLayerEditData edit;
  edit.layers = {data.layer};
  edit.colour = data.colour;
  return editLayers(work, edit);
}

Result rename(Work& work, IDrawLayerRenameData& data) {
  const Node* node = work.find(data.node);
  if (!node) return refused(texts::operationNoReference);
  if (node->treeNodeType == TreeNodeType::layer) return renameLayer(work, *node, data.name);
  for (const NodeId id : withKeyFrames(work.version(), {node->id}))
    work.draft.changeDetails(id, [&](Details& details) { details.name = data.name; });
  return {};
}

Result editAllLayers(Work& work) {
  bool& edits = work.draft.data().editsAllLayers;
  edits = !edits;
  keepEditableSelected(work);
  return {};
}

}  // namespace document::operations
