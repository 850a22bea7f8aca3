#include "geometry/Areas.h"

#include <algorithm>
#include <numeric>

#include "base/Threads.h"
#include "geometry/Crossings.h"
#include "geometry/Hits.h"
#include "geometry/Nodes.h"
#include "geometry/Ruler.h"
#include "geometry/Subpaths.h"
#include "geometry/areas/Clip.h"
#include "geometry/areas/Trace.h"

namespace geometry {

namespace {

using areas::Sources;
using ClipperLib::Paths;

/// How far flattened curves may stray. Crossings are found again on the curves themselves.
constexpr double flatness = 10;

ClipperLib::PolyFillType clipperRule(FillRule rule) {
  return rule == FillRule::evenOdd ? ClipperLib::pftEvenOdd : ClipperLib::pftNonZero;
}

/// Lines have no area: the open subpaths are cut where they cross the area's border, and the parts
/// on one side of it are kept.
void appendCutLines(const Path& shape, const Path& area, FillRule rule, bool inside, Path& result) {
  for (const Subpath& subpath : subpathsOf(shape)) {
    if (subpath.closed) continue;
    const Path line = extracted(shape, subpath);
    const Ruler ruler(line);
    std::vector<double> cuts;
    for (const PathCrossing& crossing : crossings(line, area)) {
      cuts.push_back(ruler.distanceOf(crossing.last, crossing.t));
    }
    bool goesOn = false;
    for (const Path& part : cutAt(line, std::move(cuts))) {
      const Ruler partRuler(part);
      const RealPoint middle = partRuler.at(partRuler.length() / 2).point;
      // What runs along the border belongs to the area.
      const bool isInside = isInFill(area, middle, rule) || nearestPlace(area, middle, 1);
      if (isInside != inside) {
        goesOn = false;
        continue;
      }
      if (!goesOn) result.moveTo(part.points.front());
      for (const SegmentPlace place : segmentsOf(part)) appendSegment(result, place.segment());
      goesOn = true;
    }
  }
}

Path combined(ClipperLib::ClipType operation, const Path& a, const Path& b, FillRule rule) {
  const Path shapes[] = {a, b};
  const Sources sources(shapes, flatness);
  Path result;
  trace(areas::clip(operation, sources.polygons(0), sources.polygons(1), clipperRule(rule)),
        sources, result);
  return result;
}

/// Welds shapes with their neighbours first, then the results: that is far quicker than all at
/// once, and different regions don't wait for each other.
class Welder {
 public:
  Welder(const Sources& sources, std::size_t count, FillRule rule)
      : sources_(sources), rule_(rule), order_(count), places_(count) {
    std::iota(order_.begin(), order_.end(), std::size_t(0));
    for (std::size_t i = 0; i < count; ++i) {
      Box box;
      for (const auto& polygon : sources.polygons(i)) {
        for (const auto p : polygon) box.include({double(p.X), double(p.Y)});
      }
      places_[i] = {box.left + box.right, box.bottom + box.top};
    }
  }

  Paths weld() {
    // As many regions as keep all threads busy, each welded by one of them.
    int levels = 0;
    while ((std::size_t(1) << levels) < 4 * workerCount() && (order_.size() >> levels) > 16) {
      ++levels;
    }
    std::vector<std::size_t> borders{0, order_.size()};
    for (int level = 0; level < levels; ++level) {
      std::vector<std::size_t> finer{0};
      for (std::size_t i = 1; i < borders.size(); ++i) {
        finer.push_back(part(borders[i - 1], borders[i]));
        finer.push_back(borders[i]);
      }
      borders = std::move(finer);
    }
    std::vector<Paths> regions(borders.size() - 1);
    parallelFor(regions.size(),
                [&](std::size_t i) { regions[i] = weld(borders[i], borders[i + 1]); });
    while (regions.size() > 1) {
      std::vector<Paths> larger(regions.size() / 2);
      parallelFor(larger.size(), [&](std::size_t i) {
        larger[i] = united(regions[2 * i], regions[2 * i + 1], FillRule::nonZero);
      });
      regions = std::move(larger);
    }
    return std::move(regions.front());
  }

 private:
  static Paths united(const Paths& a, const Paths& b, FillRule rule) {
    return areas::clip(ClipperLib::ctUnion, a, b, clipperRule(rule));
  }

  /// Sorts a stretch into two halves by place and answers where the second begins.
  std::size_t part(std::size_t first, std::size_t last) {
    Box box;
    for (std::size_t i = first; i < last; ++i) box.include(places_[order_[i]]);
    const bool wide = box.right - box.left > box.top - box.bottom;
    const std::size_t middle = (first + last) / 2;
    std::nth_element(order_.begin() + first, order_.begin() + middle, order_.begin() + last,
                     [&](std::size_t a, std::size_t b) {
                       return wide ? places_[a].x < places_[b].x : places_[a].y < places_[b].y;
                     });
    return middle;
  }

  Paths weld(std::size_t first, std::size_t last) {
    if (last - first == 0) return {};
    if (last - first <= 2) {
      // The shapes' own rule holds for them; what comes out of it holds by either.
      const Paths none;
      return united(sources_.polygons(order_[first]),
                    last - first == 2 ? sources_.polygons(order_[first + 1]) : none, rule_);
    }
    const std::size_t middle = part(first, last);
    return united(weld(first, middle), weld(middle, last), FillRule::nonZero);
  }

  const Sources& sources_;
  FillRule rule_;
  std::vector<std::size_t> order_;
  std::vector<RealPoint> places_;
};

}  // namespace

Path weld(std::span<const Path> shapes, FillRule rule) {
  const Sources sources(shapes, flatness);
  Path result;
  trace(Welder(sources, shapes.size(), rule).weld(), sources, result);
  findJoints(result);
  return result;
}

Path intersect(const Path& shape, const Path& other, FillRule rule) {
  Path result = combined(ClipperLib::ctIntersection, subpathsThatAre(true, shape), other, rule);
  appendCutLines(shape, other, rule, true, result);
  findJoints(result);
  return result;
}

Path trim(const Path& shape, const Path& cutter, FillRule rule) {
  Path result = combined(ClipperLib::ctDifference, subpathsThatAre(true, shape), cutter, rule);
  appendCutLines(shape, cutter, rule, false, result);
  findJoints(result);
  return result;
}

Path exclude(const Path& shape, const Path& other, FillRule rule) {
  Path result = combined(ClipperLib::ctXor, shape, other, rule);
  findJoints(result);
  return result;
}

Path cleaned(const Path& shape, FillRule rule) {
  return weld({&shape, 1}, rule);
}

}  // namespace geometry
