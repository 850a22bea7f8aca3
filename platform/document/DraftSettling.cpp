// What follows from the changes of a draft: what is tied to changed nodes is rebuilt, and the pages
// learn where everything lies.
#include <algorithm>
#include <map>
#include <set>
#include <span>
#include <tuple>

#include "document/Clones.h"
#include "document/DocumentData.h"
#include "document/Draft.h"
#include "document/EffectGroups.h"
#include "document/FacingPages.h"
#include "document/KeyFrames.h"
#include "document/LayerData.h"
#include "document/LensViews.h"
#include "document/LinkPlaces.h"
#include "document/Masters.h"
#include "document/Measure.h"
#include "document/NumberedProperties.h"
#include "document/RolloverFrames.h"
#include "document/Symbols.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "document/operations/Rollovers.h"
#include "document/operations/shapes/Ties.h"
#include "document/preferences/WPrefsDoc.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Path.h"
#include "names/texts/operations.h"

namespace document {

namespace {

/// The frames of a text are kept together by whatever changes one of them.
bool followsAsText(const Node& follower, NodeId node) {
  return std::ranges::all_of(follower.details->links.to, [&](const Link& link) {
    return link.node != node || link.role == LinkRole::nextFrame;
  });
}

/// All that details say but who follows their node.
auto partsOf(const Details& details) {
  const auto& [name, image, imageBox, transparency, lens, story, layout, frame, recipe, bends,
               style, links, wrap, centre, plane, properties, data, page, layer, unknown] = details;
  return std::tie(name, image, imageBox, transparency, lens, story, layout, frame, recipe, bends,
                  style, links.to, links.own, wrap, centre, plane, properties, data, page, layer,
                  unknown);
}

/// Whether a node has only got or lost followers.
bool isOnlyFollowedByOthers(const Node& before, const Node& after) {
  const auto partsOfNode = [](const Node& node) {
    return std::tie(node.parent, node.place, node.treeNodeType, node.pathType, node.flags,
                    node.transformation, node.path, node.fill, node.outline);
  };
  // A group whose members have changed is measured anew.
  return before.details && before.extent.get() && after.extent.get() &&
         before.children.tree().isSameAs(after.children.tree()) &&
         partsOfNode(before) == partsOfNode(after) &&
         partsOf(*before.details) == partsOf(*after.details);
}

/// The group that holds the contents of a container stays while they are being edited, and those of
/// symbols always do.
bool hasLostAllMembers(const Version& version, const Node* before, const Node& after) {
  if (after.treeNodeType != TreeNodeType::group || !after.children.isEmpty()) return false;
  // So does a clone of one that does.
  const Node* const master = version.find(masterOf(after));
  if (master && master->children.isEmpty()) return false;
  const Node* parent = version.find(after.parent);
  // The same goes for the states of a rollover.
  const Node* const rollover = parent ? version.parent(*parent) : nullptr;
  if (rollover && rollover == openRollover(version)) return false;
  if (parent &&
      (parent->id == symbolRoot || parent->treeNodeType == TreeNodeType::symbolInstance)) {
    return false;
  }
  const auto& open = version.data().openContainers;
  return before && !before->children.isEmpty() &&
         std::ranges::find(open, after.parent) == open.end();
}

/// Neighbours mostly share their parent, and so their page.
class PageFinder {
 public:
  explicit PageFinder(const Version& version) : version_(version) {}

  NodeId operator()(const Node& node) {
    if (node.parent != parent_) {
      parent_ = node.parent;
      const Node* const found = version_.pageOf(node);
      page_ = found ? found->id : noNode;
    }
    return page_;
  }

