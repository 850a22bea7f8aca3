/*
 * Turns a path into chains of nodes that can be edited, and back. A segment has no object of its
 * own in a chain: its two controls are shared out between the node before it and the node it ends
 * at, and reading or setting a segment goes through both. Edits work in real numbers, and rounding
 * waits until the path is written again. In a closed chain the first node stands for the closing
 * point too, so reading merges the two and writing repeats the point.
 */
#include "geometry/nodes/Chain.h"

#include <algorithm>

#include "geometry/PointFit.h"
#include "geometry/Subpaths.h"

namespace geometry::nodes {

// The shift has to be taken before the place is overwritten. Handles that lie on the node, as
// beside a line, stay on it.
void Node::moveTo(RealPoint p) {
  const RealPoint by = p - place;
  place = p;
  handleBefore = handleBefore + by;
  handleBehind = handleBehind + by;
}

// In a closed chain, node 0 gives the segment from the last node back to the first. An open chain
// has no such segment, so ask hasSegment first.
Segment Chain::segment(std::size_t i) const {
  const Node &from = nodes[previous(i)], &to = nodes[i];
  return to.lineBefore ? Segment::line(from.place, to.place)
                       : Segment::curve(from.place, from.handleBehind, to.handleBefore, to.place);
}

void Chain::setSegment(std::size_t i, const Segment& segment) {
  Node &from = nodes[previous(i)], &to = nodes[i];
  to.lineBefore = segment.isLine;
  // For a line both handles fall back onto their nodes, which keeps the rule that the other
  // methods count on when they measure handles.
  from.handleBehind = segment.isLine ? from.place : segment.control1;
  to.handleBefore = segment.isLine ? to.place : segment.control2;
}

void Chain::append(const Segment& segment, Joint joint, bool enabled) {
  // The handle behind waits on the node until a next segment sets it. The chain must already have
  // a node, or the segment would lead from the new node to itself.
  nodes.push_back({segment.end, segment.end, segment.end, segment.isLine, joint, enabled});
  setSegment(size() - 1, segment);
}

Chain Chain::without(const std::vector<bool>& deleted) const {
  Chain result{{}, closed};
  // Going round from the first node that stays means that a gap across the start of a closed chain
  // is joined like the others. With nodes 0 to 3 and 0 deleted, the round is 2, 3, 0, 1, and the
  // last two segments become one.
  const std::size_t first = std::size_t(std::ranges::find(deleted, false) - deleted.begin());
  if (first == size()) return result;
  result.nodes.push_back(nodes[first]);
  std::vector<Segment> between;
  for (std::size_t k = 1; k <= size(); ++k) {
    const std::size_t i = (first + k) % size();
    // An open chain ends here, so segments that led only to deleted nodes at its end are dropped.
    if (!hasSegment(i)) break;
    between.push_back(segment(i));
    if (deleted[i]) continue;
    // A segment between two nodes that both stay is taken over as it is; only joined ones are
    // fitted.
    const Segment joined = between.size() == 1 ? between.front() : fitSegments(between).curve;
    between.clear();
    // Back at the start, the node is already in the result and only lacks the segment that leads
    // to it.
    if (i == first) {
      result.setSegment(0, joined);
    } else {
      result.append(joined, nodes[i].joint, nodes[i].enabled);
    }
  }
  // A single node is no line.
  if (result.size() == 1 && (!closed || result.nodes[0].lineBefore)) result.nodes.clear();
  return result;
}

void Chain::align(std::size_t i) {
  Node& node = nodes[i];
  if (node.joint == Joint::cusp || isEnd(i)) return;
  if (node.lineBefore || lineBehind(i)) return alignTo(i, node.lineBefore);

  // Unit vectors are added so that a long handle does not outweigh a short one. Arms (10, 0) and
  // (0, 30) give the direction (1, 1); a smooth joint keeps the lengths 10 and 30, a symmetrical
  // one gets 20 for both.
  const RealPoint before = node.place - node.handleBefore, behind = node.handleBehind - node.place;
  double sizeBefore = length(before), sizeBehind = length(behind);
  RealPoint direction = before * (sizeBefore > 0 ? 1 / sizeBefore : 0) +
                        behind * (sizeBehind > 0 ? 1 / sizeBehind : 0);
  // Handles that oppose each other leave it to the neighbours.
  if (length(direction) < 1e-3) direction = nodes[next(i)].place - nodes[previous(i)].place;
  const double size = length(direction);
  // The neighbours lie on the same place as well, so there is no direction to turn to.
  if (size == 0) return;
  direction = direction * (1 / size);
  if (node.joint == Joint::symmetrical) sizeBefore = sizeBehind = (sizeBefore + sizeBehind) / 2;
  node.handleBefore = node.place - direction * sizeBefore;
  node.handleBehind = node.place + direction * sizeBehind;
}

void Chain::alignTo(std::size_t i, bool behind) {
  Node& node = nodes[i];
  if (node.joint == Joint::cusp || isEnd(i)) return;
  RealPoint& moved = behind ? node.handleBehind : node.handleBefore;
  RealPoint& other = behind ? node.handleBefore : node.handleBehind;
  if (behind ? node.lineBefore : lineBehind(i)) {
    // A smooth joint with a line has its handle on the line's prolongation.
    const RealPoint along = node.place - nodes[behind ? previous(i) : next(i)].place;
    // The handle keeps its length and only turns. A line without length gives no direction, and
    // the handle stays.
    const double size = length(along);
    if (size > 0) moved = node.place + along * (length(moved - node.place) / size);
    return;
  }
  // The other handle goes to the opposite side. With the node at (0, 0), the moved handle at (-3,
  // -4) and the other 10 long, the other lands on (6, 8), or on (3, 4) if the joint is
  // symmetrical.
  const RealPoint arm = node.place - moved;
  const double size = length(arm);
  if (size == 0) return;
  const double reach = node.joint == Joint::symmetrical ? size : length(other - node.place);
  other = node.place + arm * (reach / size);
}

Joint Chain::shownJoint(std::size_t i) const {
  const Node& node = nodes[i];
  if (isEnd(i) || (node.lineBefore && lineBehind(i))) return Joint::cusp;
  const bool besideLine = node.lineBefore || lineBehind(i);
  // Handles beside a line lie on the node and have no direction, so the neighbour's place stands
  // in for them.
  const RealPoint before =
      node.place - (node.lineBefore ? nodes[previous(i)].place : node.handleBefore);
  const RealPoint behind = (lineBehind(i) ? nodes[next(i)].place : node.handleBehind) - node.place;
  if (!runsOn(before, behind)) return Joint::cusp;
  return !besideLine && length(behind - before) <= 3 ? Joint::symmetrical : Joint::smooth;
}

// Arms (100, 0) and (100, 2) have a cross product of 200 within a room of 300 and run on; with
// (100, 4) it is 400 and they do not. The dot product rules out a curve that turns back. An arm of
// no length runs on with whatever follows.
bool runsOn(RealPoint before, RealPoint behind) {
  // Whole units leave that much room.
  const double room = 1.5 * (length(before) + length(behind));
  return std::abs(cross(before, behind)) <= room && dot(before, behind) >= -room;
}

void Chain::settleJoints() {
  for (std::size_t i = 0; i < size(); ++i) {
    // Taking the smaller needs Joint to be ordered from cusp up to symmetrical. A smooth joint is
    // not raised, even if its handles are equally long.
    if (nodes[i].joint != Joint::cusp) nodes[i].joint = std::min(nodes[i].joint, shownJoint(i));
  }
}

std::vector<Chain> chainsOf(const Path& path) {
  std::vector<Chain> chains;
  SegmentWalk walk(path);
  for (const Subpath& subpath : subpathsOf(path)) {
    Chain chain;
    const NodeType first = path.types[subpath.first];
    const RealPoint start = path.points[subpath.first];
    chain.nodes.push_back({start, start, start, true, first.joint(), first.isEnabled()});
    // One walk serves the whole path, so this stops at the first segment beyond the subpath and
    // leaves it for the next round.
    for (; !(walk == SegmentWalk::End{}) && (*walk).last() <= subpath.last; ++walk) {
      const NodeType type = path.types[(*walk).last()];
      chain.append((*walk).segment(), type.joint(), type.isEnabled());
    }
    if (subpath.closed && chain.size() > 1) {
      // The point that closes the subpath is its first node.
      const Node& closing = chain.nodes.back();
      // The first node already has the handle behind it; the closing one brings what lies before.
      // Its joint is dropped in favour of the first point's.
      Node& node = chain.nodes.front();
      node.lineBefore = closing.lineBefore;
      node.handleBefore = closing.handleBefore;
      node.enabled |= closing.enabled;
      chain.nodes.pop_back();
      chain.closed = true;
    }
    chains.push_back(std::move(chain));
  }
  return chains;
}

Path pathOf(const std::vector<Chain>& chains) {
  Path path;
  for (const Chain& chain : chains) {
    if (chain.nodes.empty()) continue;
    // Works on the point written last, so it must follow directly on the call that adds the node.
    const auto finishNode = [&](const Node& node) {
      path.types.back().setJoint(node.joint);
      path.types.back().setEnabled(node.enabled);
    };
    const std::size_t first = path.points.size();
    path.moveTo(rounded(chain.nodes.front().place));
    finishNode(chain.nodes.front());
    // For a closed chain this goes one step further, to node 0 again, and so writes the closing
    // segment and repeats the first point.
    for (std::size_t i = 1; i <= chain.size(); ++i) {
      if (i == chain.size() && !chain.closed) break;
      const std::size_t node = i % chain.size();
      appendSegment(path, chain.segment(node));
      finishNode(chain.nodes[node]);
    }
    if (chain.closed) {
      path.types[first].setClosed(true);
      path.types.back().setClosed(true);
    }
  }
  return path;
}

std::vector<OpenEnd> enabledOpenEnds(const std::vector<Chain>& chains) {
  std::vector<OpenEnd> ends;
  for (std::size_t i = 0; i < chains.size(); ++i) {
    const Chain& chain = chains[i];
    if (chain.closed || chain.nodes.empty()) continue;
    if (chain.nodes.front().enabled) ends.push_back({i, true});
    // A single node is both ends at once and is listed only as a start.
    if (chain.size() > 1 && chain.nodes.back().enabled) ends.push_back({i, false});
  }
  return ends;
}

}  // namespace geometry::nodes
