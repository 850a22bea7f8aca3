/*
 * Gathers the lines of the given objects and everything inside them, brought into place by each
 * object's transformation, and searches them for a direction. Both public functions build this
 * list anew for each call. One turns the tangent at the nearest line by a right angle; the other
 * takes that tangent itself or looks for lines from the place that touch a curve.
 */
#include "document/snapping/CurveGuides.h"

#include "document/snapping/ObjectPoints.h"
#include "geometry/Segment.h"

namespace document {

namespace {

using geometry::Segment;

/// A place that was snapped to a curve lies no farther from it.
constexpr double onCurve = 100;

// The pointer leads into the version, which must outlive the list.
struct Line {
  Segment segment;
  const Node* object;
};

void addLines(const Version& version, const Node& object, std::vector<Line>& lines) {
  version.forEachChild(object, [&](const Node& child) { addLines(version, child, lines); });
  if (!object.path) return;
  for (const geometry::SegmentPlace place : segmentsOf(*object.path)) {
    lines.push_back({place.segment().mapped(object.transformation), &object});
  }
}

std::vector<Line> linesOf(const Version& version, std::span<const NodeId> objects) {
  std::vector<Line> lines;
  for (const NodeId id : objects) {
    // Ids that the version doesn't know are passed over.
    if (const Node* object = version.find(id)) addLines(version, *object, lines);
  }
  return lines;
}

struct Nearest {
  double distance = HUGE_VAL;
  std::optional<RealPoint> tangent;
};

Nearest nearestOf(const std::vector<Line>& lines, RealPoint place) {
  Nearest nearest;
  for (const auto& [segment, object] : lines) {
    const Segment::Nearest found = segment.nearest(place);
    const double distance = std::sqrt(found.squaredDistance);
    const RealPoint tangent = segment.tangent(found.t);
    // Where the tangent has no length there is no direction to offer, so such a line is left out
    // even if it is nearest. Of equally near ones the first stays.
    if (distance < nearest.distance && length(tangent) > 0) nearest = {distance, tangent};
  }
  return nearest;
}

}  // namespace

std::optional<RealPoint> perpendicularWay(const Version& version, std::span<const NodeId> objects,
                                          RealPoint from, const Matrix& plane) {
  const auto tangent = nearestOf(linesOf(version, objects), from).tangent;
  if (!tangent) return std::nullopt;
  // The right angle is made on the flat plane and then mapped back, as a slanting plane doesn't
  // keep angles. Without a slant, (2, 1) becomes (-1, 2).
  const RealPoint along = plane.inverted().mapVector(*tangent);
  return plane.mapVector({-along.y, along.x});
}

std::optional<RealPoint> tangentWay(const Version& version, std::span<const NodeId> objects,
                                    RealPoint from) {
  const std::vector<Line> lines = linesOf(version, objects);
  if (const Nearest on = nearestOf(lines, from); on.distance <= onCurve) return on.tangent;
  std::optional<RealPoint> shortest;
  for (const auto& [segment, object] : lines) {
    for (const double t : segment.touches(from)) {
      const RealPoint way = touchingPlace(*object, from, segment.at(t)) - from;
      // Ways are measured from the place, so the shortest leads to the nearest touching point;
      // without one the result is empty.
      if (!shortest || length(way) < length(*shortest)) shortest = way;
    }
  }
  return shortest;
}

}  // namespace document
