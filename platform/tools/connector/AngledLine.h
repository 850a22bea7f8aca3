// The way of a connector that keeps to the axes.
#pragma once

#include <functional>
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
  /// Other parts of it. The line leaves it where it meets none of them.
  std::vector<Rect> parts{};
  /// Words are no busbar, however low they are.
  bool isText = false;
};

/// What the line finds on its way.
struct Obstacles {
  /// It goes round them.
  std::vector<Rect> devices{};
  /// The straight pieces of other lines. It crosses them, and runs beside them.
  std::vector<Rect> lines{};
  /// The sides of lanes and panels. It crosses them, too, and can't be seen on them.
  std::vector<Rect> borders{};
  /// The pieces of lines that branch off from it.
  std::vector<Rect> branches{};
};
using LookAround = std::function<Obstacles(const Rect& area)>;

/// Whether one straight piece could be taken for a part of the other.
bool areMistakable(const Rect& one, const Rect& other);

/// With as few bends as possible, and clear of both devices and of obstacles where there is room.
geometry::Path angledLine(const AngledEnd& from, const AngledEnd& to,
                          const LookAround& obstaclesIn = {});

}  // namespace tools
