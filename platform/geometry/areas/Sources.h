// The outlines that take part in an operation on areas, made ready for it.
#pragma once

#include <clipper.hpp>
#include <span>
#include <vector>

#include "geometry/BoxTree.h"
#include "geometry/Segment.h"

namespace geometry::areas {

/// Nodes and curves no farther apart than this count as touching: 0.4 micrometres.
constexpr double closeness = 4;

/// Technical drawings are full of shapes that share edges. So nodes that nearly coincide are made
/// one, nodes that lie on another's curve become nodes of it too, and equal curves are flattened to
/// the very same points. Then what is shared cancels out exactly.
class Sources {
 public:
  /// Open subpaths are closed by a line. The flattened outlines stay within the tolerance.
  Sources(std::span<const Path> shapes, double tolerance);

  double tolerance() const { return tolerance_; }
  const std::vector<Segment>& segments() const { return segments_; }
  /// Segments of one outline follow each other; this is its number.
  std::size_t outlineOf(std::size_t segment) const { return outlineOf_[segment]; }
  /// Finds segments by place.
  const BoxTree& tree() const { return tree_; }
  /// The flattened outlines of one shape.
  const ClipperLib::Paths& polygons(std::size_t shape) const { return polygons_[shape]; }

 private:
  struct Outline {
    std::size_t shape = 0;
    std::size_t first = 0;
    std::size_t last = 0;
  };
  /// A node of another outline on a segment.
  struct Contact {
    double t = 0;
    Point node;
  };

  void collect(std::span<const Path> shapes);
  std::vector<std::vector<Contact>> findContacts() const;
  void flatten(const std::vector<std::vector<Contact>>& contacts);

  double tolerance_;
  std::vector<Segment> segments_;
  std::vector<std::size_t> outlineOf_;
  std::vector<Outline> outlines_;
  BoxTree tree_;
  std::vector<ClipperLib::Paths> polygons_;
};

}  // namespace geometry::areas
