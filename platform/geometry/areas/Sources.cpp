/*
 * Turns shapes into closed polygons that have points in common where their outlines touch. Nodes
 * that nearly coincide are first drawn together, then each segment learns which other nodes it
 * passes, and only then is it flattened between them. Stretches of curve that match take the same
 * inner points, so that a shared border gives the same edges on both sides. The constructor's
 * order is fixed: contacts are found on the collected segments, and flattening needs both.
 */
#include "geometry/areas/Sources.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <unordered_map>

#include "base/Threads.h"
#include "geometry/Flatten.h"
#include "geometry/Subpaths.h"

namespace geometry::areas {

namespace {

std::uint64_t keyOf(Point p) {
  // A negative y must pass through 32 bits, or its sign would fill the half that holds x.
  return std::uint64_t(std::uint32_t(p.x)) << 32 | std::uint32_t(p.y);
}

/// Scatters neighbouring places over the table.
struct Scatter {
  std::size_t operator()(std::uint64_t key) const {
    key = (key ^ key >> 31) * 0x9E3779B97F4A7C15ull;
    return key ^ key >> 32;
  }
};

/// Gives nodes that nearly coincide one place: that of the first.
class NodeGrid {
 public:
  explicit NodeGrid(std::size_t expected) { cells_.reserve(expected * 2); }

  // A place stays where its first node was, so a row of near nodes cannot make it drift: a node
  // out of its reach begins a new one. Reach is measured along each axis.
  Point snapped(Point p) {
    constexpr int reach = int(closeness);
    const Point cell = cellOf(p);
    // Only cells that begin within reach can hold a neighbour.
    for (int x = cellOf({clampedSum(p.x, -reach), 0}).x; x <= cellOf({clampedSum(p.x, reach), 0}).x;
         ++x) {
      for (int y = cellOf({0, clampedSum(p.y, -reach)}).y;
           y <= cellOf({0, clampedSum(p.y, reach)}).y; ++y) {
        const auto [first, last] = cells_.equal_range(keyOf({x, y}));
        for (auto i = first; i != last; ++i) {
          const Point q = i->second;
          if (std::abs(double(q.x) - p.x) <= reach && std::abs(double(q.y) - p.y) <= reach) {
            return q;
          }
        }
      }
    }
    cells_.emplace(keyOf(cell), p);
    return p;
  }

 private:
  // A shift rounds down, so -1 lies in cell -1; a division would put it in cell 0 and make that
  // one nearly twice as wide.
  static Point cellOf(Point p) { return {p.x >> 4, p.y >> 4}; }
  static std::int32_t clampedSum(std::int32_t a, int b) { return toUnit(double(a) + b); }

