// Questions about the subpaths and nodes of a path.
#pragma once

#include <vector>

#include "geometry/Path.h"

namespace geometry {

/// The indices of a subpath's first and last point.
struct Subpath {
  std::size_t first = 0;
  std::size_t last = 0;
  bool closed = false;

  friend bool operator==(const Subpath&, const Subpath&) = default;
};

std::vector<Subpath> subpathsOf(const Path& path);
/// The subpath that a point belongs to.
Subpath subpathAt(const Path& path, std::size_t point);

bool hasOpenSubpath(const Path& path);
bool hasClosedSubpath(const Path& path);
/// An end of an open subpath: such nodes have no joint.
bool isOpenEnd(const Path& path, std::size_t point);

/// The points of one subpath as a path of their own.
Path extracted(const Path& path, const Subpath& subpath);
/// All closed subpaths, or all open ones.
Path subpathsThatAre(bool closed, const Path& path);

/// With every subpath closed, as filling takes it in other programs. Single points are left out.
Path allClosed(const Path& path);

/// Turns every subpath round: kinds stay with their segments, joints and marks with their nodes.
void reverse(Path& path);
void reverse(Path& path, const Subpath& subpath);

}  // namespace geometry
