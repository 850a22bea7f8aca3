// The grid of a document: lines at even distances from the drawing's origin, on a drawing plane
// that may be projected.
#pragma once

#include <algorithm>

#include "base/Geometry.h"

namespace document {

struct DocumentGrid {
  /// Where lines of both directions cross.
  RealPoint origin;
  /// Distances between lines; greater than 0.
  RealPoint step{unitsPerMillimetre, unitsPerMillimetre};

  friend bool operator==(const DocumentGrid&, const DocumentGrid&) = default;

  /// The crossing nearest to a place, on a plane that maps flat distances onto the page.
  RealPoint nearest(RealPoint place, const Matrix& plane = {}) const {
    const RealPoint flat = plane.inverted().mapVector(place - origin);
    const RealPoint near = origin + plane.mapVector({std::round(flat.x / step.x) * step.x,
                                                     std::round(flat.y / step.y) * step.y});
    // On a slanting plane the lines that run nearest needn't cross nearest.
    const RealPoint across = plane.mapVector({step.x, 0}), up = plane.mapVector({0, step.y});
    return std::ranges::min({near, near + across, near - across, near + up, near - up}, {},
                            [&](RealPoint each) { return length(each - place); });
  }
};

}  // namespace document
