/*
 * Turns the stored angles of a profile into degrees by which its axes lean, and back, and works
 * out how long the edges of a cube look. The two conversions mirror each other: leans of 30, 90
 * and 30 are stored as 330, 90 and 210 degrees, which give 30, 90 and 30 again. The scales depend
 * on x and z alone.
 */
#include "document/ShownAxes.h"

#include <cmath>
#include <numbers>

namespace {

/// Also beyond a full turn, where angles of profiles end.
Angle angleOf(double degrees) {
  return static_cast<Angle>(std::llround(degrees * angleUnitsPerDegree));
}

/// From -180 to 180.
double halfTurn(double degrees) {
  // The remainder keeps its sign and stays within a full turn, so one turn more or less is enough:
  // 330 gives -30.
  const double rest = std::fmod(degrees, 360);
  return rest > 180 ? rest - 360 : rest < -180 ? rest + 360 : rest;
}

bool canBeSeen(double a, double b) {
  const double sum = a + b;
  return (a > 0 && b > 0 && sum < 90) || (a > 90 && b > 90 && sum > 270 && sum < 360) ||
         (a < 0 && b < 0 && sum > -90) || (a < -90 && b < -90 && sum > -360 && sum < -270) ||
         (a < 0 && b > 90 && sum > 90) || (a > 0 && b < -90 && sum < -90) ||
         (a > 90 && b < 0 && sum > 90) || (a < -90 && b > 0 && sum < -90);
}

double toFourDecimals(double value) {
  return std::floor(value * 10000 + 0.5) / 10000;
}

}  // namespace

ShownAxes ShownAxes::of(const DrawingProfileParams& profile) {
  const double y = toDegrees(profile.yAxis);
  return {halfTurn(270 + y - toDegrees(profile.xAxis)), y,
          halfTurn(toDegrees(profile.zAxis) - y - 90)};
}

void ShownAxes::applyTo(DrawingProfileParams& profile) const {
  profile.xAxis = angleOf(270 + y - x);
  profile.yAxis = angleOf(y);
  profile.zAxis = angleOf(y + z + 90);
}

std::optional<AxisScales> ComputeTrueScales(const ShownAxes& axes) {
  const double a = halfTurn(axes.x), b = halfTurn(axes.z);
  if (!canBeSeen(a, b)) return std::nullopt;
  constexpr double degree = std::numbers::pi / 180;
  const double ta = std::tan(a * degree), tb = std::tan((180 - b) * degree);
  const double p = std::abs(ta * tb), sum = tb * tb + p;
  // At 30 and 30, p is 1/3 and r is 1/2, so all three scales are 0.8165. The sum is 0 when z leans
  // by 180, as it may with x at -30.
  const double r = sum == 0 ? 0 : p / sum;
  if (p > 1 || r > 1) return std::nullopt;
  return AxisScales{toFourDecimals(std::sqrt(1 - r + r * p)), toFourDecimals(std::sqrt(1 - p)),
                    toFourDecimals(std::sqrt((1 - r) * p + r))};
}
