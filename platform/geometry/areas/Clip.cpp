#include "geometry/areas/Clip.h"

#include <utility>

namespace geometry::areas {

namespace {

/// Clipper leaves areas apart that share a level edge with nodes in it, as a part that stands on
/// another does. So it gets them slanted: then only edges are level that hardly any part has.
constexpr ClipperLib::cInt slant = 3;

ClipperLib::Paths slanted(ClipperLib::Paths areas, ClipperLib::cInt by) {
  for (ClipperLib::Path& area : areas) {
    for (ClipperLib::IntPoint& p : area) p.Y += by * p.X;
  }
  return areas;
}

}  // namespace

ClipperLib::Paths clip(ClipperLib::ClipType operation, const ClipperLib::Paths& a,
                       const ClipperLib::Paths& b, ClipperLib::PolyFillType rule) {
  ClipperLib::Clipper clipper;
  // Corners in straight lines are nodes that the result is led back by.
  clipper.PreserveCollinear(true);
  clipper.AddPaths(slanted(a, slant), ClipperLib::ptSubject, true);
  clipper.AddPaths(slanted(b, slant), ClipperLib::ptClip, true);
  ClipperLib::Paths result;
  clipper.Execute(operation, result, rule, rule);
  return slanted(std::move(result), -slant);
}

}  // namespace geometry::areas
