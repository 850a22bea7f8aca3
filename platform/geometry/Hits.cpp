/*
 * Answers what a point or a rectangle meets on a path. Filling is decided by summing, over the
 * segments and the lines that close open subpaths, how often the border passes on the right of the
 * point. Touching and winding both halve a curve until its hull settles the matter or it is flat
 * enough to be treated as a line. The nearest place is sought segment by segment, within a
 * distance that shrinks at each find.
 */
#include "geometry/Hits.h"

namespace geometry {

namespace {

/// Curves are halved until they are as good as straight: a hundredth of a document unit.
constexpr double flatEnough = 0.01;

// A curve strays from its chord by at most 0.75 times the greater of these two lengths; 0.5625 is
// the square of that, which spares the root.
bool isFlat(const Segment& s) {
  const RealPoint a = s.start - s.control1 * 2 + s.control2;
  const RealPoint b = s.control1 - s.control2 * 2 + s.end;
  return s.isLine || std::max(dot(a, a), dot(b, b)) * 0.5625 <= flatEnough * flatEnough;
}

/// How often the segment passes the point on its right side: +1 upwards, -1 downwards. Each level
/// belongs to the piece above it, so that nothing is counted twice or lost at a node.
int windingAt(const Segment& s, RealPoint p) {
  const Box hull = s.hull();
  if (p.y < hull.bottom || p.y > hull.top || p.x > hull.right) return 0;
  // A segment from 0 up to 10 counts at level 0 but not at 10, where the next one takes over.
  const int across = int(p.y >= s.start.y) - int(p.y >= s.end.y);
  // The whole segment lies to the right, so its ends alone decide and no halving is needed.
  if (p.x < hull.left) return across;
  if (isFlat(s)) {
    if (across == 0) return 0;
    const double t = (p.y - s.start.y) / (s.end.y - s.start.y);
    return p.x < s.start.x + (s.end.x - s.start.x) * t ? across : 0;
  }
  const auto [head, tail] = s.split(0.5);
  return windingAt(head, p) + windingAt(tail, p);
}

bool lineTouches(RealPoint a, RealPoint b, const Box& box) {
  double from = 0, to = 1;
  // Both calls narrow the same stretch: on a line from x = 0 to 10, a box from 2 to 4 leaves 0.2
  // to 0.4, which y may then empty.
  const auto cut = [&](double start, double change, double low, double high) {
    if (change == 0) return start >= low && start <= high;
    double in = (low - start) / change, out = (high - start) / change;
    if (in > out) std::swap(in, out);
    from = std::max(from, in);
    to = std::min(to, out);
    return from <= to;
  };
  return cut(a.x, b.x - a.x, box.left, box.right) && cut(a.y, b.y - a.y, box.bottom, box.top);
}

bool touches(const Segment& s, const Box& box) {
  if (!s.hull().touches(box)) return false;
  if (box.contains(s.start) || box.contains(s.end)) return true;
  if (isFlat(s)) return lineTouches(s.start, s.end, box);
  const auto [head, tail] = s.split(0.5);
  return touches(head, box) || touches(tail, box);
}

/// Calls visit(line) for the line that closes each open subpath; stops when it answers true.
template <class Visit>
bool anyClosingLine(const Path& path, Visit visit) {
  std::size_t first = 0;
  for (std::size_t i = 1; i <= path.types.size(); ++i) {
    if (i < path.types.size() && !path.types[i].isStart()) continue;
    if (path.points[i - 1] != path.points[first] &&
        visit(Segment::line(path.points[i - 1], path.points[first]))) {
      return true;
    }
    first = i;
  }
  return false;
}

}  // namespace

bool isInFill(const Path& path, RealPoint point, FillRule rule) {
  int winding = 0;
  for (const SegmentPlace place : segmentsOf(path)) winding += windingAt(place.segment(), point);
  anyClosingLine(path, [&](const Segment& line) {
    winding += windingAt(line, point);
    return false;
  });
  return rule == FillRule::evenOdd ? winding % 2 != 0 : winding != 0;
}

bool touchesOutline(const Path& path, const Rect& rect) {
  if (rect.isEmpty()) return false;
  for (const SegmentPlace place : segmentsOf(path)) {
    if (touches(place.segment(), rect)) return true;
  }
  return path.points.size() == 1 && rect.contains(path.points.front());
}

bool touchesFill(const Path& path, const Rect& rect, FillRule rule) {
  if (rect.isEmpty() || path.isEmpty()) return false;
  // When no border meets the rectangle, it lies wholly inside or wholly outside, so one corner
  // speaks for all of it.
  return touchesOutline(path, rect) ||
         anyClosingLine(path, [&](const Segment& line) { return touches(line, rect); }) ||
         isInFill(path, Point{rect.left, rect.bottom}, rule);
}

std::optional<PathPlace> nearestPlace(const Path& path, RealPoint point, double within,
                                      const Matrix& placement) {
  const bool isPlaced = !placement.isIdentity();
  std::optional<PathPlace> best;
  for (const SegmentPlace place : segmentsOf(path)) {
    const Segment segment = isPlaced ? place.segment().mapped(placement) : place.segment();
    const Box hull = segment.hull();
    const RealPoint gap{std::max({hull.left - point.x, point.x - hull.right, 0.0}),
                        std::max({hull.bottom - point.y, point.y - hull.top, 0.0})};
    // The gap to the hull is never more than that to the curve, so far segments drop out without
    // the search for their nearest place.
    if (length(gap) > within) continue;
    const Segment::Nearest nearest = segment.nearest(point);
    const double distance = std::sqrt(nearest.squaredDistance);
    if (distance > within || (best && distance == within)) continue;
    best = PathPlace{place.last(), nearest.t, nearest.point, distance};
    within = distance;
  }
  return best;
}

}  // namespace geometry
