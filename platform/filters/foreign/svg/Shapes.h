// The basic shapes of SVG files.
#pragma once

#include "filters/foreign/svg/Style.h"

namespace foreign::svg {

/// The path of a path, rectangle, circle, ellipse, line or polygon, through the matrix; of others
/// empty. `view` is the size that lengths are told in parts of.
geometry::Path pathOf(const Element& element, const Style& style, RealPoint view,
                      const Matrix& toPage);

/// A size or a place that an element or its style tells, or the path: path("M0 0h9v9") in a style.
std::string_view told(const Element& element, const Style& style, std::string_view name);

}  // namespace foreign::svg
