/*
 * Puts pages of another drawing into a draft, the first on the active page and the others on new
 * pages behind it. Pages and layers are prepared first; then putInto notes in `parents` where each
 * object goes, brings all of them over in one call, and only then scales and places them. Objects
 * either go on layers like their own or, from two on a page, into a group. What several pages
 * share is copied in a second draft of the foreign drawing, so that each page gets its own.
 */
#include "filters/exchange/Incoming.h"

#include <algorithm>
#include <functional>
#include <map>
#include <optional>
#include <unordered_map>

#include "document/DocumentData.h"
#include "document/FacingPages.h"
#include "document/Insertion.h"
#include "document/LayerData.h"
#include "document/LinkPlaces.h"
#include "document/PageTree.h"
#include "document/Reach.h"
#include "document/Within.h"
#include "document/operations/Properties.h"
#include "document/operations/TimeLines.h"
#include "document/operations/shapes/Ties.h"
#include "names/texts/exchange.h"

namespace filters {

namespace {

using document::Draft;
using document::Node;
using document::NodeId;
using document::Spot;
using document::Version;

/// The layers of a page that show something, the hindmost first; guidelines are no part of the
/// picture.
std::vector<const Node*> usedLayersOf(const Version& version, NodeId page) {
  std::vector<const Node*> layers;
  version.forEachChild(*version.find(page), [&](const Node& layer) {
    if (layer.pathType != document::PathType::guidesLayer && hasObjectsOnLayer(version, layer))
      layers.push_back(&layer);
  });
  return layers;
}

/// Finds or makes the layers on which those of another drawing go on, in their order.
class LayersByName {
 public:
  // Goes from the front to the back over all pages that come, because a new layer is put directly
  // behind the hindmost known so far. Pages with fewer than two used layers are left out; putInto
  // does not ask for theirs.
  LayersByName(Draft& draft, const Incoming& incoming) : draft_(draft) {
    std::map<std::uint64_t, const Node*, std::greater<>> frontmostFirst;
    for (const NodeId page : incoming.pages) {
      const std::vector<const Node*> layers = usedLayersOf(incoming.drawing, page);
      if (layers.size() < 2) continue;
      for (const Node* const layer : layers)
        frontmostFirst.emplace(document::heightOfLayer(incoming.drawing, *layer), layer);
    }
    for (const auto& [height, foreign] : frontmostFirst) {
      const NodeId here = findOrAdd(*foreign);
      // Kept by the foreign name, as the layer here may have had to take another.
      known_[foreign->name()] = here;
      if (!hindmost_ || draft.find(here)->place < draft.find(hindmost_)->place) hindmost_ = here;
    }
  }

  // Throws for a name that the constructor has not met, so it may be asked only about pages with
  // two or more used layers.
  NodeId holderFor(const Node& foreign, NodeId page) const {
    return document::holderOf(
        *document::layerOnPage(draft_.version(), *draft_.find(page), known_.at(foreign.name())));
  }

 private:
  NodeId findOrAdd(const Node& foreign) {
    const Version& version = draft_.version();
    const Node* same =
        document::layerNamed(version, *version.find(version.data().activePage), foreign.name());
    // A layer of the same name serves only if it is unlocked, no master layer, and shown and
    // printed like the foreign one. Otherwise a new one is made under a free name, so that what
    // was hidden stays hidden.
    if (same && document::isOrdinaryLayer(*same) && !same->flags.isLockedItself &&
        !same->flags.master && same->flags.isVisibleItself == foreign.flags.isVisibleItself &&
        same->flags.isPrintableItself == foreign.flags.isPrintableItself) {
      return same->details->layer->onMasterPage;
    }
    // Layers come from the back to the front, so the last ordinary one is the frontmost. It
    // matters only while none is known: of A above B, both new, A goes in front of everything and
    // B directly behind A.
    const Node* frontmost = nullptr;
    version.forEachChild(version.masterPage(), [&](const Node& layer) {
      if (document::isOrdinaryLayer(layer)) frontmost = &layer;
    });
    document::NodeFlags flags;
    flags.isVisibleItself = foreign.flags.isVisibleItself;
    flags.isPrintableItself = foreign.flags.isPrintableItself;
    return document::addLayer(
        draft_,
        {document::freeLayerName(version, foreign.name()), foreign.details->layer->colour, flags},
        hindmost_ ? Spot::directlyBehind(*version.find(hindmost_))
                  : Spot::directlyInFrontOf(*frontmost));
  }

