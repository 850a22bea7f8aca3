// Steps and members become frames, and frames are taken away.
#include "effects/blend/Sequences.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Log.h"
#include "document/TransactionTable.h"
#include "document/operations/Rollovers.h"
#include "document/operations/Sounds.h"
#include "effects/blend/Blend.h"
#include "effects/blend/KeyFrames.h"
#include "effects/blend/Pairs.h"
#include "effects/blend/TiedKeyFrames.h"
#include "names/texts/operations.h"

namespace effects {

using document::Draft;
using document::FrameSpan;
using document::LinkRole;
using document::mostFrames;
using document::Node;
using document::NodeId;
using document::noNode;
using document::PathType;
using document::refused;
using document::TimeLine;
using document::Work;

namespace {

/// The first of the frames that an object's steps become: that in which it comes, or the active one
/// for an object that is always seen.
int firstFrameFor(const Work& work, NodeId id) {
  const auto own = timeLineOf(work.node(id));
  return own ? own->start : work.version().data().shownFrames.active;
}

std::vector<NodeId> childrenOf(const Node& node) {
  std::vector<NodeId> children;
  node.children.fromBack([&](NodeId id) { children.push_back(id); });
  return children;
}

/// One frame for each, the first node's first.
Result showInTurn(Work& work, const std::vector<NodeId>& nodes, int first) {
  if (nodes.size() < 2 || first + std::ssize(nodes) > mostFrames)
    return refused(texts::operationNoSteps);
  for (const NodeId id : nodes) {
    setTimeLine(work.draft, id, TimeLine{first, first});
    ++first;
  }
  return {};
}

}  // namespace

Result sequenceFromBlend(Work& work) {
  const NodeId group = effectMeantBy(work.version(), work.nodes, PathType::blend);
  if (group == noNode || isKeyFrameBlend(work.version(), work.node(group)))
    return refused(texts::operationNoSteps);
  const document::Links links = work.node(group).details->links;
  const NodeId start = links.find(LinkRole::start), end = links.find(LinkRole::end);
  const std::size_t pairs = pairsOf({work.version(), links.to}).size();
  const int steps = pairs == 0 ? 0 : int(work.node(group).children.size() / pairs);
  const TimeLine now = timeLineOf(work.node(end)).value_or(TimeLine());
  const int first = firstFrameFor(work, start), last = first + steps + 1;
  if (last >= mostFrames) return refused(texts::operationNoSteps);
  setTimeLine(work.draft, start, TimeLine{first, first});
  setTimeLine(work.draft, end, TimeLine{last, std::max(now.end, last)});
  settleTimes(work.draft, start);
  settleTimes(work.draft, end);
  return {};
}

Result sequenceFromContour(Work& work) {
  const NodeId group = effectMeantBy(work.version(), work.nodes, PathType::contour);
  const auto controls = group == noNode ? std::vector<NodeId>() : controlsOf(work.node(group));
  if (controls.empty()) return refused(texts::operationNoSteps);
  const NodeId control = controls.front();
  const int first = firstFrameFor(work, control);
  // From the object outwards, or inwards.
  std::vector<NodeId> steps = childrenOf(work.node(group));
  if (work.version().isBehind(work.node(group), work.node(control))) std::ranges::reverse(steps);
  dissolveEffect(work.draft, group);
  setTimeLine(work.draft, group, std::nullopt);
  steps.insert(steps.begin(), control);
  return showInTurn(work, steps, first);
}

Result sequenceFromGroup(Work& work) {
  for (const NodeId id : work.nodes) {
    if (work.node(id).treeNodeType != document::TreeNodeType::group ||
        isKeyFrame(work.version(), work.node(id)))
      return refused(texts::operationNoSteps);
    std::vector<NodeId> members = childrenOf(work.node(id));
    // Effects come with what they are made from.
    std::erase_if(members, [&](NodeId member) { return isEffectGroup(work.node(member)); });
    const int first = firstFrameFor(work, id);
    if (Result result = showInTurn(work, members, first); !result) return result;
    setTimeLine(work.draft, id, TimeLine{first, first + int(members.size()) - 1});
    settleTimes(work.draft, id);
  }
  return {};
}

namespace {

/// Frames that go, and where the others are afterwards.
struct Gap {
  FrameSpan frames;

