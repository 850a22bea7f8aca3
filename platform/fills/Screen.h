// The halftone screen with which a PostScript printer prints a colour.
#pragma once

#include <cstdint>

#include "base/Geometry.h"

namespace fills {

struct Screen {
  enum class Kind : std::uint8_t { standard, dot, line, function };

  Kind kind = Kind::standard;
  /// Number of a screen function, for that kind.
  std::uint16_t function = 0;
  /// Lines to the inch.
  std::uint16_t frequency = 60;
  Angle angle = 45 * angleUnitsPerDegree;

  friend bool operator==(const Screen&, const Screen&) = default;
};

}  // namespace fills
