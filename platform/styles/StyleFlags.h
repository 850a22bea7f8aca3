// Which attributes a style carries, or an operation takes over.
#pragma once

#include <array>
#include <bitset>
#include <cstdint>

#include "text/Attributes.h"

namespace styles {

/// The attributes that can be switched on and off each by itself. The first of three stands for
/// Latin, East Asian and right-to-left scripts.
enum class Attribute : std::uint8_t {
  font = 0,
  size = 3,
  fontStyle = 6,
  alignment = 9,
  hyphenation,
  columns,
  characterSpacing,
  wordSpacing,
  lineSpacing,
  characterShift,
  spaceBefore,
  spaceAfter,
  underline = 18,
  strikeout = 21,
  overline = 24,
  leftIndent = 27,
  firstIndent,
  rightIndent,
  tabs,
  capitals = 31,
  elevation = 34,
  bullet = 37,
  fill,
  outline,
  count
};

}  // namespace styles

/// In the 14 bytes in which they are stored and passed.
class STYLEFLAGS {
 public:
  static constexpr int attributes = int(styles::Attribute::count);
  using Words = std::array<std::uint16_t, 7>;

  constexpr STYLEFLAGS() = default;
  explicit constexpr STYLEFLAGS(const Words& words) : words_(words) {}
  static constexpr STYLEFLAGS all() {
    return STYLEFLAGS({0xFFFF, 0xFFFF, 0xFFFF, 0xFFFF, 0xFFFF, 0xFFFF, 0xFFFF});
  }

  friend constexpr bool operator==(const STYLEFLAGS&, const STYLEFLAGS&) = default;

  const Words& words() const { return words_; }
  /// `attribute` from 0 to 39, as the style attribute tree numbers them.
  bool has(int attribute) const;
  /// Bits that belong to no attribute keep their values.
  void set(int attribute, bool on);

  /// The members of an attribute record that these attributes stand for, and back.
  text::Fields fields() const;
  static STYLEFLAGS of(const text::Fields& fields);

 private:
  Words words_{};
};
