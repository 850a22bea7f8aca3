// Dynamic guides: lines for the pointer through places that it has been at, so that new things come
// to lie in line with them.
#pragma once

#include <span>
#include <vector>

#include "document/snapping/SnapPoint.h"

namespace document {

class CDynamicGuideManager {
 public:
  /// The oldest place makes room for a new one.
  static constexpr std::size_t mostPlaces = 10;

  /// Lines lead from the place to the others. A place that is there already becomes the newest and
  /// keeps what it has.
  void add(RealPoint place, const std::vector<RealPoint>& directions);
  void reset() { places_.clear(); }

  /// The guides that come within reach of the pointer: through each place in the given directions,
  /// in degrees, and along its own lines. Of several on one line only that of the newest place.
  std::vector<SnapLine> near(RealPoint pointer, double reach, std::span<const double> angles,
                             bool alongLines) const;

 private:
  struct Place {
    RealPoint at;
    std::vector<RealPoint> directions;
  };
  /// The newest is the last.
  std::vector<Place> places_;
};

}  // namespace document
