/*
 * Keeps a working copy of one object's outline, in that object's own coordinates, whose enabled
 * flags are the choice of nodes. load() refreshes it from the selection and carries the choice
 * over where the points still match. The hit tests map points to the page through toPage_ and
 * compare there, so their distances are page distances. Points are addressed by index, which is
 * why a new outline with another number of points makes an old choice void.
 */
#include "tools/node/EditedCurve.h"

#include "document/Bends.h"
#include "document/EffectGroups.h"
#include "geometry/Hits.h"
#include "geometry/Nodes.h"
#include "geometry/Subpaths.h"
#include "tools/base/Pointing.h"
#include "tools/node/ChosenNodes.h"

namespace tools {

void EditedCurve::load(const ZAdadTransDoc& document) {
  // A body has the form of its shape.
  for (const document::NodeId id : withSources(document.version(), document.selection().ids())) {
    // The first object that can be reshaped ends the loop; if there is none, the curve is emptied
    // below.
    const document::Node* node = document.version().find(id);
    if (!node || !canReshape(document.version(), *node) ||
        node->pathType == document::PathType::connector) {
      continue;
    }
    const WNodeHandle object = document.handle(id);
    recipe_ = node->details ? node->details->recipe : nullptr;
    const document::OwnOutline own = ownOutlineOf(*node);
    isBent_ = own.isBent;
    toPage_ = own.toPage;
    const geometry::Path before = std::exchange(path_, *own.path);
    geometry::enableAll(path_, false);
    // The old flags mean the same nodes only in the same object with as many points as before.
    // Otherwise the choice stays empty, unless takeChosenNodes() has brought one.
    const bool isOther = std::exchange(object_, object) != object;
    if (takeChosenNodes(object, path_) || isOther || before.types.size() != path_.types.size())
      return;
    for (std::size_t i = 0; i < path_.types.size(); ++i) {
      path_.types[i].setEnabled(before.types[i].isEnabled());
    }
    return;
  }
  *this = {};
}

// A curve segment is stored as node, control, control, node. With nodes at 0 and 3, control 1 is
// followed by another control and belongs to 0, while control 2 is followed by a node and belongs
// to 3.
std::size_t EditedCurve::nodeOf(std::size_t control) const {
  return path_.types[control + 1].isControl() ? control - 1 : control + 1;
}

bool EditedCurve::isShown(std::size_t control) const {
  // The node before the segment: for control 1 it is 1 - 1 = 0, for control 2 it is 2 - 2 = 0. The
  // segment ends three points later, and one chosen end is enough to show both arms.
  const std::size_t first = path_.types[control + 1].isControl() ? control - 1 : control - 2;
  return path_.types[first].isEnabled() || path_.types[first + 3].isEnabled();
}

EditedCurve::Hit EditedCurve::hitAt(Point place, double within) const {
  Hit best;
  double least = within;
  const auto look = [&](bool controls) {
    for (std::size_t i = 0; i < path_.points.size(); ++i) {
      const bool isControl = path_.types[i].isControl();
      if (isControl != controls || (isControl && !isShown(i))) continue;
      const double distance = length(RealPoint(onPage(i)) - RealPoint(place));
      // An equal distance passes, so a later candidate replaces an earlier one. As `least` is kept
      // between the two calls below, this is what lets a node win over a control point in its
      // place.
      if (distance > least) continue;
      least = distance;
      best = {controls ? Hit::Kind::control : Hit::Kind::node, i};
    }
  };
  // Of a control point and a node in one place the node is meant.
  look(true);
  look(false);
  if (best.kind != Hit::Kind::nothing) return best;

  geometry::Path path = path_;
  path.transform(toPage_);
  if (const auto on = geometry::nearestPlace(path, place, within)) {
    return {Hit::Kind::segment, on->last, on->t};
  }
  return {};
}

std::optional<Point> EditedCurve::fixedNodeNear(Point place, double within) const {
  std::optional<Point> nearest;
  for (std::size_t i = 0; i < path_.points.size(); ++i) {
    if (!path_.types[i].isNode() || path_.types[i].isEnabled()) continue;
    const double distance = length(RealPoint(onPage(i)) - RealPoint(place));
    if (distance > within) continue;
    within = distance;
    nearest = onPage(i);
  }
  return nearest;
}

// `chosen` is the position of the last chosen node counted from 1, or 0 for none. With four nodes
// and the third chosen, forwards gives index 3, the fourth; backwards gives (3 + 4 - 2) % 4 = 1,
// the second. With none chosen these are the first and the last.
void EditedCurve::chooseNext(bool backwards) {
  std::vector<std::size_t> nodes;
  std::size_t chosen = 0;
  for (std::size_t i = 0; i < path_.points.size(); ++i) {
    if (!path_.types[i].isNode()) continue;
    if (path_.types[i].isEnabled()) chosen = nodes.size() + 1;
    nodes.push_back(i);
  }
  if (nodes.empty()) return;
  const std::size_t next = backwards ? (chosen ? chosen : 1) + nodes.size() - 2 : chosen;
  geometry::enableAll(path_, false);
  geometry::setEnabled(path_, nodes[next % nodes.size()]);
}

void EditedCurve::joinEnd(geometry::Path& path, std::size_t end, double within) const {
  // moveNodes() below shifts whatever is enabled, so the end has to be the sole enabled node. The
  // other end is enabled after that, as joinNodes() needs both.
  if (geometry::enabledCount(path) != 1 || !geometry::isOpenEnd(path, end)) return;
  const RealPoint place = toPage_.map(RealPoint(path.points[end]));
  for (std::size_t i = 0; i < path.points.size(); ++i) {
    if (i == end || !path.types[i].isNode() || !geometry::isOpenEnd(path, i)) continue;
    if (length(toPage_.map(RealPoint(path.points[i])) - place) > within) continue;
    geometry::moveNodes(path, RealPoint(path.points[i]) - RealPoint(path.points[end]));
    geometry::setEnabled(path, i);
    geometry::joinNodes(path);
    return;
  }
}

void EditedCurve::chooseIn(const Rect& area) {
  for (std::size_t i = 0; i < path_.points.size(); ++i) {
    if (path_.types[i].isNode() && area.contains(onPage(i))) geometry::setEnabled(path_, i);
  }
}

}  // namespace tools
