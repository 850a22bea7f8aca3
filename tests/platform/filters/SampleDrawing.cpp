#include "platform/filters/SampleDrawing.h"

#include <random>

#include "base/Wire.h"
#include "colour/Profile.h"
#include "document/Clones.h"
#include "document/DataFields.h"
#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "document/Recipe.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "fills/Lens.h"
#include "fills/Outline.h"
#include "geometry/Path.h"
#include "raster/Builder.h"
#include "styles/ColourStyles.h"
#include "styles/WStyleList.h"
#include "text/Story.h"

namespace samples {

using colour::Colour;
using document::Details;
using document::Draft;
using document::Node;
using document::NodeId;
using document::Spot;

namespace {

/// A field that this version does not know.
std::string newer() {
  wire::Writer out;
  out.text(900, "from a newer version");
  return out.take();
}

std::shared_ptr<const geometry::Path> drop(std::int32_t size) {
  auto path = std::make_shared<geometry::Path>();
  path->moveTo({0, 0});
  path->curveTo({0, size}, {size, size}, {size, 0});
  path->close();
  return path;
}

Node object(document::PathType kind, std::int32_t size = 100'000) {
  Node node;
  node.pathType = kind;
  node.path = drop(size);
  node.fill = std::make_shared<fills::Fill>(Colour::rgb(210, 220, 230));
  node.outline = std::make_shared<fills::Outline>(7000);
  return node;
}

raster::ImagePtr image() {
  auto builder = raster::Builder::make(raster::Kind::rgb, {17, 5});
  for (std::size_t i = 0; i < 5 * builder->rowBytes(); ++i) {
    builder->row(0)[i] = static_cast<std::uint8_t>(i * 37);
  }
  return builder->finish();
}

void drawObjects(Draft& draft, NodeId layer) {
  const raster::ImagePtr picture = image();
  fills::ImagePattern pattern;
  pattern.name = "Raster";
  pattern.image = picture;
  fills::Fill patterned;
  patterned.content = pattern;
  patterned.unknown = newer();

  Node group;
  group.treeNodeType = document::TreeNodeType::group;
  group.flags.isLockedItself = true;
  const NodeId groupId = draft.add(std::move(group), Spot::frontOf(layer));
  document::addClone(draft, groupId, Spot::frontOf(layer));

  Node curve = object(document::PathType::curve);
  curve.fill = std::make_shared<fills::Fill>(patterned);
  curve.transformation = Matrix::rotation(0.5);
  fills::Transparency transparency;
  transparency.levels = std::make_shared<fills::Fill>(Colour::rgb(90, 90, 90));
  transparency.unknown = newer();
  fills::Lens lens;
  lens.viewPoint = Point{-5, 7};
  Details details;
  details.name = "Gehäuse ⌀ 92";
  details.transparency = std::make_shared<fills::Transparency>(transparency);
  details.lens = std::make_shared<fills::Lens>(lens);
  details.properties = {{-3, std::int64_t(1) << 40},
                        {7, 0.1},
                        {8, "Wälzlager"},
                        {17000, std::vector<std::byte>(3, std::byte(200))}};
  details.data = std::make_shared<const document::ObjectData>(document::ObjectData{
      {"Werkstoff", {.text = "Grauguß"}}, {"Masse", {document::DataValue::Kind::number, 2.75}}});
  details.unknown = newer();
  curve.details = std::make_shared<Details>(details);
  draft.add(std::move(curve), Spot::frontOf(groupId));

  Node bitmap = object(document::PathType::bitmap);
  bitmap.transformation = Matrix::translation(-300'000, 12);
  bitmap.flags.isVisibleItself = false;
  Details shown;
  shown.image = picture;
  shown.imageBox = {-10, 20, 30, -40};
  bitmap.details = std::make_shared<Details>(shown);
  draft.add(std::move(bitmap), Spot::backOf(groupId));

  Node live = object(document::PathType::mesh);
  fills::Fill mesh;
  mesh.content = fills::Mesh(2, 1, Colour::cmyk(0, 20, 40, 0));
  live.fill = std::make_shared<fills::Fill>(mesh);
  Details shape;
  shape.recipe = std::make_shared<document::Recipe>(
      document::LiveShapeRecipe::usual(document::LiveShapeRecipe::Kind::banner, 100'000, 40'000));
  live.details = std::make_shared<Details>(shape);
  draft.add(std::move(live), Spot::backOf(groupId));

  // One story that runs through two objects, the second of which makes way for the bitmap.
  text::Frame frame;
  frame.kind = text::Frame::Kind::box;
  frame.width = 200'000;
  frame.height = 60'000;
  frame.unknown = newer();
  const auto add = [&](std::string_view text) {
    return document::addText(draft, text::Story::of(text), frame, Matrix::translation(-500'000, 7),
                             Spot::frontOf(layer));
  };
  const NodeId first = add("Lagereinheit\nWellendichtring 40 × 62 × 7");
  document::linkFrames(draft, first, add(""));
  draft.changeDetails(first, [](Details& details) {
    details.recipe =
        std::make_shared<document::Recipe>(document::RectangleRecipe{3, 4, {1, 2, 3, 4}});
    details.style = "Kontur";
    details.wrap = std::make_shared<CTxtRepelInfo>(CTxtRepelInfo{text::Wrap::boxLeft, 300});
  });
}

}  // namespace

filters::Drawing everything() {
  filters::Drawing drawing;
  drawing.content = document::newDrawing();
  Draft draft(drawing.content.version, drawing.content.lastId);
  document::PageData tall{2100000, 2970000};
  tall.paperType = 7;
  tall.hasOwnSize = true;
  document::PageBackground paper;
  paper.kind = document::PageBackground::Kind::colour;
  paper.colour = Colour::rgb(250, 250, 240);
  tall.background = std::make_shared<document::PageBackground>(paper);
  tall.unknown = newer();
  const NodeId page = document::addPage(draft, tall);
  document::addLayer(draft, {"Maße", Colour::rgb(200, 0, 0), {}});
  drawObjects(draft, draft.version().data().activeLayer);
  drawObjects(draft, draft.find(page)->children.front());
  draft.remove(draft.add(object(document::PathType::ellipse), Spot::frontOf(page)));

  document::DocumentData& data = draft.data();
  auto styles = std::make_shared<WStyleList>(*data.styles);
  (void)styles->add(styles::Kind::graphic, "Kontur", {});
  data.styles = std::move(styles);
  auto colours = std::make_shared<styles::ColourStyles>(*data.colourStyles);
  colours->add({.name = "Stahl", .colour = Colour::rgb(1, 2, 3), .shades = {}});
  data.colourStyles = std::move(colours);
  data.profile = colour::Profile::sRgb();
  data.unknown = newer();
  draft.preferences().SetGridVisible(true);
  (void)draft.settle();
  drawing.content.version = draft.version();

  drawing.summary.title = "Lagereinheit";
  drawing.summary.keywords = "bearing, unit";
  drawing.thumbnail = "\x89PNG and so on";
  drawing.others.storages["apc"].streams["PROJECT"] = std::string("ID=\"{0}\"\r\n\0\xFF", 12);
  drawing.others.storages["Objects"].storages["1"].streams["\1Ole"] = std::string(70'000, 'o');
  drawing.unknown.emplace_back("NEXT", "a part that only newer programs understand");
  return drawing;
}

document::Drawing curves(int count) {
  std::mt19937 random(1);
  const auto upTo = [&](std::int32_t most) {
    return std::int32_t(random() % static_cast<std::uint32_t>(most));
  };
  std::vector<std::shared_ptr<const fills::Outline>> outlines;
  for (const std::int32_t width : {7000, 3500, 1800}) {
    outlines.push_back(std::make_shared<fills::Outline>(width));
  }
  std::vector<std::shared_ptr<const fills::Fill>> colours = {nullptr};
  for (int i = 0; i < 30; ++i) {
    colours.push_back(std::make_shared<fills::Fill>(Colour::rgb(upTo(256), upTo(256), upTo(256))));
  }

  document::Drawing drawing = document::newDrawing();
  Draft draft(drawing.version, drawing.lastId);
  NodeId group = document::noNode;
  for (int i = 0; i < count; ++i) {
    if (i % 50 == 0) {
      Node node;
      node.treeNodeType = document::TreeNodeType::group;
      group = draft.add(std::move(node), Spot::frontOf(draft.version().data().activeLayer));
    }
    auto path = std::make_shared<geometry::Path>();
    Point at{upTo(60'000), upTo(60'000)};
    const auto next = [&] { return at = {at.x + upTo(9000) - 4500, at.y + upTo(9000) - 4500}; };
    path->moveTo(at);
    for (int k = 4 + upTo(9); k > 0; --k) {
      const Point first = next();
      const Point second = next();
      path->curveTo(first, second, next());
    }
    if (i % 3 == 0) path->close();
    Node node;
    node.pathType = document::PathType::curve;
    node.path = std::move(path);
    node.fill = colours[random() % colours.size()];
    node.outline = outlines[random() % outlines.size()];
    node.transformation =
        Matrix::translation(upTo(2'800'000) - 1'400'000, upTo(1'900'000) - 950'000);
    draft.add(std::move(node), Spot::frontOf(group));
  }
  (void)draft.settle();
  drawing.version = draft.version();
  return drawing;
}

}  // namespace samples
