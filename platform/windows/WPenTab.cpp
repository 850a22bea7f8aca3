/*
 * Keeps the latest pen report and turns it into the units callers expect. reportPen replaces the
 * report as a whole, and the getters compute from it at each call, so two calls may see different
 * reports. The report and the switch are shared by all WPenTab objects: Enable(false) on one makes
 * IsInUse false for each, while pressure and orientation can still be read.
 */
#include "windows/WPenTab.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

PenReport last;
bool isEnabled = true;

}  // namespace

void native::reportPen(const PenReport& report) {
  last = report;
}

bool WPenTab::IsInUse() const {
  return isEnabled && last.isNear;
}

std::uint32_t WPenTab::GetNormPressure() const {
  return std::uint32_t(std::lround(std::clamp(last.pressure, 0.0, 1.0) * hardest));
}

PenOrientation WPenTab::GetNormOrientation() const {
  constexpr double degree = std::numbers::pi / 180;
  // The tangent grows without bound towards 90 degrees, so both tilts stop short of it.
  constexpr double steepest = 89;
  const double x = std::tan(std::clamp(last.tiltX, -steepest, steepest) * degree);
  const double y = std::tan(std::clamp(last.tiltY, -steepest, steepest) * degree);
  const double lean = std::hypot(x, y);
  // An upright pen leans in no direction: the defaults stand, azimuth 0 and altitude 900.
  if (lean == 0) return {};
  const double azimuth = std::atan2(x, -y) / degree;
  // A tilt of 45 to the right and 0 towards the user gives x = 1, y = 0: azimuth 900, altitude
  // 450. The remainder is needed after rounding, as 359.96 degrees would become 3600 instead of 0.
  return {std::int32_t(std::lround((azimuth < 0 ? azimuth + 360 : azimuth) * 10)) % 3600,
          std::int32_t(std::lround((90 - std::atan(lean) / degree) * 10))};
}

bool WPenTab::IsInverted() const {
  return last.isInverted;
}

void WPenTab::Enable(bool on) {
  isEnabled = on;
}
