#include "document/SharedPlane.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

#include "document/DocumentData.h"
#include "document/MeasuringPlane.h"
#include "document/Reach.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Segment.h"

namespace document {

namespace {

/// Free lines don't tell on which plane they lie. They show a body if most of those that leave the
/// axes of this one run along another axis of the projection. Hatchings and corners that are cut
/// off do so, too: but only at the corners of a body do lines along all three axes meet.
bool showBody(const std::vector<const Node*>& lines, const CDrawingProfile& profile,
              const Matrix& plane) {
  constexpr double tolerance = 1e-3;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy);
  const std::array axes = {front.mapVector({1, 0}), front.mapVector({0, 1}),
                           profile.matrixOf(EDrawingPlane::zy).mapVector({1, 0})};
  constexpr unsigned all = 0b111;
  const auto isAlong = [](RealPoint way, RealPoint axis) {
    return std::abs(cross(axis, way)) <= tolerance * length(axis) * length(way);
  };
  /// Told of each line: where it is seen, and along which of the axes it runs.
  const auto forEachLine = [&](const auto& tell) {
    for (const Node* const line : lines) {
      for (const geometry::SegmentPlace side : segmentsOf(*line->path)) {
        if (!side.isLine()) continue;
        const geometry::Segment seen = side.segment().mapped(line->transformation);
        const RealPoint way = seen.end - seen.start;
        unsigned along = 0;
        for (std::size_t i = 0; i < axes.size(); ++i) along |= unsigned(isAlong(way, axes[i])) << i;
        if (length(way) > 0 && !tell(seen, along)) return;
      }
    }
  };
  double leaving = 0, alongOthers = 0;
  int others = 0;
  unsigned found = 0;
  forEachLine([&](const geometry::Segment& seen, unsigned along) {
    const RealPoint way = seen.end - seen.start;
    found |= along;
    if (isAlong(way, plane.mapVector({1, 0})) || isAlong(way, plane.mapVector({0, 1}))) return true;
    leaving += length(way);
    if (along) alongOthers += length(way), ++others;
    return true;
  });
  if (others < 2 || alongOthers <= leaving / 2) return false;
  if (found != all) return true;

  constexpr double near = unitsPerMillimetre / 20.0;
  std::map<std::pair<double, double>, unsigned> corners;
  bool doAllMeet = false;
  forEachLine([&](const geometry::Segment& seen, unsigned along) {
    for (const RealPoint end : {seen.start, seen.end})
      doAllMeet |= (corners[{std::round(end.x / near), std::round(end.y / near)}] |= along) == all;
    return !doAllMeet;
  });
  return doAllMeet;
}

}  // namespace

std::optional<Matrix> sharedPlane(const Version& version, const std::vector<NodeId>& objects,
                                  EDrawingPlane inUse) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  const Matrix plane = profile.matrixOf(inUse);
  std::vector<const Node*> lines;
  const bool isCommon = std::ranges::all_of(piecesOf(version, objects, {}), [&](const Node* piece) {
    if (isPartOfDimension(version, *piece)) return true;
    // An extruded body lies on several.
    const Node* const whole = version.parent(*piece);
    if (whole && whole->pathType == PathType::extrude && inUse != EDrawingPlane::flat) return false;
    const std::optional<Matrix> told = planeToldBy(*piece, profile, inUse);
    if (!told && piece->path) lines.push_back(piece);
    return told.value_or(plane) == plane;
  });
  return isCommon && !showBody(lines, profile, plane) ? std::optional(plane) : std::nullopt;
}

bool isSeenInProjection(const Version& version, const std::vector<NodeId>& objects,
                        const CDrawingProfile& profile) {
  std::vector<const Node*> lines = piecesOf(version, objects, {});
  std::erase_if(lines, [](const Node* piece) { return !piece->path; });
  return showBody(lines, profile, {});
}

}  // namespace document
