// Drawings put together from nodes that come from outside: every rule that the rest of the program
// relies on is checked here.
#include <algorithm>

#include "document/DocumentData.h"
#include "document/Draft.h"
#include "document/LayerData.h"

namespace document {

namespace {

TreeNodeType typeOfRoot(NodeId id) {
  switch (id) {
    case pagesRoot:
    case masterRoot:
      return TreeNodeType::pageHolder;
    case symbolRoot:
      return TreeNodeType::root;
    case selector:
      return TreeNodeType::group;
    default:
      return TreeNodeType::none;
  }
}

bool hasPlaceIn(const Node& node, const Node& parent) {
  switch (parent.treeNodeType) {
    case TreeNodeType::pageHolder:
      return node.treeNodeType == TreeNodeType::page && node.details && node.details->page &&
             (parent.id == masterRoot) == (node.id == masterPage);
    case TreeNodeType::page:
      return node.treeNodeType == TreeNodeType::layer && node.details && node.details->layer;
    case TreeNodeType::object:
      // What lies inside a container.
      return node.treeNodeType == TreeNodeType::group && parent.children.isEmpty();
    default:
      return parent.id != selector && !isStructural(node.treeNodeType) &&
             node.treeNodeType != TreeNodeType::none;
  }
}

/// Every page has a node for each layer of the master page, in the same order.
bool hasAllLayers(const Version& version, const Node& page) {
  std::vector<NodeId> layers;
  version.masterPage().children.fromBack([&](NodeId id) { layers.push_back(id); });
  std::vector<NodeId> here;
  version.forEachChild(
      page, [&](const Node& layer) { here.push_back(layer.details->layer->onMasterPage); });
  return !layers.empty() && here == layers;
}

}  // namespace

bool Draft::restore(std::vector<Node> nodes) {
  constexpr std::uint64_t firstPlace = std::uint64_t(1) << 62;
  constexpr std::uint64_t roomBetween = std::uint64_t(1) << 32;
  std::vector<NodeId> linked;
  for (Node& node : nodes) {
    if (node.id == noNode || find(node.id)) return false;
    const TreeNodeType root = typeOfRoot(node.id);
    const bool isRoot = root != TreeNodeType::none;
    if (isRoot ? node.parent != noNode || node.treeNodeType != root : !find(node.parent)) {
      return false;
    }
    if (!isRoot && !hasPlaceIn(node, *find(node.parent))) return false;
    node.children = {};
    node.places = {};
    measure(node);
    if (!isRoot) {
      bool wasOwn = false;
      auto& siblings = now_.nodes_.edit(node.parent, wasOwn).children.tree();
      node.place = siblings.isEmpty() ? firstPlace : siblings.last().place + roomBetween;
      siblings.insert({node.place, node.id});
    }
    if (node.details && !node.details->links.isEmpty()) linked.push_back(node.id);
    lastId_ = std::max(lastId_, node.id);
    now_.nodes_.put(makeShared<Node>(std::move(node)));
  }
  for (const NodeId id : {pagesRoot, masterRoot, symbolRoot, selector, masterPage}) {
    if (!find(id)) return false;
  }
  const auto pages = now_.pages();
  if (pages.empty() || !hasAllLayers(now_, now_.masterPage())) return false;
  for (const Node* page : pages) {
    if (!hasAllLayers(now_, *page)) return false;
  }

  // Followers are found anew, so that links hold in both directions whatever the file says.
  for (const NodeId id : linked) {
    changeDetails(id, [](Details& details) { details.links.followers.clear(); });
  }
  for (const NodeId id : linked) {
    std::vector<Link> links = find(id)->details->links.to;
    changeDetails(id, [](Details& details) { details.links.to.clear(); });
    for (Link& link : links) {
      if (!find(link.node)) link.node = noNode;
    }
    link(id, std::move(links));
  }
  if (const Node* page = find(data().activePage);
      !page || page->treeNodeType != TreeNodeType::page) {
    data().activePage = pages.front()->id;
  }
  const Node* layer = find(data().activeLayer);
  if (!layer || layer->parent != data().activePage) {
    data().activeLayer = find(data().activePage)->children.front();
  }
  settlePlaces();
  stale_.clear();
  return !isOutOfRange_;
}

}  // namespace document
