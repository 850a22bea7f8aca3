// What a matrix makes of circles, pens and boxes.
#pragma once

#include "filters/foreign/Port.h"
#include "geometry/Segment.h"

namespace foreign {

/// The ellipse that becomes of the circle with the radius 1.
struct Axes {
  double longer = 0;
  double shorter = 0;
  /// The direction of the longer one.
  double degrees = 0;

  static Axes of(const Matrix& matrix);
  /// A circle stays one, as far as anybody sees.
  bool areEven() const { return shorter > 0.99 * longer; }
};

/// A pen that was round: where the matrix squeezes, its nib is an ellipse. Dashes come in pairs.
geometry::Pen mapped(geometry::Pen pen, const Matrix& matrix);

/// Lays the square from (0, 0) to (1, 1) on the box.
Matrix onto(const geometry::Box& box);
geometry::Box mapped(const geometry::Box& box, const Matrix& matrix);
geometry::Path pathOf(const geometry::Box& box, const Matrix& matrix = {});
/// The box that the path is; empty for other paths.
geometry::Box uprightBox(const geometry::Path& path);
/// A step of the drawing's own grid does not count.
bool isInside(const geometry::Box& inner, const geometry::Box& outer);

/// Takes out the subpaths of a single point: a move that nothing follows draws no dot.
void dropLoneMoves(geometry::Path& path);

/// Where the light of a radial gradient stands, in parts of the way to its edge. From beyond the
/// edge it is moved inside, as other programs do.
RealPoint lightWithin(RealPoint light);

/// The area that a pen covers, filled with what no outline can have.
Shape inkedWith(const Paint& paint, const geometry::Path& path, const geometry::Pen& pen);

}  // namespace foreign
