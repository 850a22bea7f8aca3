#include "application/GridLines.h"

#include "display/Canvas.h"

namespace {

constexpr double leastDistance = 6;
constexpr display::Pixel colour = display::pixel(0x25, 0x29, 0x2D, 22);
constexpr display::Pixel dotColour = display::pixel(0x25, 0x29, 0x2D, 90);

/// A step that leaves enough room between lines that run `along`; (0, 0) where there is none.
RealPoint readable(RealPoint step, RealPoint along) {
  double distance = std::abs(cross(step, along)) / length(along);
  if (!(distance > 0)) return {};
  for (; distance < leastDistance; distance *= 2) step = step * 2;
  return step;
}

/// A small cross where lines of both directions meet.
void drawDots(display::Canvas& canvas, const PixelRect& area, RealPoint origin, RealPoint x,
              RealPoint y) {
  const RealPoint across = readable(x, y);
  const RealPoint down = readable(y, x);
  const Matrix toPixels{across.x, down.x, origin.x, across.y, down.y, origin.y};
  if (!toPixels.isInvertible()) return;
  constexpr int arm = 1;
  const PixelRect near = area.grown(arm + 1);
  const Rect cells = toPixels.inverted().mapBox(Rect{near.left, near.bottom, near.right, near.top});
  for (int row = cells.bottom; row <= cells.top; ++row) {
    for (int column = cells.left; column <= cells.right; ++column) {
      const RealPoint place = toPixels.map(RealPoint(column, row));
      const PixelPoint at{int(std::floor(place.x)), int(std::floor(place.y))};
      canvas.fill(PixelRect{at.x - arm, at.y, at.x + arm + 1, at.y + 1}.intersected(area),
                  dotColour);
      canvas.fill(PixelRect{at.x, at.y - arm, at.x + 1, at.y}.intersected(area), dotColour);
      canvas.fill(PixelRect{at.x, at.y + 1, at.x + 1, at.y + arm + 1}.intersected(area), dotColour);
    }
  }
}

/// Parallel lines through multiples of a step, in pixels.
class Lines {
 public:
  Lines(RealPoint origin, RealPoint step, RealPoint along)
      : origin_(origin), step_(readable(step, along)), along_(along * (1 / length(along))) {}

  void draw(display::Canvas& canvas, const PixelRect& area) const {
    if (step_ == RealPoint()) return;
    double first = HUGE_VAL, last = -HUGE_VAL;
    for (const PixelPoint pixel :
         {PixelPoint{area.left, area.top}, PixelPoint{area.right, area.top},
          PixelPoint{area.left, area.bottom}, PixelPoint{area.right, area.bottom}}) {
      const RealPoint corner{double(pixel.x), double(pixel.y)};
      const double line = cross(corner - origin_, along_) / cross(step_, along_);
      first = std::min(first, line);
      last = std::max(last, line);
    }
    const double reach = area.width() + area.height();
    geometry::Polylines slanted;
    for (double line = std::ceil(first); line <= last; ++line) {
      const RealPoint at = origin_ + step_ * line;
      if (std::abs(along_.x) < 1e-9) {
        const int x = int(std::floor(at.x));
        canvas.fill(PixelRect{x, area.top, x + 1, area.bottom}.intersected(area), colour);
      } else if (std::abs(along_.y) < 1e-9) {
        const int y = int(std::floor(at.y));
        canvas.fill(PixelRect{area.left, y, area.right, y + 1}.intersected(area), colour);
      } else {
        const RealPoint middle{(area.left + area.right) / 2.0, (area.top + area.bottom) / 2.0};
        const RealPoint near = at + along_ * dot(middle - at, along_);
        const RealPoint aside = RealPoint{-along_.y, along_.x} * 0.6;
        for (const RealPoint corner :
             {near - along_ * reach - aside, near + along_ * reach - aside,
              near + along_ * reach + aside, near - along_ * reach + aside}) {
          slanted.points.push_back(corner);
        }
        slanted.ends.push_back(slanted.points.size());
      }
    }
    canvas.fill(display::FlatShape(slanted, area.grown(int(2 * reach) + 8)), geometry::FillRule::nonZero,
                {.colour = colour, .shader = {}});
  }

 private:
  RealPoint origin_;
  RealPoint step_;
  RealPoint along_;
};

}  // namespace

display::Decoration gridLines(const document::DocumentGrid& grid, const Matrix& plane,
                              const Rect& page, bool asLines) {
  return {.draw = [=](display::Canvas& canvas, const Matrix& toPixels) {
    const Rect paper = toPixels.mapBox(page);
    const PixelRect area =
        PixelRect{paper.left, paper.bottom, paper.right, paper.top}.intersected(canvas.area());
    if (area.isEmpty()) return;
    const RealPoint origin = toPixels.map(grid.origin);
    const RealPoint x = toPixels.mapVector(plane.mapVector({grid.step.x, 0}));
    const RealPoint y = toPixels.mapVector(plane.mapVector({0, grid.step.y}));
    if (!asLines) return drawDots(canvas, area, origin, x, y);
    canvas.beginGroup(area);
    Lines(origin, x, y).draw(canvas, area);
    Lines(origin, y, x).draw(canvas, area);
    canvas.endGroup({});
  }};
}
