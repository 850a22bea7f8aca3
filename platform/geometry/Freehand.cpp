#include "geometry/Freehand.h"

#include <numeric>
#include <vector>

#include "geometry/CurveFit.h"
#include "geometry/Nodes.h"

namespace geometry {

namespace {

/// The cosine of the sharpest turn that still counts as smooth.
constexpr double smoothTurn = 0.5;

class Line {
 public:
  Line(std::span<const RealPoint> points, double tolerance) : tolerance_(tolerance) {
    // Places nearer to each other than this tell more of the trembling than of the way.
    const double step = tolerance / 2;
    for (const RealPoint& point : points) {
      if (points_.empty() || length(point - points_.back()) >= step) points_.push_back(point);
    }
    // The line ends where it was led, however near that is.
    if (points_.size() > 1) points_.back() = points.back();
    way_.resize(points_.size());
    for (std::size_t i = 1; i < points_.size(); ++i) {
      way_[i] = way_[i - 1] + length(points_[i] - points_[i - 1]);
    }
  }

  Path fitted(bool isClosed) {
    if (points_.empty()) return {};
    path_.moveTo(rounded(points_.front()));
    const std::size_t last = points_.size() - 1;
    if (last == 0) return std::move(path_);
    RealPoint departs = directionAfter(0), arrives = directionBefore(last);
    if (isClosed && dot(departs, arrives) >= smoothTurn)
      departs = arrives = unit(departs + arrives);
    std::size_t from = 0;
    for (std::size_t i = 1; i < last; ++i) {
      if (!isCorner(i)) continue;
      fit(from, i, departs, directionBefore(i));
      from = i;
      departs = directionAfter(i);
    }
    fit(from, last, departs, arrives);
    if (isClosed) path_.close();
    findJoints(path_);
    return std::move(path_);
  }

 private:
  /// Directions are taken over a stretch of the line, or every pixel's step would show.
  RealPoint directionAfter(std::size_t i) const {
    std::size_t j = i + 1;
    while (j + 1 < points_.size() && way_[j] - way_[i] < 4 * tolerance_) ++j;
    return unit(points_[j] - points_[i]);
  }
  RealPoint directionBefore(std::size_t i) const {
    std::size_t j = i - 1;
    while (j > 0 && way_[i] - way_[j] < 4 * tolerance_) --j;
    return unit(points_[i] - points_[j]);
  }
  RealPoint directionAt(std::size_t i) const {
    return unit(directionBefore(i) + directionAfter(i));
  }
  static RealPoint unit(RealPoint way) {
    const double size = length(way);
    return size > 0 ? way * (1 / size) : RealPoint{1, 0};
  }

  bool isCorner(std::size_t i) const {
    if (dot(directionBefore(i), directionAfter(i)) >= smoothTurn) return false;
    // Of neighbours that all see the same turn only the sharpest is the corner.
    const auto turn = [this](std::size_t at) {
      return dot(directionBefore(at), directionAfter(at));
    };
    return (i < 2 || turn(i - 1) >= turn(i)) && (i + 2 >= points_.size() || turn(i + 1) > turn(i));
  }

  void fit(std::size_t from, std::size_t to, RealPoint departs, RealPoint arrives) {
    const double size = way_[to] - way_[from];
    if (to == from + 1) return path_.lineTo(rounded(points_[to]));
    std::vector<Course> between;
    std::vector<double> parameters;
    for (std::size_t i = from + 1; i < to; ++i) {
      between.push_back({points_[i], directionAt(i)});
      parameters.push_back((way_[i] - way_[from]) / size);
    }
    if (const auto curve = fitCurve({points_[from], departs}, {points_[to], arrives}, between,
                                    parameters, size / 3, size / 3, tolerance_)) {
      return path_.curveTo(rounded(curve->control1), rounded(curve->control2), rounded(curve->end));
    }
    const std::size_t middle = std::midpoint(from, to);
    const RealPoint through = directionAt(middle);
    fit(from, middle, departs, through);
    fit(middle, to, through, arrives);
  }

  std::vector<RealPoint> points_;
  /// How far each point lies along the line.
  std::vector<double> way_;
  double tolerance_;
  Path path_;
};

}  // namespace

Path freehand(std::span<const RealPoint> points, double tolerance, bool isClosed) {
  return Line(points, tolerance).fitted(isClosed);
}

}  // namespace geometry
