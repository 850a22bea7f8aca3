/*
 * Copies the objects of a definition into a temporary drawing and paints the active page of that
 * drawing into a square bitmap. The given version is only read, so making a picture leaves no
 * trace in the document.
 */
#include "module/symbols/SymbolPicture.h"

#include <algorithm>

#include "display/Painting.h"
#include "document/DocumentData.h"
#include "document/PageTree.h"

using document::NodeId;
using document::Version;

CBitmap pictureOfSymbol(const Version& version, NodeId definition, int side) {
  document::Drawing drawing = document::newDrawing(version.preferences());
  document::Draft draft(drawing.version, drawing.lastId);
  std::vector<NodeId> members;
  // Collected from back to front, because each copy is aimed at the front of the same layer.
  version.find(definition)->children.fromBack([&](NodeId id) { members.push_back(id); });
  const auto front = document::Spot::frontOf(drawing.version.data().activeLayer);
  draft.copyFrom(version, members, [&](const document::Node&) { return front; });
  if (members.empty() || !draft.settle()) return {};
  // Measured in the source version. The 1.0 below keeps the division sound for a symbol without
  // extent.
  const Rect box = version.paintedBox(*version.find(definition));
  const double longest = std::max({double(box.width()), double(box.height()), 1.0});
  const int margin = side / 16;
  const double scale = (side - margin) / longest;
  const RealPoint middle = box.centre();
  // Puts the middle of the symbol at the middle of the square and turns y over, as pixel rows
  // count downwards. With side 64 the margin is 4; a symbol 120 long gets the scale 60 / 120 = 0.5
  // and keeps 2 pixels free at either end.
  const Matrix toPixels{scale, 0,      side / 2.0 - scale * middle.x,
                        0,     -scale, side / 2.0 + scale * middle.y};
  const raster::Picture picture =
      display::pictureOf({.version = draft.version(),
                          .pages = {{draft.version().data().activePage, {}}},
                          .background = display::clearPixel},
                         toPixels, {side, side});
  return {{picture.width, picture.height}, picture.pixels};
}
