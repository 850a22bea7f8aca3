#include "tools/node/NodeCommands.h"

#include <algorithm>

#include "geometry/Nodes.h"
#include "geometry/Subpaths.h"

namespace tools {

namespace {

using geometry::Joint;
using geometry::Path;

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

constexpr NodeCommand commands[] = {
    {33922, &geometry::deleteNodes},
    {33923, &geometry::addNodes},
    {33924, &geometry::joinNodes, 2},
    {33925, &geometry::breakNodes},
    {33926, &setJoint<Joint::cusp>},
    {33927, &setJoint<Joint::smooth>},
    {33928, &setJoint<Joint::symmetrical>},
    {33929, &geometry::toLines},
    {33930, &geometry::toCurves},
    {33932, &align, 2},
    {33933, &reverse, 0},
    {33938, &geometry::connectNodes, 2},
    {33962, &reduce, 2},
    {36164, &closeAll, 0},
};

}  // namespace

const NodeCommand* nodeCommand(UINT id) {
  const auto found = std::ranges::find(commands, id, &NodeCommand::id);
  return found == std::end(commands) ? nullptr : found;
}

}  // namespace tools
