/*
 * Rounds, scoops or bevels the corners at enabled nodes, and brings two open ends to one place.
 * For corners, a leg is gathered on either side, a maker turns both legs into a cut or declines,
 * overlapping cuts are dropped, and the rest are applied together, so that each cut is measured on
 * the untouched chain. Open ends are found among the chains and moved or prolonged there. Paths
 * are written back after success, so a result of false leaves them as they were.
 */
#include "geometry/Corners.h"

#include <algorithm>
#include <numbers>
#include <optional>

#include "geometry/Arcs.h"
#include "geometry/Nodes.h"
#include "geometry/Subpaths.h"
#include "geometry/nodes/Chain.h"

namespace geometry {

using nodes::Chain;
using nodes::chainsOf;
using nodes::Node;
using nodes::OpenEnd;
using nodes::pathOf;

namespace {

/// The way from one corner towards the next, as far as a cut may take of it: a segment, or several
/// that run on smoothly. Parameters are those of one segment, over all of them.
class Leg {
 public:
  explicit Leg(std::vector<Segment> segments) : segments_(std::move(segments)) {}

  int count() const { return int(segments_.size()); }
  RealPoint start() const { return segments_.front().start; }
  RealPoint at(double t) const {
    return onSegment(t, [](const Segment& s, double own) { return s.at(own); });
  }
  RealPoint tangent(double t) const {
    return onSegment(t, [](const Segment& s, double own) { return s.tangent(own); });
  }
  double length() const {
    double all = 0;
    for (const Segment& s : segments_) all += s.length();
    return all;
  }
  // Takes whole segments off the distance until the rest falls within one; what exceeds the leg
  // goes to the last. With lines of 10 and 30, a distance of 25 leaves 15 on the second, so (1 +
  // 0.5) / 2 = 0.75.
  double parameterAt(double distance) const {
    for (int i = 0;; ++i) {
      const double own = segments_[i].length();
      if (distance <= own || i + 1 == count())
        return (i + segments_[i].parameterAt(distance)) / count();
      distance -= own;
    }
  }
  Segment::Nearest nearest(RealPoint place) const {
    Segment::Nearest best = segments_.front().nearest(place);
    best.t /= count();
    for (int i = 1; i < count(); ++i) {
      Segment::Nearest here = segments_[i].nearest(place);
      here.t = (i + here.t) / count();
      if (here.squaredDistance < best.squaredDistance) best = here;
    }
    return best;
  }
  // The order and the segments are both turned, so t here is 1 - t there.
  Leg reversed() const {
    std::vector<Segment> back;
    for (auto s = segments_.rbegin(); s != segments_.rend(); ++s) back.push_back(s->reversed());
    return Leg(std::move(back));
  }

 private:
  template <class Ask>
  RealPoint onSegment(double t, Ask ask) const {
    // With three segments 0.5 becomes 1.5: the middle of the second. The clamp keeps t = 1 on the
    // last segment, at its own 1, where the whole part would name one too many.
    const int i = std::clamp(int(t * count()), 0, count() - 1);
    return ask(segments_[i], t * count() - i);
  }

  std::vector<Segment> segments_;
};

/// What comes in place of a corner: so many segments before it and behind it are gone, mostly a
/// part of one, and these lead from there to there.
struct Cut {
  // Both count segments outwards from the corner: 1.25 is the nearest one whole and a quarter of
  // the next. A leg of two segments cut at 0.75 gives before = 0.25 * 2 = 0.5.
  double before = 0;
  double behind = 0;
  std::vector<Segment> between;

