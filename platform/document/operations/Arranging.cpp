#include "document/operations/Arranging.h"
#include "document/DesktopObjects.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <span>
#include <unordered_map>
#include <unordered_set>

#include "com/Turn.h"
#include "document/EffectGroups.h"
#include "document/Insertion.h"
#include "document/Making.h"
#include "document/PageTree.h"
#include "document/Paper.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/Stacking.h"
#include "document/Succession.h"
#include "document/Symbols.h"
#include "document/TextShapes.h"
#include "document/TransactionTable.h"
#include "document/operations/Targets.h"
#include "document/operations/TimeLines.h"
#include "names/texts/operations.h"

using document::Subject;

Result LogArrangeToFront(const Subject& objects) {
  return document::log(objects, document::Operation::toFront);
}

Result LogArrangeToBack(const Subject& objects) {
  return document::log(objects, document::Operation::toBack);
}

Result LogArrangeForwardOne(const Subject& objects) {
  return document::log(objects, document::Operation::forwardOne);
}

Result LogArrangeBackOne(const Subject& objects) {
  return document::log(objects, document::Operation::backOne);
}

Result LogArrangeReverse(const Subject& objects) {
  return document::log(objects, document::Operation::reverseOrder);
}

Result LogArrangeBeforeObject(const Subject& objects, WNodeHandle reference) {
  IDrawArrangeData data{reference};
  return document::log(objects, document::Operation::putInFront, data);
}

Result LogArrangeAfterObject(const Subject& objects, WNodeHandle reference) {
  IDrawArrangeData data{reference};
  return document::log(objects, document::Operation::putBehind, data);
}

Outcome<WNodeHandle> LogGroup(const Subject& objects) {
  IDrawGroupData data;
  if (Result result = document::log(objects, document::Operation::group, data); !result)
    return result;
  return data.group;
}

Outcome<document::Nodes> LogUngroup(const Subject& groups) {
  return document::make(groups, document::Operation::ungroup);
}

Outcome<document::Nodes> LogUngroupAll(const Subject& groups) {
  return document::make(groups, document::Operation::ungroupAll);
}

namespace {

template <class Data>
Result logLayer(const Subject& objects, document::OperationWith<Data> operation,
                WNodeHandle layer) {
  Data data;
  data.layer = layer;
  return document::log(objects, operation, data);
}

}  // namespace

Result LogLayerMoveTo(const Subject& objects, WNodeHandle layer) {
  return logLayer<IDrawLayerMoveToData>(objects, document::Operation::moveToLayer, layer);
}

Result LogLayerCopyTo(const Subject& objects, WNodeHandle layer) {
  return logLayer<IDrawLayerCopyToData>(objects, document::Operation::copyToLayer, layer);
}

Result LogPageMoveTo(const Subject& objects, WNodeHandle layer) {
  return logLayer<IDrawPageMoveToData>(objects, document::Operation::moveToPage, layer);
}

Result LogPageCopyTo(const Subject& objects, WNodeHandle layer) {
  return logLayer<IDrawPageCopyToData>(objects, document::Operation::copyToPage, layer);
}

