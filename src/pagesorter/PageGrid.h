// Where the pages lie in the page sorter: row by row, each in a cell with its name below it.
#pragma once

#include <optional>

#include "base/Geometry.h"

struct PageGrid {
  /// The side of the square that a page is fitted into.
  static constexpr int side = 150;
  static constexpr int margin = 30;
  static constexpr int gapAcross = 30, gapDown = 20;
  static constexpr int gapAboveName = 10;

  /// Dropped pages come before a page, or behind the last one of a row.
  struct Gap {
    int page = 0;
    bool isBefore = true;

    friend bool operator==(const Gap&, const Gap&) = default;
  };

  int count = 0;
  int columns = 1;
  /// Of the tallest one.
  int imageHeight = side;
  /// Of the names: three lines.
  int nameHeight = 0;

  static PageGrid in(int width, int count, int imageHeight, int lineHeight);

  int height() const;
  PixelPoint corner(int page) const;
  /// The page in whose cell a place lies, or that of the gap behind it.
  std::optional<int> at(PixelPoint place) const;
  /// Nothing while there are no pages.
  std::optional<Gap> gapAt(PixelPoint place) const;
  int rowAt(int y) const;
  int rowHeight() const { return imageHeight + nameHeight + gapDown; }
};
