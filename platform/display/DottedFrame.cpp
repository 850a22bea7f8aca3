/*
 * Draws four dotted lines, with corners rounded to whole pixels after mapping, so that zoom
 * changes their length but not their thickness.
 */
#include "display/DottedFrame.h"

#include "display/Canvas.h"

namespace display {
namespace {

constexpr int dot = 2;

/// The first of the dots that begin at `from`, four pixels apart, that reaches beyond `to`.
int firstDot(int from, int to) {
  // Rounds down to whole steps of 4, so that dots line up from tile to tile: from 10 and to 15
  // give 14.
  return to <= from ? from : from + (to - from) / (2 * dot) * 2 * dot;
}

}  // namespace

Decoration dottedFrame(const Rect& area, Pixel colour) {
  const auto draw = [area, colour](Canvas& canvas, const Matrix& toPixels) {
    const Point a = rounded(toPixels.map(RealPoint(area.left, area.top)));
    const Point b = rounded(toPixels.map(RealPoint(area.right, area.bottom)));
    const PixelRect& seen = canvas.area();
    for (const int y : {a.y, b.y}) {
      // The last dot is cut at the corner: from 0 to 5, the dots are 0 to 2 and 4 to 5.
      for (int x = firstDot(a.x, seen.left); x < std::min(b.x, seen.right); x += 2 * dot) {
        canvas.fill({x, y, std::min(x + dot, b.x), y + 1}, colour);
      }
    }
    for (const int x : {a.x, b.x}) {
      for (int y = firstDot(a.y, seen.top); y < std::min(b.y, seen.bottom); y += 2 * dot) {
        canvas.fill({x, y, x + 1, std::min(y + dot, b.y)}, colour);
      }
    }
  };
  return {.isInFront = true, .draw = draw};
}

}  // namespace display
