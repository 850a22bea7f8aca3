// The faces of an extruded shape in the order in which they are painted, without any mesh: all
// walls stand upright on the shape's plane, so which are seen, and which covers which, is decided
// in that plane, from the point below the eye. That holds however the body is turned.
#pragma once

#include <array>
#include <functional>
#include <vector>

#include "geometry/Warps.h"

namespace geometry {

struct Vector3 {
  double x = 0, y = 0, z = 0;

  friend bool operator==(const Vector3&, const Vector3&) = default;
};
inline double dot(Vector3 a, Vector3 b) {
  return a.x * b.x + a.y * b.y + a.z * b.z;
}

/// The shape lies at z = 0 and its body reaches to z = -depth. All else is measured from the point
/// about which the body turns.
struct Extrusion {
  /// Rows of the rotation.
  std::array<Vector3, 3> turn{{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};
  /// Above the vanishing point. A parallel extrusion is seen from very far away. Below it, the body
  /// grows towards its back, as nothing does that an eye sees; such ones are not turned.
  Vector3 eye;
  double depth = 0;
  /// How high the shape lies above the point about which the body turns.
  double height = 0;
  /// Each wall is followed by its border.
  bool hasEdges = false;
  /// Borders leave out what runs along the outline of the end that is seen, or of the other one,
  /// where these are drawn, too: dashes of two lines would fill each other's gaps.
  bool leavesSeenEnd = false;
  bool leavesOtherEnd = false;
  /// How bright a face is on which no light falls.
  static constexpr double ambient = 0.25;
  /// Towards each light, as long as it is strong. Without any all faces are fully lit.
  std::vector<Vector3> lights;
  /// Neighbouring facets of a smooth wall differ by no more than this, of 1.
  double shadeStep = 1.0 / 64;
  double tolerance = 10;
  /// To which part a place on the outlines belongs: facets end where another one begins.
  std::function<int(RealPoint)> partAt = {};

  Vector3 turned(Vector3 v) const { return {dot(turn[0], v), dot(turn[1], v), dot(turn[2], v)}; }
  Vector3 eyeFromBody() const;
  /// From a cut through the body to the page.
  Projection cutAt(double z) const;
  /// How bright a face is that looks this way, of 1.
  double shade(Vector3 normal) const;
};

struct Face {
  enum class Kind { body, wall, edge, lid, bevel };
  Kind kind = Kind::wall;
  Path path;
  double shade = 1;
  /// -1 for none.
  int part = -1;
};

/// `outlines` neither cross nor overlap (geometry::cleaned). The last face is the lid, if it is
/// seen. With `hasGround` the first is the whole body, which closes the seams between lid and
/// walls.
std::vector<Face> extruded(const Path& outlines, const Extrusion& body, bool hasGround);

/// The slanted edges of a shape between its outlines and those that run so far inside, risen by
/// `height`.
std::vector<Face> bevelled(const Path& outlines, const Extrusion& body, double inset,
                           double height);

}  // namespace geometry
