// While one of these keys is held, the pointer snaps to one kind of place alone, and from farther
// away: 1 nodes, 2 crossings, 3 midpoints, 4 quadrants, 5 tangents, 6 edges, 7 centres,
// 8 perpendiculars, 9 lines of text, 0 the grid. With the key left of 1 it snaps to nothing.
#pragma once

#include <optional>

#include "document/snapping/SnapPoint.h"

struct SnapKey {
  int key;
  /// None: the pointer stays where it is.
  std::optional<document::SnapKind> kind;
};

/// Null when none is held, or several are.
const SnapKey* heldSnapKey();
