// Lenses that show another place of the page.
#pragma once

#include <unordered_map>

#include "document/Draft.h"

namespace document {

/// A lens goes on showing what has gone along with it, as when all of a page is moved or copied.
/// Moved by itself, it shows the same place as before.
void takeViewsAlong(Draft& draft, const std::unordered_map<NodeId, Matrix>& movedLenses);

}  // namespace document
