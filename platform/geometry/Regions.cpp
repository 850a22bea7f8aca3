#include "geometry/Regions.h"

#include <algorithm>
#include <map>
#include <numbers>
#include <optional>

#include "geometry/BoxTree.h"
#include "geometry/Crossings.h"
#include "geometry/Hits.h"
#include "geometry/Subpaths.h"

namespace geometry {

namespace {

/// Places closer together than this are one.
constexpr double closeness = 2;

/// A part of a line between two places where lines meet.
struct Edge {
  Segment curve;
  std::size_t ends[2] = {};
  /// The segment that it is from, and between which parameters.
  std::size_t source = 0;
  double from = 0;
  double to = 1;
};

/// An edge walked one way: even ones forwards, odd ones backwards.
using Side = std::size_t;
constexpr Side none = SIZE_MAX;

/// Lines cut at all their crossings, with each edge knowing its neighbours.
class Net {
 public:
  Net(std::span<const Path> outlines, double gap) {
    for (const Path& outline : outlines) {
      for (const SegmentPlace place : segmentsOf(outline)) {
        const Segment s = place.segment();
        if (s.isLine && s.start == s.end) continue;
        segments_.push_back(s);
      }
    }
    if (gap > 0) bridgeGaps(outlines, gap);
    cut();
    dropDeadEnds();
    sortAround();
  }

  /// The border of each region and each island, with the region on its left.
  std::vector<std::vector<Side>> borders() const {
    std::vector<std::vector<Side>> borders;
    std::vector<bool> walked(2 * edges_.size());
    for (Side first = 0; first < walked.size(); ++first) {
      if (walked[first] || next_[first] == none) continue;
      borders.emplace_back();
      for (Side side = first; !walked[side]; side = next_[side]) {
        walked[side] = true;
        borders.back().push_back(side);
      }
    }
    return borders;
  }

  Path pathOf(const std::vector<Side>& border) const {
    // Begin where another line is followed, so that none is cut in two.
    std::size_t first = 0;
    while (first < border.size() &&
           goesOn(border[(first + border.size() - 1) % border.size()], border[first])) {
      ++first;
    }
    if (first == border.size()) first = 0;
    Path path;
    path.moveTo(rounded(curve(border[first]).start));
    for (std::size_t i = 0; i < border.size();) {
      const Side side = border[(first + i) % border.size()];
      const Edge& begin = edges_[side / 2];
      Side last = side;
      while (++i < border.size() && goesOn(last, border[(first + i) % border.size()])) {
        last = border[(first + i) % border.size()];
      }
      const Edge& end = edges_[last / 2];
      const bool back = side % 2;
      Segment whole =
          segments_[begin.source].part(back ? begin.to : begin.from, back ? end.from : end.to);
      whole.end = curve(last).end;
      appendSegment(path, whole);
    }
    path.close();
    return path;
  }

 private:
  Segment curve(Side side) const {
    const Segment& s = edges_[side / 2].curve;
    return side % 2 ? s.reversed() : s;
  }
  std::size_t startOf(Side side) const { return edges_[side / 2].ends[side % 2]; }

  /// Both are parts of one segment, one behind the other.
  bool goesOn(Side a, Side b) const {
    const Edge &before = edges_[a / 2], &behind = edges_[b / 2];
    if (a == b || before.source != behind.source || a % 2 != b % 2) return false;
    return a % 2 ? before.from == behind.to : before.to == behind.from;
  }

  void bridgeGaps(std::span<const Path> outlines, double gap) {
    std::vector<Segment> bridges;
    for (const Path& outline : outlines) {
      for (std::size_t i = 0; i < outline.points.size(); ++i) {
        if (!isOpenEnd(outline, i)) continue;
        const RealPoint end = outline.points[i];
        std::optional<Segment::Nearest> nearest;
        for (const Segment& s : segments_) {
          if (s.start == end || s.end == end || !s.hull().grown(gap).contains(end)) continue;
          const Segment::Nearest found = s.nearest(end);
          if (!nearest || found.squaredDistance < nearest->squaredDistance) nearest = found;
        }
        if (nearest && nearest->squaredDistance <= gap * gap && nearest->squaredDistance > 1) {
          bridges.push_back(Segment::line(end, RealPoint(rounded(nearest->point))));
        }
      }
    }
    segments_.insert(segments_.end(), bridges.begin(), bridges.end());
  }

  void cut() {
    std::vector<Box> hulls;
    for (const Segment& s : segments_) hulls.push_back(s.hull());
    const BoxTree tree(hulls);
    std::vector<std::vector<double>> cuts(segments_.size());
    for (std::size_t i = 0; i < segments_.size(); ++i) {
      if (const auto loop = selfCrossing(segments_[i])) {
        cuts[i].insert(cuts[i].end(), {loop->t, loop->u});
      }
      tree.visit(hulls[i].grown(closeness), [&](std::size_t k) {
        if (k <= i) return;
        for (const Crossing& crossing : crossings(segments_[i], segments_[k])) {
          cuts[i].push_back(crossing.t);
          cuts[k].push_back(crossing.u);
        }
      });
    }
    for (std::size_t i = 0; i < segments_.size(); ++i) {
      cuts[i].push_back(1);
      std::ranges::sort(cuts[i]);
      double from = 0;
      for (const double to : cuts[i]) {
        if (addEdge(i, from, to)) from = to;
      }
    }
  }

