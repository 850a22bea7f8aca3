/*
 * Keeps a short list of places, ordered by age, and turns it into guides for a pointer. Adding a
 * place moves it to the end of the list, and the search runs from that end, so that the newest
 * place wins where several would give the same line. Guides are made afresh for each search and
 * not stored.
 */
#include "document/snapping/CDynamicGuideManager.h"

#include <algorithm>
#include <numbers>

namespace document {

namespace {

using geometry::Segment;

/// Guides go on without end; this is where their second point lies.
constexpr double farAway = 228'600'000;

/// Seen from the start of the longer one, both ends of the other lie in its direction, or against
/// it: within 0.08 degrees.
bool areCollinear(const Segment& a, const Segment& b) {
  // The longer one gives the steadier direction. Squaring drops the sign, so that ends on either
  // side of the start count, and an end right on the start passes as 0 >= 0.
  const bool isFirstLonger = length(a.end - a.start) >= length(b.end - b.start);
  const Segment &base = isFirstLonger ? a : b, &other = isFirstLonger ? b : a;
  const RealPoint way = base.end - base.start;
  return std::ranges::all_of(std::array{other.start, other.end}, [&](RealPoint end) {
    constexpr double squaredCosine = 0.999998000001;
    const RealPoint v = end - base.start;
    const double along = dot(v, way);
    return along * along >= squaredCosine * dot(v, v) * dot(way, way);
  });
}

}  // namespace

void CDynamicGuideManager::add(RealPoint place, const std::vector<RealPoint>& directions) {
  Place newest{place, {}};
  // Places match only when exactly equal. A known one is taken out first, so a full list loses
  // nothing; an eleventh place pushes out the first.
  if (const auto known = std::ranges::find(places_, place, &Place::at); known != places_.end()) {
    newest = std::move(*known);
    places_.erase(known);
  } else if (places_.size() == mostPlaces) {
    places_.erase(places_.begin());
  }
  for (const RealPoint& way : directions) {
    if (std::ranges::find(newest.directions, way) == newest.directions.end()) {
      newest.directions.push_back(way);
    }
  }
  places_.push_back(std::move(newest));
}

std::vector<SnapLine> CDynamicGuideManager::near(RealPoint pointer, double reach,
                                                 std::span<const double> angles,
                                                 bool alongLines) const {
  std::vector<SnapLine> guides;
  const auto offer = [&](RealPoint from, RealPoint way) {
    const double whole = length(way);
    // The cross product is the distance from the line times the length of the way, which saves a
    // division. With way (3, 4) and the pointer at (5, 5) from the place, it is 5 in size: a
    // distance of 1. A way without length has no direction and would make the division below fail.
    if (whole == 0 || std::abs(cross(way, pointer - from)) > reach * whole) return;
    const Segment line = Segment::line(from, from + way * (farAway / whole));
    for (const SnapLine& other : guides) {
      if (areCollinear(line, other.segment)) return;
    }
    guides.push_back({line, true, SnapKind::guide});
  };
  for (auto place = places_.rbegin(); place != places_.rend(); ++place) {
    for (const double degrees : angles) {
      const double radians = degrees * std::numbers::pi / 180;
      offer(place->at, {std::cos(radians), std::sin(radians)});
    }
    if (!alongLines) continue;
    for (const RealPoint& other : place->directions) offer(place->at, other - place->at);
  }
  return guides;
}

}  // namespace document
