/*
 * Makes a net of nodes and edges out of outlines and walks along the areas between them. The
 * constructor only stores the lines and a tree of their boxes; a line is cut into edges when a
 * search or a walk first needs it. Then around completes and sorts the sides that leave a node,
 * next follows a border with its area on the left, and pathOf turns such a border back into
 * curves. Lines, edges and nodes refer to each other by number, since these stores grow during the
 * work.
 */
#include "geometry/LineNet.h"

#include <algorithm>
#include <numbers>

#include "geometry/Crossings.h"
#include "geometry/Strip.h"
#include "geometry/Subpaths.h"

namespace geometry {

namespace {

/// Places closer together than this are one.
constexpr double closeness = 5;
/// Ends that come so near to a line, beside the gap that they bridge on their way, meet it.
constexpr double sidewaysPart = 0.2;
/// Ways whose angles differ by less may have been rounded into the wrong order.
constexpr double alike = 0.01;
/// As far as anybody looks along a line.
constexpr double far = 1e6;

/// Where one looks from a place, or a line leaves it.
double angleOf(RealPoint way) {
  const double angle = std::atan2(way.y, way.x);
  // Those to the left are greatest, not least, however little they lean down.
  return angle < alike - std::numbers::pi ? angle + 2 * std::numbers::pi : angle;
}

/// Whether the first one of two that leave a place lies to the right of the other. What tells those
/// apart that leave it alike is where they lie further on.
bool isBefore(const Segment& a, const Segment& b) {
  const double turn = angleOf(a.tangent(0)) - angleOf(b.tangent(0));
  if (std::abs(turn) > alike) return turn < 0;
  const auto isLeftOf = [](RealPoint place, const Segment& line) {
    const Segment::Nearest beside = line.nearest(place);
    return cross(line.tangent(beside.t), place - beside.point) > 0;
  };
  // The shorter one is judged against the longer, at its middle, where the two have had room to
  // part.
  return length(a.end - a.start) < length(b.end - b.start) ? !isLeftOf(a.at(0.5), b)
                                                           : isLeftOf(b.at(0.5), a);
}

double leftmost(const Segment& s) {
  double best = s.start.x <= s.end.x ? 0 : 1;
  if (s.isLine) return best;
  // Differences of the controls in x, which vanish together with the derivative where the curve
  // turns back; its constant factor does not move the roots.
  const Bernstein<2> change{s.control1.x - s.start.x, s.control2.x - s.control1.x,
                            s.end.x - s.control2.x};
  for (const double t : rootsOf<2>(change))
    if (s.at(t).x < s.at(best).x) best = t;
  return best;
}

}  // namespace

LineNet::LineNet(std::span<const Path> outlines, double gap) : gap_(gap), places_(closeness) {
  std::size_t most = 0;
  for (const Path& outline : outlines) most += outline.points.size();
  std::vector<Box> hulls;
  hulls.reserve(most);
  lines_.reserve(most);
  for (const Path& outline : outlines) {
    for (const SegmentPlace place : segmentsOf(outline)) {
      const Segment s = place.segment();
      if (s.isLine && s.start == s.end) continue;
      lines_.push_back({s, {}, false, {}});
      // Box and line share one number, so both are added together. The margin lets a search at a
      // bare point find lines that pass close by.
      hulls.push_back(s.hull().grown(closeness));
      if (gap <= 0) continue;
      lines_.back().ends[0].isOpen = isOpenEnd(outline, place.first());
      lines_.back().ends[1].isOpen = isOpenEnd(outline, place.last());
    }
  }
  tree_ = BoxTree(std::move(hulls));
}

// Edge 3 has the sides 6, along its curve, and 7, against it.
Segment LineNet::curveOf(Side side) const {
  const Segment& curve = edges_[side / 2].curve;
  return side % 2 ? curve.reversed() : curve;
}

// Parts a line just once, at its crossings, at its own loop, at ends beside it and at ends led on
// to it. The lines that it meets are not cut here.
void LineNet::cut(std::size_t line) {
  if (lines_[line].isCut) return;
  lines_[line].isCut = true;
  const Segment segment = lines_[line].segment;
  std::vector<double> cuts{1};
  if (const auto loop = selfCrossing(segment)) cuts.insert(cuts.end(), {loop->t, loop->u});
  const Box hull = segment.hull().grown(closeness);
  tree_.visit(hull, [&](std::size_t other) {
    if (other == line) return;
    // Always the same way round, so that both lines are cut at the same place.
    const bool isFirst = line < other;
    for (const Crossing& crossing : isFirst ? crossings(segment, lines_[other].segment, true)
                                            : crossings(lines_[other].segment, segment, true)) {
      cuts.push_back(isFirst ? crossing.t : crossing.u);
    }
  });
  // At ends beside it, too, and at those that are led on to it.
  const Box near = hull.grown(gap_);
  const Strip strip(segment, std::max(gap_, closeness));
  tree_.visit(near, [&](std::size_t other) {
    if (other == line) return;
    for (const int end : {0, 1}) {
      const Segment& s = lines_[other].segment;
      const RealPoint place = end ? s.end : s.start;
      if (!near.contains(place) || !strip.holds(place)) continue;
      const Segment::Nearest beside = segment.nearest(place);
      if (beside.squaredDistance <= closeness * closeness) cuts.push_back(beside.t);
      // This may append to lines_, so the reference s must not be read afterwards; place is a
      // copy.
      const auto& meets = endOf(other, end).meets;
      if (meets && meets->first == line) cuts.push_back(meets->second);
    }
  });
  std::ranges::sort(cuts);
  double from = 0;
  for (const double to : cuts) {
    const std::size_t before = lines_[line].pieces.size();
    add(line, from, to);
    // A piece that shrank to a point is left out and its stretch goes to the next one: of cuts at
    // 0.5, 0.5001 and 1, the last piece then runs from 0.5 to 1.
    if (lines_[line].pieces.size() > before) from = to;
  }
}

void LineNet::add(std::size_t line, double from, double to) {
  Edge edge{lines_[line].segment.part(from, to), {}, line, from, to};
  // Taken before the ends move to their nodes. A loop that comes back to its start has one node,
  // too, but its size keeps it from being dropped below.
  const Box hull = edge.curve.hull();
  for (const int end : {0, 1}) {
    RealPoint& place = end ? edge.curve.end : edge.curve.start;
    edge.ends[end] = nodeAt(place);
    place = places_[edge.ends[end]];
  }
  // No more than a point.
  if (edge.ends[0] == edge.ends[1] &&
      std::max(hull.right - hull.left, hull.top - hull.bottom) <= closeness)
    return;
  // Where lines run along each other one of them is enough.
  const RealPoint middle = edge.curve.at(0.5);
  for (const Side side : nodes_[edge.ends[0]].leaving) {
    const Edge& other = edges_[side / 2];
    if (std::ranges::is_permutation(other.ends, edge.ends) &&
        other.curve.nearest(middle).squaredDistance <= closeness * closeness) {
      // The piece is still recorded, with the edge that stands in for it, so that sideAt finds one
      // there.
      lines_[line].pieces.emplace_back(to, side / 2);
      return;
    }
  }
  const Side forwards = 2 * edges_.size();
  lines_[line].pieces.emplace_back(to, edges_.size());
  edges_.push_back(edge);
  for (const Side side : {forwards, opposite(forwards)}) {
    Node& node = nodes_[startOf(side)];
    node.leaving.push_back(side);
    node.isSorted = false;
  }
}

std::size_t LineNet::nodeAt(RealPoint place) {
  const std::size_t node = places_.numberAt(place);
  if (node == nodes_.size()) nodes_.emplace_back();
  return node;
}

Segment LineNet::aheadOf(std::size_t line, int which) const {
  const Segment segment = which ? lines_[line].segment : lines_[line].segment.reversed();
  return Segment::line(segment.end, segment.end + segment.tangent(1) * gap_);
}

// Finds once what an open end would reach across the gap and adds a line up to it. The nearest of
// three wins: a line close beside the end, one crossed on the way ahead, or the corner with
// another end's way ahead.
const LineNet::OpenEnd& LineNet::endOf(std::size_t line, int which) {
  OpenEnd& known = lines_[line].ends[which];
  if (!known.isOpen || known.isKnown) return known;
  // Set before the search, as two ends that share a corner ask each other and would not stop.
  known.isKnown = true;
  const Segment ahead = aheadOf(line, which);
  const RealPoint end = ahead.start;
  double nearest = HUGE_VAL;
  bool isMet = false;
  RealPoint there;
  std::optional<std::pair<std::size_t, double>> meets;
  /// The end that is led on to the same corner.
  std::optional<std::pair<std::size_t, int>> beyond;
  const auto isNearest = [&](RealPoint place) {
    const double distance = length(place - end);
    if (distance >= nearest) return false;
    nearest = distance;
    there = place;
    return true;
  };
  const auto meet = [&](std::size_t other, double t) {
    if (!isNearest(lines_[other].segment.at(t))) return;
    meets = {other, t};
    beyond = std::nullopt;
  };
  // So far away the end of another line can lie that is led on to the same corner.
  tree_.visit(ahead.hull().grown(gap_), [&](std::size_t i) {
    const Segment& other = lines_[i].segment;
    if (i == line || other.start == end || other.end == end) return;
    // With a gap of 50, lines within 10 of the end can be reached sideways, and one within 5
    // already meets it, so that no bridge is added.
    if (Strip(other, gap_ * sidewaysPart).holds(end)) {
      const Segment::Nearest beside = other.nearest(end);
      isMet = isMet || beside.squaredDistance <= closeness * closeness;
      if (std::sqrt(beside.squaredDistance) <= gap_ * sidewaysPart) meet(i, beside.t);
    }
    for (const Crossing& crossing : crossings(ahead, other)) meet(i, crossing.u);
    for (const int its : {0, 1})
      if (lines_[i].ends[its].isOpen)
        for (const Crossing& corner : crossings(ahead, aheadOf(i, its)))
          if (isNearest(ahead.at(corner.t))) {
            meets = std::nullopt;
            beyond = {i, its};
          }
  });
  if (isMet || nearest == HUGE_VAL) return known;
  known.meets = meets;
  // The bridge is not in the tree, so it becomes an edge right here and counts as cut. The append
  // may move lines_, which is why known is not used again.
  lines_.push_back({Segment::line(end, RealPoint(rounded(there))), {}, true, {}});
  add(lines_.size() - 1, 0, 1);
  if (beyond) endOf(beyond->first, beyond->second);
  return lines_[line].ends[which];
}

const std::vector<LineNet::Side>& LineNet::around(std::size_t node) {
  if (!nodes_[node].isWhole) {
    nodes_[node].isWhole = true;
    const RealPoint place = places_[node];
    tree_.visit(Box(place.x, place.y, place.x, place.y).grown(closeness), [&](std::size_t line) {
      cut(line);
      for (const int end : {0, 1}) endOf(line, end);
    });
  }
  // Fetched only now, since cutting may add nodes and move their store. The same holds for
  // callers: the result lasts until the net grows again.
  std::vector<Side>& leaving = nodes_[node].leaving;
  if (nodes_[node].isSorted) return leaving;
  nodes_[node].isSorted = true;
  // By rising angle: from just below the left, by way of down, right and up, to the left itself.
  std::ranges::stable_sort(leaving, &isBefore, [&](Side side) { return curveOf(side); });
  return leaving;
}

LineNet::Side LineNet::next(Side side) {
  const Side back = opposite(side);
  const std::vector<Side>& leaving = around(startOf(back));
  const auto place = std::ranges::find(leaving, back);
  // Arriving rightwards where ways lead right, up and left, back is the left one and the one
  // before it leads up: the sharpest turn to the left, which keeps the same area on that side.
  return place == leaving.begin() ? leaving.back() : *std::prev(place);
}

// Gives the side just to the right of the way, which has the area looked into on its left. Between
// sides that lead right and up, a look at 45 degrees gives the one that leads right; a look before
// the first wraps round to the last.
std::optional<LineNet::Side> LineNet::towards(std::size_t node, RealPoint way) {
  const std::vector<Side>& leaving = around(node);
  if (leaving.empty()) return std::nullopt;
  const Segment sight = Segment::line(places_[node], places_[node] + way);
  Side last = leaving.back();
  for (const Side side : leaving) {
    if (isBefore(sight, curveOf(side))) break;
    last = side;
  }
  return last;
}

std::optional<LineNet::Side> LineNet::sideAt(std::size_t line, double t, bool isFromRight) {
  cut(line);
  const auto& pieces = lines_[line].pieces;
  const auto piece =
      std::ranges::lower_bound(pieces, t, {}, &std::pair<double, std::size_t>::first);
  if (piece == pieces.end()) return std::nullopt;
  const Edge edge = edges_[piece->second];
  const RealPoint place = lines_[line].segment.at(t);
  for (const std::size_t end : edge.ends) {
    if (length(places_[end] - place) <= 2 * closeness)
      return towards(end, {isFromRight ? far : -far, 0});
  }
  const double rise = edge.curve.tangent(edge.curve.nearest(place).t).y;
  if (std::abs(rise) < 1e-9) return std::nullopt;
  // A rising edge seen from the right gives the side that runs down, since a side has its area on
  // its left.
  return 2 * piece->second + ((rise < 0) == isFromRight ? 0 : 1);
}

std::optional<LineNet::Sight> LineNet::leftOf(RealPoint place, double farthest) {
  struct Hit {
    double x, t;
    std::size_t line;
  };
  std::vector<Hit> hits;
  tree_.visit(Box(farthest, place.y, place.x, place.y), [&](std::size_t line) {
    const RealPoint beside{place.x + 1000, place.y};
    for (const Crossing& crossing : crossingsWithLine(lines_[line].segment, place, beside)) {
      if (crossing.point.x < place.x && crossing.point.x >= farthest)
        hits.push_back({crossing.point.x, crossing.t, line});
    }
  });
  // Nearest first; hits that give no side, as on level edges, are passed over.
  std::ranges::sort(hits, std::greater(), &Hit::x);
  for (const Hit& hit : hits) {
    if (const auto side = sideAt(hit.line, hit.t, true)) return Sight{*side, hit.x};
  }
  return std::nullopt;
}

std::vector<LineNet::Outermost> LineNet::outermostIn(const Box& area) const {
  std::vector<Outermost> found;
  tree_.visit(area, [&](std::size_t line) {
    const double t = leftmost(lines_[line].segment);
    const RealPoint place = lines_[line].segment.at(t);
    if (area.contains(place)) found.push_back({line, t, place});
  });
  std::ranges::sort(found, {}, [](const Outermost& each) { return each.place.x; });
  return found;
}

// Nothing of the same line lies further left, so a look from there meets the area around it.
std::optional<LineNet::Side> LineNet::leftSideOf(const Outermost& outermost) {
  return sideAt(outermost.line, outermost.t, false);
}

// The border must hold at least one side. Pieces that follow each other on one line become one
// curve again: 0.2 to 0.5 and 0.5 to 0.8 are taken as 0.2 to 0.8.
Path LineNet::pathOf(const std::vector<Side>& border) const {
  /// Both are pieces of one line, one behind the other.
  const auto goesOn = [&](Side a, Side b) {
    const Edge &before = edges_[a / 2], &behind = edges_[b / 2];
    if (a == b || before.line != behind.line || a % 2 != b % 2) return false;
    return a % 2 ? before.from == behind.to : before.to == behind.from;
  };
  const auto at = [&](std::size_t i) { return border[i % border.size()]; };
  // Begin where another line is followed, so that none is cut in two.
  std::size_t first = 0;
  while (first < border.size() && goesOn(at(first + border.size() - 1), at(first))) ++first;
  if (first == border.size()) first = 0;
  Path path;
  path.moveTo(rounded(curveOf(at(first)).start));
  for (std::size_t i = 0; i < border.size();) {
    const Side side = at(first + i);
    Side last = side;
    while (++i < border.size() && goesOn(last, at(first + i))) last = at(first + i);
    const Edge &begin = edges_[side / 2], &end = edges_[last / 2];
    const bool back = side % 2;
    Segment whole =
        lines_[begin.line].segment.part(back ? begin.to : begin.from, back ? end.from : end.to);
    // Cut afresh from the line, the curve ends where it did before the ends moved to their nodes,
    // so the node's place is put back.
    whole.end = curveOf(last).end;
    appendSegment(path, whole);
  }
  path.close();
  return path;
}

}  // namespace geometry
