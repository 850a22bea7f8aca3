// Remembers which parts of a picture changed, however many strokes they came from.
#pragma once

#include <cstdint>
#include <vector>

#include "base/Geometry.h"

namespace surface {

/// The picture is cut into tiles of 64 by 16 pixels, and each remembers the box around its changes.
/// So a thin line stays a thin area, and a thousand strokes are no more than the tiles they cross.
class Changes {
 public:
  static constexpr int tileWidth = 64;
  static constexpr int tileHeight = 16;

  void resize(PixelSize size);

  bool isEmpty() const { return empty_; }
  /// Pixels of one row within one tile: bit 0 is the leftmost.
  void add(int y, int tileColumn, std::uint64_t pixels) {
    Tile& tile = tiles_[std::size_t(y / tileHeight) * columns_ + tileColumn];
    tile.pixels |= pixels;
    tile.rows |= std::uint16_t(1u << y % tileHeight);
    empty_ = false;
  }
  /// An area that lies within the picture.
  void add(const PixelRect& area);
  /// All changes as few rectangles, and forgets them.
  std::vector<PixelRect> take();

 private:
  struct Tile {
    std::uint64_t pixels = 0;
    std::uint16_t rows = 0;
  };

  /// The boxes of one row of tiles; neighbours that continue each other are one.
  std::vector<PixelRect> boxesOfRow(int row) const;

  int columns_ = 0;
  int rows_ = 0;
  bool empty_ = true;
  std::vector<Tile> tiles_;
};

}  // namespace surface
