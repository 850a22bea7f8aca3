#include "document/SharedPlane.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "document/DocumentData.h"
#include "document/MeasuringPlane.h"
#include "document/Reach.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Segment.h"

namespace document {

namespace {

/// Free lines don't tell on which plane they lie. They show a body if most of those that leave the
/// axes of this one run along another axis of the projection.
bool showBody(const std::vector<const Node*>& lines, const CDrawingProfile& profile,
              const Matrix& plane) {
  constexpr double tolerance = 1e-3;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy);
  const std::array axes = {front.mapVector({1, 0}), front.mapVector({0, 1}),
                           profile.matrixOf(EDrawingPlane::zy).mapVector({1, 0})};
  const std::array own = {plane.mapVector({1, 0}), plane.mapVector({0, 1})};
  double leaving = 0, alongOthers = 0;
  for (const Node* const line : lines) {
    for (const geometry::SegmentPlace side : segmentsOf(*line->path)) {
      if (!side.isLine()) continue;
      const geometry::Segment seen = side.segment().mapped(line->transformation);
      const RealPoint way = seen.end - seen.start;
      const auto isAlong = [&](RealPoint axis) {
        return std::abs(cross(axis, way)) <= tolerance * length(axis) * length(way);
      };
      if (std::ranges::any_of(own, isAlong)) continue;
      leaving += length(way);
      if (std::ranges::any_of(axes, isAlong)) alongOthers += length(way);
    }
  }
  return alongOthers > leaving / 2;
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

}  // namespace document
