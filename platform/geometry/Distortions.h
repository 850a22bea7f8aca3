// Distortions that are no maps of the plane: they treat nodes apart from their controls, or go by
// the length of the outline.
#pragma once

#include <cstdint>

#include "geometry/Path.h"

namespace geometry {

/// Moves nodes towards the centre and their controls away from it: 1 brings the nodes there, a
/// negative strength does the reverse.
Path pushed(const Path& path, RealPoint centre, double strength);

struct Zigzag {
  /// How far the teeth reach to both sides.
  double height = 0;
  /// On the longest subpath; the others get as many for their length.
  int teeth = 0;
  bool isSmooth = false;
  /// Teeth of different height, the same ones for the same seed.
  bool isRandom = false;
  std::uint32_t seed = 0;
  /// The teeth shrink with the distance from the centre, to nothing at the radius; 0 for none.
  RealPoint centre{};
  double radius = 0;
};
Path zigzagged(const Path& path, const Zigzag& zigzag);

}  // namespace geometry
