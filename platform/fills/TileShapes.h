// Tiles as the shapes that they are made of, for files and printers that draw lines.
#pragma once

#include <optional>
#include <vector>

#include "fills/Placement.h"

namespace fills {

/// Each tile that touches an area of the page, as the way from the square between (0, 0) and (1, 1)
/// to the page. None for fills without tiles, and where there are more than `most`.
std::optional<std::vector<Matrix>> tilesOver(const Fill& fill, const Frame& frame, const Rect& area,
                                             std::size_t most);

/// What a pattern of dots or a PostScript texture draws in an area of the page, to be clipped to
/// the object. None for other fills, and where it would take more points than `mostPoints`.
std::optional<std::vector<DrawingPattern::Shape>> shapesOver(const Fill& fill, const Frame& frame,
                                                             const Rect& area,
                                                             std::size_t mostPoints);

}  // namespace fills
