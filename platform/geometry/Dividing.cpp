#include "geometry/Dividing.h"

#include "geometry/Ruler.h"
#include "geometry/Subpaths.h"

namespace geometry {

namespace {

std::vector<Path> dividedOne(const Path& path, bool isClosed, int count, double gap) {
  const double length = Ruler(path).length();
  const int gaps = isClosed ? count : count - 1;
  const double stretch = (length - gap * gaps) / count;
  // Rounded to whole units, shorter ones would be points.
  if (stretch < 1) return {};
  std::vector<double> cuts;
  const double first = isClosed ? gap / 2 : 0;
  for (int i = 0; i < count; ++i) {
    const double start = first + i * (stretch + gap);
    if (start > 0) cuts.push_back(start);
    if (gap > 0 && (isClosed || i + 1 < count)) cuts.push_back(start + stretch);
  }
  std::vector<Path> stretches;
  const std::vector<Path> parts = cutAt(path, std::move(cuts));
  // With gaps, every other part is one; a closed path begins with half of one.
  const std::size_t step = gap > 0 ? 2 : 1, begin = isClosed && gap > 0 ? 1 : 0;
  for (std::size_t i = begin; i < parts.size(); i += step) stretches.push_back(parts[i]);
  return stretches;
}

}  // namespace

std::vector<Path> divided(const Path& path, int count, double gap) {
  std::vector<Path> all;
  if (count < 2 || gap < 0) return all;
  for (const Subpath& subpath : subpathsOf(path)) {
    if (subpath.first == subpath.last) continue;
    // Whoever lays the ends on each other sees a closed outline, joined or not.
    const bool isClosed = subpath.closed || path.points[subpath.first] == path.points[subpath.last];
    std::vector<Path> stretches = dividedOne(extracted(path, subpath), isClosed, count, gap);
    if (stretches.empty()) return {};
    all.insert(all.end(), stretches.begin(), stretches.end());
  }
  return all;
}

}  // namespace geometry
