#include "geometry/Parallel.h"

#include <numbers>

#include "geometry/Arcs.h"
#include "geometry/CurveFit.h"
#include "geometry/Flatten.h"

namespace geometry {

/// A curve with its derivatives ready.
struct Parallel::Curve {
  const Segment& source;
  RealPoint velocity[3];
  RealPoint acceleration[2];
  RealPoint jerk;
  /// At this speed or less the curve stands still.
  double still;

  explicit Curve(const Segment& s) : source(s) {
    velocity[0] = (s.control1 - s.start) * 3;
    velocity[1] = (s.control2 - s.control1) * 3;
    velocity[2] = (s.end - s.control2) * 3;
    acceleration[0] = (velocity[1] - velocity[0]) * 2;
    acceleration[1] = (velocity[2] - velocity[1]) * 2;
    jerk = acceleration[1] - acceleration[0];
    still = 1e-6 * (length(acceleration[0]) + length(jerk));
  }
};

/// What the parallel does at a parameter of the curve.
struct Parallel::Place {
  double t = 0;
  RealPoint source;
  RealPoint direction;
  RealPoint beside;
  /// How fast the parallel runs there; below nothing where the curve turns so tightly that the
  /// parallel runs backwards.
  double speed = 0;

  Place(const Curve& c, double t, double distance) : t(t), source(c.source.at(t)) {
    const double u = 1 - t;
    const RealPoint v =
        c.velocity[0] * (u * u) + c.velocity[1] * (2 * u * t) + c.velocity[2] * (t * t);
    const RealPoint a = c.acceleration[0] * u + c.acceleration[1] * t;
    const double advance = length(v);
    double turning = 0;
    if (advance > c.still) {
      direction = v * (1 / advance);
      turning = cross(v, a) / (advance * advance);
    } else {
      direction = c.source.tangent(t);
      const double square = dot(a, a);
      if (square > 0) turning = cross(a, c.jerk) / (2 * square);
    }
    beside = source + RealPoint{direction.y, -direction.x} * distance;
    speed = advance + distance * turning;
  }

