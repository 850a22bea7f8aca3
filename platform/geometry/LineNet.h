// Many lines, cut at the places where they meet - but only there where somebody looks, so that a
// look among thousands costs no more than one among a few.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "geometry/BoxTree.h"
#include "geometry/Places.h"

namespace geometry {

class LineNet {
 public:
  /// A piece between two meeting places, walked one way. Its region lies on the left.
  using Side = std::size_t;
  static Side opposite(Side side) { return side ^ 1; }

  /// Open ends that miss another line by no more than `gap`, seen along their own way, meet it all
  /// the same; those that nearly touch one do so in any direction.
  LineNet(std::span<const Path> outlines, double gap);

  /// Walks on along the border of the region.
  Side next(Side side);
  std::size_t startOf(Side side) const { return edges_[side / 2].ends[side % 2]; }
  Segment curveOf(Side side) const;

  struct Sight {
    Side side = 0;
    double x = 0;
  };
  /// What is seen from a place when one looks to the left, up to a place there.
  std::optional<Sight> leftOf(RealPoint place, double farthest = -HUGE_VAL);

  /// Lines that may lie in an area, and the border that each shows to the left at its outermost
  /// place there.
  struct Outermost {
    std::size_t line = 0;
    double t = 0;
    RealPoint place;
  };
  std::vector<Outermost> outermostIn(const Box& area) const;
  std::optional<Side> leftSideOf(const Outermost& outermost);

  /// A closed border. Pieces of one line become one again.
  Path pathOf(const std::vector<Side>& border) const;

 private:
  struct Edge {
    Segment curve;
    std::size_t ends[2] = {};
    /// The line that it is from, and between which parameters.
    std::size_t line = 0;
    double from = 0;
    double to = 1;
  };
  /// An end that may meet another line further on.
  struct OpenEnd {
    bool isOpen = false;
    bool isKnown = false;
    /// The line that it meets, and where.
    std::optional<std::pair<std::size_t, double>> meets;
  };
  struct Line {
    Segment segment;
    OpenEnd ends[2] = {};
    bool isCut = false;
    /// Where each of its pieces ends, and the edge there. Several lines share one where they run
    /// along each other.
    std::vector<std::pair<double, std::size_t>> pieces;
  };
  struct Node {
    std::vector<Side> leaving;
    bool isWhole = false;
    bool isSorted = false;
  };

  void cut(std::size_t line);
  void add(std::size_t line, double from, double to);
  std::size_t nodeAt(RealPoint place);
  /// Cuts all lines that pass there, and puts what leaves into its order, counter-clockwise.
  const std::vector<Side>& around(std::size_t node);
  /// The side whose region lies in a direction from a node.
  std::optional<Side> towards(std::size_t node, RealPoint way);
  std::optional<Side> sideAt(std::size_t line, double t, bool isFromRight);
  /// The way on which an open end of a line bridges a gap.
  Segment aheadOf(std::size_t line, int end) const;
  /// Finds out what an open end of a line meets: another line, or one that is led on as well.
  const OpenEnd& endOf(std::size_t line, int end);

  std::vector<Line> lines_;
  BoxTree tree_;
  double gap_;
  std::vector<Edge> edges_;
  std::vector<Node> nodes_;
  Places places_;
};

}  // namespace geometry
