#include "display/Ink.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace display {
namespace {

using geometry::Cap;
using geometry::Join;
using geometry::Pen;

// Dash patterns that repeat within less than this many pixels are drawn as a paler line.
constexpr double finestDashes = 0.75;

// Wider lines are drawn where they are, and their edges may be a little heavy where they cross:
// these matter less than their place and their middle.
constexpr double thickestFine = 3.5;

struct Vertex {
  RealPoint place;
  /// Inside a curve: no corner, however sharply the lines meet here.
  bool smooth = false;
  /// Too sharp for a mitre, however bluntly the lines meet here.
  bool cusp = false;
};

struct Track {
  std::vector<Vertex> vertices;
  bool closed = false;

  void add(const Vertex& vertex) {
    if (vertices.empty() || vertices.back().place != vertex.place) vertices.push_back(vertex);
  }
};

/// Quicker than hypot(); the tracks are nowhere near the ends of the range.
double sizeOf(RealPoint v) {
  return std::sqrt(dot(v, v));
}

RealPoint unit(RealPoint v) {
  const double size = sizeOf(v);
  return size > 0 ? v * (1 / size) : RealPoint{};
}
RealPoint turnedLeft(RealPoint v) {
  return {-v.y, v.x};
}

/// Draws the line around the ink that a track gets.
class Walker {
 public:
  /// The nib is what the matrix makes of a circle of radius 1; tracks are given as the nib sees
  /// them. The tolerance counts in radii.
  Walker(const Pen& pen, const Matrix& nib, double tolerance, geometry::Polylines& area)
      : pen_(pen), nib_(nib), area_(area) {
    arcStep_ = 2 * std::acos(std::clamp(1 - tolerance, 0.0, 0.99999));
    straightEnough_ = std::cos(arcStep_ / 2);
    sharpestMitre_ = -std::cos(std::clamp(pen.sharpestMitre, 1.0, 180.0) * std::numbers::pi / 180);
  }

  /// Those in which a line meets itself.
  int sharpBends() const { return sharpBends_; }

  void trace(const Track& track) {
    const auto& v = track.vertices;
    if (v.size() < 2) {
      if (!v.empty()) point(v.front().place);
      return;
    }
    if (track.closed) {
      side(
          v.size(), [&](std::size_t i) { return v[i]; }, true);
      finish();
      side(
          v.size(), [&](std::size_t i) { return v[v.size() - 1 - i]; }, true);
    } else {
      side(
          v.size(), [&](std::size_t i) { return v[i]; }, false);
      cap(v.back().place, unit(v.back().place - v[v.size() - 2].place));
      side(
          v.size(), [&](std::size_t i) { return v[v.size() - 1 - i]; }, false);
      cap(v.front().place, unit(v.front().place - v[1].place));
    }
    finish();
  }

 private:
  void emit(RealPoint p) { area_.points.push_back(nib_.map(p)); }
  void finish() { area_.ends.push_back(area_.points.size()); }

  /// The line on the left of the vertices.
  template <class At>
  void side(std::size_t count, At&& at, bool closed) {
    const std::size_t lines = closed ? count : count - 1;
    RealPoint way = unit(at(1 % count).place - at(0).place);
    double size = sizeOf(at(1 % count).place - at(0).place);
    if (!closed) emit(at(0).place + turnedLeft(way));
    for (std::size_t i = 1; i < lines + (closed ? 1 : 0); ++i) {
      const Vertex here = at(i % count);
      const RealPoint step = at((i + 1) % count).place - here.place;
      const double nextSize = sizeOf(step);
      const RealPoint next = step * (1 / nextSize);
      corner(here, way, next, std::min(size, nextSize));
      way = next;
      size = nextSize;
    }
    if (!closed) emit(at(count - 1).place + turnedLeft(way));
  }

