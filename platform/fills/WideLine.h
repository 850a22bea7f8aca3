// Enhanced outlines: pens that draw several lines beside each other.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "fills/Outline.h"

namespace fills {

/// The lines lie evenly to both sides of the path, from its middle to the edge of the outline.
struct WideLine {
  static constexpr int mostStrands = 8;

  struct Strand {
    /// 0 for a line in the middle, 100 for a pair along the edges, in percent of the way out.
    int distance = 100;
    /// In percent of the pen width.
    int width = 100;
    DashPattern dashes;

    friend bool operator==(const Strand&, const Strand&) = default;
  };

  /// Of each single line.
  std::int32_t penWidth = Outline::hairline;
  std::vector<Strand> strands = std::vector<Strand>(1);

  friend bool operator==(const WideLine&, const WideLine&) = default;
};

}  // namespace fills
