/*
 * Repeats objects across an area, row by row, as one logged operation. The settings are checked
 * before anything is copied, so a refused tiling has not touched the draft, and one that is
 * switched off succeeds without doing anything.
 */
#include "document/operations/Tiling.h"

#include "document/LinkPlaces.h"
#include "document/Log.h"
#include "document/TransactionTable.h"
#include "names/texts/operations.h"

Result LogSymbolClone(const document::Subject& objects, const IDrawSymbolCloneData& tiling) {
  IDrawSymbolCloneData data = tiling;
  return document::log(objects, document::Operation::tile, data);
}

namespace document::operations {

namespace {

/// More would be a pattern, and bring any machine to its knees.
constexpr std::int64_t mostTiles = 10'000;

// A length of 100 with a side of 30 gives 3 whole tiles; one of 20 still gives 1.
std::int64_t tilesIn(std::int64_t length, std::int32_t side) {
  return std::max<std::int64_t>(length / side, 1);
}

}  // namespace

Result tile(Work& work, IDrawSymbolCloneData& data) {
  if (!data.isOn) return {};
  const std::int32_t height = data.isProportional ? data.width : data.height;
  if (data.width <= 0 || height <= 0) return refused(texts::operationNoTileSize);
  const std::int64_t columns = tilesIn(data.area.width(), data.width);
  const std::int64_t rows = tilesIn(data.area.height(), height);
  // Objects are counted, not tiles: 3 objects in 60 by 60 tiles make 10,800 and are refused.
  if (columns * rows * std::ssize(work.nodes) > mostTiles)
    return refused(texts::operationTooManyTiles);
  const std::vector<NodeId> originals = work.stacked();
  for (std::int64_t row = 0; row < rows; ++row) {
    const bool isShifted = data.placement == IDrawSymbolCloneData::shifted && row % 2 == 1;
    // The last one of a shifted row would reach beyond the area.
    const std::int64_t last = isShifted && columns > 1 ? columns - 1 : columns;
    // The originals are the first tile of the first row, which therefore begins at column 1.
    for (std::int64_t column = row == 0 ? 1 : 0; column < last; ++column) {
      const auto copies = work.draft.copy(
          originals, [](const Node& original) { return Spot::frontOf(original.parent); });
      forgetBookmarks(work.draft, copies);
      const auto across = std::int32_t(column * data.width + (isShifted ? data.width / 2 : 0));
      // Rows follow downwards, hence the minus.
      for (const NodeId copy : copies) work.draft.shift(copy, across, -std::int32_t(row * height));
    }
  }
  return {};
}

}  // namespace document::operations
