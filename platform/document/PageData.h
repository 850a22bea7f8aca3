// What a page has beside its name.
#pragma once

#include <string>

#include "base/Geometry.h"

namespace document {

/// Coordinates on a page are counted from its centre.
struct PageData {
  std::int32_t width = 0;
  std::int32_t height = 0;
  /// What a newer version has stored with it.
  std::string unknown = {};

  Rect area() const {
    return {-(width / 2), height - height / 2, width - width / 2, -(height / 2)};
  }
};

}  // namespace document
