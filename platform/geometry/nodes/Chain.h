// A subpath as nodes with their handles: the form in which it is edited.
#pragma once

#include <vector>

#include "geometry/Segment.h"

namespace geometry::nodes {

struct Node {
  RealPoint place;
  /// The control points of the segments that end and that begin here. Beside a line they lie on the
  /// node.
  RealPoint handleBefore;
  RealPoint handleBehind;
  /// The segment that ends here is a line.
  bool lineBefore = true;
  Joint joint = Joint::cusp;
  bool enabled = false;

  /// The handles go along.
  void moveTo(RealPoint p);
};

struct Chain {
  std::vector<Node> nodes;
  bool closed = false;

  std::size_t size() const { return nodes.size(); }
  std::size_t next(std::size_t i) const { return i + 1 == size() ? 0 : i + 1; }
  std::size_t previous(std::size_t i) const { return i == 0 ? size() - 1 : i - 1; }
  /// A segment is named by the node that it ends at; an open chain has none at its first.
  bool hasSegment(std::size_t i) const { return closed || i > 0; }
  bool isEnd(std::size_t i) const { return !closed && (i == 0 || i + 1 == size()); }
  bool lineBehind(std::size_t i) const { return nodes[next(i)].lineBefore; }

  Segment segment(std::size_t i) const;
  /// Takes the controls over; the nodes stay where they are.
  void setSegment(std::size_t i, const Segment& segment);
  /// Appends a node that the segment leads to.
  void append(const Segment& segment, Joint joint, bool enabled);

  /// Leaves nodes out; what led through them becomes one line or curve. Nothing may be left.
  Chain without(const std::vector<bool>& deleted) const;

  /// Turns both handles until the curve passes the node as its joint tells.
  void align(std::size_t i);
  /// The same after one handle was moved: the other follows, or the moved one keeps to a line.
  void alignTo(std::size_t i, bool handleBehind);
  /// Joints that claim more than the shape shows give in.
  void settleJoints();

 private:
  Joint shownJoint(std::size_t i) const;
};

/// Whether a curve that comes and leaves in these directions turns no more than rounding tells.
bool runsOn(RealPoint before, RealPoint behind);

struct OpenEnd {
  std::size_t chain = 0;
  bool atStart = false;
};

std::vector<Chain> chainsOf(const Path& path);
/// Chains without nodes are left out.
Path pathOf(const std::vector<Chain>& chains);
/// In the order of the path.
std::vector<OpenEnd> enabledOpenEnds(const std::vector<Chain>& chains);

}  // namespace geometry::nodes
