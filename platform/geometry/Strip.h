// A quick answer to whether something can lie near a curve at all.
#pragma once

#include <algorithm>

#include "geometry/Segment.h"

namespace geometry {

/// The strip along its chord that holds a curve, and all that lies within a distance from it.
class Strip {
 public:
  Strip(const Segment& s, double distance) : start_(s.start), along_(s.end - s.start) {
    const double a = offset(s.control1), b = offset(s.control2);
    // How far a curve follows its controls away from the chord.
    const double part = a * b > 0 ? 3. / 4 : 4. / 9;
    const double margin = distance * length(along_);
    low_ = std::min({0.0, a, b}) * part - margin;
    high_ = std::max({0.0, a, b}) * part + margin;
  }

  bool holds(RealPoint p) const {
    const double at = offset(p);
    return at >= low_ && at <= high_;
  }
  /// Whether all of a segment lies on one side.
  bool isBeside(const Segment& s) const {
    const auto [least, most] =
        std::minmax({offset(s.start), offset(s.control1), offset(s.control2), offset(s.end)});
    return least > high_ || most < low_;
  }

 private:
  double offset(RealPoint p) const { return cross(along_, p - start_); }

  RealPoint start_;
  RealPoint along_;
  double low_ = 0;
  double high_ = 0;
};

}  // namespace geometry
