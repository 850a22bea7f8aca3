/*
 * Checks how DXF files are read into drawings and how drawings are written back as DXF. Tests of
 * reading spell out entities as short strings of codes and values, let the reader replay them into
 * a Recorder, and compare the recorded shapes, texts, layers, groups and losses with sizes worked
 * out by hand. Tests of writing drive a writer through pages, layers and groups, which must be
 * closed in reverse order before the bytes are taken, and then either search those bytes or read
 * them back. Sizes in the DXF strings are plain millimetres, while those of the drawing are
 * multiplied by mm, so tolerances such as 2 or 30 are in the much finer units of the page.
 */
#include <gtest/gtest.h>

#include "base/Text.h"
#include "filters/foreign/DxfReader.h"
#include "filters/foreign/DxfWriter.h"
#include "filters/foreign/Letters.h"
#include "filters/foreign/dxf/Curves.h"
#include "filters/foreign/dxf/Entities.h"
#include "geometry/Bounds.h"
#include "geometry/Subpaths.h"
#include "platform/filters/foreign/Recorder.h"
#include "platform/filters/foreign/Samples.h"

namespace foreign {

namespace {

/// Entities in millimetres, their codes and values separated by blanks.
Recorder read(std::string entities, std::string before = {}) {
  // The header sets $INSUNITS to 4, which is millimetres. What is passed as before lands between
  // header and entities, so it has to consist of whole sections and end with a blank, or its last
  // value would run into the next code.
  std::string file = "0 SECTION 2 HEADER 9 $INSUNITS 70 4 0 ENDSEC " + before +
                     "0 SECTION 2 ENTITIES " + entities + " 0 ENDSEC 0 EOF ";
  // Blanks must become line ends before underscores become blanks. In the other order a value such
  // as about_<> would be torn into two lines, and every code after it would be read as a value.
  std::ranges::replace(file, ' ', '\n');
  std::ranges::replace(file, '_', ' ');
  Recorder recorder;
  EXPECT_TRUE(readDxf(file, recorder).ok());
  // Whatever the reader begins it has to end as well, so this holds for each drawing that is read
  // through this helper.
  EXPECT_EQ(recorder.open, 0);
  return recorder;
}

}  // namespace

TEST(Dxf, EntitiesHaveTheirShapeAndSize) {
  // Sizes follow from the codes. The arc of radius 10 from 270 to 90 degrees is the right half of
  // a circle, so 10 by 20. A bulge of 1 (code 42) is a half circle, so two of them between points
  // 10 apart make a full circle 10 wide.
  const struct {
    const char* entity;
    int width;
    int height;
    bool isClosed;
  } cases[] = {
      {"0 LINE 10 1 20 2 11 4 21 6", 3, 4, false},
      {"0 CIRCLE 10 5 20 5 40 2.5", 5, 5, true},
      {"0 ARC 10 0 20 0 40 10 50 270 51 90", 10, 20, false},
      {"0 ELLIPSE 10 0 20 0 11 6 21 0 40 0.5", 12, 6, true},
      {"0 LWPOLYLINE 90 2 70 1 10 0 20 0 42 1 10 10 20 0 42 1", 10, 10, true},
      {"0 POLYLINE 0 VERTEX 10 0 20 0 0 VERTEX 10 3 20 4 0 SEQEND", 3, 4, false},
      {"0 SPLINE 70 8 71 3 40 0 40 0 40 0 40 0 40 1 40 1 40 1 40 1 "
       "10 0 20 0 10 0 20 4 10 9 20 4 10 9 20 0",
       9, 3, false},
      {"0 HATCH 2 SOLID 70 1 91 1 92 1 93 2 72 1 10 0 20 0 11 8 21 0 72 2 10 4 20 0 40 4 50 0 51 "
       "180 73 1",
       8, 4, true},
      {"0 HATCH 70 1 91 1 92 1 93 1 72 2 10 0 20 0 40 4 50 270 51 90 73 0", 4, 8, true},
      {"0 SPLINE 71 2 40 0 40 0 40 0 40 1 40 1 40 1 41 1 41 3 41 1 10 0 20 0 10 5 20 8 10 10 20 0",
       10, 6, false},
      {"0 SPLINE 71 3 11 0 21 0 11 5 21 3 11 10 21 0", 10, 3, false},
      {"0 SPLINE 71 3 11 0 21 0 11 12 21 0 12 0 22 1 13 0 23 -1", 12, 3, false},
      {"0 POLYLINE 70 16 71 2 72 2 0 VERTEX 10 0 20 0 0 VERTEX 10 4 20 0 0 VERTEX 10 0 20 3 "
       "0 VERTEX 10 4 20 3 0 SEQEND",
       4, 3, false},
      {"0 CIRCLE 40 5 210 0.6 220 0 230 0.8", 8, 10, true},
      {"0 LINE 10 5000000000 11 5000000003 21 4 0 CIRCLE 67 1 40 99 0 CIRCLE 60 1 40 99", 3, 4,
       false},
  };
  // More worked sizes: the spline with weights 1, 3, 1 peaks at 1.5 * 8 / 2 = 6, and the cubic one
  // with inner points at 4 peaks at 0.75 * 4 = 3. The circle whose normal is (0.6, 0, 0.8) is seen
  // at a slant, so its width shrinks to 10 * 0.8 = 8.
  for (const auto& [entity, width, height, isClosed] : cases) {
    const Recorder drawing = read(entity);
    // Exactly one shape is wanted, also in the last case, where a circle on a sheet (67 1) and an
    // invisible one (60 1) have to be dropped. Its line lies five million kilometres out, yet must
    // keep its 3 mm of width.
    ASSERT_EQ(drawing.shapes.size(), 1u) << entity;
    const geometry::Path& path = *drawing.shapes.front().path;
    const Rect box = geometry::bounds(path);
    EXPECT_NEAR(double(box.width()), width * mm, 30) << entity;
    EXPECT_NEAR(double(box.height()), height * mm, 30) << entity;
    EXPECT_EQ(path.types.back().isClosed(), isClosed) << entity;
  }
}

// The line is 0.5 mm wide (370 50) and so is its gap (49 -0.5). Round or square caps would reach
// 0.25 mm into the gap from both sides and close it, hence the flat cap.
TEST(Dxf, DashesWithNarrowGapsStayDashes) {
  const Recorder drawing =
      read("0 LINE 6 DASHED 370 50 10 0 20 0 11 99 21 0",
           "0 SECTION 2 TABLES 0 TABLE 2 LTYPE 0 LTYPE 2 DASHED 49 1.5 49 -0.5 0 ENDTAB 0 ENDSEC ");
  const geometry::Pen& pen = drawing.shapes.at(0).line.pen;
  EXPECT_EQ(pen.dashes.size(), 2u);
  EXPECT_EQ(pen.cap, geometry::Cap::flat);
}

// Both splines go through the same four places and end where they began. Flag 1 says closed, flag
// 3 says closed and periodic, and just the latter asks for a smooth passage through the common
// point.
TEST(Dxf, ACurveThatComesBackToItsBeginningIsOnlyRoundThereWhereItSaysSo) {
  const std::string places = " 71 3 11 0 21 0 11 10 21 0 11 10 21 10 11 0 21 0";
  for (const auto& [flags, isRound] : {std::pair("1", false), {"3", true}}) {
    const Recorder drawing = read("0 SPLINE 70 " + std::string(flags) + places);
    const std::vector<Point>& points = drawing.shapes.at(0).path->points;
    // The first and last handles give the directions in which the curve leaves and comes back.
    // Their cross product divided by both lengths is the sine of the angle between them, so below
    // 0.01 they count as one straight line, which is what a smooth joint needs.
    const RealPoint out = RealPoint(points[1]) - points[0];
    const RealPoint back = RealPoint(points.back()) - points[points.size() - 2];
    EXPECT_EQ(std::abs(cross(out, back)) < 0.01 * length(out) * length(back), isRound) << flags;
  }
}

// The block contains an INSERT of itself, so reading has to come to an end in spite of that. Two
// columns 30 apart give at least two lines, and colour 0 inside the block takes over colour 1,
// red, from the INSERT.
TEST(Dxf, BlocksRepeatAndInheritColours) {
  const Recorder drawing =
      read("0 INSERT 8 Teile 2 bolt 10 100 20 0 41 2 42 2 62 1 70 2 71 1 44 30",
           "0 SECTION 2 BLOCKS 0 BLOCK 2 bolt 10 1 20 1 0 LINE 62 0 10 1 20 1 11 2 21 1 "
           "0 INSERT 2 bolt 0 ENDBLK 0 ENDSEC ");
  EXPECT_EQ(drawing.groups.front().name, "bolt");
  EXPECT_EQ(drawing.layers.front().name, "Teile");
  ASSERT_GE(drawing.shapes.size(), 2u);
  EXPECT_EQ(drawing.shapes.front().line.colour, colour::Colour::rgb(255, 0, 0));
  // No block called none is defined, yet the attribute attached to the INSERT still has to appear,
  // and its colour 0 refers to that INSERT too.
  const Recorder labelled = read("0 INSERT 2 none 62 1 0 ATTRIB 62 0 40 3 1 M8");
  EXPECT_EQ(labelled.texts.at(0).fill.colour, colour::Colour::rgb(255, 0, 0));
  // Without an ATTRIB, a definition that would be asked for (70 0) shows nothing, while a constant
  // one (70 2) belongs to the picture of the block. Hence one text and not two.
  const Recorder titled = read("0 INSERT 2 title",
                               "0 SECTION 2 BLOCKS 0 BLOCK 2 title 0 ATTDEF 40 3 1 asked 2 NR 70 0 "
                               "0 ATTDEF 40 3 1 same 2 FIRM 70 2 0 ENDBLK 0 ENDSEC ");
  ASSERT_EQ(titled.texts.size(), 1u);
  EXPECT_EQ(titled.texts[0].characters, "same");
}

// The note places block B1 at twice its size, so the circle of radius 5 becomes 20 mm wide. The
// value 42 is tied to the definition with handle A1 and takes the place of its default text.
TEST(Dxf, NotesShowTheirBlockWithTheirOwnTexts) {
  const Recorder drawing = read(
      "0 MULTILEADER 300 CONTEXT_DATA{ 341 B1 15 50 25 0 16 2 26 2 302 LEADER{ 10 40 20 0 "
      "304 LEADER_LINE{ 10 0 20 0 305 } 303 } 301 } 330 A1 177 0 302 42",
      "0 SECTION 2 BLOCKS 0 BLOCK 330 B1 2 balloon 0 CIRCLE 40 5 0 ATTDEF 5 A1 40 3 1 asked 2 NO "
      "0 ENDBLK 0 ENDSEC ");
  ASSERT_EQ(drawing.texts.size(), 1u);
  EXPECT_EQ(drawing.texts[0].characters, "42");
  // The leader's lines are recorded among the shapes as well, so the circle is found by its number
  // of points instead of by its position in the list.
  const auto circle = std::ranges::find_if(
      drawing.shapes, [](const Shape& each) { return each.path->points.size() > 3; });
  ASSERT_NE(circle, drawing.shapes.end());
  EXPECT_NEAR(circle->path->pointBox().width(), 20 * mm, 2);
}

TEST(Dxf, ClippedBlocksAreSeenInPart) {
  // This file is spelled out in full because read would turn the underscore of SPATIAL_FILTER into
  // a blank. The filter names its owner with code 330, and the way leads from D over the
  // dictionaries C and B to the INSERT A that it clips.
  std::string file =
      "0 SECTION 2 HEADER 9 $INSUNITS 70 4 0 ENDSEC 0 SECTION 2 BLOCKS 0 BLOCK 2 net 0 LINE 11 90 "
      "21 90 0 ENDBLK 0 ENDSEC 0 SECTION 2 ENTITIES 0 INSERT 5 A 2 net 10 100 20 50 0 ENDSEC "
      "0 SECTION 2 OBJECTS 0 DICTIONARY 5 B 330 A 0 DICTIONARY 5 C 330 B "
      "0 SPATIAL_FILTER 5 D 330 C 70 2 10 110 20 50 10 130 20 80 71 1 "
      "40 1 40 0 40 0 40 -100 40 0 40 1 40 0 40 -50 40 0 40 0 40 1 40 0 "
      "40 1 40 0 40 0 40 0 40 0 40 1 40 0 40 0 40 0 40 0 40 1 40 0 0 ENDSEC 0 EOF ";
  std::ranges::replace(file, ' ', '\n');
  Recorder drawing;
  ASSERT_TRUE(readDxf(file, drawing));
  ASSERT_FALSE(drawing.groups.empty());
  ASSERT_TRUE(drawing.groups[0].clip);
  const Rect line = drawing.shapes.at(0).path->pointBox();
  const Rect seen = drawing.groups[0].clip->pointBox();
  // The line goes from (0, 0) to (90, 90) in the block and is inserted at (100, 50), so it begins
  // at (100, 50). The clip spans 110 to 130 and 50 to 80: it starts 10 mm further right, at the
  // same bottom, and is 20 wide and 30 high.
  EXPECT_NEAR(seen.left - line.left, 10 * mm, 2);
  EXPECT_NEAR(seen.width(), 20 * mm, 2);
  EXPECT_NEAR(seen.bottom, line.bottom, 2);
  EXPECT_NEAR(seen.height(), 30 * mm, 2);
}

TEST(Dxf, WhatWasPutBehindOthersLiesThere) {
  // This string first ends the ENTITIES section that read has opened, and the ENDSEC which read
  // appends then ends OBJECTS. The table swaps places: 1C is sorted as if it were 1A, and 1A as if
  // it were 1C.
  const std::string order =
      "0 ENDSEC 0 SECTION 2 OBJECTS 0 SORTENTSTABLE 5 9 331 1C 5 1A 331 1A 5 1C";
  const Recorder drawing = read(
      "0 POLYLINE 5 1A 0 VERTEX 5 1D 0 VERTEX 5 1E 10 9 0 SEQEND 5 1F "
      "0 LINE 5 1B 11 9 0 SOLID 5 1C 11 9 12 9 22 9 " +
      order);
  ASSERT_EQ(drawing.shapes.size(), 3u);
  EXPECT_FALSE(drawing.shapes[0].fill.isNone());
  EXPECT_FALSE(drawing.shapes[2].line.isNone());
}

// The cover starts at (5, 5) with sides of 10, and its outline from -0.5 to 0.5 takes in the whole
// of it, so it spans 5 to 15. The MLINE runs along y = 0 with parallels at 3 and -2, which
// together count as one shape, 5 high.
TEST(Dxf, ParallelLinesAndCoversLieAsTheyAreTold) {
  const Recorder drawing = read(
      "0 WIPEOUT 10 5 20 5 11 10 21 0 12 0 22 10 13 1 23 1 14 -0.5 24 -0.5 14 0.5 24 0.5 "
      "0 MLINE 71 0 11 0 21 0 13 0 23 1 74 2 41 3 41 0 74 1 41 -2 11 9 21 0 13 0 23 1 74 2 41 3 "
      "41 0 74 1 41 -2");
  ASSERT_EQ(drawing.shapes.size(), 2u);
  const Rect cover = drawing.shapes[0].path->pointBox(), lines = drawing.shapes[1].path->pointBox();
  EXPECT_EQ(drawing.shapes[0].fill.colour, colour::Colour::rgb(255, 255, 255));
  EXPECT_EQ(cover.width(), 10 * unitsPerMillimetre);
  EXPECT_EQ(cover.height(), 10 * unitsPerMillimetre);
  EXPECT_EQ(lines.width(), 9 * unitsPerMillimetre);
  EXPECT_EQ(lines.height(), 5 * unitsPerMillimetre);
  // The upper parallel lies at 3 and the lower edge of the cover at 5, so the difference is 3 - 5
  // = -2.
  EXPECT_EQ(lines.top - cover.bottom, -2 * unitsPerMillimetre);
}

// The lowest byte of code 440 is the opacity: 33554483 is 0x02000033, and 0x33 / 255 = 0.2. The
// layer's 33554534 ends in 0x66, which gives 0.4, and 16777216 means as the block.
TEST(Dxf, WhatIsTransparentStaysSo) {
  const Recorder drawing = read(
      "0 CIRCLE 8 Glass 40 9 440 33554483 0 CIRCLE 8 Glass 40 9 0 CIRCLE 40 9 "
      "0 INSERT 2 pane 440 33554483",
      "0 SECTION 2 TABLES 0 LAYER 2 Glass 1001 Other 1071 9 1001 AcCmTransparency 1071 33554534 "
      "0 ENDSEC 0 SECTION 2 BLOCKS 0 BLOCK 2 pane 0 SOLID 11 9 12 9 22 9 440 16777216 0 ENDBLK "
      "0 ENDSEC ");
  // The layer also carries a 1071 under the name of another application, which must not be
  // mistaken for its transparency. The third circle has neither a value of its own nor one from
  // its layer, so it stays opaque.
  ASSERT_EQ(drawing.shapes.size(), 4u);
  EXPECT_DOUBLE_EQ(drawing.shapes[0].line.opacity, 0.2);
  EXPECT_DOUBLE_EQ(drawing.shapes[1].line.opacity, 0.4) << "as its layer";
  EXPECT_EQ(drawing.shapes[2].line.opacity, 1);
  EXPECT_DOUBLE_EQ(drawing.shapes[3].fill.opacity, 0.2) << "as its block";
}

// Content on layer 0 moves to the layer of its INSERT, here to Parts, and within axis to Centre.
// Content on a named layer stays there, and parts is the same layer as Parts, since capitals don't
// count in DXF layer names.
TEST(Dxf, WhatABlockHasOnOtherLayersStaysThere) {
  const Recorder drawing =
      read("0 INSERT 8 Parts 2 bolt",
           "0 SECTION 2 BLOCKS 0 BLOCK 2 axis 0 LINE 8 0 11 9 0 ENDBLK 0 BLOCK 2 bolt "
           "0 CIRCLE 8 0 40 3 0 INSERT 8 Centre 2 axis 0 CIRCLE 8 parts 40 2 0 LINE 8 Centre 21 9 "
           "0 ENDBLK 0 ENDSEC ");
  std::vector<std::string> layers;
  for (const Layer& layer : drawing.layers) layers.push_back(layer.name);
  EXPECT_EQ(layers, (std::vector<std::string>{"Parts", "Centre"}));
  ASSERT_EQ(drawing.shapes.size(), 4u);
  // Shapes are gathered by layer, so the second circle of bolt moves ahead of the nested line that
  // stands before it in the file. Each layer then appears once in the list instead of alternating.
  EXPECT_TRUE(drawing.shapes[1].path->types.back().isClosed()) << "both circles first";
}

// A text on a sheet (67 1) is reported as lost when the model is drawn. A sheet that holds a mere
// VIEWPORT shows nothing of its own, so nothing is reported for it.
TEST(Dxf, WhatOnlyTheSheetsOfAModelHoldIsMissed) {
  const auto lossesIn = [](const std::string& entities) { return read(entities).losses; };
  EXPECT_EQ(lossesIn("0 LINE 11 9 0 TEXT 67 1 40 3 1 Title"), std::vector{Loss::sheets});
  EXPECT_TRUE(lossesIn("0 LINE 11 9 0 VIEWPORT 67 1").empty());
}

// Flag 70 1 freezes the layer. An INSERT on it hides its whole block, though the line inside lies
// on the visible layer Wood, and hides its attribute on Notes as well.
TEST(Dxf, AFrozenLayerHidesAllOfItsBlocks) {
  const std::string file =
      "0 SECTION 2 TABLES 0 LAYER 2 Frozen 70 1 0 ENDSEC 0 SECTION 2 BLOCKS 0 BLOCK 2 seat "
      "0 LINE 8 Wood 11 9 0 ENDBLK 0 BLOCK 2 room 0 LINE 8 Wall 11 9 0 INSERT 8 Frozen 2 seat "
      "0 ENDBLK 0 ENDSEC ";
  const auto seenIn = [&](const std::string& entities) {
    std::vector<std::string> layers;
    for (const Layer& layer : read(entities, file).layers)
      if (layer.isVisible) layers.push_back(layer.name);
    return layers;
  };
  EXPECT_EQ(seenIn("0 INSERT 8 Frozen 2 seat 0 ATTRIB 8 Notes 40 3 1 A"),
            std::vector<std::string>());
  // The room itself is on a visible layer, so its wall shows. The seat inside is inserted on
  // Frozen, and therefore Wood is absent from the list.
  EXPECT_EQ(seenIn("0 INSERT 8 Parts 2 room"), (std::vector<std::string>{"Parts", "Wall"}));
}

// Equal groups are to share one definition, nested ones included. The first two bolts differ by a
// shift of 7 mm alone and keep one name, while the third has its parts in other places relative to
// each other and has to become bolt_2.
TEST(Dxf, GroupsWithNamesStayObjects) {
  const auto writer = makeDxfWriter({});
  writer->beginPage({Rect{0, 50 * mm, 50 * mm, 0}});
  // This factor makes the box 4.0005 mm wide instead of 4, so that equal groups have to be
  // recognised with uneven coordinates too.
  constexpr double uneven = 1.000125;
  const Shape line{.path = box(5, 5, 9, 9),
                   .matrix = {uneven, 0, 0, 0, uneven, 0},
                   .line = {.pen = {.width = 1. * mm}, .colour = colour::Colour::black()}};
  for (int i = 0; i < 3; ++i) {
    Shape moved = line;
    moved.matrix.c = i * 7 * mm;
    Shape filled = moved;
    // Exchanging the two colours turns the outlined box into a filled one with the same path and
    // place.
    std::swap(filled.fill.colour, filled.line.colour);
    writer->beginGroup({.name = "bolt"});
    writer->beginGroup({.name = "head"});
    writer->shape(filled);
    writer->endGroup();
    // The last one is of another kind.
    writer->shape(i < 2 ? moved : line);
    writer->endGroup();
  }
  writer->endPage();
  Recorder back;
  ASSERT_TRUE(readDxf(fileOf(*writer), back).ok());
  std::vector<std::string> names;
  for (const Group& group : back.groups) names.push_back(group.name);
  EXPECT_EQ(names, (std::vector<std::string>{"bolt", "head", "bolt", "head", "bolt_2", "head"}));
  ASSERT_EQ(back.shapes.size(), 6u);
  for (int i = 0; i < 6; ++i) {
    const Rect own = back.shapes[std::size_t(i)].path->pointBox();
    EXPECT_NEAR(own.width(), 4 * uneven * mm, 2);
    // Each bolt gives two shapes, so i / 2 is the number of the bolt: shape 3 lies 1 * 7 mm to the
    // right. Shape 5 is the box that was written without any shift, hence 0.
    EXPECT_NEAR(own.left - back.shapes[0].path->pointBox().left, i < 5 ? i / 2 * 7 * mm : 0, 2);
  }
}

// Three squares lie within each other. Style 0 fills every other ring and needs all three
// outlines, style 1 fills just the outermost ring and needs two, and style 2 ignores islands and
// keeps one. Code 75 follows the loops, so the choice can't be made while they are being read.
TEST(Dxf, HatchesFillIslandsAsTheyAreTold) {
  const auto square = [](int from, int to) {
    const std::string a = std::to_string(from), b = std::to_string(to);
    return " 92 2 72 0 73 1 93 4 10 " + a + " 20 " + a + " 10 " + b + " 20 " + a + " 10 " + b +
           " 20 " + b + " 10 " + a + " 20 " + b + " 97 0";
  };
  for (const auto& [style, loops] : {std::pair(0, 3u), {1, 2u}, {2, 1u}}) {
    const Recorder drawing = read("0 HATCH 2 SOLID 70 1 91 3" + square(0, 9) + square(1, 8) +
                                  square(2, 7) + " 75 " + std::to_string(style));
    EXPECT_EQ(geometry::subpathsOf(*drawing.shapes.at(0).path).size(), loops) << style;
  }
}

TEST(Dxf, CirclesAndArcsAreWrittenAsSuch) {
  // Builds a path from quarter arcs, 9 mm wide and 6 mm times the given factor high. A factor of
  // 1.5 gives 6 * 1.5 = 9 and so a true circle, while 1 gives an ellipse. The path is closed on
  // request.
  const auto arcs = [](std::vector<double> quarters, bool isClosed) {
    auto path = std::make_shared<geometry::Path>();
    for (std::size_t i = 0; i < quarters.size(); ++i) {
      const Matrix circle = then(Matrix::scaling(9 * mm, 6 * mm * quarters[i]), {});
      dxf::appendArc(*path, circle, double(i) * 1.5707963, double(i + 1) * 1.5707963, i == 0);
    }
    if (isClosed) path->close();
    return path;
  };
  // The slot is a quarter of a circle plus a straight line, which neither ARC nor CIRCLE can hold,
  // so a polyline is expected. The other path ends in a line of no length before it closes, and
  // that must not keep it from being a CIRCLE.
  auto slot = std::make_shared<geometry::Path>(*arcs({1.5}, false));
  slot->lineTo({0, 0});
  auto withPoint = std::make_shared<geometry::Path>(*arcs({1.5, 1.5, 1.5, 1.5}, false));
  withPoint->lineTo(withPoint->points.back());
  withPoint->close();
  const struct {
    std::shared_ptr<const geometry::Path> path;
    std::string entity;
  } cases[] = {{arcs({1.5, 1.5, 1.5, 1.5}, true), "CIRCLE"},
               {withPoint, "CIRCLE"},
               {arcs({1.5, 1.5}, false), "ARC"},
               {arcs({1, 1, 1, 1}, true), "ELLIPSE"},
               {slot, "LWPOLYLINE"},
               {drop(0, 0, 9), "SPLINE"},
               {box(0, 0, 9, 9), "LWPOLYLINE"}};
  for (const auto& [path, entity] : cases) {
    const auto writer = makeDxfWriter();
    writer->beginPage({Rect{-50 * mm, 50 * mm, 50 * mm, -50 * mm}});
    writer->shape({.path = path, .line = {.pen = {}, .colour = colour::Colour::black()}});
    writer->endPage();
    const std::string file = fileOf(*writer);
    // The line ends on both sides make sure that the entity's name is a whole line of the file.
    // Otherwise the name could be found as part of a longer word.
    EXPECT_NE(file.find("\n" + entity + "\n"), file.npos) << entity;
    Recorder back;
    ASSERT_TRUE(readDxf(file, back).ok());
    ASSERT_EQ(back.shapes.size(), 1u) << entity;
    const Rect was = geometry::bounds(*path), is = geometry::bounds(*back.shapes[0].path);
    EXPECT_NEAR(double(is.width()), double(was.width()), 30) << entity;
    EXPECT_NEAR(double(is.height()), double(was.height()), 30) << entity;
  }
}

TEST(Dxf, LinesThatNoProgramDrawsSoWideAreWrittenAsAreas) {
  auto road = std::make_shared<geometry::Path>();
  road->moveTo({-20 * mm, 0});
  road->lineTo({20 * mm, 0});
  const auto writer = makeDxfWriter();
  writer->beginPage({Rect{-50 * mm, 50 * mm, 50 * mm, -50 * mm}});
  writer->shape({.path = road, .line = {{.width = 6. * mm}, colour::Colour::black()}});
  writer->endPage();
  Recorder back;
  ASSERT_TRUE(readDxf(fileOf(*writer), back).ok());
  ASSERT_EQ(back.shapes.size(), 1u);
  EXPECT_EQ(geometry::bounds(*back.shapes[0].path).height(), 6 * mm);
}

// Both patterns have the same proportions, 24 to 3 to 1 to 3, so it is their size alone that
// decides the name: a long dash of 24 * 0.18 = 4.32 mm against one of 24 mm.
TEST(Dxf, LineTypesHaveTheUsualNameOfTheirSize) {
  const auto writer = makeDxfWriter();
  writer->beginPage({Rect{-50 * mm, 50 * mm, 50 * mm, -50 * mm}});
  for (const double part : {0.18 * mm, 1. * mm}) {
    const geometry::Pen pen{.dashes = {24 * part, 3 * part, part, 3 * part}};
    writer->shape({.path = box(0, 0, 40, 40), .line = {pen, colour::Colour::black()}});
  }
  writer->endPage();
  const std::string bytes = fileOf(*writer);
  // The entities are looked at in raw form here, because code 6 holds the name of the line type.
  const dxf::File file = dxf::File::read(bytes);
  ASSERT_EQ(file.entities.size(), 2u);
  EXPECT_EQ(file.entities[0].text(6), "DASHDOTTINY");
  EXPECT_EQ(file.entities[1].text(6), "DASHDOT");
}

TEST(Dxf, TextsKeepTheirSlantAndTheirFont) {
  const auto writer = makeDxfWriter();
  writer->beginPage({Rect{-50 * mm, 50 * mm, 50 * mm, -50 * mm}});
  Text text{.characters = "slant", .family = "Noto Sans", .style = {700, true}, .size = 5. * mm};
  // As on the left side of a box that is seen from above.
  text.matrix = {0.87, 0, 0, -0.5, 1, 0};
  text.fill.colour = colour::Colour::white();
  writer->text(text);
  writer->endPage();
  Recorder back;
  const std::string file = fileOf(*writer);
  ASSERT_TRUE(readDxf(file, back).ok());
  const Text& read = back.texts.at(0);
  // The reader may divide the same look differently between size and matrix. Multiplying the
  // matrix by the ratio of sizes compares what is seen and not how it is split.
  const double size = read.size / text.size;
  EXPECT_NEAR(read.matrix.a * size, text.matrix.a, 0.01);
  EXPECT_NEAR(read.matrix.d * size, text.matrix.d, 0.01);
  EXPECT_NEAR(read.matrix.b * size, text.matrix.b, 0.01);
  EXPECT_NEAR(read.matrix.e * size, text.matrix.e, 0.01);
  EXPECT_EQ(read.family, text.family);
  EXPECT_EQ(read.style, text.style);
  // 16711422 is 0xFEFEFE, one step below pure white in each channel.
  EXPECT_NE(file.find("\n420\n16711422\n"), file.npos) << "pure white is black on paper";
  // The first code 20 after $EXTMAX is the upper limit of the drawing, and 4 skips the characters
  // of the code itself with its two line ends.
  const std::size_t top = file.find("\n20\n", file.find("$EXTMAX"));
  EXPECT_GT(std::stod(file.substr(top + 4)), 54) << "some programs cut off what lies beyond";
}

// Needs installed fonts that have the two signs. Texts in different fonts that follow each other
// directly are to come back as one text in the main font, while the one 9 mm further on stays
// separate. The caret in 9^2 has to survive, although it begins control characters in DXF texts.
TEST(Dxf, SignsThatAFontLacksStayInTheirText) {
  const auto writer = makeDxfWriter();
  writer->beginPage({Rect{-50 * mm, 50 * mm, 50 * mm, -50 * mm}});
  const auto other = fonts::Library::installed().findFor(U'⌀', "Noto Sans", {});
  const auto far = fonts::Library::installed().findFor(U'長', "Noto Sans", {});
  ASSERT_TRUE(other && far);
  double end = 0;
  // The last one stands apart.
  for (const auto& [characters, family, gap] : {std::tuple("⌀ ", other->family(), 0),
                                                {"9^2", "Noto Sans", 0},
                                                {"長", far->family(), 0},
                                                {"H7", "Noto Sans", 9}}) {
    Text text{.characters = characters, .family = family, .size = 5. * mm};
    text.fill.colour = colour::Colour::black();
    text.matrix = Matrix::translation(end + gap * mm, 0);
    writer->text(text);
    // Each text begins where the letters of the previous one end, so without a gap they touch
    // exactly.
    end += withLetters(text).width;
  }
  writer->endPage();
  Recorder back;
  ASSERT_TRUE(readDxf(fileOf(*writer), back).ok());
  ASSERT_EQ(back.texts.size(), 2u);
  EXPECT_EQ(back.texts[0].characters, "Ø 9^2長");
  EXPECT_EQ(back.texts[0].family, "Noto Sans");
}

TEST(Dxf, LinesBelowEachOtherStayOneText) {
  const auto writer = makeDxfWriter();
  writer->beginPage({Rect{-50 * mm, 50 * mm, 50 * mm, -50 * mm}});
  const auto write = [&](const char* characters, int line, int edge, double right = 0) {
    Text text{.characters = characters, .family = "Noto Sans", .size = 5. * mm};
    text.fill.colour = colour::Colour::black();
    // The edge is 0 for left, 1 for the middle and 2 for right: the text is shifted back by none,
    // half or all of its width, so that its lines share that edge. Lines follow each other 7 mm
    // apart.
    text.matrix = Matrix::translation(right - withLetters(text).width * edge / 2, -line * 7. * mm);
    text.beginsNextLine = line > 0;
    writer->text(text);
  };
  for (const int edge : {0, 1, 2}) {
    write("Steel {S235}", 0, edge);
    write("deburred", 1, edge);
    write("red", 2, edge);
  }
  // The second line begins elsewhere, the third lies too deep.
  write("alone", 0, 0);
  write("apart", 1, 0, 9 * mm);
  write("far", 5, 0, 9 * mm);
  writer->endPage();
  Recorder back;
  ASSERT_TRUE(readDxf(fileOf(*writer), back).ok());
  ASSERT_EQ(back.texts.size(), 12u);
  for (std::size_t i = 0; i < 12; ++i) {
    const Text& line = back.texts[i];
    // The first nine texts are three blocks of three lines, so i % 3 > 0 marks a following line
    // and i / 3 its alignment. The last three were also written with beginsNextLine from the
    // second on, but their places contradict it, so the reader has to give them back as separate
    // texts.
    EXPECT_EQ(line.beginsNextLine, i < 9 && i % 3 > 0) << i;
    if (i >= 9) continue;
    EXPECT_EQ(line.anchor, Text::Anchor(i / 3)) << i;
    EXPECT_NEAR(line.lineDistance, 7 * mm, 20);
    if (i % 3 == 0) EXPECT_EQ(line.characters, "Steel {S235}");
  }
}

TEST(Dxf, TextsStandWhereTheyAreAligned) {
  // With 72 and 73 set, the second point (11, 21) counts and not the first. Heights in DXF are
  // those of capitals: 3.575 / 0.715 gives the size of 5 mm. The braces limit the bold font to M8,
  // and \P begins the next line.
  const Recorder drawing = read(
      "0 TEXT 10 0 20 0 11 50 21 10 40 3.575 72 1 73 2 1 %%c12_%%p0,1 0 MTEXT 10 0 20 0 40 3.5 71 "
      "1 "
      "1 {\\fArial|b1;M8}\\PU\\U+00E4");
  ASSERT_EQ(drawing.texts.size(), 3u);
  EXPECT_EQ(drawing.texts[0].characters, "Ø12 ±0,1");
  EXPECT_EQ(drawing.texts[0].anchor, Text::Anchor::middle);
  EXPECT_NEAR(drawing.texts[0].size, 5 * mm, 1);
  EXPECT_EQ(drawing.texts[1].characters, "M8");
  EXPECT_EQ(drawing.texts[2].characters, "Uä");
  EXPECT_EQ(drawing.texts[1].style.weight, 700);
  EXPECT_TRUE(drawing.texts[2].beginsNextLine);
  const Recorder lines = read("0 TEXT 40 5 1 after 7 STANDARD",
                              "0 SECTION 2 TABLES 0 TABLE 2 STYLE 0 STYLE 2 STANDARD 3 STANDARD 0 "
                              "ENDTAB 0 ENDSEC ");
  EXPECT_EQ(lines.texts.at(0).family, "sans-serif") << "no other program has fonts of lines";
}

// Within the embedded object, codes 10 and 20 are a direction and 11 and 21 a place, the reverse
// of what they mean in the MTEXT around it. Here (0, 1) turns the text upright, whereas taking
// (30, 40) as the direction would slant it.
TEST(Dxf, TextsAreTurnedAndParcelledAsTheObjectsInThemSay) {
  const std::string object = " 101 Embedded_Object 70 1 10 0 20 1 11 30 21 40 40 50 ";
  const Recorder plain = read("0 MTEXT 10 30 20 40 40 3 71 1 1 Note" + object + "71 0");
  EXPECT_DOUBLE_EQ(plain.texts.at(0).matrix.mapVector({1, 0}).x, 0) << "not to where it stands";
  // This text gives a direction of its own, 11 1 21 0, which prevails over that of the object.
  // Columns therefore follow to the right, at the column's width of 20 plus the gutter of 5.
  const Recorder columns =
      read("0 MTEXT 40 3 71 1 11 1 21 0 1 One\\NTwo" + object + "71 1 44 20 45 5");
  ASSERT_EQ(columns.texts.size(), 2u);
  EXPECT_EQ(columns.texts[1].characters, "Two");
  EXPECT_NEAR(columns.texts[1].matrix.c - columns.texts[0].matrix.c, 25 * unitsPerMillimetre, 1);
  // The embedded text has two lines and replaces the attribute's plain value, which holds just the
  // first.
  const Recorder label = read(
      "0 INSERT 2 none 0 ATTRIB 40 3 1 One 101 Embedded_Object 10 0 20 0 40 3 71 1 1 One\\PTwo");
  EXPECT_EQ(label.texts.size(), 2u);
}

TEST(Dxf, NotesOfManyLinesLieOnThePage) {
  const Recorder drawing =
      read("0 LINE 10 0 20 0 11 99 21 0 0 MTEXT 10 0 20 0 40 3 1 1.^IOne\\P2.^ITwo\\PThree\\PFour");
  EXPECT_EQ(drawing.texts.at(0).characters, "1.  One");
  const Rect& page = drawing.pages.at(0).area;
  // Four lines need the height of the first, 3 mm, and three steps of 5 mm, so 18 mm in all. The
  // page must count each line, since the other entity is flat and adds no height.
  EXPECT_GT(double(page.height()), (3 + 3 * 5) * mm);
}

TEST(Dxf, CodesInATextMakeItsLettersWideLeanAndStandApart) {
  const Recorder drawing = read("0 MTEXT 40 5 1 \\W2;wide\\Q15;lean\\T1.5;apart");
  ASSERT_EQ(drawing.texts.size(), 3u);
  EXPECT_NEAR(drawing.texts[0].matrix.a, 2, 0.01);
  EXPECT_FALSE(drawing.texts[0].style.italic);
  EXPECT_TRUE(drawing.texts[1].style.italic);
  EXPECT_GT(drawing.texts[2].letterSpace, mm);
}

// The horizontal scale divided by the vertical one is the breadth of the letters. A \W inside the
// text replaces the 0.7 of the style; multiplied together they would give 0.63.
TEST(Dxf, LettersOfLongTextsAreAsWideAsTheirStyleSays) {
  const auto breadthOf = [](const std::string& words) {
    const Recorder drawing = read("0 MTEXT 40 3 7 narrow 1 " + words,
                                  "0 SECTION 2 TABLES 0 STYLE 2 narrow 41 0.7 0 ENDSEC ");
    return drawing.texts.at(0).matrix.a / drawing.texts[0].matrix.e;
  };
  EXPECT_NEAR(breadthOf("M8"), 0.7, 0.001);
  EXPECT_NEAR(breadthOf("\\W0.9;M8"), 0.9, 0.001);
}

// In these fonts plain letters stand for signs: n is Ø in amgdt and m is µ in Symbol, while the m
// after the brace is an ordinary one. A code after %% takes three digits, so %%1281 is ± followed
// by 1.
TEST(Dxf, SignsOfTolerancesAreToldInAnyFont) {
  const Recorder drawing = read("0 MTEXT 40 3 1 {\\Famgdt.shx|c0;n}10{\\fSymbol|b0|c2;m}m");
  std::string words;
  for (const Text& run : drawing.texts) words += run.characters;
  EXPECT_EQ(words, "Ø10µm");
  EXPECT_EQ(read("0 TEXT 40 3 1 45%%176%%1281").texts.at(0).characters, "45°±1");
}

// Code 72 4 centres the whole text, hanging parts included. The tails of gap reach below its line,
// so its baseline has to lie higher than that of GAP for the same centre.
TEST(Dxf, TheMiddleOfATextCountsWhatHangsBelowItsLine) {
  const auto baseline = [](const std::string& words) {
    return read("0 LINE 21 20 0 TEXT 40 10 72 4 11 0 21 10 1 " + words).texts.at(0).matrix.f;
  };
  EXPECT_GT(baseline("gap"), baseline("GAP") + mm);
}

TEST(Dxf, DimensionsTellWhatTheyMeasure) {
  using Kind = Dimension::Kind;
  // The two measured points are 30 apart across and 4 upwards, and the rotation that follows code
  // 50 picks the direction: 0 gives 30, 90 gives 4, and 45 gives (30 + 4) / 1.4142 = 24.04.
  const std::string turned = "0 DIMENSION 70 0 10 30 20 9 13 0 23 0 14 30 24 4 50 ";
  const struct {
    std::string entity;
    std::optional<Kind> kind;
    std::string words;
  } cases[] = {
      {turned + "0", Kind::horizontal, "30"},
      {turned + "90", Kind::vertical, "4"},
      {turned + "45", std::nullopt, "24.04"},
      {"0 DIMENSION 70 0 10 0.365 20 9 13 0 23 0 14 0.365 24 0 50 0", Kind::horizontal, "0.37"},
      {turned + "0 1 about_<>", Kind::horizontal, "about 30"},
      {turned + "0 1001 ACAD 1000 DSTYLE 1002 { 1070 277 1070 5 1070 144 1040 0.85 1002 }",
       Kind::horizontal, "25 1/2"},
      {turned + "0 1001 ACAD 1000 DSTYLE 1002 { 1070 277 1070 4 1070 144 1040 2.125 1002 }",
       Kind::horizontal, "5'-3 3/4\""},
      {turned + "0 1001 ACAD 1000 DSTYLE 1002 { 1070 277 1070 4 1070 144 1040 0.7999 1002 }",
       Kind::horizontal, "2'"},
      {turned + "0 1001 ACAD 1000 DSTYLE 1002 { 1070 277 1070 3 1070 144 1040 0.4875 1002 }",
       Kind::horizontal, "1'-2.63\""},
      {"0 DIMENSION 70 1 10 3 20 4 13 0 23 0 14 3 24 4", Kind::slanted, "5"},
      {"0 DIMENSION 70 3 10 0 20 0 15 8 25 0", Kind::slanted, "Ø8"},
      {"0 DIMENSION 70 4 10 0 20 0 15 8 25 0", std::nullopt, "R8"},
      {"0 DIMENSION 70 70 10 1 20 2 13 21 23 9 14 25 24 -5", std::nullopt, "20"},
      {"0 DIMENSION 70 6 10 1 20 2 13 21 23 9 14 25 24 -5", std::nullopt, "7"},
      {"0 DIMENSION 70 5 10 9 20 9 13 9 23 0 14 0 24 9 15 0 25 0", Kind::angular, "90°"},
      {"0 DIMENSION 70 5 10 -9 20 -9 13 9 23 0 14 0 24 9 15 0 25 0", Kind::angular, "270°"},
      {"0 DIMENSION 70 2 13 1 23 0 14 9 24 0 15 0 25 1 10 0 20 9 16 5 26 5", Kind::angular, "90°"},
  };
  // The DSTYLE values override the style: 277 picks the notation and 144 is a factor. So 30 *
  // 2.125 = 63.75 inches is 5'-3 3/4", and 30 * 0.7999 = 23.997 has to carry over into 2' instead
  // of showing 12 inches. For the angles, the point on the arc decides between 90 and 270 degrees.
  for (const auto& [entity, kind, words] : cases) {
    const Recorder drawing = read(entity);
    const auto& dimension = drawing.groups.at(0).dimension;
    EXPECT_EQ(dimension ? std::optional(dimension->kind) : std::nullopt, kind) << entity;
    // A dimension that has no matching kind is still drawn with its words, but has to be reported
    // as a loss. The two conditions must agree in every case.
    EXPECT_EQ(drawing.losses.empty(), kind.has_value()) << entity;
    ASSERT_EQ(drawing.texts.size(), 1u) << entity;
    EXPECT_EQ(drawing.texts[0].characters, words) << entity;
  }
}

TEST(Dxf, DimensionsLookAsTheirStyleSays) {
  // Code 271 sets the decimals and 78 drops zeros, 8 at the end and 4 in front. In the third case
  // 30 * 0.01 = 0.3 is written with the comma of code 278 and without its leading zero, so ",3".
  // Ticks (142) replace the filled arrows.
  const struct {
    std::string style;
    std::string words;
    std::size_t arrows;
  } cases[] = {{"271 3", "30.000", 2},
               {"271 3 78 8", "30", 2},
               {"271 1 278 44 144 0.01 78 4", ",3", 2},
               {"142 2 78 8", "30", 0}};
  for (const auto& [style, words, arrows] : cases) {
    const Recorder drawing =
        read("0 DIMENSION 3 ISO 70 0 10 30 20 9 13 0 23 0 14 30 24 4",
             "0 SECTION 2 TABLES 0 TABLE 2 STYLE 0 STYLE 5 3A 2 Fine 3 Lato.ttf 0 ENDTAB 0 TABLE 2 "
             "DIMSTYLE 0 DIMSTYLE 2 ISO 42 1 44 2 140 3 147 1 77 1 340 3A " +
                 style + " 0 ENDTAB 0 ENDSEC ");
    ASSERT_EQ(drawing.texts.size(), 1u) << style;
    EXPECT_EQ(drawing.texts[0].characters, words) << style;
    // The style refers to its font by the handle 3A and not by the name Fine.
    EXPECT_EQ(drawing.texts[0].family, "Lato");
    const Rect extension = drawing.shapes.at(0).path->pointBox();
    EXPECT_NEAR(extension.height(), (9 - 1 + 2) * mm, 1) << "away from the thing, past the line";
    EXPECT_EQ(std::ranges::count_if(drawing.shapes,
                                    [](const Shape& shape) { return !shape.fill.isNone(); }),
              std::ptrdiff_t(arrows))
        << style;
    const Dimension& dimension = *drawing.groups.at(0).dimension;
    EXPECT_NEAR((dimension.start.x + dimension.end.x) / 2, dimension.text.x, 2) << "in the middle";
    // The letters are 3 high and keep a gap of 1, so their middle lies 3 / 2 + 1 = 2.5 above the
    // line.
    EXPECT_NEAR(dimension.text.y - dimension.line.y, 2.5 * mm, 2) << "and above the line";
  }
}

TEST(Dxf, WordsOfDimensionsThatNobodyHasPlacedStandClear) {
  // A circle of 30 mm around the zero point, and an angle of 37 degrees with an arc of 31 mm.
  const struct {
    std::string entity;
    RealPoint text;
    int outside;
  } cases[] = {{"0 DIMENSION 3 ISO 70 3 10 15 20 0 15 -15 25 0", {-27, 1}, 1},
               {"0 DIMENSION 3 ISO 70 4 10 0 20 0 15 15 25 0", {27, 1}, 1},
               {"0 DIMENSION 3 ISO 70 5 10 30 20 8 13 100 23 0 14 40 24 30 15 0 25 0", {30, 10}, 2},
               {"0 DIMENSION 3 ISO 70 5 10 90 20 8 13 100 23 0 14 80 24 60 15 0 25 0", {87, 29}, 0},
               {"0 DIMENSION 3 ISO 70 3 10 15 20 0 15 -15 25 0 11 0 21 4", {0, 1}, 0}};
  for (const auto& [entity, text, outside] : cases) {
    const Recorder drawing =
        read("0 CIRCLE 10 0 20 0 40 0.1 " + entity,
             "0 SECTION 2 TABLES 0 TABLE 2 DIMSTYLE 0 DIMSTYLE 2 ISO 41 4 78 8 140 5 147 1 77 1 0 "
             "ENDTAB 0 ENDSEC ");
    // The tiny circle at the front marks the zero point, so that places on the page can be turned
    // back into millimetres of the file, wherever the page puts them.
    const RealPoint zero(drawing.shapes.at(0).path->pointBox().centre());
    ASSERT_EQ(drawing.texts.size(), 1u) << entity;
    const auto placeOf = [&](RealPoint onPage) { return (onPage - zero) * (1.0 / mm); };
    const RealPoint place = placeOf(drawing.texts[0].matrix.map(RealPoint()));
    EXPECT_LT(length(place - text), 1) << entity << ": " << place.x << ", " << place.y;
    EXPECT_EQ(std::ranges::count_if(
                  drawing.shapes,
                  [&](const Shape& shape) {
                    const RealPoint head = placeOf(RealPoint(shape.path->pointBox().centre()));
                    // The legs enclose an angle whose tangent is 30 / 40 = 0.75, so a filled shape
                    // below that slope and above the axis lies between them. Arrowheads count as
                    // outside when they are neither there nor within 15 mm of the zero point, the
                    // radius of the circle.
                    const bool isInAngle = head.y > 0.1 && head.y < head.x * 0.75;
                    return !shape.fill.isNone() && length(head) > 15 && !isInAngle;
                  }),
              outside)
        << entity;
  }
}

TEST(Dxf, DimensionsAreWrittenWithWhatTheyLookLike) {
  // The file is written at twice the size and measured from a point 10 mm to the right. The end at
  // 40 mm thus becomes (40 - 10) * 2 = 60 in the file, and reading with the same scale of 2 has to
  // bring back the 30 mm between start and end.
  const auto writer = makeDxfWriter({.worldScale = 2, .zero = Point{10 * mm, 0}});
  writer->beginPage({Rect{-50 * mm, 50 * mm, 50 * mm, -50 * mm}});
  Group group;
  const RealPoint start{10. * mm, 0}, end{40. * mm, 5. * mm}, line{25. * mm, 20. * mm};
  group.dimension = std::make_shared<const Dimension>(
      Dimension{Dimension::Kind::horizontal, start, end, end, line, line, "<> k6", 0.001, 3});
  writer->beginGroup(group);
  writer->shape(
      {.path = box(10, 20, 40, 21), .line = {.pen = {}, .colour = colour::Colour::black()}});
  writer->text({.characters = "30 k6", .family = "Nowhere", .size = 10. * mm});
  writer->endGroup();
  writer->endPage();
  const std::string file = fileOf(*writer);
  Recorder back;
  ASSERT_TRUE(readDxf(file, back, 2));
  ASSERT_TRUE(back.groups.at(0).dimension);
  const Dimension& read = *back.groups[0].dimension;
  EXPECT_EQ(read.words, "<> k6");
  EXPECT_EQ(read.kind, Dimension::Kind::horizontal);
  EXPECT_NEAR(read.end.x - read.start.x, 30 * mm, 2);
  EXPECT_NEAR(read.line.y - read.start.y, 20 * mm, 2);
  EXPECT_NEAR(back.pages.at(0).zero->x, read.start.x, 2);
  // The file holds the dimension both as measured points and as the picture drawn here. The reader
  // must show that picture and not add one of its own.
  EXPECT_EQ(back.shapes.size(), 1u) << "as it was drawn, and once";
  EXPECT_NE(file.find("\n14\n60.0\n"), file.npos) << "in true size, from the zero point";
  EXPECT_THAT(file, testing::ContainsRegex("DSTYLE\n *1002\n\\{\n *1070\n140\n *1040\n7\\."))
      << "the height of its own letters on paper";
  EXPECT_THAT(file, testing::ContainsRegex("1070\n271\n *1070\n3\n *1070\n144\n *1040\n0\\.001\n"))
      << "programs that measure anew keep to metres, and to their places";
  EXPECT_THAT(file, testing::ContainsRegex("DIMTXT\n *40\n7\\.")) << "also without styles";
}

TEST(Dxf, DimensionsMayHaveSeveralLinesOfWords) {
  const auto writer = makeDxfWriter();
  writer->beginPage({Rect{-50 * mm, 50 * mm, 50 * mm, -50 * mm}});
  Group group;
  const RealPoint end{40. * mm, 0}, line{20. * mm, 9. * mm};
  group.dimension = std::make_shared<const Dimension>(
      Dimension{Dimension::Kind::horizontal, {}, end, end, line, line, "<>\nH7 {a}"});
  writer->beginGroup(group);
  writer->text({.characters = "40", .family = "Nowhere", .size = 10. * mm});
  writer->endGroup();
  writer->endPage();
  const std::string file = fileOf(*writer);
  // A line break becomes \P, and braces are escaped because they would otherwise group codes and
  // vanish. The <> stays as it is, since it stands for the measured value.
  EXPECT_NE(file.find("\n<>\\PH7 \\{a\\}\n"), file.npos);
  Recorder back;
  EXPECT_TRUE(readDxf(file, back));
}

// Arcs in DXF run counterclockwise. With the arc between the legs it begins at the right one,
// whose x is 10; with the arc on the far side it begins at the upper one, whose x is 0. The order
// in which start and end are given must not matter.
TEST(Dxf, AnglesAreWrittenFromTheLegWhereTheirArcBegins) {
  const RealPoint right{10. * mm, 0}, up{0, 10. * mm}, within{5. * mm, 5. * mm};
  const struct {
    RealPoint start, end, line;
    const char* first;
  } cases[] = {{right, up, within, "10.0"},
               {up, right, within, "10.0"},
               {right, up, within * -1, "0.0"},
               {up, right, within * -1, "0.0"}};
  for (const auto& [start, end, line, first] : cases) {
    // The zero point is set to the corner of the angle, so that the numbers in the file are the
    // millimetres given above.
    const auto writer = makeDxfWriter({.zero = Point{}});
    writer->beginPage({box(-20, -20, 20, 20)->pointBox()});
    Group group;
    group.dimension = std::make_shared<const Dimension>(
        Dimension{Dimension::Kind::angular, start, end, {}, line, line});
    writer->beginGroup(group);
    writer->shape(
        {.path = box(1, 1, 2, 2), .line = {.pen = {}, .colour = colour::Colour::black()}});
    writer->endGroup();
    writer->endPage();
    EXPECT_NE(fileOf(*writer).find("AngularDimension\n13\n" + std::string(first) + '\n'),
              std::string::npos)
        << start.x << ' ' << line.x;
  }
}

// DXF takes names that differ by capitals alone for the same layer, so one of them has to be
// written under another name. The layer that comes back a second time must not get a third name.
TEST(Dxf, LayersStayApartWhoseNamesDifferByCapitalsAlone) {
  const auto writer = makeDxfWriter();
  writer->beginPage({box(0, 0, 50, 50)->pointBox()});
  for (const char* const name : {"Bolts", "bolts", "Bolts"}) {
    writer->beginLayer({name});
    writer->shape(
        {.path = box(0, 0, 5, 5), .line = {.pen = {}, .colour = colour::Colour::black()}});
    writer->endLayer();
  }
  writer->endPage();
  Recorder back;
  ASSERT_TRUE(readDxf(fileOf(*writer), back));
  std::set<std::string> names;
  // The names are compared in small letters, as a program that ignores capitals would see them.
  for (const Layer& layer : back.layers) names.insert(toLower(layer.name));
  EXPECT_EQ(names.size(), 2u);
}

TEST(Dxf, AFileThatIsCutOffIsDamaged) {
  Recorder recorder;
  // The section and the file lack their ends here. This calls readDxf directly, because read
  // expects success.
  EXPECT_FALSE(readDxf("0\nSECTION\n2\nENTITIES\n0\nLINE\n11\n5\n", recorder).ok());
}

// Of the outline, just the edge at 15 crosses the clip from 10 to 20; the others run outside. What
// is left is one straight piece, 10 mm wide and without any height.
TEST(Dxf, WhatAClipHidesIsNotWritten) {
  const auto writer = makeDxfWriter();
  writer->beginPage({box(0, 0, 50, 50)->pointBox()});
  Group group;
  group.clip = box(10, 10, 20, 20);
  writer->beginGroup(group);
  writer->shape(
      {.path = box(0, 15, 50, 50), .line = {.pen = {}, .colour = colour::Colour::black()}});
  writer->endGroup();
  writer->endPage();
  Recorder back;
  ASSERT_TRUE(readDxf(fileOf(*writer), back).ok());
  ASSERT_EQ(back.shapes.size(), 1u);
  EXPECT_NEAR(back.shapes[0].path->pointBox().width(), 10 * mm, 10);
  EXPECT_EQ(back.shapes[0].path->pointBox().height(), 0);
  EXPECT_EQ(back.shapes[0].line.colour, colour::Colour::black()) << "with one ink, as it was";
}

}  // namespace foreign
