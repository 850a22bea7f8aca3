#include "geometry/Segment.h"

#include "base/Directions.h"

#include <algorithm>

namespace geometry {

namespace {

RealPoint mix(RealPoint a, RealPoint b, double t) {
  return a + (b - a) * t;
}

/// Length of a curve by Gauss and Legendre's rule, in as many parts as it needs.
double curveLength(const Segment& s, double from, double to, int depth) {
  constexpr double place[] = {0.1834346424956498, 0.5255324099163290, 0.7966664774136267,
                              0.9602898564975363};
  constexpr double weight[] = {0.3626837833783620, 0.3137066458778873, 0.2223810344533745,
                               0.1012285362903763};
  const auto sum = [&](double a, double b) {
    const double middle = (a + b) / 2, half = (b - a) / 2;
    double total = 0;
    for (int i = 0; i < 4; ++i) {
      total += weight[i] * (length(s.derivative(middle - half * place[i])) +
                            length(s.derivative(middle + half * place[i])));
    }
    return total * half;
  };
  const double middle = (from + to) / 2;
  const double whole = sum(from, to), parts = sum(from, middle) + sum(middle, to);
  if (depth == 0 || std::abs(whole - parts) <= 1e-3 + 1e-10 * parts) return parts;
  return curveLength(s, from, middle, depth - 1) + curveLength(s, middle, to, depth - 1);
}

/// Every object that is drawn is measured this way, so the roots come from their formula: a small
/// error in them hardly moves an extreme.
void includeExtremes(double a, double b, double c, double d, const Segment& s, Box& box) {
  // The derivative is a multiple of square t² + 2 half t + constant.
  const double constant = b - a;
  const double half = c - b - constant;
  const double square = d - c - constant - 2 * half;
  const double discriminant = half * half - square * constant;
  if (!(discriminant > 0)) return;
  const double sum = -(half + std::copysign(std::sqrt(discriminant), half));
  for (const double t : {sum / square, constant / sum}) {
    if (t > 0 && t < 1) box.include(s.at(t));
  }
}

/// The product of B(t) - p and B'(t), which may be any that is linear in both, as a polynomial of
/// degree 5: that of both Bernstein forms.
template <class Product>
Bernstein<5> productWithDerivative(const Segment& s, RealPoint p, Product product) {
  const RealPoint a[] = {s.start - p, s.control1 - p, s.control2 - p, s.end - p};
  const RealPoint d[] = {s.control1 - s.start, s.control2 - s.control1, s.end - s.control2};
  constexpr double binomial3[] = {1, 3, 3, 1}, binomial2[] = {1, 2, 1};
  constexpr double binomial5[] = {1, 5, 10, 10, 5, 1};
  Bernstein<5> result{};
  for (int i = 0; i < 4; ++i) {
    for (int k = 0; k < 3; ++k) {
      result[i + k] += binomial3[i] * binomial2[k] / binomial5[i + k] * product(a[i], d[k]);
    }
  }
  return result;
}

}  // namespace

Rect Box::outer() const {
  if (isEmpty()) return {};
  return {toUnit(std::floor(left)), toUnit(std::ceil(top)), toUnit(std::ceil(right)),
          toUnit(std::floor(bottom))};
}

RealPoint Segment::tangent(double t) const {
  using ::length;
  const double size =
      length(control1 - start) + length(control2 - control1) + length(end - control2);
  const RealPoint direct = derivative(t);
  if (length(direct) > size * 1e-6) return unit(direct);
  if (isLine) return unit(direct);
  // Where the curve stands still it leaves along its next derivative, and has arrived against it.
  const double sign = t > 0.5 ? -1 : 1;
  const RealPoint second = secondDerivative(t);
  if (length(second) > size * 1e-6) return unit(second * sign);
  return unit(end - start);
}

std::pair<Segment, Segment> Segment::split(double t) const {
  if (isLine) {
    const RealPoint middle = at(t);
    return {line(start, middle), line(middle, end)};
  }
  const RealPoint a = mix(start, control1, t), b = mix(control1, control2, t),
                  c = mix(control2, end, t), ab = mix(a, b, t), bc = mix(b, c, t),
                  middle = mix(ab, bc, t);
  return {curve(start, a, ab, middle), curve(middle, bc, c, end)};
}

Segment Segment::part(double from, double to) const {
  if (from > to) return part(to, from).reversed();
  const Segment head = to >= 1 ? *this : split(to).first;
  return from <= 0 || to <= 0 ? head : head.split(from / to).second;
}

Box Segment::hull() const {
  Box box;
  for (const RealPoint p : {start, control1, control2, end}) box.include(p);
  return box;
}

Box Segment::box() const {
  Box box;
  box.include(start);
  box.include(end);
  if (isLine || (box.contains(control1) && box.contains(control2))) return box;
  includeExtremes(start.x, control1.x, control2.x, end.x, *this, box);
  includeExtremes(start.y, control1.y, control2.y, end.y, *this, box);
  return box;
}

double Segment::lengthTo(double t) const {
  return isLine ? ::length(end - start) * t : curveLength(*this, 0, t, 12);
}

double Segment::parameterAt(double distance) const {
  const double total = length();
  if (distance <= 0 || total <= 0) return 0;
  if (distance >= total) return 1;
  if (isLine) return distance / total;

  double low = 0, high = 1, t = distance / total, reached = lengthTo(t);
  for (int i = 0; i < 50 && std::abs(reached - distance) > 1e-6 + total * 1e-12; ++i) {
    (reached < distance ? low : high) = t;
    double next = t + (distance - reached) / ::length(derivative(t));
    if (!(next > low && next < high)) next = (low + high) / 2;
    reached += next > t ? curveLength(*this, t, next, 12) : -curveLength(*this, next, t, 12);
    t = next;
  }
  return t;
}

Numbers<5> Segment::feet(RealPoint p) const {
  if (isLine) {
    Numbers<5> foot;
    const RealPoint along = end - start;
    const double square = dot(along, along);
    if (square <= 0) return foot;
    // The corners of turned shapes are rounded to whole units: a foot in one may lie beside it.
    const double t = dot(p - start, along) / square, within = std::clamp(t, 0., 1.);
    if ((t - within) * (t - within) * square <= 1) foot.add(within);
    return foot;
  }
  return rootsOf<5>(productWithDerivative(*this, p, dot));
}

Numbers<5> Segment::touches(RealPoint from) const {
  Numbers<5> found;
  if (isLine) return found;
  const Bernstein<5> turn = productWithDerivative(*this, from, cross);
  // Rounded to whole units a straight curve bends a little.
  const double size = ::length(end - start) + ::length(control1 - start) + ::length(control2 - end);
  const auto isStraight = [&](double value) { return std::abs(value) <= size; };
  if (std::ranges::all_of(turn, isStraight)) return found;
  for (const double t : rootsOf<5>(turn)) {
    // The point itself is not touched by a line from it.
    if (::length(at(t) - from) > 1) found.add(t);
  }
  return found;
}

Segment::Nearest Segment::nearest(RealPoint p) const {
  Nearest best{0, start, dot(start - p, start - p)};
  const auto consider = [&](double t) {
    const RealPoint q = at(t), d = q - p;
    if (dot(d, d) < best.squaredDistance) best = {t, q, dot(d, d)};
  };
  consider(1);
  for (const double t : feet(p)) consider(t);
  return best;
}

Segment segmentEndingAt(const Path& path, std::size_t last) {
  const Point* p = path.points.data() + last;
  return path.types[last].kind() == PointKind::curve ? Segment::curve(p[-3], p[-2], p[-1], p[0])
                                                     : Segment::line(p[-1], p[0]);
}

void appendSegment(Path& path, const Segment& s) {
  if (s.isLine) {
    path.lineTo(rounded(s.end));
  } else {
    path.curveTo(rounded(s.control1), rounded(s.control2), rounded(s.end));
  }
}

}  // namespace geometry
