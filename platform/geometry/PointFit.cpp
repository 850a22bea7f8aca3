/*
 * Fits cubics to rows of points by turns of least squares and better parameters. A hand-drawn line
 * is thinned, split at its corners, and each stretch between them is fitted; where the fit strays
 * beyond the tolerance, the stretch is parted at its worst point and both halves are tried again.
 * Several segments are replaced by one in a similar way, by fitting samples taken from them, or by
 * a straight chord if all are lines.
 */
#include "geometry/PointFit.h"

#include "base/Directions.h"

#include <algorithm>
#include <numbers>

namespace geometry {

namespace {

/// A point's place on the curve, looked for near the parameter known so far.
double nearerParameter(const Segment& curve, RealPoint point, double t) {
  // One Newton step towards the place where the error is perpendicular to the velocity. Without a
  // positive slope the step could lead to a farthest place, so the parameter is kept.
  const RealPoint error = curve.at(t) - point, velocity = curve.derivative(t);
  const double slope = dot(velocity, velocity) + dot(error, curve.secondDerivative(t));
  return slope > 0 ? std::clamp(t - dot(error, velocity) / slope, 0.0, 1.0) : t;
}

// Serves for one line only, since `fit` moves the path out. It merely views the points, which have
// to outlive it.
class Fitter {
 public:
  Fitter(std::span<const RealPoint> points, double tolerance, double sharpestTurn)
      : points_(points), tolerance_(tolerance), sharpestTurn_(sharpestTurn) {}

  Path fit(bool closed, RealPoint begin, RealPoint end) {
    std::vector<std::size_t> borders = corners(closed);
    const bool startsSmooth = closed && borders.empty();
    if (borders.empty() || borders.front() != 0) borders.insert(borders.begin(), 0);
    borders.push_back(points_.size() - 1);
    if (startsSmooth) {
      // A closed line without corners leaves and arrives in one direction, taken across the seam,
      // so that no kink appears there.
      begin = end = unit(points_[reach(0, 1)] - points_[reach(points_.size() - 1, -1)]);
    }

    path_.moveTo(rounded(points_.front()));
    for (std::size_t i = 1; i < borders.size(); ++i) {
      const std::size_t first = borders[i - 1], last = borders[i];
      // A zero vector means that the direction is unknown; it is then taken from the points
      // nearby.
      const bool begins = first == 0 && begin != RealPoint{};
      const bool ends = i + 1 == borders.size() && end != RealPoint{};
      const RealPoint leaving = begins ? begin : unit(points_[reach(first, 1)] - points_[first]);
      const RealPoint arriving = ends ? end : unit(points_[last] - points_[reach(last, -1)]);
      fitStretch(first, last, leaving, arriving);
      // `fitStretch` leaves each end smooth, but a stretch ends at a border, where the directions
      // on both sides are independent.
      path_.types.back().setJoint(Joint::cusp);
    }
    if (closed) {
      path_.close();
      if (startsSmooth) {
        path_.types.front().setJoint(Joint::smooth);
        path_.types.back().setJoint(Joint::smooth);
      }
    }
    return std::move(path_);
  }

 private:
  /// The next point either way that is far enough off for a direction that means something.
  std::size_t reach(std::size_t from, int step) const {
    // Stops at the end of the row even if that is nearer. With a tolerance of 5 it looks for a
    // point at least 15 units off.
    const std::size_t end = step > 0 ? points_.size() - 1 : 0;
    std::size_t i = from;
    while (i != end) {
      i += step;
      if (length(points_[i] - points_[from]) >= 3 * tolerance_) break;
    }
    return i;
  }

  /// How much the line turns at a point, in degrees.
  double turnAt(std::size_t i) const {
    const RealPoint in = points_[i] - points_[reach(i, -1)],
                    out = points_[reach(i, 1)] - points_[i];
    return std::abs(std::atan2(cross(in, out), dot(in, out))) * 180 / std::numbers::pi;
  }

  std::vector<std::size_t> corners(bool closed) const {
    std::vector<std::size_t> found;
    if (closed) {
      const RealPoint in = points_.back() - points_[reach(points_.size() - 1, -1)];
      const RealPoint out = points_[reach(0, 1)] - points_.front();
      const double turn = std::abs(std::atan2(cross(in, out), dot(in, out)));
      if (turn * 180 / std::numbers::pi > sharpestTurn_) found.push_back(0);
    }
    double sharpest = 0;
    // Remains 0 until an inner corner is found, so a corner at the seam, entry 0, is never
    // replaced by a neighbour.
    std::size_t last = 0;
    for (std::size_t i = 1; i + 1 < points_.size(); ++i) {
      const double turn = turnAt(i);
      if (turn <= sharpestTurn_) continue;
      // Neighbours of a corner see it, too: the sharpest of them is the corner.
      const bool sameCorner = last > 0 && length(points_[i] - points_[last]) < 3 * tolerance_;
      if (!sameCorner) {
        found.push_back(i);
      } else if (turn > sharpest) {
        // Turns of 70, 90 and 80 degrees close together leave one corner, that of 90: it replaces
        // the first, and the third is passed over.
        found.back() = i;
      } else {
        continue;
      }
      sharpest = turn;
      last = i;
    }
    return found;
  }

  // Halves are appended in order, so the path grows from first to last. The worst point always
  // lies strictly inside, which makes both halves shorter and ends the recursion.
  void fitStretch(std::size_t first, std::size_t last, RealPoint leaving, RealPoint arriving) {
    const PointFit fit = fitPoints(points_.subspan(first, last - first + 1), leaving, arriving);
    if (fit.farthest <= tolerance_ || last - first < 2) {
      appendSegment(path_, fit.curve);
      path_.types.back().setJoint(Joint::smooth);
      return;
    }
    const std::size_t middle = first + fit.worst;
    // Both halves share this direction, which keeps the joint smooth. The limits stop it from
    // looking past the corners at either end.
    const RealPoint through = unit(points_[std::min(reach(middle, 1), last)] -
                                   points_[std::max(reach(middle, -1), first)]);
    fitStretch(first, middle, leaving, through);
    fitStretch(middle, last, through, arriving);
  }

