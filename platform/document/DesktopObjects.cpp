#include "document/DesktopObjects.h"

#include <algorithm>
#include <charconv>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "com/Turn.h"
#include "document/DocumentData.h"
#include "document/FacingPages.h"
#include "document/HelpLayers.h"
#include "document/LayerData.h"
#include "document/NumberedProperties.h"
#include "document/PageData.h"
#include "document/PageTree.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/Stacking.h"
#include "document/operations/shapes/Ties.h"

namespace document {
namespace {

/// What the user has hidden or locked stays so, and what he sees stays in sight.
bool isInUse(const Node& layer) {
  return layer.flags.isVisibleItself && !layer.flags.isLockedItself;
}

/// Whether any part of an object, of its effects, of what these are tied to or of what is tied to
/// them lies on the paper; they stay together.
bool isOn(const Version& version, const Node& object, const Rect& paper) {
  if (version.box(object).touches(paper)) return true;
  const auto withEffects = [&](const Node& node) {
    return nodesMeant(version, {outermost(version, node).id}, {}, Partners::together);
  };
  Rect whole;
  const auto include = [&](const Node& node) {
    for (const NodeId id : withEffects(node)) whole.include(version.box(*version.find(id)));
  };
  include(object);
  std::vector<const Node*> pieces = piecesOf(version, withEffects(object), {});
  // A dimension is tied itself, and not its lines.
  pieces.push_back(&object);
  for (const Node* const piece : pieces) {
    if (!piece->details) continue;
    for (const Link& link : piece->details->links.to)
      if (version.find(link.node) && isTie(*piece, link)) include(*version.find(link.node));
    for (const NodeId id : piece->details->links.followers) {
      const Node& follower = *version.find(id);
      const auto holdsOn = [&](const Link& link) {
        return link.node == piece->id && isTie(follower, link);
      };
      if (std::ranges::any_of(follower.details->links.to, holdsOn)) include(follower);
    }
  }
  return whole.touches(paper);
}

/// The one on which it was before, or the active one, if that can take what lies on the paper; or
/// else the nearest one that can.
const Node* layerForPaper(const Version& version, const Node& page, const Node& object,
                          const Node& own) {
  const Node& active = *version.find(version.data().activeLayer);
  const std::string former =
      isOrdinaryLayer(own) ? own.name() : propertyOf<std::string>(object, formerLayerProperty);
  const Node* nearest = nullptr;
  const Node* found = nullptr;
  version.forEachChild(page, [&](const Node& layer) {
    if (!isOrdinaryLayer(layer) || !isInUse(layer)) return;
    if (!former.empty() && layer.name() == former) found = &layer;
    if (!nearest || layer.place <= active.place) nearest = &layer;
  });
  return found ? found : nearest;
}

/// On which paper an object lies that a page shows: on its own, or on that of the page which faces
/// it. Null for neither.
FacingPage paperUnder(const Version& version, const Node& object, const Node& page) {
  if (isOn(version, object, page.details->page->area())) return {&page};
  const FacingPage other = facing(version, page);
  if (!other.page) return {};
  Rect paper = other.page->details->page->area();
  paper.left += other.distance;
  paper.right += other.distance;
  return isOn(version, object, paper) ? other : FacingPage();
}

/// Behind which object it lay on the layer that it has left. A copy has lain nowhere.
NodeId formerNeighbour(const Node& object) {
  const std::string note = propertyOf<std::string>(object, formerPlaceProperty);
  const std::string own = std::to_string(object.id) + ' ';
  NodeId neighbour = noNode;
  if (note.starts_with(own))
    std::from_chars(note.data() + own.size(), note.data() + note.size(), neighbour);
  return neighbour;
}

/// Finds the places of objects that come back to a layer, the hindmost first.
class FormerPlaces {
 public:
  /// In front of all, unless it lay there behind others before.
  Spot on(const Version& version, NodeId layer, NodeId object) {
    const Node* const next = version.find(nextThere(version, layer, object));
    return next && next->parent == layer ? Spot::directlyBehind(*next) : Spot::frontOf(layer);
  }

