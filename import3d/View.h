// How a model is seen: where each of its axes leads on the page.
#pragma once

#include <optional>
#include <string_view>

#include "document/CDrawingProfile.h"

namespace import3d {

/// The side of the model that lies in front.
enum class Side { front, back, left, right, top, bottom };

/// By the name that a user reads.
std::optional<Side> sideNamed(std::string_view name);

/// What one unit along each axis is on the page. Models stand upright: x leads to the right, y to
/// the back, z up.
struct View {
  RealPoint x;
  RealPoint y;
  RealPoint z;

  /// At right angles, without depth.
  static View flat(Side side);
  /// The side lies on the profile's plane between its x and its y axis.
  static View along(const CDrawingProfile& profile, Side side);

  /// The model turns on its base, so that what is near moves to the right. In degrees, as below.
  View turned(double angle) const;
  /// What is near moves up. The model is seen at right angles to the page then, as large as before.
  View tilted(double angle) const;
};

}  // namespace import3d
