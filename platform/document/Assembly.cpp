#include "document/Assembly.h"

#include <algorithm>
#include <atomic>
#include <map>
#include <set>
#include <unordered_map>

#include "base/Threads.h"
#include "document/DataFields.h"
#include "document/LayerData.h"
#include "document/Measure.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "styles/ColourStyles.h"
#include "styles/WStyleList.h"

namespace document {

/// Builds the version in which the nodes lie.
class Assembly {
 public:
  explicit Assembly(NodeId lastId) : lastId_(lastId) {}

  std::optional<Drawing> run(const std::vector<Shared<Node>>& nodes, DocumentData data,
                             const WPrefsDoc& preferences) {
    // Room for numbers to come.
    if (lastId_ >> 60 != 0 || !measureAll(nodes)) return std::nullopt;
    for (const auto& node : nodes) {
      if (!add(node)) return std::nullopt;
    }
    if (!isWhole()) return std::nullopt;
    // A few are done before a thread has started.
    const unsigned threads = nodes.size() < 1000 ? 1 : 2;
    parallelFor(
        2, [this](std::size_t i) { i == 0 ? placeObjects() : orderChildren(); }, threads);
    mendFrames(texts_);
    joinLinks();
    chooseActiveLayer(version_, data);
    if (!data.styles) data.styles = std::make_shared<WStyleList>();
    if (!data.colourStyles) data.colourStyles = std::make_shared<styles::ColourStyles>();
    if (!data.dataFields) data.dataFields = std::make_shared<const DataFields>(usualFields());
    data.widestWrap = widestWrap_;
    data.timeLineEnds = ends_.empty() ? nullptr : std::make_shared<const TimeLineEnds>(ends_);
    version_.data_ = std::make_shared<const DocumentData>(std::move(data));
    version_.preferences_ = std::make_shared<const WPrefsDoc>(preferences);
    return Drawing{version_, lastId_};
  }

 private:
  static constexpr std::uint64_t firstPlace = std::uint64_t(1) << 63;
  static constexpr std::uint64_t roomBetween = std::uint64_t(1) << 32;

  /// A node and all directly below it.
  struct Family {
    Node* parent = nullptr;
    int depth = 0;
    NodeId page = noNode;
    std::vector<Child> children;
  };

  static bool measureAll(const std::vector<Shared<Node>>& nodes) {
    constexpr std::size_t atOnce = 1024;
    std::atomic<bool> isInRange = true;
    parallelFor((nodes.size() + atOnce - 1) / atOnce, [&](std::size_t i) {
      const std::size_t end = std::min(nodes.size(), (i + 1) * atOnce);
      for (std::size_t k = i * atOnce; k < end; ++k) {
        if (nodes[k]->treeNodeType != TreeNodeType::object) continue;
        Extent extent;
        if (!measure(*nodes[k], extent)) isInRange = false;
        nodes[k]->extent.set(extent);
      }
    });
    return isInRange;
  }

  bool add(const Shared<Node>& node) {
    if (node->id == noNode || node->id > lastId_ || version_.find(node->id)) return false;
    if (node->id <= selector) {
      if (node->parent != noNode || node->treeNodeType != typeOfTop(node->id)) return false;
    } else {
      Family* family = familyOf(node->parent);
      if (!family || family->depth > deepestNesting || !canHold(*family, *node)) {
        return false;
      }
      node->place = firstPlace + family->children.size() * roomBetween;
      family->children.push_back({node->place, node->id});
      if (isPlaced(*node)) {
        placed_[family->page].push_back(node.get());
      }
    }
    if (node->details && !node->details->links.isEmpty()) linked_.push_back(node.get());
    if (node->details && node->details->layout) texts_.push_back(node.get());
    if (node->details) countEnd(ends_, *node, 1);
    if (node->details && node->details->wrap)
      widestWrap_ = std::max({widestWrap_, node->details->wrap->offset, 1});
    version_.nodes_.put(node);
    return true;
  }

  static TreeNodeType typeOfTop(NodeId id) {
    if (id == selector) return TreeNodeType::group;
    return id == symbolRoot ? TreeNodeType::root : TreeNodeType::pageHolder;
  }

