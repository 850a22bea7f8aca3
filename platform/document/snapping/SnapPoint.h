// What a pointer can snap to.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <vector>

#include "document/NodeTypes.h"
#include "geometry/Segment.h"

namespace document {

/// Of two points at much the same distance that of the lower number wins.
enum class SnapKind : std::uint8_t {
  quadrant = 0,  ///< the outermost points of circles, the ends of an ellipse's axes
  node = 1,
  centre = 2,
  lineEnd = 3,  ///< of a line of text
  guidelineCorner = 4,
  crossing = 5,
  midpoint = 6,
  tangent = 7,        ///< seen from the anchor
  perpendicular = 8,  ///< the foot of one from the anchor
  baseline = 9,       ///< of a line of text
  guidelineSide = 10,
  edge = 11,
  guideTick = 12,
  guide = 13,
  grid = 15,
};

class SnapKinds {
 public:
  constexpr SnapKinds() = default;
  constexpr SnapKinds(std::initializer_list<SnapKind> kinds) {
    for (const SnapKind kind : kinds) add(kind);
  }
  static constexpr SnapKinds all() {
    SnapKinds kinds;
    kinds.bits_ = ~0u;
    return kinds;
  }
  constexpr void add(SnapKind kind) { bits_ |= 1u << int(kind); }
  constexpr void remove(SnapKind kind) { bits_ &= ~(1u << int(kind)); }
  constexpr bool isEmpty() const { return bits_ == 0; }
  constexpr bool has(SnapKind kind) const { return bits_ >> int(kind) & 1; }
  constexpr bool hasAny(SnapKinds kinds) const { return bits_ & kinds.bits_; }

 private:
  std::uint32_t bits_ = 0;
};

/// Names a point within its object, so that other objects can be tied to it. A node has the number
/// of its point in the path, from 0.
namespace snapIndex {
constexpr int none = -1;
constexpr int centre = -2;
/// Corners of the box: upper left, upper right, lower left, lower right.
constexpr int firstCorner = -3;
/// The middles of the box's sides, or the quadrants of a circle: top, bottom, left, right.
constexpr int firstSide = -7;
/// The middle of the path's first segment; the others follow downwards.
constexpr int firstMidpoint = -11;
}  // namespace snapIndex

/// Something straight or curved that the pointer can keep to.
struct SnapLine {
  geometry::Segment segment;
  /// Goes on beyond both ends; only lines do.
  bool isEndless = false;
  SnapKind kind = SnapKind::edge;
  NodeId object = noNode;
  /// How far to the right of its place on its own page it is seen: that one faces the page in use.
  std::int32_t aside = 0;
  /// The place nearest to the pointer. Surroundings finds it.
  RealPoint nearest{};
  double distance = 0;
};

struct SnapPoint {
  SnapKind kind = SnapKind::edge;
  RealPoint place;
  NodeId object = noNode;
  int index = snapIndex::none;
  /// Where straight lines lead from here: guides can prolong them.
  std::vector<RealPoint> directions{};
  /// The line on which it lies, and the one that crosses it there, by their numbers in
  /// Surroundings::lines().
  int line = -1;
  int crossingLine = -1;
  /// As with a line. Nothing can be tied to objects of another page.
  std::int32_t aside = 0;
};

}  // namespace document
