// The sheets that a printer takes. Lengths are in document units.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/Geometry.h"

namespace print {

/// What a printer can't reach at the edges of a sheet.
struct Margins {
  std::int32_t left = 0;
  std::int32_t top = 0;
  std::int32_t right = 0;
  std::int32_t bottom = 0;

  friend bool operator==(const Margins&, const Margins&) = default;
};

struct Paper {
  std::int32_t width = 0;
  std::int32_t height = 0;
  Margins margins = {};

  friend bool operator==(const Paper&, const Paper&) = default;

  /// An upright one by a quarter clockwise, and one that lies across back again.
  Paper turned() const {
    if (width > height)
      return {height, width, {margins.top, margins.right, margins.bottom, margins.left}};
    return {height, width, {margins.bottom, margins.left, margins.top, margins.right}};
  }
  /// What can be printed on, counted from the lower left corner.
  Rect reach() const {
    return {margins.left, height - margins.top, width - margins.right, margins.bottom};
  }
};

/// All upright. A printer without any takes whatever it gets, as a file does.
struct Stock {
  std::vector<Paper> papers = {};
  /// What it takes when nobody says.
  Paper usual = {};
  /// Between these it takes sheets of any size; none when the largest has no width.
  Paper smallest = {};
  Paper largest = {};

  /// A sheet of this size or else the next larger one, lying as the size does. Nothing when all are
  /// too small.
  std::optional<Paper> holding(std::int32_t width, std::int32_t height) const;
  /// The same when nobody asks for that size: then nobody wants to feed sheets of it, and what lies
  /// in the printer will do.
  std::optional<Paper> suiting(std::int32_t width, std::int32_t height) const;
};

/// Papers are told in rounded inches and millimetres: so much they may differ and be the same.
constexpr std::int32_t paperTolerance = unitsPerMillimetre;

}  // namespace print