  static bool canHold(const Family& family, const Node& node) {
    const Node& parent = *family.parent;
    switch (node.treeNodeType) {
      case TreeNodeType::page:
        return parent.id == (node.id == masterPage ? masterRoot : pagesRoot) && node.details &&
               node.details->page;
      case TreeNodeType::layer:
        return parent.treeNodeType == TreeNodeType::page && node.details && node.details->layer;
      case TreeNodeType::object:
      case TreeNodeType::group:
      case TreeNodeType::linkGroup:
      case TreeNodeType::symbolInstance:
        if (parent.treeNodeType == TreeNodeType::object) {
          // What lies inside a container.
          return node.treeNodeType == TreeNodeType::group && family.children.empty();
        }
        return parent.id == symbolRoot || parent.treeNodeType == TreeNodeType::layer ||
               (!isStructural(parent.treeNodeType) && parent.id != selector);
      default:
        return false;
    }
  }

  /// Null for a parent that has not come.
  Family* familyOf(NodeId parent) {
    if (last_ && last_->parent->id == parent) return last_;
    const auto [found, isNew] = families_.try_emplace(parent);
    Family& family = found->second;
    if (isNew) {
      const Node* node = version_.find(parent);
      if (!node) {
        families_.erase(found);
        return nullptr;
      }
      // Nobody but this assembly has the node yet.
      family.parent = const_cast<Node*>(node);
      const auto above = families_.find(node->parent);
      if (above != families_.end()) {
        family.depth = above->second.depth + 1;
        family.page = above->second.page;
      }
      if (node->treeNodeType == TreeNodeType::page) family.page = parent;
    }
    return last_ = &family;
  }

  bool isWhole() const {
    for (NodeId id = pagesRoot; id <= masterPage; ++id) {
      if (!version_.find(id)) return false;
    }
    if (version_.masterPage().treeNodeType != TreeNodeType::page) return false;
    const auto pages = families_.find(pagesRoot);
    return pages != families_.end() && hasAllLayers(masterPage) &&
           std::ranges::all_of(pages->second.children,
                               [&](Child page) { return hasAllLayers(page.id); });
  }

  /// Every page has a node for each layer of the master page, in the same order.
  bool hasAllLayers(NodeId page) const {
    const auto here = families_.find(page);
    const auto all = families_.find(masterPage);
    if (here == families_.end() || all == families_.end()) return false;
    const auto isNodeOf = [&](Child layer, Child onMasterPage) {
      return version_.find(layer.id)->details->layer->onMasterPage == onMasterPage.id;
    };
    return std::ranges::equal(here->second.children, all->second.children, isNodeOf);
  }

  /// Links hold in both directions, whatever the nodes say.
  void joinLinks() {
    const auto edit = [&](NodeId id, auto change) {
      bool wasOwn = false;
      Node& node = version_.nodes_.edit(id, wasOwn);
      auto details =
          node.details ? std::make_shared<Details>(*node.details) : std::make_shared<Details>();
      change(details->links);
      node.details = std::move(details);
    };
    std::map<NodeId, std::set<NodeId>> followers;
    for (const Node* node : linked_) {
      edit(node->id, [&](Links& links) {
        links.followers.clear();
        for (Link& link : links.to) {
          if (!version_.find(link.node)) link.node = noNode;
          if (link.node != noNode) followers[link.node].insert(node->id);
        }
      });
    }
    for (const auto& [id, all] : followers) {
      edit(id, [&](Links& links) { links.followers.assign(all.begin(), all.end()); });
    }
  }

  void orderChildren() {
    for (auto& [id, family] : families_)
      family.parent->children.tree() = SortedTree<Child>(family.children);
  }

  void placeObjects() {
    std::vector<const std::pair<const NodeId, std::vector<const Node*>>*> pages;
    for (const auto& page : placed_) {
      if (page.first != noNode) pages.push_back(&page);
    }
    parallelFor(pages.size(), [&](std::size_t i) {
      const auto& [page, objects] = *pages[i];
      std::vector<Placed> gone, come;
      come.reserve(objects.size());
      for (const Node* object : objects)
        come.emplace_back(object->id, object->extent.get()->painted);
      families_.at(page).parent->places.update(gone, come);
    });
  }

  NodeId lastId_;
  Version version_;
  std::unordered_map<NodeId, Family> families_;
  Family* last_ = nullptr;
  std::unordered_map<NodeId, std::vector<const Node*>> placed_;
  std::vector<const Node*> linked_;
  std::vector<Node*> texts_;
  TimeLineEnds ends_;
  std::int32_t widestWrap_ = 0;
};

std::optional<Drawing> assemble(const std::vector<Shared<Node>>& nodes, DocumentData data,
                                NodeId lastId, const WPrefsDoc& preferences) {
  return Assembly(lastId).run(nodes, std::move(data), preferences);
}

}  // namespace document
