// Paints the scale of a ruler: ticks along its inner edge, and values.
#pragma once

#include <span>

#include "module/controls/RulerScale.h"
#include "surface/DeviceContext.h"

/// Of the letters on a ruler, in pixels.
inline constexpr double labelSize = 10;

/// A part of a ruler over which something else lies, in its pixels.
struct CoveredPart {
  int from = 0;
  int to = 0;

  friend bool operator==(const CoveredPart&, const CoveredPart&) = default;
};

/// Over the whole of `client`. With `namesUnit` the name of the unit stands at the end. Words that
/// would be cut by what covers the ruler are left out.
void paintRuler(CDC& dc, const RulerPlace& place, const PixelRect& client, bool isUpright,
                bool namesUnit, std::span<const CoveredPart> covered = {});
