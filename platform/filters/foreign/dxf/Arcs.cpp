/*
 * Fits circles and ellipses to path segments, and gives up where a fit misses by more than
 * rounding explains. A single segment gets the circle through its start, middle and end, which is
 * then tested at places in between. Whole lines and bulges build on that fit. Ellipses are tested
 * apart from it, by mapping the curve back to the unit circle.
 */
#include "filters/foreign/dxf/Arcs.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace foreign::dxf {

namespace {

constexpr double turn = 2 * std::numbers::pi;

/// Places are rounded, and a curve is never quite a circle.
double slackOf(double radius) {
  return 3 + radius / 1000;
}

double angleOf(RealPoint way) {
  return std::atan2(way.y, way.x);
}

}  // namespace

std::optional<Arc> arcOf(const geometry::Segment& segment) {
  if (segment.isLine) return std::nullopt;
  const RealPoint a = segment.start, way = segment.at(0.5) - a, chord = segment.end - a;
  const double twice = 2 * cross(way, chord);
  // So flat an arc is a line.
  if (std::abs(twice) < 1e-6 * dot(chord, chord) || dot(chord, chord) == 0) return std::nullopt;
  // The centre is equally far from the start, the middle and the end. That gives two linear
  // equations, whose solution is divided by `twice`; the check above has kept it from 0.
  const double first = dot(way, way), second = dot(chord, chord);
  const RealPoint toCentre{(chord.y * first - way.y * second) / twice,
                           (way.x * second - chord.x * first) / twice};
  Arc arc{a + toCentre, length(toCentre), angleOf(toCentre * -1)};
  for (const double part : {0.1, 0.25, 0.4, 0.6, 0.75, 0.9}) {
    if (std::abs(length(segment.at(part) - arc.centre) - arc.radius) > slackOf(arc.radius))
      return std::nullopt;
  }
  // The remainder lies within half a turn, so a longer arc gets the wrong sign: three quarters to
  // the left come out as -90 degrees, and the turn added below makes them 270.
  arc.sweep = std::remainder(angleOf(segment.end - arc.centre) - arc.from, turn);
  // The middle lies on the left of the chord where the arc turns right.
  const bool turnsLeft = cross(chord, way) < 0;
  if (turnsLeft != (arc.sweep > 0)) arc.sweep += turnsLeft ? turn : -turn;
  return arc;
}

std::optional<Arc> arcOf(std::span<const geometry::Segment> line) {
  std::optional<Arc> whole;
  for (const geometry::Segment& segment : line) {
    const std::optional<Arc> arc = arcOf(segment);
    if (!arc) return std::nullopt;
    if (!whole) {
      whole = arc;
      continue;
    }
    // Both circles may be off, hence twice the slack. Each is held against the first, so small
    // shifts can't add up along the line.
    const double slack = 2 * slackOf(whole->radius);
    if (length(arc->centre - whole->centre) > slack ||
        std::abs(arc->radius - whole->radius) > slack || (arc->sweep > 0) != (whole->sweep > 0)) {
      return std::nullopt;
    }
    whole->sweep += arc->sweep;
  }
  return whole && std::abs(whole->sweep) < turn + 0.01 ? whole : std::nullopt;
}

std::vector<double> bulgesOf(std::span<const geometry::Segment> line) {
  std::vector<double> bulges;
  for (const geometry::Segment& segment : line) {
    const std::optional<Arc> arc = arcOf(segment);
    if (!arc && !segment.isLine) return {};
    // A quarter circle gives about 0.41, a half circle 1; the sign keeps the direction.
    bulges.push_back(arc ? std::tan(arc->sweep / 4) : 0);
  }
  return bulges;
}

std::optional<Matrix> ellipseOf(std::span<const geometry::Segment> line) {
  if (line.size() != 4) return std::nullopt;
  const RealPoint centre = (line[0].start + line[2].start) * 0.5;
  const RealPoint u = line[0].start - centre, v = line[1].start - centre;
  const Matrix ellipse{u.x, v.x, centre.x, u.y, v.y, centre.y};
  if (!ellipse.isInvertible()) return std::nullopt;
  const Matrix back = ellipse.inverted();
  // What is left of it must be that circle.
  const double size = std::max(length(u), length(v));
  for (const geometry::Segment& segment : line) {
    for (const double part : {0.0, 0.2, 0.5, 0.8}) {
      // This is a distance on the unit circle. Times the longer half axis, it is no less than the
      // miss on the ellipse itself.
      const double off = std::abs(length(back.map(segment.at(part))) - 1);
      if (segment.isLine || off * size > slackOf(size)) return std::nullopt;
    }
  }
  return ellipse;
}

}  // namespace foreign::dxf
