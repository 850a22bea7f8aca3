#include "module/controls/RulerScale.h"

#include <array>
#include <cmath>
#include <numeric>

#include "base/Text.h"

namespace {

constexpr double roomForLabel = 50;
constexpr double leastGap = 5;

/// The ticks between two values when their distance is parted by a number, in sixteenths.
std::vector<int> lengthsFor(int parts) {
  switch (parts) {
    case 2:
      return {8};
    case 4:
      return {5, 8, 5};
    case 6:
      return {3, 5, 8, 5, 3};
    case 8:
      return {3, 5, 3, 8, 3, 5, 3};
    case 10:
      return {5, 5, 5, 5, 8, 5, 5, 5, 5};
    case 12:
      return {2, 3, 2, 5, 2, 8, 2, 5, 2, 3, 2};
    default:
      return std::vector<int>(std::max(parts - 1, 0), 8);
  }
}

}  // namespace

RulerScale::RulerScale(const RulerPlace& place)
    : place_(place), divisions_(units::divisions(place.unit)) {
  const double pixelsPerValue =
      std::abs(place.pixelsPerUnit) * units::toBase(1, place.unit) / place.worldScale;
  // With nothing to measure, or values beyond all sense, the ruler stays empty.
  if (!std::isfinite(pixelsPerValue) || pixelsPerValue < 1e-12 || pixelsPerValue > 1e12) return;

  const double wanted = roomForLabel / pixelsPerValue;
  double power = std::pow(divisions_, std::floor(std::log(wanted) / std::log(divisions_)));
  if (power * divisions_ <= wanted) power *= divisions_;
  step_ = power * divisions_;
  for (int factor = 1; factor < divisions_; ++factor) {
    if (divisions_ % factor == 0 && factor * power >= wanted) {
      step_ = factor * power;
      break;
    }
  }
  while (step_ * pixelsPerValue / divisions_ < leastGap) step_ *= 2;
  pixelsPerStep_ = std::copysign(step_ * pixelsPerValue, place.pixelsPerUnit);
}

double RulerScale::minorStep() const {
  return units::toBase(step_ / divisions_, place_.unit) / place_.worldScale;
}

std::string RulerScale::labelOf(long long index) const {
  const double value = std::abs(double(index)) * step_;
  if (divisions_ == 10) return units::format(value, Unit::count);
  // Inches are read in fractions.
  const double whole = std::floor(value + 1e-9);
  int over = divisions_;
  while (std::abs((value - whole) * over - std::round((value - whole) * over)) > 1e-6 &&
         over < 1 << 20) {
    over *= divisions_;
  }
  const int part = int(std::lround((value - whole) * over));
  if (part == 0) return units::format(whole, Unit::count);
  const int common = std::gcd(part, over);
  const std::string fraction = std::to_string(part / common) + "/" + std::to_string(over / common);
  return whole == 0 ? fraction : units::format(whole, Unit::count) + " " + fraction;
}

std::vector<RulerScale::Tick> RulerScale::ticks(double from, double to) const {
  std::vector<Tick> result;
  if (step_ == 0 || !(from < to)) return result;
  const double a = (from - place_.origin) / pixelsPerStep_;
  const double b = (to - place_.origin) / pixelsPerStep_;
  const auto first = static_cast<long long>(std::floor(std::min(a, b))) - 1;
  const auto last = static_cast<long long>(std::ceil(std::max(a, b))) + 1;
  const std::vector<int> lengths = lengthsFor(divisions_);
  for (long long i = first; i <= last; ++i) {
    result.push_back({place_.origin + double(i) * pixelsPerStep_, 16, labelOf(i)});
    for (std::size_t j = 0; j < lengths.size(); ++j) {
      const double part = double(j + 1) / double(lengths.size() + 1);
      result.push_back({place_.origin + (double(i) + part) * pixelsPerStep_, lengths[j], {}});
    }
  }
  return result;
}
