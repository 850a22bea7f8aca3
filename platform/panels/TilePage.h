// A page of the dialog for fills that repeat a tile.
#pragma once

#include "panels/FillPage.h"

namespace panels {

class TilePage : public FillPage {
 protected:
  using FillPage::FillPage;

  /// The controls for the size and the place of the tiles.
  void bindTiles();
  /// The buttons that fetch something to make a tile of. The user is told when `take` fails.
  void bindSources(std::function<Result(const TileSource&)> take);
  /// As far as tiles can have that size; where they lie stays.
  void setTileSize(double width, double height);

 private:
  fills::TilePlace place() const;
  void bindPlace(int id, NumberFormat format, std::int32_t fills::TilePlace::*part,
                 double scale = 1);

  bool keepsProportions_ = true;
};

}  // namespace panels
