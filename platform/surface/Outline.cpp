#include "surface/Outline.h"

namespace surface {
namespace {

/// How far, in pixels, straight pieces may be off the curve.
constexpr double tolerance = 0.15;
/// A curve that needs more is halved first, so that what nobody sees costs nothing.
constexpr int mostPieces = 64;
/// Halved so often, a curve over the whole range of coordinates is shorter than a pixel.
constexpr int mostHalvings = 40;

RealPoint middle(RealPoint a, RealPoint b) {
  return (a + b) * 0.5;
}

}  // namespace

PixelRect RealRect::within(const PixelRect& area) const {
  if (area.isEmpty()) return area;
  return {clampedToInt(left, area.left, area.right), clampedToInt(top, area.top, area.bottom),
          clampedToInt(right, area.left, area.right), clampedToInt(bottom, area.top, area.bottom)};
}

Outline::Outline(const PixelRect& visible)
    : visible_{double(visible.left), double(visible.top), double(visible.right),
               double(visible.bottom)} {}

void Outline::moveTo(RealPoint point) {
  starts_.push_back(points_.size());
  points_.push_back(point);
}

void Outline::curveTo(RealPoint control1, RealPoint control2, RealPoint end) {
  if (!points_.empty()) cutCurve(points_.back(), control1, control2, end, mostHalvings);
}

void Outline::close() {
  if (!starts_.empty() && points_.back() != points_[starts_.back()]) {
    lineTo(points_[starts_.back()]);
  }
}

void Outline::move(double by) {
  for (RealPoint& point : points_) point = point + RealPoint{by, by};
}

bool Outline::isUpright(bool closed) const {
  const auto upright = [](RealPoint a, RealPoint b) { return a.x == b.x || a.y == b.y; };
  for (std::size_t i = 0; i < runCount(); ++i) {
    const auto points = run(i);
    for (std::size_t k = 1; k < points.size(); ++k) {
      if (!upright(points[k - 1], points[k])) return false;
    }
    if (closed && !upright(points.back(), points.front())) return false;
  }
  return true;
}

std::span<const RealPoint> Outline::run(std::size_t i) const {
  const std::size_t end = i + 1 < starts_.size() ? starts_[i + 1] : points_.size();
  return std::span(points_).subspan(starts_[i], end - starts_[i]);
}

void Outline::cutCurve(RealPoint a, RealPoint b, RealPoint c, RealPoint d, int depth) {
  const auto [left, right] = std::minmax({a.x, b.x, c.x, d.x});
  const auto [top, bottom] = std::minmax({a.y, b.y, c.y, d.y});
  const bool seen = left <= visible_.right && right >= visible_.left && top <= visible_.bottom &&
                    bottom >= visible_.top;
  if (!seen) return lineTo(d);

  // A curve is off its chord by at most three quarters of the greater of these, and by a quarter of
  // that when it is cut in two.
  const RealPoint bend1 = a + c - b * 2, bend2 = b + d - c * 2;
  const double bend = std::sqrt(std::max(dot(bend1, bend1), dot(bend2, bend2)));
  const double pieces = std::ceil(std::sqrt(bend * 0.75 / tolerance));
  if (pieces <= mostPieces || depth == 0) {
    const RealPoint cubic = d - a + (b - c) * 3, square = bend1 * 3, linear = (b - a) * 3;
    for (int i = 1; i < pieces; ++i) {
      const double t = i / pieces;
      lineTo(a + (linear + (square + cubic * t) * t) * t);
    }
    return lineTo(d);
  }
  const RealPoint ab = middle(a, b), bc = middle(b, c), cd = middle(c, d);
  const RealPoint abc = middle(ab, bc), bcd = middle(bc, cd), half = middle(abc, bcd);
  cutCurve(a, ab, abc, half, depth - 1);
  cutCurve(half, bcd, cd, d, depth - 1);
}

}  // namespace surface
