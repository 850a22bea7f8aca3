// Lenses that show another place of the page.
#pragma once

#include <unordered_set>

#include "document/Draft.h"
#include "fills/Lens.h"

namespace document {

/// How many times larger a lens shows things. One that bends them has a measure of its own.
double enlargementOf(const fills::Lens& lens);

/// Whether what a lens shows of another place is one of these nodes, or a part of one. False for
/// other nodes.
bool showsOneOf(const Version& version, const Node& lens, const std::vector<NodeId>& nodes);

/// A lens goes on showing what has gone along with it, as when all of a page is moved. Moved by
/// itself, it shows the same place as before.
void takeViewsAlong(Draft& draft, const std::unordered_set<NodeId>& movedLenses);

}  // namespace document
