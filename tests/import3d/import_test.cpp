#include <gmock/gmock.h>

#include <BRepBuilderAPI_NurbsConvert.hxx>
#include <numbers>
#include <regex>

#include "base/Files.h"
#include "document/snapping/Rims.h"
#include "filters/foreign/Readers.h"
#include "geometry/Bounds.h"
#include "geometry/Hits.h"
#include "geometry/Ruler.h"
#include "geometry/Subpaths.h"
#include "import3d/HiddenLines.h"
#include "import3d/Models.h"
#include "import3d/Request.h"
#include "import3d/Strokes.h"
#include "platform/filters/foreign/Recorder.h"
#include "platform/geometry/shapes.h"

using import3d::Side;
using import3d::View;

namespace {

constexpr double mm = unitsPerMillimetre;

/// What the drawing of a model holds, when it is read as any other file.
struct Drawn {
  Result result;
  foreign::Recorder lines;
  Rect box;
};

Drawn drawn(const import3d::Request& request) {
  Drawn drawn;
  std::string svg;
  drawn.result = convert(request, [&](std::string_view bytes) {
    svg += bytes;
    return Result();
  });
  EXPECT_EQ(svg.empty(), !drawn.result);
  if (!drawn.result) return drawn;
  EXPECT_TRUE(read(foreign::Format::svg, svg, drawn.lines));
  for (const foreign::Shape& shape : drawn.lines.shapes)
    drawn.box.include(geometry::bounds(*shape.path, shape.matrix));
  return drawn;
}

class Import3d : public testing::Test {
 protected:
  std::filesystem::path file(const char* name) const { return folder_->path() / name; }
  std::filesystem::path written(const char* name, std::string_view content) const {
    EXPECT_TRUE(replaceFile(file(name), content));
    return file(name);
  }

 private:
  Outcome<TemporaryFile> folder_ = TemporaryFile::createFolder();
};

/// A box of 60, 40 and 10 mm, as one mesh of an older and of a newer kind.
std::string boxAsDxf(bool isMesh, int distance = 0) {
  constexpr int corners[8][3] = {{0, 0, 0},  {60, 0, 0},  {60, 40, 0},  {0, 40, 0},
                                 {0, 0, 10}, {60, 0, 10}, {60, 40, 10}, {0, 40, 10}};
  constexpr int faces[6][4] = {{0, 3, 2, 1}, {4, 5, 6, 7}, {0, 1, 5, 4},
                               {1, 2, 6, 5}, {2, 3, 7, 6}, {3, 0, 4, 7}};
  std::string dxf = "0\nSECTION\n2\nENTITIES\n";
  const auto pair = [&](int code, auto value) {
    dxf += std::to_string(code) + "\n" + std::to_string(value) + "\n";
  };
  dxf += isMesh ? "0\nMESH\n8\nBlock\n92\n8\n" : "0\nPOLYLINE\n8\nBlock\n70\n64\n";
  for (const auto& corner : corners) {
    if (!isMesh) dxf += "0\nVERTEX\n70\n192\n";
    for (int i = 0; i < 3; ++i) pair(10 + 10 * i, corner[i] + distance);
  }
  if (isMesh) pair(93, 30);
  for (const auto& face : faces) {
    if (isMesh) {
      pair(90, 4);
    } else {
      dxf += "0\nVERTEX\n70\n128\n";
    }
    for (int i = 0; i < 4; ++i) isMesh ? pair(90, face[i]) : pair(71 + i, face[i] + 1);
  }
  return dxf + "0\nENDSEC\n0\nEOF\n";
}

}  // namespace

