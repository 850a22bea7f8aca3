// The gradients of an SVG file.
#pragma once

#include <memory>

#include "filters/foreign/svg/Style.h"
#include "geometry/Segment.h"

namespace foreign::svg {

class Gradients {
 public:
  Gradients(const Tree& tree, const StyleSheet& sheet, const geometry::Box& view)
      : tree_(tree), sheet_(sheet), view_(view) {}

  /// Null when there is no such gradient, or no colour in it. `toPage` leads from the coordinates
  /// of the element that is filled, `box` is its box in them.
  std::shared_ptr<const Gradient> find(std::string_view name, const Matrix& toPage,
                                       const geometry::Box& box) const;

 private:
  const Tree& tree_;
  const StyleSheet& sheet_;
  geometry::Box view_;
};

}  // namespace foreign::svg
