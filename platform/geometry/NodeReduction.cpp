// Fewer nodes for much the same curve.
#include <algorithm>

#include "geometry/Nodes.h"
#include "geometry/PointFit.h"
#include "geometry/nodes/Chain.h"

namespace geometry {

using nodes::Chain;
using nodes::chainsOf;
using nodes::Node;
using nodes::pathOf;

namespace {

/// Which nodes a chain does not need.
class Reduction {
 public:
  // `chain` is held by reference and must outlive this object.
  Reduction(const Chain& chain, double tolerance) : chain_(chain), tolerance_(tolerance) {}

  // Walks from one node that stays to the next and marks what lies between. On a closed chain the
  // indices run on past the size and are taken modulo the count: from node 3 of 5 the walk ends at
  // 8, which is node 3 again.
  std::vector<bool> spare() const {
    const std::size_t count = chain_.size();
    std::vector<bool> spare(count, false);
    // A closed chain begins at a node that stays, if there is one.
    std::size_t first = 0;
    while (chain_.closed && first < count && chain_.nodes[first].enabled) ++first;
    if (first == count) first = 0;
    const std::size_t end = first + (chain_.closed ? count : count - 1);
    for (std::size_t at = first; at < end;) {
      // The first step round a closed chain stops one short of the start. So at least two nodes
      // stay, and no new segment leads from a node back to itself.
      const std::size_t next = farthest(at, chain_.closed && at == first ? end - 1 : end);
      for (std::size_t i = at + 1; i < next; ++i) spare[i % count] = true;
      at = next;
    }
    return spare;
  }

 private:
  /// The last node that one segment can lead to: looked for in growing steps, then by halves.
  std::size_t farthest(std::size_t from, std::size_t end) const {
    // A node that is not enabled has to stay, so no segment may pass over it.
    std::size_t limit = from + 1;
    while (limit < end && chain_.nodes[limit % chain_.size()].enabled) ++limit;
    // The next node is taken without a test, as a segment leads there already. With a limit of 10
    // from node 0 and a fit that holds up to 6, the steps reach 2 and 4 and fail at 8; the halves
    // then reach 6 and fail at 7. The search relies on a run that fails to fit not fitting when it
    // is longer.
    std::size_t good = from + 1, step = 1;
    while (good + step <= limit && leadsTo(from, good + step)) {
      good += step;
      step *= 2;
    }
    for (; step > 0; step /= 2) {
      if (good + step <= limit && leadsTo(from, good + step)) good += step;
    }
    return good;
  }

  bool leadsTo(std::size_t from, std::size_t to) const {
    std::vector<Segment> between;
    // Segment i ends at node i, so the run starts with the one after `from`.
    for (std::size_t i = from + 1; i <= to; ++i) {
      between.push_back(chain_.segment(i % chain_.size()));
    }
    return fitSegments(between).farthest <= tolerance_;
  }

  const Chain& chain_;
  double tolerance_;
};

/// The nodes first to last, counted on over the start of a closed chain, become as few as the
/// tolerance allows.
void evenOut(const Chain& chain, std::size_t first, std::size_t last, double amount,
             Chain& result) {
  constexpr int samples = 12;
  const std::size_t count = chain.size();
  LineDrawnByHand line;
  Box box;
  for (std::size_t i = first + 1; i <= last; ++i) {
    const Segment s = chain.segment(i % count);
    // The end of a segment is left out because the next one starts there; the very last node is
    // added after the loop.
    for (int k = 0; k < samples; ++k) line.points.push_back(s.at(double(k) / samples));
    box.include(s.hull());
  }
  line.points.push_back(chain.nodes[last % count].place);
  line.closed = last - first == count;
  if (!line.closed) {
    // What is smooth with the rest of the curve stays so.
    const std::size_t a = first % count, b = last % count;
    if (chain.nodes[a].joint != Joint::cusp)
      line.leaving = chain.segment((a + 1) % count).tangent(0);
    if (chain.nodes[b].joint != Joint::cusp) line.arriving = chain.segment(b).tangent(1);
  }
  const double size = std::max(box.right - box.left, box.top - box.bottom);
  // The tolerance grows with the size of the run: 800 wide, less high and an amount of 0.5 give
  // 50.
  const Path fitted = fitLine(line, amount * size / 8, 360);
  for (const SegmentPlace place : segmentsOf(fitted)) {
    // `result` must already hold the node where the run begins. A segment therefore adds just its
    // end node, and the one that closes the chain goes into node 0 instead.
    const bool closes = line.closed && place.endsSubpath();
    if (closes) {
      result.setSegment(0, place.segment());
    } else {
      result.append(place.segment(), fitted.types[place.last()].joint(), true);
    }
  }
  if (line.closed) {
    result.nodes.front().joint = fitted.types.front().joint();
  } else {
    // The fit knows nothing of the curve beyond the run, so the joint there comes from the
    // original node.
    result.nodes.back().joint = chain.nodes[last % count].joint;
  }
}

}  // namespace

bool reduceNodes(Path& path, double tolerance) {
  std::vector<Chain> chains = chainsOf(path);
  bool changed = false;
  for (Chain& chain : chains) {
    if (chain.size() < 3) continue;
    const std::vector<bool> spare = Reduction(chain, tolerance).spare();
    if (std::ranges::find(spare, true) == spare.end()) continue;
    chain = chain.without(spare);
    chain.settleJoints();
    changed = true;
  }
  if (changed) path = pathOf(chains);
  return changed;
}

bool smoothNodes(Path& path, double amount) {
  // Written this way round, the test turns away NaN together with zero and less.
  if (!(amount > 0)) return false;
  std::vector<Chain> chains = chainsOf(path);
  bool changed = false;
  for (Chain& chain : chains) {
    const std::size_t count = chain.size();
    const auto enabled = [&](std::size_t i) { return chain.nodes[i % count].enabled; };
    // Begin at a node that stays, or take the whole closed chain at once.
    std::size_t first = 0;
    while (first < count && enabled(first)) ++first;
    if (!chain.closed || first == count) first = 0;
    const bool whole = chain.closed && std::ranges::all_of(chain.nodes, &Node::enabled);
    const std::size_t end = first + (chain.closed ? count : count - 1);

    Chain result{{chain.nodes[first]}, chain.closed};
    for (std::size_t i = first; i < end;) {
      std::size_t last = i;
      while (last < end && enabled(i) && enabled(last + 1)) ++last;
      // A run of two nodes has one segment and nothing to spare. A closed chain with a single
      // enabled node passes too, as its loop runs from 0 to 1.
      if (last - i >= 2 || (whole && last > i)) {
        evenOut(chain, i, last, std::min(amount, 1.0), result);
        changed = true;
        i = last;
        continue;
      }
      ++i;
      const std::size_t node = i % count;
      // Only a closed chain gets here; its first node is in the copy already.
      if (i == first + count) {
        result.setSegment(0, chain.segment(node));
      } else {
        result.append(chain.segment(node), chain.nodes[node].joint, chain.nodes[node].enabled);
      }
    }
    result.settleJoints();
    chain = std::move(result);
  }
  if (changed) path = pathOf(chains);
  return changed;
}

}  // namespace geometry
