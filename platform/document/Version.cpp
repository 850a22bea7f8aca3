#include "document/Version.h"

#include <algorithm>
#include <optional>

#include "document/DocumentData.h"
#include "document/LayerData.h"
#include "document/Measure.h"
#include "document/ShownTimes.h"
#include "document/preferences/WPrefsDoc.h"

namespace document {

bool Version::isSameAs(const Version& other) const {
  if (!nodes_.isSameAs(other.nodes_) || !data_ != !other.data_) return false;
  if (preferences_ != other.preferences_) {
    WPrefsDoc elsewhere = other.preferences();
    elsewhere.SetDrawingPlane(preferences().GetDrawingPlane());
    if (!(preferences() == elsewhere)) return false;
  }
  if (data_ == other.data_) return true;
  DocumentData elsewhere = *other.data_;
  elsewhere.activePage = data_->activePage;
  elsewhere.activeLayer = data_->activeLayer;
  elsewhere.shownFrames = data_->shownFrames;
  elsewhere.pageOfFrame = data_->pageOfFrame;
  // Other nodes would have been found above.
  elsewhere.timeLineEnds = data_->timeLineEnds;
  elsewhere.widestWrap = data_->widestWrap;
  return *data_ == elsewhere;
}

bool Version::showsSameAs(const Version& other) const {
  return nodes_.isSameAs(other.nodes_) && *data_ == *other.data_;
}

Version Version::toKeep() const {
  Version kept = *this;
  kept.data_ = std::make_shared<DocumentData>(*data_);
  return kept;
}

std::vector<const Node*> Version::pages() const {
  std::vector<const Node*> pages;
  find(pagesRoot)->children.fromFront([&](NodeId id) { pages.push_back(find(id)); });
  return pages;
}

const Node* Version::pageOf(const Node& node) const {
  const Node* page = &node;
  while (page && page->treeNodeType != TreeNodeType::page) page = parent(*page);
  return page;
}

const Node* Version::pageShowing(const Node& node) const {
  const Node* const page = pageOf(node);
  return page && page->flags.master ? find(data().activePage) : page;
}

const Node* Version::layerOf(const Node& node) const {
  const Node* layer = &node;
  while (layer && layer->treeNodeType != TreeNodeType::layer) layer = parent(*layer);
  return layer;
}

const Extent& Version::extent(const Node& node) const {
  if (const Extent* known = node.extent.get()) return *known;
  Extent extent;
  forEachChild(node, [&](const Node& child) {
    const Extent& own = this->extent(child);
    // A group is as large as its objects, and these are so without their shadows.
    if (child.pathType != PathType::dropShadow) extent.shape.include(boxAmongOthers(*this, child));
    extent.painted.include(own.painted);
  });
  return node.extent.offer(extent);
}

namespace {

/// An object with the places that decide in most cases what it lies in front of: that of its layer
/// and that of the outermost node it belongs to.
struct Layered {
  std::uint64_t layer = 0;
  std::uint64_t outermost = 0;
  const Node* node = nullptr;
};

/// Finds the objects of pages and sorts them by their stacking order.
class Gathering {
 public:
  explicit Gathering(const Version& version) : version_(version) {}

  /// `isSeen(object)` is asked of each object, and `placeOf(layer)` answers the place of a layer,
  /// or nothing when its objects are left out.
  template <class IsSeen, class PlaceOf>
  void add(const Node& page, const Rect& area, IsSeen&& isSeen, PlaceOf&& placeOf) {
    std::vector<NodeId> ids;
    page.places.find(area, ids);
    found_.reserve(found_.size() + ids.size());
    // They lie all over the memory: all are fetched before the first is looked at.
    std::vector<const Node*> objects;
    objects.reserve(ids.size());
    for (const NodeId id : ids) {
      objects.push_back(version_.find(id));
      __builtin_prefetch(objects.back());
    }
    for (const Node* const each : objects) {
      Layered object{0, 0, each};
      const Node* node = object.node;
      while (node && !isStructural(node->treeNodeType)) {
        object.outermost = node->place;
        node = version_.parent(*node);
      }
      if (!node || !isSeen(*object.node)) continue;
      if (const std::optional<std::uint64_t> place = placeOf(*node)) {
        object.layer = *place;
        found_.push_back(object);
      }
    }
  }