TEST_F(Import3d, DrawsAModelAlongTheAxesOfAProfile) {
  models::writeStep(file("plate.step"), 5, 1);
  const Drawn plate =
      drawn({.files = {file("plate.step")}, .view = View::along(CDrawingProfile(), Side::front)});
  ASSERT_TRUE(plate.result) << plate.result.reason();
  // 60 mm lead down to the right, 40 mm up to the right, 10 mm up.
  EXPECT_NEAR(plate.box.width(), 100 * 0.70711 * mm, 3);
  EXPECT_NEAR(plate.box.height(), (100 * 0.40825 + 10 * 0.8165) * mm, 3);

  EXPECT_EQ(plate.lines.groups.size(), 1u);
  ASSERT_EQ(plate.lines.shapes.size(), 2u);
  const foreign::Shape &silhouettes = plate.lines.shapes[0], &edges = plate.lines.shapes[1];
  EXPECT_GT(silhouettes.line.pen.width, edges.line.pen.width)
      << "a part that gets a colour hides the edges that lie behind its outline";
  EXPECT_EQ(edges.line.colour, colour::Colour::black())
      << "one ink, as whatever is drawn beside it";
  const auto curves = [](const foreign::Shape& shape) {
    return std::ranges::count(shape.path->types, geometry::PointKind::curve,
                              &geometry::NodeType::kind);
  };
  // Half of each hole's edge is seen against the dark of the hole: two quarters of an ellipse.
  EXPECT_EQ(curves(silhouettes), 5 * 2);
  EXPECT_LE(curves(edges), 5 * 3);
  EXPECT_EQ(std::ranges::count(silhouettes.path->types, geometry::PointKind::line,
                               &geometry::NodeType::kind),
            6)
      << "the outline of a block";
}

TEST_F(Import3d, DrawsTheSameFromEveryFormat) {
  models::writeStep(file("plate.step"), 5, 1);
  models::writeIges(file("plate.igs"), 5, 1);
  const View view = View::along(CDrawingProfile(), Side::front);
  const Drawn step = drawn({.files = {file("plate.step")}, .view = view});
  for (const std::filesystem::path& path : {file("plate.igs"), written("old.dxf", boxAsDxf(false)),
                                            written("new.dxf", boxAsDxf(true))}) {
    const Drawn other = drawn({.files = {path}, .view = view});
    ASSERT_TRUE(other.result) << path << other.result.reason();
    EXPECT_NEAR(other.box.width(), step.box.width(), 3) << path;
    EXPECT_NEAR(other.box.height(), step.box.height(), 3) << path;
    ASSERT_EQ(other.lines.shapes.size(), 2u) << path;
    // The inner edges of a block meet at its near corner, not at the far one.
    EXPECT_EQ(bounds(*other.lines.shapes[0].path).bottom, bounds(*step.lines.shapes[0].path).bottom)
        << path;
  }
  const Drawn inches =
      drawn({.files = {file("plate.step")}, .unit = import3d::Unit::inches, .view = view});
  EXPECT_NEAR(inches.box.width(), 25.4 * step.box.width(), 50);
}

TEST_F(Import3d, FindsThePartsOfAnIgesFileAndDrawsNoSeamsOnThem) {
  std::vector<double> lengths[2];
  for (const bool isIges : {false, true}) {
    const auto gearbox = file(isIges ? "gearbox.igs" : "gearbox.step");
    models::writeGearbox(gearbox);
    const auto model = import3d::readModel(gearbox, import3d::Unit::asStored);
    ASSERT_TRUE(model) << model.reason();
    EXPECT_EQ(std::ranges::count(*model, "PART", &import3d::Solid::name), isIges ? 7 : 0);
    for (const auto& solid :
         drawExactly(*model, View::along(CDrawingProfile(), Side::front)).solids)
      lengths[isIges].push_back(std::round(
          (geometry::Ruler(solid.silhouettes).length() + geometry::Ruler(solid.edges).length()) /
          mm));
    std::ranges::sort(lengths[isIges]);
  }
  EXPECT_EQ(lengths[0].size(), 7u);
  EXPECT_EQ(lengths[1], lengths[0]);
}

