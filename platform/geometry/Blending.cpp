#include "geometry/Blending.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <utility>

#include "geometry/Runs.h"

namespace geometry {

/// Of an open one with a line from its end to its start, wherever it lies.
double Blend::Ring::area() const {
  const RealPoint home = curves.front().start;
  double twice = 0;
  for (const Segment& curve : curves) {
    for (int i = 0; i < 4; ++i)
      twice += cross(curve.at(i / 4.0) - home, curve.at((i + 1) / 4.0) - home);
  }
  return twice / 2;
}

Box Blend::Ring::box() const {
  Box box;
  for (const Segment& curve : curves) box.include(curve.box());
  return box;
}

void Blend::Ring::reverse() {
  std::ranges::reverse(curves);
  for (Segment& curve : curves) curve = curve.reversed();
}

/// For each node, and for the end, which part of the length lies before it.
std::vector<double> Blend::Ring::fractions() const {
  std::vector<double> sums{0};
  for (const Segment& curve : curves) sums.push_back(sums.back() + curve.length() + 1e-9);
  for (double& sum : sums) sum /= sums.back();
  return sums;
}

/// From 0 for a smooth node to 2 for a spike.
double Blend::Ring::sharpness(std::size_t node) const {
  const Segment& before = curves[(node + curves.size() - 1) % curves.size()];
  return length(curves[node].tangent(0) - before.tangent(1));
}

bool Blend::Ring::isRound() const {
  for (std::size_t node = 0; node < curves.size(); ++node)
    if (sharpness(node) > smooth) return false;
  return closed && curves.size() > 1;
}

/// Where nobody sees them: so the corners of a square find partners on a circle, which has its own
/// nodes elsewhere.
void Blend::Ring::addNodesBetween() {
  std::vector<Segment> halves;
  for (const Segment& curve : curves) {
    const double middle = curve.parameterAt(curve.length() / 2);
    halves.insert(halves.end(), {curve.part(0, middle), curve.part(middle, 1)});
  }
  curves = std::move(halves);
}

/// The largest first; closed ones all run the same way round.
std::vector<Blend::Ring> Blend::ringsOf(const Path& path) {
  std::vector<Ring> rings;
  const Runs runs(path, Matrix());
  for (const auto& run : runs.runs()) {
    const auto curves = runs.segments(run);
    if (curves.empty()) continue;
    rings.push_back({{curves.begin(), curves.end()}, run.closed});
    if (run.closed && rings.back().area() < 0) rings.back().reverse();
  }
  // Those that differ by no more than rounding stay as they are.
  std::ranges::stable_sort(rings, std::greater(), [](const Ring& r) {
    return std::lround(1000 * std::log(std::max(std::abs(r.area()), 1.0)));
  });
  return rings;
}

/// Lets both rings begin at the nodes from which the points travel least.
void Blend::chooseStarts(Ring& poor, Ring& rich) {
  constexpr int samples = 32;
  constexpr std::size_t mostStarts = 8;
  using Samples = std::array<RealPoint, samples>;
  const auto samplesFrom = [](const Ring& ring, const std::vector<double>& ends, std::size_t node) {
    Samples places;
    for (int n = 0; n < samples; ++n) {
      const double s = std::fmod(ends[node] + double(n) / samples, 1.0);
      const std::size_t i = std::ranges::upper_bound(ends, s) - ends.begin() - 1;
      places[n] = ring.curves[i].at((s - ends[i]) / (ends[i + 1] - ends[i]));
    }
    return places;
  };
  const std::vector<double> poorEnds = poor.fractions(), richEnds = rich.fractions();
  std::vector<Samples> targets;
  for (std::size_t node = 0; node < std::min(mostStarts, poor.curves.size()); ++node) {
    targets.push_back(samplesFrom(poor, poorEnds, node));
  }
  std::size_t poorStart = 0, richStart = 0;
  double least = HUGE_VAL;
  for (std::size_t node = 0; node < rich.curves.size(); ++node) {
    const Samples places = samplesFrom(rich, richEnds, node);
    for (std::size_t target = 0; target < targets.size(); ++target) {
      RealPoint sum;
      double squares = 0;
      for (int n = 0; n < samples; ++n) {
        const RealPoint way = places[n] - targets[target][n];
        sum = sum + way;
        squares += dot(way, way);
      }
      // What all points travel alike does not count.
      const double travel = squares - dot(sum, sum) / samples;
      // Shapes that look alike from several nodes: rounding is not to choose between these.
      constexpr double clearlyLess = 0.999;
      if (travel >= least * clearlyLess) continue;
      least = travel;
      poorStart = target;
      richStart = node;
    }
  }
  std::ranges::rotate(poor.curves, poor.curves.begin() + poorStart);
  std::ranges::rotate(rich.curves, rich.curves.begin() + richStart);
}

/// A smooth node with no partner near gets a new one: else the steps grow lopsided.
void Blend::addPartners(const Ring& poor, Ring& rich) {
  const std::vector<double> poorEnds = poor.fractions(), richEnds = rich.fractions();
  const double near = 0.1 / rich.curves.size();
  std::vector<Segment> parts;
  for (std::size_t i = 0, node = 1; i < rich.curves.size(); ++i) {
    const Segment& curve = rich.curves[i];
    double from = 0;
    for (; node < poor.curves.size() && poorEnds[node] < richEnds[i + 1]; ++node) {
      const double before = poorEnds[node] - richEnds[i], after = richEnds[i + 1] - poorEnds[node];
      if (poor.sharpness(node) > smooth || std::min(before, after) < near) continue;
      const double to = curve.parameterAt(curve.length() * before / (before + after));
      parts.push_back(curve.part(std::exchange(from, to), to));
    }
    parts.push_back(curve.part(from, 1));
  }
  rich.curves = std::move(parts);
}

/// For each node of the poorer ring, and its end, one of the richer ring: in order, at a like part
/// of the length and of like sharpness.
std::vector<std::size_t> Blend::partners(const Ring& poor, const Ring& rich) {
  const std::size_t count = poor.curves.size(), spare = rich.curves.size() - count;
  std::vector<std::size_t> found(count + 1);
  found[count] = rich.curves.size();
  // So many nodes that it takes too long to weigh them all lie close together anyway.
  constexpr std::size_t mostWeighed = 4'000'000;
  if (count * (spare + 1) > mostWeighed) {
    for (std::size_t i = 1; i < count; ++i) found[i] = i + i * spare / count;
    return found;
  }
  const std::vector<double> poorEnds = poor.fractions(), richEnds = rich.fractions();
  std::vector<double> richSharpness;
  for (std::size_t i = 0; i < rich.curves.size(); ++i) richSharpness.push_back(rich.sharpness(i));
  // cost[i][k]: the least for nodes up to i, when at most k nodes of the richer ring are skipped.
  std::vector cost(count, std::vector<float>(spare + 1));
  for (std::size_t i = 1; i < count; ++i) {
    const double sharpness = poor.sharpness(i);
    for (std::size_t k = 0; k <= spare; ++k) {
      const float here = cost[i - 1][k] + std::abs(poorEnds[i] - richEnds[i + k]) * count +
                         0.25 * std::abs(sharpness - richSharpness[i + k]);
      cost[i][k] = k == 0 ? here : std::min(here, cost[i][k - 1]);
    }
  }
  for (std::size_t i = count - 1, k = spare; i > 0; --i) {
    while (k > 0 && cost[i][k - 1] <= cost[i][k]) --k;
    found[i] = i + k;
  }
  return found;
}

/// Parts the curves of the poorer ring until both have the same number.
void Blend::equalise(Ring& poor, const Ring& rich) {
  const std::vector<std::size_t> partner = partners(poor, rich);
  const std::vector<double> ends = rich.fractions();
  std::vector<Segment> parts;
  for (std::size_t i = 0; i < poor.curves.size(); ++i) {
    const Segment& curve = poor.curves[i];
    const double first = ends[partner[i]], last = ends[partner[i + 1]], size = curve.length();
    double from = 0;
    for (std::size_t j = partner[i] + 1; j <= partner[i + 1]; ++j) {
      const double to =
          j == partner[i + 1] ? 1 : curve.parameterAt(size * (ends[j] - first) / (last - first));
      parts.push_back(curve.part(std::exchange(from, to), to));
    }
  }
  poor.curves = std::move(parts);
}

/// A ring without a partner shrinks to the point that lies in the other shape as it does in its
/// own.
void Blend::addPoints(std::vector<Ring>& fewer, const std::vector<Ring>& more) {
  if (fewer.size() >= more.size()) return;
  const auto boxOf = [](const std::vector<Ring>& rings) {
    Box box;
    for (const Ring& ring : rings) box.include(ring.box());
    return box.outer();
  };
  const Rect own = boxOf(more), other = boxOf(fewer);
  while (fewer.size() < more.size()) {
    const Ring& ring = more[fewer.size()];
    const RealPoint arm = ring.box().outer().centre() - own.centre();
    const RealPoint point =
        other.centre() + RealPoint{arm.x * other.width() / std::max<double>(1, own.width()),
                                   arm.y * other.height() / std::max<double>(1, own.height())};
    fewer.push_back({{Segment::line(point, point)}, ring.closed});
  }
}

std::optional<std::pair<std::size_t, std::size_t>> Blend::findNode(const std::vector<Ring>& rings,
                                                                   const Path& path, int node) {
  if (node <= 0) return std::nullopt;
  std::size_t point = 0;
  for (std::size_t i = 0; i < path.points.size() && node > 0; ++i) {
    if (!path.types[i].isNode()) continue;
    point = i;
    --node;
  }
  // Rings may run the other way round, and nodes that lie on one spot are one in them.
  std::pair<std::size_t, std::size_t> found;
  double nearest = HUGE_VAL;
  for (std::size_t ring = 0; ring < rings.size(); ++ring) {
    for (std::size_t curve = 0; curve < rings[ring].curves.size(); ++curve) {
      const double distance =
          length(rings[ring].curves[curve].start - RealPoint(path.points[point]));
      if (distance >= nearest) continue;
      nearest = distance;
      found = {ring, curve};
    }
  }
  return found;
}

std::optional<std::size_t> Blend::beginAt(const Path& start, const Path& end,
                                          const Starts& starts) {
  const auto from = findNode(from_, start, starts.from), to = findNode(to_, end, starts.to);
  if (from_.empty() || (!from && !to)) return std::nullopt;
  const std::size_t place = from ? from->first : to->first;
  if (to) std::swap(to_[to->first], to_[place]);
  for (const auto& [ring, node] : {std::pair(&from_[place], from), {&to_[place], to}}) {
    if (node && ring->closed)
      std::ranges::rotate(ring->curves, ring->curves.begin() + std::ptrdiff_t(node->second));
  }
  return place;
}

Blend::Blend(const Path& start, const Path& end, const Starts& starts)
    : from_(ringsOf(start)), to_(ringsOf(end)) {
  if (from_.empty() || to_.empty()) from_ = to_ = {};
  addPoints(from_, to_);
  addPoints(to_, from_);
  const std::optional<std::size_t> chosen = beginAt(start, end, starts);
  for (std::size_t i = 0; i < from_.size(); ++i) {
    for (const auto& [round, other] : {std::pair(&from_[i], &to_[i]), {&to_[i], &from_[i]}}) {
      const bool hasRoom = round->curves.size() <= 2 * other->curves.size();
      if (i != chosen && hasRoom && round->isRound() && other->closed && !other->isRound())
        round->addNodesBetween();
    }
    const bool isFromPoor = from_[i].curves.size() <= to_[i].curves.size();
    Ring& poor = isFromPoor ? from_[i] : to_[i];
    Ring& rich = isFromPoor ? to_[i] : from_[i];
    if (poor.closed && rich.closed && i != chosen) chooseStarts(poor, rich);
    if (poor.curves.size() == rich.curves.size()) continue;
    addPartners(poor, rich);
    equalise(poor, rich);
  }
}

Path Blend::step(double t) const {
  const auto mean = [t](RealPoint a, RealPoint b) { return rounded(a + (b - a) * t); };
  Path path;
  for (std::size_t r = 0; r < from_.size(); ++r) {
    path.moveTo(mean(from_[r].curves[0].start, to_[r].curves[0].start));
    for (std::size_t i = 0; i < from_[r].curves.size(); ++i) {
      const Segment &a = from_[r].curves[i], &b = to_[r].curves[i];
      if (a.isLine && b.isLine) {
        path.lineTo(mean(a.end, b.end));
      } else {
        path.curveTo(mean(a.control1, b.control1), mean(a.control2, b.control2),
                     mean(a.end, b.end));
      }
    }
    if (from_[r].closed && to_[r].closed) path.close();
  }
  return path;
}

}  // namespace geometry
