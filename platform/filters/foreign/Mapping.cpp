/*
 * Carries pens, boxes and paths through matrices and tidies what comes out. How far a matrix
 * stretches a circle decides whether a pen stays round or gets an elliptic nib. Boxes are mapped
 * corner by corner, and a path can be tested for being an upright box. The line of a pen can also
 * become a filled area, with limits on its width and dashes.
 */
#include "filters/foreign/Mapping.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <numeric>

namespace foreign {

using geometry::Box;

namespace {

/// More dashes than this in one line were made to fill the memory.
constexpr double mostDashes = 20'000;

std::array<RealPoint, 4> cornersOf(const Box& box) {
  return {RealPoint{box.left, box.bottom},
          {box.right, box.bottom},
          {box.right, box.top},
          {box.left, box.top}};
}

}  // namespace

Axes Axes::of(const Matrix& m) {
  // Every matrix is the sum of one that turns and one that mirrors.
  const RealPoint turn{(m.a + m.e) / 2, (m.d - m.b) / 2};
  const RealPoint mirror{(m.a - m.e) / 2, (m.d + m.b) / 2};
  // The two parts turn a circle's points in opposite senses, and reach farthest where both point
  // the same way: at half the sum of their angles. With a = 3 and e = 1 their lengths are 2 and 1,
  // so the axes are 3 and 1 at 0 degrees.
  const double angle = (std::atan2(turn.y, turn.x) + std::atan2(mirror.y, mirror.x)) / 2;
  return {length(turn) + length(mirror), std::abs(length(turn) - length(mirror)),
          angle * 180 / std::numbers::pi};
}

geometry::Pen mapped(geometry::Pen pen, const Matrix& matrix) {
  const double scale = matrix.meanScale();
  // A flip with an even scale, such as a = 2 and e = -2, leaves both axes at 0. As 0 < 0 is false,
  // the pen stays round below.
  const bool isEven = matrix.a == -matrix.e && matrix.b == matrix.d;
  const Axes axes = isEven ? Axes() : Axes::of(matrix);
  // Nobody sees less, and round nibs are the easier ones to work with.
  constexpr double nearlyRound = 0.85;
  if (axes.shorter < nearlyRound * axes.longer) {
    pen.width *= axes.longer;
    // A matrix that flattens everything would otherwise leave a nib without thickness.
    pen.nibStretch = std::max(axes.shorter / axes.longer, 0.01);
    pen.nibAngle = axes.degrees;
  } else {
    pen.width *= scale;
  }
  for (double& dash : pen.dashes) dash *= scale;
  // Put this way round, the test also drops dashes whose sum is not a number.
  if (!(std::accumulate(pen.dashes.begin(), pen.dashes.end(), 0.0) > 0)) pen.dashes.clear();
  if (pen.dashes.size() % 2 == 1) {
    // The copy is needed because a vector cannot insert a range of its own. Dashes of 3, 1, 2
    // become 3, 1, 2, 3, 1, 2, which looks the same.
    const std::vector<double> once = pen.dashes;
    pen.dashes.insert(pen.dashes.end(), once.begin(), once.end());
  }
  pen.dashOffset = pen.dashes.empty() ? 0 : pen.dashOffset * scale;
  return pen;
}

Matrix onto(const Box& box) {
  return {box.right - box.left, 0, box.left, 0, box.top - box.bottom, box.bottom};
}

Box mapped(const Box& box, const Matrix& matrix) {
  Box result;
  if (box.isEmpty()) return result;
  // The result is upright again, so a square of side 1 turned by 45 degrees gets a box about 1.41
  // wide.
  for (const RealPoint corner : cornersOf(box)) result.include(matrix.map(corner));
  return result;
}

geometry::Path pathOf(const Box& box, const Matrix& matrix) {
  geometry::Path path;
  for (const RealPoint corner : cornersOf(box)) {
    const Point place = rounded(matrix.map(corner));
    path.isEmpty() ? path.moveTo(place) : path.lineTo(place);
  }
  path.close();
  return path;
}

Box uprightBox(const geometry::Path& path) {
  const auto isStart = [](geometry::NodeType type) { return type.isStart(); };
  const auto isCurve = [](geometry::NodeType type) { return type.isControl(); };
  if (path.points.size() < 4 || path.points.size() > 6 ||
      std::ranges::count_if(path.types, isStart) != 1 || std::ranges::any_of(path.types, isCurve)) {
    return {};
  }
  const Rect box = path.pointBox();
  for (std::size_t i = 0; i < path.points.size(); ++i) {
    const Point p = path.points[i];
    const Point q = path.points[(i + 1) % path.points.size()];
    // Each point must be a corner of the bounds and each side upright or level, the closing one
    // included. A start repeated at the end passes, as it is a side of no length.
    if ((p.x != box.left && p.x != box.right) || (p.y != box.bottom && p.y != box.top) ||
        (p.x != q.x && p.y != q.y)) {
      return {};
    }
  }
  return box;
}

bool isInside(const Box& inner, const Box& outer) {
  constexpr double slack = 3;
  return inner.left >= outer.left - slack && inner.right <= outer.right + slack &&
         inner.bottom >= outer.bottom - slack && inner.top <= outer.top + slack;
}

void dropLoneMoves(geometry::Path& path) {
  const auto isLone = [&](std::size_t i) {
    return path.types[i].isStart() && (i + 1 == path.types.size() || path.types[i + 1].isStart());
  };
  std::size_t kept = 0;
  while (kept < path.types.size() && !isLone(kept)) ++kept;
  // Writing never overtakes reading, so isLone still sees the old types at i and i + 1.
  for (std::size_t i = kept; i < path.types.size(); ++i) {
    if (isLone(i)) continue;
    path.points[kept] = path.points[i];
    path.types[kept++] = path.types[i];
  }
  path.points.resize(kept);
  path.types.resize(kept);
}

RealPoint lightWithin(RealPoint light) {
  constexpr double farthest = 0.99;
  const double distance = length(light);
  if (!std::isfinite(distance)) return {};
  // A light at (3, 4) is 5 away and moves to (0.594, 0.792), in the same direction.
  return distance > farthest ? light * (farthest / distance) : light;
}

Shape inkedWith(const Paint& paint, const geometry::Path& path, const geometry::Pen& pen) {
  geometry::Pen used = pen;
  const Rect box = path.pointBox();
  // No straight piece is longer than width and height together, so this is at least the length of
  // them all. Where it holds more than 20'000 rounds of the pattern, the line becomes solid.
  const double way = double(box.width() + box.height()) * double(path.points.size());
  if (way > mostDashes * std::accumulate(pen.dashes.begin(), pen.dashes.end(), 0.0)) {
    used.dashes.clear();
  }
  used.width = std::min(pen.width, double(unitsPerMillimetre) * 10'000);
  return {.path = std::make_shared<geometry::Path>(geometry::stroke(path, used)),
          .rule = geometry::FillRule::nonZero,
          .fill = paint};
}

}  // namespace foreign
