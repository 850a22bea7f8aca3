// Lines and curves in pixels of the screen, as straight pieces.
#pragma once

#include <algorithm>
#include <span>
#include <vector>

#include "base/Geometry.h"

namespace surface {

inline int clampedToInt(double value, int low, int high) {
  return int(std::clamp(value, double(low), double(high)));
}

/// An area of pixels that may reach beyond whole numbers.
struct RealRect {
  double left = 0;
  double top = 0;
  double right = 0;
  double bottom = 0;

  /// The part inside an area of whole pixels.
  PixelRect within(const PixelRect& area) const;
  RealRect grown(double margin) const {
    return {left - margin, top - margin, right + margin, bottom + margin};
  }
};

/// Any number of runs of lines. Curves are cut fine only where they can be seen, so that a circle
/// as large as a town costs no more than a small one.
class Outline {
 public:
  explicit Outline(const PixelRect& visible);

  void moveTo(RealPoint point);
  void lineTo(RealPoint point) { points_.push_back(point); }
  void curveTo(RealPoint control1, RealPoint control2, RealPoint end);
  /// Ends the run where it began.
  void close();

  /// Moves all that is there to the right and down.
  void move(double by);

  std::size_t runCount() const { return starts_.size(); }
  std::span<const RealPoint> run(std::size_t i) const;
  /// Whether all its lines are horizontal or vertical. They need no smoothing.
  bool isUpright(bool closed) const;

 private:
  void cutCurve(RealPoint a, RealPoint b, RealPoint c, RealPoint d, int depth);

  RealRect visible_;
  std::vector<RealPoint> points_;
  std::vector<std::size_t> starts_;
};

}  // namespace surface
