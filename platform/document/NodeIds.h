// The numbers of nodes, for whoever looks them up in a version.
#pragma once

#include <vector>

#include "document/Transaction.h"

namespace document {

inline std::vector<NodeId> idsOf(const Nodes& nodes) {
  std::vector<NodeId> ids;
  ids.reserve(nodes.size());
  for (const WNodeHandle& node : nodes) ids.push_back(node.GetStaticID());
  return ids;
}

}  // namespace document
