// How the tiles of a pattern or a texture lie, with the rows for macros.
#pragma once

#include "module/automation/FillSource.h"
#include "module/automation/LookChoices.h"

// Gives the parts of a fill source that have tiles their common properties. Each getter asks
// tiling() or place() afresh and so fails once the fill has no tiles; setters write a changed fill
// back to the source. Nothing is stored here.
class TiledFill : public FillPart {
 public:
  /// Of the first tile, from the lower left corner of the object.
  com::Width originX() const { return place().originX; }
  com::Height originY() const { return place().originY; }
  void setOriginX(com::Width x);
  void setOriginY(com::Height y);
  com::Width tileWidth() const { return place().width; }
  com::Height tileHeight() const { return place().height; }
  void setTileWidth(com::Width width);
  void setTileHeight(com::Height height);
  double skewAngle() const { return toDegrees(place().skew); }
  double rotationAngle() const { return toDegrees(place().rotation); }
  void setSkewAngle(double degrees);
  void setRotationAngle(double degrees);
  // False becomes 0 and true 1, the same two numbers that setOffsetType() lets through.
  kvtTileOffsetType offsetType() const { return kvtTileOffsetType(tiling().shiftsColumns); }
  void setOffsetType(kvtTileOffsetType type);
  int offset() const { return tiling().shift; }
  void setOffset(int percent);
  bool isMirrored() const { return tiling().mirrored; }
  void setMirrored(bool on);
  bool followsShape() const { return tiling().followsObject; }
  void setFollowsShape(bool on);

 protected:
  using FillPart::FillPart;

  // For the deriving classes to put among their own rows.
  static std::vector<com::Row> tileRows();

 private:
  fills::Tiling tiling() const;
  fills::TilePlace place() const;
  // Const because it changes the source and not this object.
  void setPlace(const fills::TilePlace& place) const;
  template <class Change>
  void changeTiling(Change change) const;
};
