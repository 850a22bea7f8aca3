// The line that runs at a constant distance beside a path: what pens and contours are made of.
#pragma once

#include <span>
#include <vector>

#include "geometry/Runs.h"
#include "geometry/Stroke.h"

namespace geometry {

/// Runs beside segments, on their right side, and collects what it draws.
class Parallel {
 public:
  struct Shape {
    /// Greater than 0.
    double distance = 0;
    Join join = Join::mitred;
    double sharpestMitre = 10;
    double tolerance = 5;
    /// What the result will be taken through: corners are measured as they will be seen.
    Matrix seen;
  };
  explicit Parallel(const Shape& shape) : shape_(shape) {}

  /// Joins the corners between the segments, also that between the last and the first of a closed
  /// run, which has to begin the line. Where the run turns too tightly the line crosses itself, but
  /// it never winds against the area between the run and itself.
  void follow(std::span<const Segment> run, bool closed);
  void lineTo(RealPoint p);
  /// Counter-clockwise around a centre, by an angle in radians.
  void arc(RealPoint centre, double angle);
  /// Appends the line as a subpath, taken through the matrix, and begins a new one.
  void endInto(Path& path, bool closed);

 private:
  struct Curve;
  struct Place;
  void followCurve(const Segment& segment);
  void followPart(const Curve& curve, const Place& from, const Place& to, int depth);
  void followHalves(const Curve& curve, const Place& from, const Place& middle, const Place& to,
                    int depth);
  void followTightTurn(const Curve& curve, const Place& from, const Place& to);
  void corner(const Segment& before, const Segment& after);
  void moveEnd(RealPoint end);
  RealPoint beside(RealPoint place, RealPoint direction) const {
    return place + RealPoint{direction.y, -direction.x} * shape_.distance;
  }

  Shape shape_;
  std::vector<Segment> line_;
  RealPoint at_;
};

}  // namespace geometry
