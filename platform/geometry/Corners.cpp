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

/// What comes in place of a corner: the segment before it ends at one parameter, the one behind it
/// begins at the other, and these lead from there to there.
struct Cut {
  double before = 1;
  double behind = 0;
  std::vector<Segment> between;
};

/// Radians, counter-clockwise.
double angleBetween(RealPoint a, RealPoint b) {
  return std::atan2(cross(a, b), dot(a, b));
}

/// The parameter nearest to the end at which something comes true that is not yet true there. None
/// when it never does.
template <class Test>
std::optional<double> lastBeforeEnd(Test test) {
  constexpr int steps = 64;
  for (int i = 1; i <= steps; ++i) {
    double far = 1 - double(i) / steps, near = 1 - double(i - 1) / steps;
    if (!test(far)) continue;
    for (int k = 0; k < 50; ++k) {
      const double t = (far + near) / 2;
      (test(t) ? far : near) = t;
    }
    return far;
  }
  return std::nullopt;
}

/// The corner between two segments, seen from the first.
std::optional<Cut> filletCut(const Segment& a, const Segment& b, double radius) {
  const double side = cross(a.tangent(1), b.tangent(0)) > 0 ? 1 : -1;
  const auto centreAt = [&](double t) {
    const RealPoint along = a.tangent(t);
    return a.at(t) + RealPoint{-along.y, along.x} * (side * radius);
  };
  // Half a unit, so that an arc that just fits does fit.
  const auto t = lastBeforeEnd([&](double t) {
    return std::sqrt(b.nearest(centreAt(t)).squaredDistance) >= radius - (t == 0 ? 0.5 : 0);
  });
  if (!t) return std::nullopt;
  const RealPoint centre = centreAt(*t);
  const Segment::Nearest touch = b.nearest(centre);
  const RealPoint along = b.tangent(touch.t), arm = centre - touch.point;
  if (touch.t == 0 || std::abs(dot(along, arm)) > 1 || side * cross(along, arm) <= 0) {
    return std::nullopt;
  }
  Cut cut{*t, touch.t, {}};
  double angle = angleBetween(a.at(*t) - centre, touch.point - centre);
  if (angle * side < 0) angle += side * 2 * std::numbers::pi;
  appendArc(cut.between, a.at(*t), centre, angle);
  return cut;
}

std::optional<Cut> scallopCut(const Segment& a, const Segment& b, double radius) {
  const RealPoint node = b.start;
  const auto reaches = [&](const Segment& s) {
    return lastBeforeEnd(
        [&](double t) { return length(s.at(t) - node) >= radius - (t == 0 ? 0.5 : 0); });
  };
  const auto before = reaches(a), behind = reaches(b.reversed());
  if (!before || !behind) return std::nullopt;
  Cut cut{*before, 1 - *behind, {}};
  const RealPoint from = a.at(cut.before), to = b.at(cut.behind);
  appendArc(cut.between, from, node, angleBetween(from - node, to - node));
  return cut;
}

std::optional<Cut> chamferCut(const Segment& a, const Segment& b, double before, double behind) {
  const double room = a.length() - before;
  if (room < -0.5 || b.length() - behind < -0.5) return std::nullopt;
  Cut cut{a.parameterAt(room), b.parameterAt(behind), {}};
  cut.between.push_back(Segment::line(a.at(cut.before), b.at(cut.behind)));
  return cut;
}

/// Cuts that would overlap on the segment between them are both given up.
void dropOverlapping(const Chain& chain, std::vector<std::optional<Cut>>& cuts) {
  std::vector<std::size_t> dropped;
  for (std::size_t i = 0; i < chain.size(); ++i) {
    const std::size_t previous = chain.previous(i);
    if (!chain.hasSegment(i) || !cuts[i] || !cuts[previous]) continue;
    const double first = cuts[previous]->behind, last = cuts[i]->before;
    const Segment between = chain.segment(i);
    if (first > last && length(between.at(first) - between.at(last)) > 1) {
      dropped.insert(dropped.end(), {previous, i});
    }
  }
  for (const std::size_t i : dropped) cuts[i].reset();
}

