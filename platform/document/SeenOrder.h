// Parts that are turned or mirrored together where they stand cover others of them than before.
// Copies that leave their originals come to lie behind what covers them there.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "document/BuiltBody.h"
#include "document/Draft.h"

namespace document {

class Standing;

class SeenOrder {
 public:
  SeenOrder() = default;
  /// Asks where all parts stand before they are changed, on a plane that lies so high.
  /// Copies that lead away from the viewer lie behind what they reach into.
  SeenOrder(std::shared_ptr<Standing> standing, const Version& version,
            const std::vector<NodeId>& nodes, double level, bool leadAway = false);

  /// Lays parts behind those that cover them now, or would if one of them were higher. On the page
  /// `change` is what was done on the ground, and `growth` says how much higher all has become.
  void layAnew(Draft& draft, const Matrix& change, double growth) const;

 private:
  struct Part {
    /// A symbol counts as one.
    NodeId id;
    /// As high as they are above the plane, with feet where they would be seen on that.
    std::vector<BuiltBody::Block> blocks;
  };
  struct Changed {
    Part part;
    const Part* before;
    Rect room;
  };
  enum class Place { apart, before, behind, unknown };
  struct Relation {
    Place place = Place::apart;
    /// Otherwise none covers the other yet.
    bool isSeen = false;
  };
  /// None for what leaves the plane in no known way.
  std::optional<Part> partOf(const Version& version, const Node& piece) const;
  Relation compare(const Part& one, const Part& other) const;
  /// Around what would be seen of a part that gets several times as high.
  Rect roomOf(const Part& part) const;
  void layTogether(Draft& draft, std::vector<Changed> all) const;
  /// As a whole, so that others are left alone.
  void layAmongOthers(Draft& draft, const std::vector<Changed>& all) const;

  std::shared_ptr<Standing> standing_;
  double level_ = 0;
  bool leadAway_ = false;
  std::vector<Part> parts_;
  /// All that was copied, and still lies on its originals in this version. None where nothing was.
  std::vector<NodeId> copies_;
  Version withOriginals_;
  /// To the viewer.
  RealPoint out_;
};

}  // namespace document
