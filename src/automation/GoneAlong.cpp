/*
 * Keeps shapes from being moved twice when a macro moves them and they also follow another shape.
 * goneWith() compares two versions to find the followers that made the same move, and GoneAlong
 * sums up for each shape what it went by itself and what it went along. Once both sums agree, they
 * are cleared and the surplus is taken back.
 */
#include "module/automation/GoneAlong.h"

#include <algorithm>
#include <iterator>
#include <set>
#include <utility>

#include "document/EffectGroups.h"
#include "document/Node.h"

using document::Node;
using document::NodeId;
using document::Version;

// If the shape has already gone along by 10, a wanted 10 makes both sums equal and gives 0. If 4
// of them were already made by itself, a wanted 6 gives -4.
Point GoneAlong::wayOf(NodeId shape, Point wanted) {
  Ways& ways = ways_[shape];
  const Point before = ways.alone;
  ways.alone = {before.x + wanted.x, before.y + wanted.y};
  if (ways.alone != ways.along) return wanted;
  ways = {};
  return {-before.x, -before.y};
}

// The opposite order: moved by itself by 10 and then taken along by 10, the shape has to go back
// by 10. Until the sums agree the answer is zero.
Point GoneAlong::wayBack(NodeId shape, Point gone) {
  Ways& ways = ways_[shape];
  ways.along = {ways.along.x + gone.x, ways.along.y + gone.y};
  if (ways.alone != ways.along) return {};
  const Point alone = std::exchange(ways, {}).alone;
  return {-alone.x, -alone.y};
}

std::vector<NodeId> goneWith(const Version& before, const Version& now, NodeId shape, Point way) {
  std::set<NodeId> others;
  const auto look = [&](const Node& node, const auto& self) -> void {
    if (node.details) {
      for (const NodeId id : node.details->links.followers) {
        const Node& follower = *before.find(id);
        // An effect group is not moved by itself here; its controls are what may have gone along.
        if (!isEffectGroup(follower)) {
          others.insert(id);
          continue;
        }
        for (const NodeId control : controlsOf(follower)) others.insert(control);
      }
    }
    before.forEachChild(node, [&](const Node& member) { self(member, self); });
  };
  look(*before.find(shape), look);
  const auto hasGone = [&](NodeId id) {
    const Node *const then = before.find(id), *const node = now.find(id);
    // Shapes inside the moved one are left out, as they move as part of it, and so are those
    // missing from either version.
    if (!then || !node || !goesAlong(before, *then) || before.isWithin(*then, shape)) return false;
    // Places of figures are rounded.
    return length(now.box(*node).centre() - before.box(*then).centre() - RealPoint(way)) < 3;
  };
  std::vector<NodeId> gone;
  std::ranges::copy_if(others, std::back_inserter(gone), hasGone);
  return gone;
}
