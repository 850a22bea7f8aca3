#include "document/ShownBody.h"

#include <algorithm>
#include <array>
#include <bit>
#include <optional>

#include "base/Directions.h"
#include "document/MeasuringPlane.h"
#include "document/Standing.h"
#include "document/snapping/Rims.h"
#include "geometry/BoxTree.h"
#include "geometry/Segment.h"

namespace document {

namespace {

/// One bit for each axis of the projection.
using Axes = unsigned;
constexpr Axes allAxes = 0b111;

/// As it is seen on the plane.
struct Edge {
  RealPoint start, end;
  /// Along an axis of the plane.
  bool staysThere = false;
  Axes along = 0;
  /// To which it stands at a right angle.
  Axes across = 0;
  /// The same number for all that were drawn one after the other.
  int outline = 0;
};

/// So far apart edges still meet.
constexpr double near = unitsPerMillimetre / 20.0;

/// Where edges meet. Only those are looked at that somebody asks for.
class Edges {
 public:
  explicit Edges(std::vector<Edge> edges) : all_(std::move(edges)), groups_(all_.size()) {
    std::vector<geometry::Box> boxes;
    const auto add = [&](std::size_t edge, RealPoint start, RealPoint end) {
      edges_.push_back(edge);
      geometry::Box& box = boxes.emplace_back();
      box.include(start);
      box.include(end);
    };
    for (std::size_t i = 0; i < all_.size(); ++i) {
      const Edge& edge = all_[i];
      // Of all others only the ends count. Thousands of hatchings would have large boxes.
      add(i, edge.start, edge.staysThere ? edge.end : edge.start);
      if (!edge.staysThere) add(i, edge.end, edge.end);
    }
    tree_ = geometry::BoxTree(std::move(boxes));
  }

  /// Whether an edge leads out of the plane and not only across it. At the end of one no lines
  /// along the plane arrive that have come from its start, as they do at those of a brace or a
  /// hatching. And an outline that was turned by 45 degrees has sides square to each other.
  bool leadsOut(const Edge& edge) {
    if (edge.staysThere || !edge.along) return false;
    std::vector<std::size_t> fromStart;
    bool isAcross = false;
    visitAt(edge.start, [&](std::size_t i) {
      isAcross |= endsAt(all_[i], edge.start) && (all_[i].across & edge.along);
      if (all_[i].staysThere) fromStart.push_back(groupOf(i));
    });
    visitAt(edge.end, [&](std::size_t i) {
      isAcross |= endsAt(all_[i], edge.end) && (all_[i].across & edge.along);
      isAcross |= all_[i].staysThere && std::ranges::count(fromStart, groupOf(i)) > 0;
    });
    return !isAcross;
  }
  /// Along which axes edges of a body lead from there.
  Axes axesAt(RealPoint corner) {
    Axes found = 0;
    visitAt(corner, [&](std::size_t i) {
      const Edge& edge = all_[i];
      if (endsAt(edge, corner) && (edge.staysThere || leadsOut(edge))) found |= edge.along;
    });
    return found;
  }
  const std::vector<Edge>& all() const { return all_; }

 private:
  static bool endsAt(const Edge& edge, RealPoint place) {
    return std::min(length(edge.start - place), length(edge.end - place)) <= near;
  }
  template <class Visit>
  void visitIn(const geometry::Box& area, Visit visit) const {
    tree_.visit(area.grown(near), [&](std::size_t box) { visit(edges_[box]); });
  }
  template <class Visit>
  void visitAt(RealPoint place, Visit visit) const {
    visitIn({place.x, place.y, place.x, place.y}, visit);
  }
  /// Of all that stay on the plane and are joined. Where four meet, corners of two outlines may
  /// only be seen in one place, as in a cube with its hidden edges.
  std::size_t groupOf(std::size_t first) {
    if (groups_[first]) return groups_[first];
    std::vector<std::size_t> open{first};
    groups_[first] = ++lastGroup_;
    const auto joinAt = [&](RealPoint place, int outline) {
      std::vector<std::size_t> joined;
      visitAt(place, [&](std::size_t i) {
        if (all_[i].staysThere) joined.push_back(i);
      });
      for (const std::size_t i : joined) {
        if (groups_[i] || (joined.size() > 3 && all_[i].outline != outline)) continue;
        groups_[i] = lastGroup_;
        open.push_back(i);
      }
    };
    while (!open.empty()) {
      const Edge edge = all_[open.back()];
      open.pop_back();
      geometry::Box box;
      for (const RealPoint end : {edge.start, edge.end}) {
        box.include(end);
        joinAt(end, edge.outline);
      }
      visitIn(box, [&](std::size_t i) {
        if (groups_[i] || !all_[i].staysThere) return;
        for (const RealPoint end : {all_[i].start, all_[i].end})
          if (box.grown(near).contains(end)) joinAt(end, edge.outline);
      });
    }
    return groups_[first];
  }

