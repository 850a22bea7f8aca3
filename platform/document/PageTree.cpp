#include "document/PageTree.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "com/Turn.h"
#include "document/DataFields.h"
#include "document/DocumentData.h"
#include "document/HelpLayers.h"
#include "document/NumberedProperties.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/operations/Rollovers.h"
#include "fills/Outline.h"
#include "fills/WOutlineHandle.h"
#include "names/texts/operations.h"
#include "styles/ColourStyles.h"
#include "styles/WStyleList.h"

namespace document {

namespace {

constexpr std::int32_t usualLine = unitsPerMillimetre / 2;

Node structural(TreeNodeType type, PathType kind = PathType::none) {
  Node node;
  node.treeNodeType = type;
  node.pathType = kind;
  return node;
}

/// A page's node for a layer, as the master page's is.
Node layerLike(const Node& onMasterPage) {
  Node layer = structural(TreeNodeType::layer, onMasterPage.pathType);
  layer.flags = onMasterPage.flags;
  layer.details = onMasterPage.details;
  return layer;
}

}  // namespace

void setNewPage(Draft& draft, const PageData& data) {
  WPrefsDoc& preferences = draft.preferences();
  draft.data().newPage = data;
  preferences.SetPaperWidth(data.width);
  preferences.SetPaperHeight(data.height);
  preferences.SetPaperSizeType(data.paperType);
}

Drawing newDrawing(const WPrefsDoc& preferences) {
  NodeId lastId = noNode;
  Draft draft(Version(), lastId);
  for (const auto type : {TreeNodeType::pageHolder, TreeNodeType::pageHolder, TreeNodeType::root}) {
    draft.add(structural(type), {});
  }
  draft.add(structural(TreeNodeType::group, PathType::selector), {});

  draft.preferences() = preferences;
  PageData paper;
  paper.width = preferences.GetPaperWidth();
  paper.height = preferences.GetPaperHeight();
  paper.paperType = preferences.GetPaperSizeType();
  draft.data().newPage = paper;
  // What is drawn is seen beside its dimensions.
  auto styles = std::make_shared<WStyleList>();
  styles->changeDefaults(changesGraphic,
                         WOutlineHandle(std::make_shared<fills::Outline>(usualLine)));
  draft.data().styles = std::move(styles);
  draft.data().colourStyles = std::make_shared<styles::ColourStyles>();
  draft.data().dataFields = std::make_shared<const DataFields>(usualFields());
  Node master = structural(TreeNodeType::page);
  master.flags.master = true;
  auto details = std::make_shared<Details>();
  details->page = std::make_shared<PageData>(paper);
  master.details = details;
  draft.add(std::move(master), Spot::frontOf(masterRoot));

  NodeFlags everywhere;
  everywhere.master = true;
  NodeFlags onScreen = everywhere;
  onScreen.isPrintableItself = false;
  const auto grey = colour::Colour::rgb(128, 128, 128);
  const auto blue = colour::Colour::rgb(0, 0, 255);
  NodeFlags grid = onScreen;
  grid.isVisibleItself = false;
  grid.isLockedItself = true;
  addLayer(draft, {"Grid", grey, grid, PathType::gridLayer});
  addLayer(draft, {"Desktop", blue, everywhere, PathType::desktopLayer});
  const NodeId layer = addLayer(draft, {"Layer 1", colour::Colour::rgb(0, 0, 0), {}});
  NodeFlags guides;
  guides.isPrintableItself = false;
  addLayer(draft, {"Guides", blue, guides, PathType::guidesLayer});

  const NodeId page = addPage(draft, paper);
  draft.data().activePage = page;
  draft.data().activeLayer = layerOnPage(draft.version(), *draft.find(page), layer)->id;
  showHelpLayers(draft);
  (void)draft.settle();
  return {draft.version(), lastId};
}

NodeId addPage(Draft& draft, const PageData& data, const Node* before) {
  Node page = structural(TreeNodeType::page);
  auto details = std::make_shared<Details>();
  details->page = std::make_shared<PageData>(data);
  page.details = std::move(details);
  const NodeId id = draft.add(std::move(page),
                              before ? Spot::directlyInFrontOf(*before) : Spot::backOf(pagesRoot));
  draft.version().masterPage().children.fromBack(
      [&](NodeId layer) { draft.add(layerLike(*draft.find(layer)), Spot::frontOf(id)); });
  return id;
}

void describeLike(Draft& draft, NodeId page, const Node& other) {
  draft.changeDetails(page, [&other](Details& details) {
    details.properties = other.details->properties;
    details.properties.erase(webFileProperty);
  });
}

NodeId addLayer(Draft& draft, const NewLayer& layer, const Spot& spot) {
  Node node = structural(TreeNodeType::layer, layer.kind);
  node.flags = layer.flags;
  auto details = std::make_shared<Details>();
  details->name = layer.name;
  node.details = details;
  const NodeId id = draft.add(std::move(node), spot);
  draft.changeDetails(id, [&](Details& changed) {
    changed.layer = std::make_shared<LayerData>(LayerData{id, layer.colour});
  });
  for (const Node* page : draft.version().pages()) {
    const Node* const beside = layerOnPage(draft.version(), *page, spot.sibling);
    draft.add(layerLike(*draft.find(id)), {page->id, spot.side, beside ? beside->id : noNode});
  }
  return id;
}

NodeId holderOf(const Node& layer) {
  return layer.flags.master ? layer.details->layer->onMasterPage : layer.id;
}

std::vector<const Node*> objectsOfLayer(const Version& version, const Node& layer) {
  std::vector<const Node*> objects;
  const auto add = [&objects](const Node& object) { objects.push_back(&object); };
  version.forEachChild(layer, add);
  if (holderOf(layer) == layer.id) return objects;
  version.forEachChild(*version.find(holderOf(layer)), add);
  std::ranges::stable_sort(objects, {}, &Node::place);
  return objects;
}

bool hasObjectsOnLayer(const Version& version, const Node& layer) {
  return !layer.children.isEmpty() || !version.find(holderOf(layer))->children.isEmpty();
}

NodeId placeInUse(const Version& version) {
  const DocumentData& data = version.data();
  if (data.openContainers.empty()) return holderOf(*version.find(data.activeLayer));
  const Node& container = *version.find(data.openContainers.back());
  const Node* const state = stateOf(version, container, shownStateOf(container));
  return state ? state->id : container.children.front();
}

Outcome<NodeId> placeOfNewObjects(const Version& version) {
  const NodeId place = placeInUse(version);
  // A container that is being edited may lie on another layer than the active one.
  const Node* const layer = layerInUse(version, *version.find(place));
  if (com::MacrosTurn::now() || !layer ||
      isFree(version, *layer, {Bar::hiddenLayer, Bar::lockedLayer}))
    return place;
  return Result::failure(
      filled(loadString(layer->flags.isLockedItself ? texts::operationActiveLocked
                                                    : texts::operationActiveHidden),
             {layer->name()}));
}

bool isOrdinaryLayer(const Node& layer) {
  return layer.treeNodeType == TreeNodeType::layer && layer.pathType == PathType::none;
}

const Node* layerNamed(const Version& version, const Node& page, std::string_view name) {
  const Node* found = nullptr;
  version.forEachChild(page, [&](const Node& layer) {
    if (layer.name() == name) found = &layer;
  });
  return found;
}

std::string freeLayerName(const Version& version, std::string_view name) {
  std::string free(name);
  for (int number = 2; layerNamed(version, version.masterPage(), free); ++number) {
    free = std::string(name) + " " + std::to_string(number);
  }
  return free;
}

std::string GetUniqueLayerName(const Version& version) {
  for (int number = 2;; ++number) {
    std::string name = filled(loadString(texts::operationLayerName), {std::to_string(number)});
    if (!layerNamed(version, version.masterPage(), name)) return name;
  }
}

Result checkLayerName(const Version& version, const Node& layer, std::string_view name) {
  if (trimmed(name).empty()) return refused(texts::operationLayerWithoutName);
  const Node* other = layerNamed(version, version.masterPage(), name);
  return other && other->id != layer.details->layer->onMasterPage
             ? refused(texts::operationLayerNameTaken)
             : Result();
}

std::vector<NodeId> nodesOfLayer(const Version& version, const Node& layer) {
  const NodeId onMasterPage = layer.details->layer->onMasterPage;
  std::vector<NodeId> nodes = {onMasterPage};
  for (const Node* page : version.pages()) {
    if (const Node* here = layerOnPage(version, *page, onMasterPage)) nodes.push_back(here->id);
  }
  return nodes;
}

const Node* layerOnPage(const Version& version, const Node& page, NodeId onMasterPage) {
  const Node* found = nullptr;
  version.forEachChild(page, [&](const Node& layer) {
    if (layer.details->layer->onMasterPage == onMasterPage) found = &layer;
  });
  return found;
}

}  // namespace document
