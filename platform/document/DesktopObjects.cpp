#include "document/DesktopObjects.h"

#include <algorithm>
#include <set>
#include <sstream>
#include <string>
#include <unordered_map>
#include <unordered_set>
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
#include "document/Within.h"
#include "document/operations/shapes/Ties.h"

namespace document {
namespace {

/// What the user has hidden or locked stays so, and what he sees stays in sight.
bool isInUse(const Node& layer) {
  return layer.flags.isVisibleItself && !layer.flags.isLockedItself;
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

/// Whether an object lies directly on the desktop, or on a layer that only its own page has.
bool canBeSorted(const Version& version, const Node& object) {
  const Node* const layer = version.parent(object);
  if (!layer || layer->treeNodeType != TreeNodeType::layer) return false;
  if (layer->parent == masterPage) return layer->pathType == PathType::desktopLayer;
  return isOrdinaryLayer(*layer) && !layer->flags.master && isInUse(*layer);
}

/// Finds out on which paper objects lie, and with them all that is tied to them. That stays
/// together, like effects and what they are made from: it lies where any of it does.
class Papers {
 public:
  explicit Papers(const Version& version) : version_(version) {}

  void look(NodeId id) {
    if (found_.contains(id)) return;
    const Node& object = *version_.find(id);
    const Node* const home = version_.pageOf(object);
    const bool isOnDesktop = home->id == masterPage;
    const Node& page = isOnDesktop ? *version_.find(version_.data().activePage) : *home;
    const Rect own = page.details->page->area();
    const auto staysThere = [&](const FacingPage& paper) {
      return !isOnDesktop && paper.page == &page;
    };
    if (staysThere({&page}) && version_.box(object).touches(own)) {
      found_[id] = {&page};
      return;
    }
    const FacingPage other = facing(version_, page);
    const Matrix toOther = Matrix::translation(other.distance, 0);
    const Rect beside = other.page ? toOther.mapBox(other.page->details->page->area()) : Rect();
    FacingPage paper;
    std::vector<NodeId> together{id};
    std::unordered_set<NodeId> isAmong{id};
    for (std::size_t i = 0; i < together.size() && !staysThere(paper); ++i) {
      const Node& each = *version_.find(together[i]);
      const Node* const there = version_.pageOf(each);
      const bool isBeside = other.page && there == other.page;
      if (!there || (there != &page && there->id != masterPage && !isBeside)) continue;
      const Rect box = isBeside ? toOther.mapBox(version_.box(each)) : version_.box(each);
      const auto known = found_.find(each.id);
      if (box.touches(own) || (known != found_.end() && staysThere(known->second)))
        paper = {&page};
      else if (!paper.page && box.touches(beside))
        paper = other;
      for (const NodeId next : tiedTo(each))
        if (isAmong.insert(next).second) together.push_back(next);
    }
    for (const NodeId each : together) {
      const Node& node = *version_.find(each);
      if (version_.pageOf(node) == home && canBeSorted(version_, node)) found_.emplace(each, paper);
    }
  }

  /// The hindmost first: what comes from several layers lies elsewhere as it did on these.
  std::vector<NodeId> objects() const {
    std::vector<NodeId> all;
    for (const auto& [id, paper] : found_) all.push_back(id);
    return inStackingOrder(version_, all);
  }
  /// That of the page on which one of them lies or, on the desktop, of the active one; or else that
  /// of the page which faces it. Null for neither.
  const FacingPage& under(NodeId object) const { return found_.at(object); }

 private:
  /// Also its effects, and what they are made from.
  std::vector<NodeId> tiedTo(const Node& object) const {
    std::vector<NodeId> all = nodesMeant(version_, {object.id}, {}, Partners::together);
    const auto add = [&](NodeId id) { all.push_back(outermost(version_, *version_.find(id)).id); };
    forEachWithin(version_, object, [&](const Node& piece) {
      if (!piece.details) return;
      for (const Link& link : piece.details->links.to)
        if (version_.find(link.node) && isTie(piece, link)) add(link.node);
      for (const NodeId id : piece.details->links.followers) {
        const Node& follower = *version_.find(id);
        const auto holdsOn = [&](const Link& link) {
          return link.node == piece.id && isTie(follower, link);
        };
        if (std::ranges::any_of(follower.details->links.to, holdsOn)) add(id);
      }
    });
    return all;
  }

  const Version& version_;
  std::unordered_map<NodeId, FacingPage> found_;
};

/// What it noted when it left its layer: the object behind which it lay there, or that layer itself
/// when it lay in front of all. A copy has lain nowhere.
NodeId formerNeighbour(const Version& version, const Node& object) {
  const std::string note = propertyOf<std::string>(object, formerPlaceProperty);
  if (note.empty()) return noNode;
  std::istringstream numbers(note);
  NodeId id = noNode;
  if (!(numbers >> id) || id != object.id) return noNode;
  while (numbers >> id && !version.find(id)) continue;
  return id;
}

/// Finds the places of objects that leave a layer and come back to it.
class FormerPlaces {
 public:
  /// Behind the next one there that it lay behind before; in front of all if there is none.
  Spot on(const Version& version, NodeId layer, NodeId object) {
    auto known = away_.find(object);
    if (known == away_.end() || known->second.place < rows_[known->second.row].back) {
      askFrom(version, layer, object);
      known = away_.find(object);
    }
    Row& row = rows_[known->second.row];
    row.back = known->second.place;
    const Node* const next = version.find(row.next);
    return next && next->parent == layer ? Spot::directlyBehind(*next) : Spot::frontOf(layer);
  }

  /// What an object notes that leaves for another layer: behind what it lay, also if that has left
  /// before, and the next one that is still there.
  std::string noteFor(const Version& version, const Node& object, NodeId target) {
    if (looked_.insert(target).second)
      version.forEachChild(*version.find(target), [&](const Node& each) {
        behind_.emplace(formerNeighbour(version, each), each.id);
      });
    const NodeId inFront = version.parent(object)->children.inFrontOf(object.place),
                 there = inFront == noNode ? version.layerOf(object)->id : inFront;
    NodeId next = there;
    for (auto away = behind_.find(next); away != behind_.end(); away = behind_.find(next))
      next = away->second;
    behind_[there] = object.id;
    return std::to_string(object.id) + ' ' + std::to_string(next) + ' ' + std::to_string(there);
  }

 private:
  /// Objects that lay one behind the other, the hindmost first, and the next one in front of them
  /// that is there. Up to one of them they may have come back: that is next to those behind it.
  struct Row {
    NodeId next = noNode;
    std::size_t back = 0;
  };
  struct Away {
    std::size_t row = 0, place = 0;
  };

  /// Each knows the next one.
  void askFrom(const Version& version, NodeId layer, NodeId object) {
    const std::size_t row = rows_.size();
    NodeId next = object;
    for (std::size_t place = 0; version.find(next); ++place) {
      const auto known = away_.find(next);
      const bool isKnown = known != away_.end() && known->second.row == row;
      if (isKnown || (place > 0 && version.find(next)->parent == layer)) break;
      away_[next] = {row, place};
      next = formerNeighbour(version, *version.find(next));
    }
    rows_.push_back({next});
  }

  std::vector<Row> rows_;
  std::unordered_map<NodeId, Away> away_;
  /// What lay right behind each object, and has left.
  std::unordered_map<NodeId, NodeId> behind_;
  /// Layers on which that was looked for.
  std::unordered_set<NodeId> looked_;
};

/// `isNoted`: it may come back to where it lies now.
void moveTo(Draft& draft, FormerPlaces& places, NodeId object, const Spot& spot, bool isNoted) {
  const Version version = draft.version();
  const Node& node = *version.find(object);
  const Node* const own = version.layerOf(node);
  const bool isToDesktop = version.find(spot.parent)->pathType == PathType::desktopLayer;
  const std::string former = isToDesktop && own && isOrdinaryLayer(*own) ? own->name() : "";
  draft.move(object, spot);
  // What lies there already still knows where it has come from.
  if (isToDesktop && own && own->id == spot.parent) return;
  const std::string place = isNoted ? places.noteFor(version, node, spot.parent) : "";
  // The same name again is new to a copy: it has come from there, and not with its original.
  if (former.empty() && place.empty() && !findProperty<std::string>(node, formerLayerProperty) &&
      !findProperty<std::string>(node, formerPlaceProperty))
    return;
  draft.changeDetails(object, [&](Details& details) {
    setTextProperty(details, formerLayerProperty, former);
    setTextProperty(details, formerPlaceProperty, place);
  });
}

/// Sorts objects that lie directly on layers, and what is tied to them.
void sort(Draft& draft, const std::vector<NodeId>& objects) {
  const Version version = draft.version();
  const NodeId active = version.data().activePage;
  const Node* const desktop = helpLayer(version, version.masterPage(), PathType::desktopLayer);
  if (!desktop) return;
  Papers papers(version);
  for (const NodeId id : objects) papers.look(id);
  NodeId newPage = noNode;
  FormerPlaces places;
  bool haveAllTurned = true;
  for (const NodeId id : papers.objects()) {
    const Node& object = *version.find(id);
    const Node& layer = *version.parent(object);
    const bool isOnDesktop = layer.id == desktop->id;
    const Node& page = *version.find(isOnDesktop ? active : layer.parent);
    if (version.box(object).isEmpty()) continue;
    const FacingPage& paper = papers.under(id);
    haveAllTurned = haveAllTurned && paper.page && paper.page != &page;
    if (isOnDesktop ? !paper.page : paper.page == &page) continue;
    const Node* const shown = layerOnPage(version, page, desktop->id);
    const bool isDesktopInUse = shown && shown->flags.master && isInUse(*shown);
    if (!isDesktopInUse && (isOnDesktop || !paper.page)) continue;
    if (!paper.page && version.preferences().GetFacingPages()) continue;
    const Node* target = desktop;
    if (paper.page) target = layerForPaper(version, *paper.page, object, layer);
    if (!target) continue;
    moveTo(draft, places, id, places.on(draft.version(), holderOf(*target), id), !isOnDesktop);
    if (paper.distance != 0) draft.shift(id, -paper.distance, 0);
    if (paper.page && page.id == active) newPage = paper.page->id;
  }
  // The user goes on with what he has taken over there.
  if (newPage != noNode && haveAllTurned) draft.data().activePage = newPage;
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
  sort(draft, moved);
}

void moveToLayer(Draft& draft, const std::vector<NodeId>& objects, NodeId layer) {
  FormerPlaces places;
  for (const NodeId id : objects)
    moveTo(draft, places, id, Spot::frontOf(layer),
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
