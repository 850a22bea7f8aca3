// A part of a drawing as a drawing of its own: for saving the selection, or some of the pages.
#pragma once

#include <vector>

#include "document/Draft.h"

namespace document {

/// Only these pages and these objects, with what lies in them and around them; empty lists stand
/// for all.
Drawing extracted(const Drawing& drawing, const std::vector<NodeId>& pages,
                  const std::vector<NodeId>& objects);

}  // namespace document