  /// Less than a document unit either way counts as standing still.
  int sense() const { return speed > 1 ? 1 : speed < -1 ? -1 : 0; }
};

void Parallel::follow(std::span<const Segment> run, bool closed) {
  if (run.empty()) return;
  const RealPoint start = beside(run.front().start, run.front().tangent(0));
  if (line_.empty())
    at_ = start;
  else
    lineTo(start);
  for (std::size_t i = 0; i < run.size(); ++i) {
    if (run[i].isLine) {
      lineTo(beside(run[i].end, run[i].tangent(1)));
    } else {
      followCurve(run[i]);
    }
    if (i + 1 < run.size()) corner(run[i], run[i + 1]);
  }
  if (closed) {
    corner(run.back(), run.front());
    // The corner may have moved the place where the first line begins.
    if (line_.front().isLine) line_.front() = Segment::line(at_, line_.front().end);
  }
}

void Parallel::lineTo(RealPoint p) {
  if (p == at_) return;
  line_.push_back(Segment::line(at_, p));
  at_ = p;
}

void Parallel::arc(RealPoint centre, double angle) {
  appendArc(line_, at_, centre, angle, shape_.tolerance);
  at_ = line_.back().end;
}

void Parallel::endInto(Path& path, bool closed) {
  if (line_.empty()) return;
  const bool moved = !shape_.seen.isIdentity();
  const auto place = [&](RealPoint p) { return rounded(moved ? shape_.seen.map(p) : p); };
  path.moveTo(place(line_.front().start));
  for (const Segment& s : line_) {
    const Point end = place(s.end);
    if (!s.isLine) {
      path.curveTo(place(s.control1), place(s.control2), end);
    } else if (end != path.points.back()) {
      path.lineTo(end);
    }
  }
  if (closed) path.close();
  line_.clear();
}

void Parallel::followCurve(const Segment& segment) {
  const Curve curve(segment);
  followPart(curve, Place(curve, 0, shape_.distance), Place(curve, 1, shape_.distance), 10);
}

void Parallel::followPart(const Curve& curve, const Place& from, const Place& to, int depth) {
  constexpr int count = 6;
  const auto at = [&](double part) {
    return Place(curve, from.t + (to.t - from.t) * part, shape_.distance);
  };
  const Place places[count] = {from, at(0.2), at(0.4), at(0.6), at(0.8), to};

  const Place* ahead = nullptr;
  const Place* back = nullptr;
  // Where the curve turns much between two places it may do anything there.
  bool isCalm = true;
  for (int i = 0; i < count; ++i) {
    if (places[i].sense() > 0) ahead = &places[i];
    if (places[i].sense() < 0) back = &places[i];
    if (i > 0 && dot(places[i - 1].direction, places[i].direction) < 0.8) isCalm = false;
  }
  if (back && !ahead) return followTightTurn(curve, from, to);
  if (back && depth > 0) {
    // Part the curve where the parallel turns back.
    double a = ahead->t, b = back->t;
    for (int i = 0; i < 40; ++i) {
      const double t = (a + b) / 2;
      (Place(curve, t, shape_.distance).speed > 0 ? a : b) = t;
    }
    return followHalves(curve, from, Place(curve, a, shape_.distance), to, depth);
  }

  if (length(to.source - from.source) + length(places[2].source - from.source) <
      std::min(shape_.tolerance / 2, shape_.distance)) {
    // The curve turns on the spot.
    const double angle =
        std::atan2(cross(from.direction, to.direction), dot(from.direction, to.direction));
    if (angle > 0) arc(from.source, angle);
    return lineTo(to.beside);
  }

  if (isCalm) {
    Course between[count - 2];
    double parameters[count - 2];
    for (int i = 0; i < count - 2; ++i) {
      between[i] = {places[i + 1].beside, places[i + 1].direction};
      parameters[i] = (i + 1) * 0.2;
    }
    const double third = (to.t - from.t) / 3;
    if (const auto fitted =
            fitCurve({from.beside, from.direction}, {to.beside, to.direction}, between, parameters,
                     from.speed * third, to.speed * third, shape_.tolerance)) {
      line_.push_back(*fitted);
      at_ = to.beside;
      return;
    }
  }
  if (depth == 0) return lineTo(to.beside);
  followHalves(curve, from, at(0.5), to, depth);
}

void Parallel::followHalves(const Curve& curve, const Place& from, const Place& middle,
                            const Place& to, int depth) {
  followPart(curve, from, middle, depth - 1);
  followPart(curve, middle, to, depth - 1);
}

/// The parallel would run backwards and take away what others have covered. Instead the curve is
/// followed in small steps, each of which covers a strip of its own and each turn a sector.
void Parallel::followTightTurn(const Curve& curve, const Place& from, const Place& to) {
  const int steps = stepsFor(curve.source.part(from.t, to.t), shape_.tolerance);
  RealPoint place = from.source, direction = from.direction;
  lineTo(place);
  const auto turnTo = [&](RealPoint next) {
    // Whichever way it turns, the sector must not wind backwards.
    const double angle = std::atan2(cross(direction, next), dot(direction, next));
    if (std::abs(angle) > 1e-3) {
      lineTo(beside(place, angle > 0 ? direction : next));
      arc(place, std::abs(angle));
      lineTo(place);
    }
    direction = next;
  };
  for (int i = 1; i <= steps; ++i) {
    const RealPoint next =
        i == steps ? to.source : curve.source.at(from.t + (to.t - from.t) * i / steps);
    const double advance = length(next - place);
    if (advance < 0.01) continue;
    turnTo((next - place) * (1 / advance));
    lineTo(beside(place, direction));
    lineTo(beside(next, direction));
    lineTo(next);
    place = next;
  }
  turnTo(to.direction);
  lineTo(to.beside);
}

void Parallel::corner(const Segment& before, const Segment& after) {
  const RealPoint node = after.start, in = before.tangent(1), out = after.tangent(0);
  const RealPoint next = beside(node, out);
  if (length(next - at_) < 0.5) return lineTo(next);
  const double sine = cross(in, out), cosine = dot(in, out);

  // Which way a sharp tip turns may be a matter of rounding. The pen goes round it on either side.
  if (shape_.join == Join::round && (sine >= 0 || cosine < -0.7)) {
    const double angle = std::atan2(sine, cosine);
    arc(node, angle < 0 ? angle + 2 * std::numbers::pi : angle);
    at_ = next;
    line_.back().end = next;
    return;
  }

  // How far from the node the two parallels meet, measured along them.
  const double reach = shape_.distance * std::abs(sine) / std::max(1 + cosine, 1e-9);
  if (sine < 0) {
    const double room =
        std::min(length(before.end - before.start), length(after.end - after.start));
    if (2 * reach > room) {
      lineTo(node);
    } else if (before.isLine && after.isLine) {
      return moveEnd(at_ - in * reach);
    }
    return lineTo(next);
  }

  const RealPoint a = shape_.seen.mapVector(in), b = shape_.seen.mapVector(out);
  const double sharpest = std::cos(std::max(shape_.sharpestMitre, 1.0) * std::numbers::pi / 180);
  if (shape_.join == Join::mitred && dot(a, b) >= -sharpest * length(a) * length(b)) {
    const RealPoint tip = at_ + in * reach;
    if (before.isLine) {
      moveEnd(tip);
    } else {
      lineTo(tip);
    }
    // A line that follows begins at the tip.
    if (after.isLine) return;
  }
  lineTo(next);
}

/// Lengthens or shortens the line drawn last.
void Parallel::moveEnd(RealPoint end) {
  line_.back() = Segment::line(line_.back().start, end);
  at_ = end;
}

}  // namespace geometry
