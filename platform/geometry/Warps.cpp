/*
 * Carries place and speed together through each map, so that the image of a curve has known
 * tangents to fit. A segment is cut where the map kinks, then each part is tried as one segment
 * and halved until that fits or the depth runs out. Pieces are appended in order without their
 * starts, so the path must already stand at the image of the curve's start.
 */
#include "geometry/Warps.h"

#include <algorithm>
#include <numbers>
#include <optional>

#include "base/Directions.h"
#include "geometry/Crossings.h"
#include "geometry/CurveFit.h"

namespace geometry {

namespace {

/// One segment for the image of the curve, if there is one within the tolerance.
template <class Map>
std::optional<Segment> fitImage(const Segment& curve, const Map& map, double tolerance) {
  constexpr int samples = 7;
  // Just inside, where a direction exists also if a control lies on its node or the map kinks.
  constexpr double inside = 1e-6;
  const auto at = [&](double t) { return map({curve.at(t), curve.derivative(t)}); };
  const RealPoint start = map({curve.start, {}}).place, end = map({curve.end, {}}).place;
  // The ends are mapped exactly; only their directions are read a little inside. A Bézier curve
  // leaves its start at three times its first handle, so a third of the speed makes the handle.
  const RealPoint leaving = at(inside).speed, arriving = at(1 - inside).speed;
  const Segment guess =
      Segment::curve(start, start + leaving * (1.0 / 3), end - arriving * (1.0 / 3), end);

  std::array<Course, samples> between;
  std::array<double, samples> parameters;
  bool isStraight = curve.isLine, isGuessGood = true;
  for (int i = 0; i < samples; ++i) {
    parameters[i] = (i + 1.0) / (samples + 1);
    const Moving p = at(parameters[i]);
    between[i] = {p.place, unit(p.speed)};
    // A line's image must also move forwards at each sample: one that doubles back on its chord
    // would pass by distance alone.
    isStraight &= std::abs(cross(p.place - start, unit(end - start))) <= tolerance &&
                  dot(p.speed, end - start) > 0;
    isGuessGood &= length(guess.at(parameters[i]) - p.place) <= tolerance;
  }
  if (isStraight) return Segment::line(start, end);
  if (isGuessGood) return guess;
  return fitCurve({start, unit(leaving)}, {end, unit(arriving)}, between, parameters,
                  length(leaving) / 3, length(arriving) / 3, tolerance);
}

template <class Map>
void appendFitted(Path& path, const Segment& curve, const Map& map, double tolerance,
                  int depth = 0) {
  // Ten halvings make at most 1024 pieces; what still does not fit then becomes a line to its end,
  // whatever the tolerance.
  constexpr int deepest = 10;
  if ((curve.isLine && Map::keepsLines) || depth == deepest) {
    return path.lineTo(rounded(map({curve.end, {}}).place));
  }
  // The samples miss the farthest place by a little.
  if (const auto fit = fitImage(curve, map, 0.8 * tolerance)) return appendSegment(path, *fit);
  const auto [first, second] = curve.split(0.5);
  appendFitted(path, first, map, tolerance, depth + 1);
  appendFitted(path, second, map, tolerance, depth + 1);
}

}  // namespace

template <class Map>
Path warped(const Path& path, const Map& map, double tolerance, bool onlyNodes) {
  Path result;
  std::vector<double> cuts;
  for (const SegmentPlace place : segmentsOf(path)) {
    const Segment curve = place.segment();
    if (path.types[place.first()].isStart()) result.moveTo(rounded(map({curve.start, {}}).place));
    // Both ends stand here before kinks are added, so that a kink at an end is recognised as
    // known. Two cuts mean no kink, and the curve is used whole.
    cuts = {0, 1};
    if (curve.isLine && onlyNodes) {
      result.lineTo(rounded(map({curve.end, {}}).place));
    } else {
      if constexpr (requires { map.kinks(curve, cuts); }) map.kinks(curve, cuts);
      std::ranges::sort(cuts);
      for (std::size_t i = 1; i < cuts.size(); ++i) {
        appendFitted(result, cuts.size() == 2 ? curve : curve.part(cuts[i - 1], cuts[i]), map,
                     tolerance);
      }
    }
    if (place.endsSubpath() && path.types[place.last()].isClosed()) result.close();
  }
  return result;
}

template Path warped(const Path&, const Projection&, double, bool);
template Path warped(const Path&, const Envelope&, double, bool);
template Path warped(const Path&, const Twist&, double, bool);
template Path warped(const Path&, const Along&, double, bool);

void appendImage(Path& path, const Segment& curve, const Projection& map, double tolerance) {
  appendFitted(path, curve, map, tolerance);
}

bool isConvex(const std::array<RealPoint, 4>& corners) {
  // Four turns the same way go round once. A bow tie has two of each, and a side of no length
  // makes a turn of 0, which is refused.
  int left = 0, right = 0;
  for (int i = 0; i < 4; ++i) {
    const RealPoint in = corners[(i + 1) % 4] - corners[i];
    const RealPoint out = corners[(i + 2) % 4] - corners[(i + 1) % 4];
    const double turn = cross(in, out);
    // Nearly straight corners put the horizon too near.
    if (std::abs(turn) <= 1e-3 * length(in) * length(out)) return false;
    ++(turn > 0 ? left : right);
  }
  return left == 4 || right == 4;
}

Projection Projection::onto(const Rect& box, const std::array<RealPoint, 4>& corner) {
  // Solved for the unit square: g and h make its corner (1, 1) land on corner[2]. A parallelogram
  // has a sum of 0 and so no perspective. Corners (0, 0), (0, 1), (2, 2), (1, 0) give g = h =
  // -1/3: at (1, 1) the divisor is 1/3, which takes (2/3, 2/3) to (2, 2).
  const RealPoint sum = corner[0] - corner[3] + corner[2] - corner[1];
  const RealPoint right = corner[3] - corner[2], top = corner[1] - corner[2];
  const double g = cross(sum, top) / cross(right, top), h = cross(right, sum) / cross(right, top);
  const RealPoint u = corner[3] * (1 + g) - corner[0], v = corner[1] * (1 + h) - corner[0];
  const double x = 1.0 / std::max<double>(1, box.width()),
               y = 1.0 / std::max<double>(1, box.height());
  const Matrix toSquare{x, 0, -box.left * x, 0, y, -box.bottom * y};
  return {then(toSquare, {u.x, v.x, corner[0].x, u.y, v.y, corner[0].y}),
          {g * x, h * y},
          1 + g * toSquare.c + h * toSquare.f};
}

Moving Projection::operator()(const Moving& p) const {
  // What lies beyond the horizon stays on this side of it.
  const double w = 1 / std::max(dot(lower, p.place) + lowerRest, 1e-6);
  const RealPoint place = upper.map(p.place) * w;
  return {place, (upper.mapVector(p.speed) - place * dot(lower, p.speed)) * w};
}

Envelope::Side Envelope::Side::of(std::vector<Segment> curves) {
  Side side{std::move(curves), {}};
  double sum = 0;
  // The small addition gives a curve of no length a share as well, since at() divides by it.
  // Lengths of 300 and 100 end at about 0.75 and 1.
  for (const Segment& curve : side.curves) side.ends.push_back(sum += curve.length() + 1e-6);
  for (double& end : side.ends) end /= sum;
  return side;
}

Moving Envelope::Side::at(double s) const {
  std::size_t i = 0;
  while (i + 1 < curves.size() && s > ends[i]) ++i;
  // With those ends, s = 0.9 is 0.6 of the second curve, whose speed counts four times. An s
  // outside 0 to 1 still goes to the first or last curve.
  const double from = i == 0 ? 0 : ends[i - 1], scale = 1 / (ends[i] - from);
  return {curves[i].at((s - from) * scale), curves[i].derivative((s - from) * scale) * scale};
}

Moving Envelope::operator()(const Moving& p) const {
  const double width = std::max<double>(1, box.width()), height = std::max<double>(1, box.height());
  const double u = (p.place.x - box.left) / width, v = (p.place.y - box.bottom) / height;
  const Moving b = bottom.at(u), t = top.at(u), l = left.at(v), r = right.at(v);
  const RealPoint b0 = bottom.curves.front().start, b1 = bottom.curves.back().end;
  const RealPoint t0 = top.curves.front().start, t1 = top.curves.back().end;
  // Only how far bottom and top stray from their chords is added to the blend of left and right,
  // so corners are not counted twice. The image follows all four sides only if they meet at the
  // corners.
  const RealPoint below = b.place - (b0 + (b1 - b0) * u), above = t.place - (t0 + (t1 - t0) * u);
  const RealPoint alongU =
      (b.speed - (b1 - b0)) * (1 - v) + (t.speed - (t1 - t0)) * v + r.place - l.place;
  const RealPoint alongV = above - below + l.speed * (1 - u) + r.speed * u;
  Moving image{below * (1 - v) + above * v + l.place * (1 - u) + r.place * u,
               alongU * (p.speed.x / width) + alongV * (p.speed.y / height)};
  if (!movesX) image = {{p.place.x, image.place.y}, {p.speed.x, image.speed.y}};
  if (!movesY) image = {{image.place.x, p.place.y}, {image.speed.x, p.speed.y}};
  return image;
}

void Envelope::kinks(const Segment& curve, std::vector<double>& found) const {
  const Box hull = curve.hull();
  for (const Side* side : {&bottom, &top, &left, &right}) {
    const bool isLevel = side == &bottom || side == &top;
    for (std::size_t i = 0; i + 1 < side->ends.size(); ++i) {
      // Joints between a side's curves are looked at, not its far corner. One at 0.75 of the
      // bottom, in a box from 0 to 400, cuts the curve where it crosses x = 300.
      const RealPoint at{box.left + box.width() * side->ends[i],
                         box.bottom + box.height() * side->ends[i]};
      if (isLevel ? at.x <= hull.left || at.x >= hull.right
                  : at.y <= hull.bottom || at.y >= hull.top) {
        continue;
      }
      const RealPoint across = isLevel ? RealPoint{0, 1000} : RealPoint{1000, 0};
      for (const auto& crossing : crossingsWithLine(curve, at, at + across)) {
        const auto isSame = [&](double t) { return std::abs(t - crossing.t) < 1e-6; };
        if (std::ranges::none_of(found, isSame)) found.push_back(crossing.t);
      }
    }
  }
}

Moving Twist::operator()(const Moving& p) const {
  const RealPoint arm = p.place - centre;
  // The angle is full at the centre, half of it at half the radius, and as much the other way at
  // twice the radius.
  const Matrix turn =
      Matrix::rotation(radians * (1 - length(arm) / radius) * 180 / std::numbers::pi);
  const double turning = -radians / radius * dot(unit(arm), p.speed);
  return {centre + turn.mapVector(arm),
          turn.mapVector(p.speed + RealPoint{-arm.y, arm.x} * turning)};
}

Moving Along::operator()(const Moving& p) const {
  const double reach = std::max(1.0, ruler.length() * 1e-4);
  const double x = std::clamp(p.place.x, 0.0, ruler.length());
  const Ruler::Place here = ruler.at(x);
  const RealPoint normal{-here.direction.y, here.direction.x};
  const double from = std::max(0.0, x - reach), to = std::min(ruler.length(), x + reach);
  const RealPoint before = ruler.at(from).direction, after = ruler.at(to).direction;
  // The turn per unit of length, measured across x. Where it is 0.01, as on a circle of radius
  // 100, a place 20 to the left moves at 0.8 of the speed.
  const double turning =
      std::atan2(cross(before, after), dot(before, after)) / std::max(to - from, 1e-9);
  return {here.point + normal * p.place.y,
          here.direction * (p.speed.x * (1 - turning * p.place.y)) + normal * p.speed.y};
}

}  // namespace geometry
