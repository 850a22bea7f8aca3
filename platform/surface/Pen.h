// What lines look like.
#pragma once

#include "surface/Palette.h"

enum PenStyle { PS_SOLID, PS_DASH, PS_DOT, PS_NULL = 5 };

/// A pen is a value: make one where you need it, and keep nothing. Widths are pixels of the
/// desktop, whatever the mapping; 0 is the same as 1. Dots and dashes need a width of 0 or 1.
struct CPen {
  PenStyle style = PS_SOLID;
  int width = 1;
  COLORREF colour = RGB(0, 0, 0);

  friend bool operator==(const CPen&, const CPen&) = default;
};

using HPEN = CPen;

inline constexpr CPen BLACK_PEN{PS_SOLID, 1, RGB(0, 0, 0)};
inline constexpr CPen WHITE_PEN{PS_SOLID, 1, RGB(255, 255, 255)};
inline constexpr CPen NULL_PEN{PS_NULL, 0, 0};
