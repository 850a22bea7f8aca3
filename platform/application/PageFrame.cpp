#include "application/PageFrame.h"

#include "display/Canvas.h"

namespace {

constexpr int shadowWidth = 7;

PixelRect pixelsOf(const Rect& page, const Matrix& toPixels) {
  const Point corner = rounded(toPixels.map(RealPoint{double(page.left), double(page.top)}));
  const Point opposite = rounded(toPixels.map(RealPoint{double(page.right), double(page.bottom)}));
  return {corner.x, corner.y, std::max(opposite.x, corner.x + 1),
          std::max(opposite.y, corner.y + 1)};
}

}  // namespace

display::Decoration pageFrame(const Rect& page) {
  return {.draw = [page](display::Canvas& canvas, const Matrix& toPixels) {
    const PixelRect paper = pixelsOf(page, toPixels);
    // Boxes of one faint grey lie on each other: the shadow grows darker towards the paper.
    constexpr display::Pixel faint = display::pixel(0, 0, 0, 5);
    for (int width = shadowWidth; width > 0; --width) {
      canvas.fill(paper.grown(width), faint);
    }
    canvas.fill(paper, display::white);
  }};
}
