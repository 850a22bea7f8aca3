// Points, rectangles and matrices of the drawing, and their counterparts on the screen.
//
// A document unit is 0.1 micrometre (254,000 to the inch), and y grows upwards. Pixels are whole
// numbers with y growing downwards. The two never mix: they are different types.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

constexpr std::int32_t unitsPerInch = 254000;
constexpr std::int32_t unitsPerMillimetre = 10000;

/// A point or a distance in real numbers, for calculations.
struct RealPoint {
  double x = 0;
  double y = 0;

  friend bool operator==(const RealPoint&, const RealPoint&) = default;
  friend RealPoint operator+(RealPoint a, RealPoint b) { return {a.x + b.x, a.y + b.y}; }
  friend RealPoint operator-(RealPoint a, RealPoint b) { return {a.x - b.x, a.y - b.y}; }
  friend RealPoint operator*(RealPoint a, double f) { return {a.x * f, a.y * f}; }
};

inline double dot(RealPoint a, RealPoint b) {
  return a.x * b.x + a.y * b.y;
}
inline double cross(RealPoint a, RealPoint b) {
  return a.x * b.y - a.y * b.x;
}
inline double length(RealPoint a) {
  return std::sqrt(dot(a, a));
}

/// A coordinate rounded to the nearest document unit and kept inside the drawing's range.
inline std::int32_t toUnit(double value) {
  constexpr double limit = std::numeric_limits<std::int32_t>::max();
  if (std::isnan(value)) return 0;
  return static_cast<std::int32_t>(std::clamp(std::round(value), -limit, limit));
}

/// A place in the drawing, in document units.
struct Point {
  std::int32_t x = 0;
  std::int32_t y = 0;

  friend bool operator==(const Point&, const Point&) = default;
  operator RealPoint() const { return {double(x), double(y)}; }
};

inline Point rounded(RealPoint p) {
  return {toUnit(p.x), toUnit(p.y)};
}

/// An area of the drawing: top is the greater y. A default rectangle is empty and grows by
/// include().
struct Rect {
  std::int32_t left = std::numeric_limits<std::int32_t>::max();
  std::int32_t top = std::numeric_limits<std::int32_t>::min();
  std::int32_t right = std::numeric_limits<std::int32_t>::min();
  std::int32_t bottom = std::numeric_limits<std::int32_t>::max();

  /// The rectangle between two corners, in any order.
  static Rect between(Point a, Point b) {
    return {std::min(a.x, b.x), std::max(a.y, b.y), std::max(a.x, b.x), std::min(a.y, b.y)};
  }

  friend bool operator==(const Rect&, const Rect&) = default;

  /// A line or a point has an area of nothing, but it is not empty.
  bool isEmpty() const { return left > right || bottom > top; }
  std::int64_t width() const { return isEmpty() ? 0 : std::int64_t(right) - left; }
  std::int64_t height() const { return isEmpty() ? 0 : std::int64_t(top) - bottom; }
  RealPoint centre() const { return {(double(left) + right) / 2, (double(top) + bottom) / 2}; }

  bool contains(Point p) const {
    return p.x >= left && p.x <= right && p.y >= bottom && p.y <= top;
  }
  bool contains(const Rect& r) const {
    return r.left >= left && r.right <= right && r.bottom >= bottom && r.top <= top;
  }
  bool touches(const Rect& r) const {
    return !isEmpty() && !r.isEmpty() && left <= r.right && r.left <= right && bottom <= r.top &&
           r.bottom <= top;
  }

  void include(Point p) { include(Rect{p.x, p.y, p.x, p.y}); }
  void include(const Rect& r) {
    if (r.isEmpty()) return;
    left = std::min(left, r.left);
    right = std::max(right, r.right);
    bottom = std::min(bottom, r.bottom);
    top = std::max(top, r.top);
  }

  Rect intersected(const Rect& r) const {
    return {std::max(left, r.left), std::min(top, r.top), std::min(right, r.right),
            std::max(bottom, r.bottom)};
  }

  /// Larger by a margin on every side; an empty rectangle stays empty.
  Rect grown(double margin) const {
    if (isEmpty()) return *this;
    return {toUnit(left - margin), toUnit(top + margin), toUnit(right + margin),
            toUnit(bottom - margin)};
  }
};

