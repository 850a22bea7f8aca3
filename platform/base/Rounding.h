// How numbers are rounded that people read.
#pragma once

#include <cmath>

/// So that halves are rounded away from zero to so many decimals, also those that no binary number
/// meets, such as 0.365.
inline double withWholeHalves(double value, int decimals) {
  return value + std::copysign(1e-6 * std::pow(10, -decimals), value);
}
