// One line or cubic Bézier curve in real numbers, and the walk over a path's segments.
#pragma once

#include <cstddef>
#include <utility>

#include "geometry/Path.h"
#include "geometry/Roots.h"

namespace geometry {

/// An upright box in real numbers; a default one is empty and grows by include().
struct Box {
  double left = HUGE_VAL;
  double bottom = HUGE_VAL;
  double right = -HUGE_VAL;
  double top = -HUGE_VAL;

  Box() = default;
  Box(double left, double bottom, double right, double top)
      : left(left), bottom(bottom), right(right), top(top) {}
  Box(const Rect& r) {
    if (!r.isEmpty()) *this = Box(r.left, r.bottom, r.right, r.top);
  }

  bool isEmpty() const { return left > right || bottom > top; }
  bool contains(RealPoint p) const {
    return p.x >= left && p.x <= right && p.y >= bottom && p.y <= top;
  }
  bool touches(const Box& b) const {
    return left <= b.right && b.left <= right && bottom <= b.top && b.bottom <= top;
  }
  void include(RealPoint p) {
    left = std::min(left, p.x);
    right = std::max(right, p.x);
    bottom = std::min(bottom, p.y);
    top = std::max(top, p.y);
  }
  void include(const Box& b) {
    left = std::min(left, b.left);
    right = std::max(right, b.right);
    bottom = std::min(bottom, b.bottom);
    top = std::max(top, b.top);
  }
  Box grown(double margin) const {
    return {left - margin, bottom - margin, right + margin, top + margin};
  }
  /// The smallest whole-numbered rectangle around it.
  Rect outer() const;
};

/// A parameter runs from 0 at the start to 1 at the end.
struct Segment {
  RealPoint start;
  RealPoint control1;
  RealPoint control2;
  RealPoint end;
  /// The controls of a line lie on its thirds, so that all that holds for curves holds for it.
  bool isLine = false;

  static Segment line(RealPoint a, RealPoint b) {
    const RealPoint third = (b - a) * (1.0 / 3);
    return {a, a + third, b - third, b, true};
  }
  static Segment curve(RealPoint a, RealPoint control1, RealPoint control2, RealPoint b) {
    return {a, control1, control2, b, false};
  }

  RealPoint at(double t) const;
  RealPoint derivative(double t) const;
  RealPoint secondDerivative(double t) const;
  /// Direction of length 1, right also where a control lies on its node. (0, 0) when the whole
  /// segment is one point.
  RealPoint tangent(double t) const;

  std::pair<Segment, Segment> split(double t) const;
  /// The part between two parameters; turned round when `from` is the greater.
  Segment part(double from, double to) const;
  Segment reversed() const { return {end, control2, control1, start, isLine}; }
  Segment mapped(const Matrix& m) const {
    return {m.map(start), m.map(control1), m.map(control2), m.map(end), isLine};
  }

  /// The exact box.
  Box box() const;
  /// The box around the four points: quick, and never too small.
  Box hull() const;

  /// Length from the start to a parameter.
  double lengthTo(double t) const;
  double length() const { return lengthTo(1); }
  /// The parameter at a length from the start, kept between 0 and 1.
  double parameterAt(double distance) const;

  /// Where the line to a point is at right angles to the curve: the nearest place is one of them or
  /// an end.
  Numbers<5> feet(RealPoint p) const;
  /// Where a line from a point touches the curve without crossing it. Straight ones have no such
  /// place.
  Numbers<5> touches(RealPoint from) const;

  struct Nearest {
    double t = 0;
    RealPoint point;
    double squaredDistance = 0;
  };
  Nearest nearest(RealPoint p) const;
};

inline RealPoint Segment::at(double t) const {
  if (isLine) return start + (end - start) * t;
  const double u = 1 - t;
  return start * (u * u * u) + control1 * (3 * u * u * t) + control2 * (3 * u * t * t) +
         end * (t * t * t);
}

inline RealPoint Segment::derivative(double t) const {
  if (isLine) return end - start;
  const double u = 1 - t;
  return (control1 - start) * (3 * u * u) + (control2 - control1) * (6 * u * t) +
         (end - control2) * (3 * t * t);
}

inline RealPoint Segment::secondDerivative(double t) const {
  if (isLine) return {};
  return (control2 - control1 * 2 + start) * (6 * (1 - t)) +
         (end - control2 * 2 + control1) * (6 * t);
}

/// The segments of a path in order:  for (const SegmentPlace s : segmentsOf(path)) ... s.segment()
/// Points that form no whole segment are passed over.
class SegmentPlace {
 public:
  /// Index of its first and last point in the path. A segment is named by its last.
  std::size_t first() const { return first_; }
  std::size_t last() const { return last_; }
  bool isLine() const { return path_->types[last_].kind() == PointKind::line; }
  /// It ends a subpath, closed or not.
  bool endsSubpath() const {
    return last_ + 1 == path_->types.size() || path_->types[last_ + 1].isStart();
  }
  Segment segment() const {
    const Point* p = path_->points.data() + first_;
    return isLine() ? Segment::line(p[0], p[1]) : Segment::curve(p[0], p[1], p[2], p[3]);
  }

 private:
  friend class SegmentWalk;
  const Path* path_ = nullptr;
  std::size_t first_ = 0;
  std::size_t last_ = 0;
};

class SegmentWalk {
 public:
  struct End {};
  explicit SegmentWalk(const Path& path) {
    place_.path_ = &path;
    next();
  }
  SegmentWalk begin() const { return *this; }
  End end() const { return {}; }

  const SegmentPlace& operator*() const { return place_; }
  SegmentWalk& operator++() {
    next();
    return *this;
  }
  friend bool operator==(const SegmentWalk& walk, End) { return walk.done_; }

 private:
  void next() {
    const auto& types = place_.path_->types;
    for (std::size_t i = place_.last_ + 1; i < types.size(); ++i) {
      const std::size_t length = types[i].isControl() ? 3 : 1;
      if (types[i].isStart() || i + length > types.size()) continue;
      if (types[i + length - 1].kind() != (length == 3 ? PointKind::curve : PointKind::line)) {
        continue;
      }
      place_.first_ = i - 1;
      place_.last_ = i + length - 1;
      return;
    }
    done_ = true;
  }

  SegmentPlace place_;
  bool done_ = false;
};

inline SegmentWalk segmentsOf(const Path& path) {
  return SegmentWalk(path);
}

/// The segment that ends at a point of the path, by that point's index.
Segment segmentEndingAt(const Path& path, std::size_t last);
/// Adds a segment that goes on from the path's last point.
void appendSegment(Path& path, const Segment& segment);

}  // namespace geometry
