/*
 * Builds affine matrices around a fixed centre and derives inverses, boxes, scales and angles from
 * them. The builders supply just the linear part, and one shared helper adds the move that keeps
 * the centre in place. Inversion divides by the determinant, so a relative test for flattening
 * comes first.
 */
#include "base/Geometry.h"

#include <numbers>

namespace {

double radians(double degrees) {
  return degrees * std::numbers::pi / 180;
}

// Quarter turns must be exact, so that rotated rectangles stay rectangles.
RealPoint direction(double degrees) {
  const double quarters = degrees / 90;
  if (quarters == std::round(quarters)) {
    constexpr RealPoint exact[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
    // The mask wraps turns both ways: -90 degrees gives -1 & 3 = 3, so {0, -1}; 450 gives 5 & 3 =
    // 1.
    return exact[static_cast<long long>(quarters) & 3];
  }
  return {std::cos(radians(degrees)), std::sin(radians(degrees))};
}

Matrix about(RealPoint centre, Matrix m) {
  m.c = centre.x - m.a * centre.x - m.b * centre.y;
  m.f = centre.y - m.d * centre.x - m.e * centre.y;
  return m;
}

}  // namespace

Matrix Matrix::scaling(double sx, double sy, RealPoint centre) {
  return about(centre, {sx, 0, 0, 0, sy, 0});
}

Matrix Matrix::rotation(double degrees, RealPoint centre) {
  const auto [cosine, sine] = direction(degrees);
  return about(centre, {cosine, -sine, 0, sine, cosine, 0});
}

Matrix Matrix::skewing(double horizontalDegrees, double verticalDegrees, RealPoint centre) {
  return about(centre, {1, std::tan(radians(horizontalDegrees)), 0,
                        std::tan(radians(verticalDegrees)), 1, 0});
}

bool Matrix::isInvertible() const {
  // The threshold scales with the products, so a tiny uniform scale still counts as invertible.
  const double size = std::max({std::abs(a * e), std::abs(b * d)});
  return std::isfinite(c) && std::isfinite(f) && std::isfinite(size) &&
         std::abs(determinant()) > size * 1e-12;
}

Matrix Matrix::inverted() const {
  if (!isInvertible()) return {};
  const double n = determinant();
  Matrix m{e / n, -b / n, 0, -d / n, a / n, 0};
  m.c = -(m.a * c + m.b * f);
  m.f = -(m.d * c + m.e * f);
  return m;
}

Rect Matrix::mapBox(const Rect& r) const {
  // An empty rectangle's extreme default corners would otherwise map to a huge box.
  if (r.isEmpty()) return r;
  Rect box;
  for (const Point corner : {Point{r.left, r.top}, Point{r.right, r.top}, Point{r.right, r.bottom},
                             Point{r.left, r.bottom}}) {
    box.include(map(corner));
  }
  return box;
}

double Matrix::yScale() const {
  const double x = xScale();
  // Measures across the mapped x axis, so a skew with a = b = e = 1 and d = 0 gives 1, not 1.41.
  return x == 0 ? std::hypot(b, e) : std::abs(determinant()) / x;
}

double Matrix::rotationDegrees() const {
  return std::atan2(d, a) * 180 / std::numbers::pi;
}

Matrix then(const Matrix& first, const Matrix& second) {
  // The order matters: moving by 10 and then doubling gives c = 20, the reverse 10.
  return {second.a * first.a + second.b * first.d,
          second.a * first.b + second.b * first.e,
          second.a * first.c + second.b * first.f + second.c,
          second.d * first.a + second.e * first.d,
          second.d * first.b + second.e * first.e,
          second.d * first.c + second.e * first.f + second.f};
}
