// The pens, brushes and fonts that enhanced metafiles make, and choose to draw with.
#pragma once

#include <optional>
#include <variant>

#include "filters/foreign/Port.h"
#include "filters/foreign/emf/Record.h"
#include "filters/foreign/emf/Records.h"

namespace foreign::emf {

struct Brush {
  colour::Colour colour = colour::Colour::rgb(255, 255, 255);
  /// The directions of its lines, where it hatches.
  std::vector<double> degrees = {};
  /// Black stands for the colour of texts, and white for that of their background.
  bool isInTwoColours = false;
};

struct Font {
  std::string family = "sans-serif";
  fonts::Style style;
  double size = 12;
  double degrees = 0;
  bool isUnderlined = false;
  bool isStruckOut = false;
  int characterSet = 0;
};

/// The dashes of pens count in their widths.
using Tool = std::variant<Line, Brush, Font>;

/// What a record makes; none for other records.
std::optional<Tool> toolOf(Kind kind, const Record& record);
/// One of those that are always there.
std::optional<Tool> stockTool(std::uint32_t number);

/// Whose head and pixels stand where four numbers from this place on say; null for a damaged one.
/// `hasAlpha`: its fourth bytes are opacities, by which its colours are multiplied already.
raster::ImagePtr imageOf(const Record& record, std::size_t place, bool hasAlpha = false);

/// How a picture is joined with what lies below it.
enum class Joining : std::uint32_t {
  replacing = 0x00CC0020,
  byAnd = 0x008800C6,
  byOr = 0x00EE0086,
  byXor = 0x00660046,
};

/// Two pictures that are joined one after the other, so that the second is seen where the first, a
/// mask, lets it: as one with alpha. Null where they do something else.
raster::ImagePtr seenThrough(const raster::Image& mask, Joining first, const raster::Image& image,
                             Joining second);

}  // namespace foreign::emf
