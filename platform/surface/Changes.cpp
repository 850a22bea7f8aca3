/*
 * Collects changed pixels in a grid of tiles and hands them out as rectangles. resize lays out the
 * grid and must come before the first add. add marks columns and rows in the masks of the tiles it
 * touches. take turns the masks into boxes, one row of tiles at a time through boxesOfRow, joins
 * them downwards and clears the grid for the next round.
 */
#include "surface/Changes.h"

#include <bit>

namespace surface {
namespace {

/// With more pieces than this, showing them one by one takes longer than showing a little too much.
constexpr std::size_t mostPieces = 256;

/// Pieces that are no farther apart are shown together, so that a dotted line is one piece.
constexpr int smallGap = 8;

// Sets the bits from first up to, but not including, end: 2 and 5 give binary 11100. end must be 1
// to 64 and first below 64, as a shift by 64 bits is undefined.
std::uint64_t bitsBetween(int first, int end) {
  return (~std::uint64_t(0) << first) & (~std::uint64_t(0) >> (64 - end));
}

}  // namespace

void Changes::resize(PixelSize size) {
  columns_ = (size.width + tileWidth - 1) / tileWidth;
  rows_ = (size.height + tileHeight - 1) / tileHeight;
  tiles_.assign(std::size_t(rows_) * columns_, {});
  empty_ = true;
}

void Changes::add(const PixelRect& area) {
  if (area.isEmpty()) return;
  for (int row = area.top / tileHeight; row * tileHeight < area.bottom; ++row) {
    // Places within this row of tiles: an area from y 10 to 20 marks 10 to 16 in row 0 and 0 to 4
    // in row 1.
    const int top = std::max(area.top - row * tileHeight, 0);
    const int bottom = std::min(area.bottom - row * tileHeight, tileHeight);
    for (int column = area.left / tileWidth; column * tileWidth < area.right; ++column) {
      Tile& tile = tiles_[std::size_t(row) * columns_ + column];
      tile.rows |= std::uint16_t((1u << bottom) - (1u << top));
      tile.pixels |= bitsBetween(std::max(area.left - column * tileWidth, 0),
                                 std::min(area.right - column * tileWidth, tileWidth));
    }
  }
  empty_ = false;
}

std::vector<PixelRect> Changes::boxesOfRow(int row) const {
  std::vector<PixelRect> result;
  for (int column = 0; column < columns_; ++column) {
    const Tile& tile = tiles_[std::size_t(row) * columns_ + column];
    if (!tile.rows) continue;
    const int x = column * tileWidth, y = row * tileHeight;
    const PixelRect box{x + std::countr_zero(tile.pixels), y + std::countr_zero(tile.rows),
                        x + tileWidth - std::countl_zero(tile.pixels),
                        y + tileHeight - std::countl_zero(tile.rows)};
    // Top and bottom must be equal, so that joining adds no more than the gap. A box that ends at
    // 60 takes in one that starts at 68, but not one at 69.
    const bool continues = !result.empty() && result.back().right + smallGap >= box.left &&
                           result.back().top == box.top && result.back().bottom == box.bottom;
    if (continues) {
      result.back().right = box.right;
    } else {
      result.push_back(box);
    }
  }
  return result;
}

std::vector<PixelRect> Changes::take() {
  if (empty_) return {};
  std::vector<PixelRect> result;
  std::vector<PixelRect> rowBoxes;  // one for each row of tiles, should there be too many pieces
  // Indices, because result may move its elements as it grows. A piece that finds no continuation
  // in one row of tiles is not carried into next, so it can't be extended later.
  std::vector<std::size_t> open, next;  // pieces that reach down to the row in hand
  for (int row = 0; row < rows_; ++row) {
    PixelRect whole;
    next.clear();
    for (const PixelRect& box : boxesOfRow(row)) {
      whole = whole.united(box);
      const auto above = std::find_if(open.begin(), open.end(), [&](std::size_t i) {
        return result[i].left == box.left && result[i].right == box.right &&
               result[i].bottom + smallGap >= box.top;
      });
      if (above != open.end()) {
        result[*above].bottom = box.bottom;
        next.push_back(*above);
      } else {
        next.push_back(result.size());
        result.push_back(box);
      }
    }
    if (!whole.isEmpty()) rowBoxes.push_back(whole);
    open.swap(next);
  }
  std::fill(tiles_.begin(), tiles_.end(), Tile{});
  empty_ = true;
  return result.size() > mostPieces ? rowBoxes : result;
}

}  // namespace surface
