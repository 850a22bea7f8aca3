#include "document/snapping/Rims.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/Directions.h"

namespace document {

RealPoint Rim::towards(RealPoint way) const {
  const double radius =
      std::hypot(cross(way, last), cross(first, way)) / std::abs(cross(first, last));
  return middle + way * (1 / radius);
}

/// 0 for what is a circle on the page.
static double stretchOf(const Rim& rim) {
  const double first = length(rim.first), last = length(rim.last);
  return std::abs(first / last - 1) + std::abs(dot(rim.first, rim.last)) / (first * last);
}

bool Rim::isCircleIn(const Matrix& plane) const {
  constexpr double narrowed = 0.01;
  return stretchOf({{}, plane.mapVector(first), plane.mapVector(last)}) < narrowed;
}

namespace {

/// Whether its tangents meet beside it.
bool bendsOneWay(const geometry::Segment& curve) {
  const RealPoint out = curve.control1 - curve.start, back = curve.control2 - curve.end;
  const RealPoint across = curve.end - curve.start;
  const double turn = cross(out, back);
  return turn * cross(across, back) > 0 && turn * cross(across, out) > 0;
}

/// The middle of an arc that turns less can't be told from whole units.
constexpr double leastTurn = 0.7;

/// Of an arc from which nothing was cut off.
std::optional<Rim> rimOfWhole(const geometry::Segment& arc) {
  const RealPoint out = arc.control1 - arc.start, back = arc.control2 - arc.end;
  const double turn = cross(out, back);
  // However an arc is stretched and skewed, its handles reach equally far towards the place where
  // its tangents meet, and the less far, the more it turns.
  const double reach = turn / cross(arc.end - arc.start, back);
  const double other = turn / cross(arc.end - arc.start, out);
  if (!(std::abs(reach - other) < 0.002)) return std::nullopt;
  double angle = 4 * std::atan(std::sqrt(std::max(0.0, 1 - 0.75 * (reach + other))));
  // Lengths in whole units tell it less exactly than the tangents of what isn't skewed, and
  // programs draw quarters in slightly different ways.
  const double seen = std::atan2(std::abs(turn), -dot(out, back));
  constexpr double quarter = std::numbers::pi / 2;
  if (std::abs(angle - seen) < 0.002) angle = seen;
  if (std::abs(angle - quarter) < 0.012) angle = quarter;
  if (angle < leastTurn) return std::nullopt;
  const RealPoint tip = arc.start + out * (1 / reach), between = (arc.start + arc.end) * 0.5;
  const double sine = std::sin(angle / 2);
  const RealPoint middle = tip + (between - tip) * (1 / (sine * sine));
  return Rim{middle, arc.start - middle, out * (0.75 / std::tan(angle / 4))};
}

/// Of an arc from which something was cut off: of a quarter, or of any circle on the page.
std::optional<Rim> rimOfPiece(const geometry::Segment& piece) {
  const RealPoint ahead = (piece.control1 - piece.start) * 3;
  const RealPoint bend = (piece.control2 - piece.control1 * 2 + piece.start) * 3;
  const RealPoint last = piece.end - piece.start - ahead - bend;
  // However a curve is stretched and skewed, it is alike on both sides of one place. There it runs
  // against its last term, and the faster, the farther the whole arc reached.
  const double centre = cross(ahead, last) / (2 * cross(last, bend));
  const RealPoint bow = bend + last * (3 * centre);
  const RealPoint way = ahead + (bend + bow) * centre;
  const double size = dot(last, last), speed = -dot(way, last) / size;
  // The square of the tangent of a fourth of its angle.
  constexpr double ofQuarter = 0.171573, imprecise = 0.01;
  const double bowed = dot(bow, bow), skewed = dot(last, bow);
  double angle = 4 * speed * size / bowed - 2;
  const bool isOnPage = skewed * skewed < imprecise * imprecise * size * bowed;
  if (!isOnPage || angle < 0 || angle > ofQuarter - imprecise) angle = ofQuarter;
  const double half = std::sqrt(speed * angle / (2 + angle));
  const double from = centre - half, to = centre + half;
  if (!(from < imprecise && to > 1 - imprecise)) return std::nullopt;
  auto rim = rimOfWhole(piece.split(to).first.split(from / to).second);
  if (rim) rim->hasMiddle = 4 * std::atan(std::sqrt(angle)) > leastTurn * (to - from);
  return rim;
}

/// Of a circle on the page that is drawn faster at one end, as what runs beside an arc is.
std::optional<Rim> rimOfUneven(const geometry::Segment& arc) {
  const RealPoint spoke = turnedLeft(arc.control1 - arc.start);
  const RealPoint other = turnedLeft(arc.control2 - arc.end);
  constexpr double tolerance = 0.0005;
  const double turn = cross(spoke, other);
  constexpr double leastSine = 0.64;
  if (turn * turn < leastSine * leastSine * dot(spoke, spoke) * dot(other, other))
    return std::nullopt;
  const RealPoint middle = arc.start + spoke * (cross(arc.end - arc.start, other) / turn);
  const RealPoint first = arc.start - middle;
  const auto isOnRim = [&](RealPoint place) {
    return std::abs(length(place - middle) / length(first) - 1) < tolerance;
  };
  if (!isOnRim(arc.at(0.5)) || !isOnRim(arc.end)) return std::nullopt;
  return Rim{middle, first, turnedLeft(first)};
}

}  // namespace

std::optional<Rim> rimOf(const geometry::Segment& arc) {
  if (arc.isLine || !bendsOneWay(arc)) return std::nullopt;
  const auto whole = rimOfWhole(arc), cut = rimOfPiece(arc);
  // The middle of a quarter looks much like a whole arc, but that would be no circle.
  constexpr double round = 0.002, exactlyRound = 0.0002;
  const double stretch = whole ? stretchOf(*whole) : round;
  if (cut && stretch > exactlyRound && stretchOf(*cut) < std::min(round, stretch)) return cut;
  if (whole) return whole;
  if (const auto uneven = rimOfUneven(arc)) return uneven;
  // No slanting plane shows a circle nearly round: that was cut off another arc than a quarter.
  constexpr double slanting = 0.08;
  return cut && stretchOf(*cut) > slanting ? cut : std::nullopt;
}

/// Those around its holes.
static std::vector<geometry::Segment> outerSidesOf(const Node& outline) {
  std::vector<geometry::Segment> outer, sides;
  double largest = 0;
  geometry::Box box;
  for (const geometry::SegmentPlace place : segmentsOf(*outline.path)) {
    sides.push_back(place.segment().mapped(outline.transformation));
    box.include(sides.back().start);
    if (!place.endsSubpath()) continue;
    const double size = box.right - box.left + box.top - box.bottom;
    if (size > largest) outer = sides;
    largest = std::max(largest, size);
    sides.clear();
    box = {};
  }
  return outer;
}

/// The one on which every corner lies that is so many sides away from the next one, beginning at
/// the first side; none where they lie otherwise. However it is stretched and skewed, each lies as
/// far out as those beside it tell.
static std::optional<Rim> rimOfCorners(const std::vector<geometry::Segment>& sides,
                                       RealPoint middle, std::size_t step) {
  const std::size_t count = sides.size();
  const double angle = 2 * std::numbers::pi * double(step) / double(count);
  const auto corner = [&](std::size_t i) { return sides[i % count].start - middle; };
  for (std::size_t i = 0; i < count; ++i)
    if (!isSamePlace((corner(i) + corner(i + 2 * step)) * 0.5, corner(i + step) * std::cos(angle)))
      return std::nullopt;
  const auto rimAt = [&](std::size_t i) {
    const RealPoint last = corner(i + step) - corner(i) * std::cos(angle);
    return Rim{middle, corner(i), last * (1 / std::sin(angle))};
  };
  const auto areaOf = [](const Rim& rim) { return std::abs(cross(rim.first, rim.last)); };
  Rim outermost = rimAt(0);
  for (std::size_t i = 1; i < step; ++i)
    if (const Rim rim = rimAt(i); areaOf(rim) > areaOf(outermost)) outermost = rim;
  return areaOf(outermost) > 0 ? std::optional(outermost) : std::nullopt;
}

std::optional<Rim> rimOfNut(const Node& outline) {
  constexpr std::size_t fewest = 5, most = 5000;
  if (!outline.path || outline.path->points.size() > most) return std::nullopt;
  const std::vector<geometry::Segment> sides = outerSidesOf(outline);
  const std::size_t count = sides.size();
  if (count < fewest || !isSamePlace(sides.front().start, sides.back().end)) return std::nullopt;
  RealPoint middle;
  for (const geometry::Segment& side : sides) middle = middle + side.start * (1.0 / double(count));
  for (std::size_t step = 1; step * fewest <= count; ++step)
    if (count % step == 0)
      if (const auto rim = rimOfCorners(sides, middle, step)) return rim;
  return std::nullopt;
}

std::optional<Rim> rimAround(const Node& outline) {
  if (const auto rim = rimOfNut(outline)) return rim;
  std::optional<Rim> largest;
  const std::vector<geometry::Segment> sides = sidesOf(outline);
  for (const geometry::Segment& side : sides)
    if (const auto rim = rimOf(side);
        rim && rim->hasMiddle &&
        (!largest || length(rim->towards(largest->first) - rim->middle) > length(largest->first)))
      largest = rim;
  const auto leadsToMiddle = [&](const geometry::Segment& side) {
    const RealPoint way = side.end - side.start;
    return !side.isLine ||
           std::abs(cross(largest->middle - side.start, way)) <= 5 * samePlace * length(way);
  };
  return largest && std::ranges::all_of(sides, leadsToMiddle) ? largest : std::nullopt;
}

std::optional<Rim> rimAt(const Node& object, RealPoint place, double within) {
  const auto side = sideThrough(object, place, within);
  return side && !side->isLine ? rimOf(*side) : std::nullopt;
}

}  // namespace document
