#include "module/effects/LensPreview.h"

#include <algorithm>

#include "display/Painting.h"
#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "document/Recipe.h"
#include "effects/lens/Lens.h"
#include "fills/Outline.h"
#include "geometry/Shapes.h"

namespace {

using document::Node;
using document::NodeId;

struct Subject {
  document::Version version;
  NodeId object = document::noNode;
};

Node shape(geometry::Path path, fills::FillPtr fill) {
  Node node;
  node.pathType = document::PathType::curve;
  node.path = std::make_shared<const geometry::Path>(std::move(path));
  node.fill = std::move(fill);
  node.outline = std::make_shared<const fills::Outline>(unitsPerMillimetre / 2);
  return node;
}

/// A box from dark to light, and a round lens above it.
Subject sample(const colour::Colour& colour) {
  document::Drawing drawing = document::newDrawing();
  document::Draft draft(drawing.version, drawing.lastId);
  const auto front = document::Spot::frontOf(drawing.version.data().activeLayer);
  fills::Fountain fountain;
  fountain.stops = {{colour, 0}, {colour::Colour::white(), 100}};
  fills::Fill gradient;
  gradient.content = std::move(fountain);
  constexpr int unit = unitsPerMillimetre;
  draft.add(shape(geometry::rectangle({-16 * unit, 7 * unit, 16 * unit, -7 * unit}),
                  std::make_shared<const fills::Fill>(std::move(gradient))),
            front);
  const document::Recipe circle(document::EllipseRecipe{20 * unit, 20 * unit, 0, 0, false});
  Node lens = shape(outlineOf(circle), nullptr);
  lens.transformation = Matrix::translation(-10 * unit, -10 * unit);
  const NodeId id = draft.add(std::move(lens), front);
  (void)draft.settle();
  return {draft.version(), id};
}

}  // namespace

CBitmap RenderLensPreviewImage(const document::Version& version, NodeId object,
                               const fills::Lens* lens, const colour::Colour& ofSample,
                               PixelSize size) {
  const bool isSample = !version.find(object) || !version.pageOf(*version.find(object));
  const Subject subject = isSample ? sample(ofSample) : Subject{version, object};
  document::Draft draft(subject.version);
  const NodeId shown = effects::wear(draft, subject.object,
                                     lens ? std::make_shared<const fills::Lens>(*lens) : nullptr);
  const Node& node = *draft.find(shown);
  Rect seen = draft.version().paintedBox(node);
  if (isSample) seen.include(Rect{-180'000, 120'000, 180'000, -120'000});
  const double scale = std::min((size.width - 4) / std::max(double(seen.width()), 1.0),
                                (size.height - 4) / std::max(double(seen.height()), 1.0));
  const RealPoint middle = seen.centre();
  const Matrix toPixels{scale, 0,      size.width / 2.0 - scale * middle.x,
                        0,     -scale, size.height / 2.0 + scale * middle.y};
  const raster::Picture picture =
      display::pictureOf({.version = draft.version(),
                          .pages = {{draft.version().pageOf(node)->id, {}}},
                          .frontmost = shown},
                         toPixels, size);
  return {size, picture.pixels};
}
