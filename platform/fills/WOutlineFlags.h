// Which parts of an outline a change touches.
#pragma once

#include <cstdint>

#include "fills/Outline.h"

class WOutlineFlags {
 public:
  enum Part : std::uint32_t {
    type = 0xF,
    behindFill = 0x10,
    scaleWithObject = 0x20,
    caps = 0x100,
    join = 0x200,
    width = 0x400,
    nibStretch = 0x800,
    nibAngle = 0x1000,
    colour = 0x4000,
    screen = 0x8000,
    dashes = 0x10000,
    startArrow = 0x20000,
    endArrow = 0x40000,
    dotLength = 0x80000,
    enhancedStyle = 0x100000,
    penWidth = 0x200000,
  };

  constexpr WOutlineFlags() = default;
  constexpr WOutlineFlags(std::uint32_t parts) : parts_(parts), accepted_(parts != 0) {}
  static constexpr WOutlineFlags all() { return 0xFFFFFFFF; }

  constexpr std::uint32_t parts() const { return parts_; }
  constexpr bool has(std::uint32_t part) const { return parts_ & part; }
  constexpr void add(std::uint32_t part) { parts_ |= part; }
  constexpr void remove(std::uint32_t part) { parts_ &= ~part; }
  constexpr bool isDirty() const { return parts_ != 0; }

  constexpr void accepted(bool on) { accepted_ = on; }
  /// The user has confirmed the change.
  constexpr bool isOk() const { return accepted_; }

  friend constexpr bool operator==(const WOutlineFlags&, const WOutlineFlags&) = default;

 private:
  std::uint32_t parts_ = 0;
  bool accepted_ = false;
};

namespace fills {

/// Carries the parts that the flags name over into an outline; the others stay.
void update(Outline& outline, const Outline& from, WOutlineFlags parts);
/// The parts in which two outlines look different.
WOutlineFlags differences(const Outline& a, const Outline& b);

}  // namespace fills
