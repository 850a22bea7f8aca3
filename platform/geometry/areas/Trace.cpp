#include "geometry/areas/Trace.h"

#include <algorithm>
#include <cmath>

#include "geometry/CurveFit.h"

namespace geometry::areas {

namespace {

/// A polygon may be followed along a curve that runs this close to it: a micrometre. It keeps the
/// tracer from jumping between curves that nearly coincide.
constexpr double nearness = 10;

RealPoint real(ClipperLib::IntPoint p) {
  return {double(p.X), double(p.Y)};
}

double square(double x) {
  return x * x;
}

/// A way along a source.
struct Way {
  std::size_t segment = 0;
  bool forward = true;
  double from = 0;
  double to = 0;
  /// The farthest that a corner of the polygon lies off it.
  double strays = 0;
};

/// A part of a source between two corners of the result.
struct Run {
  Way way;
  RealPoint start;
  RealPoint end;
};

class Tracer {
 public:
  Tracer(const Sources& sources) : sources_(sources) {}

  void trace(const ClipperLib::Path& polygon, Path& path);

 private:
  const Segment& segmentOf(const Way& way) const { return sources_.segments()[way.segment]; }

  bool isSliver(const ClipperLib::Path& polygon) const;
  void dropCrumbs(const ClipperLib::Path& polygon);
  void findWays(RealPoint from, RealPoint to);
  bool advance(Way& way, RealPoint from, RealPoint to) const;
  std::size_t follow(std::size_t corner, std::size_t most);
  RealPoint meeting(Way& before, Way& after, RealPoint corner) const;
  Segment curveOf(const Run& run) const;
  void append(Segment curve, std::size_t outline);
  void write(Path& path);

