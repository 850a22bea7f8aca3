// Weight and slant of letters, and sets of them.
#pragma once

#include <algorithm>
#include <cstdint>

namespace fonts {

/// One of nine weights, upright or italic.
struct Style {
  int weight = 400;  ///< 100 to 900 in steps of 100; 400 is the normal weight, 700 bold
  bool italic = false;

  friend constexpr bool operator==(Style, Style) = default;
};

/// The styles that a family offers. Its 18 bits are the form in which styles are stored and passed:
/// the upright form of the weight 100 (k + 1) is bit 2k, its italic form bit 2k + 1.
class StyleSet {
 public:
  constexpr StyleSet() = default;
  constexpr explicit StyleSet(std::uint32_t bits) : bits_(bits & 0x3FFFF) {}
  constexpr StyleSet(Style style)
      : bits_(1u << (2 * (std::clamp(style.weight, 100, 900) / 100 - 1) + (style.italic ? 1 : 0))) {
  }

  friend constexpr bool operator==(StyleSet, StyleSet) = default;

  constexpr std::uint32_t bits() const { return bits_; }
  constexpr bool isEmpty() const { return bits_ == 0; }
  constexpr bool has(Style style) const { return bits_ & StyleSet(style).bits_; }
  constexpr void add(Style style) { bits_ |= StyleSet(style).bits_; }

  /// The style of this set that comes nearest: the slant counts more than the weight. The normal
  /// style when the set is empty.
  Style nearest(Style wanted) const;

 private:
  std::uint32_t bits_ = 0;
};

}  // namespace fonts
