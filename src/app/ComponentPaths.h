// Paths as components have them, and as the program has them.
#pragma once

#include "com/plugins/ComponentPath.h"
#include "geometry/Path.h"

/// Empty for points that are no path.
geometry::Path pathOf(const ComponentPath& outline);
ComponentPath componentPathOf(const geometry::Path& path);
