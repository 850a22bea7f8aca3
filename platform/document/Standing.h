// What stands on what, and how high that is. The page doesn't tell how high things lie. But who
// draws a part over the top of a body means that it stands there: it is seen beside its place on
// the ground, by as much as that body is high, and all below it.
#pragma once

#include <functional>
#include <optional>
#include <unordered_map>

#include "document/Version.h"
#include "geometry/Path.h"

namespace document {

/// What carries a part.
struct Face {
  /// What the body was made from that has the face; null for the ground.
  const Node* body = nullptr;
  /// How much higher than the foot of that body it is seen. None where nobody knows: some bodies
  /// reach down from their shape, others were drawn by their front.
  std::optional<RealPoint> height = RealPoint();
};

/// Remembers what it was asked: one is enough for a whole change.
class Standing {
 public:
  /// All stands on `plane`. Without `carries` whatever is drawn can carry others.
  Standing(const Version& version, const Matrix& plane,
           std::function<bool(const Node& shape)> carries = {});

  /// On which a part stands.
  Face below(const Node& part);
  /// That of the part itself which is seen at a place of it, or else the one on which it stands.
  Face at(const Node& part, RealPoint place);
  /// Whichever is seen there.
  Face at(RealPoint place);

  /// How high two faces are seen above the one that carries both, if that is known.
  std::optional<std::pair<RealPoint, RealPoint>> heightsOf(Face one, Face other);

 private:
  struct Top {
    Face face;
    /// What it covers on the page.
    geometry::Path area;
  };
  const std::vector<Top>& topsOf(const Node& shape);
  /// From the plane, and not drawn by its front.
  bool isPulledUp(const Node& shape) const;
  /// Behind a part the frontmost in an area, or the highest if that is its foot.
  Face find(const geometry::Path& area, const Node* part, bool isFoot);
  /// Where a part hangs on the side of a body, as a terminal box on its motor.
  Face beside(const Node& part, const Node& holder) const;

  const Version& version_;
  Matrix plane_;
  std::function<bool(const Node&)> carries_;
  std::unordered_map<NodeId, Face> below_;
  std::unordered_map<NodeId, std::vector<Top>> tops_;
};

}  // namespace document
