// Where on the page a fill lies: fountains in the object's box, tiles and hatches by their matrix.
#pragma once

#include <optional>

#include "fills/Fill.h"

namespace fills {

/// The object that is filled.
struct Frame {
  /// The box of its path, in the path's own coordinates.
  Rect box;
  /// From those to the page's.
  Matrix toPage;
};

/// Fountains keep their angle relative to the object; users and macros see the one on the page.
Angle angleOnPage(Angle ofFountain, const Matrix& toPage);
Angle angleInObject(Angle onPage, const Matrix& toPage);

/// A fountain laid on an object.
struct LaidFountain {
  LaidFountain(const Fountain& fountain, const Frame& frame);

  FountainType type;
  /// From the page to where the first colour gives way to the last one: linear from x = 0 to 1,
  /// radial from a distance of 1 to 0, square likewise with the greater of the two coordinates,
  /// conical to both sides from the left to the right half of the x axis.
  Matrix toUnit;
  /// Of radial ones: where the last colour stands, less than 1 from the centre.
  RealPoint light;

  /// How far the colours have run at a place of the page: from 0 to 1.
  double at(RealPoint page) const;
};

/// Of a place in a radial fountain, in the coordinates of LaidFountain: from 0 at its light to 1 at
/// its edge.
double distanceFromLight(RealPoint place, RealPoint light);

/// The arrow that users drag to lay a fountain, on the page. Of all but linear fountains it begins
/// in the centre.
FountainSpan arrowOf(const Fountain& fountain, const Frame& frame);
/// Refuses an arrow without length, and one across a straight line.
bool setArrow(Fountain& fountain, const FountainSpan& onPage, const Frame& frame);

/// The place of a fill's tiles in plain numbers, as users and macros see it.
struct TilePlace {
  /// Of a corner of the first tile, from the lower left corner of the object.
  std::int32_t originX = 0;
  std::int32_t originY = 0;
  /// -89 to 89 degrees.
  Angle skew = 0;
  Angle rotation = 0;
  /// On the page. 0 keeps the size that is there.
  std::int32_t width = 0;
  std::int32_t height = 0;

  friend bool operator==(const TilePlace&, const TilePlace&) = default;
};

/// None for fills without tiles.
std::optional<TilePlace> tilePlace(const Fill& fill, const Frame& frame);
/// What is set reads back the same. False, and no change, for fills without tiles, for skews and
/// sizes out of range, and for objects that are flattened to a line.
bool setTilePlace(Fill& fill, const TilePlace& place, const Frame& frame);

/// The first tile, from (0, 0) at its lower left corner to (1, 1), on the page.
Matrix tileToPage(const Fill& fill, const Frame& frame);

/// Lets tiles or a hatch follow the object's transformations, or no longer. Nothing moves now.
/// False, and no change, for other fills and for objects that are flattened to a line.
bool setFollowsObject(Fill& fill, bool on, const Frame& frame);
/// The same for the lines of a hatch that does not follow as a whole.
bool setLinesFollowObject(Fill& fill, bool on, const Frame& frame);

/// From the coordinates in which the lines of a hatch are told to the page.
Matrix hatchToPage(const Fill& fill, const Frame& frame);

/// A matrix in plain numbers: first stretched, then skewed, then rotated.
struct Stretching {
  double x = 1;
  double y = 1;
  double skewDegrees = 0;
  double rotationDegrees = 0;

  static Stretching of(const Matrix& matrix);
  Matrix matrix() const;
};

}  // namespace fills
