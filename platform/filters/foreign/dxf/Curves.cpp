/*
 * Turns splines and bulged polylines into paths on the page, and dash patterns into plain lengths.
 * A spline becomes cubic segments, computed from its controls or, without any, laid through its
 * fit points; `pathOf` then maps them. Polylines become either a line or, with widths, an area.
 * Both treat a bulged way as a part of the unit circle, with a matrix that puts it in place.
 */
#include "filters/foreign/dxf/Curves.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

#include "geometry/Segment.h"

namespace foreign::dxf {

namespace {

using geometry::Segment;

// Sizes the arrays in `placeOn`, so `segmentsOf` has to turn higher degrees away first.
constexpr std::size_t highestDegree = 15;

/// The way from a corner to the next as a part of the unit circle; none where it is straight.
struct Bulge {
  Matrix circle;
  double from = 0;
  double to = 0;

  static std::optional<Bulge> of(const Vertex& a, RealPoint b) {
    if (std::abs(a.bulge) < 1e-9 || std::abs(a.bulge) > 1e9) return std::nullopt;
    const RealPoint chord = b - a.place;
    // How far the centre lies to the left of the chord's middle, in chord lengths. From (0, 0) to
    // (2, 0) with bulge 1 it is 0: the centre is (1, 0), and the half circle runs from pi to 2 pi
    // through (1, -1). Beyond 1 it is negative, and the centre changes sides.
    const double height = (1 - a.bulge * a.bulge) / (4 * a.bulge);
    const RealPoint centre = (a.place + b) * 0.5 + RealPoint{-chord.y, chord.x} * height;
    const RealPoint arm = a.place - centre;
    const double start = std::atan2(arm.y, arm.x);
    return Bulge{{length(arm), 0, centre.x, 0, length(arm), centre.y},
                 start,
                 start + 4 * std::atan(a.bulge)};
  }
};

/// Where a spline is at a parameter within the span that begins at a knot.
RealPoint placeOn(const Spline& spline, std::size_t span, double t) {
  const auto degree = std::size_t(spline.degree);
  RealPoint points[highestDegree + 1];
  double weights[highestDegree + 1];
  for (std::size_t j = 0; j <= degree; ++j) {
    weights[j] =
        spline.weights.size() == spline.controls.size() ? spline.weights[span - degree + j] : 1;
    // Weighted places and weights are mixed alike, and only the end result is divided by its
    // weight.
    points[j] = spline.controls[span - degree + j] * weights[j];
  }
  for (std::size_t round = 1; round <= degree; ++round) {
    // Downwards, since each step still needs the `j - 1` of the round before.
    for (std::size_t j = degree; j >= round; --j) {
      const double from = spline.knots[span - degree + j];
      // The upper knot is at or after `span + 1` and the lower one at or before `span`, so a span
      // of some length never divides by 0.
      const double part = (t - from) / (spline.knots[span + 1 + j - round] - from);
      points[j] = points[j - 1] * (1 - part) + points[j] * part;
      weights[j] = weights[j - 1] * (1 - part) + weights[j] * part;
    }
  }
  return points[degree] * (1 / weights[degree]);
}

/// The cubic through four places at equal steps of its parameter.
Segment through(RealPoint a, RealPoint b, RealPoint c, RealPoint d) {
  // Only one cubic passes through four places at 0, 1/3, 2/3 and 1, so a cubic piece comes back
  // exactly. Places 0, 1, 2, 3 on a line give the controls 1 and 2.
  return Segment::curve(a, (a * -5 + b * 18 - c * 9 + d * 2) * (1 / 6.),
                        (a * 2 - b * 9 + c * 18 - d * 5) * (1 / 6.), d);
}

/// Where a curve sets out from `a` that nobody has told: CAD programs follow its first bend on.
RealPoint endDirection(RealPoint told, RealPoint a, RealPoint b, RealPoint c) {
  // With only two points, `c` is the same as `b`, and the way is straight.
  const RealPoint way = length(told) > 0 ? told : (b - a) * 3 - (c - b);
  return length(way) > 0 ? way * (1 / length(way)) : way;
}

/// The smoothest curve through the points, whose parameter grows as the way between them does.
std::vector<Segment> throughAll(const Spline& spline) {
  std::vector<RealPoint> points = spline.fitPoints;
  const bool isClosed = spline.isClosed;
  // Two equal points in a row would make a chord of length 0, by which the rounds below divide.
  points.erase(std::unique(points.begin(), points.end()), points.end());
  if (isClosed && points.size() > 1 && points.front() == points.back()) points.pop_back();
  const std::size_t count = points.size();
  if (count < 2) return {};
  const auto chord = [&](std::size_t i) { return points[(i + 1) % count] - points[i]; };
  // Each direction follows from its neighbours; after some rounds none changes any more.
  std::vector<RealPoint> directions(count);
  if (!isClosed) {
    const std::size_t last = count - 1, third = std::min<std::size_t>(2, last);
    directions[0] = endDirection(spline.startWay, points[0], points[1], points[third]);
    directions[last] =
        endDirection(spline.endWay * -1, points[last], points[last - 1], points[last - third]) * -1;
  }
  // Each direction is solved for so that the bend doesn't jump at its point. The neighbours weigh
  // half as much as the direction itself, so each round at least halves the largest error, and 30
  // leave about a billionth.
  for (int round = 0; round < 30; ++round) {
    // `!isClosed` counts as 1 for an open curve: its two end directions are set above and must
    // stay. A closed one goes round through all points.
    for (std::size_t i = !isClosed; i < count - !isClosed; ++i) {
      RealPoint sum;
      double weight = 0;
      const auto pull = [&](RealPoint way, RealPoint other) {
        sum = sum + (way * (3 / length(way)) - other) * (1 / length(way));
        weight += 2 / length(way);
      };
      const std::size_t before = (i + count - 1) % count;
      pull(chord(before), directions[before]);
      pull(chord(i), directions[(i + 1) % count]);
      directions[i] = sum * (1 / weight);
    }
  }
  std::vector<Segment> segments;
  for (std::size_t i = 0; i < count - !isClosed; ++i) {
    const std::size_t next = (i + 1) % count;
    // The parameter grows by the chord's length, and a Bézier arm is a third of that times the
    // direction.
    const double arm = length(chord(i)) / 3;
    segments.push_back(Segment::curve(points[i], points[i] + directions[i] * arm,
                                      points[next] - directions[next] * arm, points[next]));
  }
  return segments;
}

std::vector<Segment> segmentsOf(const Spline& spline) {
  const std::vector<RealPoint>& controls = spline.controls;
  if (controls.empty()) return throughAll(spline);
  std::vector<Segment> segments;
  const auto degree = std::size_t(spline.degree);
  // `placeOn` relies on all of this: it indexes controls and knots without checks. A single
  // control gives no segment at all.
  if (spline.degree < 2 || degree > highestDegree || controls.size() <= degree ||
      spline.knots.size() != controls.size() + degree + 1 ||
      !std::ranges::is_sorted(spline.knots)) {
    for (std::size_t i = 1; i < controls.size(); ++i)
      segments.push_back(Segment::line(controls[i - 1], controls[i]));
    return segments;
  }
  const bool isExact =
      degree <= 3 &&
      std::ranges::adjacent_find(spline.weights, std::not_equal_to()) == spline.weights.end();
  // Weights that differ, or a higher degree, make a span no cubic; four cubics then come close to
  // it.
  const int pieces = isExact ? 1 : 4;
  for (std::size_t span = degree; span < controls.size(); ++span) {
    const double from = spline.knots[span], to = spline.knots[span + 1];
    // Repeated knots make empty spans, which draw nothing and would divide by 0.
    for (int i = 0; i < pieces && to > from; ++i) {
      const auto at = [&](int third) {
        return placeOn(spline, span, std::lerp(from, to, (i + third / 3.0) / pieces));
      };
      segments.push_back(through(at(0), at(1), at(2), at(3)));
    }
  }
  return segments;
}

}  // namespace

void appendArc(geometry::Path& path, const Matrix& toPage, double from, double to, bool begins) {
  const auto at = [&](double x, double y) { return rounded(toPage.map(RealPoint{x, y})); };
  // Files round their angles.
  constexpr double imprecise = 1e-3;
  // One piece for each quarter turn. The allowance keeps an angle of 90.05 degrees as one piece,
  // not two.
  const int pieces =
      std::clamp(toUnit(std::ceil(std::abs(to - from) / (std::numbers::pi / 2) - imprecise)), 1, 8);
  const double step = (to - from) / pieces;
  // The usual arm for a cubic arc, about 0.55 for a quarter; it is negative for clockwise steps,
  // which turns the arms round.
  const double arm = 4 / 3. * std::tan(step / 4);
  // Otherwise the path must already stand where the arc starts.
  if (begins) path.moveTo(at(std::cos(from), std::sin(from)));
  for (int i = 0; i < pieces; ++i) {
    const double a = from + i * step;
    const double b = a + step;
    path.curveTo(at(std::cos(a) - arm * std::sin(a), std::sin(a) + arm * std::cos(a)),
                 at(std::cos(b) + arm * std::sin(b), std::sin(b) - arm * std::cos(b)),
                 at(std::cos(b), std::sin(b)));
  }
}

void appendPolyline(geometry::Path& path, const Matrix& toPage, const std::vector<Vertex>& corners,
                    bool isClosed) {
  if (corners.empty()) return;
  path.moveTo(rounded(toPage.map(corners.front().place)));
  const auto go = [&](const Vertex& a, RealPoint b) {
    const std::optional<Bulge> arc = Bulge::of(a, b);
    arc ? appendArc(path, then(arc->circle, toPage), arc->from, arc->to, false)
        : path.lineTo(rounded(toPage.map(b)));
  };
  for (std::size_t i = 1; i < corners.size(); ++i) go(corners[i - 1], corners[i].place);
  if (!isClosed) return;
  // A straight way back is left to `close`, which draws it.
  if (corners.back().bulge != 0) go(corners.back(), corners.front().place);
  path.close();
}

namespace {

/// What is missing between the ends of two straight parts at a corner.
void appendWedge(geometry::Path& area, const Matrix& toPage, RealPoint before, const Vertex& corner,
                 RealPoint after, double width) {
  const RealPoint in = corner.place - before, out = after - corner.place;
  const double turned = cross(in, out);
  if (width <= 0 || corner.startWidth <= 0 || turned == 0) return;
  // On the outer side of the bend.
  const auto edge = [&](RealPoint way, double across) {
    // The outer side is the right one where the line turns left, and the left one otherwise.
    return corner.place +
           RealPoint{way.y, -way.x} * (std::copysign(across / 2, turned) / length(way));
  };
  const RealPoint a = edge(in, width), b = edge(out, corner.startWidth);
  // Where the two outer edges meet. Parallel ways, which never would, have returned above.
  const RealPoint tip = a + in * (cross(b - a, out) / turned);
  constexpr double longest = 2;
  // With both widths 2, the tip of a right-angled bend is 1.41 from the corner and stays; beyond 4
  // it is cut off between `a` and `b`.
  const bool isSharp = length(tip - corner.place) > longest * std::max(width, corner.startWidth);
  area.moveTo(rounded(toPage.map(corner.place)));
  area.lineTo(rounded(toPage.map(a)));
  if (!isSharp) area.lineTo(rounded(toPage.map(tip)));
  area.lineTo(rounded(toPage.map(b)));
  area.close();
}

}  // namespace

geometry::Path areaOfPolyline(const Matrix& toPage, const std::vector<Vertex>& corners,
                              bool isClosed) {
  geometry::Path area;
  // An open line has one way fewer than corners. Adding on the left avoids an unsigned wrap when
  // there are none.
  for (std::size_t i = 0; i + !isClosed < corners.size(); ++i) {
    const Vertex& from = corners[i];
    const RealPoint to = corners[(i + 1) % corners.size()].place;
    if (from.place == to || (from.startWidth <= 0 && from.endWidth <= 0)) continue;
    const std::optional<Bulge> arc = Bulge::of(from, to);
    const int steps = arc ? 24 : 1;
    // Along the right side, and back along the left one.
    for (int step = 0; step <= 2 * steps + 1; ++step) {
      // For a straight way, the four steps give 0, 1, 1, 0: right side out, left side back.
      const double t = double(std::min(step, 2 * steps + 1 - step)) / steps;
      RealPoint place = from.place + (to - from.place) * t;
      RealPoint right =
          RealPoint{to.y - from.place.y, from.place.x - to.x} * (1 / length(to - from.place));
      if (arc) {
        const double angle = std::lerp(arc->from, arc->to, t);
        place = arc->circle.map(RealPoint{std::cos(angle), std::sin(angle)});
        // Away from the centre is right of an arc that turns left, and left of one that turns
        // right.
        right = RealPoint{std::cos(angle), std::sin(angle)} * std::copysign(1, from.bulge);
      }
      const double half = std::lerp(from.startWidth, from.endWidth, t) / (step > steps ? -2 : 2);
      const Point edge = rounded(toPage.map(place + right * half));
      step == 0 ? area.moveTo(edge) : area.lineTo(edge);
    }
    area.close();
    const std::size_t next = (i + 1) % corners.size();
    const bool isBend = !arc && corners[next].bulge == 0 && (isClosed || next + 1 < corners.size());
    if (isBend && next > 0 && corners[next].place != corners[(next + 1) % corners.size()].place)
      appendWedge(area, toPage, from.place, corners[next],
                  corners[(next + 1) % corners.size()].place, from.endWidth);
  }
  return area;
}

std::vector<double> dashesOf(std::vector<double> lengths, double scale) {
  // The result has to start with a dash, so leading gaps move to the end: -2, 5, -3 becomes 5, -3,
  // -2 and then 5, 5.
  std::ranges::rotate(lengths,
                      std::ranges::find_if(lengths, [](double length) { return length >= 0; }));
  std::vector<double> dashes;
  for (const double length : lengths) {
    const bool isGap = length < 0;
    // An even count means that the last entry is a gap. Neighbours of the same kind add up in one
    // entry.
    if (dashes.empty() || isGap != (dashes.size() % 2 == 0)) dashes.push_back(0);
    dashes.back() += std::abs(length) * scale;
  }
  if (dashes.size() % 2 == 1) dashes.push_back(0);
  // A dash without a gap is a solid line, told by an empty list.
  if (dashes.size() == 2 && dashes.back() == 0) dashes.clear();
  return dashes;
}

geometry::Path pathOf(const Spline& spline, const Matrix& toPage) {
  geometry::Path path;
  for (const Segment& segment : segmentsOf(spline)) {
    if (path.isEmpty()) path.moveTo(rounded(toPage.map(segment.start)));
    geometry::appendSegment(path, segment.mapped(toPage));
  }
  return path;
}

}  // namespace foreign::dxf
