#include "fills/Stored.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <random>

#include "raster/Builder.h"
#include "raster/Duotone.h"

using namespace fills;
using colour::Colour;

namespace {

geometry::Path triangle() {
  geometry::Path path;
  path.moveTo({-70000, 5});
  path.lineTo({2000000000, 300});
  path.curveTo({4, 5}, {6, 7}, {-2000000000, -1});
  path.close();
  return path;
}

Outline richOutline() {
  Outline o(5000, Colour::ofInk("Signal red", Colour::rgb(200, 10, 10), 80));
  o.kind = OutlineKind::dashed;
  o.behindFill = o.overprints = true;
  o.cap = geometry::Cap::round;
  o.nibStretch = 30;
  o.nibAngle = -45 * angleUnitsPerDegree;
  o.dashes = {49, 11, 1, 1, 1, 1};
  o.dotLength = 2500;
  o.startArrow = std::make_shared<Arrowhead>(Arrowhead{"Triangle", triangle(), 7, -5});
  o.wideLine = std::make_shared<WideLine>(WideLine{900, {{100, 50, {1, 2}}, {0, 100, {}}}});
  o.screen.kind = Screen::Kind::line;
  o.colourStyle = 0xFEDCBA9876543210;
  return o;
}

Fill imageFill() {
  auto builder = raster::Builder::make(raster::Kind::palette, {5, 3});
  for (int y = 0; y < 3; ++y) builder->row(y)[y] = 1;
  builder->properties.palette =
      std::make_shared<raster::Palette>(std::vector<colour::Rgb>{{1, 2, 3}, {250, 251, 252}});
  Fill fill;
  fill.content = ImagePattern{"tiles.png", builder->finish(), {}};
  return fill;
}

std::vector<Fill> oneOfEachKind() {
  std::vector<Fill> fills(1);
  fills.emplace_back(Colour::cmyk(1, 2, 3, 4)).overprints = true;
  fills.back().setStyleOf(0, 77);

  auto& fountain = fills.emplace_back().content.emplace<Fountain>();
  fountain.type = FountainType::conical;
  fountain.centreX = -100;
  fountain.span = {{0.25, 0.5}, {1.5, -2}};
  fountain.setColour(33, Colour::grey(9));

  fills.push_back(defaultFill(FillKind::printerTexture));
  fills.push_back(defaultFill(FillKind::dotPattern));
  fills.back().placement = Matrix::rotation(20);

  auto& drawing = fills.emplace_back().content.emplace<DrawingPattern>();
  drawing.name = "bolts.plx";
  drawing.tiling = {50, 100 * unitsPerInch, 25, true, true, true};
  drawing.drawing = std::make_shared<DrawingPattern::Drawing>(DrawingPattern::Drawing{
      Rect::between({0, 0}, {9, 9}),
      {{triangle(), std::make_shared<Fill>(Colour::black()), std::make_shared<Outline>()}}});

  fills.push_back(defaultFill(FillKind::texture));
  auto& hatch = fills.emplace_back().content.emplace<Hatch>();
  hatch.linesFollowObject = true;
  hatch.scale = 1.5;
  hatch.name = "Steel";
  hatch.lines.push_back({{1, -2}, -90000000, 10000, -500, richOutline()});

  Mesh& mesh = fills.emplace_back().content.emplace<Mesh>(2, 1, Colour::grey(9));
  mesh.nodes[4].place = {0.25, 0.75};
  mesh.nodes[4].ways[MeshNode::left] = {-0.5, 0.125};
  mesh.nodes[5].colour = Colour::cmyk(1, 2, 3, 4);
  return fills;
}

}  // namespace

TEST(StoredFill, ReadsBackEqual) {
  for (const Fill& fill : oneOfEachKind()) {
    const auto read = fillFrom(toBytes(fill));
    ASSERT_TRUE(read) << int(fill.kind());
    EXPECT_EQ(*read, fill) << int(fill.kind());
  }
  const auto outline = outlineFrom(toBytes(richOutline()));
  ASSERT_TRUE(outline);
  EXPECT_EQ(*outline, richOutline());
}

TEST(StoredFill, TellsNobodyWhereThePatternsOfItsUserLie) {
  Fill fill = imageFill();
  fill.as<ImagePattern>()->name = "/home/anna/secret/tiles.png";
  EXPECT_EQ(fillFrom(toBytes(fill))->as<ImagePattern>()->name, "tiles.png");
}

