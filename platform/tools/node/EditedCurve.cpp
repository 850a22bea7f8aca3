#include "tools/node/EditedCurve.h"

#include "document/operations/shapes/PagePaths.h"
#include "geometry/Hits.h"
#include "geometry/Nodes.h"

namespace tools {

void EditedCurve::load(const ZAdadTransDoc& document) {
  for (const document::NodeId id : document.selection().ids()) {
    const document::Node* node = document.version().find(id);
    if (!node || !node->flags.nodeEditable || !node->path || document::isText(*node)) continue;
    const WNodeHandle object = document.handle(id);
    toPage_ = node->transformation;
    recipe_ = node->details ? node->details->recipe : nullptr;
    const geometry::Path before = std::exchange(path_, *node->path);
    if (std::exchange(object_, object) != object || before.types.size() != path_.types.size()) {
      return;
    }
    for (std::size_t i = 0; i < path_.types.size(); ++i) {
      path_.types[i].setEnabled(before.types[i].isEnabled());
    }
    return;
  }
  *this = {};
}

std::size_t EditedCurve::nodeOf(std::size_t control) const {
  return path_.types[control + 1].isControl() ? control - 1 : control + 1;
}

bool EditedCurve::isShown(std::size_t control) const {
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
      if (distance > least) continue;
      least = distance;
      best = {controls ? Hit::Kind::control : Hit::Kind::node, i};
    }
  };
  // A control point that lies on its node is out of reach; pull it out with Shift.
  look(false);
  if (best.kind == Hit::Kind::nothing) look(true);
  if (best.kind != Hit::Kind::nothing) return best;

  geometry::Path path = path_;
  path.transform(toPage_);
  if (const auto on = geometry::nearestPlace(path, place, within)) {
    return {Hit::Kind::segment, on->last, on->t};
  }
  return {};
}

void EditedCurve::chooseIn(const Rect& area) {
  for (std::size_t i = 0; i < path_.points.size(); ++i) {
    if (path_.types[i].isNode() && area.contains(onPage(i))) geometry::setEnabled(path_, i);
  }
}

}  // namespace tools
