// Lines, ellipses and polygons as sets of whole pixels.
//
// The pixels of a shape depend on its coordinates alone, never on the box that the stencil takes.
// So a part of the feedback can be drawn, and later the whole of it removed.
#pragma once

#include "surface/Outline.h"
#include "surface/Stencil.h"

namespace surface {

/// Which steps along a line are drawn: `drawn` of every `period`, and all where that is 0.
struct Dashes {
  int drawn = 0;
  int period = 0;
};

/// Draws joined lines one after the other. Each takes its first point but not its last, where the
/// next begins. A point is a square of `thickness` pixels with its top left corner there.
class LineDrawer {
 public:
  LineDrawer(Stencil& stencil, int thickness, Dashes dashes)
      : stencil_(stencil), thickness_(thickness), dashes_(dashes) {}

  void line(RealPoint from, RealPoint to);

 private:
  Stencil& stencil_;
  int thickness_;
  Dashes dashes_;
  double steps_ = 0;  // since the first line began
};

/// The ellipse that fills a box of whole pixels, and only its edge.
void addEllipse(Stencil& stencil, const RealRect& box);
void addEllipseEdge(Stencil& stencil, const RealRect& box, int thickness);

/// What lies inside an outline twice.
enum class Overlap { hole, filled };

/// The pixels whose centres lie inside an outline. Its runs are taken as closed.
void addInside(Stencil& stencil, const Outline& outline, Overlap overlap);

/// Cuts a line to what lies within a box; false where nothing is left.
bool cutLine(RealPoint& from, RealPoint& to, const RealRect& box);

}  // namespace surface
