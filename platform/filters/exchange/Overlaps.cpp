#include "filters/exchange/Overlaps.h"

#include <algorithm>

#include "geometry/Flatten.h"

namespace filters {

namespace {

constexpr int linesLookedAlong = 32;
/// Nobody could wait until the overlaps of such a tangle are taken out.
constexpr std::size_t mostCrossings = 500;
/// In parts of the path's size.
constexpr double tolerance = 0.002;

}  // namespace

bool dependsOnFillRule(const geometry::Path& path) {
  const Rect box = path.pointBox();
  const double slack = std::max(1.0, tolerance * double(std::max(box.width(), box.height())));
  geometry::Polylines lines;
  geometry::flatten(path, {}, slack, lines);
  // Where the path crosses the line, and in which direction.
  std::vector<std::pair<double, int>> crossings;
  for (int n = 0; n < linesLookedAlong; ++n) {
    const double y = box.bottom + (n + 0.5) * double(box.height()) / linesLookedAlong;
    crossings.clear();
    for (std::size_t i = 0; i < lines.size(); ++i) {
      RealPoint from = lines[i].back();
      for (const RealPoint to : lines[i]) {
        if ((from.y < y) != (to.y < y)) {
          crossings.emplace_back(from.x + (to.x - from.x) * (y - from.y) / (to.y - from.y),
                                 from.y < y ? 1 : -1);
        }
        from = to;
      }
    }
    if (crossings.size() > mostCrossings) return false;
    std::ranges::sort(crossings);
    int winding = 0;
    for (std::size_t i = 0; i + 1 < crossings.size(); ++i) {
      winding += crossings[i].second;
      const bool isWide = crossings[i + 1].first - crossings[i].first > 2 * slack;
      if (isWide && winding != 0 && winding % 2 == 0) return true;
    }
  }
  return false;
}

}  // namespace filters
