/*
 * Reads and changes how the tiles of a fill lie, for macros. Getters work on the source's present
 * fill. Setters copy that fill, alter the copy and give it back to the source as the last step, so
 * a failure on the way leaves the source as it was. Position, size and angles go through a
 * TilePlace, which is worked out against the object's frame; shift and mirroring are written
 * straight into the tiling.
 */
#include "module/automation/TiledFill.h"

#include "module/automation/Bound.h"
#include "names/texts/macros.h"

using fills::TilePlace;
using fills::Tiling;

Tiling TiledFill::tiling() const {
  // Holds the fill while the pointer into it is used; the caller gets a copy.
  const fills::FillPtr now = source()->fill();
  const Tiling* const tiling = now->tiling();
  if (!tiling) failAsOther();
  return *tiling;
}
TilePlace TiledFill::place() const {
  const auto place = tilePlace(*source()->fill(), source()->frame());
  if (!place) failAsOther();
  return *place;
}
void TiledFill::setPlace(const TilePlace& place) const {
  fills::Fill changed = fill();
  if (!changed.tiling()) failAsOther();
  // Turning a place back into a tiling needs the frame, and fails if that has no extent to measure
  // by.
  if (!setTilePlace(changed, place, source()->frame()))
    com::fail(E_FAIL, texts::automationNoExtent);
  source()->set(std::move(changed));
}
template <class Change>
void TiledFill::changeTiling(Change change) const {
  fills::Fill changed = fill();
  if (!changed.tiling()) failAsOther();
  change(*changed.tiling());
  source()->set(std::move(changed));
}

void TiledFill::setOriginX(com::Width x) {
  // The whole place is read and written back, so that the values not named here are kept.
  TilePlace moved = place();
  moved.originX = x;
  setPlace(moved);
}
void TiledFill::setOriginY(com::Height y) {
  TilePlace moved = place();
  moved.originY = y;
  setPlace(moved);
}
void TiledFill::setTileWidth(com::Width width) {
  needWithin("TileWidth", width, Tiling::smallest, Tiling::greatest);
  TilePlace sized = place();
  sized.width = width;
  setPlace(sized);
}
void TiledFill::setTileHeight(com::Height height) {
  needWithin("TileHeight", height, Tiling::smallest, Tiling::greatest);
  TilePlace sized = place();
  sized.height = height;
  setPlace(sized);
}
void TiledFill::setSkewAngle(double degrees) {
  constexpr int most = 89;
  needFinite({degrees});
  // Passes a number that is surely out of range. An angle of 89.4 is reported as 90, whereas cut
  // to a whole number it would be 89 and pass.
  if (std::abs(degrees) > most) needWithin("SkewAngle", degrees > 0 ? 90 : -90, -most, most);
  TilePlace skewed = place();
  skewed.skew = angleOf(degrees);
  setPlace(skewed);
}
void TiledFill::setRotationAngle(double degrees) {
  TilePlace turned = place();
  turned.rotation = angleOf(degrees);
  setPlace(turned);
}

void TiledFill::setOffsetType(kvtTileOffsetType type) {
  // A macro can pass any number as the type, so it is checked before it is compared.
  needWithin("TileOffsetType", int(type), 0, 1);
  changeTiling([&](Tiling& tiling) { tiling.shiftsColumns = type == kvtTileOffsetType::columns; });
}
void TiledFill::setOffset(int percent) {
  needWithin("TileOffset", percent, 0, 100);
  changeTiling([&](Tiling& tiling) { tiling.shift = percent; });
}
void TiledFill::setMirrored(bool on) {
  changeTiling([&](Tiling& tiling) { tiling.mirrored = on; });
}
void TiledFill::setFollowsShape(bool on) {
  // followsShape() also fails for a fill without tiles, so what follows has a tiling to change.
  if (followsShape() == on) return;
  fills::Fill changed = fill();
  if (!setFollowsObject(changed, on, source()->frame()))
    com::fail(E_FAIL, texts::automationNoExtent);
  source()->set(std::move(changed));
}

std::vector<com::Row> TiledFill::tileRows() {
  using T = TiledFill;
  using com::property;
  return {
      property("OriginX", &T::originX, &T::setOriginX),
      property("OriginY", &T::originY, &T::setOriginY),
      property("TileWidth", &T::tileWidth, &T::setTileWidth),
      property("TileHeight", &T::tileHeight, &T::setTileHeight),
      property("TileOffsetType", &T::offsetType, &T::setOffsetType),
      property("TileOffset", &T::offset, &T::setOffset),
      property("SkewAngle", &T::skewAngle, &T::setSkewAngle),
      property("RotationAngle", &T::rotationAngle, &T::setRotationAngle),
      property("TransformWithShape", &T::followsShape, &T::setFollowsShape),
      property("MirrorFill", &T::isMirrored, &T::setMirrored),
  };
}
