// The shapes at the ends of lines.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "geometry/Path.h"

namespace fills {

/// Drawn for a pen of one millimetre, pointing to the right, the line coming from the left.
struct Arrowhead {
  static constexpr std::int32_t penWidth = unitsPerMillimetre;
  /// Thinner lines have the arrowheads of this pen: those of a hairline could not be seen.
  static constexpr std::int32_t thinnestPen = unitsPerMillimetre / 4;
  /// Larger shapes are made smaller before they become arrowheads.
  static constexpr std::int32_t greatestSize = 8 * unitsPerInch;

  std::string name;
  /// Filled by the even-odd rule.
  geometry::Path path;
  /// The place of the shape that lies on the end of the line.
  std::int32_t tip = 0;
  /// Where the line itself stops, so that it neither shows beside the tip nor in an open shape.
  std::int32_t lineEnd = 0;

  friend bool operator==(const Arrowhead&, const Arrowhead&) = default;

  /// Makes an arrowhead of any drawn shape; null when there is nothing to fill.
  static std::shared_ptr<const Arrowhead> fromShape(const geometry::Path& shape,
                                                    std::string name = {});
};

/// Where a line should stop in a shape that points to the right and ends at `tip`.
std::int32_t lineEndIn(const geometry::Path& shape, std::int32_t tip);

}  // namespace fills