 private:
  /// Its neighbour may have left with it, and knows the next one.
  NodeId nextThere(const Version& version, NodeId layer, NodeId object) {
    std::vector<NodeId> asked;
    NodeId next = object;
    do {
      const auto [known, isNew] = next_.try_emplace(next, noNode);
      if (!isNew) {
        next = known->second;
        break;
      }
      asked.push_back(next);
      next = formerNeighbour(*version.find(next));
    } while (version.find(next) && version.find(next)->parent != layer);
    for (const NodeId each : asked) next_[each] = next;
    return next;
  }

  std::unordered_map<NodeId, NodeId> next_;
};

/// `isNoted`: it may come back to where it lies now.
void moveTo(Draft& draft, NodeId object, const Spot& spot, bool isNoted) {
  const Version version = draft.version();
  const Node& node = *version.find(object);
  const Node* const own = version.layerOf(node);
  const bool isToDesktop = version.find(spot.parent)->pathType == PathType::desktopLayer;
  const std::string former = isToDesktop && own && isOrdinaryLayer(*own) ? own->name() : "";
  draft.move(object, spot);
  // What lies there already still knows where it has come from.
  if (isToDesktop && own && own->id == spot.parent) return;
  const NodeId next = isNoted ? version.parent(node)->children.inFrontOf(node.place) : noNode;
  const std::string place =
      next == noNode ? "" : std::to_string(object) + ' ' + std::to_string(next);
  // The same name again is new to a copy: it has come from there, and not with its original.
  if (former.empty() && place.empty() && !findProperty<std::string>(node, formerLayerProperty) &&
      !findProperty<std::string>(node, formerPlaceProperty))
    return;
  draft.changeDetails(object, [&](Details& details) {
    setTextProperty(details, formerLayerProperty, former);
    setTextProperty(details, formerPlaceProperty, place);
  });
}

/// Sorts objects that lie directly on layers, the hindmost first.
void sort(Draft& draft, const std::vector<NodeId>& objects) {
  const Version version = draft.version();
  const NodeId active = version.data().activePage;
  const Node* const desktop = helpLayer(version, version.masterPage(), PathType::desktopLayer);
  if (!desktop) return;
  NodeId newPage = noNode;
  FormerPlaces places;
  bool haveAllTurned = true;
  for (const NodeId id : objects) {
    const Node& object = *version.find(id);
    const Node& layer = *version.parent(object);
    const bool isOnDesktop = layer.id == desktop->id;
    const Node& page = *version.find(isOnDesktop ? active : layer.parent);
    if (version.box(object).isEmpty()) continue;
    const FacingPage paper = paperUnder(version, object, page);
    haveAllTurned = haveAllTurned && paper.page && paper.page != &page;
    if (isOnDesktop ? !paper.page : paper.page == &page) continue;
    const Node* const shown = layerOnPage(version, page, desktop->id);
    const bool isDesktopInUse = shown && shown->flags.master && isInUse(*shown);
    if (!isDesktopInUse && (isOnDesktop || !paper.page)) continue;
    if (!paper.page && version.preferences().GetFacingPages()) continue;
    const Node* target = desktop;
    if (paper.page) target = layerForPaper(version, *paper.page, object, layer);
    if (!target) continue;
    moveTo(draft, id, places.on(draft.version(), holderOf(*target), id), !isOnDesktop);
    if (paper.distance != 0) draft.shift(id, -paper.distance, 0);
    if (paper.page && page.id == active) newPage = paper.page->id;
  }
  // The user goes on with what he has taken over there.
  if (newPage != noNode && haveAllTurned) draft.data().activePage = newPage;
}

/// Whether an object lies directly on the desktop, or on a layer that only its own page has.
bool canBeSorted(const Version& version, const Node& object) {
  const Node* const layer = version.parent(object);
  if (!layer || layer->treeNodeType != TreeNodeType::layer) return false;
  if (layer->parent == masterPage) return layer->pathType == PathType::desktopLayer;
  return isOrdinaryLayer(*layer) && !layer->flags.master && isInUse(*layer);
}

std::vector<NodeId> objectsOn(const Version& version, const Node& page) {
  std::vector<NodeId> objects;
  version.forEachChild(page, [&](const Node& layer) {
    version.forEachChild(*version.find(holderOf(layer)), [&](const Node& object) {
      if (canBeSorted(version, object)) objects.push_back(object.id);
    });
  });
  return objects;
}

}  // namespace

void followToDesktop(Draft& draft) {
  const Version& before = draft.before();
  const Version& now = draft.version();
  const Children& pages = now.find(pagesRoot)->children;
  const Children& pagesBefore = before.find(pagesRoot)->children;
  const Node* const desktop = helpLayer(now, now.masterPage(), PathType::desktopLayer);
  if (!desktop || (pages.size() < 2 && desktop->children.isEmpty())) return;
  // Macros count from the page on which they have put something, and may move it again.
  const bool canLeave = pages.size() > 1 && !com::MacrosTurn::now();
  if (canLeave && pagesBefore.size() == 1) {
    const Node* const first = now.find(pagesBefore.front());
    if (!first) return;
    std::vector<NodeId> objects = objectsOn(now, *first);
    std::erase_if(objects, [&](NodeId id) { return now.parent(*now.find(id))->id == desktop->id; });
    return sort(draft, objects);
  }
  std::vector<NodeId> moved;
  for (const Change& change : diff(before, now)) {
    if (!change.after || !canBeSorted(now, *change.after)) continue;
    if (change.before && before.box(*change.before) == now.box(*change.after)) continue;
    if (canLeave || now.parent(*change.after)->id == desktop->id) moved.push_back(change.after->id);
  }
  // The sides of a body that reach the paper take their shape along.
  moved = nodesMeant(now, moved, {}, Partners::together);
  std::erase_if(moved, [&](NodeId id) { return !canBeSorted(now, *now.find(id)); });
  // What comes from several layers lies there as it did on these.
  sort(draft, inStackingOrder(now, moved));
}

void moveToLayer(Draft& draft, NodeId object, NodeId layer) {
  moveTo(draft, object, Spot::frontOf(layer),
         draft.find(layer)->pathType == PathType::desktopLayer);
}

void followRenamedLayer(Draft& draft, const std::string& before, const std::string& now) {
  const Version version = draft.version();
  const Node* const desktop = helpLayer(version, version.masterPage(), PathType::desktopLayer);
  if (!desktop) return;
  version.forEachChild(*desktop, [&](const Node& object) {
    if (propertyOf<std::string>(object, formerLayerProperty) != before) return;
    draft.changeDetails(
        object.id, [&](Details& details) { setTextProperty(details, formerLayerProperty, now); });
  });
}

std::vector<NodeId> takenToDesktop(const Version& before, const Version& after) {
  const Node* const desktop = helpLayer(after, after.masterPage(), PathType::desktopLayer);
  if (!desktop || desktop->children.isEmpty()) return {};
  // Copies of what lies there have begun there, with all that is noted in their originals.
  std::set<std::shared_ptr<const Details>> there;
  if (const Node* const former = before.find(desktop->id))
    before.forEachChild(*former, [&](const Node& object) { there.insert(object.details); });
  std::vector<NodeId> taken;
  desktop->children.fromFront([&](NodeId id) {
    const Node &now = *after.find(id), *const former = before.find(id);
    const bool wasThere = former ? former->parent == desktop->id : there.contains(now.details);
    if (!wasThere && findProperty<std::string>(now, formerLayerProperty)) taken.push_back(id);
  });
  return taken;
}

void sortDesktop(Draft& draft, NodeId page) {
  sort(draft, objectsOn(draft.version(), *draft.find(page)));
}

}  // namespace document
