// Where a path covers a place twice, a drawing has a hole; most other programs fill it.
#pragma once

#include "geometry/Path.h"

namespace filters {

/// Whether the two fill rules make different areas of it. Quick, since it looks along some lines
/// only: a tiny overlap between them is missed.
bool dependsOnFillRule(const geometry::Path& path);

}  // namespace filters
