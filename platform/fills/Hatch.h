// Fills of parallel lines.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "fills/Outline.h"

namespace fills {

/// A family of parallel lines.
struct HatchLines {
  /// One of the lines passes here, and its dashes begin here.
  Point origin;
  Angle angle = 45 * angleUnitsPerDegree;
  /// Distance from line to line; above 0.
  std::int32_t spacing = 3 * unitsPerMillimetre;
  /// By which each line is moved along itself against the one before.
  std::int32_t shift = 0;
  Outline pen;

  friend bool operator==(const HatchLines&, const HatchLines&) = default;
};

struct Hatch {
  /// No colour: what lies below shows through.
  colour::Colour background;
  Screen screen;
  /// The placement is relative to the object and follows its transformations.
  bool followsObject = false;
  /// So do the lines themselves.
  bool linesFollowObject = false;
  bool scalesLineWidths = false;
  /// Unchanged since it was taken from the library.
  bool isFromLibrary = false;
  double scale = 1;
  double lineWidthScale = 1;
  std::string library;
  std::string name;
  /// At least one.
  std::vector<HatchLines> lines{HatchLines{}};

  friend bool operator==(const Hatch&, const Hatch&) = default;
};

}  // namespace fills