/// A place on a window or a picture.
struct PixelPoint {
  int x = 0;
  int y = 0;

  friend bool operator==(const PixelPoint&, const PixelPoint&) = default;
};

struct PixelSize {
  int width = 0;
  int height = 0;

  friend bool operator==(const PixelSize&, const PixelSize&) = default;
  bool isEmpty() const { return width <= 0 || height <= 0; }
};

/// An area of pixels; right and bottom are the first column and row outside it.
struct PixelRect {
  int left = 0;
  int top = 0;
  int right = 0;
  int bottom = 0;

  friend bool operator==(const PixelRect&, const PixelRect&) = default;

  bool isEmpty() const { return left >= right || top >= bottom; }
  int width() const { return right - left; }
  int height() const { return bottom - top; }
  PixelSize size() const { return {width(), height()}; }
  bool contains(PixelPoint p) const {
    return p.x >= left && p.x < right && p.y >= top && p.y < bottom;
  }
  /// Where the two don't meet it has neither rows nor columns, so that loops over it do nothing.
  PixelRect intersected(const PixelRect& r) const {
    const PixelRect both{std::max(left, r.left), std::max(top, r.top), std::min(right, r.right),
                         std::min(bottom, r.bottom)};
    return both.isEmpty() ? PixelRect{both.left, both.top, both.left, both.top} : both;
  }
  PixelRect united(const PixelRect& r) const {
    if (isEmpty()) return r;
    if (r.isEmpty()) return *this;
    return {std::min(left, r.left), std::min(top, r.top), std::max(right, r.right),
            std::max(bottom, r.bottom)};
  }
  PixelRect moved(int dx, int dy) const { return {left + dx, top + dy, right + dx, bottom + dy}; }
  PixelRect grown(int margin) const {
    return {left - margin, top - margin, right + margin, bottom + margin};
  }
};

/// An affine map: x' = a x + b y + c, y' = d x + e y + f.
struct Matrix {
  double a = 1, b = 0, c = 0;
  double d = 0, e = 1, f = 0;

  static Matrix translation(double dx, double dy) { return {1, 0, dx, 0, 1, dy}; }
  static Matrix scaling(double sx, double sy, RealPoint centre = {});
  /// Turns counter-clockwise. Angles are degrees in calculations.
  static Matrix rotation(double degrees, RealPoint centre = {});
  static Matrix skewing(double horizontalDegrees, double verticalDegrees, RealPoint centre = {});

  friend bool operator==(const Matrix&, const Matrix&) = default;

  bool isIdentity() const { return *this == Matrix{}; }
  /// No more than a move.
  bool isTranslation() const { return a == 1 && b == 0 && d == 0 && e == 1; }
  double determinant() const { return a * e - b * d; }
  /// A matrix that flattens everything onto a line or a point has no inverse.
  bool isInvertible() const;
  /// The identity where there is no inverse: ask isInvertible() first.
  Matrix inverted() const;

  RealPoint map(RealPoint p) const { return {a * p.x + b * p.y + c, d * p.x + e * p.y + f}; }
  Point map(Point p) const { return rounded(map(RealPoint(p))); }
  /// Maps a distance: the move is left out.
  RealPoint mapVector(RealPoint v) const { return {a * v.x + b * v.y, d * v.x + e * v.y}; }
  /// The box around the mapped rectangle.
  Rect mapBox(const Rect& r) const;

  double xScale() const { return std::hypot(a, d); }
  double yScale() const;
  double rotationDegrees() const;
  /// The factor by which lengths grow on average.
  double meanScale() const { return std::sqrt(std::abs(determinant())); }
};

/// First `first`, then `second`.
Matrix then(const Matrix& first, const Matrix& second);

/// Angles are kept and passed as whole millionths of a degree.
using Angle = std::int32_t;
constexpr Angle angleUnitsPerDegree = 1000000;

inline double toDegrees(Angle angle) {
  return double(angle) / angleUnitsPerDegree;
}
inline Angle toAngle(double degrees) {
  return static_cast<Angle>(std::llround(std::remainder(degrees, 360.0) * angleUnitsPerDegree));
}
