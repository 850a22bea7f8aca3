// The commands of the node tool's property bar, each as a change of a path whose chosen nodes are
// enabled.
#pragma once

#include "geometry/Path.h"
#include "windows/Message.h"

namespace tools {

struct NodeCommand {
  UINT id;
  /// Answers whether anything was changed.
  bool (*change)(geometry::Path& path);
  bool (*isPossible)(const geometry::Path& path);
};

/// Null when the command is none of them.
const NodeCommand* nodeCommand(UINT id);

/// Opens a closed subpath, or parts an open one, by leaving out the segment that ends at a point.
void deleteSegment(geometry::Path& path, std::size_t last);

/// Moves the chosen nodes. The others of their subpaths follow: less and less, the farther they lie
/// from the one that is held.
void moveElastically(geometry::Path& path, std::size_t held, RealPoint by);

}  // namespace tools
