#include "document/snapping/CurveGuides.h"

#include "geometry/Segment.h"

namespace document {

namespace {

using geometry::Segment;

/// A place that was snapped to a curve lies no farther from it.
constexpr double onCurve = 100;

void addSegments(const Version& version, const Node& object, std::vector<Segment>& segments) {
  version.forEachChild(object, [&](const Node& child) { addSegments(version, child, segments); });
  if (!object.path) return;
  for (const geometry::SegmentPlace place : segmentsOf(*object.path)) {
    segments.push_back(place.segment().mapped(object.transformation));
  }
}

std::vector<Segment> segmentsOf(const Version& version, std::span<const NodeId> objects) {
  std::vector<Segment> segments;
  for (const NodeId id : objects) {
    if (const Node* object = version.find(id)) addSegments(version, *object, segments);
  }
  return segments;
}

struct Nearest {
  double distance = HUGE_VAL;
  std::optional<RealPoint> tangent;
};

Nearest nearestOf(const std::vector<Segment>& segments, RealPoint place) {
  Nearest nearest;
  for (const Segment& segment : segments) {
    const Segment::Nearest found = segment.nearest(place);
    const double distance = std::sqrt(found.squaredDistance);
    const RealPoint tangent = segment.tangent(found.t);
    if (distance < nearest.distance && length(tangent) > 0) nearest = {distance, tangent};
  }
  return nearest;
}

}  // namespace

std::optional<RealPoint> perpendicularWay(const Version& version, std::span<const NodeId> objects,
                                          RealPoint from, const Matrix& plane) {
  const auto tangent = nearestOf(segmentsOf(version, objects), from).tangent;
  if (!tangent) return std::nullopt;
  const RealPoint along = plane.inverted().mapVector(*tangent);
  return plane.mapVector({-along.y, along.x});
}

std::optional<RealPoint> tangentWay(const Version& version, std::span<const NodeId> objects,
                                    RealPoint from) {
  const std::vector<Segment> segments = segmentsOf(version, objects);
  if (const Nearest on = nearestOf(segments, from); on.distance <= onCurve) return on.tangent;
  std::optional<RealPoint> shortest;
  for (const Segment& segment : segments) {
    for (const double t : segment.touches(from)) {
      const RealPoint way = segment.at(t) - from;
      if (!shortest || length(way) < length(*shortest)) shortest = way;
    }
  }
  return shortest;
}

}  // namespace document
