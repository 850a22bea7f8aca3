/*
 * Turns a node and a frame into the list of objects to select. shownBy walks the key frames that
 * sequenceOf gives, and joined puts the blends back between neighbours. meantIn and selectAt both
 * build on shownBy and differ where it finds nothing: meantIn then takes the whole sequence,
 * selectAt clears the selection.
 */
#include "module/animation/TimelineSelection.h"

#include "document/KeyFrames.h"
#include "document/ShownTimes.h"
#include "module/docview/ShowingObjects.h"

namespace animation {

using document::Node;
using document::NodeId;
using document::Version;

namespace {

/// Neighbours with what is between them, from one place of the sequence to another.
std::vector<NodeId> joined(const Version& version, const std::vector<NodeId>& sequence,
                           std::size_t first, std::size_t last) {
  std::vector<NodeId> all;
  for (std::size_t i = first; i <= last; ++i) {
    all.push_back(sequence[i]);
    // The last place has no neighbour to blend with, and sequence[i + 1] could lie past the end.
    if (i == last) break;
    if (const NodeId blend = blendBetween(version, sequence[i], sequence[i + 1]))
      all.push_back(blend);
  }
  return all;
}

std::vector<NodeId> shownBy(const Version& version, const Node& node, int frame, bool onlyBetween) {
  // What stays to the end is seen behind the last frame too, where the animation will go on.
  const auto timesOf = [&](NodeId id) { return shownTimesOf(version, *version.find(id)); };
  const auto isSeen = [&](NodeId id) {
    return timesOf(id).start <= frame && frame <= timesOf(id).end;
  };
  const std::vector<NodeId> sequence = sequenceOf(version, node);
  if (sequence.empty()) return isSeen(node.id) ? std::vector{node.id} : std::vector<NodeId>();
  // Relies on key frames in order of their start. With two of them seen in frames 1 to 5 and 10 to
  // 15, frame 3 gives the first. Frame 7 stops at the second, the first to start later, and gives
  // both with their blend. Frame 20 gives nothing.
  for (std::size_t i = 0; i < sequence.size(); ++i) {
    if (isSeen(sequence[i])) return {sequence[i]};
    if (timesOf(sequence[i]).start < frame) continue;
    // The frame lies before the first key frame, so there is no pair around it.
    if (i == 0) return {};
    return onlyBetween ? joined(version, sequence, i - 1, i)
                       : joined(version, sequence, 0, sequence.size() - 1);
  }
  return {};
}

}  // namespace

std::vector<NodeId> wholeSequence(const Version& version, const Node& node) {
  const std::vector<NodeId> sequence = sequenceOf(version, node);
  return sequence.empty() ? std::vector{node.id}
                          : joined(version, sequence, 0, sequence.size() - 1);
}

std::vector<NodeId> meantIn(const Version& version, const Node& node, int frame) {
  const std::vector<NodeId> shown = shownBy(version, node, frame, false);
  return shown.empty() ? wholeSequence(version, node) : shown;
}

const Node* timedBy(const Version& version, NodeId row) {
  const Node* const node = version.find(row);
  if (!node || !sequenceOf(version, *node).empty()) return node;
  const Node* const around = keyFrameAround(version, row);
  return around ? around : node;
}

void selectAt(WVGDoc& document, NodeId row, int frame, bool onlyBetween) {
  const Version version = document.latest();
  const Node* const node = timedBy(version, row);
  std::vector<NodeId> chosen;
  // A missing node, a structural one or one that cannot be gone to leaves the list empty, but the
  // frame is still set below.
  if (node && !isStructural(node->treeNodeType) && canGoTo(version, *node))
    chosen = shownBy(version, *node, frame, onlyBetween);
  document.SetActiveFrame(frame);
  document.TreeMgr()->restore(document::Selection(chosen));
}

}  // namespace animation
