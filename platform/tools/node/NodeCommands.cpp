/*
 * Changes paths by way of the enabled flags of their nodes. A table joins a command's number with
 * the function that carries it out and the one that tells whether it is possible, and
 * nodeCommand() looks it up, so a button and its action can't disagree. deleteSegment() and
 * moveElastically() stand beside the table, as they need to know a certain point as well.
 */
#include "tools/node/NodeCommands.h"

#include <algorithm>

#include "geometry/Nodes.h"
#include "geometry/Subpaths.h"
#include "names/commands.h"

namespace tools {

namespace {

using geometry::Joint;
using geometry::Path;
using geometry::PointKind;

// The table holds plain functions of a path, so the joint is a template argument instead of a
// second parameter.
template <Joint joint>
bool setJoint(Path& path) {
  return geometry::setJoints(path, joint);
}

/// Brings the nodes into line across or up, whichever they are nearer to.
bool align(Path& path) {
  Rect box;
  for (std::size_t i = 0; i < path.points.size(); ++i) {
    if (path.types[i].isNode() && path.types[i].isEnabled()) box.include(path.points[i]);
  }
  // Exactly one of the two flags is set. Chosen nodes that span 10 across and 40 up set the first;
  // a box as wide as it is high sets the second.
  const bool isUpright = box.width() < box.height();
  return geometry::alignNodes(path, isUpright, !isUpright);
}

bool reverse(Path& path) {
  geometry::reverse(path);
  return true;
}

/// The first and the last node become one, or a line joins them.
bool closeAll(Path& path) {
  bool changed = false;
  Path closed;
  // Closed subpaths are copied along unchanged, so the order of the subpaths stays. If none was
  // open, the answer is false.
  for (const geometry::Subpath& subpath : geometry::subpathsOf(path)) {
    Path part = geometry::extracted(path, subpath);
    if (!subpath.closed) {
      part.close();
      changed = true;
    }
    closed.append(part);
  }
  path = std::move(closed);
  return changed;
}

/// Fewer nodes where they hardly matter: the curve strays by a twentieth of a millimetre at most.
bool reduce(Path& path) {
  return geometry::reduceNodes(path, unitsPerMillimetre / 20.0);
}

// With 0 this is true of any path, which is how reversing is always possible.
template <std::size_t least>
bool areChosen(const Path& path) {
  return geometry::enabledCount(path) >= least;
}

bool isInnerChosen(const Path& path) {
  return geometry::enabledInnerCount(path) > 0;
}

bool areTwoEndsChosen(const Path& path) {
  return geometry::enabledCount(path) == 2 && !isInnerChosen(path);
}

template <PointKind... kinds>
bool isSegmentChosen(const Path& path) {
  // A segment goes by the kind of the point that ends it, so its last node has to be chosen;
  // choosing just the first isn't enough.
  return std::ranges::any_of(path.types, [](geometry::NodeType type) {
    return type.isEnabled() && ((type.kind() == kinds) || ...);
  });
}

constexpr NodeCommand commands[] = {
    {cmd::deleteNodes, &geometry::deleteNodes, &areChosen<1>},
    {cmd::addNodes, &geometry::addNodes, &isSegmentChosen<PointKind::line, PointKind::curve>},
    {cmd::joinNodes, &geometry::joinNodes, &areTwoEndsChosen},
    {cmd::breakCurve, &geometry::breakNodes, &isInnerChosen},
    {cmd::cornerNode, &setJoint<Joint::cusp>, &isInnerChosen},
    {cmd::smoothNode, &setJoint<Joint::smooth>, &isInnerChosen},
    {cmd::symmetricalNode, &setJoint<Joint::symmetrical>, &isInnerChosen},
    {cmd::makeSegmentStraight, &geometry::toLines, &isSegmentChosen<PointKind::curve>},
    {cmd::makeSegmentCurved, &geometry::toCurves, &isSegmentChosen<PointKind::line>},
    {cmd::alignNodes, &align, &areChosen<2>},
    {cmd::reverseDirection, &reverse, &areChosen<0>},
    {cmd::joinWithLine, &geometry::connectNodes, &areTwoEndsChosen},
    {cmd::reduceNodes, &reduce, &areChosen<2>},
    {cmd::closeCurve, &closeAll, &geometry::hasOpenSubpath},
};

/// The points from one node to another, as an open line.
void appendStretch(Path& to, const Path& from, std::size_t first, std::size_t last, bool goesOn) {
  // With `goesOn` the first point is left out, because the line already ends in that place.
  // Otherwise it begins a new subpath and gets the kind for that.
  for (std::size_t i = goesOn ? first + 1 : first; i <= last; ++i) {
    geometry::NodeType type = from.types[i];
    if (i == first) type.setKind(PointKind::start);
    type.setClosed(false);
    to.points.push_back(from.points[i]);
    to.types.push_back(type);
  }
}

}  // namespace

const NodeCommand* nodeCommand(UINT id) {
  const auto found = std::ranges::find(commands, id, &NodeCommand::id);
  return found == std::end(commands) ? nullptr : found;
}

void deleteSegment(Path& path, std::size_t last) {
  // A curve has two control points before its end: one that ends at 6 starts at 3, a line that
  // ends at 6 starts at 5.
  const std::size_t first = last - (path.types[last].kind() == PointKind::curve ? 3 : 1);
  Path rest;
  for (const geometry::Subpath& subpath : geometry::subpathsOf(path)) {
    // The first point of a subpath ends no segment, so a subpath is touched only if the point lies
    // after its first.
    if (last <= subpath.first || last > subpath.last) {
      rest.append(geometry::extracted(path, subpath));
      continue;
    }
    const bool hasBehind = last<subpath.last, hasBefore = first> subpath.first;
    if (subpath.closed) {
      // What remains of a closed subpath is one line, from behind the gap over the old start up to
      // the gap. Of points 0 to 4 without the line from 1 to 2, it keeps 2, 3, 4, 1; point 0 is
      // skipped, as 4 lies on it.
      if (hasBehind) appendStretch(rest, path, last, subpath.last, false);
      if (hasBefore) appendStretch(rest, path, subpath.first, first, hasBehind);
    } else {
      if (hasBefore) appendStretch(rest, path, subpath.first, first, false);
      if (hasBehind) appendStretch(rest, path, last, subpath.last, false);
    }
  }
  geometry::enableAll(rest, false);
  path = std::move(rest);
}

void moveElastically(Path& path, std::size_t held, RealPoint by) {
  // Distances and flags are read from this copy, since the path changes while the loop runs.
  const Path before = path;
  const auto distanceOf = [&](std::size_t i) {
    return length(RealPoint(before.points[i]) - before.points[held]);
  };
  for (const geometry::Subpath& subpath : geometry::subpathsOf(before)) {
    // Begins at 1 so that a subpath whose nodes all lie on the held point doesn't divide by zero
    // below.
    double farthest = 1;
    bool isTouched = false;
    for (std::size_t i = subpath.first; i <= subpath.last; ++i) {
      if (before.types[i].isNode()) farthest = std::max(farthest, distanceOf(i));
      isTouched |= before.types[i].isNode() && before.types[i].isEnabled();
    }
    for (std::size_t i = subpath.first; isTouched && i <= subpath.last; ++i) {
      // A control point moves by the share of its node, so the arm between them keeps its length
      // and direction but for rounding.
      const std::size_t node = !before.types[i].isControl()      ? i
                               : before.types[i + 1].isControl() ? i - 1
                                                                 : i + 1;
      // Chosen nodes go the whole way. One that lies half as far off as the farthest gets a part
      // of 0.5 and goes 0.5 * 0.5, a quarter of the way; the farthest stays put.
      const double part = before.types[node].isEnabled() ? 1 : 1 - distanceOf(node) / farthest;
      path.points[i] = rounded(RealPoint(before.points[i]) + by * (part * part));
    }
  }
}

}  // namespace tools
