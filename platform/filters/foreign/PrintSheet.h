// A sheet of paper with pages on it, as a printer gets it. Places are counted from its lower left
// corner, in document units.
#pragma once

#include <cstddef>
#include <vector>

#include "base/Geometry.h"

namespace foreign {

struct PrintSheet {
  struct Place {
    /// Counted from 0.
    std::size_t page = 0;
    /// Moves, enlarges and turns by right angles.
    Matrix toSheet;
    /// The part of the sheet on which the page is seen.
    Rect window;
  };
  /// A fine line in all inks.
  struct Mark {
    Point from;
    Point to;
  };
  static constexpr double markWidth = 0.1 * unitsPerMillimetre;

  std::int32_t width = 0;
  std::int32_t height = 0;
  /// The hindmost first.
  std::vector<Place> places = {};
  std::vector<Mark> marks = {};
  /// What is left after the knife, and the same with its bleed; empty where nothing is cut off.
  Rect trimmed = {};
  Rect bled = {};

  Rect area() const { return {0, height, width, 0}; }
};

}  // namespace foreign
