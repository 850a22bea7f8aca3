// The way of a connector that keeps to the axes.
#pragma once

#include <optional>
#include <vector>

#include "geometry/Path.h"

namespace tools {

struct AngledEnd {
  Point place;
  /// The object that the end is tied to. The line leaves it at right angles to the side on which
  /// the place lies.
  std::optional<Rect> object{};
  /// The whole device to which that belongs, around which the line goes. Unless the other end lies
  /// in it, too.
  std::optional<Rect> device{};
};

/// With as few bends as possible, and clear of both devices and of `others` where there is room.
geometry::Path angledLine(const AngledEnd& from, const AngledEnd& to,
                          const std::vector<Rect>& others = {});

}  // namespace tools
