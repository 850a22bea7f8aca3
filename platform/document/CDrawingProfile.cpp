#include "document/CDrawingProfile.h"

#include <numbers>

namespace {

Matrix planeBetween(Angle xAxis, Angle yAxis, double xScale, double yScale) {
  const auto along = [](Angle angle, double scale) {
    const double radians = toDegrees(angle) * std::numbers::pi / 180;
    // Upright axes are exactly upright.
    const auto clean = [](double value) { return std::abs(value) < 1e-8 ? 0 : value; };
    return RealPoint{clean(std::cos(radians) * scale), clean(std::sin(radians) * scale)};
  };
  const RealPoint x = along(xAxis, xScale), y = along(yAxis, yScale);
  return {x.x, y.x, 0, x.y, y.y, 0};
}

}  // namespace

Matrix CDrawingProfile::matrixOf(EDrawingPlane plane) const {
  switch (plane) {
    case EDrawingPlane::xy:
      return planeBetween(xAxis, yAxis, xScale, yScale);
    // The z axis comes towards the viewer: flat drawings run against it, so that they are read from
    // outside.
    case EDrawingPlane::zy:
      return planeBetween(zAxis, yAxis, -zScale, yScale);
    case EDrawingPlane::xz:
      return planeBetween(xAxis, zAxis, xScale, -zScale);
    default:
      return {};
  }
}

bool CDrawingProfile::isValid() const {
  return matrixOf(EDrawingPlane::xy).isInvertible() && matrixOf(EDrawingPlane::zy).isInvertible() &&
         matrixOf(EDrawingPlane::xz).isInvertible();
}