TEST(StoredFill, KeepsThePixelsOfImagePatterns) {
  const auto read = fillFrom(toBytes(imageFill()));
  ASSERT_TRUE(read);
  const raster::Image& image = *read->as<ImagePattern>()->image;
  EXPECT_EQ(image.size(), (PixelSize{5, 3}));
  EXPECT_EQ(image.row(1)[1], 1);
  EXPECT_EQ(image.row(1)[2], 0);
  EXPECT_EQ((*image.palette())[1], (colour::Rgb{250, 251, 252}));
}

TEST(StoredImage, PhotographsComeBackFromTheirDifferences) {
  std::minstd_rand random(7);
  for (const raster::Kind kind :
       {raster::Kind::rgb, raster::Kind::cmyk, raster::Kind::grey, raster::Kind::deviceN}) {
    auto builder = raster::Builder::make(kind, {37, 40}, 5);
    for (int y = 0; y < 40; ++y)
      std::generate_n(builder->row(y), 37 * builder->planes(), [&] { return random() >> 8; });
    const raster::ImagePtr image = builder->finish();
    const auto bytesAs = [&](Pixels pixels) {
      wire::Writer out;
      write(out, 1, *image, pixels);
      return out.take();
    };
    const std::string bytes = bytesAs(Pixels::differences);
    EXPECT_NE(bytes, bytesAs(Pixels::plain));
    wire::Reader in(bytes);
    raster::ImagePtr again;
    ASSERT_TRUE(in.next());
    read(in, again);
    ASSERT_TRUE(in.ok() && again);
    EXPECT_EQ(std::memcmp(again->row(0), image->row(0), image->rowBytes() * 40), 0) << int(kind);
  }
}

TEST(StoredFill, KeepsTheInksOfDuotones) {
  raster::Duotone duotone;
  duotone.inkCount = 2;
  duotone.inks[0].colour = Colour::black();
  duotone.inks[1] = {Colour::cmyk(0, 60, 100, 20), {{10, 0}, {90, 140}, {240, 255}}};
  raster::computeOverprints(duotone, *colour::Conversion::plain());
  auto builder = raster::Builder::make(raster::Kind::palette, {5, 3});
  builder->properties.palette = raster::paletteOf(duotone, *colour::Conversion::plain());
  builder->properties.duotone = std::make_shared<raster::Duotone>(duotone);
  Fill fill;
  fill.content = ImagePattern{"", builder->finish(), {}};
  const auto read = fillFrom(toBytes(fill));
  ASSERT_TRUE(read);
  ASSERT_TRUE(read->as<ImagePattern>()->image->isDuotone());
  EXPECT_EQ(*read->as<ImagePattern>()->image->properties().duotone, duotone);
}

TEST(StoredFill, KeepsWhatANewerVersionHasAdded) {
  wire::Writer out;
  out.message(1, [&] {
    out.integer(1, int(FillKind::uniform));
    write(out, 5, Colour::grey(3));
    out.text(900, "new");
  });
  auto fill = fillFrom(out.bytes());
  ASSERT_TRUE(fill);
  EXPECT_EQ(fill->as<Uniform>()->colour, Colour::grey(3));
  EXPECT_EQ(toBytes(*fill), out.bytes());

  wire::Writer newKind;
  newKind.message(1, [&] {
    newKind.integer(1, 99);
    newKind.text(5, "who knows");
  });
  fill = fillFrom(newKind.bytes());
  ASSERT_TRUE(fill);
  EXPECT_TRUE(fill->isNone());
  EXPECT_EQ(toBytes(*fill), newKind.bytes());
}

TEST(StoredFill, DamagedBytesGiveAFailureOrAWholeFill) {
  auto fills = oneOfEachKind();
  fills.push_back(imageFill());
  for (const Fill& fill : fills) {
    const std::string whole = toBytes(fill);
    for (std::size_t i = 0; i < whole.size(); ++i) {
      EXPECT_FALSE(fillFrom(whole.substr(0, i)));
      for (const int flip : {0x01, 0x80, 0xFF}) {
        std::string damaged = whole;
        damaged[i] = static_cast<char>(damaged[i] ^ flip);
        // Whatever is accepted can be written and read again.
        if (const auto read = fillFrom(damaged)) {
          EXPECT_TRUE(fillFrom(toBytes(*read)));
        }
      }
    }
  }
}

TEST(StoredFill, RefusesPatternsNestedWithoutEnd) {
  Fill fill;
  for (int i = 0; i < 10; ++i) {
    auto drawing = std::make_shared<DrawingPattern::Drawing>();
    drawing->shapes.push_back({{}, std::make_shared<Fill>(fill), nullptr});
    fill = {};
    fill.content.emplace<DrawingPattern>().drawing = drawing;
  }
  EXPECT_FALSE(fillFrom(toBytes(fill)));
}
