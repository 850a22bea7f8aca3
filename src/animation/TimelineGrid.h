// Where frames and rows lie in the timeline, in pixels of the desktop: a ruler on top, below it a
// strip for what is said of the frames, then a row for each object in sight.
#pragma once

#include <vector>

#include "base/Geometry.h"
#include "document/TimeLine.h"

namespace animation {

struct TimelineGrid {
  static constexpr int rulerHeight = 22;
  static constexpr int stripHeight = 18;
  static constexpr int narrowest = 7;

  struct Row {
    document::NodeId node = document::noNode;
    int top = 0;
    int bottom = 0;
  };

  int firstFrame = 1;
  int columnWidth = 2 * narrowest;
  PixelSize size;
  /// From the top one down.
  std::vector<Row> rows;

  /// The left edge of a frame.
  int leftOf(int frame) const { return (frame - firstFrame) * columnWidth; }
  int middleOf(int frame) const { return leftOf(frame) + columnWidth / 2; }
  int columns() const { return std::max(size.width / columnWidth, 1); }
  int lastFrame() const { return firstFrame + columns() - 1; }
  int frameAt(int x) const {
    const int column = x >= 0 ? x / columnWidth : (x + 1) / columnWidth - 1;
    return std::clamp(firstFrame + column, 1, document::mostFrames);
  }

  bool isOnRuler(int y) const { return y < rulerHeight; }
  bool isOnStrip(int y) const { return y >= rulerHeight && y < rulerHeight + stripHeight; }
  /// Null beside all rows.
  const Row* rowAt(int y) const {
    for (const Row& row : rows)
      if (row.top <= y && y < row.bottom) return &row;
    return nullptr;
  }
};

}  // namespace animation
