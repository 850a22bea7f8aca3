#include "document/operations/shapes/Ties.h"

#include <algorithm>

#include "document/snapping/ObjectPoints.h"

namespace document {

namespace {

bool isEnd(LinkRole role) {
  return role == LinkRole::start || role == LinkRole::end || role == LinkRole::vertex;
}

/// Others, such as the centre, every object has.
bool isOnPath(int point) {
  return point >= 0 || point <= snapIndex::firstMidpoint;
}

int pointAt(const Version& version, const Node& object, RealPoint place) {
  constexpr double tolerance = 2;
  int found = snapIndex::none;
  findObjectPoints(version, object, {SnapKind::node, SnapKind::midpoint}, place, tolerance,
                   [&](const SnapPoint& point) {
                     if (found < 0) found = point.index;
                   });
  return found;
}

bool hasSameNodes(const std::vector<Point>& was, const std::vector<Point>& is) {
  if (was.size() != is.size()) return false;
  const auto sorted = [](std::vector<Point> points) {
    std::ranges::sort(points, {}, [](Point p) { return std::pair(p.x, p.y); });
    return points;
  };
  return was == is || sorted(was) != sorted(is);
}

}  // namespace

void keepTies(Draft& draft, const Version& before, NodeId from, NodeId to) {
  const Node& was = *before.find(from);
  if (!was.details) return;
  const std::vector<NodeId> followers = was.details->links.followers;
  for (const NodeId follower : followers) {
    const Node* node = draft.find(follower);
    if (!node || !node->details) continue;
    std::vector<Link> links = node->details->links.to;
    for (Link& link : links) {
      if (link.node != from || !isEnd(link.role)) continue;
      link.node = to;
      if (!isOnPath(link.point)) continue;
      const auto place = objectPoint(before, was, link.point);
      link.point = place ? pointAt(draft.version(), *draft.find(to), *place) : snapIndex::none;
    }
    if (links != node->details->links.to) draft.link(follower, std::move(links));
  }
}

void keepTiesToNodes(Draft& draft, const Version& before, NodeId object) {
  const Node& was = *before.find(object);
  if (!was.path || !was.details || was.details->links.followers.empty()) return;
  if (!hasSameNodes(was.path->points, draft.find(object)->path->points)) {
    keepTies(draft, before, object, object);
  }
}

}  // namespace document