Chain applied(const Chain& chain, const std::vector<std::optional<Cut>>& cuts) {
  Chain result{{chain.nodes.front()}, chain.closed};
  if (cuts.front()) {
    Node& first = result.nodes.front();
    first.moveTo(cuts.front()->between.back().end);
    first.joint = Joint::smooth;
  }
  const auto append = [&](const Segment& s, Joint joint, bool enabled, bool closes) {
    if (closes) {
      result.setSegment(0, s);
    } else {
      result.append(s, joint, enabled);
    }
  };
  for (std::size_t k = 1; k <= chain.size(); ++k) {
    const std::size_t i = k % chain.size();
    if (!chain.hasSegment(i)) break;
    const auto &from = cuts[chain.previous(i)], &to = cuts[i];
    const Node& node = chain.nodes[i];
    const double begin = from ? from->behind : 0, end = to ? to->before : 1;
    const Segment rest = chain.segment(i).part(begin, std::max(begin, end));
    // Two cuts may leave nothing between them.
    if (!from || !to || length(rest.end - rest.start) >= 1) {
      append(rest, to ? Joint::smooth : node.joint, node.enabled, i == 0 && !to);
    }
    if (!to) continue;
    for (const Segment& s : to->between) {
      append(s, Joint::smooth, true, i == 0 && &s == &to->between.back());
    }
  }
  result.settleJoints();
  return result;
}

template <class MakeCut>
bool cutCorners(Path& path, MakeCut makeCut) {
  std::vector<Chain> chains = chainsOf(path);
  bool changed = false;
  for (Chain& chain : chains) {
    std::vector<std::optional<Cut>> cuts(chain.size());
    for (std::size_t i = 0; i < chain.size(); ++i) {
      if (!chain.nodes[i].enabled || chain.isEnd(i)) continue;
      const Segment a = chain.segment(i), b = chain.segment(chain.next(i));
      const double turn = std::abs(angleBetween(a.tangent(1), b.tangent(0)));
      // A smooth node has no corner, and a line that doubles back has no inside.
      if (turn > 0.01 && turn < std::numbers::pi - 0.001) cuts[i] = makeCut(a, b);
    }
    dropOverlapping(chain, cuts);
    if (std::ranges::none_of(cuts, [](const auto& cut) { return cut.has_value(); })) continue;
    chain = applied(chain, cuts);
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
  return atStart ? chain.segment(1).tangent(0) * -1 : chain.segment(chain.size() - 1).tangent(1);
}

void prolong(Chain& chain, bool atStart, RealPoint to) {
  Node& end = atStart ? chain.nodes.front() : chain.nodes.back();
  if (end.place == to) return;
  if (atStart ? chain.nodes[1].lineBefore : end.lineBefore) return end.moveTo(to);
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
  if (enabledCount(path) != 1 || !operation(both, join)) return false;
  if (join) {
    path = std::move(both);
    other = {};
    return true;
  }
  path = other = {};
  const std::vector<Subpath> subpaths = subpathsOf(both);
  for (std::size_t i = 0; i < subpaths.size(); ++i) {
    (i < count ? path : other).append(extracted(both, subpaths[i]));
  }
  return true;
}

}  // namespace

bool fillet(Path& path, double radius) {
  if (!(radius > 0)) return false;
  return cutCorners(path,
                    [&](const Segment& a, const Segment& b) { return filletCut(a, b, radius); });
}

bool scallop(Path& path, double radius) {
  if (!(radius > 0)) return false;
  return cutCorners(path,
                    [&](const Segment& a, const Segment& b) { return scallopCut(a, b, radius); });
}

bool chamfer(Path& path, double before, double behind) {
  if (!(before > 0 && behind > 0)) return false;
  return cutCorners(
      path, [&](const Segment& a, const Segment& b) { return chamferCut(a, b, before, behind); });
}

bool extendEnds(Path& path, bool join) {
  return bringTogether(path, join, [](Chain& a, bool aStarts, Chain& b, bool bStarts) {
    if (a.size() < 2 || b.size() < 2) return false;
    const RealPoint from = placeOf(a, aStarts), gap = placeOf(b, bStarts) - from;
    const RealPoint v = outward(a, aStarts), w = outward(b, bStarts);
    const double sine = cross(v, w);
    if (std::abs(sine) < 1e-9) return false;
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
