// Makes the tiles of patterns out of drawings and pictures.
#pragma once

#include "display/Scene.h"
#include "fills/Fill.h"

namespace panels {

/// Objects of a drawing that are to become a tile.
struct TileSource {
  std::string name;
  document::Version version;
  /// Sorted; empty for all that is printed of the first page.
  std::vector<document::NodeId> objects = {};
};

enum class TileKind : std::uint8_t {
  /// Shapes and letters stay lines; what only pixels can show becomes a picture.
  asNeeded,
  /// What only pixels can show becomes a picture within the drawing.
  drawing,
  picture,
};

/// A pattern whose tiles have the size of the objects, as far as tiles can. A small page is a tile
/// with its margins, and so is one that the objects reach beyond.
Outcome<fills::Fill> patternOf(const TileSource& source, const display::Look& look,
                               TileKind kind = TileKind::asNeeded);

/// What is darker than a middle grey becomes the foreground.
Outcome<fills::DotPattern::Dots> dotsOf(const TileSource& source, const display::Look& look);

}  // namespace panels
