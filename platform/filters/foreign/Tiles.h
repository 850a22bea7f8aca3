// Fills that repeat a small drawing, as the drawings that they are.
#pragma once

#include <functional>

#include "geometry/Segment.h"

namespace foreign {

/// The tiles that an area needs: `draw` is called for each with the way from it to the page. The
/// first tile is the box from (0, 0) to its size. False, and nothing drawn, where there would be
/// too many.
bool forEachTile(const geometry::Box& area, RealPoint size, const Matrix& toPage,
                 const std::function<void(const Matrix& tileToPage)>& draw);

}  // namespace foreign
