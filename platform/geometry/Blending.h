// Shapes between two others.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "geometry/Segment.h"

namespace geometry {

/// Gives both shapes the same nodes, so that every step is a mean of their points. The steps have
/// few more nodes than the richer shape, and corners travel to corners.
class Blend {
 public:
  /// Nodes at which closed outlines begin to be matched, counted from 1 in the order of the path; 0
  /// lets the points travel least.
  struct Starts {
    int from = 0;
    int to = 0;
  };
  Blend(const Path& start, const Path& end) : Blend(start, end, Starts()) {}
  Blend(const Path& start, const Path& end, const Starts& starts);

  /// 0 is the start, 1 the end. Empty when one of both has no line.
  Path step(double t) const;

 private:
  /// Nodes that are no sharper count as smooth.
  static constexpr double smooth = 0.1;
  /// One subpath.
  struct Ring {
    std::vector<Segment> curves;
    bool closed = false;

    double area() const;
    Box box() const;
    void reverse();
    std::vector<double> fractions() const;
    double sharpness(std::size_t node) const;
    bool isRound() const;
    void addNodesBetween();
  };
  static std::vector<Ring> ringsOf(const Path& path);
  /// The ring and the curve in it that begin with a node; none for 0.
  static std::optional<std::pair<std::size_t, std::size_t>> findNode(const std::vector<Ring>& rings,
                                                                     const Path& path, int node);
  /// Lets the rings with these nodes become each other, and begin there. Answers their place.
  std::optional<std::size_t> beginAt(const Path& start, const Path& end, const Starts& starts);
  static void chooseStarts(Ring& poor, Ring& rich);
  static void addPartners(const Ring& poor, Ring& rich);
  static std::vector<std::size_t> partners(const Ring& poor, const Ring& rich);
  static void equalise(Ring& poor, const Ring& rich);
  static void addPoints(std::vector<Ring>& fewer, const std::vector<Ring>& more);

  std::vector<Ring> from_, to_;
};

}  // namespace geometry