  void corner(const Vertex& vertex, RealPoint before, RealPoint after, double room) {
    const RealPoint p = vertex.place;
    const RealPoint from = turnedLeft(before);
    const RealPoint to = turnedLeft(after);
    const double bend = cross(before, after);
    const double straight = dot(before, after);
    // Both lines beside the track meet in the direction of from + to, where that is anywhere near.
    const RealPoint meeting = p + (from + to) * (1 / std::max(1 + straight, 1e-9));
    const double overlap = std::abs(bend) / std::max(1 + straight, 1e-9);
    const bool isInner = bend > 0;
    if (isInner) {
      if (straight > -0.99 && overlap < room) return emit(meeting);
      ++sharpBends_;
      // By way of the vertex, so that the inked area keeps its direction.
      emit(p + from);
      emit(p);
      emit(p + to);
      return;
    }
    // The straighter, the nearer to 1.
    if (straight > straightEnough_) return emit(meeting);
    if (vertex.smooth || pen_.join == Join::round) {
      emit(p + from);
      arc(p, from, -std::atan2(std::abs(bend), straight));
      emit(p + to);
    } else if (pen_.join == Join::mitred && !vertex.cusp && straight >= sharpestMitre_) {
      emit(meeting);
    } else {
      emit(p + from);
      emit(p + to);
    }
  }

  /// The points between the ends of an arc.
  void arc(RealPoint centre, RealPoint from, double angle) {
    const int steps = int(std::ceil(std::abs(angle) / arcStep_));
    for (int i = 1; i < steps; ++i) {
      const double a = angle * i / steps;
      emit(centre + from * std::cos(a) + turnedLeft(from) * std::sin(a));
    }
  }

  void cap(RealPoint end, RealPoint way) {
    const RealPoint left = turnedLeft(way);
    if (pen_.cap == Cap::round) {
      arc(end, left, -std::numbers::pi);
    } else if (pen_.cap == Cap::square) {
      emit(end + left + way);
      emit(end - left + way);
    }
  }

  /// Runs round as lines do, so that it makes no hole in one that it lies on.
  void point(RealPoint p) {
    if (pen_.cap == Cap::flat) return;
    if (pen_.cap == Cap::round) {
      emit(p + RealPoint{1, 0});
      arc(p, {1, 0}, -2 * std::numbers::pi);
    } else {
      for (const RealPoint corner : {RealPoint{-1, -1}, {-1, 1}, {1, 1}, {1, -1}}) {
        emit(p + corner);
      }
    }
    finish();
  }

