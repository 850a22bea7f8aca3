/*
 * Thins out the stops of a gradient, and joins a gradient of colours with one of opacity. simplify
 * goes from one kept stop to the next, and splits the way between two of them at the farthest stop
 * as long as one lies more than a step of 255 off the straight way. faded joins two gradients when
 * their kind, geometry and places agree.
 */
#include "filters/foreign/Stops.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace foreign {

namespace {

/// In the steps of which a colour has 255.
double distanceFrom(const Stop& from, const Stop& to, const Stop& stop) {
  // Colours of different models can't be compared number by number, so such a stop counts as
  // infinitely far off and is kept.
  if (stop.colour.model() != from.colour.model() || stop.colour.model() != to.colour.model())
    return std::numeric_limits<double>::infinity();
  const double way = to.place - from.place;
  const double part = way > 0 ? (stop.place - from.place) / way : 0;
  double distance = 255 * std::abs(std::lerp(from.opacity, to.opacity, part) - stop.opacity);
  for (std::size_t i = 0; i < 4; ++i) {
    const double expected = std::lerp(double(from.colour[i]), double(to.colour[i]), part);
    distance = std::max(distance, std::abs(expected - stop.colour[i]));
  }
  return distance;
}

}  // namespace

void simplify(std::vector<Stop>& stops) {
  if (stops.size() < 3) return;
  std::vector<Stop> kept{stops.front()};
  // A stack of ends still to be reached: the nearest lies on top, the last stop at the bottom.
  std::vector<std::size_t> ends{stops.size() - 1};
  for (std::size_t from = 0; !ends.empty();) {
    const std::size_t to = ends.back();
    double farthest = 0;
    for (std::size_t i = from + 1; i < to; ++i) {
      const double distance = distanceFrom(stops[from], stops[to], stops[i]);
      // Functions in parts tell a place twice, just before it and there.
      if (distance <= 1 || distance < farthest - 0.01) continue;
      farthest = distance;
      // An end on top that isn't `to` is the candidate found before, which this one replaces.
      if (ends.back() != to) ends.pop_back();
      ends.push_back(i);
    }
    // The way was split, so the same start is tried again with the nearer end.
    if (ends.back() != to) continue;
    kept.push_back(stops[to]);
    from = to;
    ends.pop_back();
  }
  stops = std::move(kept);
}

std::shared_ptr<const Gradient> faded(const Gradient& colours, const Gradient& fading) {
  // The tolerance grows with the number: near 0 it is 0.000001, near 1000 about 0.001.
  const auto isNear = [](double a, double b) {
    return std::abs(a - b) <= 1e-6 * (1 + std::abs(a));
  };
  const Matrix& a = colours.toPage;
  const Matrix& b = fading.toPage;
  if (colours.isRadial != fading.isRadial || !isNear(a.a, b.a) || !isNear(a.b, b.b) ||
      !isNear(a.c, b.c) || !isNear(a.d, b.d) || !isNear(a.e, b.e) || !isNear(a.f, b.f) ||
      !isNear(colours.light.x, fading.light.x) || !isNear(colours.light.y, fading.light.y) ||
      !std::ranges::equal(colours.stops, fading.stops, isNear, &Stop::place, &Stop::place)) {
    return nullptr;
  }
  auto both = std::make_shared<Gradient>(colours);
  for (std::size_t i = 0; i < both->stops.size(); ++i) {
    both->stops[i].opacity *= fading.stops[i].opacity;
  }
  return both;
}

}  // namespace foreign
