/*
 * Edits the nodes of a path, mostly those that are enabled: it splits, deletes, breaks, joins,
 * moves and reshapes them. An edit takes the path apart into chains, changes these and builds the
 * path anew from them, so point indices from before may no longer hold afterwards. The enabled
 * flags are the state that the functions share, and they tell the chain code where to work. To
 * reach a single place, some functions clear all flags, mark one node and run a chain edit; moving
 * a control or bending a segment then puts the former flags back, whereas adding one node leaves
 * only that node enabled.
 */
#include "geometry/Nodes.h"

#include <algorithm>
#include <utility>

#include "geometry/Subpaths.h"
#include "geometry/nodes/Chain.h"

namespace geometry {

using nodes::Chain;
using nodes::chainsOf;
using nodes::Node;
using nodes::OpenEnd;
using nodes::pathOf;

namespace {

// `change` edits a chain in place and tells whether it did. Joints are settled only in chains that
// changed, and the path is left untouched when none did.
template <class Change>
bool changeChains(Path& path, Change change) {
  std::vector<Chain> chains = chainsOf(path);
  bool changed = false;
  for (Chain& chain : chains) {
    if (!change(chain)) continue;
    chain.settleJoints();
    changed = true;
  }
  if (changed) path = pathOf(chains);
  return changed;
}

/// Parts the chosen segments at a parameter.
bool splitSegments(Path& path, double t) {
  // A segment belongs to the node where it ends, so an enabled node chooses the segment before it.
  // Both halves end in enabled nodes, which means that a second call splits both again.
  return changeChains(path, [&](Chain& chain) {
    Chain result{{}, chain.closed};
    bool changed = false;
    for (std::size_t i = 0; i < chain.size(); ++i) {
      const Node& node = chain.nodes[i];
      const bool split = node.enabled && chain.hasSegment(i);
      changed |= split;
      // The first node goes in without a segment; on a closed chain the one that ends here is
      // dealt with last, when the node before it exists.
      if (i == 0) {
        result.nodes.push_back(node);
        continue;
      }
      const Segment whole = chain.segment(i);
      if (split) {
        const auto [head, tail] = whole.split(t);
        result.append(head, whole.isLine ? Joint::cusp : Joint::smooth, true);
        result.append(tail, node.joint, true);
      } else {
        result.append(whole, node.joint, node.enabled);
      }
    }
    if (chain.closed) {
      // The segment that closes the chain ends at its first node.
      const Segment closing = chain.segment(0);
      if (chain.nodes[0].enabled) {
        const auto [head, tail] = closing.split(t);
        result.append(head, closing.isLine ? Joint::cusp : Joint::smooth, true);
        // The first node is in the result already, so the second half is set on it, not appended.
        result.setSegment(0, tail);
      } else {
        result.setSegment(0, closing);
      }
    }
    chain = std::move(result);
    return changed;
  });
}

/// Brings two open ends together: as one node, or by a line between them.
bool linkEnds(Path& path, bool byLine) {
  std::vector<Chain> chains = chainsOf(path);
  const std::vector<OpenEnd> ends = enabledOpenEnds(chains);
  if (ends.size() != 2) return false;

  // The joint needs the end of one chain to meet the start of the other, so the second chain is
  // turned round if both ends are of one kind. From here on only `ends[0].atStart` may be used, as
  // the value for `ends[1]` can be out of date.
  if (ends[0].chain != ends[1].chain && ends[0].atStart == ends[1].atStart) {
    // Both would run towards the joint, or both away from it.
    reverse(path, subpathsOf(path)[ends[1].chain]);
    chains = chainsOf(path);
  }
  const bool same = ends[0].chain == ends[1].chain;
  // `head` runs into the joint and `tail` leaves it. If the first end is the start of chain 2 and
  // the other the end of chain 5, `head` is 5 and `tail` is 2.
  const std::size_t head = !same && ends[0].atStart ? ends[1].chain : ends[0].chain;
  const std::size_t tail = !same && ends[0].atStart ? ends[0].chain : ends[1].chain;
  Node &last = chains[head].nodes.back(), &first = chains[tail].nodes.front();
  // A line between equal places would have no length, so the two nodes become one.
  if (last.place == first.place) byLine = false;
  if (!byLine) {
    // Merging the ends of a single node, or of a single line, would leave no more than a point.
    // Two nodes with a curve between them may still close into a loop.
    if (same && (chains[head].size() < 2 || (chains[head].size() == 2 && last.lineBefore))) {
      return false;
    }
    // Ends at (0, 0) and (10, 0) meet at (5, 0). The merged node keeps what leaves `first` and
    // takes over what arrives at `last`; the handle is copied only after the move, so that it
    // belongs to the new place.
    const RealPoint middle = (last.place + first.place) * 0.5;
    last.moveTo(middle);
    first.moveTo(middle);
    first.lineBefore = last.lineBefore;
    first.handleBefore = last.handleBefore;
    first.joint = Joint::cusp;
    // `last` refers to no node after this.
    chains[head].nodes.pop_back();
  }
  if (same) {
    chains[head].closed = true;
  } else {
    std::vector<Node> joined = std::move(chains[head].nodes);
    joined.insert(joined.end(), chains[tail].nodes.begin(), chains[tail].nodes.end());
    // Both chains are emptied before the joined nodes are stored, because `ends[0].chain` is one
    // of the two. The other stays in the list without nodes.
    chains[head].nodes.clear();
    chains[tail].nodes.clear();
    chains[ends[0].chain].nodes = std::move(joined);
  }
  path = pathOf(chains);
  return true;
}

/// Nodes that stay smooth beside a line follow when the line turns.
void followLines(Chain& chain) {
  // Only a node with a line on one side and a curve on the other matters here. If just one end of
  // that line is enabled, the line may have turned, and the node is aligned to it again.
  for (std::size_t i = 0; i < chain.size(); ++i) {
    const Node& node = chain.nodes[i];
    if (node.joint == Joint::cusp || chain.isEnd(i)) continue;
    const bool lineBefore = node.lineBefore, lineBehind = chain.lineBehind(i);
    if (lineBefore == lineBehind) continue;
    const std::size_t other = lineBefore ? chain.previous(i) : chain.next(i);
    if (chain.nodes[other].enabled != node.enabled) chain.align(i);
  }
}

// Calls `place` for the enabled nodes and counts each as a change, even if it ends up where it
// was. The lines are followed only when all nodes of the chain have moved, since aligning depends
// on the neighbours too.
template <class Place>
bool placeNodes(Path& path, Place place) {
  return changeChains(path, [&](Chain& chain) {
    bool changed = false;
    for (Node& node : chain.nodes) {
      if (!node.enabled) continue;
      place(node);
      changed = true;
    }
    if (changed) followLines(chain);
    return changed;
  });
}

/// The first point of the segment that ends at a point.
std::size_t startOf(const Path& path, std::size_t last) {
  // A curve has two control points before its last point: one that ends at 6 starts at 3, while a
  // line that ends at 6 starts at 5.
  return last - (path.types[last].kind() == PointKind::curve ? 3 : 1);
}

bool endsSegment(const Path& path, std::size_t point) {
  return point < path.types.size() && path.types[point].isSegmentEnd();
}

}  // namespace

// The first and last points of a closed subpath are one node, so their flags must agree.
void setEnabled(Path& path, std::size_t point, bool on) {
  path.types[point].setEnabled(on);
  if (!path.types[point].isClosed()) return;
  const Subpath subpath = subpathAt(path, point);
  path.types[subpath.first].setEnabled(on);
  path.types[subpath.last].setEnabled(on);
}

void enableAll(Path& path, bool on) {
  // Control points are switched off even when `on` is true.
  for (NodeType& type : path.types) type.setEnabled(on && !type.isControl());
}

std::size_t enabledCount(const Path& path) {
  return std::size_t(std::ranges::count_if(
      path.types, [](NodeType type) { return type.isNode() && type.isEnabled(); }));
}

std::size_t enabledInnerCount(const Path& path) {
  std::size_t count = 0;
  for (std::size_t i = 0; i < path.types.size(); ++i) {
    count += path.types[i].isNode() && path.types[i].isEnabled() && !isOpenEnd(path, i);
  }
  return count;
}

bool addNodes(Path& path) {
  return splitSegments(path, 0.5);
}

// Gives back the index of the node at `t`, which is then the only one enabled. At 0 or below it is
// the start of the segment, at 1 or above its end, and neither case splits anything.
std::size_t addNode(Path& path, std::size_t last, double t) {
  enableAll(path, false);
  if (t > 0 && t < 1) {
    setEnabled(path, last);
    splitSegments(path, t);
    // The split leaves the end of the segment enabled as well. For a curve over points 0 to 3 the
    // new node is point 3, and the old end has moved on to 6.
    enableAll(path, false);
  }
  // The new node stands where the segment's last one was.
  const std::size_t node = t > 0 ? last : startOf(path, last);
  setEnabled(path, node);
  return node;
}

bool deleteNodes(Path& path) {
  return changeChains(path, [](Chain& chain) {
    std::vector<bool> deleted;
    for (const Node& node : chain.nodes) deleted.push_back(node.enabled);
    // Without this, a chain with nothing to delete would count as changed.
    if (std::ranges::find(deleted, true) == deleted.end()) return false;
    chain = chain.without(deleted);
    return true;
  });
}

// A closed chain is first opened at an enabled node; after that, open chains are cut at their
// enabled inner nodes. The node at a cut is doubled, so both pieces have it as an end.
bool breakNodes(Path& path) {
  std::vector<Chain> result;
  bool changed = false;
  for (Chain& chain : chainsOf(path)) {
    if (chain.closed) {
      const auto first = std::ranges::find(chain.nodes, true, &Node::enabled);
      if (first != chain.nodes.end()) {
        // It begins and ends at the break.
        std::rotate(chain.nodes.begin(), first, chain.nodes.end());
        // Closed A B C D with B and D enabled becomes the open B C D A B here, and the loop below
        // then cuts it into B C D and D A B.
        chain.nodes.push_back(chain.nodes.front());
        chain.closed = false;
        changed = true;
      }
    }
    result.emplace_back(Chain{{}, chain.closed});
    for (std::size_t i = 0; i < chain.size(); ++i) {
      result.back().nodes.push_back(chain.nodes[i]);
      // A chain that is still closed has no enabled node and is copied whole. The ends of an open
      // one have nothing to part.
      if (chain.closed || chain.isEnd(i) || !chain.nodes[i].enabled) continue;
      result.push_back({{chain.nodes[i]}, false});
      changed = true;
    }
  }
  for (Chain& chain : result) chain.settleJoints();
  if (changed) path = pathOf(result);
  return changed;
}

bool joinNodes(Path& path) {
  if (!linkEnds(path, false)) return false;
  // Merging makes the node a corner. It is still enabled, so this can turn it smooth if its two
  // sides run on into each other; other enabled corners are looked at as well.
  findJoints(path, true);
  return true;
}

bool connectNodes(Path& path) {
  return linkEnds(path, true);
}

bool toLines(Path& path) {
  return changeChains(path, [](Chain& chain) {
    bool changed = false;
    for (std::size_t i = 0; i < chain.size(); ++i) {
      // A loop from a node to itself has no line.
      if (!chain.nodes[i].enabled || !chain.hasSegment(i) || chain.size() == 1) continue;
      // What is a line already does not count as a change.
      if (chain.nodes[i].lineBefore) continue;
      chain.setSegment(i,
                       Segment::line(chain.nodes[chain.previous(i)].place, chain.nodes[i].place));
      changed = true;
    }
    return changed;
  });
}

bool toCurves(Path& path) {
  return changeChains(path, [](Chain& chain) {
    bool changed = false;
    for (std::size_t i = 0; i < chain.size(); ++i) {
      if (!chain.nodes[i].enabled || !chain.hasSegment(i) || !chain.nodes[i].lineBefore) continue;
      Segment curve = chain.segment(i);
      // Only the kind changes; the control points are those that the segment brings along.
      curve.isLine = false;
      chain.setSegment(i, curve);
      changed = true;
    }
    return changed;
  });
}

void findJoints(Path& path, bool onlyEnabled) {
  // Shorter handles have no direction that means something.
  constexpr double shortest = 100;
  // Goes from subpath to subpath, with `last` moved up to the final point of each.
  for (std::size_t first = 0, last = 0; first < path.types.size(); first = ++last) {
    while (last + 1 < path.types.size() && !path.types[last + 1].isStart()) ++last;
    // The ends of an open subpath are passed over. In a closed one the first point is looked at on
    // behalf of the last, which is the same node.
    for (std::size_t i = path.types[first].isClosed() ? first : first + 1; i < last; ++i) {
      const NodeType type = path.types[i];
      if (type.isControl() || type.joint() != Joint::cusp || (onlyEnabled && !type.isEnabled()))
        continue;
      // The point before the first one of a closed subpath is `last - 1`, as `last` itself lies at
      // the same node.
      const std::size_t before = i == first ? last - 1 : i - 1;
      // A corner between two lines stays one; at least one side has to be a curve.
      if (!path.types[before].isControl() && !path.types[i + 1].isControl()) continue;
      const RealPoint node = path.points[i], in = node - path.points[before],
                      out = RealPoint(path.points[i + 1]) - node;
      // Where one side is a line, its whole length counts as the handle. Lengths of 40 and 500
      // leave the corner as it is, because the shorter is below 100.
      if (std::min(length(in), length(out)) < shortest || !nodes::runsOn(in, out)) continue;
      path.types[i].setJoint(Joint::smooth);
      if (i == first) path.types[last].setJoint(Joint::smooth);
    }
  }
}

bool setJoints(Path& path, Joint joint) {
  return changeChains(path, [&](Chain& chain) {
    bool changed = false;
    for (std::size_t i = 0; i < chain.size(); ++i) {
      Node& node = chain.nodes[i];
      // An open end has only one side, so it gets no joint.
      if (!node.enabled || node.joint == joint || chain.isEnd(i)) continue;
      // Two lines always meet in a corner.
      if (joint != Joint::cusp && node.lineBefore && chain.lineBehind(i)) continue;
      node.joint = joint;
      chain.align(i);
      changed = true;
    }
    return changed;
  });
}

bool moveNodes(Path& path, RealPoint by) {
  return placeNodes(path, [&](Node& node) { node.moveTo(node.place + by); });
}

bool transformNodes(Path& path, const Matrix& matrix) {
  return placeNodes(path, [&](Node& node) {
    // The handles are mapped on their own, so that they turn and scale with the node and are not
    // merely carried along.
    node.place = matrix.map(node.place);
    node.handleBefore = matrix.map(node.handleBefore);
    node.handleBehind = matrix.map(node.handleBehind);
  });
}

// The last enabled node in path order stays where it is and sets the line for the others. If it is
// at (40, 10) and only `sameX` is set, a node at (5, 7) goes to (40, 7).
bool alignNodes(Path& path, bool sameX, bool sameY) {
  std::size_t last = path.types.size();
  while (last > 0 && !(path.types[last - 1].isNode() && path.types[last - 1].isEnabled())) --last;
  if (last == 0 || !(sameX || sameY)) return false;
  const RealPoint to = path.points[last - 1];
  return placeNodes(path, [&](Node& node) {
    node.moveTo({sameX ? to.x : node.place.x, sameY ? to.y : node.place.y});
  });
}

bool moveControl(Path& path, std::size_t control, Point to, bool makesCorner) {
  if (control >= path.types.size() || !path.types[control].isControl()) return false;
  // Of the two controls in a curve, the first is followed by another control and belongs to the
  // node before it, the second to the node after. With points 0 to 3, control 1 belongs to node 0
  // and control 2 to node 3.
  const bool behind = path.types[control + 1].isControl();
  // Marks show where its node is among the chains; what was enabled is kept aside.
  const std::vector<NodeType> kept = path.types;
  enableAll(path, false);
  setEnabled(path, behind ? control - 1 : control + 1);
  changeChains(path, [&](Chain& chain) {
    const auto node = std::ranges::find(chain.nodes, true, &Node::enabled);
    if (node == chain.nodes.end()) return false;
    const std::size_t place = std::size_t(node - chain.nodes.begin());
    (behind ? node->handleBehind : node->handleBefore) = to;
    // Beside a line, a smooth node would tie the handle to the direction of that line; as a corner
    // it lets the handle go anywhere.
    if (makesCorner && (behind ? node->lineBefore : chain.lineBehind(place)))
      node->joint = Joint::cusp;
    chain.alignTo(place, behind);
    return true;
  });
  // The flags go back index by index, which relies on the rebuilt path having its points in the
  // same number and order.
  for (std::size_t i = 0; i < kept.size(); ++i) path.types[i].setEnabled(kept[i].isEnabled());
  return true;
}

// `last` must end a segment. The ends of the range are shut out because the shifts below divide by
// `t` and by `1 - t`.
bool bendSegment(Path& path, std::size_t last, double t, RealPoint by) {
  if (!endsSegment(path, last) || !(t > 0 && t < 1)) return false;
  // Taken before the edit, while the kind of the segment is still the old one.
  const std::size_t first = startOf(path, last);
  const std::vector<NodeType> kept = path.types;
  enableAll(path, false);
  setEnabled(path, last);
  changeChains(path, [&](Chain& chain) {
    const auto node = std::ranges::find(chain.nodes, true, &Node::enabled);
    if (node == chain.nodes.end()) return false;
    const std::size_t i = std::size_t(node - chain.nodes.begin());
    Segment s = chain.segment(i);
    s.isLine = false;
    // The nearer control point moves farther, and the curve runs through the new place.
    const double u = 1 - t, both = u * u + t * t;
    // In a cubic the control points weigh 3uut and 3utt at `t`, so these shifts add up to exactly
    // `by` there. At 0.25 the first moves by about 2.13 times `by` and the second by about 0.71
    // times.
    s.control1 = s.control1 + by * (1 / (3 * t * both));
    s.control2 = s.control2 + by * (1 / (3 * u * both));
    chain.setSegment(i, s);
    // Both control points have moved, so the nodes at both ends are aligned, each told on which
    // side its handle changed.
    chain.alignTo(i, false);
    chain.alignTo(chain.previous(i), true);
    return true;
  });
  enableAll(path, false);
  // A line has gained two control points.
  const std::size_t gained = path.types.size() - kept.size();
  for (std::size_t i = 0; i < kept.size(); ++i) {
    if (i > first && i < last) continue;
    // If a line from point 4 to 5 became a curve, its end is now point 7, so flags from 5 on move
    // up by two. A segment that was a curve gains nothing, and its flags stay in place.
    path.types[i + (i >= last ? gained : 0)].setEnabled(kept[i].isEnabled());
  }
  return true;
}

}  // namespace geometry
