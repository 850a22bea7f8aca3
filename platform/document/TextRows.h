// The order in which the texts of a page are read.
#pragma once

#include <vector>

#include "document/Version.h"

namespace document {

/// From top to bottom, and from left to right what stands side by side, though its letters reach up
/// to different heights. Texts that are all turned alike are read as they lie.
void putInRows(const Version& version, std::vector<NodeId>& texts);

}  // namespace document
