// Numbers as nearly all files have them, read in a quarter of the time that the library takes.
#pragma once

#include <algorithm>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>

namespace foreign {

constexpr double powersOfTen[] = {1e0, 1e1, 1e2,  1e3,  1e4,  1e5,  1e6,  1e7,
                                  1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15};

/// The end of a number with a point and up to eight signs, or null for any other. They are looked
/// at together: nobody can foretell how many there are, so that a loop would take longer. Nine
/// bytes can be read.
inline const char* readShortNumber(const char* start, double& number) {
  if constexpr (std::endian::native != std::endian::little) return nullptr;
  std::uint64_t digits = 0;
  std::memcpy(&digits, start, sizeof digits);
  digits ^= 0x3030303030303030;
  // The highest bit of each byte that is no digit. Those behind the second may be wrong.
  std::uint64_t others = ((digits + 0x7676767676767676) | digits) & 0x8080808080808080;
  const int point = std::countr_zero(others) / 8;
  if (point == 8 || start[point] != '.') return nullptr;
  others &= others - 1;
  const int length = std::countr_zero(others) / 8;
  const char next = start[length];
  if (length == 1 || next == 'e' || next == 'E' || (next >= '0' && next <= '9')) return nullptr;

  const std::uint64_t whole = (std::uint64_t(1) << (8 * point)) - 1;
  digits = (digits & whole) | (digits >> 8 & ~whole);
  digits <<= 8 * (9 - length);
  // By twos, by fours, and all.
  digits = digits * 10 + (digits >> 8);
  digits = ((digits & 0x000000FF000000FF) * 0x000F424000000064 +
            (digits >> 16 & 0x000000FF000000FF) * 0x0000271000000001) >>
           32;
  number =
      static_cast<double>(static_cast<std::uint32_t>(digits)) / powersOfTen[length - 1 - point];
  return start + length;
}

/// The end of a number without an exponent, or null where the library has to look at it. Nearly all
/// are so short that they are a whole number and a power of ten, which both are exact: their
/// quotient is what the library finds too.
inline const char* readPlainNumber(const char* start, const char* end, double& number) {
  constexpr std::ptrdiff_t mostDigits = 15;
  const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
  const bool isNegative = start < end && *start == '-';
  // A branch on the sign would take longer for the same reason.
  constexpr double signs[] = {1, -1};
  const char* at = start + (isNegative ? 1 : 0);
  if (end - at > 8) {
    if (const char* const stop = readShortNumber(at, number)) {
      number *= signs[isNegative];
      return stop;
    }
  }
  const char* const longest = at + std::min(end - at, mostDigits + 1);
  std::int64_t digits = 0;
  std::ptrdiff_t count = 0, decimals = 0;
  for (; at < longest && isDigit(*at); ++at, ++count) digits = 10 * digits + (*at - '0');
  if (at < longest && *at == '.') {
    for (++at; at < longest && isDigit(*at); ++at, ++decimals) digits = 10 * digits + (*at - '0');
  }
  count += decimals;
  if (count == 0 || count > mostDigits || (at != end && at == longest)) return nullptr;
  if (at != end && (*at == 'e' || *at == 'E')) return nullptr;
  number = static_cast<double>(digits) / powersOfTen[decimals] * signs[isNegative];
  return at;
}

}  // namespace foreign