  std::span<const RealPoint> points_;
  double tolerance_;
  double sharpestTurn_;
  Path path_;
};

}  // namespace

PointFit fitPoints(std::span<const RealPoint> points, RealPoint leaving, RealPoint arriving) {
  const RealPoint start = points.front(), end = points.back();
  std::vector<double> parameters(points.size());
  // Parameters start out in proportion to the length travelled: steps of 10 and 30 give 0, 0.25
  // and 1.
  for (std::size_t i = 1; i < points.size(); ++i) {
    parameters[i] = parameters[i - 1] + length(points[i] - points[i - 1]);
  }
  const double total = parameters.back();
  PointFit best{
      Segment::curve(start, start + leaving * (total / 3), end - arriving * (total / 3), end),
      HUGE_VAL, points.size() / 2};
  // Nothing lies between the ends, or all points coincide and the division by the total would
  // fail.
  if (points.size() < 3 || total == 0) {
    best.farthest = 0;
    return best;
  }
  for (double& t : parameters) t /= total;

  for (int round = 0; round < 12; ++round) {
    // The lengths of both handles by least squares.
    double xx = 0, xy = 0, yy = 0, xr = 0, yr = 0;
    for (std::size_t i = 1; i + 1 < points.size(); ++i) {
      const double t = parameters[i], u = 1 - t, b1 = 3 * u * u * t, b2 = 3 * u * t * t;
      // `y` is negative because the second handle points back from the end. What the fixed ends
      // contribute is taken off in `rest`; at t = 0.5 each end weighs 0.125 + 0.375 = 0.5.
      const RealPoint x = leaving * b1, y = arriving * -b2;
      const RealPoint rest = points[i] - start * (u * u * u + b1) - end * (b2 + t * t * t);
      xx += dot(x, x);
      xy += dot(x, y);
      yy += dot(y, y);
      xr += dot(x, rest);
      yr += dot(y, rest);
    }
    const double determinant = xx * yy - xy * xy;
    double handle1 = total / 3, handle2 = total / 3;
    // Compared with the product, so that size doesn't matter. A single inner point between
    // parallel directions gives 0, and both handles stay at a third.
    if (determinant > 1e-9 * xx * yy) {
      handle1 = (xr * yy - yr * xy) / determinant;
      handle2 = (yr * xx - xr * xy) / determinant;
    }
    // Handles longer than the line or turned round make loops.
    const auto sound = [&](double handle) { return handle > 1e-3 * total && handle < 1.5 * total; };
    // Each is judged alone: with a total of 90, a handle outside 0.09 to 135 becomes 30.
    if (!sound(handle1)) handle1 = total / 3;
    if (!sound(handle2)) handle2 = total / 3;

    const Segment curve =
        Segment::curve(start, start + leaving * handle1, end - arriving * handle2, end);
    double farthest = 0;
    std::size_t worst = best.worst;
    for (std::size_t i = 1; i + 1 < points.size(); ++i) {
      parameters[i] = nearerParameter(curve, points[i], parameters[i]);
      const double distance = length(curve.at(parameters[i]) - points[i]);
      if (distance > farthest) {
        farthest = distance;
        worst = i;
      }
    }
    // Has to be asked before `best` changes. After 10, a round that reaches 9.9 is still kept but
    // is the last, as it gains less than 2 percent.
    const bool stillImproves = farthest < 0.98 * best.farthest;
    if (farthest < best.farthest) best = {curve, farthest, worst};
    if (!stillImproves) break;
  }
  return best;
}

PointFit fitSegments(std::span<const Segment> segments) {
  constexpr int samples = 8;
  std::vector<RealPoint> points;
  for (const Segment& s : segments) {
    // The end of each segment is left to the next one, so no point comes twice: three segments
    // give 25 points. `worst` counts these samples, not segments.
    for (int i = 0; i < samples; ++i) points.push_back(s.at(double(i) / samples));
  }
  points.push_back(segments.back().end);
  if (!std::ranges::all_of(segments, &Segment::isLine)) {
    return fitPoints(points, segments.front().tangent(0), segments.back().tangent(1));
  }
  PointFit line{Segment::line(points.front(), points.back())};
  for (std::size_t i = 0; i < points.size(); ++i) {
    const double distance = std::sqrt(line.curve.nearest(points[i]).squaredDistance);
    if (distance <= line.farthest) continue;
    line.farthest = distance;
    line.worst = i;
  }
  return line;
}

Path fitLine(const LineDrawnByHand& line, double tolerance, double sharpestTurn) {
  std::vector<RealPoint> points;
  points.reserve(line.points.size() + 1);
  for (const RealPoint p : line.points) {
    if (points.empty() || length(p - points.back()) >= 1) points.push_back(p);
  }
  const bool closed = line.closed && points.size() > 2;
  // The seam becomes part of the row, so that the last stretch runs back to the start.
  if (closed && points.back() != points.front()) points.push_back(points.front());
  Path path;
  if (points.empty()) return path;
  // One point gives a lone start, two a plain line; the fitter thus gets at least three.
  if (points.size() < 3) {
    path.moveTo(rounded(points.front()));
    if (points.size() == 2) path.lineTo(rounded(points.back()));
    return path;
  }
  return Fitter(points, std::max(tolerance, 1.0), sharpestTurn)
      .fit(closed, line.leaving, line.arriving);
}

}  // namespace geometry