namespace document {

bool isUngroupable(const Version& version, const Node& node) {
  return node.treeNodeType == TreeNodeType::group && version.parent(node) &&
         !isHolder(version, node);
}

namespace operations {

namespace {

/// Null when there is none.
const Node* neighbourOf(const Version& version, const Node& node, bool isInFront) {
  const Children& siblings = version.parent(node)->children;
  return version.find(isInFront ? siblings.inFrontOf(node.place) : siblings.behind(node.place));
}

/// What an effect was made from, or the shape that words fill beside it.
const Node& wholeOf(const Version& version, const Node& node) {
  const Node& source = sourceOf(version, node);
  const Node* const shape = version.find(shapeFilledBy(source));
  return shape && shape->parent == source.parent ? sourceOf(version, *shape) : source;
}

/// Nothing comes between an object and its shadow, its body or the words in it: the frontmost of
/// them, or the hindmost.
const Node& endOfWhole(const Version& version, const Node& node, bool isFront) {
  const Node& whole = wholeOf(version, node);
  const Node* end = &node;
  for (const Node* next = end; next && &wholeOf(version, *next) == &whole;
       next = neighbourOf(version, *next, isFront))
    end = next;
  return *end;
}

/// Null when there is none. One that is not seen is passed together with the next: otherwise the
/// user would see nothing happen.
NodeId nextToPass(const Work& work, const Node& node, const std::unordered_set<NodeId>& moving,
                  bool isForward) {
  constexpr Bars unseen{Bar::hidden, Bar::otherState, Bar::otherFrame, Bar::faint};
  const Version& version = work.version();
  const Bars own = barsOf(version, node);
  const Node* next = neighbourOf(version, node, isForward);
  while (next && !moving.contains(next->id)) {
    next = &endOfWhole(version, *next, isForward);
    if (!(barsOf(version, *next) - own).hasAny(unseen)) break;
    next = neighbourOf(version, *next, isForward);
  }
  return next ? next->id : noNode;
}

/// Moves each object one place past its neighbour, unless that one moves too.
void step(Work& work, std::vector<NodeId> nearestFirst, bool isForward) {
  const std::unordered_set<NodeId> moving(nearestFirst.begin(), nearestFirst.end());
  for (const NodeId id : nearestFirst) {
    const NodeId next = nextToPass(work, work.node(id), moving, isForward);
    if (next == noNode || moving.contains(next)) continue;
    const Node& passed = work.node(next);
    work.draft.move(id, isForward ? Spot::directlyInFrontOf(passed) : Spot::directlyBehind(passed));
  }
}

/// Null when the objects can't lie beside it, since they contain it or are it. The group that holds
/// what a container contains has no neighbours. Closed symbols, effects and dimensions take nothing
/// in: who names a part of one means it as a whole.
const Node* referenceOf(const Work& work, const WNodeHandle& handle) {
  const Version& version = work.version();
  const Node* reference = work.find(handle);
  while (reference && !isFree(version, *reference, {Bar::copy, Bar::part, Bar::figure}))
    reference = version.parent(*reference);
  const bool isUsable = reference && !isStructural(reference->treeNodeType) &&
                        !work.isMoving(*reference) && !isHolder(version, *reference);
  return isUsable ? reference : nullptr;
}

/// Where the user neither sees nor selects anything, only what lies there already is arranged. What
/// is locked keeps its members, and gets no others.
Result checkPlaceBeside(const Work& work, const Node& reference) {
  const Version& version = work.version();
  const Node& around = *version.parent(reference);
  if (!isStructural(around.treeNodeType) && !isFree(version, around, {Bar::locked}))
    return refused(texts::operationNoObject);
  if (isFree(version, reference, {Bar::lockedLayer, Bar::hiddenLayer})) return {};
  const Node* const layer = version.layerOf(reference);
  const bool isHere = std::ranges::all_of(
      work.nodes, [&](NodeId id) { return version.layerOf(work.node(id)) == layer; });
  return isHere ? Result() : refused(texts::operationLayerLocked);
}

void takeApart(Work& work, NodeId group, bool withGroupsInside, std::vector<NodeId>& members) {
  const std::size_t before = members.size();
  std::vector<NodeId> children;
  work.node(group).children.fromBack([&](NodeId id) { children.push_back(id); });
  for (const NodeId id : children) takeTimesAlong(work.draft, id, group);
  stayClear(work.draft, group, children);
  layBehind(work.draft, group, children);
  for (const NodeId id : children) {
    // The clone of an effect is a group of such parts.
    if (work.node(id).flags.isLockedByProgram) letPartGo(work.draft, id);
    if (withGroupsInside && isUngroupable(work.version(), work.node(id))) {
      takeApart(work, id, true, members);
    } else {
      members.push_back(id);
    }
  }
  giveWay(work.draft, group, std::vector(members.begin() + std::ptrdiff_t(before), members.end()));
}

Result ungroup(Work& work, bool withGroupsInside) {
  std::vector<NodeId> members;
  bool hasGroup = false;
  for (const NodeId id : work.nodes) {
    // An effect that shows nothing has gone with its group.
    if (!work.draft.find(id)) continue;
    if (isUngroupable(work.version(), work.node(id))) {
      hasGroup = true;
      takeApart(work, id, withGroupsInside, members);
    } else {
      members.push_back(id);
    }
  }
  if (!hasGroup) return refused(texts::operationNoGroup);
  std::erase_if(members, [&](NodeId id) { return !work.draft.find(id); });
  work.result = std::move(members);
  return {};
}

/// What leaves a group for another place goes on being seen when it was seen there.
void keepTimes(Draft& draft, NodeId id, NodeId parent) {
  const Version before = draft.version();
  const Node& target = *before.find(parent);
  for (const Node* around = before.parent(*before.find(id));
       around && !isStructural(around->treeNodeType) && !before.isWithin(target, around->id);
       around = before.parent(*around))
    takeTimesAlong(draft, id, around->id);
}

void moveOut(Draft& draft, NodeId id, const Spot& spot) {
  keepTimes(draft, id, spot.parent);
  const Rect paper = paperOf(draft.version(), *draft.find(id));
  draft.move(id, spot);
  changePaper(draft, id, paper);
}

Result putBeside(Work& work, const IDrawArrangeData& data, bool isInFront) {
  const Node* const reference = referenceOf(work, data.reference);
  if (!reference) return refused(texts::operationNoReference);
  if (Result open = checkPlaceBeside(work, *reference); !open) return open;
  std::vector<NodeId> nodes = inStackingOrder(
      work.version(), nodesMeant(work.version(), work.nodes, work.bars, Partners::together));
  NodeId id = reference->id;
  if (std::ranges::count(nodes, id) > 0) {
    // A shape can lie right behind its own words, and these before it, but not the other way round.
    const bool isWords = shapeFilledBy(*reference) != noNode;
    if (isWords == isInFront) return refused(texts::operationNoReference);
    std::erase(nodes, id);
  } else {
    const std::vector<NodeId> whole =
        inStackingOrder(work.version(), withPartners(work.version(), {id}, Partners::together));
    const Node& end = work.node(isInFront ? whole.back() : whole.front());
    id = endOfWhole(work.version(), end, isInFront).id;
  }
  if (isInFront) std::ranges::reverse(nodes);
  for (const NodeId node : nodes)
    moveOut(
        work.draft, node,
        isInFront ? Spot::directlyInFrontOf(work.node(id)) : Spot::directlyBehind(work.node(id)));
  return {};
}

/// The layer's node that holds its objects, or why it can't take any.
Outcome<NodeId> openLayer(const Work& work, const WNodeHandle& handle) {
  const Node* layer = work.find(handle);
  if (!layer || layer->treeNodeType != TreeNodeType::layer) return refused(texts::operationNoLayer);
  // No page shows what lies on one of the master page that they all have for themselves.
  if (isOrdinaryLayer(*layer) && layer->parent == masterPage && !layer->flags.master)
    return refused(texts::operationNoLayer);
  // Locked layers hold back the user, and no macro.
  if (layer->flags.isLockedItself && !com::MacrosTurn::now())
    return refused(texts::operationLayerLocked);
  return holderOf(*layer);
}

/// The hindmost first. Words follow their shape also where a macro moves that alone, or has moved
/// them before: it would hide them.
std::vector<NodeId> goingToLayer(const Work& work, NodeId layer) {
  const Version& version = work.version();
  std::vector<NodeId> all;
  for (const NodeId id : work.stacked()) {
    all.push_back(id);
    const Node& shape = work.node(id);
    if (!shape.details) continue;
    for (const NodeId follower : shape.details->links.followers) {
      const Node& words = work.node(follower);
      if (shapeFilledBy(words) == id && (words.parent == shape.parent || words.parent == layer) &&
          std::ranges::count(work.nodes, follower) == 0)
        std::ranges::copy(
            inStackingOrder(version, withPartners(version, {follower}, Partners::effects)),
            std::back_inserter(all));
    }
  }
  return all;
}

}  // namespace

Result toFront(Work& work) {
  for (const NodeId id : work.stacked()) work.draft.move(id, Spot::frontOf(work.node(id).parent));
  return {};
}

Result toBack(Work& work) {
  for (const NodeId id : work.stacked() | std::views::reverse)
    work.draft.move(id, Spot::backOf(work.node(id).parent));
  return {};
}

Result forwardOne(Work& work) {
  auto nodes = work.stacked();
  std::ranges::reverse(nodes);
  step(work, std::move(nodes), true);
  return {};
}

Result backOne(Work& work) {
  step(work, work.stacked(), false);
  return {};
}

Result reverse(Work& work) {
  std::vector<NodeId> nodes = work.stacked();
  // A group by itself stands for its members, whether it has a shadow or not.
  const Node& first = wholeOf(work.version(), work.node(nodes.front()));
  const bool isAlone = std::ranges::all_of(
      nodes, [&](NodeId id) { return &wholeOf(work.version(), work.node(id)) == &first; });
  if (isAlone && isUngroupable(work.version(), first)) {
    nodes.clear();
    first.children.fromBack([&](NodeId id) { nodes.push_back(id); });
  }
  using Whole = std::vector<NodeId>;
  std::map<NodeId, std::vector<Whole>> families;
  std::map<std::pair<NodeId, NodeId>, std::size_t> places;
  for (const NodeId id : nodes) {
    const Node& node = work.node(id);
    std::vector<Whole>& siblings = families[node.parent];
    const auto [place, isNew] =
        places.try_emplace({node.parent, wholeOf(work.version(), node).id}, siblings.size());
    if (isNew) siblings.emplace_back();
    siblings[place->second].push_back(id);
  }
  for (const auto& [parent, siblings] : families) {
    std::vector<NodeId> order;
    for (const Whole& whole : siblings | std::views::reverse) order.push_back(whole.front());
    work.draft.rearrange(order);
    // Others may lie between these.
    for (const Whole& whole : siblings)
      for (std::size_t i = 1; i < whole.size(); ++i)
        work.draft.move(whole[i], Spot::directlyInFrontOf(work.node(whole[i - 1])));
  }
  return {};
}

Result beforeObject(Work& work, IDrawArrangeData& data) {
  return putBeside(work, data, true);
}

Result afterObject(Work& work, IDrawArrangeData& data) {
  return putBeside(work, data, false);
}

Result group(Work& work, IDrawGroupData& data) {
  if (work.nodes.size() < 2) return refused(texts::operationOneObject);
  const auto nodes = work.stacked();
  const NodeId place = placeOfWhole(work.version(), nodes);
  Node group;
  group.treeNodeType = TreeNodeType::group;
  const NodeId id = work.draft.add(std::move(group), Spot::directlyInFrontOf(work.node(place)));
  for (const NodeId member : nodes) work.draft.move(member, Spot::frontOf(id));
  data.group = work.document.handle(id);
  work.result = std::vector{id};
  return {};
}

Result ungroup(Work& work) {
  return ungroup(work, false);
}

Result ungroupAll(Work& work) {
  return ungroup(work, true);
}

Result moveToLayer(Work& work, TargetLayer& target) {
  const auto layer = openLayer(work, target.layer);
  if (!layer) return layer.result();
  const std::vector<NodeId> objects = goingToLayer(work, *layer);
  std::vector<Rect> papers;
  for (const NodeId id : objects) {
    keepTimes(work.draft, id, *layer);
    papers.push_back(paperOf(work.version(), work.node(id)));
  }
  document::moveToLayer(work.draft, objects, *layer);
  for (std::size_t i = 0; i < objects.size(); ++i) changePaper(work.draft, objects[i], papers[i]);
  return {};
}

Result copyToLayer(Work& work, TargetLayer& target) {
  const auto layer = openLayer(work, target.layer);
  if (!layer) return layer.result();
  const std::vector<NodeId> originals = work.stacked();
  const auto copies =
      work.draft.copy(originals, [&](const Node&) { return Spot::frontOf(*layer); });
  forgetBookmarks(work.draft, copies);
  for (std::size_t i = 0; i < copies.size(); ++i)
    changePaper(work.draft, copies[i], paperOf(work.version(), work.node(originals[i])));
  work.result = copiesMeant(work, work.nodes, originals, copies);
  target.copies = work.document.handles(*work.result);
  return {};
}

}  // namespace operations

}  // namespace document
