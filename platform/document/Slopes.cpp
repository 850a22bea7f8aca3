/*
 * Finds the slope on which a sheet of free lines leans, and tells what else lies there. The search
 * takes the two ways in which the sheet's edges run, and tries them at the edges of a level face
 * until the sheet crosses one. The matrix made there ties places across and heights to places
 * seen, and the later questions about levels and other sheets go through it.
 */
#include "document/Slopes.h"

#include <algorithm>

#include "base/Directions.h"
#include "document/CoveredAreas.h"
#include "geometry/Bounds.h"
#include "geometry/Hits.h"
#include "geometry/Subpaths.h"

namespace document {

namespace {

using geometry::Path;
using geometry::Segment;

/// As far as a hand can tell that draws free lines.
bool runsAlike(const Segment& edge, RealPoint way) {
  // The sine between both ways may be 0.05, nearly 3 degrees, and opposite ways count as one. A
  // curved edge never runs alike, so a single one makes runAlong fail.
  const RealPoint along = edge.end - edge.start;
  return edge.isLine && std::abs(cross(along, way)) <= 0.05 * length(along) * length(way);
}

/// The first edge that runs another way.
std::optional<RealPoint> otherWay(const std::vector<Segment>& edges, RealPoint way) {
  const auto other =
      std::ranges::find_if_not(edges, [&](const Segment& edge) { return runsAlike(edge, way); });
  return other == edges.end() ? std::nullopt : std::optional(other->end - other->start);
}

bool runAlong(const std::vector<Segment>& edges, RealPoint way, RealPoint other) {
  return std::ranges::all_of(
      edges, [&](const Segment& edge) { return runsAlike(edge, way) || runsAlike(edge, other); });
}

}  // namespace

std::optional<double> Slope::levelOfFoot(const Path& foot) const {
  double lowest = HUGE_VAL;
  RealPoint place;
  for (const geometry::SegmentPlace side : segmentsOf(foot)) {
    const RealPoint corner = side.segment().start;
    if (levelAt(corner) >= lowest) continue;
    lowest = levelAt(corner);
    place = corner;
  }
  // Only the surroundings of the lowest corner must be covered: the rest may reach beyond the
  // area.
  return covers(area, areaAround(place)) ? std::optional(lowest) : std::nullopt;
}

bool Slope::holds(const Node& sheet) const {
  return runAlong(sidesOf(sheet), lies.mapVector({1, 0}), lies.mapVector({0, 1})) &&
         overlap(area, areaOf(sheet));
}

bool runsTwoWays(const Node& sheet) {
  const std::vector<Segment> edges = sidesOf(sheet);
  if (edges.empty()) return false;
  const RealPoint way = edges.front().end - edges.front().start;
  // Edges that all run one way pass, too.
  return runAlong(edges, way, otherWay(edges, way).value_or(way));
}

std::optional<Slope> slopeLeaningOn(const Path& face, double level, const Node& sheet,
                                    const Matrix& ground, RealPoint out) {
  const std::vector<Segment> edges = sidesOf(sheet);
  const Path area = areaOf(sheet);
  if (!geometry::hasClosedSubpath(*sheet.path) || covers(face, area)) return std::nullopt;
  const RealPoint right = ground.mapVector({1, 0}), back = ground.mapVector({0, 1});
  for (const auto& [across, inwards] : {std::pair(right, back), std::pair(back, right)}) {
    const auto along = otherWay(edges, across);
    // With edges along inwards the sheet would lie level, and along out it would stand upright.
    // Ruling out the first also keeps the divisor below from being zero.
    if (!along || !runAlong(edges, across, *along) || runAlong(edges, across, inwards) ||
        runAlong(edges, across, out))
      continue;
    // So far it leads while it gets higher by one.
    const RealPoint up = *along * (cross(inwards, out) / cross(inwards, *along));
    for (const geometry::SegmentPlace each : segmentsOf(face)) {
      const Segment edge = each.segment();
      // The foot is where height 0 is seen, so the start of the edge comes to lie exactly at the
      // level. What remains of up without out runs along the ground: to that side of the edge the
      // face must lie, or the sheet would lead away from it.
      const RealPoint foot = edge.start - up * level,
                      overFace = edge.at(0.5) + unitOrRight(up - out) * touching;
      if (!edge.isLine || !isAlong(edge.end - edge.start, across) ||
          !geometry::isInFill(face, overFace))
        continue;
      const Slope slope{area, {across.x, up.x, foot.x, across.y, up.y, foot.y}};
      const Matrix flat = slope.lies.inverted();
      const geometry::Box box = geometry::exactBounds(area, flat);
      // The start of the edge is at 0 here, and its end may be on either side of it. The sheet
      // must share a part of that stretch and reach from the level to above it.
      const auto [from, to] = std::minmax({0.0, flat.map(edge.end).x});
      if (box.left < to && box.right > from && box.bottom < level + touching &&
          box.top > level + touching)
        return slope;
    }
  }
  return std::nullopt;
}

}  // namespace document
