#include "effects/blend/KeyFrames.h"

#include <algorithm>
#include <ranges>
#include <set>

#include "document/DocumentData.h"
#include "document/Log.h"
#include "document/Reach.h"
#include "document/TransactionRow.h"
#include "document/operations/Properties.h"
#include "document/operations/shapes/PagePaths.h"
#include "effects/blend/Blend.h"
#include "effects/blend/Motion.h"
#include "effects/blend/Pairs.h"
#include "effects/blend/Passage.h"
#include "effects/blend/Sequences.h"
#include "effects/blend/TiedKeyFrames.h"
#include "names/texts/operations.h"

namespace effects {

using document::Draft;
using document::LinkRole;
using document::Node;
using document::NodeId;
using document::noNode;
using document::refused;
using document::Spot;
using document::TimeLine;
using document::TreeNodeType;
using document::Version;

namespace {

TimeLine timesOf(const Draft& draft, NodeId id) {
  return timeLineOf(*draft.find(id)).value_or(TimeLine());
}

std::vector<NodeId> childrenOf(const Draft& draft, NodeId group) {
  const TreeNodeType type = draft.find(group)->treeNodeType;
  std::vector<NodeId> children;
  if (type == TreeNodeType::group || type == TreeNodeType::object)
    draft.find(group)->children.fromBack([&](NodeId id) { children.push_back(id); });
  return children;
}

/// When objects that change within a group are at their key frames.
void addFramesWithin(const Draft& draft, NodeId group, std::set<int>& frames) {
  for (const NodeId id : childrenOf(draft, group)) {
    if (isEffectGroup(*draft.find(id))) continue;
    if (isKeyFrame(draft.version(), *draft.find(id))) frames.insert(timesOf(draft, id).start);
    addFramesWithin(draft, id, frames);
  }
}

/// Objects that change within a group stay there as a frame shows them, where it becomes a key
/// frame. What the group shows one after another, such as the poses of a figure, it goes on
/// showing.
void flatten(Draft& draft, NodeId group, int frame) {
  for (const NodeId id : childrenOf(draft, group)) {
    const Node* const child = draft.find(id);
    if (!child || isEffectGroup(*child)) continue;
    std::vector<NodeId> sequence = sequenceOf(draft.version(), *child);
    if (sequence.size() < 2) continue;
    const auto startsLater = [&](NodeId each) { return timesOf(draft, each).start > frame; };
    const auto next = std::ranges::find_if(sequence, startsLater);
    NodeId shown = next == sequence.begin() ? sequence.front() : *(next - 1);
    // Between two of them it is on its way.
    if (next != sequence.end() && timesOf(draft, shown).start < frame) {
      const NodeId blend = blendBetween(draft.version(), shown, *next);
      const Outcome<NodeId> between = insertKeyFrame(draft, blend == noNode ? shown : blend, frame);
      if (between) shown = *between;
    }
    sequence = sequenceOf(draft.version(), *draft.find(shown));
    std::erase(sequence, shown);
    std::ranges::reverse(sequence);
    for (const NodeId other : sequence) deleteKeyFrame(draft, other);
  }
  for (const NodeId id : childrenOf(draft, group)) flatten(draft, id, frame);
}

Blend recordOf(const Draft& draft, NodeId blend) {
  const Node* const node = draft.find(blend);
  const auto* const effect = node ? document::effectAs<BlendEffect>(*node) : nullptr;
  return effect ? effect->record() : Blend();
}

/// What an object that takes part in a blend looks like in one of the steps.
void takeOver(Draft& draft, NodeId member, const Pair& pair, const Node& part) {
  if (changeBetween(*pair.from, *pair.to)) {
    const Node like = partLike(draft.version(), *pair.from);
    draft.transform(member, then(like.transformation.inverted(), part.transformation));
  } else if (part.path) {
    geometry::Path path = *part.path;
    path.transform(part.transformation);
    setPathOnPage(draft, member, std::move(path));
  }
  if (draft.find(member)->details && draft.find(member)->details->layout) return;
  draft.change(member, [&](Node& node) {
    node.fill = part.fill;
    node.outline = part.outline;
  });
}

/// All objects in `middle` become as the blend shows them in a frame.
void takeOverStep(Draft& draft, NodeId middle, const document::Making& making, const Node& blend,
                  int frame) {
  const std::vector<Pair> pairs = pairsOf(making);
  const auto way = framesBetween(making, pairs.size());
  std::vector<const Node*> parts;
  making.version.forEachChild(blend, [&](const Node& part) { parts.push_back(&part); });
  const int step = way ? way->stepAt(frame) : -1;
  if (step < 0 || parts.size() != pairs.size() * std::size_t(way->steps())) return;
  const bool isUpwards =
      making.version.isBehind(*making.control(LinkRole::start), *making.control(LinkRole::end));
  const int place = isUpwards ? step : way->steps() - 1 - step;
  std::vector<NodeId> ids;
  for (const Node* const member : membersToBlend(draft.version(), *draft.find(middle), true))
    ids.push_back(member->id);
  for (std::size_t i = 0; i < ids.size(); ++i) {
    const std::size_t pair = (i * pairs.size() + ids.size() - 1) / ids.size();
    takeOver(draft, ids[i], pairs[pair], *parts[std::size_t(place) * pairs.size() + pair]);
  }
}

/// The object as it is between two key frames becomes one itself.
NodeId divide(Draft& draft, NodeId blend, int frame) {
  const Version before = draft.version();
  const Node& group = *before.find(blend);
  const document::Making making{before, group.details->links.to};
  const Blend record = recordOf(draft, blend);
  const Node& start = *making.control(LinkRole::start);
  const Node& end = *making.control(LinkRole::end);
  const NodeId middle = copyBeside(draft, start.id);
  if (const Passage passage(making, record); !passage.exists()) {
    takeOverStep(draft, middle, making, group, frame);
  } else if (const Step* const step = passage.stepAt(frame)) {
    passage.apply(draft, middle, *step);
  }
  draft.remove(blend);
  setTimeLine(draft, middle, TimeLine{frame, frame, timesOf(draft, start.id).loop});
  const bool isForwards = timesOf(draft, start.id).start < timesOf(draft, end.id).start;
  joinKeyFrames(draft, isForwards ? start.id : end.id, middle, record);
  joinKeyFrames(draft, middle, isForwards ? end.id : start.id, record);
  return middle;
}

/// One more at either end of a sequence, or behind its last key frame as long as that is seen.
NodeId extend(Draft& draft, const std::vector<NodeId>& sequence, int frame, bool isLater) {
  const NodeId neighbour = isLater ? sequence.back() : sequence.front();
  const TimeLine now = timesOf(draft, neighbour);
  flatten(draft, neighbour, now.start);
  const NodeId added = copyBeside(draft, neighbour);
  if (isLater) {
    setTimeLine(draft, added, TimeLine{frame, std::max(now.end, frame), now.loop});
    setTimeLine(draft, neighbour, TimeLine{now.start, now.start, now.loop});
    joinKeyFrames(draft, neighbour, added);
  } else {
    setTimeLine(draft, added, TimeLine{frame, frame, now.loop});
    joinKeyFrames(draft, added, neighbour);
  }
  return added;
}

/// Key frames where an object's time begins and ends, and at a frame between. One that stays to the
/// end has none there: whoever moves it in that frame leaves it in its new place. What has moved in
/// a group goes on doing so: the group gets a key frame wherever something in it has one.
NodeId makeSequence(Draft& draft, NodeId object, int frame) {
  const TimeLine now = timesOf(draft, object);
  std::set<int> frames;
  addFramesWithin(draft, object, frames);
  frames.insert(frame);
  if (!now.staysToEnd()) frames.insert(now.end);
  frames.erase(frames.begin(), frames.upper_bound(now.start));
  frames.erase(frames.upper_bound(now.end), frames.end());
  NodeId wanted = noNode, next = noNode;
  for (const int start : frames | std::views::reverse) {
    const NodeId added = copyBeside(draft, object);
    flatten(draft, added, start);
    setTimeLine(draft, added, TimeLine{start, next == noNode ? now.end : start, now.loop});
    if (next != noNode) joinKeyFrames(draft, added, next);
    next = added;
    if (start == frame) wanted = added;
  }
  flatten(draft, object, now.start);
  setTimeLine(draft, object, TimeLine{now.start, now.start, now.loop});
  joinKeyFrames(draft, object, next);
  return wanted;
}

enum class Place { none, between, earlier, later, within };
struct Wanted {
  Place place = Place::none;
  int frame = 0;
  NodeId blend = noNode;
  /// Why there is none.
  TextId hindrance = texts::operationKeyFrameThere;
};

Wanted none(TextId hindrance) {
  return {.hindrance = hindrance};
}

/// Whether something of it is seen at all.
bool showsAnything(const Version& version, const Node& node) {
  return std::ranges::any_of(piecesOf(version, {node.id}, {}), [](const Node* object) {
    return (object->path || isText(*object) || (object->details && object->details->image)) &&
           object->pathType != document::PathType::guideline;
  });
}

Wanted placeFor(const Version& version, const Node& node, int frame) {
  const auto startOf = [&](NodeId id) {
    return timeLineOf(*version.find(id)).value_or(TimeLine()).start;
  };
  const std::vector<NodeId> sequence = sequenceOf(version, node);
  if (isTiedLine(sequence.empty() ? node : *version.find(sequence.front())))
    return none(texts::operationNoOwnKeyFrames);
  if (sequence.empty()) {
    const TimeLine now = timeLineOf(node).value_or(TimeLine());
    if (isStructural(node.treeNodeType) || isEffectGroup(node) ||
        !isFree(version, node, {document::Bar::part}) || !showsAnything(version, node))
      return none(texts::operationNoOwnKeyFrames);
    if (frame == now.start) return none(texts::operationNoKeyFrame);
    if (frame < now.start || frame > now.end) return none(texts::operationNotSeenHere);
    return {Place::within, frame};
  }
  const int first = startOf(sequence.front()), last = startOf(sequence.back());
  if (frame > last || (frame == last && node.id == sequence.back()))
    return {last < document::mostFrames - 1 ? Place::later : Place::none,
            std::max(frame, last + 1)};
  if (frame < first || (frame == first && node.id == sequence.front()))
    return {first > 1 ? Place::earlier : Place::none, std::min(frame, first - 1)};
  const auto next = std::ranges::find_if(sequence, [&](NodeId id) { return startOf(id) >= frame; });
  if (next == sequence.begin() || next == sequence.end() || startOf(*next) == frame) return {};
  // Times that were set by hand can part two that follow on each other.
  const NodeId blend = blendBetween(version, *(next - 1), *next);
  return {blend == noNode ? Place::none : Place::between, frame, blend};
}

}  // namespace

void joinKeyFrames(Draft& draft, NodeId earlier, NodeId later, Blend record) {
  record.steps = std::max(timesOf(draft, later).start - timesOf(draft, earlier).start - 1, 1);
  addEffect(draft, std::make_shared<const BlendEffect>(bounded(record)),
            {{LinkRole::start, earlier}, {LinkRole::end, later}});
}

bool canInsertKeyFrame(const Version& version, const Node& node, int frame) {
  return placeFor(version, node, frame).place != Place::none;
}

Outcome<NodeId> insertKeyFrame(Draft& draft, NodeId node, int frame) {
  const Wanted wanted = placeFor(draft.version(), *draft.find(node), frame);
  const std::vector<NodeId> sequence = sequenceOf(draft.version(), *draft.find(node));
  NodeId added = noNode;
  switch (wanted.place) {
    case Place::none:
      return refused(wanted.hindrance);
    case Place::between:
      added = divide(draft, wanted.blend, wanted.frame);
      break;
    case Place::earlier:
    case Place::later:
      added = extend(draft, sequence, wanted.frame, wanted.place == Place::later);
      break;
    case Place::within:
      added = makeSequence(draft, node, wanted.frame);
      break;
  }
  settleLoops(draft, added);
  return added;
}

NodeId deleteKeyFrame(Draft& draft, NodeId keyFrame) {
  const std::vector<NodeId> sequence = sequenceOf(draft.version(), *draft.find(keyFrame));
  const auto place = std::ranges::find(sequence, keyFrame);
  if (place == sequence.end()) return noNode;
  const NodeId before = place == sequence.begin() ? noNode : *(place - 1);
  const NodeId after = place + 1 == sequence.end() ? noNode : *(place + 1);
  const TimeLine first = timesOf(draft, sequence.front()), last = timesOf(draft, sequence.back());
  const Blend record =
      recordOf(draft, blendBetween(draft.version(), keyFrame, before == noNode ? after : before));
  const NodeId left = before == noNode ? after : before;
  if (left != noNode) handTiesOn(draft, keyFrame, left);
  draft.remove(keyFrame);
  if (before != noNode && after != noNode) {
    joinKeyFrames(draft, before, after, record);
  } else if (sequence.size() == 2) {
    setTimeLine(draft, left, TimeLine{first.start, last.end, first.loop});
  } else if (after == noNode) {
    // It stays as long as the one that stood there.
    setTimeLine(draft, left, TimeLine{timesOf(draft, left).start, last.end, last.loop});
  }
  settleLoops(draft, left);
  return left;
}

namespace {

using document::Work;

/// The objects that are meant: a blend between two key frames stands for both, and so do both for
/// it.
std::vector<NodeId> meant(const Work& work) {
  std::vector<NodeId> found;
  std::vector<std::vector<NodeId>> sequences;
  for (const NodeId id : work.nodes) {
    std::vector<NodeId> sequence = sequenceOf(work.version(), work.node(id));
    if (!sequence.empty() && std::ranges::count(sequences, sequence) > 0) continue;
    if (!sequence.empty()) sequences.push_back(std::move(sequence));
    found.push_back(id);
  }
  return found;
}

Result addKeyFrames(Work& work, IDrawKeyFrameData& data) {
  std::vector<NodeId> added;
  Result failure;
  for (const NodeId id : meant(work)) {
    const Outcome<NodeId> one = insertKeyFrame(work.draft, id, data.frame);
    if (one) {
      const int start = timesOf(work.draft, *one).start;
      showAround(work.draft, *one, {start, start});
      added.push_back(*one);
    } else {
      failure = one.result();
    }
  }
  if (added.empty()) return failure;
  followKeyFrames(work.draft, linesTiedTo(work.version(), added));
  data.keyFrame = work.document.handle(added.front());
  work.result = std::move(added);
  return {};
}

/// The ends of a blend that others lie beside, or its later one where it stands alone.
std::vector<NodeId> endsToDelete(const Version& version, const Node& blend) {
  const std::vector<NodeId> sequence = sequenceOf(version, blend);
  std::vector<NodeId> ends = controlsOf(blend);
  std::erase_if(ends, [&](NodeId id) { return id == sequence.front() || id == sequence.back(); });
  if (ends.empty()) ends.push_back(sequence.back());
  return ends;
}

Result removeKeyFrames(Work& work, IDrawKeyFrameDeleteData& data) {
  std::vector<NodeId> doomed;
  for (const NodeId id : work.given) {
    const Node* const node = work.draft.find(id);
    if (!node) continue;
    if (isKeyFrameBlend(work.version(), *node)) {
      doomed = endsToDelete(work.version(), *node);
      std::erase_if(doomed, [&](NodeId end) {
        return !isFree(work.version(), work.node(end), document::toChange);
      });
      if (!data.withInBetweenFrames && !doomed.empty()) doomed.resize(1);
      break;
    }
    if (isKeyFrame(work.version(), *node) && isFree(work.version(), *node, document::toChange))
      doomed.push_back(id);
  }
  if (doomed.empty()) return refused(texts::operationNotAKeyFrame);
  work.result.emplace();
  const std::vector<NodeId> lines = linesTiedTo(work.version(), doomed);
  for (const NodeId id : doomed) {
    if (!work.draft.find(id)) continue;
    if (isTiedLine(work.node(id))) {
      // Its key frames are those of its objects: nobody wants to keep some of them.
      for (const NodeId each : sequenceOf(work.version(), work.node(id))) work.draft.remove(each);
      std::erase(*work.result, id);
      continue;
    }
    const NodeId left = deleteKeyFrame(work.draft, id);
    std::erase(*work.result, id);
    if (left != noNode && std::ranges::count(*work.result, left) == 0) work.result->push_back(left);
  }
  followKeyFrames(work.draft, lines);
  work.nodes = doomed;
  return {};
}

}  // namespace

void InitializeKeyFrames() {
  using namespace document;
  setFlyAlong(&followWhenDrawn);
  provide<&addKeyFrames>(Operation::insertKeyFrame, onObjects, once, Partners::none);
  provide<&removeKeyFrames>(Operation::deleteKeyFrame, anywhere, once, Partners::none);
  provide<&removeFrames>(Operation::deleteFrames, anywhere, once);
  provide<&sequenceFromBlend>(Operation::sequenceFromBlend, onObjects, once, Partners::none);
  provide<&sequenceFromContour>(Operation::sequenceFromContour, onObjects, once, Partners::none);
  provide<&sequenceFromGroup>(Operation::sequenceFromGroup, onObjects, once, Partners::none);
}

}  // namespace effects

Outcome<WNodeHandle> LogKeyFrameInsert(const document::Subject& object, int frame,
                                       bool isForFramesBetween) {
  IDrawKeyFrameData data{frame};
  const Result result = isForFramesBetween
                            ? document::log(object, document::Operation::createFramesBetween, data)
                            : document::log(object, document::Operation::insertKeyFrame, data);
  if (!result) return result;
  return data.keyFrame;
}

Result LogKeyFrameDelete(const document::Subject& keyFrame, bool withInBetweenFrames) {
  IDrawKeyFrameDeleteData data{withInBetweenFrames};
  return withInBetweenFrames
             ? document::log(keyFrame, document::Operation::removeFramesBetween, data)
             : document::log(keyFrame, document::Operation::deleteKeyFrame, data);
}
