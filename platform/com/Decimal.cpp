#include "com/Decimal.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "base/Text.h"

namespace com {
namespace {

using Digits = Decimal::Digits;

constexpr bool fits(Digits digits) {
  return digits >> 96 == 0;
}

/// 192 bits: room for the product of two numbers, and for one with as many places as another.
struct Wide {
  std::uint64_t limbs[3] = {};

  explicit Wide(Digits digits) : limbs{std::uint64_t(digits), std::uint64_t(digits >> 64), 0} {}

  Wide& multiply(std::uint64_t factor) {
    Digits carry = 0;
    for (std::uint64_t& limb : limbs) {
      carry += Digits(limb) * factor;
      limb = std::uint64_t(carry);
      carry >>= 64;
    }
    return *this;
  }
  Wide& add(const Wide& other, int shift = 0) {
    Digits carry = 0;
    for (int i = shift; i < 3; ++i) {
      carry += Digits(limbs[i]) + other.limbs[i - shift];
      limbs[i] = std::uint64_t(carry);
      carry >>= 64;
    }
    return *this;
  }
  /// Of a smaller one.
  Wide& subtract(const Wide& other) {
    std::uint64_t borrowed = 0;
    for (int i = 0; i < 3; ++i) {
      const Digits taken = Digits(other.limbs[i]) + borrowed;
      borrowed = limbs[i] < taken;
      limbs[i] = std::uint64_t(limbs[i] - taken);
    }
    return *this;
  }
  /// Gives the last digit.
  std::uint64_t divideByTen() {
    Digits rest = 0;
    for (int i = 3; i-- > 0;) {
      rest = rest << 64 | limbs[i];
      limbs[i] = std::uint64_t(rest / 10);
      rest %= 10;
    }
    return std::uint64_t(rest);
  }
  bool isNarrow() const { return limbs[2] == 0 && limbs[1] <= UINT32_MAX; }
  Digits narrow() const { return Digits(limbs[1]) << 64 | limbs[0]; }
  friend bool operator<(const Wide& a, const Wide& b) {
    return std::lexicographical_compare(std::rbegin(a.limbs), std::rend(a.limbs),
                                        std::rbegin(b.limbs), std::rend(b.limbs));
  }
};

Decimal fitted(Wide digits, int places, bool isNegative, int most = Decimal::mostPlaces) {
  std::uint64_t last = 0;
  bool isMore = false;
  while (places > most || !digits.isNarrow()) {
    if (places == 0) throw Error(DISP_E_OVERFLOW);
    isMore |= last != 0;
    last = digits.divideByTen();
    --places;
  }
  Decimal made;
  made.digits = digits.narrow();
  made.places = places;
  made.isNegative = isNegative;
  if (last > 5 || (last == 5 && (isMore || made.digits & 1))) {
    if (!fits(made.digits + 1)) return fitted(Wide(made.digits).add(Wide(1)), places, isNegative);
    ++made.digits;
  }
  return made;
}

Wide withPlaces(const Decimal& number, int places) {
  Wide digits(number.digits);
  for (int i = number.places; i < places; ++i) digits.multiply(10);
  return digits;
}

}  // namespace

Decimal::Decimal(std::int64_t number, int places)
    : digits(number < 0 ? 0 - std::uint64_t(number) : std::uint64_t(number)),
      places(places),
      isNegative(number < 0) {}

Decimal::Decimal(double number) {
  constexpr double most = 7.9228162514264338e28;
  if (!(std::abs(number) < most)) throw Error(DISP_E_OVERFLOW);
  if (std::abs(number) < 1e-29) return;
  char text[32];
  const auto end =
      std::to_chars(text, std::end(text), std::abs(number), std::chars_format::scientific, 14).ptr;
  std::uint64_t all = 0;
  const char* c = text;
  for (; *c != 'e'; ++c) {
    if (*c != '.') all = all * 10 + std::uint64_t(*c - '0');
  }
  int exponent = 0;
  std::from_chars(c[1] == '+' ? c + 2 : c + 1, end, exponent);
  int behind = 14 - exponent;
  for (; all % 10 == 0 && behind > 0; --behind) all /= 10;
  Wide wide(all);
  for (; behind < 0; ++behind) wide.multiply(10);
  *this = fitted(wide, behind, number < 0);
}

double Decimal::toDouble() const {
  const auto number = double((long double)(digits) / std::pow(10.0L, places));
  return isNegative ? -number : number;
}

Decimal Decimal::operator-() const {
  Decimal other = *this;
  other.isNegative = digits != 0 && !isNegative;
  return other;
}

Decimal Decimal::rounded(int wanted) const {
  return fitted(Wide(digits), places, isNegative, wanted);
}

Decimal Decimal::whole() const {
  Decimal other = *this;
  for (; other.places > 0; --other.places) other.digits /= 10;
  return other;
}

Decimal operator+(const Decimal& a, const Decimal& b) {
  const int places = std::max(a.places, b.places);
  Wide left = withPlaces(a, places), right = withPlaces(b, places);
  if (a.isNegative == b.isNegative) return fitted(left.add(right), places, a.isNegative);
  if (left < right) return fitted(right.subtract(left), places, b.isNegative);
  const Decimal difference = fitted(left.subtract(right), places, a.isNegative);
  return difference.digits == 0 ? Decimal() : difference;
}

Decimal operator-(const Decimal& a, const Decimal& b) {
  return a + -b;
}

Decimal operator*(const Decimal& a, const Decimal& b) {
  Wide product = Wide(a.digits).multiply(std::uint64_t(b.digits));
  product.add(Wide(a.digits).multiply(std::uint64_t(b.digits >> 64)), 1);
  return fitted(product, a.places + b.places, a.isNegative != b.isNegative);
}

Decimal operator/(const Decimal& a, const Decimal& b) {
  Digits result = a.digits / b.digits, rest = a.digits % b.digits;
  int places = a.places - b.places;
  const auto hasRoom = [&] { return result <= (Digits(1) << 96) / 10 - 1; };
  while (places < 0 || (rest != 0 && places < Decimal::mostPlaces && hasRoom())) {
    if (!hasRoom()) throw Error(DISP_E_OVERFLOW);
    rest *= 10;
    result = result * 10 + rest / b.digits;
    rest %= b.digits;
    ++places;
  }
  if (2 * rest > b.digits || (2 * rest == b.digits && result & 1)) ++result;
  return fitted(Wide(result), places, result != 0 && a.isNegative != b.isNegative);
}

int compare(const Decimal& a, const Decimal& b) {
  const Decimal difference = a - b;
  return difference.digits == 0 ? 0 : difference.isNegative ? -1 : 1;
}

std::string written(const Decimal& number) {
  std::string text;
  for (Digits left = number.digits; left != 0; left /= 10) text += char('0' + int(left % 10));
  text.resize(std::max(text.size(), std::size_t(number.places) + 1), '0');
  std::ranges::reverse(text);
  if (number.places > 0) {
    text.insert(text.size() - std::size_t(number.places), 1, '.');
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.')) text.pop_back();
  }
  return number.isNegative ? '-' + text : text;
}

std::optional<Decimal> readDecimal(std::string_view text) {
  text = trimmed(text);
  const bool isNegative = text.starts_with('-');
  if (isNegative || text.starts_with('+')) text.remove_prefix(1);
  constexpr std::size_t mostLetters = 57;  // as many as there is room for
  Wide digits(0);
  int places = 0;
  bool isBehindPoint = false;
  if (text.find_first_of("0123456789") == text.npos || text.size() > mostLetters)
    return std::nullopt;
  for (const char c : text) {
    if (c == '.' && !isBehindPoint) {
      isBehindPoint = true;
    } else if (c >= '0' && c <= '9') {
      digits.multiply(10).add(Wide(Digits(c - '0')));
      places += isBehindPoint;
    } else {
      return std::nullopt;
    }
  }
  return fitted(digits, places, isNegative);
}

}  // namespace com