  Cut(const Leg& a, double endOfA, const Leg& b, double beginOfB)
      : before((1 - endOfA) * a.count()), behind(beginOfB * b.count()) {}
};

/// Radians, counter-clockwise.
double angleBetween(RealPoint a, RealPoint b) {
  // The lengths cancel out, so no unit vectors are needed. The result is the shorter way round,
  // from -pi to pi.
  return std::atan2(cross(a, b), dot(a, b));
}

/// The parameter nearest to the end at which something comes true that is not yet true there. None
/// when it never does.
template <class Test>
std::optional<double> lastBeforeEnd(const Leg& leg, Test test) {
  // A stretch shorter than a step can slip through, so legs of more than 16 segments get more than
  // 64 steps.
  const int steps = std::max(64, 4 * leg.count());
  for (int i = 1; i <= steps; ++i) {
    double far = 1 - double(i) / steps, near = 1 - double(i - 1) / steps;
    if (!test(far)) continue;
    // The test holds at far throughout, and so it does for the answer. Fifty halvings of 1/64 go
    // below what a double can tell apart near 1.
    for (int k = 0; k < 50; ++k) {
      const double t = (far + near) / 2;
      (test(t) ? far : near) = t;
    }
    return far;
  }
  return std::nullopt;
}

/// The corner between two legs, seen from the first.
std::optional<Cut> filletCut(const Leg& a, const Leg& b, double radius) {
  // 1 for a turn to the left, -1 to the right; it puts the centre on the inside of the corner.
  const double side = cross(a.tangent(1), b.tangent(0)) > 0 ? 1 : -1;
  const auto centreAt = [&](double t) {
    const RealPoint along = a.tangent(t);
    return a.at(t) + RealPoint{-along.y, along.x} * (side * radius);
  };
  // Half a unit, so that an arc that just fits does fit.
  const auto t = lastBeforeEnd(a, [&](double t) {
    // Goes back along the first leg until a circle that touches it there no longer reaches across
    // the second. With a from (0, 0) to (100, 0), b from there to (100, 100) and radius 10, that
    // is at t = 0.9, with the centre at (90, 10) and b touched at (100, 10).
    return std::sqrt(b.nearest(centreAt(t)).squaredDistance) >= radius - (t == 0 ? 0.5 : 0);
  });
  if (!t) return std::nullopt;
  const RealPoint centre = centreAt(*t);
  const Segment::Nearest touch = b.nearest(centre);
  const RealPoint along = b.tangent(touch.t), arm = centre - touch.point;
  // The circle has to touch the second leg from the inside and at a right angle to the arm. A
  // nearest point at the corner itself or at the leg's far end generally fails this, and the
  // corner stays.
  if (touch.t == 0 || std::abs(dot(along, arm)) > 1 || side * cross(along, arm) <= 0) {
    return std::nullopt;
  }
  Cut cut(a, *t, b, touch.t);
  double angle = angleBetween(a.at(*t) - centre, touch.point - centre);
  // The arc must turn the way the corner does. On a left turn -170 degrees therefore becomes 190.
  if (angle * side < 0) angle += side * 2 * std::numbers::pi;
  appendArc(cut.between, a.at(*t), centre, angle);
  return cut;
}

// An arc about the node itself, between the places nearest to it on both legs that are a radius
// away. The second leg is searched reversed, so that its corner lies at the end too. The shorter
// angle leads through the inside of the corner.
std::optional<Cut> scallopCut(const Leg& a, const Leg& b, double radius) {
  const RealPoint node = b.start();
  const auto reaches = [&](const Leg& leg) {
    return lastBeforeEnd(
        leg, [&](double t) { return length(leg.at(t) - node) >= radius - (t == 0 ? 0.5 : 0); });
  };
  const auto before = reaches(a), behind = reaches(b.reversed());
  if (!before || !behind) return std::nullopt;
  Cut cut(a, *before, b, 1 - *behind);
  const RealPoint from = a.at(*before), to = b.at(1 - *behind);
  appendArc(cut.between, from, node, angleBetween(from - node, to - node));
  return cut;
}

std::optional<Cut> chamferCut(const Leg& a, const Leg& b, double before, double behind) {
  // Distances run along the legs, bends included. Half a unit too much is let pass, so that a cut
  // that takes a whole leg isn't refused for rounding.
  const double room = a.length() - before;
  if (room < -0.5 || b.length() - behind < -0.5) return std::nullopt;
  Cut cut(a, a.parameterAt(room), b, b.parameterAt(behind));
  cut.between.push_back(Segment::line(a.at(a.parameterAt(room)), b.at(b.parameterAt(behind))));
  return cut;
}

using Cuts = std::vector<std::optional<Cut>>;

/// Cuts that would overlap on the way between them are both given up.
void dropOverlapping(const Chain& chain, Cuts& cuts) {
  std::vector<std::size_t> dropped;
  for (std::size_t i = 0; i < chain.size(); ++i) {
    if (!cuts[i]) continue;
    // Finds the following cut and counts the segments up to it. A lone cut in a closed chain finds
    // itself, and so is tested against its own other side.
    std::size_t next = chain.next(i), between = 1;
    while (!cuts[next]) next = chain.next(next), ++between;
    if (!chain.closed && next <= i) continue;
    const RealPoint begin = cuts[i]->between.back().end, end = cuts[next]->between.front().start;
    // With one segment between them, 0.6 behind and 0.5 before make 1.1 and overlap, unless the
    // ends of both cuts are within a unit.
    if (cuts[i]->behind + cuts[next]->before > double(between) && length(begin - end) > 1) {
      dropped.insert(dropped.end(), {i, next});
    }
  }
  // Removed only now, so that a cut that overlaps both its neighbours takes both along.
  for (const std::size_t i : dropped) cuts[i].reset();
}

/// What cuts leave of a segment.
struct Rest {
  double begin = 0;
  double end = 1;
  bool isGone = false;
};

// Entry i is for the segment that leads to node i. So a cut eats backwards from i and forwards
// from the one after it.
std::vector<Rest> restsOf(const Chain& chain, const Cuts& cuts) {
  constexpr double slack = 1e-9;
  std::vector<Rest> rests(chain.size());
  for (std::size_t i = 0; i < chain.size(); ++i) {
    if (!cuts[i]) continue;
    std::size_t at = i;
    // A before of 1.25 sets the end of segment i to 0 and marks it gone; the 0.25 left over sets
    // the end of the previous one to 0.75. The slack keeps a remnant of rounding from touching one
    // more.
    for (double taken = cuts[i]->before; taken > slack; --taken, at = chain.previous(at)) {
      rests[at].end = std::max(1 - taken, 0.0);
      rests[at].isGone |= taken > 1 + slack;
    }
    at = chain.next(i);
    for (double taken = cuts[i]->behind; taken > slack; --taken, at = chain.next(at)) {
      rests[at].begin = std::min(taken, 1.0);
      rests[at].isGone |= taken > 1 + slack;
    }
  }
  return rests;
}

Chain applied(Chain chain, Cuts cuts) {
  std::vector<Rest> rests = restsOf(chain, cuts);
  // A chain can't begin at a node that is gone.
  if (chain.closed && !cuts.front() && (rests.front().isGone || rests[chain.next(0)].isGone)) {
    const auto first = std::ranges::find_if(cuts, [](const auto& cut) { return bool(cut); });
    // A cut is sure to be found, since nothing else marks a segment as gone. Nodes, rests and cuts
    // share their indexes, so all three must turn alike.
    const auto shift = first - cuts.begin();
    std::ranges::rotate(chain.nodes, chain.nodes.begin() + shift);
    std::ranges::rotate(rests, rests.begin() + shift);
    std::ranges::rotate(cuts, cuts.begin() + shift);
  }
  Chain result{{chain.nodes.front()}, chain.closed};
  // The walk starts behind this corner, so the chain begins where the cut ends. The cut itself
  // comes last, when the walk returns to node 0.
  if (cuts.front()) {
    Node& first = result.nodes.front();
    first.moveTo(cuts.front()->between.back().end);
    first.joint = Joint::smooth;
  }
  const auto append = [&](const Segment& s, Joint joint, bool enabled, bool closes) {
    // The last piece of a closed chain leads into node 0, which is there already; appended, it
    // would add that node twice.
    if (closes) {
      result.setSegment(0, s);
    } else {
      result.append(s, joint, enabled);
    }
  };
  // Runs 1, 2 and so on, and ends with 0, whose segment closes the chain. An open one has none
  // there and stops.
  for (std::size_t k = 1; k <= chain.size(); ++k) {
    const std::size_t i = k % chain.size();
    if (!chain.hasSegment(i)) break;
    const auto& cut = cuts[i];
    const Node& node = chain.nodes[i];
    const auto [begin, end, isGone] = rests[i];
    // Where dropOverlapping let a slight overlap pass, begin may exceed end; the rest then shrinks
    // to a point instead of running backwards.
    const Segment rest = chain.segment(i).part(begin, std::max(begin, end));
    const bool endsInCut = cut || end < 1;
    // Two cuts may leave nothing between them.
    const bool isBetween = begin > 0 && endsInCut;
    if (!isGone && (!isBetween || length(rest.end - rest.start) >= 1)) {
      append(rest, endsInCut ? Joint::smooth : node.joint, node.enabled, i == 0 && !cut);
    }
    if (!cut) continue;
    for (const Segment& s : cut->between) {
      // An arc may have several segments, and only its last one closes the chain.
      append(s, Joint::smooth, true, i == 0 && &s == &cut->between.back());
    }
  }
  result.settleJoints();
  return result;
}

/// How far the way turns at a node; nothing where it ends.
double turnAt(const Chain& chain, std::size_t i) {
  if (chain.isEnd(i)) return 0;
  const Segment a = chain.segment(i), b = chain.segment(chain.next(i));
  return std::abs(angleBetween(a.tangent(1), b.tangent(0)));
}

// Radians, a little over half a degree.
constexpr double smoothTurn = 0.01;

/// From a corner on, or back from it, until it is long enough: no farther than the next corner.
Leg legAt(const Chain& chain, std::size_t corner, bool isBehind, double enough) {
  std::vector<Segment> segments;
  double length = 0;
  std::size_t node = corner;
  // Takes one segment in any case, so with an enough of 0 the leg is just the neighbour of the
  // corner. In a closed chain it stops on coming back to the corner.
  do {
    segments.push_back(chain.segment(isBehind ? chain.next(node) : node));
    length += segments.back().length();
    node = isBehind ? chain.next(node) : chain.previous(node);
  } while (length < enough && node != corner && !chain.isEnd(node) &&
           turnAt(chain, node) <= smoothTurn);
  // Gathered from the corner backwards, but a leg runs with the chain and has to end at the
  // corner.
  if (!isBehind) std::ranges::reverse(segments);
  return Leg(std::move(segments));
}

/// `reach` tells how much of the way a cut can need at a corner that turns so far.
template <class Reach, class MakeCut>
bool cutCorners(Path& path, bool crossesSmooth, Reach reach, MakeCut makeCut) {
  std::vector<Chain> chains = chainsOf(path);
  bool changed = false;
  for (Chain& chain : chains) {
    Cuts cuts(chain.size());
    for (std::size_t i = 0; i < chain.size(); ++i) {
      if (!chain.nodes[i].enabled || chain.isEnd(i)) continue;
      const double turn = turnAt(chain, i);
      // A smooth node has no corner, and a line that doubles back has no inside.
      if (turn <= smoothTurn || turn >= std::numbers::pi - 0.001) continue;
      const double enough = crossesSmooth ? reach(turn) : 0;
      cuts[i] = makeCut(legAt(chain, i, false, enough), legAt(chain, i, true, enough));
    }
    dropOverlapping(chain, cuts);
    if (std::ranges::none_of(cuts, [](const auto& cut) { return cut.has_value(); })) continue;
    chain = applied(std::move(chain), std::move(cuts));
    changed = true;
  }
  if (changed) path = pathOf(chains);
  return changed;
}

RealPoint placeOf(const Chain& chain, bool atStart) {
  return atStart ? chain.nodes.front().place : chain.nodes.back().place;
}

/// The direction in which a chain would go on.
RealPoint outward(const Chain& chain, bool atStart) {
  // The first segment's tangent points into the chain, so it is turned round.
  return atStart ? chain.segment(1).tangent(0) * -1 : chain.segment(chain.size() - 1).tangent(1);
}

void prolong(Chain& chain, bool atStart, RealPoint to) {
  Node& end = atStart ? chain.nodes.front() : chain.nodes.back();
  if (end.place == to) return;
  // A straight end just gets longer. Moving the end of a curve would bend it, so a line is added
  // in its place.
  if (atStart ? chain.nodes[1].lineBefore : end.lineBefore) return end.moveTo(to);
  // The new node takes over being enabled, so that the outermost one is still the one chosen.
  end.enabled = false;
  end.joint = Joint::smooth;
  const Node added{to, to, to, true, Joint::cusp, true};
  chain.nodes.insert(atStart ? chain.nodes.begin() : chain.nodes.end(), added);
}

/// Brings the two enabled open ends to one place, which `meet` finds and leads them to.
template <class Meet>
bool bringTogether(Path& path, bool join, Meet meet) {
  std::vector<Chain> chains = chainsOf(path);
  const std::vector<OpenEnd> ends = enabledOpenEnds(chains);
  // Both may belong to one chain, as its start and its end.
  if (ends.size() != 2) return false;
  if (!meet(chains[ends[0].chain], ends[0].atStart, chains[ends[1].chain], ends[1].atStart)) {
    return false;
  }
  path = pathOf(chains);
  if (join) joinNodes(path);
  return true;
}

template <class Operation>
bool withOther(Path& path, Path& other, bool join, Operation operation) {
  const std::size_t count = subpathsOf(path).size();
  Path both = path;
  both.append(other);
  // With one enabled node in the first path, the two ends can't both lie in it.
  if (enabledCount(path) != 1 || !operation(both, join)) return false;
  if (join) {
    path = std::move(both);
    other = {};
    return true;
  }
  path = other = {};
  // The subpaths keep their order when nothing is joined, so the first count of them go back to
  // the first path.
  const std::vector<Subpath> subpaths = subpathsOf(both);
  for (std::size_t i = 0; i < subpaths.size(); ++i) {
    (i < count ? path : other).append(extracted(both, subpaths[i]));
  }
  return true;
}

}  // namespace

bool fillet(Path& path, double radius, bool crossesSmooth) {
  // Written this way round, the test turns away NaN too.
  if (!(radius > 0)) return false;
  // Between straight legs a fillet takes radius * tan(turn / 2) of each: 10 for radius 10 at a
  // right angle. The legs are gathered to 2 * 10 * (1 + 1) = 40, which leaves room for bends.
  return cutCorners(
      path, crossesSmooth, [&](double turn) { return 2 * radius * (1 + std::tan(turn / 2)); },
      [&](const Leg& a, const Leg& b) { return filletCut(a, b, radius); });
}

bool scallop(Path& path, double radius, bool crossesSmooth) {
  if (!(radius > 0)) return false;
  // On a straight leg the arc starts one radius from the node; a bent one may need more of its
  // length to get that far.
  return cutCorners(
      path, crossesSmooth, [&](double) { return 4 * radius; },
      [&](const Leg& a, const Leg& b) { return scallopCut(a, b, radius); });
}

bool chamfer(Path& path, double before, double behind, bool crossesSmooth) {
  if (!(before > 0 && behind > 0)) return false;
  return cutCorners(
      path, crossesSmooth, [&](double) { return std::max(before, behind); },
      [&](const Leg& a, const Leg& b) { return chamferCut(a, b, before, behind); });
}

bool extendEnds(Path& path, bool join) {
  return bringTogether(path, join, [](Chain& a, bool aStarts, Chain& b, bool bStarts) {
    if (a.size() < 2 || b.size() < 2) return false;
    const RealPoint from = placeOf(a, aStarts), gap = placeOf(b, bStarts) - from;
    const RealPoint v = outward(a, aStarts), w = outward(b, bStarts);
    const double sine = cross(v, w);
    if (std::abs(sine) < 1e-9) return false;
    // Solves from + v * ahead = from + gap + w * aheadOfOther. Ends at (0, 0) going (1, 0) and at
    // (10, -10) going (0, 1) have sine 1 and both distances 10, and meet at (10, 0). Negative
    // distances would mean shortening an end.
    const double ahead = cross(gap, w) / sine, aheadOfOther = cross(gap, v) / sine;
    // Beyond the range of drawings nothing can meet.
    if (ahead < -0.5 || aheadOfOther < -0.5 || ahead > 4e9) return false;
    const RealPoint meeting = from + v * ahead;
    prolong(a, aStarts, meeting);
    prolong(b, bStarts, meeting);
    return true;
  });
}

bool averageEnds(Path& path, bool join) {
  return bringTogether(path, join, [](Chain& a, bool aStarts, Chain& b, bool bStarts) {
    // Worked out before either end moves, as a and b may be the same chain.
    const RealPoint middle = (placeOf(a, aStarts) + placeOf(b, bStarts)) * 0.5;
    (aStarts ? a.nodes.front() : a.nodes.back()).moveTo(middle);
    (bStarts ? b.nodes.front() : b.nodes.back()).moveTo(middle);
    return true;
  });
}

bool extendEnds(Path& path, Path& other, bool join) {
  return withOther(path, other, join, [](Path& both, bool j) { return extendEnds(both, j); });
}

bool averageEnds(Path& path, Path& other, bool join) {
  return withOther(path, other, join, [](Path& both, bool j) { return averageEnds(both, j); });
}

}  // namespace geometry
