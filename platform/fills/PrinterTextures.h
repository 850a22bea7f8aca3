// PostScript textures: patterns of lines and specks in one ink, worked out from a few numbers. They
// keep their size on the page, and reach printers as lines.
#pragma once

#include <optional>
#include <span>
#include <string>

#include "fills/Placement.h"

namespace fills {

/// The places of a texture's values. Those that leave nothing to chance have no variation.
enum class PrinterValue { size, lineWidth, ink, ground, variation };

struct PrinterValueRange {
  std::int16_t least;
  std::int16_t most;
  /// Document units for each step of a length; 1 for other numbers.
  std::int32_t unit = 1;
};

/// Ink and ground are percents of black. This ground lets what lies below show through.
constexpr std::int16_t clearGround = -1;

PrinterValueRange rangeOf(PrinterValue value);

/// All of them, with their first values.
std::span<const PrinterTexture> printerTextures();
/// Empty for one that is not known.
std::string nameOf(const PrinterTexture& texture);
/// With all its values, and each within its range; none for one that is not known.
std::optional<PrinterTexture> completed(const PrinterTexture& texture);

/// A fill whose tiles lie as the texture's do and are empty; no fill for one that is not known.
Fill tilesOf(const PrinterTexture& texture);
/// What is drawn in such a tile.
DrawingPattern patternOf(const PrinterTexture& texture);

/// What the texture of an object draws in an area of the page, to be clipped to the object. None
/// for one that is not known, and where it would take more points than `mostPoints`.
std::optional<std::vector<DrawingPattern::Shape>> shapesOf(const PrinterTexture& texture,
                                                           const Frame& frame, const Rect& area,
                                                           std::size_t mostPoints);

}  // namespace fills