  const Pen& pen_;
  Matrix nib_;
  geometry::Polylines& area_;
  double arcStep_;
  double straightEnough_;
  double sharpestMitre_;
  int sharpBends_ = 0;
};

/// Moves the ends of upright and level lines so that lines of this width fill whole pixels.
void makeCrisp(std::vector<RealPoint>& places, const geometry::Path& path, double width) {
  const auto isLine = [](geometry::NodeType type) {
    return type.kind() == geometry::PointKind::line;
  };
  if (std::ranges::none_of(path.types, isLine)) return;
  const double phase = std::lround(std::max(width, 1.0)) % 2 == 1 ? 0.5 : 0;
  const auto fitted = [&](double v) { return std::floor(v - phase + 0.5) + phase; };
  const std::vector<RealPoint> old = places;
  const auto move = [&](std::size_t from, std::size_t to) {
    const RealPoint way = old[to] - old[from];
    constexpr double level = 0.02;
    if (std::abs(way.x) < level && std::abs(way.y) >= 1) {
      places[from].x = places[to].x = fitted(old[from].x);
    } else if (std::abs(way.y) < level && std::abs(way.x) >= 1) {
      places[from].y = places[to].y = fitted(old[from].y);
    }
  };
  for (std::size_t i = 1; i < places.size(); ++i) {
    if (path.types[i].kind() == geometry::PointKind::line) move(i - 1, i);
  }
  // Where a subpath closes, its first and its last point are one.
  std::size_t start = 0;
  for (std::size_t i = 1; i <= places.size(); ++i) {
    if (i < places.size() && !path.types[i].isStart()) continue;
    const std::size_t end = i - 1;
    if (end > start && old[start] == old[end]) {
      const auto joined = [](double before, double a, double b) { return a != before ? a : b; };
      places[start] = places[end] = {joined(old[start].x, places[start].x, places[end].x),
                                     joined(old[start].y, places[start].y, places[end].y)};
    }
    start = i;
  }
  // Control points go with their nodes.
  for (std::size_t i = 3; i < places.size(); ++i) {
    if (path.types[i].kind() != geometry::PointKind::curve) continue;
    places[i - 2] = places[i - 2] + (places[i - 3] - old[i - 3]);
    places[i - 1] = places[i - 1] + (places[i] - old[i]);
  }
}

/// Nodes at which curves turn back too sharply for a mitre. The lines that are drawn for them meet
/// less sharply, and would get a spike: where the wall of a cylinder touches the ellipse of its
/// end.
void findCusps(std::vector<char>& cusps, const std::vector<RealPoint>& places,
               const geometry::Path& path, const Matrix& asSeenByNib, double sharpestMitre) {
  cusps.assign(places.size(), false);
  if (std::ranges::none_of(path.types, &geometry::NodeType::isControl)) return;
  const double sharpest = std::cos(std::clamp(sharpestMitre, 1.0, 180.0) * std::numbers::pi / 180);
  for (std::size_t first = 0, end = 0; first < places.size(); first = end) {
    for (end = first + 1; end < places.size() && !path.types[end].isStart();) ++end;
    // Handles may lie on their nodes, and lead nowhere then.
    RealPoint arrival;
    if (path.types[end - 1].isClosed()) {
      for (std::size_t i = end - 1; i > first && arrival == RealPoint{}; --i)
        arrival = asSeenByNib.mapVector(places[first] - places[i]);
    }
    std::size_t node = first;
    bool isThere = true;
    for (std::size_t i = first + 1; i < end; ++i) {
      if (places[i] != places[i - 1]) {
        const RealPoint way = asSeenByNib.mapVector(places[i] - places[i - 1]);
        if (isThere) cusps[node] = dot(arrival, way) < -sharpest * sizeOf(arrival) * sizeOf(way);
        arrival = way;
        isThere = false;
      }
      if (isThere || path.types[i].isControl()) continue;
      node = i;
      isThere = true;
    }
  }
}

/// Calls see(track) for each subpath.
template <class See>
void forEachTrack(const geometry::Path& path, const std::vector<RealPoint>& places,
                  const std::vector<char>& cusps, const InkOptions& options,
                  const geometry::Box& visible, See&& see) {
  thread_local Track track;
  track.vertices.clear();
  const auto finish = [&](std::size_t last) {
    if (track.vertices.empty()) return;
    track.closed = path.types[last].isClosed();
    if (track.closed && track.vertices.size() > 1 &&
        track.vertices.front().place == track.vertices.back().place) {
      track.vertices.pop_back();
    }
    see(track);
    track.vertices.clear();
  };
  for (std::size_t i = 0; i < places.size(); ++i) {
    const geometry::NodeType type = path.types[i];
    if (type.isStart()) {
      if (i > 0) finish(i - 1);
      track.add({places[i], false, bool(cusps[i])});
    } else if (type.kind() == geometry::PointKind::line) {
      track.add({places[i], false, bool(cusps[i])});
    } else if (type.kind() == geometry::PointKind::curve && i >= 3) {
      const auto curve =
          geometry::Segment::curve(places[i - 3], places[i - 2], places[i - 1], places[i]);
      if (curve.hull().touches(visible)) {
        const int steps = geometry::stepsFor(curve, options.tolerance);
        for (int k = 1; k < steps; ++k) track.add({curve.at(double(k) / steps), true});
      }
      track.add({places[i], false, bool(cusps[i])});
    }
  }
  if (!places.empty()) finish(places.size() - 1);
}

/// Cuts tracks into dashes; those that nobody sees are only counted.
class Dashes {
 public:
  Dashes(const Pen& pen, double scale) {
    for (const double dash : pen.dashes) lengths_.push_back(std::max(dash * scale, 0.0));
    // An odd pattern takes turns at being ink and gap.
    if (lengths_.size() % 2 == 1) lengths_.insert(lengths_.end(), lengths_.begin(), lengths_.end());
    for (std::size_t i = 0; i < lengths_.size(); ++i) {
      period_ += lengths_[i];
      if (i % 2 == 0) inked_ += lengths_[i];
    }
    offset_ = pen.dashOffset * scale;
  }

