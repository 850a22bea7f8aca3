#include "application/GridLines.h"

#include "display/Canvas.h"

namespace {

constexpr double leastDistance = 6;
constexpr double lineOpacity = 0.2;
constexpr double crossOpacity = 0.6;
constexpr double besidePaper = 0.5;
constexpr double armLength = 2;

/// Parallel lines through the multiples of a step, in pixels.
class Lines {
 public:
  Lines(RealPoint origin, RealPoint step, RealPoint along) : origin_(origin) {
    across_ = RealPoint{-along.y, along.x} * (1 / length(along));
    distance_ = std::abs(dot(step, across_));
    if (!isThere()) return;
    while (distance_ < leastDistance) distance_ *= 2;
    isStraight_ = across_.x == 0 || across_.y == 0;
  }

  bool isThere() const { return std::isfinite(distance_) && distance_ > 0; }

  /// From the middle of a pixel to the nearest line. Level and upright ones lie on whole pixels.
  double distanceOf(int x, int y) const {
    const double way = dot(RealPoint{x + 0.5, y + 0.5} - origin_, across_);
    const double off = way - std::floor(way / distance_ + 0.5) * distance_;
    return std::abs(isStraight_ ? std::floor(off + 0.5) : off);
  }

 private:
  RealPoint origin_;
  RealPoint across_;
  double distance_ = 0;
  bool isStraight_ = false;
};

/// How much of a pixel a line covers that reaches so far to either side.
double covered(double distance, double reach = 0) {
  return std::clamp(1 + reach - distance, 0.0, 1.0);
}

/// Each pixel is judged by itself, so that the picture is the same however it is cut into tiles.
void draw(const ShownGrid& shown, display::Canvas& canvas, const Matrix& toPixels) {
  const RealPoint origin = toPixels.map(shown.grid.origin);
  const RealPoint x = toPixels.mapVector(shown.plane.mapVector({shown.grid.step.x, 0}));
  const RealPoint y = toPixels.mapVector(shown.plane.mapVector({0, shown.grid.step.y}));
  const Lines columns(origin, x, y), rows(origin, y, x);
  if (!columns.isThere() || !rows.isThere()) return;

  const PixelRect area = canvas.area();
  const Rect box = toPixels.mapBox(shown.paper);
  const PixelRect paper =
      shown.paper.isEmpty() ? area : PixelRect{box.left, box.bottom, box.right, box.top};
  const double opacity = 255 * (shown.hasLines ? lineOpacity : crossOpacity);
  thread_local std::vector<display::Pixel> pixels;
  pixels.assign(std::size_t(area.width()) * area.height(), display::clearPixel);
  auto pixel = pixels.begin();
  for (int row = area.top; row < area.bottom; ++row) {
    for (int column = area.left; column < area.right; ++column, ++pixel) {
      const double a = columns.distanceOf(column, row), b = rows.distanceOf(column, row);
      const double nearer = std::min(a, b);
      if (nearer >= 1) continue;
      double cover = covered(nearer);
      if (!shown.hasLines) cover *= covered(std::max(a, b), armLength);
      if (!paper.contains({column, row})) cover *= besidePaper;
      *pixel = display::scaled(shown.colour, unsigned(cover * opacity));
    }
  }
  canvas.lay(area, pixels);
}

}  // namespace

display::Decoration gridLines(const ShownGrid& shown) {
  return {.layer = shown.layer, .draw = [shown](display::Canvas& canvas, const Matrix& toPixels) {
            draw(shown, canvas, toPixels);
          }};
}
