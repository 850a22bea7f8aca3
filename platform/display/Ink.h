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
  /// What lies outside may be left out, in pixels.
  geometry::Box visible;
};

/// Appends the area inked by the pen, to be filled by the non-zero rule. `penToPixels` is how the
/// pen is enlarged, which is not how the path is when outlines keep their width. Answers how much
/// ink there is: below 1 where dashes are too fine to be told apart.
double ink(const geometry::Path& path, const Matrix& toPixels, const geometry::Pen& pen,
           const Matrix& penToPixels, const InkOptions& options, geometry::Polylines& area);

}  // namespace display
