/*
 * Builds areas as paths and tells how they meet: when one that moves reaches another, whether two
 * overlap, whether one covers the other, and how deep a place lies on the side of a body. Moved
 * areas have corners rounded to whole units, so several tests allow a small distance instead of
 * asking for exact contact.
 */
#include "document/CoveredAreas.h"

#include <algorithm>

#include "geometry/Crossings.h"
#include "geometry/Hits.h"
#include "geometry/Shapes.h"
#include "geometry/Subpaths.h"

namespace document {

using geometry::Path;

namespace {

/// The nodes, and enough between them where an outline is round to touch others there.
std::vector<RealPoint> placesAlong(const Path& outline) {
  std::vector<RealPoint> places;
  for (const geometry::SegmentPlace part : segmentsOf(outline)) {
    const geometry::Segment side = part.segment();
    places.push_back(side.start);
    if (!side.isLine)
      for (const double t : {0.25, 0.5, 0.75}) places.push_back(side.at(t));
    // The end of a side is the start of the next one, so just the last side of a subpath adds its
    // own.
    if (part.endsSubpath()) places.push_back(side.end);
  }
  return places;
}

}  // namespace

Path areaOf(const Node& outline) {
  Path area = *outline.path;
  area.transform(outline.transformation);
  return area;
}

Path areaOf(RealPoint start, RealPoint end, RealPoint way) {
  Path area;
  area.moveTo(rounded(start));
  // The corners go round the parallelogram: from (0, 0) to (10, 0) along (0, 5) they are (0, 0),
  // (10, 0), (10, 5) and (0, 5).
  for (const RealPoint corner : {end, end + way, start + way}) area.lineTo(rounded(corner));
  area.close();
  return area;
}

Path areaAround(RealPoint place) {
  const Point there = rounded(place);
  return geometry::rectangle(Rect::between(there, there).grown(samePlace));
}

std::vector<double> passageOver(const Path& foot, const Path& area, RealPoint way) {
  std::vector<double> passage;
  // Corners of the area may run into sides of the foot, or sides of the area into corners of the
  // foot. The second case is the same movement seen from the area, hence the way back. With a way
  // of 20 to the right, a corner at 5 meets a side at 10 at 0.25. One meeting can be listed twice.
  const auto include = [&](const Path& outline, const Path& other, RealPoint along) {
    const std::vector<RealPoint> places = placesAlong(other);
    for (const geometry::SegmentPlace side : segmentsOf(outline))
      for (const RealPoint place : places)
        for (const auto& there : crossingsWithLine(side.segment(), place, place + along))
          passage.push_back(there.u);
  };
  include(foot, area, way);
  include(area, foot, way * -1);
  std::ranges::sort(passage);
  return passage;
}

// Where one lies wholly inside the other no outlines cross, so a point of each is tested too. Both
// need at least one point.
bool overlap(const Path& one, const Path& other) {
  return geometry::isInFill(one, other.points.front()) ||
         geometry::isInFill(other, one.points.front()) || !geometry::crossings(one, other).empty();
}

bool covers(const Path& face, const Path& other) {
  for (const geometry::SegmentPlace side : segmentsOf(other)) {
    const RealPoint corner = side.segment().start;
    if (!geometry::isInFill(face, corner) && !geometry::nearestPlace(face, corner, touching))
      return false;
  }
  return true;
}

bool surrounds(const Node& outline, RealPoint place) {
  return geometry::isInFill(*outline.path, outline.transformation.inverted().map(place));
}

std::optional<double> partBelow(const Node& end, RealPoint depth, RealPoint place) {
  std::optional<double> deep;
  const auto consider = [&](double begin) {
    // Keeps the smallest part from 0 to 1; what lies outside the way is passed over.
    if (begin >= 0 && begin <= deep.value_or(1)) deep = begin;
  };
  for (const geometry::Segment& side : sidesOf(end)) {
    const RealPoint along = place - side.start;
    // Finds a side whose start lies on the line through the place along the depth, within
    // samePlace. For a depth of (0, -100) and a place 30 below the start, the part is 3000 / 10000
    // = 0.3.
    if (std::abs(cross(along, depth)) <= samePlace * length(depth))
      consider(dot(along, depth) / dot(depth, depth));
    for (const auto& there : geometry::crossingsWithLine(side, place, place - depth))
      consider(there.u);
  }
  return deep;
}

bool isFilled(const Node& shape) {
  return shape.fill && !shape.fill->isNone();
}

RealPoint placeOn(const Version& version, const Node& shape) {
  const RealPoint middle = version.box(shape).centre();
  const std::vector<geometry::Segment> sides = sidesOf(shape);
  return sides.empty() || (isFilled(shape) && surrounds(shape, middle)) ? middle
                                                                        : sides.front().at(0.5);
}

}  // namespace document
