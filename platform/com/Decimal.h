// Numbers of 28 digits and more, which macros make by CDec. Sums of them are exact.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "com/Variant.h"

namespace com {

struct Decimal {
  /// Below 2^96.
  __extension__ using Digits = unsigned __int128;
  static constexpr int mostPlaces = 28;

  Digits digits = 0;
  int places = 0;  // behind the point, up to `mostPlaces`
  bool isNegative = false;

  Decimal() = default;
  Decimal(std::int64_t number, int places = 0);
  /// The fifteen digits that a double is written with. What is too large throws.
  explicit Decimal(double number);

  double toDouble() const;
  Decimal operator-() const;
  /// To fewer places; halves go to the even neighbour.
  Decimal rounded(int places) const;
  /// Without what stands behind the point.
  Decimal whole() const;
};

// Results are rounded to the places that there are; what has no place throws.
Decimal operator+(const Decimal& a, const Decimal& b);
Decimal operator-(const Decimal& a, const Decimal& b);
Decimal operator*(const Decimal& a, const Decimal& b);
/// Not by 0.
Decimal operator/(const Decimal& a, const Decimal& b);
/// -1, 0 or 1
int compare(const Decimal& a, const Decimal& b);

std::string written(const Decimal& number);
/// Nothing for a text that is no number, or has an exponent.
std::optional<Decimal> readDecimal(std::string_view text);

}  // namespace com