  std::vector<Edge> all_;
  geometry::BoxTree tree_;
  /// For each box in the tree.
  std::vector<std::size_t> edges_;
  std::vector<std::size_t> groups_;
  std::size_t lastGroup_ = 0;
};

/// Round parts have no corners. But most of their curves are circles on other planes, and a side
/// that touches one leads out of its plane.
bool showRoundBody(const std::vector<geometry::Segment>& curves,
                   const std::vector<geometry::Segment>& sides, const CDrawingProfile& profile,
                   const Matrix& plane) {
  if (sides.empty()) return false;
  struct Plane {
    Matrix toFlat;
    RealPoint out;
  };
  std::vector<Plane> others;
  for (const EDrawingPlane each : slantingPlanes)
    if (const Matrix other = profile.matrixOf(each); other != plane && !isTurned(other, {}))
      others.push_back({other.inverted(), wayOutOf(other, profile)});

  struct Circle {
    const geometry::Segment* arc;
    RealPoint out;
  };
  std::vector<Circle> circles;
  std::vector<geometry::Box> boxes;
  double onOthers = 0, elsewhere = 0;
  for (const geometry::Segment& curve : curves) {
    const auto rim = rimOf(curve);
    const auto lies = std::ranges::find_if(
        others, [&](const Plane& other) { return rim && rim->isCircleIn(other.toFlat); });
    (lies == others.end() ? elsewhere : onOthers) += length(curve.end - curve.start);
    if (lies == others.end()) continue;
    circles.push_back({&curve, lies->out});
    boxes.push_back(curve.hull().grown(near));
  }
  if (onOthers <= elsewhere) return false;

  const geometry::BoxTree tree(std::move(boxes));
  const auto touchesOne = [&](RealPoint end, RealPoint way) {
    bool touches = false;
    tree.visit({end.x, end.y, end.x, end.y}, [&](std::size_t i) {
      const auto& [arc, out] = circles[i];
      if (touches || !isAlong(way, out)) return;
      const auto there = arc->nearest(end);
      constexpr double askew = 0.05;
      touches = length(there.point - end) <= near &&
                std::abs(cross(arc->tangent(there.t), way)) <= askew * length(way);
    });
    return touches;
  };
  return std::ranges::any_of(sides, [&](const geometry::Segment& side) {
    const RealPoint way = side.end - side.start;
    return touchesOne(side.start, way) || touchesOne(side.end, way);
  });
}

}  // namespace

/// They do if most of those that leave the axes of the plane run along another axis of the
/// projection. Corners that are cut off do so, too: but only at the corners of a body do lines
/// along all three axes meet. On the page many things run that way by themselves.
bool showBody(const std::vector<const Node*>& lines, const CDrawingProfile& profile,
              const Matrix& plane, const Matrix& onPage) {
  const Matrix toFlat = plane.inverted();
  const auto axesAlong = [axes = profile.axes()](RealPoint way) {
    Axes found = 0;
    for (std::size_t i = 0; i < axes.size(); ++i) found |= Axes(isAlong(way, axes[i])) << i;
    return found;
  };
  std::vector<Edge> edges;
  double alongOthers = 0, askew = 0;
  Axes found = 0;
  int outline = 0;
  std::vector<geometry::Segment> curves, sides;
  for (const Node* const line : lines) {
    if (!line->path) continue;
    std::optional<RealPoint> last;
    const Matrix toPage = then(line->transformation, onPage);
    for (const geometry::SegmentPlace side : segmentsOf(*line->path)) {
      const geometry::Segment seen = side.segment().mapped(toPage);
      if (!seen.isLine) {
        curves.push_back(seen);
        continue;
      }
      const RealPoint way = seen.end - seen.start;
      if (length(way) == 0) continue;
      if (last != seen.start) ++outline;
      last = seen.end;
      const RealPoint across = plane.mapVector(turnedLeft(toFlat.mapVector(way)));
      edges.push_back({toFlat.map(seen.start), toFlat.map(seen.end), runsAlongAxes(way, plane),
                       axesAlong(way), axesAlong(across), outline});
      found |= edges.back().along;
      if (edges.back().along) sides.push_back(seen);
      if (!edges.back().staysThere) (edges.back().along ? alongOthers : askew) += length(way);
    }
  }
  if (showRoundBody(curves, sides, profile, plane)) return true;
  if (alongOthers <= askew) return false;

  const bool meetsOthers = found == allAxes || plane.isIdentity();
  if (meetsOthers && std::has_single_bit(found)) return false;
  Edges all(std::move(edges));
  int leadingOut = 0;
  return std::ranges::any_of(all.all(), [&](const Edge& edge) {
    if (!all.leadsOut(edge)) return false;
    if (!meetsOthers) return ++leadingOut == 2;
    return all.axesAt(edge.start) == found || all.axesAt(edge.end) == found;
  });
}

}  // namespace document
