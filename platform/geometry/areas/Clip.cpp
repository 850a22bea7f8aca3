#include "geometry/areas/Clip.h"

namespace geometry::areas {

ClipperLib::Paths clip(ClipperLib::ClipType operation, const ClipperLib::Paths& a,
                       const ClipperLib::Paths& b, ClipperLib::PolyFillType rule) {
  ClipperLib::Clipper clipper;
  // Corners in straight lines are nodes that the result is led back by.
  clipper.PreserveCollinear(true);
  clipper.AddPaths(a, ClipperLib::ptSubject, true);
  clipper.AddPaths(b, ClipperLib::ptClip, true);
  ClipperLib::Paths result;
  clipper.Execute(operation, result, rule, rule);
  return result;
}

}  // namespace geometry::areas