TEST_F(Import3d, DrawsModelsThatStandFarFromZero) {
  for (const int metres : {500, 500'000}) {
    const Drawn box = drawn({.files = {written("far.dxf", boxAsDxf(true, metres * 1000))},
                             .view = View::flat(Side::top)});
    ASSERT_TRUE(box.result) << box.result.reason();
    EXPECT_NEAR(box.box.width(), 60 * mm, 3) << metres;
    EXPECT_NEAR(box.box.height(), 40 * mm, 3) << metres;
  }
}

TEST_F(Import3d, DrawsRowsOfBlocksAsLargeAsPlants) {
  // Nine boxes of 60 m, one each 100 m.
  std::string dxf = boxAsDxf(true);
  const std::size_t box = dxf.find("0\nMESH"), end = dxf.find("0\nENDSEC");
  dxf = "0\nSECTION\n2\nBLOCKS\n0\nBLOCK\n2\nB\n" + dxf.substr(box, end - box) +
        "0\nENDBLK\n0\nENDSEC\n0\nSECTION\n2\nENTITIES\n0\nINSERT\n2\nB\n41\n1000\n42\n1000\n43\n"
        "1000\n70\n9\n44\n100000\n0\nENDSEC\n0\nEOF\n";
  import3d::Request request{
      .files = {written("plant.dxf", dxf)}, .view = View::flat(Side::top), .scale = 100};
  const Drawn plant = drawn(request);
  ASSERT_TRUE(plant.result) << plant.result.reason();
  EXPECT_NEAR(plant.box.width(), 8600 * mm, mm);
  EXPECT_NEAR(plant.box.height(), 400 * mm, mm);
  request.scale = 1;
  EXPECT_THAT(drawn(request).result.reason(), testing::HasSubstr("At 1:10 "));
}

TEST_F(Import3d, PutsBlocksWhereTheyWereHeld) {
  std::string dxf = boxAsDxf(true);
  const std::size_t start = dxf.find("0\nMESH"), end = dxf.find("0\nENDSEC");
  const std::string box = dxf.substr(start, end - start);
  // Held by its top, it hangs below the other one.
  dxf = "0\nSECTION\n2\nBLOCKS\n0\nBLOCK\n2\nB\n10\n0\n20\n0\n30\n10\n" + box +
        "0\nENDBLK\n0\nENDSEC\n0\nSECTION\n2\nENTITIES\n" + box +
        "0\nINSERT\n2\nB\n10\n0\n20\n0\n30\n0\n0\nENDSEC\n0\nEOF\n";
  const Drawn both = drawn({.files = {written("both.dxf", dxf)}, .view = View::flat(Side::front)});
  EXPECT_NEAR(both.box.height(), 20 * mm, 3);
}

TEST_F(Import3d, TellsTheBlocksOnALayerApartAlsoWhereTheyTouch) {
  constexpr int faces[6][4] = {{0, 1, 3, 2}, {4, 5, 7, 6}, {0, 1, 5, 4},
                               {1, 3, 7, 5}, {3, 2, 6, 7}, {2, 0, 4, 6}};
  const auto face = [&](int number, int left) {
    std::string entity = "0\n3DFACE\n8\nBlocks\n";
    for (int i = 0; i < 4; ++i) {
      const int corner = faces[number][i];
      for (const auto& [code, place] : {std::pair(10, left + 20 * (corner & 1)),
                                        {20, 10 * (corner & 2)},
                                        {30, 5 * (corner & 4)}})
        entity += std::to_string(code + i) + "\n" + std::to_string(place) + "\n";
    }
    return entity;
  };
  const auto partsIn = [&](const std::string& entities) {
    const auto model = import3d::readModel(
        written("blocks.dxf", "0\nSECTION\n2\nENTITIES\n" + entities + "0\nENDSEC\n0\nEOF\n"),
        import3d::Unit::asStored);
    return model ? model->size() : 0;
  };
  std::string first, second, mixed;
  for (int i = 0; i < 6; ++i) {
    first += face(i, 0), second += face(i, 20);
    mixed += face(i, 0) + face(i, 50);
  }
  EXPECT_EQ(partsIn(first + second), 2u);
  EXPECT_EQ(partsIn(mixed), 2u);
  EXPECT_EQ(partsIn(face(1, 0) + face(1, 50)), 1u) << "leaves of a tree, say";
}

TEST_F(Import3d, LeavesFrozenLayersOut) {
  const std::string frozen = "0\nSECTION\n2\nTABLES\n0\nLAYER\n2\nBlock\n70\n1\n0\nENDSEC\n";
  for (const bool isMesh : {false, true})
    EXPECT_FALSE(drawn({.files = {written("frozen.dxf", frozen + boxAsDxf(isMesh))}}).result);
}

TEST_F(Import3d, PutsWhatABlockHasOnLayer0OntoTheLayerOfThat) {
  std::string block = boxAsDxf(true);
  for (const auto& [was, is] :
       {std::pair("8\nBlock", "8\n0"),
        {"ENTITIES\n", "BLOCKS\n0\nBLOCK\n2\nBolt\n"},
        {"0\nENDSEC",
         "0\nENDBLK\n0\nENDSEC\n0\nSECTION\n2\nENTITIES\n0\nINSERT\n8\nScrews\n2\nBolt\n"
         "0\nENDSEC"}})
    block.replace(block.find(was), std::string_view(was).size(), is);
  const Drawn bolt = drawn({.files = {written("bolt.dxf", block)}});
  ASSERT_EQ(bolt.lines.groups.size(), 1u);
  EXPECT_EQ(bolt.lines.groups.front().name, "Screws");
  const std::string off = "0\nSECTION\n2\nTABLES\n0\nLAYER\n2\nScrews\n62\n-7\n0\nENDSEC\n";
  EXPECT_FALSE(drawn({.files = {written("off.dxf", off + block)}}).result);
}

TEST_F(Import3d, ReadsNamesInOlderFiles) {
  models::writeAssembly(file("blocks.step"));
  for (const auto& [name, model] : {std::pair("old.dxf", boxAsDxf(true)),
                                    {"old.step", *readFile(file("blocks.step"), 1 << 20)}}) {
    const std::string old = std::regex_replace(model, std::regex("Block"), "Geh\xE4use");
    const Drawn box = drawn({.files = {written(name, old)}, .keepsSolidsWhole = true});
    ASSERT_FALSE(box.lines.groups.empty()) << name;
    EXPECT_THAT(box.lines.groups.front().name, testing::StartsWith("Gehäuse")) << name;
  }
}

TEST_F(Import3d, CallsPartsWithoutNamesByTheirFiles) {
  import3d::Request request;
  for (const char* const name : {"plate.igs", "cover.igs"}) {
    request.files.push_back(file(name));
    models::writeIges(request.files.back(), 1, 1);
  }
  const auto parts = import3d::readModels(request);
  ASSERT_TRUE(parts && parts->size() == 2);
  EXPECT_EQ(parts->back().name, "cover.igs");
}

TEST_F(Import3d, KnowsPartsByTheirNamesAlsoInAnAssemblyWithinAnother) {
  models::writeAssembly(file("blocks.step"));
  const Drawn blocks = drawn({.files = {file("blocks.step")}, .keepsSolidsWhole = true});
  ASSERT_EQ(blocks.lines.groups.size(), 3u) << blocks.result.reason();
  for (const foreign::Group& block : blocks.lines.groups)
    EXPECT_THAT(block.name, testing::StartsWith("Block"));
  EXPECT_NEAR(blocks.box.height(), 25 * mm, 3);
}

TEST_F(Import3d, KeepsToTheScaleOfTheDrawing) {
  models::writeStep(file("plate.step"), 5, 1);
  import3d::Request request{
      .files = {file("plate.step")}, .view = View::flat(Side::top), .scale = 2};
  EXPECT_NEAR(drawn(request).box.width(), 30 * mm, 2);
}

TEST_F(Import3d, KeepsPartsWholeSoThatTheyCanBePulledApart) {
  models::writeStep(file("plate.step"), 5, 1);
  models::writeStep(file("small.step"), 2, 1);
  import3d::Request request{.files = {file("plate.step"), file("small.step")},
                            .view = View::flat(Side::top),
                            .keepsSolidsWhole = true};
  const Drawn whole = drawn(request);
  request.files = {file("small.step")};
  request.keepsSolidsWhole = false;
  const Drawn alone = drawn(request);
  // Area, inner edges and silhouettes of each; these parts have no inner edges from above.
  ASSERT_EQ(whole.lines.shapes.size(), 4u);
  const foreign::Shape &cover = whole.lines.shapes[2], &outline = whole.lines.shapes[3];
  EXPECT_EQ(outline.path->points.size(), alone.lines.shapes.back().path->points.size());
  EXPECT_TRUE(cover.line.isNone());
  EXPECT_EQ(cover.fill.colour, colour::Colour::white());
  // What lies behind is seen through the holes alone.
  geometry::Path area = *cover.path;
  area.transform(cover.matrix);
  const Rect box = bounds(area);
  EXPECT_NEAR(box.width(), 24 * mm, 2);
  EXPECT_TRUE(isInFill(area, {box.left + 12 * mm, box.bottom + 20 * mm}));
  EXPECT_FALSE(isInFill(area, {box.left + 6 * mm, box.bottom + 20 * mm}));
  EXPECT_FALSE(geometry::hasClosedSubpath(*outline.path)) << "a colour would close the holes";
}

TEST_F(Import3d, PutsWholePartsInTheOrderInWhichTheyComeOff) {
  models::writeScrewedPlate(file("screw.step"));
  for (const auto& [side, last] : {std::pair(Side::top, "Part 2"), {Side::bottom, "Part 1"}}) {
    const Drawn whole =
        drawn({.files = {file("screw.step")}, .view = View::flat(side), .keepsSolidsWhole = true});
    ASSERT_EQ(whole.lines.groups.size(), 2u);
    EXPECT_EQ(whole.lines.groups.back().name, last);
  }
  // Also those on the far side of a pipe.
  models::writeFlanges(file("flanges.step"));
  const Drawn joint = drawn({.files = {file("flanges.step")},
                             .view = View::along(CDrawingProfile(), Side::front),
                             .keepsSolidsWhole = true});
  std::vector<std::string> order;
  for (const auto& group : joint.lines.groups) order.push_back(group.name);
  const auto flange = std::ranges::find(order, "Part 1");
  for (int screw = 3; screw <= 13; screw += 2)
    EXPECT_LT(flange, std::ranges::find(order, "Part " + std::to_string(screw))) << screw;
}

TEST_F(Import3d, PutsTheScrewsOfACoverBeforeItAlsoWhereAShaftRunsBetweenThem) {
  models::writeGearbox(file("gearbox.step"));
  const CDrawingProfile cabinet({.xAxis = 0, .zAxis = 225 * angleUnitsPerDegree, .zScale = 0.5});
  for (const CDrawingProfile& profile : {CDrawingProfile(), cabinet}) {
    const Drawn gearbox = drawn({.files = {file("gearbox.step")},
                                 .view = View::along(profile, Side::front),
                                 .keepsSolidsWhole = true});
    std::vector<std::string> order;
    for (const auto& group : gearbox.lines.groups) order.push_back(group.name);
    order.resize(3);
    EXPECT_THAT(order, testing::ElementsAre("Part 1", "Part 2", "Part 3")) << "box, shaft, cover";
  }
}

TEST_F(Import3d, APartThatGetsAColourHidesNoneThatAreSeenBeforeIt) {
  const auto block = [](const char* name, std::int32_t size) {
    const auto square = [](std::int32_t half) {
      return shapes::rectangle(-half, -half, half, half);
    };
    return import3d::LineDrawing::Solid{name, square(size), square(size - 5'000)};
  };
  import3d::LineDrawing drawing{{block("screw", 20'000), block("washer", 30'000),
                                 block("base", 400'000), block("cover", 200'000)}};
  putInOrder(drawing);
  std::vector<std::string> order;
  for (const auto& solid : drawing.solids) order.push_back(solid.name);
  EXPECT_THAT(order, testing::ElementsAre("base", "cover", "washer", "screw"));
}

TEST_F(Import3d, ShowsTheChosenSide) {
  models::writeStep(file("plate.step"), 5, 1);
  struct Case {
    Side side;
    double width, height;
  };
  for (const Case& c :
       {Case{Side::front, 60, 10}, Case{Side::left, 40, 10}, Case{Side::top, 60, 40}}) {
    const Drawn plate = drawn({.files = {file("plate.step")}, .view = View::flat(c.side)});
    EXPECT_NEAR(plate.box.width(), c.width * mm, 2);
    EXPECT_NEAR(plate.box.height(), c.height * mm, 2);
  }
}

TEST_F(Import3d, AModelTiltedByHandIsAsLargeAsBeforeInEachProjection) {
  const DrawingProfileParams cavalier{
      .xAxis = 0, .zAxis = 225 * angleUnitsPerDegree, .xScale = 1, .yScale = 1, .zScale = 1};
  const DrawingProfileParams longer{.xScale = 1, .yScale = 1, .zScale = 1};
  for (const auto& [profile, size] :
       {std::pair(DrawingProfileParams(), 1.0), {cavalier, 1.0}, {longer, std::sqrt(1.5)}}) {
    const View view = View::along(CDrawingProfile(profile), Side::front).turned(10).tilted(20);
    // So wide and so high is a ball seen.
    EXPECT_NEAR(std::hypot(view.x.x, view.y.x, view.z.x), size, 1e-4);
    EXPECT_NEAR(std::hypot(view.x.y, view.y.y, view.z.y), size, 1e-4);
  }
}

TEST_F(Import3d, DrawsTheSameOnAMeshWhenExactLinesTakeTooLong) {
  models::writeStep(file("plate.step"), 5, 1);
  models::writeBlocks(file("blocks.step"));
  models::writeRingOnShaft(file("ring.step"));
  const View view = View::along(CDrawingProfile(), Side::front);
  for (const char* const name : {"plate.step", "blocks.step", "ring.step"}) {
    const auto model = import3d::readModel(file(name), import3d::Unit::asStored);
    ASSERT_TRUE(model);
    const auto exact = drawExactly(*model, view).solids, onMesh = drawOnMesh(*model, view).solids;
    for (std::size_t i = 0; i < model->size(); ++i) {
      for (const auto part :
           {&import3d::LineDrawing::Solid::silhouettes, &import3d::LineDrawing::Solid::edges}) {
        const geometry::Path &curves = exact[i].*part, &pieces = onMesh[i].*part;
        EXPECT_NEAR(geometry::Ruler(pieces).length(), geometry::Ruler(curves).length(), mm) << name;
        EXPECT_LE(pieces.points.size(), 2 * curves.points.size());
      }
    }
  }
}

TEST_F(Import3d, HolesAreMeasuredFromTheirMiddlesHoweverTheyAreStoredAndDrawn) {
  models::writeStep(file("plate.step"), 5, 1);
  const auto plate = import3d::readModels({.files = {file("plate.step")}});
  ASSERT_TRUE(plate);
  import3d::Model splines = *plate;
  splines.front().shape = BRepBuilderAPI_NurbsConvert(splines.front().shape, true).Shape();
  const View view = View::along(CDrawingProfile(), Side::front);
  std::vector<RealPoint> middles;
  for (int hole = -2; hole <= 2; ++hole)
    for (const int level : {-5, 5}) middles.push_back((view.x * (12 * hole) + view.z * level) * mm);
  for (const auto& drawing : {drawOnMesh(*plate, view), drawExactly(splines, view)}) {
    int arcs = 0;
    for (const geometry::SegmentPlace each : segmentsOf(drawing.solids.front().edges)) {
      if (each.isLine()) continue;
      ++arcs;
      const auto rim = document::rimOf(each.segment());
      EXPECT_TRUE(rim && std::ranges::any_of(middles, [&](RealPoint middle) {
                    return length(rim->middle - middle) < 20;
                  }));
    }
    EXPECT_GE(arcs, 5);
  }
}

TEST_F(Import3d, ASideOfARoundPartStaysStraightOnAMesh) {
  constexpr int pieces = 20;
  std::vector<Point> shaft{rounded(RealPoint{10 * mm, -30 * mm})};
  for (int i = 0; i <= pieces; ++i) {
    const double angle = i * std::numbers::pi / pieces;
    shaft.push_back(rounded(RealPoint{std::cos(angle) * 10 * mm, std::sin(angle) * 6 * mm}));
  }
  shaft.push_back(rounded(RealPoint{-10 * mm, -30 * mm}));
  const geometry::Path line = import3d::curvesThrough(shaft, false, 0.04 * mm);
  for (const double x : {-10 * mm, 10 * mm}) {
    for (const double y : {-5 * mm, -15 * mm, -25 * mm})
      EXPECT_TRUE(geometry::nearestPlace(line, {x, y}, 0.1 * mm)) << x << ' ' << y;
  }
}

TEST_F(Import3d, SaysWhatIsWrongWithAFile) {
  models::writeStep(file("plate.step"), 5, 1);
  const auto whole = readFile(file("plate.step"), 1 << 20);
  for (const std::filesystem::path& path :
       {file("none.step"), written("cut.step", whole->substr(0, whole->size() / 2)),
        written("empty.igs", ""),
        written("flat.dxf", "0\nSECTION\n2\nENTITIES\n0\nENDSEC\n0\nEOF\n"),
        written("text.txt", "no model")}) {
    const Drawn none = drawn({.files = {path}});
    EXPECT_FALSE(none.result) << path;
    EXPECT_NE(none.result.reason().find(path.filename().string()), std::string::npos)
        << none.result.reason();
  }
}
