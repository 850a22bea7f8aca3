#include "display/FlatShape.h"

#include <array>
#include <cmath>

namespace display {
namespace {

constexpr std::size_t longestStrip = 64;

/// Takes the points of lines, pulls those outside the reach to its border and rounds them.
class Collector {
 public:
  Collector(const PixelRect& reach, PixelPoint origin, std::vector<FinePoint>& points)
      : left_(reach.left),
        top_(reach.top),
        right_(reach.right),
        bottom_(reach.bottom),
        origin_(origin),
        points_(points) {}

  void start(RealPoint p) {
    begin_ = points_.size();
    add(p);
    last_ = p;
  }

  void lineTo(RealPoint p) {
    // The pulled line bends where it crosses the border's extensions.
    if (!isInside(last_) || !isInside(p)) {
      const RealPoint way = p - last_;
      std::array<double, 4> bends = {(left_ - last_.x) / way.x, (right_ - last_.x) / way.x,
                                     (top_ - last_.y) / way.y, (bottom_ - last_.y) / way.y};
      for (double& t : bends) {
        if (!(t > 0 && t < 1)) t = 1;
      }
      std::sort(bends.begin(), bends.end());
      for (const double t : bends) {
        if (t < 1) add(last_ + way * t);
      }
    }
    add(p);
    last_ = p;
  }

 private:
  bool isInside(RealPoint p) const {
    return p.x >= left_ && p.x <= right_ && p.y >= top_ && p.y <= bottom_;
  }

  void add(RealPoint p) {
    const FinePoint fine{toFine(std::clamp(p.x, left_, right_) - origin_.x),
                         toFine(std::clamp(p.y, top_, bottom_) - origin_.y)};
    if (points_.size() == begin_ || points_.back() != fine) points_.push_back(fine);
  }

  static std::int32_t toFine(double pixels) {
    return static_cast<std::int32_t>(std::floor(pixels * fineUnits + 0.5));
  }

  double left_, top_, right_, bottom_;
  PixelPoint origin_;
  std::vector<FinePoint>& points_;
  std::size_t begin_ = 0;
  RealPoint last_;
};

}  // namespace

FlatShape::FlatShape(const geometry::Polylines& lines, const PixelRect& reach) {
  geometry::Box box;
  for (const RealPoint p : lines.points) box.include(p);
  // A place that is no number makes no box either.
  if (!(box.left <= box.right && box.bottom <= box.top)) return;
  origin_ = {int(std::floor(std::clamp<double>(box.left, reach.left, reach.right))),
             int(std::floor(std::clamp<double>(box.bottom, reach.top, reach.bottom)))};

  // Gathered in a place that is there already, and then kept in one that fits.
  thread_local std::vector<FinePoint> points;
  thread_local std::vector<Strip> strips;
  points.clear();
  strips.clear();
  Collector collector(reach, origin_, points);
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const auto line = lines[i];
    if (line.size() < 2) continue;
    const std::size_t first = points.size();
    collector.start(line.front());
    for (const RealPoint p : line.subspan(1)) collector.lineTo(p);
    collector.lineTo(line.front());

    // Strips share the point between them.
    for (std::size_t from = first; from + 1 < points.size(); from += longestStrip - 1) {
      const std::size_t count = std::min(longestStrip, points.size() - from);
      Strip strip{std::uint32_t(from), std::uint32_t(count), points[from], points[from]};
      for (std::size_t k = from + 1; k < from + count; ++k) {
        strip.least = {std::min(strip.least.x, points[k].x), std::min(strip.least.y, points[k].y)};
        strip.most = {std::max(strip.most.x, points[k].x), std::max(strip.most.y, points[k].y)};
      }
      const PixelRect touched{origin_.x + (strip.least.x >> 8), origin_.y + (strip.least.y >> 8),
                              origin_.x + ((strip.most.x + fineUnits - 1) >> 8),
                              origin_.y + ((strip.most.y + fineUnits - 1) >> 8)};
      box_ = strips.empty()
                 ? touched
                 : PixelRect{std::min(box_.left, touched.left), std::min(box_.top, touched.top),
                             std::max(box_.right, touched.right),
                             std::max(box_.bottom, touched.bottom)};
      strips.push_back(strip);
    }
  }
  points_.assign(points.begin(), points.end());
  strips_.assign(strips.begin(), strips.end());
}

}  // namespace display
