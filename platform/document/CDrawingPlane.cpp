/*
 * Builds the matrix of a slanting plane from two directions and scales, and keeps its inverse
 * beside it. Neither holds an origin: each transformation has about() shift that in, so that one
 * plane serves things anywhere on the page, and an invalid plane leaves them unchanged.
 */
#include "document/CDrawingPlane.h"

#include <numbers>

namespace {

RealPoint along(Angle angle, double scale = 1) {
  const double radians = toDegrees(angle) * std::numbers::pi / 180;
  // Upright axes are exactly upright.
  const auto clean = [](double value) { return std::abs(value) < 1e-8 ? 0 : value; };
  return {clean(std::cos(radians) * scale), clean(std::sin(radians) * scale)};
}

// Only the direction of the mapped vector counts, not its length: with axes at 330° and 90° and
// equal scales of 0.8165, flat 45° becomes (0.5, 0.289), which is 30°.
Angle mapAngle(const Matrix& map, Angle angle) {
  const RealPoint way = map.mapVector(along(angle));
  return toAngle(std::atan2(way.y, way.x) * 180 / std::numbers::pi);
}

void mapPoints(const Matrix& map, std::span<Point> points) {
  for (Point& point : points) point = map.map(point);
}

}  // namespace

CDrawingPlane::CDrawingPlane(Angle xAxis, Angle yAxis, double xScale, double yScale) {
  const RealPoint x = along(xAxis, xScale), y = along(yAxis, yScale);
  // The columns are the images of (1, 0) and (0, 1), without any shift.
  matrix_ = {x.x, y.x, 0, x.y, y.y, 0};
  inverse_ = matrix_.inverted();
}

Matrix CDrawingPlane::about(const Matrix& map, RealPoint origin) const {
  if (!isValid()) return {};
  return then(then(Matrix::translation(-origin.x, -origin.y), map),
              Matrix::translation(origin.x, origin.y));
}

Matrix CDrawingPlane::ComposePlaneMatrix(const Matrix& matrix, RealPoint origin) const {
  return then(matrix, about(matrix_, origin));
}

Matrix CDrawingPlane::ComposeInverseMatrix(const Matrix& matrix, RealPoint origin) const {
  return then(matrix, about(inverse_, origin));
}

void CDrawingPlane::TransformPointsByPlane(std::span<Point> points, Point origin) const {
  mapPoints(about(matrix_, origin), points);
}

void CDrawingPlane::TransformPointsByInverse(std::span<Point> points, Point origin) const {
  mapPoints(about(inverse_, origin), points);
}

Angle CDrawingPlane::TransformAngleByPlane(Angle flat) const {
  return mapAngle(about(matrix_, {}), flat);
}

Angle CDrawingPlane::TransformAngleByInverse(Angle onPage) const {
  return mapAngle(about(inverse_, {}), onPage);
}
