// The axes of a drawing profile as users think of them: by how much those to the right and to the
// left lean away from the horizontal, and how the upright one stands.
#pragma once

#include <optional>

#include "document/CDrawingProfile.h"

/// In degrees. Those of the usual profile are 30, 90 and 30.
struct ShownAxes {
  double x = 30;
  double y = 90;
  double z = 30;

  static ShownAxes of(const DrawingProfileParams& profile);
  void applyTo(DrawingProfileParams& profile) const;
};

struct AxisScales {
  double x = 1;
  double y = 1;
  double z = 1;
};

/// How long the edges of a cube are when it is seen at right angles and its axes appear like this.
/// None when no cube can be seen so.
std::optional<AxisScales> ComputeTrueScales(const ShownAxes& axes);