 private:
  const Version& version_;
  NodeId parent_ = noNode;
  NodeId page_ = noNode;
};

bool findsItsWay(const Node& connector) {
  return connector.pathType == PathType::connector && connector.details &&
         connector.details->properties.contains(angledProperty);
}

/// Whether a connector between devices has found another way.
bool isLedElsewhere(const Draft& draft, NodeId id) {
  const Node* const line = draft.find(id);
  if (!line || !findsItsWay(*line)) return false;
  const Node* const was = draft.before().find(id);
  return (!was || was->path != line->path) &&
         std::ranges::none_of(line->details->links.to, [&](const Link& tie) {
           const Node* const end = draft.find(tie.node);
           return end && end->pathType == PathType::connector;
         });
}

/// Whether it runs so close to an area that something there may be why it goes that way.
bool passes(const Node& connector, const Rect& area) {
  constexpr double farthest = 6 * unitsPerMillimetre;
  const Rect around = area.grown(farthest);
  const std::vector<Point>& places = connector.path->points;
  for (std::size_t i = 1; i < places.size(); ++i) {
    const Rect piece = Rect::between(connector.transformation.map(places[i - 1]),
                                     connector.transformation.map(places[i]));
    if (around.touches(piece)) return true;
  }
  return false;
}

/// With the groups around it: connectors go round the whole.
const Node& wholeDevice(const Version& version, const Node& node) {
  const Node* device = &node;
  for (const Node* group = version.parent(node);
       group && group->treeNodeType == TreeNodeType::group; group = version.parent(*group)) {
    device = group;
  }
  return *device;
}

std::size_t bytesOf(const raster::Image& image) {
  const std::size_t own = image.rowBytes() * std::size_t(image.height());
  return image.alpha() ? own + bytesOf(*image.alpha()) : own;
}

}  // namespace

/// All nodes that have changed since the pages were last brought up to date.
class Draft::Changes {
 public:
  explicit Changes(Draft& draft)
      : draft_(draft),
        before_(draft.settled_),
        now_(draft.now_),
        widestWrap_(now_.data().widestWrap),
        pageBefore_(before_),
        pageNow_(now_) {
    NodeTable::compare(before_.nodes_, now_.nodes_,
                       [&](const Node* before, const Node* after) { add(before, after); });
  }

  /// Tells the document, its pages, texts beside moved objects, and clones.
  void tell();
  /// Groups without members go, and rollovers fit their states. False when there is nothing to do.
  bool tidy();
  /// Texts on pages that face others than before: what reaches over from these is another thing.
  static void turnPages(Draft& draft);

 private:
  void add(const Node* before, const Node* after);
  void countBytes(const Node* before, const Node* after);
  void findTies(const Node* before, const Node& after);
  std::size_t untouchedBy(const Node& before, const Node& after) const;
  void findFollowers(const Node* before, const Node& after);
  void findWrap(const Version& version, const Node& node);
  void findSight(const Node& before, const Node& after);
  void findPlace(const Node* before, const Node* after);
  void findCrossed(const Version& version, NodeId page, const Node& node);

  /// Unless it was rebuilt just now.
  void renew(NodeId id) {
    if (!draft_.rebuilt_.contains(id)) draft_.stale_.insert(id);
  }

  Draft& draft_;
  const Version& before_;
  const Version& now_;

