#include "document/DesktopObjects.h"

#include <algorithm>
#include <queue>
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
#include "document/TextFrames.h"
#include "document/TextShapes.h"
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

/// Finds out on which paper objects lie, and with them all that they touch and that is tied to
/// them. That stays together, like effects and what they are made from: it lies where any of it
/// does.
class Papers {
 public:
  explicit Papers(const Version& version) : version_(version) {}

  void look(NodeId id) {
    if (found_.contains(id)) return;
    const Node& object = *version_.find(id);
    const Node* const home = version_.pageOf(object);
    const bool isOnDesktop = home->id == masterPage;
    const Node& page = isOnDesktop ? *version_.find(version_.data().activePage) : *home;
    if (!isOnDesktop && version_.box(object).touches(page.details->page->area())) {
      found_[id] = {&page};
      return;
    }
    Together all = lookAround(object, page, !isOnDesktop);
    // What lies on the desktop stays there unless something takes it along.
    if (isOnDesktop && all.paper.page) all = lookAround(object, page, true);
    for (const NodeId each : all.objects) found_[each] = all.paper;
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
  struct Together {
    std::vector<NodeId> objects;
    FacingPage paper;
  };

  /// `isWhole`: also what is only touched and could stay where it is.
  Together lookAround(const Node& object, const Node& page, bool isWhole) const {
    const Node* const home = version_.pageOf(object);
    const Rect paper = page.details->page->area();
    const FacingPage other = facing(version_, page);
    const auto paperUnder = [&](const Rect& box) {
      if (box.touches(paper)) return FacingPage{&page};
      if (!other.page) return other;
      const Matrix there = Matrix::translation(other.distance, 0);
      return box.touches(there.mapBox(other.page->details->page->area())) ? other : FacingPage();
    };
    Together all;
    // What lies nearest to the paper comes first: it soon tells where all of it lies.
    std::priority_queue<std::pair<double, NodeId>> next;
    std::unordered_set<NodeId> isAmong;
    const auto add = [&](NodeId id) {
      const RealPoint middle = version_.box(*version_.find(id)).centre();
      if (isAmong.insert(id).second) next.emplace(-length(middle - paper.centre()), id);
    };
    add(object.id);
    while (!next.empty()) {
      const Node& each = *version_.find(next.top().second);
      next.pop();
      const Node* const there = version_.pageOf(each);
      if (!there || (there != &page && there != other.page && there->id != masterPage)) continue;
      const bool canGo = canBeSorted(version_, each), goesAlong = canGo && there == home;
      const auto known = goesAlong ? found_.find(each.id) : found_.end();
      FacingPage under;
      if (known != found_.end() && known->second.page)
        under = known->second;
      else if (goesAlong || (canGo && there->id == masterPage))
        under = paperUnder(version_.box(each));
      else if (there == other.page)
        under = other;
      else if (isOrdinaryLayer(*version_.layerOf(each)))
        under = {&page};
      if (under.page && all.paper.page != &page) all.paper = under;
      if (!goesAlong) continue;
      all.objects.push_back(each.id);
      // All of it stays, and nobody has to know what else does.
      if (home == &page && all.paper.page == &page) continue;
      std::ranges::for_each(tiedTo(each), add);
      // Beside facing pages nothing goes to the desktop.
      if (version_.preferences().GetFacingPages()) continue;
      std::vector<NodeId> touched;
      for (const Node* const shown : {&page, &version_.masterPage()})
        shown->places.find(version_.box(each), touched);
      for (const NodeId piece : touched) {
        const Node& whole = wholeOf(piece);
        if (isWhole || version_.pageOf(whole) != home || !canBeSorted(version_, whole))
          add(whole.id);
      }
    }
    return all;
  }

  /// What lies right on the layer.
  const Node& wholeOf(NodeId piece) const {
    const Node* node = version_.find(piece);
    for (const Node* above = version_.parent(*node); above && !isStructural(above->treeNodeType);
         above = version_.parent(*node))
      node = above;
    return *node;
  }
  /// Also its effects, and what they are made from, and words with the shape that carries them.
  std::vector<NodeId> tiedTo(const Node& object) const {
    std::vector<NodeId> all = nodesMeant(version_, {object.id}, {}, Partners::effects);
    const auto add = [&](NodeId id) { all.push_back(wholeOf(id).id); };
    const auto isHeld = [](const Node& node, const Link& link) {
      return isTie(node, link) || (isText(node) && link.node == shapeOf(node));
    };
    forEachWithin(version_, object, [&](const Node& piece) {
      if (!piece.details) return;
      for (const Link& link : piece.details->links.to)
        if (version_.find(link.node) && isHeld(piece, link)) add(link.node);
      for (const NodeId id : piece.details->links.followers) {
        const Node& follower = *version_.find(id);
        const auto holdsOn = [&](const Link& link) {
          return link.node == piece.id && isHeld(follower, link);
        };
        if (std::ranges::any_of(follower.details->links.to, holdsOn)) add(id);
      }
    });
    return all;
  }

  const Version& version_;
  std::unordered_map<NodeId, FacingPage> found_;
};

/// What an object noted when it left its layer. A copy has lain nowhere.
struct FormerPlace {
  /// The object behind which it lay there, or that layer itself when it lay in front of all.
  NodeId next = noNode;
  /// The newest one there at that time: what was drawn later has never lain behind it.
  NodeId newest = noNode;
};

FormerPlace formerPlaceOf(const Version& version, const Node& object) {
  const std::string note = propertyOf<std::string>(object, formerPlaceProperty);
  if (note.empty()) return {};
  std::istringstream numbers(note);
  NodeId own = noNode;
  FormerPlace place;
  if (!(numbers >> own) || own != object.id) return {};
  if (numbers.peek() == '<') numbers.ignore() >> place.newest;
  while (numbers >> place.next && !version.find(place.next)) continue;
  return place;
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
        const FormerPlace place = formerPlaceOf(version, each);
        behind_.emplace(place.next, Behind{each.id, place.newest});
      });
    const Children& around = version.parent(object)->children;
    const NodeId inFront = around.inFrontOf(object.place),
                 there = inFront == noNode ? version.layerOf(object)->id : inFront;
    const auto [known, isNew] = newest_.try_emplace(object.parent, noNode);
    NodeId& newest = known->second;
    if (isNew) around.fromBack([&](NodeId id) { newest = std::max(newest, id); });
    NodeId next = there;
    for (auto away = behind_.find(next); away != behind_.end() && object.id <= away->second.newest;
         away = behind_.find(next))
      next = away->second.id;
    behind_[there] = {object.id, newest};
    return std::to_string(object.id) + '<' + std::to_string(newest) + ' ' + std::to_string(next) +
           ' ' + std::to_string(there);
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
  struct Behind {
    NodeId id = noNode, newest = noNode;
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
      next = formerPlaceOf(version, *version.find(next)).next;
    }
    rows_.push_back({next});
  }

  std::vector<Row> rows_;
  std::unordered_map<NodeId, Away> away_;
  /// What lay right behind each object, and has left.
  std::unordered_map<NodeId, Behind> behind_;
  /// Layers on which that was looked for.
  std::unordered_set<NodeId> looked_;
  /// On each layer that something leaves.
  std::unordered_map<NodeId, NodeId> newest_;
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
    if (!change.after) continue;
    if (change.before && change.after->id == now.data().activePage) {
      // A larger sheet comes to what lies there.
      const Rect paper = change.after->details->page->area();
      if (change.before->details->page->area() == paper) continue;
      now.forEachChild(*desktop, [&](const Node& object) {
        if (now.box(object).touches(paper)) moved.push_back(object.id);
      });
    }
    if (!canBeSorted(now, *change.after)) continue;
    if (change.before && before.box(*change.before) == now.box(*change.after)) continue;
    if (canLeave || now.parent(*change.after)->id == desktop->id) moved.push_back(change.after->id);
  }
  // The sides of a body that reach the paper take their shape along.
  moved = nodesMeant(now, moved, {}, Partners::effects);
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
    const bool wasThere =
        former ? before.isWithin(*former, desktop->id) : there.contains(now.details);
    if (!wasThere && findProperty<std::string>(now, formerLayerProperty)) taken.push_back(id);
  });
  return taken;
}

void sortDesktop(Draft& draft, NodeId page) {
  sort(draft, objectsOn(draft.version(), *draft.find(page)));
}

}  // namespace document