  bool areSolid() const { return !(period_ > 0) || inked_ == period_; }
  bool areTooFine() const { return period_ < finestDashes; }
  double inkedPart() const { return inked_ / period_; }

  template <class See>
  void cut(const Track& track, const geometry::Box& visible, See&& see) {
    start();
    Track dash;
    const std::size_t count = track.vertices.size();
    const std::size_t lines = track.closed ? count : count - 1;
    if (isInk()) dash.add({track.vertices[0].place});
    for (std::size_t i = 0; i < lines; ++i) {
      const RealPoint a = track.vertices[i].place;
      const Vertex& end = track.vertices[(i + 1) % count];
      const RealPoint way = end.place - a;
      const double size = sizeOf(way);
      // The part of the line that can be seen, as lengths from its start.
      double from = 0;
      double to = size;
      cutTo(visible.left, visible.right, a.x, way.x / size, from, to);
      cutTo(visible.bottom, visible.top, a.y, way.y / size, from, to);

      double done = 0;
      while (done < size) {
        if (done < from || done > to) {
          // Whole patterns before and behind that part need not be drawn.
          const double skipped =
              std::floor(((done < from ? std::min(from, size) : size) - done) / period_) * period_;
          if (skipped > 0) {
            done += skipped;
            if (isInk()) {
              dash.vertices.clear();
              dash.add({a + way * (done / size)});
            }
          }
        }
        const double step = std::min(left_, size - done);
        done += step;
        left_ -= step;
        if (left_ > 0) continue;
        const RealPoint here = a + way * (done / size);
        if (isInk()) {
          if (dash.vertices.empty() || dash.vertices.back().place != here) {
            dash.vertices.push_back({here});
          }
          see(dash);
          dash.vertices.clear();
        }
        next();
        if (isInk()) dash.add({here});
      }
      if (isInk()) dash.add(end);
    }
    if (isInk() && dash.vertices.size() > 1) see(dash);
  }

 private:
  bool isInk() const { return index_ % 2 == 0; }
  void next() {
    do {
      index_ = (index_ + 1) % lengths_.size();
      left_ = lengths_[index_];
    } while (left_ <= 0 && !isInk());
  }
  void start() {
    index_ = 0;
    double into = std::fmod(offset_, period_);
    if (into < 0) into += period_;
    while (into >= lengths_[index_] && into > 0) {
      into -= lengths_[index_];
      index_ = (index_ + 1) % lengths_.size();
    }
    left_ = lengths_[index_] - into;
  }
  static void cutTo(double least, double most, double start, double slope, double& from,
                    double& to) {
    if (slope == 0) {
      if (start < least || start > most) to = -1;
      return;
    }
    const double a = (least - start) / slope;
    const double b = (most - start) / slope;
    from = std::max(from, std::min(a, b));
    to = std::min(to, std::max(a, b));
  }

  std::vector<double> lengths_;
  double period_ = 0;
  double inked_ = 0;
  double offset_ = 0;
  std::size_t index_ = 0;
  double left_ = 0;
};

/// Dashes that are slanted or squeezed with their object are measured before that happens.
struct Slant {
  Matrix toPixels;
  Matrix back;
  bool isNone = true;

  explicit Slant(const Matrix& penToPixels) {
    const Matrix& m = penToPixels;
    const double size = std::max(std::abs(m.determinant()), 1e-12);
    isNone = std::abs(m.a * m.b + m.d * m.e) < 1e-3 * size &&
             std::abs(dot({m.a, m.d}, {m.a, m.d}) - dot({m.b, m.e}, {m.b, m.e})) < 1e-2 * size;
    if (isNone || !m.isInvertible()) return;
    const double even = 1 / m.meanScale();
    toPixels = then(Matrix::scaling(even, even), {m.a, m.b, 0, m.d, m.e, 0});
    back = toPixels.inverted();
  }

