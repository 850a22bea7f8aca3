// Parts that are turned or mirrored together where they stand cover others of them than before.
#pragma once

#include <vector>

#include "document/BuiltBody.h"
#include "document/Draft.h"

namespace document {

class Standing;

class SeenOrder {
 public:
  SeenOrder() = default;
  /// Asks where all parts stand before they are changed.
  SeenOrder(Standing& standing, const Version& version, const std::vector<NodeId>& nodes);

  /// Lays parts behind those that cover them now, or would if one of them were higher. On the page
  /// `change` is what was done on the ground, and `growth` says how much higher all has become.
  void layAnew(Draft& draft, const Matrix& change, double growth) const;

 private:
  struct Part {
    /// A symbol counts as one.
    NodeId id;
    /// As high as they are above the ground of all, with feet where they would be seen on that.
    std::vector<BuiltBody::Block> blocks;
  };
  enum class Place { apart, before, behind, unknown };
  struct Relation {
    Place place = Place::apart;
    /// Otherwise none covers the other yet.
    bool isSeen = false;
  };
  Relation compare(const Part& one, const Part& other) const;
  /// Around what would be seen of a part that gets several times as high.
  Rect roomOf(const Part& part) const;

  std::vector<Part> parts_;
  /// To the viewer.
  RealPoint out_;
};

}  // namespace document
