/*
 * Picks a step between written values so that a label gets at least 50 pixels and a tick at least
 * 5, then lists the ticks for a stretch of pixels. The constructor does all the choosing and
 * leaves `step_` at 0 when nothing can be measured, which `ticks` and `labelInterval` check first.
 * `ticks` walks whole steps, taking texts from `labelOf` and the lengths between from `lengthOf`.
 */
#include "module/controls/RulerScale.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>

namespace {

constexpr double roomForLabel = 50;
constexpr double leastGap = 5;
/// Nobody reads finer ones.
constexpr double finestFraction = 1.0 / 1024;
constexpr int mostDecimals = 9;

/// More parts than these are shown as ten.
constexpr int mostParts = 20;

/// Of the tick behind so many of the parts of a step, in sixteenths.
int lengthOf(int tick, int parts) {
  switch (parts) {
    case 6:
      return std::array{3, 5, 8, 5, 3}[tick - 1];
    case 12:
      return std::array{2, 3, 2, 5, 2, 8, 2, 5, 2, 3, 2}[tick - 1];
    case 4:
    case 8:
    case 16: {
      // Halves, quarters, eighths, sixteenths.
      const int over = parts / std::gcd(tick, parts);
      // `over` is the denominator of the reduced fraction: tick 6 of 16 is 3/8, so it gets 3.
      return over == 2 ? 8 : over == 4 ? 5 : over == 8 ? 3 : 2;
    }
  }
  // Ten parts fall into two groups of five, so tick 5 gets 8 and the others 5.
  for (const int group : {7, 5, 3}) {
    if (parts > group && parts % group == 0) return tick % group == 0 ? 8 : 5;
  }
  return 8;
}

}  // namespace

RulerScale::RulerScale(const RulerPlace& place)
    : place_(place),
      divisions_(place.divisions > 0 ? place.divisions : units::divisions(place.unit)) {
  if (divisions_ < 2 || divisions_ > mostParts) divisions_ = 10;
  const double pixelsPerValue = std::abs(place.pixelsPerUnit) *
                                units::toBase(1, place.unit, place.resolution) / place.worldScale;
  // With nothing to measure, or values beyond all sense, the ruler stays empty.
  if (!std::isfinite(pixelsPerValue) || pixelsPerValue < 1e-12 || pixelsPerValue > 1e12) return;

  // With 2 pixels to a value, 25 values are wanted: `power` is 10, the factors 1 and 2 give too
  // little, and 5 gives a step of 50.
  const double wanted = roomForLabel / pixelsPerValue;
  double power = std::pow(divisions_, std::floor(std::log(wanted) / std::log(divisions_)));
  // The quotient of logarithms can land just below a whole number, as for 1000 with ten parts;
  // this makes up for the lost power.
  if (power * divisions_ <= wanted) power *= divisions_;
  step_ = power * divisions_;
  for (int factor = 1; factor < divisions_; ++factor) {
    if (divisions_ % factor == 0 && factor * power >= wanted) {
      step_ = factor * power;
      break;
    }
  }
  while (step_ * pixelsPerValue / divisions_ < leastGap) step_ *= 2;
  // The sign lets ticks run backwards, while `step_` stays positive.
  pixelsPerStep_ = std::copysign(step_ * pixelsPerValue, place.pixelsPerUnit);
}

long long RulerScale::labelInterval(int width) const {
  if (step_ == 0) return 1;
  return std::max(std::llround(std::ceil(width / std::abs(pixelsPerStep_))), 1LL);
}

std::string RulerScale::labelOf(long long index) const {
  // Which side of the origin it stands on is seen.
  const double value = double(std::abs(index)) * step_;
  const auto written = [](double number, int decimals) {
    return units::format(number, Unit::count, {.decimals = decimals});
  };
  if (!place_.showsFractions || units::divisions(place_.unit) == 10 || step_ < finestFraction) {
    return written(value, std::clamp(3 - int(std::floor(std::log10(step_))), 0, mostDecimals));
  }
  double whole = 0;
  // The small addition keeps a value a hair below a whole number from losing that whole.
  const double rest = std::modf(value + 1e-9, &whole);
  long long over = divisions_;
  while (over * step_ < 1) over *= divisions_;
  // Doubled steps need not be powers of the divisions.
  if (std::abs(rest * over - std::round(rest * over)) > 1e-2) over *= divisions_;
  const long long part = std::llround(rest * over);
  if (part == 0) return written(whole, 0);
  // With eight parts and a step of 0.25, index 5 is 1.25: the rest is 2 of 8, written as 1 1/4.
  const long long common = std::gcd(part, over);
  const std::string fraction = std::to_string(part / common) + "/" + std::to_string(over / common);
  return whole == 0 ? fraction : written(whole, 0) + " " + fraction;
}

std::vector<RulerScale::Tick> RulerScale::ticks(double from, double to) const {
  std::vector<Tick> result;
  if (step_ == 0 || !(from < to)) return result;
  const double a = (from - place_.origin) / pixelsPerStep_;
  const double b = (to - place_.origin) / pixelsPerStep_;
  if (!(std::abs(a) < 1e15)) return result;
  // A negative step swaps the ends, hence min and max. From 0 to 250, with the origin at 10 and
  // 100 pixels a step, the indices run from -2 to 4.
  const auto first = static_cast<long long>(std::floor(std::min(a, b))) - 1;
  const auto last = static_cast<long long>(std::ceil(std::max(a, b))) + 1;
  for (long long i = first; i <= last; ++i) {
    result.push_back({place_.origin + double(i) * pixelsPerStep_, 16, labelOf(i), i});
    for (int j = 1; j < divisions_; ++j) {
      const double part = double(j) / divisions_;
      result.push_back(
          {place_.origin + (double(i) + part) * pixelsPerStep_, lengthOf(j, divisions_), {}});
    }
  }
  return result;
}