  std::unordered_multimap<std::uint64_t, Point, Scatter> cells_;
};

struct Passing {
  double t = 0;
  double distance = 0;
};

/// Where the segment passes a point that lies within `closeness` of it.
std::optional<Passing> passing(const Segment& s, RealPoint p) {
  if (!s.hull().grown(closeness).contains(p)) return std::nullopt;
  // A stretch for which one step is enough is taken as its chord. Others are halved, and a half
  // whose hull is too far away drops out at once.
  if (stepsFor(s, 0.5) == 1) {
    const RealPoint along = s.end - s.start;
    const double square = dot(along, along);
    const double t = square > 0 ? std::clamp(dot(p - s.start, along) / square, 0.0, 1.0) : 0;
    const double distance = length(s.start + along * t - p);
    if (distance > closeness) return std::nullopt;
    return Passing{t, distance};
  }
  const auto [head, tail] = s.split(0.5);
  const auto early = passing(head, p), late = passing(tail, p);
  if (early && (!late || early->distance <= late->distance)) {
    // The t of a half counts for half: 0.5 in the tail is 0.75 of the whole.
    return Passing{early->t / 2, early->distance};
  }
  if (late) return Passing{0.5 + late->t / 2, late->distance};
  return std::nullopt;
}

}  // namespace

Sources::Sources(std::span<const Path> shapes, double tolerance)
    : tolerance_(tolerance), polygons_(shapes.size()) {
  collect(shapes);
  std::vector<Box> hulls;
  hulls.reserve(segments_.size());
  for (const Segment& s : segments_) hulls.push_back(s.hull());
  tree_ = BoxTree(std::move(hulls));
  flatten(findContacts());
}

void Sources::collect(std::span<const Path> shapes) {
  std::size_t count = 0;
  for (const Path& shape : shapes) count += shape.points.size();
  segments_.reserve(count);
  NodeGrid grid(count);

  for (std::size_t i = 0; i < shapes.size(); ++i) {
    const Path& shape = shapes[i];
    Outline outline{i, segments_.size(), 0};
    const auto add = [&](Segment s) {
      // A later segment starts at the end of the one before, so snapping leaves no gaps.
      s.start = segments_.size() == outline.first ? RealPoint(grid.snapped(rounded(s.start)))
                                                  : segments_.back().end;
      s.end = grid.snapped(rounded(s.end));
      const Box hull = s.hull();
      // A loop starts and ends in one node too, so only one of small extent is dropped.
      const bool isPoint = s.start == s.end && hull.right - hull.left <= closeness &&
                           hull.top - hull.bottom <= closeness;
      if (!isPoint) segments_.push_back(s.isLine ? Segment::line(s.start, s.end) : s);
    };
    SegmentWalk walk(shape);
    for (const Subpath& subpath : subpathsOf(shape)) {
      for (; !(walk == SegmentWalk::End{}) && (*walk).last() <= subpath.last; ++walk) {
        add((*walk).segment());
      }
      const RealPoint first = shape.points[subpath.first];
      // An open subpath gets a closing line, as filling would have it, so that its last end is
      // also a start.
      if (segments_.size() > outline.first &&
          segments_.back().end != segments_[outline.first].start) {
        add(Segment::line(segments_.back().end, first));
      }
      outline.last = segments_.size();
      // The number of outlines so far is the index that this one is about to get, so this must
      // come before push_back.
      outlineOf_.resize(segments_.size(), outlines_.size());
      if (outline.last > outline.first) outlines_.push_back(outline);
      outline.first = outline.last;
    }
  }
}

std::vector<std::vector<Sources::Contact>> Sources::findContacts() const {
  std::vector<Point> nodes;
  nodes.reserve(segments_.size());
  // Starts are enough, since the outlines are closed.
  for (const Segment& s : segments_) nodes.push_back(rounded(s.start));
  std::sort(nodes.begin(), nodes.end(), [](Point a, Point b) { return keyOf(a) < keyOf(b); });
  nodes.erase(std::unique(nodes.begin(), nodes.end()), nodes.end());
  std::vector<Box> places;
  places.reserve(nodes.size());
  for (const Point p : nodes) places.emplace_back(p.x, p.y, p.x, p.y);
  const BoxTree tree(std::move(places));

  std::vector<std::vector<Contact>> contacts(segments_.size());
  constexpr std::size_t portion = 256;
  // Each part writes only the lists of its own segments, so they need no lock. 600 segments make 3
  // parts.
  parallelFor((segments_.size() + portion - 1) / portion, [&](std::size_t part) {
    const std::size_t last = std::min(segments_.size(), (part + 1) * portion);
    for (std::size_t i = part * portion; i < last; ++i) {
      const Segment& s = segments_[i];
      tree.visit(s.hull().grown(closeness), [&](std::size_t n) {
        const RealPoint node = nodes[n];
        if (node == s.start || node == s.end) return;
        if (const auto place = passing(s, node); place && place->t > 0 && place->t < 1) {
          contacts[i].push_back({place->t, nodes[n]});
        }
      });
      // Flattening goes from one contact to the next and needs them by rising t.
      std::sort(contacts[i].begin(), contacts[i].end(),
                [](const Contact& a, const Contact& b) { return a.t < b.t; });
    }
  });
  return contacts;
}

void Sources::flatten(const std::vector<std::vector<Contact>>& contacts) {
  // Flattened curves by their ends, to be used again by equal ones.
  struct Piece {
    Segment curve;
    std::vector<Point> points;
  };
  std::unordered_multimap<std::uint64_t, Piece, Scatter> pieces;
  pieces.reserve(segments_.size());

  const auto appendCurve = [&](const Segment& curve, ClipperLib::Path& polygon) {
    // The sum is the same for either direction. Other ends can have it too, which the comparison
    // of places sorts out.
    const std::uint64_t ends = keyOf(rounded(curve.start)) + keyOf(rounded(curve.end));
    const auto [first, last] = pieces.equal_range(ends);
    for (auto i = first; i != last; ++i) {
      const Segment& known = i->second.curve;
      // What was made of parts of a curve runs along it, but not everywhere at the same speed.
      const auto follows = [&](bool backwards) {
        constexpr double reach = closeness + 2;
        return std::ranges::all_of(
            std::initializer_list<double>{0, 0.25, 0.5, 0.75, 1}, [&](double t) {
              const RealPoint place = curve.at(t);
              const double other = backwards ? 1 - t : t;
              if (length(place - known.at(other)) <= reach) return true;
              const Segment::Nearest nearest = known.nearest(place);
              // The limit on the parameter refuses a known curve that comes near this place only
              // at quite another stretch.
              return nearest.squaredDistance <= reach * reach && std::abs(nearest.t - other) < 0.2;
            });
      };
      const std::vector<Point>& points = i->second.points;
      if (follows(false)) {
        for (const Point p : points) polygon.emplace_back(p.x, p.y);
        return;
      }
      if (follows(true)) {
        for (auto p = points.rbegin(); p != points.rend(); ++p) polygon.emplace_back(p->x, p->y);
        return;
      }
    }
    Piece piece{curve, {}};
    const int steps = stepsFor(curve, tolerance_);
    // Only inner points are kept, as the ends come from the nodes: 4 steps give those at 1/4, 1/2
    // and 3/4.
    for (int k = 1; k < steps; ++k) {
      const Point p = rounded(curve.at(double(k) / steps));
      piece.points.push_back(p);
      polygon.emplace_back(p.x, p.y);
    }
    pieces.emplace(ends, std::move(piece));
  };

  for (const Outline& outline : outlines_) {
    ClipperLib::Path polygon;
    for (std::size_t i = outline.first; i < outline.last; ++i) {
      const Segment& s = segments_[i];
      Point node = rounded(s.start);
      double from = 0;
      const auto append = [&](double to, Point next) {
        // Writes the node that a piece starts from and not its end, which the next piece writes;
        // the outline's last end is the polygon's first point.
        polygon.emplace_back(node.x, node.y);
        if (!s.isLine) {
          Segment piece = s.part(from, to);
          // The cut can lie a little away from the node it was made for, so the piece's ends are
          // moved onto the nodes.
          piece.start = node;
          piece.end = next;
          appendCurve(piece, polygon);
        }
        node = next;
        from = to;
      };
      for (const Contact& contact : contacts[i]) append(contact.t, contact.node);
      append(1, rounded(s.end));
    }
    polygons_[outline.shape].push_back(std::move(polygon));
  }
}

}  // namespace geometry::areas
