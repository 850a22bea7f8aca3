#include "geometry/Regions.h"

#include <algorithm>
#include <optional>
#include <unordered_map>
#include <unordered_set>

#include "geometry/Bounds.h"
#include "geometry/Crossings.h"
#include "geometry/Hits.h"
#include "geometry/LineNet.h"

namespace geometry {

double areaOf(const Path& border) {
  if (border.isEmpty()) return 0;
  double area = 0;
  const RealPoint origin = border.points.front();
  for (const SegmentPlace place : segmentsOf(border)) {
    const Segment s = place.segment();
    const int steps = s.isLine ? 1 : 16;
    for (int i = 0; i < steps; ++i) {
      area += cross(s.at(double(i) / steps) - origin, s.at(double(i + 1) / steps) - origin) / 2;
    }
  }
  return area;
}

namespace {

using Side = LineNet::Side;
using Border = std::vector<Side>;

/// Far enough from a line not to see it again.
constexpr double beside = 5;

/// What one finds on a walk along the border of a region.
struct Walk {
  std::vector<Side> sides;
  /// It passes loose lines there and back, and some places twice: what is left of it are borders
  /// that do neither.
  std::vector<Path> borders;

  Walk(LineNet& net, Side first) {
    Border way;
    std::unordered_map<std::size_t, std::size_t> passed;
    Side side = first;
    do {
      sides.push_back(side);
      passed[net.startOf(side)] = way.size();
      way.push_back(side);
      side = net.next(side);
      const auto before = passed.find(net.startOf(side));
      if (before == passed.end()) continue;
      const auto begin = way.begin() + static_cast<std::ptrdiff_t>(before->second);
      const Border loop(begin, way.end());
      for (const Side each : loop) passed.erase(net.startOf(each));
      way.erase(begin, way.end());
      const bool isLoose = loop.size() == 2 && loop[0] == LineNet::opposite(loop[1]);
      if (!isLoose) borders.push_back(net.pathOf(loop));
    } while (side != first);
  }

  /// How far it comes to the left at a height.
  double leftmostAt(const LineNet& net, double y, double x) const {
    for (const Side side : sides) {
      const Segment curve = net.curveOf(side);
      if (curve.hull().left > x) continue;
      for (const Crossing& crossing : crossingsWithLine(curve, {x, y}, {x + 1000, y}))
        x = std::min(x, crossing.point.x);
    }
    return x;
  }
};

/// The border that encloses the place. What the way to it meets first are islands, and so is what
/// touches it from inside.
std::optional<Path> outerBorder(LineNet& net, Point place, std::unordered_set<Side>& known,
                                Path& islands) {
  std::optional<Path> outer;
  // Beside the grid of whole numbers, on which corners lie.
  RealPoint eye{double(place.x), place.y + 0.317};
  while (!outer) {
    const auto sight = net.leftOf(eye);
    if (!sight || known.contains(sight->side)) break;
    const Walk walk(net, sight->side);
    known.insert(walk.sides.begin(), walk.sides.end());
    for (const Path& border : walk.borders) {
      if (areaOf(border) > 0 && isInFill(border, place)) {
        outer = border;
      } else {
        islands.append(border);
      }
    }
    eye.x = walk.leftmostAt(net, eye.y, sight->x) - beside;
  }
  return outer;
}

}  // namespace

Path regionAround(std::span<const Path> outlines, Point place, double gap) {
  LineNet net(outlines, gap);
  /// Sides that look into the region.
  std::unordered_set<Side> known;
  Path islands;
  const auto outer = outerBorder(net, place, known, islands);
  if (!outer) return {};
  const Box area = bounds(*outer);
  const double whole = areaOf(*outer) * (1 - 1e-9);
  // From the left, so that whatever stands beside an island on that side is known already.
  for (const LineNet::Outermost& each : net.outermostIn(area)) {
    const auto side = net.leftSideOf(each);
    if (!side || known.contains(*side)) continue;
    const auto seen = net.leftOf(each.place - RealPoint{beside, 0}, area.left - beside);
    if (!seen || !known.contains(seen->side)) continue;
    const Walk island(net, *side);
    // Not what lies in an island, nor the outside of all.
    if (std::ranges::any_of(island.borders, [&](const Path& border) {
          const double size = areaOf(border);
          return size > 0 || -size >= whole;
        })) {
      continue;
    }
    known.insert(island.sides.begin(), island.sides.end());
    for (const Path& border : island.borders) islands.append(border);
  }
  Path result = *outer;
  result.append(islands);
  return result;
}

}  // namespace geometry