  Draft& draft_;
  std::map<std::string, NodeId> known_;
  /// Of those that are known.
  NodeId hindmost_ = document::noNode;
};

/// The active page, and new ones behind it for all but the first of those that come.
std::vector<NodeId> pagesFor(const Incoming& incoming, Draft& draft) {
  std::vector<NodeId> pages{draft.version().data().activePage};
  const std::vector<const Node*> all = draft.version().pages();
  const auto behind = std::ranges::find(all, pages.front(), &Node::id) + 1;
  // The following page is remembered by its id, as the draft changes with each page added. New
  // pages go before it and so keep their order: three that come onto the second of three pages
  // fill that one and two new ones ahead of the old third.
  const NodeId next = behind == all.end() ? document::noNode : (*behind)->id;
  for (std::size_t i = 1; i < incoming.pages.size(); ++i) {
    const Node& page = *incoming.drawing.find(incoming.pages[i]);
    document::PageData paper = *page.details->page;
    // Judged by the size that new pages have here, whatever the other drawing said.
    paper.hasOwnSize = paper.area() != draft.version().data().newPage.area();
    pages.push_back(document::addPage(draft, paper, draft.find(next)));
    draft.changeDetails(pages.back(),
                        [&](document::Details& details) { details.name = page.name(); });
    describeLike(draft, pages.back(), page);
  }
  return pages;
}

/// The layer on which things that bring none go on each of several pages, by its node on the master
/// page: the one in use, or else one that does not show everything on all pages.
NodeId layerOfSeveralPages(Draft& draft) {
  const auto isOwn = [](const Node& layer) {
    return document::isOrdinaryLayer(layer) && !layer.flags.master && !layer.flags.isLockedItself &&
           layer.flags.isVisibleItself;
  };
  const Version& version = draft.version();
  // The layer in use comes first, then the one that would be chosen elsewhere, then the frontmost
  // that fits on the active page, and at last a new one.
  const Node& active = *version.find(version.data().activeLayer);
  if (isOwn(active)) return active.details->layer->onMasterPage;
  // Where the user would come to on another page.
  document::DocumentData elsewhere = version.data();
  // Only this copy of the data changes; the draft keeps its active layer.
  elsewhere.activeLayer = active.details->layer->onMasterPage;
  chooseActiveLayer(version, elsewhere);
  const Node& next = *version.find(elsewhere.activeLayer);
  if (isOwn(next)) return next.details->layer->onMasterPage;
  NodeId own = document::noNode;
  version.forEachChild(*version.find(version.data().activePage), [&](const Node& layer) {
    if (isOwn(layer)) own = layer.details->layer->onMasterPage;
  });
  if (own != document::noNode) return own;
  return document::addLayer(draft, {.name = document::GetUniqueLayerName(version),
                                    .colour = active.details->layer->colour,
                                    .flags = {}});
}

/// What lies on a page and is tied to things that all pages share holds on to its own copies of
/// these from now on.
void holdOnToCopies(Draft& draft, NodeId page, const std::vector<NodeId>& shared,
                    const std::vector<NodeId>& copies) {
  // Followers are looked up in this snapshot while the draft changes. Their links are read from
  // the draft, as an earlier turn may have changed another link of the same follower.
  const Version version = draft.version();
  const auto allIn = [&](const std::vector<NodeId>& nodes) {
    std::vector<const Node*> all;
    for (const NodeId id : nodes)
      forEachWithin(version, *version.find(id), [&](const Node& each) { all.push_back(&each); });
    return all;
  };
  // Both walks meet the same things in the same order, so equal places hold an original and its
  // copy. That needs `copies` to be in the order of `shared`.
  const std::vector<const Node*> originals = allIn(shared), own = allIn(copies);
  for (std::size_t i = 0; i < originals.size(); ++i) {
    if (!originals[i]->details) continue;
    for (const NodeId id : originals[i]->details->links.followers) {
      const Node& follower = *draft.find(id);
      const Node* const there = version.pageOf(follower);
      if (!there || there->id != page) continue;
      std::vector<document::Link> links = follower.details->links.to;
      for (document::Link& link : links)
        if (link.node == originals[i]->id && isTie(follower, link)) link.node = own[i]->id;
      draft.link(id, std::move(links));
    }
  }
}

NodeId addGroup(Draft& draft, const std::string& name, NodeId parent) {
  Node group;
  group.treeNodeType = document::TreeNodeType::group;
  auto details = std::make_shared<document::Details>();
  details->name = name;
  group.details = std::move(details);
  return draft.add(std::move(group), Spot::frontOf(parent));
}

bool isGroupOfObjects(const Version& version, const Node& node) {
  bool isOne = node.treeNodeType == document::TreeNodeType::group;
  // One member that is a group itself is enough for a no, so of nested groups only the innermost
  // count.
  version.forEachChild(node, [&](const Node& member) {
    isOne &= member.treeNodeType == document::TreeNodeType::object;
  });
  return isOne;
}

// Curves go by showsBodies, groups by isModel, so one may be marked without the other.
void markBodies(Draft& draft, const std::vector<NodeId>& objects, const Incoming& incoming) {
  const Version version = draft.version();
  for (const Node* const each : everythingIn(version, objects)) {
    const bool isLine = each->pathType == document::PathType::curve;
    if (isLine ? incoming.showsBodies : incoming.isModel && isGroupOfObjects(version, *each))
      draft.change(each->id, [](Node& part) { part.flags.showsBody = true; });
  }
}

}  // namespace

// The first page alone counts, as its objects are the only ones that putInto moves by `toPlace`.
// The box is scaled about the origin like them.
Rect Incoming::box() const {
  Rect box;
  for (const Node* layer : usedLayersOf(drawing, pages.front())) {
    if (!layer->flags.isVisibleItself) continue;
    for (const Node* const object : objectsOfLayer(drawing, *layer))
      box.include(drawing.box(*object));
  }
  return Matrix::scaling(scale, scale).mapBox(box);
}

bool Incoming::losesHiddenObjects() const {
  return !keepsLayers && std::ranges::any_of(pages, [this](NodeId page) {
    return std::ranges::any_of(usedLayersOf(drawing, page),
                               [](const Node* layer) { return !layer->flags.isVisibleItself; });
  });
}

// Returns what came onto the first page: its objects, or the group that holds them. Both failures
// come before the first change to the draft.
Outcome<std::vector<NodeId>> Incoming::putInto(Draft& draft, const Matrix& toPlace) const {
  const auto here = document::placeOfNewObjects(draft.version());
  if (!here) return here.result();
  // One page fewer is added than come, as the first uses the active page.
  if (draft.version().pages().size() + pages.size() - 1 > document::mostPages)
    return Result::failure(texts::importTooManyPages);
  const Version before = draft.version();
  document::takeStyles(draft, drawing);
  const std::vector<NodeId> targets = pagesFor(*this, draft);
  const bool mayAddLayers = keepsLayers && draft.version().data().openContainers.empty();
  std::optional<LayersByName> layersByName;
  if (mayAddLayers) layersByName.emplace(draft, *this);

  // Here, what all pages share lies once more for each page behind the first.
  Draft apart(drawing);
  // All are copied at once, so that a text that runs through several pages stays one.
  std::vector<NodeId> objects;
  // The keys tell which objects have a place already, the values which node will hold them.
  std::unordered_map<NodeId, NodeId> parents;
  std::size_t onFirstPage = 0;
  NodeId ownLayer = document::noNode;
  const auto placeOn = [&](NodeId page) {
    // What is in a container stays there, as far as it is on its page.
    const bool isHere = page == targets.front() &&
                        (pages.size() == 1 || !draft.version().data().openContainers.empty());
    if (isHere) return *here;
    // Looked for once, since it may mean adding a layer; all pages then use the same one.
    if (ownLayer == document::noNode) ownLayer = layerOfSeveralPages(draft);
    return document::layerOnPage(draft.version(), *draft.find(page), ownLayer)->id;
  };
  NodeId firstGroup = document::noNode;
  for (std::size_t i = 0; i < pages.size(); ++i) {
    std::vector<const Node*> layers = usedLayersOf(drawing, pages[i]);
    const bool byLayers = mayAddLayers && layers.size() > 1;
    // Without layers of their own, hidden objects would come into view, so they are left behind.
    if (!byLayers)
      std::erase_if(layers, [](const Node* layer) { return !layer->flags.isVisibleItself; });
    const std::size_t first = objects.size();
    std::vector<NodeId> shared;
    for (const Node* layer : layers) {
      if (!layer->flags.master || !document::isOrdinaryLayer(*layer)) continue;
      // What has a place already came with an earlier page, so this page needs a copy. On the
      // first page there is nothing of that kind.
      for (const Node* const object : objectsOfLayer(drawing, *layer))
        if (parents.contains(object->id)) shared.push_back(object->id);
    }
    const std::vector<NodeId> copies =
        apart.copy(shared, [](const Node& each) { return Spot::directlyInFrontOf(each); });
    holdOnToCopies(apart, pages[i], shared, copies);
    std::unordered_map<NodeId, NodeId> copyOf;
    for (std::size_t k = 0; k < shared.size(); ++k) copyOf.emplace(shared[k], copies[k]);
    for (const Node* layer : layers) {
      const NodeId parent =
          byLayers ? layersByName->holderFor(*layer, targets[i]) : placeOn(targets[i]);
      for (const Node* const object : objectsOfLayer(drawing, *layer)) {
        const auto copy = copyOf.find(object->id);
        const NodeId id = copy == copyOf.end() ? object->id : copy->second;
        // What lies beside the paper comes once.
        if (parents.emplace(id, parent).second) objects.push_back(id);
      }
    }
    if (i == 0) onFirstPage = objects.size();
    if (byLayers || objects.size() - first < 2) continue;
    // The group goes where the frontmost of its objects would have gone. A single object stays
    // without one.
    const NodeId group = addGroup(draft, name, parents[objects.back()]);
    for (std::size_t k = first; k < objects.size(); ++k) parents[objects[k]] = group;
    if (i == 0) firstGroup = group;
  }
  // Each object goes to the front of its parent in turn, so the list has to run from the back to
  // the front.
  std::vector<NodeId> placed =
      document::bringOver(draft, apart.version(), objects,
                          [&](const Node& object) { return Spot::frontOf(parents[object.id]); });
  std::vector<NodeId> pagesHere;
  // One entry for each page of the other drawing in its own order, without a node where the page
  // does not come.
  for (const Node* const page : drawing.pages()) {
    const auto come = std::ranges::find(pages, page->id);
    pagesHere.push_back(come == pages.end() ? document::noNode
                                            : targets[std::size_t(come - pages.begin())]);
  }
  document::leadToPages(draft, placed, pagesHere);
  // Has to come before the list is cut below, so that the objects of all pages are scaled;
  // `toPlace` is for the first page alone.
  if (scale != 1) {
    for (const NodeId id : placed) draft.transform(id, Matrix::scaling(scale, scale));
  }
  if (scalesOutlines) document::tieLooks(draft, before, placed);
  if (showsBodies || isModel) markBodies(draft, placed, *this);
  // Relies on the placed objects being in the order of `objects`, with those of the first page in
  // front. The group then stands for its members, which move along with it; to transform both
  // would move them twice.
  placed.resize(std::min(placed.size(), onFirstPage));
  if (firstGroup != document::noNode) placed = {firstGroup};
  for (const NodeId id : placed) draft.transform(id, toPlace);
  beginAnew(draft, placed, 1);
  // A picture is known by its file, like a group.
  const Node* const alone = placed.size() == 1 ? draft.find(placed.front()) : nullptr;
  if (alone && alone->pathType == document::PathType::bitmap && !name.empty() &&
      alone->details->name.empty()) {
    draft.changeDetails(alone->id, [&](document::Details& details) { details.name = name; });
  }
  return placed;
}

}  // namespace filters
