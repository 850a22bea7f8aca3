/*
 * Finds where a pointer, or a box dragged with it, comes to lie on the document's grid, and where
 * a line meets the grid. The grid is first moved to the paper under the pointer or to the start of
 * the steps, then thinned to the lines that count, and only then asked for its nearest crossing.
 * All of this takes the drawing plane into account.
 */
#include "document/snapping/GridSnapping.h"

#include <algorithm>

#include "base/Directions.h"
#include "document/FacingPages.h"
#include "document/Paper.h"
#include "document/snapping/ObjectPoints.h"

namespace document {

namespace {

/// Each of two papers that face each other has its own, through its zero point.
DocumentGrid gridUnder(RealPoint pointer, const Version& version, DocumentGrid grid) {
  const Point here = rounded(pointer);
  Point place = here;
  const Version shown = turnedTo(version, place);
  const Point own = zeroOf(version), other = zeroOf(shown);
  // Adds the distance between the zero points to the shift between the two papers. With zero
  // points at 0 and 10, and x 500 here being 300 there, the origin moves by 10 + 500 - 300 = 210.
  grid.origin = grid.origin + RealPoint{double(other.x) - own.x + here.x - place.x,
                                        double(other.y) - own.y + here.y - place.y};
  return grid;
}

/// For what runs as lines of the grid do these alone count, and none that cross them.
DocumentGrid linesAlong(RealPoint way, const Matrix& plane, DocumentGrid grid) {
  const RealPoint flat = plane.inverted().mapVector(way);
  constexpr double parallel = 1e-3, anywhere = 1;
  // A step of 1 lets the place slide freely along the line while the other step still holds it
  // across.
  if (std::abs(flat.y) <= parallel * std::abs(flat.x)) grid.step.x = anywhere;
  if (std::abs(flat.x) <= parallel * std::abs(flat.y)) grid.step.y = anywhere;
  return grid;
}

RealPoint centreOf(const BoxCorners& corners) {
  return (corners.front() + corners.back()) * 0.5;
}

}  // namespace

bool isOnGrid(RealPoint place, const DocumentGrid& grid, const Matrix& plane) {
  return isSamePlace(grid.nearest(place, plane), place);
}

RealPoint placeOnGrid(const Version& version, const DocumentGrid& own, const SnapRequest& request,
                      bool byLines) {
  const RealPoint pointer = request.pointer;
  const Matrix& plane = request.steps ? request.steps->plane : request.plane;
  DocumentGrid grid = request.steps ? DocumentGrid{request.steps->from, own.step}
                                    : gridUnder(pointer, version, own);
  // Needs request.along to be set when byLines is true.
  if (byLines) grid = linesAlong(*request.along, plane, grid);
  if (request.steps || !request.dragged) return grid.nearest(pointer, plane);
  const BoxCorners& corners = *request.dragged;
  // Leads back to where the box was before the drag. Without an anchor it is zero, and the box is
  // judged where it is now.
  const RealPoint way = pointer - request.anchor.value_or(pointer);
  const auto toGrid = [&](RealPoint place) { return grid.nearest(place, plane) - place; };
  const auto wasOnGrid = [&](RealPoint place) { return isOnGrid(place - way, grid, plane); };
  const RealPoint centre = centreOf(corners);
  if (wasOnGrid(centre)) return pointer + toGrid(centre);
  // Corners that were on the grid before come first, since false sorts before true; among equals
  // the shortest move wins. The pointer moves by as much as the corner.
  return pointer + toGrid(*std::ranges::min_element(corners, {}, [&](RealPoint corner) {
           return std::pair(!wasOnGrid(corner), length(toGrid(corner)));
         }));
}

bool isHeldAlong(const SnapLine& line, const SnapRequest& request) {
  if (!line.segment.isLine || !request.along) return false;
  const RealPoint way = line.segment.end - line.segment.start, side = *request.along;
  return isAlong(side, way);
}

RealPoint alongGrid(RealPoint crossing, const SnapLine& line, const Matrix& plane) {
  const RealPoint way = line.segment.end - line.segment.start;
  const RealPoint flat = plane.inverted().mapVector(way);
  const bool isLevel = std::abs(flat.x) > std::abs(flat.y);
  const RealPoint axis = plane.mapVector(isLevel ? RealPoint{0, 1} : RealPoint{1, 0});
  // Slides the crossing along the axis that the line runs across more, so the divisor isn't 0 for
  // a line that has length. For a line from (0, 0) along (4, 2) and the crossing (2, 3), it is 8 /
  // -4 = -2, which gives (2, 1).
  return crossing + axis * (cross(line.segment.start - crossing, way) / cross(axis, way));
}

}  // namespace document
