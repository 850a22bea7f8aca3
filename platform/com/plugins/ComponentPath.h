// A path as components give it and get it.
#pragma once

#include <cstdint>
#include <vector>

/// In tenths of a micrometre. A line adds one point, a curve three: two controls and its end.
struct ComponentPoint {
  enum Kind : std::uint8_t { start, line, curve, control };

  std::int32_t x = 0;
  std::int32_t y = 0;
  Kind kind = line;
  /// Of a start: its line comes back to it.
  bool isClosed = false;
};
using ComponentPath = std::vector<ComponentPoint>;
