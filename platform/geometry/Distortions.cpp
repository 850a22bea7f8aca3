/*
 * Rebuilds outlines with their nodes displaced. One distortion moves nodes and controls in
 * opposite directions, segment by segment. The other measures all subpaths first, because the
 * number of teeth on each depends on the longest, and then walks each by length, setting teeth
 * alternately to both sides of it. Results are rounded only when written to the new path.
 */
#include "geometry/Distortions.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "geometry/Ruler.h"
#include "geometry/Subpaths.h"

namespace geometry {

Path pushed(const Path& path, RealPoint centre, double strength) {
  // With the centre at 0 and a strength of 0.25, a node at 100 goes to 75 and a control at 100 to
  // 125.
  const auto node = [&](RealPoint p) { return rounded(p + (centre - p) * strength); };
  const auto control = [&](RealPoint p) { return rounded(p - (centre - p) * strength); };
  Path result;
  for (const SegmentPlace place : segmentsOf(path)) {
    const Segment curve = place.segment();
    if (path.types[place.first()].isStart()) result.moveTo(node(curve.start));
    result.curveTo(control(curve.control1), control(curve.control2), node(curve.end));
    if (place.endsSubpath() && path.types[place.last()].isClosed()) result.close();
  }
  return result;
}

Path zigzagged(const Path& path, const Zigzag& zigzag) {
  if (zigzag.teeth <= 0 || zigzag.height == 0) return path;
  std::vector<std::pair<Subpath, Ruler>> rulers;
  double longest = 0;
  for (const Subpath& subpath : subpathsOf(path)) {
    rulers.emplace_back(subpath, Ruler(extracted(path, subpath)));
    longest = std::max(longest, rulers.back().second.length());
  }
  std::mt19937 random(zigzag.seed);
  Path result;
  for (const auto& [subpath, ruler] : rulers) {
    const double size = ruler.length();
    // Also keeps the division by the longest length below from being one by 0.
    if (size <= 0) continue;
    // Up and down: an even number closes the row.
    const int count = 2 * std::max(2, int(std::lround(zigzag.teeth * size / longest)));
    // With 10 teeth on a longest subpath of 400, one of 100 gets 2.5, rounded to 3, and so 6
    // steps; the least is 4.
    const double step = size / count;
    const auto pointAt = [&](double distance) {
      // The added size brings a place just before the start round to the end, as fmod keeps the
      // sign: -0.2 of 100 becomes 99.8.
      if (subpath.closed) distance = std::fmod(distance + size, size);
      return ruler.at(std::clamp(distance, 0.0, size)).point;
    };
    const auto at = [&](int i) {
      const double distance = step * (i % count == 0 && subpath.closed ? 0 : i);
      Ruler::Place place = ruler.at(distance);
      // On a corner a hair's breadth would decide between its two sides: the tooth stands in the
      // middle.
      const double nearby = step / 50;
      const RealPoint before = pointAt(distance - nearby);
      RealPoint way = pointAt(distance + nearby) - before;
      // A line that turns back has no middle: there it counts how it came.
      if (length(way) <= nearby / 10) way = place.point - before;
      if (length(way) > nearby / 10) place.direction = way * (1 / length(way));
      double height = i % 2 ? zigzag.height : -zigzag.height;
      // One generator serves all subpaths, so the order and number of calls decide the heights.
      // The factor stays below 1.
      if (zigzag.isRandom) height *= double(random() % 1024) / 1024;
      if (zigzag.radius > 0) {
        // Fades evenly: 20 away from the centre with a radius of 50 leaves 0.6 of the height.
        height *= std::max(0.0, 1 - length(place.point - zigzag.centre) / zigzag.radius);
      }
      const RealPoint normal{-place.direction.y, place.direction.x};
      return std::pair(place.point + normal * height, place.direction * (step / 2));
    };
    const auto first = at(0);
    auto last = first;
    result.moveTo(rounded(first.first));
    for (int i = 1; i <= count; ++i) {
      // A closed row returns to the very first tooth; computing it again would draw another random
      // height and leave a gap.
      const auto next = i == count && subpath.closed ? first : at(i);
      if (zigzag.isSmooth) {
        // The controls lie half a step from their teeth along the outline's direction, which makes
        // the tips round.
        result.curveTo(rounded(last.first + last.second), rounded(next.first - next.second),
                       rounded(next.first));
      } else {
        result.lineTo(rounded(next.first));
      }
      last = next;
    }
    if (subpath.closed) result.close();
  }
  return result;
}

}  // namespace geometry