  bool holds(const FrameSpan& span) const {
    return frames.first <= span.first && span.last <= frames.last;
  }
  int placeOf(int frame) const {
    if (frame < frames.first) return frame;
    return frame > frames.last ? frame - frames.length() : 0;
  }
  /// What is left of an object's time; nothing when all of it goes.
  std::optional<TimeLine> rest(const TimeLine& timeLine) const {
    TimeLine left = timeLine;
    if (frames.contains(left.start)) left.start = frames.last + 1;
    if (!left.staysToEnd() && frames.contains(left.end)) left.end = frames.first - 1;
    if (left.start > left.end) return std::nullopt;
    left.start = placeOf(left.start);
    if (!left.staysToEnd()) left.end = placeOf(left.end);
    return left;
  }
};

FrameSpan keyTime(const Draft& draft, NodeId id) {
  const TimeLine timeLine = timeLineOf(*draft.find(id)).value_or(TimeLine());
  return {timeLine.start, timeLine.end};
}

/// Cuts an object that changes so that it looks at the edges of the gap as it did before, where it
/// begins or ends within.
void cutSequence(Draft& draft, const std::vector<NodeId>& sequence, const Gap& gap) {
  const FrameSpan first = keyTime(draft, sequence.front()), last = keyTime(draft, sequence.back());
  if (gap.holds({first.first, last.last})) return;
  if (gap.holds(last) && first.first < gap.frames.first - 1)
    (void)insertKeyFrame(draft, sequence.front(), gap.frames.first - 1);
  if (gap.holds(first) && last.first > gap.frames.last + 1)
    (void)insertKeyFrame(draft, sequence.back(), gap.frames.last + 1);
  for (const NodeId id : sequence) {
    if (gap.holds(keyTime(draft, id)) && isKeyFrame(draft.version(), *draft.find(id)))
      deleteKeyFrame(draft, id);
  }
}

/// To be called for what has lost members: a group that keeps a single one ends. The states of a
/// rollover stay what they are.
void settleGroup(Draft& draft, NodeId id) {
  const Node* const group = draft.find(id);
  const Node* const above = group ? draft.find(group->parent) : nullptr;
  if (!above || group->treeNodeType != document::TreeNodeType::group ||
      above->treeNodeType == document::TreeNodeType::object ||
      stateOfGroup(*group) != document::MouseState::none ||
      (group->details && !group->details->links.isEmpty()))
    return;
  if (group->children.isEmpty()) {
    const NodeId parent = above->id;
    draft.remove(id);
    return settleGroup(draft, parent);
  }
  if (group->children.size() != 1) return;
  const NodeId left = group->children.front();
  const TimeLine outside = timeLineOf(*group).value_or(TimeLine()),
                 own = timeLineOf(*draft.find(left)).value_or(TimeLine());
  // What was never seen there must not come to light.
  if (own.end < outside.start || outside.end < own.start) return;
  takeTimesAlong(draft, left, id);
  draft.move(left, document::Spot::directlyInFrontOf(*draft.find(id)));
  draft.remove(id);
}

}  // namespace

Result removeFrames(Work& work, IDrawFramesData& data) {
  const int count = std::clamp(data.count, 0, mostFrames);
  Gap gap{data.isBefore ? FrameSpan{std::max(data.frame - count, 1), data.frame - 1}
                        : FrameSpan{data.frame + 1, std::min(data.frame + count, mostFrames - 1)}};
  // Nothing comes after the last frame, even of what is seen to the end.
  if (!data.isBefore && gap.frames.last >= lastFrame(work.version())) gap.frames.last = mostFrames;
  if (gap.frames.length() < 1 || data.frame < 1) return refused(texts::operationNoFrames);
  const std::vector<NodeId> lines = linesTiedTo(work.version(), timedNodes(work.version()));
  for (const NodeId id : timedNodes(work.version())) {
    const Node* const node = work.draft.find(id);
    const auto sequence = node ? sequenceOf(work.version(), *node) : std::vector<NodeId>();
    if (!sequence.empty() && sequence.front() == id) cutSequence(work.draft, sequence, gap);
  }
  std::vector<NodeId> shrunk;
  for (const NodeId id : timedNodes(work.version())) {
    if (!work.draft.find(id)) continue;
    const auto now = timeLineOf(work.node(id));
    if (!now) continue;
    const std::optional<TimeLine> left = gap.rest(*now);
    if (left) {
      soundRecipeOf(work.node(id)) ? shiftOwnTimes(work.draft, id, left->start - now->start)
                                   : setTimeLine(work.draft, id, left);
      work.nodes.push_back(id);
    } else {
      shrunk.push_back(work.node(id).parent);
      work.draft.remove(id);
    }
  }
  // Their times and those of all members are cut by now.
  for (const NodeId id : shrunk) settleGroup(work.draft, id);
  std::erase_if(work.nodes, [&](NodeId id) { return !work.draft.find(id); });
  for (const NodeId id : work.nodes) settleLoops(work.draft, id);
  followKeyFrames(work.draft, lines);
  std::erase_if(work.nodes, [&](NodeId id) { return !work.draft.find(id); });
  moveNotes(work.draft, [&](int frame) { return gap.placeOf(frame); });
  document::DocumentData& drawing = work.draft.data();
  const int gone = std::clamp(drawing.frames - gap.frames.first + 1, 0, gap.frames.length());
  drawing.frames = std::max(drawing.frames - gone, 1);
  if (data.isBefore) drawing.shownFrames.active = std::max(data.frame - gap.frames.length(), 1);
  return {};
}

}  // namespace effects

Result LogAnimationSequenceFromBlend(const document::Subject& blend) {
  return document::log(blend, document::Operation::sequenceFromBlend);
}

Result LogAnimationSequenceFromContour(const document::Subject& contour) {
  return document::log(contour, document::Operation::sequenceFromContour);
}

Result LogAnimationSequenceFromGroup(const document::Subject& group) {
  return document::log(group, document::Operation::sequenceFromGroup);
}

Result LogFramesDelete(ZAdadTransDoc& document, const IDrawFramesData& frames) {
  IDrawFramesData data = frames;
  return document::log({document, {}}, document::Operation::deleteFrames, data);
}
