// Single lines and curves, joined to long ones.
#pragma once

#include <span>
#include <vector>

#include "geometry/Segment.h"

namespace import3d {

/// The curves of which these places are the ends of short pieces, as on a mesh.
geometry::Path curvesThrough(std::span<const Point> places, bool isClosed, double tolerance);

class Strokes {
 public:
  void add(std::vector<geometry::Segment> line);
  /// Lines that meet end to end, with no third one there, become one, without needless nodes.
  geometry::Path joined() const;
  /// The same for lines that are short pieces of curves: finds these again.
  geometry::Path joinedToCurves(double tolerance) const;

 private:
  std::vector<geometry::Path> chains() const;

  std::vector<std::vector<geometry::Segment>> lines_;
};

}  // namespace import3d