  std::vector<const Node*> sorted() {
    std::sort(found_.begin(), found_.end(), [&](const Layered& a, const Layered& b) {
      if (a.layer != b.layer) return a.layer < b.layer;
      if (a.outermost != b.outermost) return a.outermost < b.outermost;
      return version_.isBehind(*a.node, *b.node);
    });
    std::vector<const Node*> objects;
    objects.reserve(found_.size());
    for (const auto& object : found_) objects.push_back(object.node);
    return objects;
  }

 private:
  const Version& version_;
  std::vector<Layered> found_;
};

using Place = std::optional<std::uint64_t>;

}  // namespace

std::vector<const Node*> Version::objectsIn(const Node& page, const Rect& area) const {
  Gathering gathering(*this);
  gathering.add(
      page, area, [](const Node&) { return true; },
      [](const Node& layer) { return Place(layer.place); });
  return gathering.sorted();
}

template <class IsSeen>
std::vector<const Node*> Version::gathered(const Node& page, const Rect& area,
                                           IsSeen&& isSeen) const {
  Gathering gathering(*this);
  gathering.add(page, area, isSeen, [](const Node& layer) {
    return layer.flags.isVisibleItself ? Place(layer.place) : std::nullopt;
  });
  if (page.id == document::masterPage) return gathering.sorted();

  std::vector<std::pair<NodeId, std::uint64_t>> masterLayers;
  forEachChild(page, [&](const Node& layer) {
    if (layer.flags.master && layer.flags.isVisibleItself) {
      masterLayers.emplace_back(layer.details->layer->onMasterPage, layer.place);
    }
  });
  gathering.add(masterPage(), area, isSeen, [&](const Node& layer) {
    const auto shown =
        std::ranges::find(masterLayers, layer.id, &std::pair<NodeId, std::uint64_t>::first);
    return shown != masterLayers.end() ? Place(shown->second) : std::nullopt;
  });
  return gathering.sorted();
}

std::vector<const Node*> Version::drawn(const Node& page, const Rect& area) const {
  return gathered(page, area, [this](const Node& object) { return isObjectVisible(object); });
}

std::vector<const Node*> Version::drawnBeside(const Node& page, const Rect& area) const {
  const ShownFrames& shown = data().shownFrames;
  if (!shown.hasOnionSkin() || !data().timeLineEnds) return {};
  return gathered(page, area, [&](const Node& object) {
    if (isObjectVisible(object)) return false;
    for (const Node* node = &object; node && !isStructural(node->treeNodeType);
         node = parent(*node)) {
      if (!node->flags.isVisibleItself) return false;
    }
    return isSeenIn(*this, object, shown.all());
  });
}

bool Version::isShown(const Node& node) const {
  if (!node.flags.isVisibleItself) return false;
  if (!data_->timeLineEnds) return true;
  const auto timeLine = timeLineOf(node);
  return !timeLine || timeLine->isSeenIn(frameWithin(*this, node, data_->shownFrames.active));
}

bool Version::isObjectVisible(const Node& object) const {
  for (const Node* node = &object; node && !isStructural(node->treeNodeType);
       node = parent(*node)) {
    if (!isShown(*node)) return false;
  }
  return true;
}

Version Version::atFrame(int frame) const {
  Version other = *this;
  auto data = std::make_shared<DocumentData>(*data_);
  data->shownFrames = {frame};
  other.data_ = std::move(data);
  return other;
}

Version Version::atPage(const Node& page) const {
  if (page.id == data_->activePage) return *this;
  Version other = *this;
  auto data = std::make_shared<DocumentData>(*data_);
  data->activePage = page.id;
  // Containers are only ever open on the active page.
  data->openContainers.clear();
  chooseActiveLayer(*this, *data);
  other.data_ = std::move(data);
  return other;
}

bool Version::isVisible(const Node& node) const {
  for (const Node* n = &node; n && n->treeNodeType != TreeNodeType::page; n = parent(*n)) {
    if (!isShown(*n)) return false;
  }
  return true;
}

bool Version::isWithin(const Node& node, NodeId other) const {
  const Node* around = &node;
  while (around && around->id != other) around = parent(*around);
  return around;
}

bool Version::isBehind(const Node& a, const Node& b) const {
  const auto depth = [&](const Node* node) {
    int levels = 0;
    while ((node = parent(*node))) ++levels;
    return levels;
  };
  const Node* first = &a;
  const Node* second = &b;
  int difference = depth(first) - depth(second);
  const bool firstIsBelow = difference > 0;
  for (; difference > 0; --difference) first = parent(*first);
  for (; difference < 0; ++difference) second = parent(*second);
  // What a node contains is painted after it.
  if (first == second) return !firstIsBelow && &a != &b;
  while (first->parent != second->parent) {
    if (first->treeNodeType == TreeNodeType::layer) {
      // What all pages share lies elsewhere in the tree, on layers in the same order.
      const auto numberOf = [&](const Node& layer) {
        return parent(layer)->children.tree().indexOf(layer.place);
      };
      const std::size_t number = numberOf(*first), other = numberOf(*second);
      if (number != other) return number < other;
    }
    first = parent(*first);
    second = parent(*second);
  }
  return first->place < second->place;
}

namespace {

bool holdsContents(const Version& version, NodeId container) {
  const Node* node = version.find(container);
  return node && !node->children.isEmpty();
}

/// The one on which a container is open; null when that leaves the choice.
const Node* pageOfOpenContainer(const Version& version, const DocumentData& data) {
  const Node* const container =
      data.openContainers.empty() ? nullptr : version.find(data.openContainers.front());
  const Node* const page = container ? version.pageOf(*container) : nullptr;
  return page && page->parent == pagesRoot ? page : nullptr;
}

}  // namespace

bool hasActiveLayer(const Version& version, const DocumentData& data) {
  const Node* page = version.find(data.activePage);
  const Node* layer = version.find(data.activeLayer);
  if (!page || page->parent != pagesRoot || !layer || layer->parent != page->id ||
      !std::ranges::all_of(data.openContainers,
                           [&](NodeId id) { return holdsContents(version, id); })) {
    return false;
  }
  const Node* const inside = pageOfOpenContainer(version, data);
  return !inside || inside == page;
}

void chooseActiveLayer(const Version& version, DocumentData& data) {
  if (hasActiveLayer(version, data)) return;
  std::erase_if(data.openContainers, [&](NodeId id) { return !holdsContents(version, id); });
  const Node* page = pageOfOpenContainer(version, data);
  if (!page) page = version.find(data.activePage);
  if (!page || page->parent != pagesRoot) page = version.pages().front();
  data.activePage = page->id;
  const Node* left = version.find(data.activeLayer);
  const NodeId same = left && left->treeNodeType == TreeNodeType::layer
                          ? left->details->layer->onMasterPage
                          : noNode;
  // Who has drawn something for all pages goes on with what is on the next page alone: on the layer
  // right behind, where he was before he made one for all pages. Best is one where he can draw.
  const auto isShared = [](const Node& layer) {
    return layer.pathType == PathType::none && layer.flags.master;
  };
  int best = -1;
  bool isPassed = false;
  version.forEachChild(*page, [&](const Node& layer) {
    const bool isSame = layer.details->layer->onMasterPage == same;
    const bool isOpen = layer.flags.isVisibleItself && !layer.flags.isLockedItself;
    const int fitness = isShared(layer)                    ? int(isSame)
                        : isSame                           ? 4
                        : layer.pathType == PathType::none ? 2 + int(isOpen)
                                                           : -1;
    const bool isFitter = fitness > best || (fitness == best && !isPassed);
    isPassed = isPassed || isSame;
    if (!isFitter) return;
    best = fitness;
    data.activeLayer = layer.id;
  });
}

std::vector<Change> diff(const Version& a, const Version& b) {
  std::vector<Change> changes;
  NodeTable::compare(a.nodes_, b.nodes_, [&](const Node* before, const Node* after) {
    changes.push_back({before, after});
  });
  return changes;
}

}  // namespace document
