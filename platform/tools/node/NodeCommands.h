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
  /// How many nodes must be chosen.
  std::size_t least = 1;
};

/// Null when the command is none of them.
const NodeCommand* nodeCommand(UINT id);

}  // namespace tools
