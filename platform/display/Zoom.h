// Where a drawing lies in its picture.
#pragma once

#include <cmath>

#include "display/FlatShape.h"

namespace display {

/// The drawing's pixels are counted from the middle of the page, so that they stay the same while
/// the view is scrolled: what was made ready for them is still good.
struct Zoom {
  /// From document units to the drawing's pixels.
  Matrix toPixels;
  /// From those to the pixels of the view.
  PixelPoint shift;

  Zoom() = default;
  explicit Zoom(const Matrix& toView) : toPixels(toView) {
    const auto part = [](double& move, int& whole) {
      // In steps of the rasteriser: scrolling to and fro leads to the same pixels.
      const double fine = std::round(std::clamp(move, -1e9, 1e9) * fineUnits);
      whole = int(std::floor(fine / fineUnits));
      move = fine / fineUnits - whole;
    };
    part(toPixels.c, shift.x);
    part(toPixels.f, shift.y);
  }

  Matrix toView() const { return then(toPixels, Matrix::translation(shift.x, shift.y)); }
  /// The part of the drawing that a view of this size shows.
  PixelRect visible(PixelSize size) const {
    return PixelRect{0, 0, size.width, size.height}.moved(-shift.x, -shift.y);
  }
};

}  // namespace display