  geometry::Box before(const geometry::Box& box) const {
    geometry::Box result;
    for (const RealPoint corner : {RealPoint{box.left, box.bottom},
                                   {box.right, box.bottom},
                                   {box.right, box.top},
                                   {box.left, box.top}}) {
      result.include(back.map(corner));
    }
    return result;
  }
};

void move(Track& track, const Matrix& matrix) {
  std::vector<Vertex>& all = track.vertices;
  for (Vertex& vertex : all) vertex.place = matrix.map(vertex.place);
  // Neighbours may fall together by that, and a line without a length leads nowhere.
  const auto isSame = [](const Vertex& a, const Vertex& b) {
    const RealPoint way = b.place - a.place;
    return dot(way, way) == 0;
  };
  all.erase(std::unique(all.begin(), all.end(), isSame), all.end());
  while (track.closed && all.size() > 1 && isSame(all.front(), all.back())) all.pop_back();
}

/// The nib in pixels, as the matrix that makes it from a circle of radius 1.
struct Nib {
  Matrix shape;
  double widest = 0;
  double narrowest = 0;

  Nib(const Pen& pen, const Matrix& toPixels, double thinnest) {
    const double radius = pen.width / 2;
    const Matrix turned =
        then(then(Matrix::scaling(radius, radius * pen.nibStretch), Matrix::rotation(pen.nibAngle)),
             toPixels);
    // The axes of the ellipse that the circle becomes.
    const double xx = turned.a * turned.a + turned.b * turned.b;
    const double yy = turned.d * turned.d + turned.e * turned.e;
    const double xy = turned.a * turned.d + turned.b * turned.e;
    const double middle = (xx + yy) / 2;
    const double spread = std::hypot((xx - yy) / 2, xy);
    widest = std::max(std::sqrt(middle + spread), thinnest / 2);
    narrowest = std::max(std::sqrt(std::max(middle - spread, 0.0)), thinnest / 2);
    shape = Matrix::scaling(widest, narrowest);
    if (widest > narrowest * 1.001) {
      const double angle = std::atan2(2 * xy, xx - yy) / 2;
      shape = then(shape, Matrix::rotation(angle * 180 / std::numbers::pi));
    }
  }
};

}  // namespace

Inked ink(const geometry::Path& path, const Matrix& toPixels, const Pen& pen,
          const Matrix& penToPixels, const InkOptions& options, geometry::Polylines& area) {
  const Nib nib(pen, penToPixels, options.thinnest);
  if (!std::isfinite(nib.widest) || !nib.shape.isInvertible()) return {0};

  // These stay from object to object.
  thread_local std::vector<RealPoint> places;
  places.resize(path.points.size());
  for (std::size_t i = 0; i < places.size(); ++i)
    places[i] = toPixels.map(RealPoint(path.points[i]));
  const bool isFine = nib.widest < thickestFine / 2;
  if (options.crisp && isFine) makeCrisp(places, path, 2 * nib.widest);

  const double scale = penToPixels.meanScale();
  Dashes dashes(pen, scale);
  const bool cut = !dashes.areSolid() && !dashes.areTooFine();
  // Corners reach furthest out.
  const double mitre = std::sin(std::clamp(pen.sharpestMitre, 1.0, 180.0) * std::numbers::pi / 360);
  const geometry::Box visible = options.visible.grown(nib.widest * std::max(2.0, 1 / mitre));

  Walker walker(pen, nib.shape, options.tolerance / nib.widest, area);
  const Matrix asSeenByNib = nib.shape.inverted();
  const auto trace = [&](Track& track) {
    move(track, asSeenByNib);
    walker.trace(track);
  };
  thread_local std::vector<char> cusps;
  findCusps(cusps, places, path, asSeenByNib, pen.sharpestMitre);
  const Slant slant(penToPixels);
  int tracks = 0;
  forEachTrack(path, places, cusps, options, visible, [&](Track& track) {
    ++tracks;
    if (!cut || track.vertices.size() < 2) {
      trace(track);
    } else if (slant.isNone) {
      dashes.cut(track, visible, trace);
    } else {
      move(track, slant.back);
      dashes.cut(track, slant.before(visible), [&](Track& dash) {
        move(dash, slant.toPixels);
        trace(dash);
      });
    }
  });
  return {dashes.areSolid() || cut ? 1 : dashes.inkedPart(),
          isFine && tracks - 1 + walker.sharpBends() > options.fewParts};
}

}  // namespace display
