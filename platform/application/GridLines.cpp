#include "application/GridLines.h"

#include "display/Canvas.h"

namespace {

constexpr double leastDistance = 6;
constexpr display::Pixel colour = display::pixel(0x25, 0x29, 0x2D, 22);

/// Parallel lines through multiples of a step, in pixels.
class Lines {
 public:
  Lines(RealPoint origin, RealPoint step, RealPoint along) : origin_(origin), step_(step) {
    along_ = along * (1 / length(along));
    distance_ = std::abs(cross(step_, along_));
    while (distance_ > 0 && distance_ < leastDistance) {
      step_ = step_ * 2;
      distance_ *= 2;
    }
  }

  void draw(display::Canvas& canvas, const PixelRect& area) const {
    if (!(distance_ > 0)) return;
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
  double distance_ = 0;
};

}  // namespace

display::Decoration gridLines(const document::DocumentGrid& grid, const Matrix& plane,
                              const Rect& page) {
  return {.draw = [=](display::Canvas& canvas, const Matrix& toPixels) {
    const Rect paper = toPixels.mapBox(page);
    const PixelRect area =
        PixelRect{paper.left, paper.bottom, paper.right, paper.top}.intersected(canvas.area());
    if (area.isEmpty()) return;
    const RealPoint origin = toPixels.map(grid.origin);
    const RealPoint x = toPixels.mapVector(plane.mapVector({grid.step.x, 0}));
    const RealPoint y = toPixels.mapVector(plane.mapVector({0, grid.step.y}));
    canvas.beginGroup(area);
    Lines(origin, x, y).draw(canvas, area);
    Lines(origin, y, x).draw(canvas, area);
    canvas.endGroup({});
  }};
}
