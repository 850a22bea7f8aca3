// What a pen leaves on the screen along a path: broken lines around the inked area, in pixels.
//
// geometry::stroke makes outlines that become objects; this one is made anew for every zoom, and
// knows that a line thinner than a pixel must still be seen and that upright and level lines look
// best when they fill whole pixels.
#pragma once

#include "geometry/Flatten.h"
#include "geometry/Stroke.h"

namespace display {

struct InkOptions {
  double tolerance = 0.1;
  /// Thinner lines are drawn this wide, in pixels.
  double thinnest = 1;
  /// Moves thin upright and level lines, by half a pixel at most, onto whole pixels.
  bool crisp = true;
  /// So many subpaths and sharp bends may lie on each other before it is worth the time to look
  /// whether they do.
  int fewParts = 0;
  /// What lies outside may be left out, in pixels.
  geometry::Box visible;
};

struct Inked {
  /// How much ink there is: below 1 where dashes are too fine to be told apart.
  double strength = 1;
  /// Parts of a fine line may lie on each other, or so near that one pixel shows several.
  bool mayOverlap = false;
};

/// Appends the area inked by the pen, to be filled by the non-zero rule. `penToPixels` is how the
/// pen is enlarged, which is not how the path is when outlines keep their width.
Inked ink(const geometry::Path& path, const Matrix& toPixels, const geometry::Pen& pen,
          const Matrix& penToPixels, const InkOptions& options, geometry::Polylines& area);

}  // namespace display
