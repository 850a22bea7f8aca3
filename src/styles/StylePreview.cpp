/*
 * Makes the picture of a style by painting a real object that has it. A new drawing gets one
 * sample from addSample, the draft is settled, and the painted box of the sample then sets the
 * scale and the position in the bitmap. The user's drawing is not touched.
 */
#include "module/styles/StylePreview.h"

#include <cmath>

#include "display/Painting.h"
#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "document/StyledLook.h"
#include "document/TextFrames.h"
#include "geometry/Path.h"
#include "text/Layout.h"

using document::Node;
using document::NodeId;

namespace {

/// Pixels for each unit of a drawing at 100 %.
constexpr double trueSize = 96.0 / 25.4 / unitsPerMillimetre;

// Graphic styles get a rectangle around the origin, or a flat line from -x to x if they have no
// fill. Text styles get a short text and ignore width and height.
NodeId addSample(document::Draft& draft, const WStyle& style, const document::Spot& spot,
                 double width, double height) {
  const WFillHandle fill = style.fill();
  if (style.kind() == styles::Kind::graphic) {
    const bool isLine = fill.GetCGEFill().isNone();
    const int x = toUnit(width / 2);
    const int y = isLine ? 0 : toUnit(height / 2);
    geometry::Path path;
    path.moveTo({-x, -y});
    path.lineTo({x, -y});
    if (!isLine) {
      path.lineTo({x, y});
      path.lineTo({-x, y});
      path.close();
    }
    Node node;
    node.pathType = document::PathType::curve;
    node.path = std::make_shared<const geometry::Path>(std::move(path));
    node.fill = fill.GetRefCountFill();
    node.outline = style.outline().GetRefCountOutline();
    return draft.add(std::move(node), spot);
  }
  const TXT_Attributes& look = style.GetProperties();
  // The empty story carries the look, and the sample text put into it takes it on.
  const text::Story empty(look.character, look.paragraph);
  const auto story =
      empty.replace({}, style.kind() == styles::Kind::artisticText ? "Ag" : "Text", {}, true);
  return addText(draft, text::directed(story), {}, Matrix(), spot);
}

}  // namespace

CBitmap pictureOf(const WStylePtr& style, PixelSize size) {
  constexpr int margin = 4;
  document::Drawing drawing = document::newDrawing();
  document::Draft draft(drawing.version, drawing.lastId);
  // Turns pixels into units: a picture 64 pixels wide leaves 56, about 14.8 mm at true size.
  const NodeId sample =
      addSample(draft, *style, document::Spot::frontOf(draft.version().data().activeLayer),
                (size.width - 2 * margin) / trueSize, (size.height - 2 * margin) / trueSize);
  if (!draft.settle()) return {};
  const Rect box = draft.version().paintedBox(*draft.find(sample));
  // Never enlarges beyond true size, but shrinks what is too big: a box of 124 pixels in a picture
  // of 64 gets 62 / 124, half the size. The lower limit of 1.0 prevents a division by zero for a
  // flat box.
  const double scale = std::min({trueSize, (size.width - 2) / std::max(1.0, double(box.width())),
                                 (size.height - 2) / std::max(1.0, double(box.height()))});
  const RealPoint middle = box.centre();
  // Puts the middle of the box in the middle of the picture. The minus turns y round, as it grows
  // upwards in the drawing and downwards in pixels.
  const Matrix toPixels{scale, 0,      size.width / 2.0 - scale * middle.x,
                        0,     -scale, size.height / 2.0 + scale * middle.y};
  const raster::Picture picture = display::pictureOf(
      {.version = draft.version(), .pages = {{draft.version().data().activePage, {}}}}, toPixels,
      size);
  return {{picture.width, picture.height}, picture.pixels};
}
