// What areas are filled with.
#pragma once

#include "surface/Bitmap.h"
#include "surface/Palette.h"

enum HatchStyle { HS_HORIZONTAL, HS_VERTICAL, HS_FDIAGONAL, HS_BDIAGONAL, HS_CROSS, HS_DIAGCROSS };

/// A brush is a value, like a pen. Hatches and patterns are fixed to the origin of the drawing
/// coordinates, so that areas that are painted one by one fit together.
class CBrush {
 public:
  enum class Kind { hollow, solid, hatched, pattern };

  /// Fills nothing.
  CBrush() = default;
  explicit CBrush(COLORREF colour) : kind_(Kind::solid), colour_(colour) {}
  /// Lines on what is there already or, with an opaque background, on the background colour.
  CBrush(HatchStyle hatch, COLORREF colour)
      : kind_(Kind::hatched), colour_(colour), hatch_(hatch) {}
  explicit CBrush(CBitmap pattern) : kind_(Kind::pattern), pattern_(std::move(pattern)) {}

  Kind kind() const { return kind_; }
  COLORREF colour() const { return colour_; }
  HatchStyle hatch() const { return hatch_; }
  const CBitmap& pattern() const { return pattern_; }

 private:
  Kind kind_ = Kind::hollow;
  COLORREF colour_ = 0;
  HatchStyle hatch_ = HS_HORIZONTAL;
  CBitmap pattern_;
};

using HBRUSH = CBrush;

inline const CBrush NULL_BRUSH;
inline const CBrush WHITE_BRUSH{RGB(255, 255, 255)};
inline const CBrush BLACK_BRUSH{RGB(0, 0, 0)};
inline const CBrush LTGRAY_BRUSH{RGB(192, 192, 192)};
