#include "document/DesktopObjects.h"

#include <algorithm>
#include <set>
#include <string>
#include <vector>

#include "com/Turn.h"
#include "document/DocumentData.h"
#include "document/FacingPages.h"
#include "document/HelpLayers.h"
#include "document/LayerData.h"
#include "document/NumberedProperties.h"
#include "document/PageData.h"
#include "document/PageTree.h"
#include "document/Reach.h"
#include "document/Stacking.h"
#include "document/operations/shapes/Ties.h"

namespace document {
namespace {

/// What the user has hidden or locked stays so, and what he sees stays in sight.
bool isInUse(const Node& layer) {
  return layer.flags.isVisibleItself && !layer.flags.isLockedItself;
}

/// Whether any part of an object, of its effects or of what it is tied to, or of what is tied to
/// it, lies on the paper; they stay together.
bool isOn(const Version& version, const Node& object, const Rect& paper) {
  if (version.box(object).touches(paper)) return true;
  Rect whole;
  for (const NodeId id : nodesMeant(version, {object.id}, {}, Partners::together))
    whole.include(version.box(*version.find(id)));
  if (!object.details) return whole.touches(paper);
  for (const Link& link : object.details->links.to)
    if (version.find(link.node) && isTie(object, link))
      whole.include(version.box(*version.find(link.node)));
  for (const NodeId id : object.details->links.followers) {
    const Node& follower = *version.find(id);
    const auto holdsOn = [&](const Link& link) {
      return link.node == object.id && isTie(follower, link);
    };
    if (std::ranges::any_of(follower.details->links.to, holdsOn))
      whole.include(version.box(follower));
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

/// Sorts objects that lie directly on layers, the hindmost first.
void sort(Draft& draft, const std::vector<NodeId>& objects) {
  const Version version = draft.version();
  const NodeId active = version.data().activePage;
  const Node* const desktop = helpLayer(version, version.masterPage(), PathType::desktopLayer);
  if (!desktop) return;
  NodeId newPage = noNode;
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
    moveToLayer(draft, id, holderOf(*target));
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
  // What comes from several layers lies there as it did on these.
  sort(draft, inStackingOrder(now, moved));
}

void moveToLayer(Draft& draft, NodeId object, NodeId layer) {
  const Version version = draft.version();
  const Node& node = *version.find(object);
  const Node* const own = version.layerOf(node);
  const bool isToDesktop = version.find(layer)->pathType == PathType::desktopLayer;
  const std::string former = isToDesktop && own && isOrdinaryLayer(*own) ? own->name() : "";
  draft.move(object, Spot::frontOf(layer));
  // What lies there already still knows where it has come from.
  if (isToDesktop && own && own->id == layer) return;
  // The same name again is new to a copy: it has come from there, and not with its original.
  if (former.empty() && !findProperty<std::string>(node, formerLayerProperty)) return;
  draft.changeDetails(
      object, [&](Details& details) { setTextProperty(details, formerLayerProperty, former); });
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
