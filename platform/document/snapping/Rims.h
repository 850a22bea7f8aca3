// Circles as they are drawn and seen, of which a length tells the radius or the diameter.
#pragma once

#include <optional>

#include "document/snapping/ObjectPoints.h"
#include "geometry/Segment.h"

namespace document {

/// A circle that may lie on a slanting plane.
struct Rim {
  RealPoint middle;
  /// From there to both ends of a quarter.
  RealPoint first, last;
  /// A short piece of an arc tells where that goes on, but not exactly where it has its middle.
  bool hasMiddle = true;

  /// Where the whole circle lies in a direction from its middle.
  RealPoint towards(RealPoint way) const;
  /// Whether it is one there, and not narrowed.
  bool isCircleIn(const Matrix& plane) const;
};

/// The one of which an arc is a part. None for other curves, and for arcs that hardly turn.
std::optional<Rim> rimOf(const geometry::Segment& arc);
/// The one on which a nut has its corners, or a gear its teeth: of an outline that looks as before
/// when it is turned by a fifth of a turn or less. Others in that are its holes.
std::optional<Rim> rimOfNut(const Node& outline);
/// The one along which an outline runs, also where that is cut open to its middle, or on which a
/// nut or a gear has its corners. None for others, as that of a pedestal.
std::optional<Rim> rimAround(const Node& outline);
/// The one that runs through a place of an object.
std::optional<Rim> rimAt(const Node& object, RealPoint place, double within = samePlace);

}  // namespace document