  const Sources& sources_;
  std::vector<RealPoint> corners_;
  std::vector<Way> ways_;
  std::vector<Way> next_;
  std::vector<Run> runs_;
  /// What comes of the runs, each with the outline it is from.
  struct Piece {
    Segment curve;
    std::size_t outline = 0;
  };
  std::vector<Piece> pieces_;
};

bool Tracer::isSliver(const ClipperLib::Path& polygon) const {
  double around = 0;
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    around += length(real(polygon[(i + 1) % polygon.size()]) - real(polygon[i]));
  }
  return polygon.size() < 3 || std::abs(ClipperLib::Area(polygon)) <= around * 1.5;
}

/// Leaves out corners so close to the one before that their direction means nothing.
void Tracer::dropCrumbs(const ClipperLib::Path& polygon) {
  corners_.clear();
  for (const ClipperLib::IntPoint p : polygon) {
    if (corners_.empty() || length(real(p) - corners_.back()) > 3) corners_.push_back(real(p));
  }
  while (corners_.size() > 3 && length(corners_.back() - corners_.front()) <= 3) {
    corners_.pop_back();
  }
}

/// All sources that lead from one corner to the next.
void Tracer::findWays(RealPoint from, RealPoint to) {
  ways_.clear();
  const double margin = sources_.tolerance() + 2;
  Box corner;
  corner.include(from);
  sources_.tree().visit(corner.grown(margin), [&](std::size_t i) {
    const Segment& s = sources_.segments()[i];
    const auto tryFrom = [&](double t) {
      const double distance = length(s.at(t) - from);
      if (distance > margin) return;
      for (const bool forward : {true, false}) {
        Way way{i, forward, t, t, distance};
        if (advance(way, from, to)) ways_.push_back(way);
      }
    };
    if (s.isLine) return tryFrom(s.nearest(from).t);
    for (const double t : s.feet(from)) tryFrom(t);
    tryFrom(0);
    tryFrom(1);
  });
}

/// Goes on to the next corner, or answers that this way does not lead there.
bool Tracer::advance(Way& way, RealPoint from, RealPoint to) const {
  const Segment& s = segmentOf(way);
  const double distance = length(to - from), sense = way.forward ? 1 : -1;
  const double speed = std::max(length(s.derivative(way.to)), length(s.end - s.start) * 0.1);
  double t = way.to + sense * distance / speed;
  for (int i = 0; i < 8; ++i) {
    t = std::clamp(t, 0.0, 1.0);
    const RealPoint error = s.at(t) - to, v = s.derivative(t);
    double slope = dot(v, v) + dot(error, s.secondDerivative(t));
    if (slope <= 0) slope = dot(v, v);
    if (slope == 0) break;
    const double step = dot(error, v) / slope;
    t -= step;
    if (std::abs(step) < 1e-9) break;
  }
  t = std::clamp(t, 0.0, 1.0);
  if ((t - way.to) * sense <= 0) return false;
  const double off = length(s.at(t) - to);
  if (off > sources_.tolerance() + 2) return false;
  // It must not have taken another road, nor left out a loop.
  const Segment edge = Segment::line(from, to);
  for (const double part : {0.3, 0.65}) {
    const double apart = edge.nearest(s.at(way.to + (t - way.to) * part)).squaredDistance;
    if (apart > square(sources_.tolerance() + nearness)) return false;
  }
  way.to = t;
  way.strays = std::max(way.strays, off);
  return true;
}

/// Follows the sources that lead on from a corner as far as any of them goes, and notes the best.
/// Answers how many corners it has passed, `most` at most.
std::size_t Tracer::follow(std::size_t corner, std::size_t most) {
  const auto at = [&](std::size_t i) { return corners_[i % corners_.size()]; };
  findWays(at(corner), at(corner + 1));
  std::size_t passed = 1;
  while (passed < most && !ways_.empty()) {
    next_.clear();
    for (Way way : ways_) {
      const bool close = length(segmentOf(way).at(way.to) - at(corner + passed)) <= nearness;
      if (close && advance(way, at(corner + passed), at(corner + passed + 1))) {
        next_.push_back(way);
      }
    }
    if (next_.empty()) break;
    ways_.swap(next_);
    ++passed;
  }
  Run run{{SIZE_MAX}, at(corner), at(corner + passed)};
  if (!ways_.empty()) {
    run.way = *std::ranges::min_element(ways_, {}, &Way::strays);
  }
  runs_.push_back(run);
  return passed;
}

/// Where two ways really meet that the polygon joins at a corner.
RealPoint Tracer::meeting(Way& before, Way& after, RealPoint corner) const {
  if (before.segment == SIZE_MAX || after.segment == SIZE_MAX) return corner;
  const Segment &a = segmentOf(before), &b = segmentOf(after);
  // Nodes are never left for a place beside them.
  const auto toEnd = [&](const Segment& s, double& t) {
    const double end = std::round(t);
    if (length(s.at(end) - s.at(t)) <= closeness && std::abs(end - t) < 0.5) t = end;
    return t == 0 || t == 1;
  };
  const bool atNode = toEnd(a, before.to), atOther = toEnd(b, after.from);
  if (atNode) return a.at(before.to);
  if (atOther) return b.at(after.from);

  double t = before.to, u = after.from;
  for (int i = 0; i < 12; ++i) {
    const RealPoint gap = b.at(u) - a.at(t), v = a.derivative(t), w = b.derivative(u);
    const double sine = cross(v, w);
    if (length(gap) < 0.05 || std::abs(sine) < 1e-6 * length(v) * length(w)) break;
    t += cross(gap, w) / sine;
    u += cross(gap, v) / sine;
    if (!(t >= 0 && t <= 1 && u >= 0 && u <= 1)) return corner;
  }
  const RealPoint place = a.at(t);
  const double moved = length(place - corner);
  if (length(place - b.at(u)) > 0.5 || moved > 100 * sources_.tolerance()) return corner;
  if (before.segment == after.segment && std::abs(t - u) < 1e-3) return corner;
  before.to = t;
  after.from = u;
  return place;
}

Segment Tracer::curveOf(const Run& run) const {
  if (run.way.segment == SIZE_MAX || segmentOf(run.way).isLine) {
    return Segment::line(run.start, run.end);
  }
  Segment s = segmentOf(run.way).part(run.way.from, run.way.to);
  s.control1 = s.control1 + (run.start - s.start);
  s.control2 = s.control2 + (run.end - s.end);
  s.start = run.start;
  s.end = run.end;
  return s;
}

void Tracer::trace(const ClipperLib::Path& polygon, Path& path) {
  if (isSliver(polygon)) return;
  dropCrumbs(polygon);
  if (corners_.size() < 2) return;

  // Begin where a source must be left, or the first one would be cut in two.
  runs_.clear();
  const std::size_t count = corners_.size(), first = follow(0, count) % count;
  runs_.clear();
  for (std::size_t passed = 0; passed < count;) passed += follow(first + passed, count - passed);

  for (std::size_t i = 0; i < runs_.size(); ++i) {
    Run &before = runs_[i], &after = runs_[(i + 1) % runs_.size()];
    before.end = after.start = RealPoint(rounded(meeting(before.way, after.way, before.end)));
  }
  pieces_.clear();
  for (const Run& run : runs_) {
    const std::size_t segment = run.way.segment;
    append(curveOf(run), segment == SIZE_MAX ? segment : sources_.outlineOf(segment));
  }
  write(path);
}

/// One line or curve in place of two that go on as one; none when the node between is needed.
std::optional<Segment> united(const Segment& a, const Segment& b) {
  constexpr double tolerance = 2.5;
  const RealPoint out = a.tangent(1), in = b.tangent(0);
  if (a.isLine != b.isLine || dot(out, in) < 0.999) return std::nullopt;
  if (a.isLine) {
    const Segment line = Segment::line(a.start, b.end);
    if (line.nearest(a.end).squaredDistance > 1) return std::nullopt;
    return line;
  }
  // Two parts of one curve have handles in the ratio of their lengths.
  const double before = length(a.end - a.control2), behind = length(b.control1 - b.start);
  if (before + behind == 0) return std::nullopt;
  const double joint = before / (before + behind);
  constexpr double places[] = {0.25, 0.5, 0.75};
  Course between[7];
  double parameters[7];
  for (int i = 0; i < 3; ++i) {
    between[i] = {a.at(places[i]), a.tangent(places[i])};
    parameters[i] = joint * places[i];
    between[i + 4] = {b.at(places[i]), b.tangent(places[i])};
    parameters[i + 4] = joint + (1 - joint) * places[i];
  }
  between[3] = {a.end, in};
  parameters[3] = joint;
  return fitCurve({a.start, a.tangent(0)}, {b.end, b.tangent(1)}, between, parameters,
                  length(a.control1 - a.start) / std::max(joint, 0.01),
                  length(b.end - b.control2) / std::max(1 - joint, 0.01), tolerance);
}

/// Where shapes that share a line or curve have gone, nodes are left in it that nobody needs.
void Tracer::append(Segment curve, std::size_t outline) {
  if (curve.isLine && curve.start == curve.end) return;
  if (!pieces_.empty() && pieces_.back().outline != outline) {
    if (const auto whole = united(pieces_.back().curve, curve)) {
      pieces_.back() = {*whole, SIZE_MAX};
      return;
    }
  }
  pieces_.push_back({curve, outline});
}

void Tracer::write(Path& path) {
  // The first node may be one that nobody needs, too.
  if (pieces_.size() > 2 && pieces_.front().outline != pieces_.back().outline) {
    if (const auto whole = united(pieces_.back().curve, pieces_.front().curve)) {
      pieces_.front().curve = *whole;
      pieces_.pop_back();
    }
  }
  if (pieces_.empty()) return;
  // On the lower left, whatever shapes it comes from. Few sides run across this direction, where
  // rounding would choose one of two nodes.
  std::ranges::rotate(pieces_, std::ranges::min_element(pieces_, {}, [](const Piece& piece) {
                        return piece.curve.start.x + 0.37 * piece.curve.start.y;
                      }));
  path.moveTo(rounded(pieces_.front().curve.start));
  for (const Piece& piece : pieces_) appendSegment(path, piece.curve);
  path.close();
}

}  // namespace

void trace(const ClipperLib::Paths& polygons, const Sources& sources, Path& path) {
  Tracer tracer(sources);
  for (const ClipperLib::Path& polygon : polygons) tracer.trace(polygon, path);
}

}  // namespace geometry::areas
