#include "effects/extrusion/GroupWalls.h"

#include "effects/extrusion/Shades.h"
#include "geometry/Bounds.h"

namespace effects {

namespace {

/// What was welded lies that close to the objects that it came from.
constexpr double nearest = 50;

}  // namespace

void GroupWalls::add(fills::FillPtr fill, const geometry::Path& area) {
  if (!wallColour(fill.get()) || area.isEmpty()) return;
  objects_.push_back(
      {std::move(fill), geometry::bounds(area).grown(nearest), geometry::Ruler(area)});
}

int GroupWalls::at(RealPoint place) const {
  for (std::size_t i = objects_.size(); i-- > 0;) {
    const Object& object = objects_[i];
    const bool isClose = place.x >= object.box.left && place.x <= object.box.right &&
                         place.y >= object.box.bottom && place.y <= object.box.top;
    if (!isClose) continue;
    const RealPoint edge = object.edge.at(object.edge.nearestDistance(place)).point;
    if (length(edge - place) <= nearest) return int(i);
  }
  return -1;
}

}  // namespace effects