  struct Update {
    std::vector<Placed> gone;
    std::vector<Placed> come;
  };
  std::map<NodeId, Update> pages_;
  std::vector<std::pair<NodeId, OwnOfClone>> clones_;
  /// Where text flows around objects that have changed.
  std::vector<std::pair<NodeId, Rect>> repelling_;
  /// Devices that have come or gone, and where: other connectors go round them.
  std::map<std::pair<const Version*, NodeId>, std::pair<NodeId, Rect>> crossed_;
  std::int32_t widestWrap_;
  std::vector<NodeId> emptyGroups_;
  std::vector<NodeId> rollovers_;
  /// What has changed between its key frames, by the first of these.
  std::set<NodeId> changed_;
  TimeLineEnds ends_;
  PageFinder pageBefore_;
  PageFinder pageNow_;
};

void Draft::Changes::add(const Node* before, const Node* after) {
  countBytes(before, after);
  if (before && before->details) {
    countEnd(ends_, *before, -1);
    findWrap(before_, *before);
  }
  if (after && after->details) {
    countEnd(ends_, *after, 1);
    findWrap(now_, *after);
  }
  if (before && after) findSight(*before, *after);
  if (after) {
    if (hasLostAllMembers(now_, before, *after)) emptyGroups_.push_back(after->id);
    if (const NodeId changed = rolloverToFit(before_, before, now_, *after))
      rollovers_.push_back(changed);
    findTies(before, *after);
    findFollowers(before, *after);
  }
  findPlace(before, after);
}

void Draft::Changes::countBytes(const Node* before, const Node* after) {
  draft_.changedBytes_ += sizeof(Node) + 64;
  if (before && before->details && before->details->image) {
    // The step keeps what the bitmap was.
    const raster::ImagePtr& old = before->details->image;
    if (!after || !after->details || after->details->image != old)
      draft_.changedBytes_ += bytesOf(*old);
  }
  if (!after) return;
  if (after->details && after->details->layout)
    draft_.changedBytes_ += changedTextBytes(before, *after);
  if (after->path && (!before || before->path != after->path))
    draft_.changedBytes_ += after->path->points.capacity() * 10 + 96;
}

/// What depends on its own change.
void Draft::Changes::findTies(const Node* before, const Node& after) {
  if (after.details && after.details->layout &&
      (hasMoved(before, after) ||
       // Longer words may run along another piece of it.
       (after.details->layout != before->details->layout && isOnConnector(now_, after))))
    renew(after.id);
  // However they were moved, their ends stay on what they are tied to.
  if (before && (after.treeNodeType == TreeNodeType::linkGroup ||
                 after.pathType == PathType::connector || isOpenSymbol(now_, after)))
    renew(after.id);
  if (after.treeNodeType == TreeNodeType::linkGroup && !seesOtherEffects(after)) {
    // They may also lie on a body.
    for (const NodeId other : effectsBeside(now_, after))
      if (isBody(after) || seesOtherEffects(*draft_.find(other))) renew(other);
  }
  if (isKeyFrameBlend(now_, after)) {
    // Lines lead to other parts that fly at other times: they don't have all its key frames.
    const std::vector<NodeId> keyFrames = sequenceOf(now_, after);
    const bool isFirst = changed_.insert(keyFrames.front()).second;
    for (const NodeId line : isFirst ? linesFlyingWith(now_, keyFrames) : std::vector<NodeId>()) {
      if (std::ranges::count(keyFrames, line) > 0) continue;
      for (const NodeId blend : effectsOn(now_, *draft_.find(line)))
        if (isKeyFrameBlend(now_, *draft_.find(blend))) renew(blend);
    }
  }
  if (isEffectGroup(after) && controlsOf(after).size() == 1) {
    const Node* const control = draft_.find(controlsOf(after).front());
    for (const NodeId other : control ? effectsOn(now_, *control) : std::vector<NodeId>()) {
      const Node& blend = *draft_.find(other);
      if (isKeyFrameBlend(now_, blend) || isBlendOfBodies(now_, blend)) renew(other);
    }
    // Words on a body stand on its top.
    if (control && control->details && isBody(after))
      for (const NodeId other : control->details->links.followers)
        if (isText(*draft_.find(other))) renew(other);
  }
}

/// How many of the first followers have nothing to do with it that the node has got clones.
std::size_t Draft::Changes::untouchedBy(const Node& before, const Node& after) const {
  const std::vector<NodeId>& old = before.details->links.followers;
  const std::vector<NodeId>& now = after.details->links.followers;
  const bool isLonger = old.size() < now.size() && std::equal(old.begin(), old.end(), now.begin());
  const bool hasOnlyClones =
      isLonger && std::all_of(now.begin() + std::ptrdiff_t(old.size()), now.end(),
                              [&](NodeId id) { return masterOf(*draft_.find(id)) == after.id; });
  return hasOnlyClones ? old.size() : 0;
}

void Draft::Changes::findFollowers(const Node* before, const Node& after) {
  if (!after.details || after.details->links.isEmpty()) return;
  // Nobody else is told where a symbol was placed once more.
  if (before && after.parent == symbolRoot && hasSameMembers(before_, *before, now_, after)) return;
  const bool isAsBefore = before && isOnlyFollowedByOthers(*before, after);
  const std::span followers(after.details->links.followers);
  for (const NodeId follower : followers.subspan(isAsBefore ? untouchedBy(*before, after) : 0)) {
    const Node& node = *draft_.find(follower);
    // One that comes or goes changes nothing for the other clones.
    const Node* const was = isAsBefore ? before_.find(follower) : nullptr;
    if (was && masterOf(*was) == after.id && masterOf(node) == after.id) continue;
    // The definition follows it, and not the other way round.
    if (isOpenSymbol(now_, node)) continue;
    if (!followsAsText(node, after.id)) draft_.stale_.insert(follower);
  }
  const Node* const master = draft_.find(after.details->links.find(LinkRole::master));
  if (!master || draft_.rebuilt_.contains(after.id)) return;
  // A new one was like its master, too, before this change gave it something of its own; and so
  // were both when they came together.
  const Node* const was = before ? before : before_.find(master->id);
  clones_.emplace_back(after.id, was ? ownOfClone(before_, *was, now_, after, *master)
                                     : ownOfClone(now_, *master, now_, after, *master));
}

void Draft::Changes::findWrap(const Version& version, const Node& node) {
  const Node& shape = shapeMeantBy(version, node);
  if (!shape.details || !shape.details->wrap || now_.data().keepsLines) return;
  const Node* const page = version.pageOf(shape);
  if (!page) return;
  const std::int32_t distance = shape.details->wrap->offset;
  repelling_.emplace_back(page->id, repellingBox(version, shape).grown(std::max(distance, 0)));
  // Also where the text comes up to their edges there are such objects now.
  widestWrap_ = std::max({widestWrap_, distance, 1});
}

/// Text makes way only for what is seen, and containers hide what lies beyond their edges.
void Draft::Changes::findSight(const Node& before, const Node& after) {
  const std::int32_t widest = now_.data().widestWrap;
  if (widest == 0 || now_.data().keepsLines) return;
  const bool holdsOthers = !after.children.isEmpty();
  const bool isOtherContainer =
      holdsOthers && after.treeNodeType == TreeNodeType::object &&
      (before.path != after.path || before.transformation != after.transformation);
  // What a group holds may be hidden where that lies now.
  const bool isElsewhere = holdsOthers && before.parent != after.parent;
  if (!isOtherContainer && !isElsewhere &&
      before.flags.isVisibleItself == after.flags.isVisibleItself)
    return;
  const Node* const page = now_.pageOf(after);
  if (!page) return;
  const Node* const onAllPages = after.treeNodeType == TreeNodeType::layer && after.flags.master
                                     ? now_.find(after.details->layer->onMasterPage)
                                     : nullptr;
  repelling_.emplace_back(page->id, now_.box(onAllPages ? *onAllPages : after).grown(widest));
  if (isOtherContainer) repelling_.emplace_back(page->id, before_.box(before).grown(widest));
}

void Draft::Changes::findPlace(const Node* before, const Node* after) {
  const Rect* const oldBox = before && isPlaced(*before) ? &before->extent.get()->painted : nullptr;
  const Rect* const newBox = after && isPlaced(*after) ? &after->extent.get()->painted : nullptr;
  const NodeId oldPage = oldBox ? pageBefore_(*before) : noNode;
  const NodeId newPage = newBox ? pageNow_(*after) : noNode;
  if (oldPage == newPage && oldBox && newBox && *oldBox == *newBox) return;
  if (oldPage) pages_[oldPage].gone.emplace_back(before->id, *oldBox);
  if (newPage) pages_[newPage].come.emplace_back(after->id, *newBox);
  if (!before || !isDevice(before_, *before)) return;
  if (oldPage) findCrossed(before_, oldPage, *before);
  if (newPage) findCrossed(now_, newPage, *after);
}

/// Once for all that lie in the same group.
void Draft::Changes::findCrossed(const Version& version, NodeId page, const Node& node) {
  const Node& device = wholeDevice(version, node);
  crossed_.try_emplace({&version, device.id}, page, version.box(device));
}

void Draft::Changes::tell() {
  if (widestWrap_ != now_.data().widestWrap) draft_.data().widestWrap = widestWrap_;
  std::erase_if(ends_, [](const auto& end) { return end.second == 0; });
  if (!ends_.empty()) {
    if (const auto& now = now_.data().timeLineEnds) {
      for (const auto& [frame, count] : *now) ends_[frame] += count;
      std::erase_if(ends_, [](const auto& end) { return end.second == 0; });
    }
    draft_.data().timeLineEnds =
        ends_.empty() ? nullptr : std::make_shared<const TimeLineEnds>(ends_);
  }
  for (auto& [page, update] : pages_) {
    if (!draft_.find(page)) continue;
    bool wasOwn = false;
    draft_.now_.nodes_.edit(page, wasOwn).places.update(update.gone, update.come);
  }
  std::vector<NodeId> texts;
  std::map<NodeId, FacingPage> beside;
  const auto collect = [&](const Node& page, const Rect& area) {
    collectTexts(now_, page, area, texts);
    const auto known = beside.try_emplace(page.id);
    FacingPage& other = known.first->second;
    if (known.second) other = facing(now_, page);
    if (other.page)
      collectTexts(now_, *other.page, Matrix::translation(-other.distance, 0).mapBox(area), texts);
  };
  for (const auto& [page, area] : repelling_) {
    if (draft_.find(page)) collect(*draft_.find(page), area);
    if (page != masterPage) continue;
    for (const Node* const each : now_.pages()) collect(*each, area);
  }
  // Also those that were just laid anew: what was rebuilt along with them lies there only now.
  draft_.stale_.insert(texts.begin(), texts.end());
  for (const auto& [device, place] : crossed_) {
    const auto& [id, area] = place;
    const Node* const page = draft_.find(id);
    if (!page) continue;
    std::vector<NodeId> there;
    page->places.find(area, there);
    for (const NodeId object : there) {
      // Who began with a version in the making still finds there what has gone from that.
      const Node* const node = draft_.find(object);
      if (node && findsItsWay(*node) && passes(*node, area)) renew(object);
    }
  }
  std::vector<NodeId> changed;
  for (const auto& [id, own] : clones_) {
    if (tieMoved(draft_, id)) {
      renew(id);
      continue;
    }
    const OwnOfClone was = draft_.find(id)->details->links.own;
    if ((own.transformation && !was.transformation) || (own.shape && !was.shape) ||
        isMovedAlone(draft_, id))
      changed.push_back(id);
    if (own == was) continue;
    draft_.changeDetails(id, [&](Details& details) { details.links.own = own; });
  }
  for (const NodeId id : changed)
    for (const NodeId tied : tieToChanged(draft_, id)) renew(tied);
}

void Draft::Changes::turnPages(Draft& draft) {
  const Version &before = draft.settled_, &now = draft.now_;
  const auto isFacing = [](const Version& version) {
    return version.preferences_ && version.preferences().GetFacingPages();
  };
  if (now.data().widestWrap == 0 || now.data().keepsLines || (!isFacing(before) && !isFacing(now)))
    return;
  const std::vector<const Node*> pages = now.pages();
  const bool isAsBefore =
      isFacing(before) && isFacing(now) &&
      before.preferences().GetLeftPageFirst() == now.preferences().GetLeftPageFirst() &&
      std::ranges::equal(pages, before.pages(), [](const Node* one, const Node* other) {
        return one->id == other->id && one->details->page == other->details->page;
      });
  if (isAsBefore) return;
  std::vector<NodeId> texts;
  for (const Node* const page : pages) {
    const Node* const was = before.find(page->id);
    const FacingPage old = was && isFacing(before) ? facing(before, *was) : FacingPage();
    const FacingPage other = facing(now, *page);
    const bool isSame =
        old.page && other.page ? old.page->id == other.page->id : !old.page && !other.page;
    if (!isSame || old.distance != other.distance) collectTexts(now, *page, now.box(*page), texts);
  }
  draft.stale_.insert(texts.begin(), texts.end());
}

bool Draft::Changes::tidy() {
  for (const NodeId id : emptyGroups_) draft_.remove(id);
  for (const NodeId id : rollovers_) {
    if (draft_.find(id)) fitRollover(draft_, id);
  }
  return !emptyGroups_.empty() || !rollovers_.empty();
}

/// When something follows, among all that does in one round.
static int turnOf(const Version& version, NodeId id) {
  const Node* const node = version.find(id);
  // Definitions become what the open symbol is when all in that has followed.
  if (!node || isOpenSymbol(version, *node)) return 5;
  // Dimensions hold on to clones, and have to find these where they lie now.
  if (node->pathType == PathType::dimension || isPartOfDimension(version, *node)) return 4;
  // Texts flow around what effects have become.
  if (isText(*node)) return 3;
  // Between key frames these are shown with all effects on them, and others with their bodies.
  if (isKeyFrameBlend(version, *node) || isBlendOfBodies(version, *node)) return 2;
  return seesOtherEffects(*node) ? 1 : 0;
}

Result Draft::settle() {
  // Followers may have followers; a circle of them must come to an end.
  constexpr int mostRounds = 32;
  followPages(*this, settled_);
  Changes::turnPages(*this);
  const auto transformed = std::exchange(transformed_, {});
  takeClonesAlong(*this, transformed);
  document::takeEffectsAlong(*this, transformed);
  settlePlaces();
  for (int round = 0; round < mostRounds && !stale_.empty(); ++round) {
    rebuilt_ = std::exchange(stale_, {});
    std::vector<NodeId> followers(rebuilt_.begin(), rebuilt_.end());
    std::ranges::sort(followers, {}, [&](NodeId id) { return std::pair(turnOf(now_, id), id); });
    followMembers(*this, followers, before());
    for (const NodeId follower : followers) {
      const Node* const node = find(follower);
      // Before a body is made anew, it learns how its shape was turned.
      if (node && isEffectGroup(*node)) takeEffectsAlong();
      if (find(follower)) rebuild(*this, follower);
    }
    takeEffectsAlong();
    settlePlaces();
    if (round == 0) {
      // Lines that were led elsewhere at once have not seen each other there.
      std::erase_if(followers, [&](NodeId id) { return !isLedElsewhere(*this, id); });
      if (followers.size() > 1) stale_.insert(followers.begin(), followers.end());
    }
  }
  takeViewsAlong(*this, std::exchange(movedLenses_, {}));
  wholeLenses_.clear();
  settlePlaces();
  stale_.clear();
  rebuilt_.clear();
  if (!hasActiveLayer(now_, now_.data())) chooseActiveLayer(now_, data());
  if (!isOutOfRange_) return {};
  isOutOfRange_ = false;
  return refused(texts::operationOutOfRange);
}

void Draft::beginNextStep() {
  // What doesn't fit now won't later.
  isOutOfRange_ = !settle();
  before_ = now_;
}

void Draft::doSince(const Version& before, const std::function<void()>& change) {
  const Version first = std::exchange(before_, before);
  const auto plane = std::exchange(planeOfMoves_, std::nullopt);
  change();
  planeOfMoves_ = plane;
  before_ = first;
}

void Draft::takeEffectsAlong() {
  document::takeEffectsAlong(*this, std::exchange(transformed_, {}));
}

void Draft::settlePlaces() {
  // Most drafts are settled once more than they have changed.
  while (!now_.nodes_.isSameAs(settled_.nodes_)) {
    Changes changes(*this);
    changes.tell();
    settled_ = now_;
    if (!changes.tidy()) return;
  }
  settled_.data_ = now_.data_;
  settled_.preferences_ = now_.preferences_;
}

}  // namespace document
