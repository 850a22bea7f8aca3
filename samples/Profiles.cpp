#include "Profiles.h"

#include "document/ShownAxes.h"

namespace samples {

namespace {

/// Seen from the right and from above. The others are its mirror images.
struct Projection {
  const char* name;
  /// How far the axes to the right and towards the viewer lean down, in degrees.
  double x, z;
  /// Unless the scales are the true ones: how long depth is shown, beside lengths of 1.
  double depth = 0;
};

constexpr Projection projections[] = {{"Isometric", 30, 30},
                                      {"Dimetric", 7.180756, 41.409622},
                                      {"Trimetric", 15, 45},
                                      {"Cavalier", 0, 45, 1},
                                      {"Cabinet", 0, 45, 0.5}};

DrawingProfileParams profileOf(const Projection& projection, bool fromLeft, bool fromBelow) {
  DrawingProfileParams profile;
  profile.name = projection.name;
  if (fromLeft || fromBelow) profile.name += " from ";
  if (fromBelow) profile.name += "below";
  if (fromLeft) profile.name += fromBelow ? " left" : "the left";
  const auto scales = ComputeTrueScales({projection.x, 90, projection.z});
  const double depth = projection.depth;
  profile.xScale = depth > 0 ? 1 : scales->x;
  profile.yScale = depth > 0 ? 1 : scales->y;
  profile.zScale = depth > 0 ? depth : scales->z;
  const double down = fromBelow ? -1 : 1, x = projection.x * down, z = projection.z * down;
  profile.xAxis = toAngle(fromLeft ? x : -x);
  profile.zAxis = toAngle(fromLeft ? -z : 180 + z);
  for (Angle* angle : {&profile.xAxis, &profile.zAxis})
    if (*angle < 0) *angle += 360 * angleUnitsPerDegree;
  return profile;
}

}  // namespace

std::vector<DrawingProfileParams> profiles() {
  std::vector<DrawingProfileParams> profiles;
  for (const Projection& projection : projections) {
    for (const bool fromBelow : {false, true}) {
      profiles.push_back(profileOf(projection, false, fromBelow));
      // An isometric one has the same axes from both sides.
      if (projection.x != projection.z) profiles.push_back(profileOf(projection, true, fromBelow));
    }
  }
  return profiles;
}

}  // namespace samples