  /// False when the part is no more than a point.
  bool addEdge(std::size_t source, double from, double to) {
    Edge edge{segments_[source].part(from, to), {}, source, from, to};
    const Box hull = edge.curve.hull();
    if (std::max(hull.right - hull.left, hull.top - hull.bottom) <= closeness) return false;
    for (const int end : {0, 1}) {
      RealPoint& place = end ? edge.curve.end : edge.curve.start;
      edge.ends[end] = nodeAt(place);
      place = nodes_[edge.ends[end]];
    }
    // Where lines run along each other one of them is enough.
    const RealPoint middle = edge.curve.at(0.5);
    for (const std::size_t i : edgesAt_[edge.ends[0]]) {
      const Edge& other = edges_[i];
      const bool sameEnds = std::ranges::is_permutation(other.ends, edge.ends);
      if (sameEnds && other.curve.nearest(middle).squaredDistance <= closeness * closeness) {
        return true;
      }
    }
    for (const std::size_t node : edge.ends) edgesAt_[node].push_back(edges_.size());
    edges_.push_back(edge);
    return true;
  }

  std::size_t nodeAt(RealPoint place) {
    const auto cellOf = [](double x) { return std::int64_t(std::floor(x / (2 * closeness))); };
    const std::int64_t x = cellOf(place.x), y = cellOf(place.y);
    for (std::int64_t i = x - 1; i <= x + 1; ++i) {
      for (std::int64_t k = y - 1; k <= y + 1; ++k) {
        const auto found = cells_.find({i, k});
        if (found == cells_.end()) continue;
        if (length(nodes_[found->second] - place) <= closeness) return found->second;
      }
    }
    cells_[{x, y}] = nodes_.size();
    nodes_.push_back(place);
    edgesAt_.emplace_back();
    return nodes_.size() - 1;
  }

  /// What hangs loose encloses nothing.
  void dropDeadEnds() {
    dropped_.resize(edges_.size());
    std::vector<std::size_t> open;
    for (std::size_t i = 0; i < nodes_.size(); ++i) open.push_back(i);
    while (!open.empty()) {
      const std::size_t node = open.back();
      open.pop_back();
      if (edgesAt_[node].size() != 1) continue;
      const std::size_t edge = edgesAt_[node].front();
      dropped_[edge] = true;
      for (const std::size_t end : edges_[edge].ends) {
        std::erase(edgesAt_[end], edge);
        open.push_back(end);
      }
    }
  }

  /// Finds for each side the one that keeps the same region on its left: the next one clockwise
  /// among those that leave the place where it arrives.
  void sortAround() {
    next_.assign(2 * edges_.size(), none);
    std::vector<std::vector<Side>> leaving(nodes_.size());
    for (Side side = 0; side < next_.size(); ++side) {
      if (!dropped_[side / 2]) leaving[startOf(side)].push_back(side);
    }
    for (std::vector<Side>& sides : leaving) {
      std::vector<std::pair<double, double>> ways;
      for (const Side side : sides) ways.push_back(wayOf(curve(side)));
      std::vector<std::size_t> order(sides.size());
      for (std::size_t i = 0; i < order.size(); ++i) order[i] = i;
      std::ranges::sort(order, [&](std::size_t a, std::size_t b) {
        const double turn = ways[a].first - ways[b].first;
        return std::abs(turn) > 1e-4 ? turn < 0 : ways[a].second < ways[b].second;
      });
      for (std::size_t i = 0; i < order.size(); ++i) {
        // Its other side is the one that arrives here.
        next_[sides[order[(i + 1) % order.size()]] ^ 1] = sides[order[i]];
      }
    }
  }

  /// The angle at which a curve leaves, and how it turns then: what tells tangent ones apart.
  static std::pair<double, double> wayOf(const Segment& s) {
    const RealPoint way = s.tangent(0);
    const double reach = 0.02;
    const RealPoint ahead = s.at(reach) - s.start;
    const double distance = dot(ahead, ahead);
    return {std::atan2(way.y, way.x), distance > 0 ? cross(way, ahead) / distance : 0};
  }

  std::vector<Segment> segments_;
  std::vector<Edge> edges_;
  std::vector<bool> dropped_;
  std::vector<RealPoint> nodes_;
  std::vector<std::vector<std::size_t>> edgesAt_;
  std::map<std::pair<std::int64_t, std::int64_t>, std::size_t> cells_;
  std::vector<Side> next_;
};

/// Greater than 0 for a border that runs counter-clockwise.
double areaOf(const Path& border) {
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

}  // namespace

Path regionAround(std::span<const Path> outlines, Point place, double gap) {
  const Net net(outlines, gap);
  struct Border {
    Path path;
    double area = 0;
  };
  std::vector<Border> regions, islands;
  for (const std::vector<Side>& sides : net.borders()) {
    Border border{net.pathOf(sides), 0};
    border.area = areaOf(border.path);
    (border.area > 0 ? regions : islands).push_back(std::move(border));
  }
  // The smallest border around a place is that of its region.
  std::ranges::sort(regions, {}, &Border::area);
  const auto regionOf = [&](RealPoint p, double atLeast) {
    return std::ranges::find_if(regions, [&](const Border& region) {
      return region.area > atLeast && isInFill(region.path, p);
    });
  };
  const auto region = regionOf(place, 0);
  if (region == regions.end()) return {};
  Path result = region->path;
  for (const Border& island : islands) {
    if (isInFill(island.path, place)) continue;
    if (regionOf(island.path.points.front(), -island.area) == region) result.append(island.path);
  }
  return result;
}

}  // namespace geometry
