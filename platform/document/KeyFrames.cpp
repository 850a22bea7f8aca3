/*
 * Works out from links and time lines, anew on each call, which objects are the key frames of one
 * changing object; no list of them is kept here. An object's followers lead to its blends, and the
 * ends of these lead to further key frames. The functions for the selection and for the pictures
 * inside a blend build on that walk. Tied lines need a fixed order of calls: linesFlyingWith
 * collects them before times change, takeTiedLinesAlong fits them in afterwards.
 */
#include "document/KeyFrames.h"

#include <algorithm>

#include "com/Turn.h"
#include "document/DocumentData.h"
#include "document/Draft.h"
#include "document/EffectGroups.h"
#include "document/ZAdadTransDoc.h"

namespace document {

namespace {

int startOf(const Version& version, NodeId id) {
  const Node* const node = version.find(id);
  return node ? timeLineOf(*node).value_or(TimeLine()).start : 0;
}

/// noNode for both when the node is no blend, or leads nowhere yet.
std::pair<NodeId, NodeId> endsOf(const Node& node) {
  if (node.treeNodeType != TreeNodeType::linkGroup || node.pathType != PathType::blend ||
      !node.details)
    return {};
  return {node.details->links.find(LinkRole::start), node.details->links.find(LinkRole::end)};
}

/// The blends that join a key frame with others.
std::vector<const Node*> blendsOf(const Version& version, const Node& node) {
  std::vector<const Node*> blends;
  if (!node.details) return blends;
  for (const NodeId id : node.details->links.followers) {
    const Node* const follower = version.find(id);
    if (!follower || !isKeyFrameBlend(version, *follower)) continue;
    // Following the node is not enough: it must be one of the two ends of the blend.
    const auto [start, end] = endsOf(*follower);
    if (start == node.id || end == node.id) blends.push_back(follower);
  }
  return blends;
}

}  // namespace

bool areSeenApart(const Node& one, const Node& other) {
  const TimeLine first = timeLineOf(one).value_or(TimeLine());
  const TimeLine second = timeLineOf(other).value_or(TimeLine());
  // Both ends of a time line count as seen. An object up to frame 10 and one from frame 11 are
  // apart; if the second starts at 10, they share that frame and are not.
  return first.end < second.start || second.end < first.start;
}

bool isKeyFrameBlend(const Version& version, const Node& node) {
  const auto [first, last] = endsOf(node);
  const Node *const start = version.find(first), *const end = version.find(last);
  return start && end && areSeenApart(*start, *end);
}

bool isKeyFrame(const Version& version, const Node& node) {
  return !blendsOf(version, node).empty();
}

std::vector<NodeId> sequenceOf(const Version& version, const Node& node) {
  const Node* blend = &node;
  // Climbs from a piece inside a blend to the blend itself, but only through nodes locked by the
  // program. Any other node ends the climb, and then the node is looked at as a possible key
  // frame.
  while (blend && !isStructural(blend->treeNodeType) && !isKeyFrameBlend(version, *blend))
    blend = blend->flags.isLockedByProgram ? version.parent(*blend) : nullptr;
  std::vector<NodeId> found;
  if (blend && isKeyFrameBlend(version, *blend)) {
    // One end is enough to begin with; the loop below reaches the others.
    found.push_back(endsOf(*blend).first);
  } else if (isKeyFrame(version, node)) {
    found.push_back(node.id);
  }
  // The list grows while it is walked, hence the index: push_back may invalidate iterators.
  // Starting from B in A–B–C, the blends of B add A and C, whose own blends add nothing new. The
  // test for duplicates also ends the walk when blends form a ring.
  for (std::size_t i = 0; i < found.size(); ++i) {
    for (const Node* const each : blendsOf(version, *version.find(found[i]))) {
      const auto [start, end] = endsOf(*each);
      for (const NodeId next : {start, end})
        if (std::ranges::count(found, next) == 0) found.push_back(next);
    }
  }
  std::ranges::stable_sort(found, {}, [&](NodeId id) { return startOf(version, id); });
  return found;
}

std::vector<NodeId> withKeyFrames(const Version& version, const std::vector<NodeId>& nodes) {
  // Without an animation there are no key frames to look for.
  if (!version.data().timeLineEnds) return nodes;
  std::vector<NodeId> all;
  for (const NodeId id : nodes) {
    const std::vector<NodeId> keyFrames = sequenceOf(version, *version.find(id));
    if (keyFrames.empty())
      all.push_back(id);
    else
      all.insert(all.end(), keyFrames.begin(), keyFrames.end());
  }
  return all;
}

FrameSpan spanOfSequence(const Version& version, const std::vector<NodeId>& sequence) {
  if (sequence.empty()) return {};
  // Begins with a real span, so that the values of a default FrameSpan do not get into the union.
  FrameSpan all = spanOf(version, *version.find(sequence.front()));
  for (const NodeId id : sequence) all.include(spanOf(version, *version.find(id)));
  return all;
}

std::vector<NodeId> seenNow(const Version& version, std::vector<NodeId> nodes) {
  if (!version.data().timeLineEnds || com::MacrosTurn::now()) return nodes;
  const ShownFrames& shown = version.data().shownFrames;
  std::erase_if(nodes, [&](NodeId id) {
    const Node& node = *version.find(id);
    // A node seen in any of the shown frames stays. The test below, for objects between their key
    // frames, asks for the active frame alone.
    if (isSeenIn(version, node, shown.all())) return false;
    const std::vector<NodeId> sequence = sequenceOf(version, node);
    if (sequence.empty()) return true;
    FrameSpan frames = spanOfSequence(version, sequence);
    // The first key frame decides for the whole sequence: if it loops, the object counts as seen
    // from its first frame on without end.
    if (timeLineOf(*version.find(sequence.front())).value_or(TimeLine()).loop)
      frames.last = mostFrames;
    return !frames.contains(shown.active);
  });
  return nodes;
}

std::vector<NodeId> selectedNow(const ZAdadTransDoc& document) {
  return seenNow(document.version(), document.selection().ids());
}

NodeId blendBetween(const Version& version, NodeId keyFrame, NodeId other) {
  const Node* const node = version.find(keyFrame);
  if (!node) return noNode;
  for (const Node* const blend : blendsOf(version, *node)) {
    // The blend may run in either direction, so the order of the two arguments does not matter.
    const auto [start, end] = endsOf(*blend);
    if (start == other || end == other) return blend->id;
  }
  return noNode;
}

const Node* keyFrameAround(const Version& version, NodeId object) {
  const Node* node = version.find(shapeOfBody(version, object));
  while (node && !isStructural(node->treeNodeType) && !isKeyFrame(version, *node))
    node = version.parent(*node);
  return node && !isStructural(node->treeNodeType) ? node : nullptr;
}

// Notes the child index at each level on the way up from the node to the group, then follows these
// indices downwards from the other group. If the node is child 2 of child 0, the way is {2, 0},
// read from the back: child 0 first, then its child 2. The group must be the node itself or lie
// above it, as the climb has no other end. The answer is noNode where the other group has fewer
// children.
NodeId inPlaceOf(const Version& version, NodeId node, NodeId group, NodeId other) {
  std::vector<std::size_t> way;
  for (const Node* at = version.find(node); at->id != group;) {
    const Node& above = *version.parent(*at);
    way.push_back(above.children.indexOf(at->place));
    at = &above;
  }
  const Node* found = version.find(other);
  for (auto place = way.rbegin(); found && place != way.rend(); ++place) {
    found = *place < found->children.size() ? version.find(found->children.at(*place)) : nullptr;
  }
  return found ? found->id : noNode;
}

NodeId originalOf(const Version& version, NodeId piece) {
  const Node *shown = version.find(piece), *blend = shown ? version.parent(*shown) : nullptr;
  // Keeps shown one level below in the end: when the loop stops at the blend, shown is its direct
  // child, whose index tells which picture it is. A level takes two rounds, one to move shown up
  // and one to move blend.
  while (blend && !isStructural(blend->treeNodeType) && !isKeyFrameBlend(version, *blend))
    blend = version.parent(*std::exchange(shown, blend));
  if (!blend || !isKeyFrameBlend(version, *blend)) return noNode;
  const Node& start = *version.find(endsOf(*blend).first);
  // Each step shows all of these, the frontmost first.
  std::vector<NodeId> all = effectsOnAlone(version, start);
  all.push_back(start.id);
  // What is hidden itself has no picture in the steps; counting it would shift the remainder
  // below.
  std::erase_if(all, [&](NodeId id) { return !version.find(id)->flags.isVisibleItself; });
  std::ranges::sort(all, [&](NodeId one, NodeId other) {
    return version.isBehind(*version.find(other), *version.find(one));
  });
  // Also keeps the remainder below from dividing by zero.
  if (all.empty()) return noNode;
  // With two visible effects each step has three pictures. Child 7 gives 7 % 3 = 1, the second
  // from the front.
  const std::size_t place = blend->children.indexOf(shown->place) % all.size();
  return inPlaceOf(version, piece, shown->id, all[place]);
}

std::vector<NodeId> shownBetween(const Version& version, const Node& blend) {
  const NodeId start = endsOf(blend).first;
  std::vector<NodeId> shown;
  version.forEachChild(blend, [&](const Node& piece) {
    if (version.isShown(piece) && originalOf(version, piece.id) == start) shown.push_back(piece.id);
  });
  return shown;
}

bool isTiedLine(const Node& node) {
  return (node.pathType == PathType::dimension || node.pathType == PathType::connector) &&
         node.details && !node.details->links.to.empty();
}

std::vector<NodeId> linesFlyingWith(const Version& version, const std::vector<NodeId>& nodes) {
  std::vector<NodeId> lines;
  if (!version.data().timeLineEnds) return lines;
  const auto add = [&](const Node& node) {
    if (isTiedLine(node) && isKeyFrame(version, node) && std::ranges::count(lines, node.id) == 0)
      lines.push_back(node.id);
  };
  // Looks at the node, at its followers and then at all that lies inside it. A line tied to two of
  // the nodes is met twice but added once.
  const auto look = [&](const auto& self, const Node& node) -> void {
    add(node);
    if (node.details) {
      for (const NodeId id : node.details->links.followers) add(*version.find(id));
    }
    version.forEachChild(node, [&](const Node& child) { self(self, child); });
  };
  for (const NodeId id : withBodies(version, nodes)) look(look, *version.find(id));
  return lines;
}

/// Whether the user lets a line go before its objects do.
static bool isLetGo(const Version& version, NodeId id) {
  const Node* const line = version.find(id);
  const auto endOf = [](const Node& node) { return timeLineOf(node).value_or(TimeLine()).end; };
  // A line up to frame 8 on an object up to frame 10 was let go; one that lasts to frame 10 was
  // not. Ties to objects without key frames do not count.
  return line && std::ranges::none_of(line->details->links.to, [&](const Link& tie) {
           const Node* const around = keyFrameAround(version, tie.node);
           return around && endOf(*around) <= endOf(*line);
         });
}

// Gives each line the frames that all its tied key frames share: the latest start and the earliest
// end. Ties to 1–10 and 5–20 make 5–10, if no earlier end limits it.
void takeTiedLinesAlong(Draft& draft, const std::vector<NodeId>& lines,
                        const std::vector<NodeId>& nodes) {
  const Version version = draft.version();
  for (const NodeId id : lines) {
    const Node& line = *version.find(id);
    TimeLine seen = timeLineOf(line).value_or(TimeLine());
    bool isFirst = std::ranges::count(nodes, id) == 0;
    // The line's own end remains a limit if the line is among the nodes or was let go before;
    // otherwise only the objects limit it.
    int end = isFirst && !isLetGo(draft.before(), id) ? TimeLine().end : seen.end;
    if (!isFirst) seen.start = 1;
    for (const Link& tie : line.details->links.to) {
      const Node* const around = keyFrameAround(version, tie.node);
      if (!around) continue;
      const TimeLine its = timeLineOf(*around).value_or(TimeLine());
      if (isFirst) seen.loop = its.loop;
      seen.start = isFirst ? its.start : std::max(seen.start, its.start);
      end = std::min(end, its.end);
      // Key frames that share no frame, such as 1–4 and 6–9, would give an end before the start;
      // the line then has the single frame 6.
      seen.end = std::max(seen.start, end);
      isFirst = false;
    }
    setTimeLine(draft, id, seen);
  }
}

static FlyAlong& knownFlyAlong() {
  static FlyAlong known = nullptr;
  return known;
}

void setFlyAlong(FlyAlong flyAlong) {
  knownFlyAlong() = flyAlong;
}

void flyAlong(Draft& draft, const std::vector<NodeId>& lines) {
  // Does nothing until setFlyAlong has been called.
  if (knownFlyAlong()) knownFlyAlong()(draft, lines);
}

NodeId mainKeyFrame(const Version& version, const Node& node) {
  const std::vector<NodeId> sequence = sequenceOf(version, node);
  return sequence.empty() ? node.id : sequence.front();
}

}  // namespace document
