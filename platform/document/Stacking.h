// The order in which nodes are painted, whatever groups and layers they lie in.
#pragma once

#include <span>
#include <vector>

#include "document/Draft.h"

namespace document {

/// The hindmost first.
std::vector<NodeId> inStackingOrder(const Version& version, const std::vector<NodeId>& nodes);

/// Where a whole lies that is made of several objects, the hindmost first: right in front of this
/// one. It is the frontmost, but what only one page has doesn't come to all others because of what
/// they share.
NodeId placeOfWhole(const Version& version, const std::vector<NodeId>& parts);

/// All that was drawn there before a part, the last one first. Of bodies the shapes.
std::vector<const Node*> partsBehind(const Version& version, const Node& part, const Rect& around);

/// Lays nodes right behind another one, the hindmost first.
void layBehind(Draft& draft, NodeId reference, std::span<const NodeId> nodes);

}  // namespace document
