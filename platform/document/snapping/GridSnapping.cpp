#include "document/snapping/GridSnapping.h"

#include <algorithm>

#include "document/FacingPages.h"
#include "document/Paper.h"

namespace document {

namespace {

/// Each of two papers that face each other has its own, through its zero point.
DocumentGrid gridUnder(RealPoint pointer, const Version& version, DocumentGrid grid) {
  const Point here = rounded(pointer);
  Point place = here;
  const Version shown = turnedTo(version, place);
  const Point own = zeroOf(version), other = zeroOf(shown);
  grid.origin = grid.origin + RealPoint{double(other.x) - own.x + here.x - place.x,
                                        double(other.y) - own.y + here.y - place.y};
  return grid;
}

/// Whether the pointer holds a dragged box by a side whose way `runs` as it should.
template <class Runs>
bool isHeldBySide(const SnapRequest& request, Runs runs) {
  if (!request.dragged) return false;
  const BoxCorners& corners = *request.dragged;
  constexpr std::pair<int, int> sides[] = {{0, 1}, {2, 3}, {0, 2}, {1, 3}};
  return std::ranges::any_of(sides, [&](std::pair<int, int> ends) {
    const RealPoint start = corners[ends.first], side = corners[ends.second] - start;
    return runs(side) &&
           std::abs(cross(side, request.pointer - start)) <= request.pixel / 2 * length(side);
  });
}

RealPoint centreOf(const BoxCorners& corners) {
  return (corners.front() + corners.back()) * 0.5;
}

}  // namespace

RealPoint placeOnGrid(const Version& version, const DocumentGrid& own, const SnapRequest& request) {
  const RealPoint pointer = request.pointer;
  if (const auto& steps = request.steps)
    return DocumentGrid{steps->from, own.step}.nearest(pointer, steps->plane);
  const DocumentGrid grid = gridUnder(pointer, version, own);
  const auto toGrid = [&](RealPoint place) { return grid.nearest(place, request.plane) - place; };
  if (!request.dragged) return pointer + toGrid(pointer);
  const BoxCorners& corners = *request.dragged;
  const RealPoint way = pointer - request.anchor.value_or(pointer);
  const auto wasOnGrid = [&](RealPoint place) { return grid.holds(place - way, request.plane); };
  const RealPoint centre = centreOf(corners);
  if (wasOnGrid(centre)) return pointer + toGrid(centre);
  return pointer + toGrid(*std::ranges::min_element(corners, {}, [&](RealPoint corner) {
           return std::pair(!wasOnGrid(corner), length(toGrid(corner)));
         }));
}

bool isHeldAlong(const SnapLine& line, const SnapRequest& request) {
  const RealPoint way = line.segment.end - line.segment.start;
  return line.segment.isLine && isHeldBySide(request, [&](RealPoint side) {
           return std::abs(cross(side, way)) <= 1e-3 * length(side) * length(way);
         });
}

bool isHeldBySideOrCentre(const SnapRequest& request) {
  return isHeldBySide(request, [](RealPoint) { return true; }) ||
         (request.dragged && length(centreOf(*request.dragged) - request.pointer) < 2);
}

}  // namespace document
