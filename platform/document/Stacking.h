// The order in which nodes are painted, whatever groups and layers they lie in.
#pragma once

#include <vector>

#include "document/Version.h"

namespace document {

/// The hindmost first.
std::vector<NodeId> inStackingOrder(const Version& version, const std::vector<NodeId>& nodes);

}  // namespace document
