#include "display/FlatShape.h"

#include <algorithm>
#include <cmath>

namespace display {
namespace {

/// Rounded without a call into the library.
std::int32_t toFine(double pixels) {
  const double place = pixels * fineUnits + 0.5;
  const auto whole = static_cast<std::int32_t>(place);
  return whole - (whole > place);
}

/// Takes the points of lines, pulls those outside the reach to its border and rounds them.
class Collector {
 public:
  Collector(const PixelRect& reach, const geometry::Box& box, PixelPoint origin,
            std::vector<FinePoint>& points)
      : left_(reach.left),
        top_(reach.top),
        right_(reach.right),
        bottom_(reach.bottom),
        isLarge_(box.right - box.left >= reachStep || box.top - box.bottom >= reachStep),
        isWithin_(box.left >= left_ && box.right <= right_ && box.bottom >= top_ &&
                  box.top <= bottom_),
        origin_(origin),
        points_(points) {}

  /// The line, and the way back to its first point.
  void addClosed(std::span<const RealPoint> line) {
    if (isWithin_ && !isLarge_) return addAsItIs(line);
    start(line.front());
    for (const RealPoint p : line.subspan(1)) lineTo(p);
    lineTo(line.front());
  }

 private:
  /// Nearly all lines are neither pulled nor bent. Nobody can foretell which points fall together,
  /// so that a branch would take longer than to write one in vain.
  void addAsItIs(std::span<const RealPoint> line) {
    const std::size_t begin = points_.size();
    points_.resize(begin + line.size() + 1);
    FinePoint* to = &points_[begin];
    const FinePoint first = fine(line.front());
    *to = first;
    const auto add = [&to](FinePoint p) {
      to += *to != p;
      *to = p;
    };
    for (const RealPoint p : line.subspan(1)) add(fine(p));
    add(first);
    points_.resize(std::size_t(to + 1 - points_.data()));
  }

  void start(RealPoint p) {
    begin_ = points_.size();
    add(p);
    last_ = p;
    if (isLarge_) enterCell(p);
  }

  void lineTo(RealPoint p) {
    if (isLarge_ && !isInCell(p)) {
      addBends(p);
      enterCell(p);
    }
    add(p);
    last_ = p;
  }

  /// Lines within one cell of the grid have no bends.
  bool isInCell(RealPoint p) const {
    return p.x >= cell_.left && p.x < cell_.right && p.y >= cell_.bottom && p.y < cell_.top;
  }
  void enterCell(RealPoint p) {
    const double left = std::floor(p.x / reachStep) * reachStep;
    const double bottom = std::floor(p.y / reachStep) * reachStep;
    cell_ = {std::max(left, left_), std::max(bottom, top_), std::min(left + reachStep, right_),
             std::min(bottom + reachStep, bottom_)};
  }

  /// A line that is pulled to a border bends there, and rounding the bend turns the line a little.
  /// So lines are bent at each place where some reach may end, and are the same in all of them.
  void addBends(RealPoint p) {
    const RealPoint way = p - last_;
    bends_.clear();
    const auto bendAt = [&](double part) {
      if (part > 0 && part < 1) bends_.push_back(part);
    };
    const auto cross = [&](double from, double way, double least, double most) {
      const double first = std::max(std::min(from, from + way), least);
      const double last = std::min(std::max(from, from + way), most);
      for (double at = std::ceil(first / reachStep) * reachStep; at <= last; at += reachStep) {
        bendAt((at - from) / way);
      }
      bendAt((least - from) / way);
      bendAt((most - from) / way);
    };
    cross(last_.x, way.x, left_, right_);
    cross(last_.y, way.y, top_, bottom_);
    std::ranges::sort(bends_);
    for (const double part : bends_) add(last_ + way * part);
  }

  void add(RealPoint p) {
    const FinePoint pulled = fine({std::clamp(p.x, left_, right_), std::clamp(p.y, top_, bottom_)});
    if (points_.size() == begin_ || points_.back() != pulled) points_.push_back(pulled);
  }

  FinePoint fine(RealPoint p) const { return {toFine(p.x - origin_.x), toFine(p.y - origin_.y)}; }

  double left_, top_, right_, bottom_;
  bool isLarge_;
  bool isWithin_;
  geometry::Box cell_;
  std::vector<double> bends_;
  PixelPoint origin_;
  std::vector<FinePoint>& points_;
  std::size_t begin_ = 0;
  RealPoint last_;
};

}  // namespace

FlatShape::FlatShape(const geometry::Polylines& lines, const PixelRect& reach, bool mayOverlap)
    : mayOverlap_(mayOverlap) {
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
  Collector collector(reach, box, origin_, points);
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const auto line = lines[i];
    if (line.size() < 2) continue;
    const std::size_t first = points.size();
    collector.addClosed(line);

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
