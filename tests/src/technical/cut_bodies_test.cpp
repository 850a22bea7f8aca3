// Bodies that are cut, welded and trimmed.

#include <algorithm>

#include "document/EffectGroups.h"
#include "document/operations/Objects.h"
#include "document/operations/shapes/Boundary.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/PagePaths.h"
#include "document/operations/shapes/Shaping.h"
#include "geometry/Areas.h"
#include "names/commands.h"
#include "src/technical/TechnicalDrawing.h"
#include "tools/base/Pointing.h"

using framework::NumberField;

// Draws bodies in a technical drawing, then cuts, welds, trims or breaks them up, and checks their
// shape and the dimensions attached to them. A dimension is measured first and its id is taken
// from the selection. After the body has been changed, the figure is read again from the version
// by that id. The selection is the hand-over point: shapes just drawn, results of tools and new
// dimensions are fetched from it, so the order of drawing and selecting matters. Matrices made
// with then(a, b) apply a first, so coordinates in a plane come before shifts on the page. Loops
// empty or undo the document at the end of a pass, because the next pass counts and selects from a
// known state.
TEST_F(Technical, HolesAreCutIntoTheTopOfABodyWhereTheyAreSeen) {
  lookWithoutGrid(at(-70, -70), at(70, 70));
  const Matrix ground =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  for (const int height : {8, 30}) {
    SCOPED_TRACE(height);
    // The shift comes after the ground matrix, so it moves straight up the page by the height and
    // not along an axis of the ground plane.
    const Matrix top = then(ground, Matrix::translation(0, height * mm));
    const WNodeHandle plate =
        filled(document::PathType::rectangle,
               document::Recipe(document::RectangleRecipe{60 * mm, 40 * mm}), ground);
    pullUp(at(0, height));
    // Here the shift comes before the matrix and so runs in the plane of the top: a 10 mm circle
    // set at 15, 15 has its centre at 20, 20, the point measured below.
    const WNodeHandle hole = filled(document::PathType::ellipse,
                                    document::Recipe(document::EllipseRecipe{10 * mm, 10 * mm}),
                                    then(Matrix::translation(15 * mm, 15 * mm), top));
    ASSERT_TRUE(program.command(cmd::planeXZ));
    EXPECT_EQ(measured(cmd::slantedDimensionTool, top, {at(0, 20), at(20, 20), at(10, 50)}), "20");
    const document::NodeId distance = program.document().selection().first();
    IDrawShapingData data{.kind = IDrawShapingData::Kind::trim};
    // The first shape is the one that is cut, the second one cuts it.
    ASSERT_TRUE(LogWeld({program.document(), {plate, hole}}, data));
    // Measured from the other side, the same centre is 60 - 20 = 40 away, which shows that the
    // hole was not shifted by the cut.
    EXPECT_EQ(measured(cmd::slantedDimensionTool, top, {at(60, 20), at(20, 20), at(40, 60)}), "40");
    ASSERT_TRUE(LogDistortMove({program.document(), {data.result}}, at(10, 5)));
    const document::Version& version = program.document().version();
    EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "20");
    // The number fields act on the selection, so the cut body has to be selected before its size
    // is changed.
    program.document().TreeMgr()->restore(document::Selection({data.result.GetStaticID()}));
    program.settle();
    program.numberField(cmd::objectSize).change(90 * mm);
    program.settle();
    // Widening the plate from 60 to 90 mm stretches it by 1.5, and the distance from its edge to
    // the hole grows with it from 20 to 30.
    EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "30");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// The order of the shapes decides which one the result takes after: with the plate first the
// outline is compared on the ground, with the ear first on the plane of the top, 15 mm higher.
TEST_F(Technical, AnEarIsWeldedToABodyAndCutByItOnTheTopOrOnTheGroundWhereItWasDrawn) {
  lookWithoutGrid(at(-70, -70), at(110, 70));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const document::Version& version = program.document().version();
  const Matrix ground = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  // The height is turned into a shift on the page, since the top plane has the same axes as the
  // ground and differs only in where it starts.
  const Point up = inSpace(0, 0, 15);
  const Matrix top = then(ground, Matrix::translation(up.x, up.y));
  struct Case {
    IDrawShapingData::Kind kind;
    /// How far the ear lies over the plate.
    int over;
    // Sets both the order in which the shapes are passed and the plane in which the outline is
    // compared, so the two can't drift apart.
    bool isPlateCut;
    // The box that should be left, in coordinates of the plane of the result. With the ear 10 mm
    // over the plate it spans 40 to 60, so trimming leaves 50 to 60 and intersecting leaves 40 to
    // 50.
    Rect left;
  };
  using enum IDrawShapingData::Kind;
  for (const auto& [kind, over, isPlateCut, left] :
       {Case{weld, 0, true, Rect::between(at(0, 0), at(70, 40))},
        {weld, 10, false, Rect::between(at(0, 0), at(60, 40))},
        {trim, 10, false, Rect::between(at(50, 10), at(60, 30))},
        {intersect, 10, false, Rect::between(at(40, 10), at(50, 30))}}) {
    SCOPED_TRACE(testing::Message() << int(kind) << " " << over);
    const WNodeHandle plate = program.document().handle(block({}, 0, at(50, 40), 15));
    // The ear starts at 50 - over and is 20 mm wide: with 0 it only touches the plate's edge and
    // ends at 70, with 10 it overlaps the plate and ends at 60.
    drawFace(cmd::planeXZ, {50. - over, 10, 15}, at(20, 20));
    const WNodeHandle ear = program.document().handle(program.document().selection().first());
    IDrawShapingData data{.kind = kind};
    const document::Nodes shapes =
        isPlateCut ? document::Nodes{plate, ear} : document::Nodes{ear, plate};
    ASSERT_TRUE(LogWeld({program.document(), shapes}, data));
    geometry::Path outline = pathOnPage(version, *version.find(data.result.GetStaticID()));
    // The inverse matrix takes the outline from the page back into plane coordinates, where the
    // edges of the box are straight and can be compared with plain numbers.
    outline.transform((isPlateCut ? ground : top).inverted());
    const Rect box = outline.pointBox();
    // Opposite corners are compared by distance, with a small tolerance for the rounding on the
    // way to the page and back.
    EXPECT_LT(length(RealPoint(Point{box.left, box.bottom}) - Point{left.left, left.bottom}), 10);
    EXPECT_LT(length(RealPoint(Point{box.right, box.top}) - Point{left.right, left.top}), 10);
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
  // Behind the plate, which was pulled up later.
  drawFace(cmd::planeXZ, {10, 40, 0}, at(20, 20));
  // The handle is taken before the plate is made below, as making the plate changes the selection.
  // This also makes the ear the older of the two.
  const WNodeHandle ear = program.document().handle(program.document().selection().first());
  IDrawShapingData data;
  ASSERT_TRUE(LogWeld(
      {program.document(), {program.document().handle(block({}, 0, at(50, 40), 15)), ear}}, data));
  geometry::Path outline = pathOnPage(version, *version.find(data.result.GetStaticID()));
  outline.transform(ground.inverted());
  // The plate is 40 mm deep and the ear adds 20 mm behind it, so the whole must reach 60 mm on the
  // ground.
  EXPECT_NEAR(double(outline.pointBox().top), 60. * mm, 10);
}

// Blocks are drawn by their front here and get their depth from the extrusion. Changing the front
// must leave the depth alone, even where the edge that was measured is cut away.
TEST_F(Technical, ABlockIsAsDeepAsBeforeWhenItIsCutToLengthOrMadeLonger) {
  lookWithoutGrid(at(-70, -70), at(110, 70));
  const CDrawingProfile profile = program.document().version().data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy);
  const RealPoint right = front.mapVector(at(60, 0));
  // The plane of the side, moved along the front by 60 mm so that its origin is the lower right
  // corner of the block.
  const Matrix side =
      then(profile.matrixOf(EDrawingPlane::zy), Matrix::translation(right.x, right.y));
  // Draws a box on the front and returns its handle. It checks with EXPECT_TRUE because
  // ASSERT_TRUE can only be used in functions that return nothing.
  const auto draw = [&](Rect box) {
    const document::Recipe shape(
        document::RectangleRecipe{std::int32_t(box.width()), std::int32_t(box.height())});
    const Matrix place = then(Matrix::translation(box.left, box.bottom), front);
    EXPECT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, shape, place)));
    return program.document().handle(program.document().selection().first());
  };
  using enum IDrawShapingData::Kind;
  // Each pair is applied to a block of 60 by 20 mm. The trims take off an end, for instance 45 to
  // 65 leaves 0 to 45, and the welds add to an end. The last one overlaps the block and stands 5
  // mm out above and below it.
  const std::pair<IDrawShapingData::Kind, Rect> changes[] = {
      {trim, Rect::between(at(-5, -5), at(15, 25))},
      {trim, Rect::between(at(45, -5), at(65, 25))},
      {trimHidden, Rect::between(at(45, -5), at(65, 25))},
      {weld, Rect::between(at(-20, 0), at(0, 20))},
      {weld, Rect::between(at(60, 0), at(80, 20))},
      {weld, Rect::between(at(50, -5), at(80, 25))}};
  for (const auto& [kind, other] : changes) {
    SCOPED_TRACE(testing::Message() << int(kind) << " at " << other.left / mm);
    const WNodeHandle block = draw(Rect::between(at(0, 0), at(60, 20)));
    // The point is a vector on the page, so 40 mm of depth must be mapped without the shift of the
    // side plane, hence mapVector.
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = rounded(side.mapVector(at(40, 0)))};
    ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
    ASSERT_TRUE(program.command(cmd::planeZY));
    // This edge runs back from the lower right corner. Cutting off the right end removes it, and
    // the dimension then has to hold on to what is left.
    EXPECT_EQ(measured(cmd::slantedDimensionTool, side, {at(0, 0), at(40, 0), at(20, -10)}), "40");
    const document::NodeId depth = program.document().selection().first();
    IDrawShapingData data{.kind = kind};
    ASSERT_TRUE(LogWeld({program.document(), {block, draw(other)}}, data));
    const document::Version& version = program.document().version();
    EXPECT_EQ(tools::wordsOf(version, *version.find(depth)), "40");
    ASSERT_TRUE(LogDistortMove({program.document(), {data.result}}, at(10, 5)));
    EXPECT_EQ(tools::wordsOf(version, *version.find(depth)), "40") << "when it was moved";
    // Changes the depth of the result and not of the block that went into it, so its id is taken
    // from data.
    tools::selectOnly(program.document(), {data.result.GetStaticID()});
    program.settle();
    program.numberField(cmd::extrusionDepth).change(55 * mm);
    EXPECT_EQ(tools::wordsOf(version, *version.find(depth)), "55") << "when it became deeper";
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// The cuts are drawn on the top of the pulled-up plate, while the pieces are measured on the
// ground where the plate was drawn.
TEST_F(Technical, KnifeAndEraserCutABodyThatWasPulledUpWhereItsTopIsSeen) {
  lookWithoutGrid(at(-70, -70), at(70, 70));
  ASSERT_TRUE(tools::preferences().SetEraserWidth(10 * mm));
  const document::Version& version = program.document().version();
  const Matrix ground = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const Matrix top = then(ground, Matrix::translation(0, 30 * mm));
  struct Case {
    UINT tool;
    bool isDragged;
    int x;
    // Expected widths of the remaining pieces, in ascending order. The knife at 40 splits 60 into
    // 40 and 20. The eraser is 10 mm wide and centred on the edge at 60, so it takes 5 mm off and
    // leaves 55.
    std::vector<double> widths;
  };
  for (const Case& cut : {Case{cmd::knifeTool, false, 40, {20, 40}},
                          {cmd::knifeTool, true, 40, {20, 40}},
                          {cmd::eraserTool, true, 60, {55}}}) {
    SCOPED_TRACE(testing::Message() << cut.tool << " " << cut.isDragged);
    const document::Recipe plate(document::RectangleRecipe{60 * mm, 40 * mm});
    (void)filled(document::PathType::rectangle, plate, ground);
    const document::NodeId block = program.document().selection().first();
    pullUp(at(0, 30));
    ASSERT_TRUE(program.command(cmd::planeXZ));
    std::vector<document::NodeId> depths;
    // The depth is measured at both ends. The eraser later removes the edge at 60, so its
    // dimension must move to the new edge and still say 40.
    for (const int x : {0, 60}) {
      EXPECT_EQ(measured(cmd::slantedDimensionTool, top, {at(x, 0), at(x, 40), at(x - 10, 20)}),
                "40");
      depths.push_back(program.document().selection().first());
    }
    // Measuring has left a dimension selected, and the tool is to cut the plate.
    tools::selectOnly(program.document(), {block});
    ASSERT_TRUE(program.command(cut.tool));
    if (cut.isDragged) {
      // A drag starts and ends 10 mm outside the 40 mm deep plate so that it crosses it
      // completely, while clicks go exactly on the two edges.
      hand.drag(top.map(at(cut.x, -10)), top.map(at(cut.x, 50)));
    } else {
      for (const int y : {0, 40}) hand.click(top.map(at(cut.x, y)));
    }
    std::vector<double> widths;
    for (const document::NodeId piece : program.document().selection().ids()) {
      geometry::Path outline = pathOnPage(version, *version.find(piece));
      outline.transform(ground.inverted());
      // The way through the page and back leaves fractions, so the widths are rounded to whole
      // millimetres before they are compared exactly.
      widths.push_back(std::round(double(outline.pointBox().width()) / mm));
    }
    // The order of the pieces in the selection doesn't matter to this test.
    std::ranges::sort(widths);
    EXPECT_EQ(widths, cut.widths);
    for (const document::NodeId depth : depths)
      EXPECT_EQ(tools::wordsOf(version, *version.find(depth)), "40");
    ASSERT_TRUE(program.command(cmd::pickTool));
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// With a vanishing point the end that is seen is smaller than the face that was drawn, so a shift
// isn't enough to get from one to the other.
TEST_F(Technical, TheKnifeCutsABodyWithAVanishingPointWhereItsTopIsSeen) {
  lookWithoutGrid(at(-60, -60), at(120, 110));
  const document::Version& version = program.document().version();
  for (const bool isDragged : {false, true}) {
    drawFace(cmd::planeXY, {0, 0, 0}, at(40, 40));
    const effects::Extrusion body{
        .type = effects::Extrusion::Type::smallFront, .depth = 50, .point = at(20, 60)};
    ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
    const document::Node& shape = *version.find(program.document().selection().first());
    // wayToSight leads from the drawn face to the end that is seen. Both matrices are copied
    // before the cut, since the shape they come from is about to change.
    const Matrix front = shape.transformation, top = then(front, wayToSight(version, shape));
    ASSERT_TRUE(program.command(cmd::knifeTool));
    if (isDragged) {
      hand.drag(top.map(at(10, -10)), top.map(at(10, 50)));
    } else {
      // The cut is given at 10 on the end that is seen, in the scale of the drawn face. Measured
      // on that face, the 40 mm must then split into 10 and 30.
      for (const int y : {0, 40}) hand.click(top.map(at(10, y)));
    }
    std::vector<double> widths;
    for (const document::NodeId piece : program.document().selection().ids()) {
      geometry::Path outline = pathOnPage(version, *version.find(piece));
      outline.transform(front.inverted());
      widths.push_back(std::round(double(outline.pointBox().width()) / mm));
    }
    std::ranges::sort(widths);
    EXPECT_EQ(widths, (std::vector<double>{10, 30})) << isDragged;
    ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// The path of the knife is curved and is drawn in both directions, as the order of the pieces must
// follow from where they lie and not from the way the knife went.
TEST_F(Technical, OfABlockThatTheKnifeCutsTheNearerPieceHidesTheOther) {
  lookWithoutGrid(at(-90, -90), at(90, 90));
  const CDrawingProfile profile = program.document().version().data().drawingProfile;
  const Matrix ground = profile.matrixOf(EDrawingPlane::xz);
  // A height of 20 mm as a vector on the page. It is added to mapped points to lift them off the
  // ground.
  const RealPoint up = profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint(at(0, 20)));
  for (const bool isPulledUp : {false, true}) {
    for (const bool isBackwards : {false, true}) {
      SCOPED_TRACE(testing::Message() << isPulledUp << " " << isBackwards);
      (void)standing(document::PathType::rectangle,
                     document::Recipe(document::RectangleRecipe{40 * mm, 40 * mm}), {}, 20 * mm);
      // The white fill lets a piece cover the lines of the one behind it.
      ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
      RealPoint foot;
      if (isPulledUp) {
        // When the body is pulled up, the knife's path and the spot looked at afterwards both move
        // up by this much.
        foot = up;
        pullUp(rounded(up));
      }
      ASSERT_TRUE(program.command(cmd::knifeTool));
      // The path starts and ends on the middle line but swings 3 mm to either side in between, so
      // the cut is not a flat face.
      std::vector<Point> way{at(20, 0), at(23, 10), at(17, 30), at(20, 40)};
      if (isBackwards) std::ranges::reverse(way);
      for (Point& place : way) place = rounded(ground.map(RealPoint(place)) + foot + up);
      hand.press(way.front());
      for (const Point place : way) hand.move(place);
      hand.release(way.back());
      EXPECT_EQ(program.document().selection().size(), 2u);
      tools::selectOnly(program.document(), {});
      // At a depth of 10 the cut lies at 23, so the spot at 20 is 3 mm beside it. On the level of
      // the foot no line may show there, because the nearer piece has to cover the edges of the
      // other.
      EXPECT_FALSE(hand.seesInk(rounded(ground.map(RealPoint(at(20, 10))) + foot)));
      ASSERT_TRUE(program.command(cmd::pickTool));
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      ASSERT_TRUE(LogObjectDelete(program.document()));
    }
  }
}

// The second body is 40 mm deep like the first and starts at 50, where the first one ends, so the
// side between them disappears completely. The dimension sits on the opposite side, at 0.
TEST_F(Technical, ABodyPulledUpKeepsItsMeasuredDepthWhenAnotherOneIsWeldedToItsWholeSide) {
  lookWithoutGrid(at(-70, -70), at(70, 70));
  const document::Version& version = program.document().version();
  const Matrix ground = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  // Makes a plate from the given place on and pulls it up by 20 mm. The new shape is selected
  // after that, which is how its handle is found.
  const auto pulledUp = [&](int from, int width) {
    const document::Recipe plate(document::RectangleRecipe{width * mm, 40 * mm});
    EXPECT_TRUE(tools::create(program.view(),
                              tools::shapeOf(document::PathType::rectangle, plate,
                                             then(Matrix::translation(from * mm, 0), ground))));
    pullUp(at(0, 20));
    return program.document().handle(program.document().selection().first());
  };
  const WNodeHandle block = pulledUp(0, 50);
  const Matrix top = then(ground, Matrix::translation(0, 20 * mm));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  ASSERT_EQ(measured(cmd::slantedDimensionTool, top, {at(0, 0), at(0, 40), at(-10, 20)}), "40");
  const document::NodeId depth = program.document().selection().first();
  IDrawShapingData data;
  ASSERT_TRUE(LogWeld({program.document(), {block, pulledUp(50, 20)}}, data));
  EXPECT_EQ(tools::wordsOf(version, *version.find(depth)), "40");
}

// The height is measured at the front left corner. The knife leaves that corner in place, the
// other ways take it off, and the figure must be 20 each time.
TEST_F(Technical, ABlockKeepsItsMeasuredHeightWhenItIsCut) {
  lookWithoutGrid(at(-70, -70), at(70, 70));
  const document::Version& version = program.document().version();
  const CDrawingProfile& profile = version.data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy);
  const RealPoint up = front.mapVector(RealPoint(at(0, 20)));
  const Matrix top = then(profile.matrixOf(EDrawingPlane::xz), Matrix::translation(up.x, up.y));
  const auto plate = [](int width, int depth) {
    return document::Recipe(document::RectangleRecipe{width * mm, depth * mm});
  };
  // The ways to cut take the block as an argument to share one signature. The knife and the eraser
  // don't use it, as they work on the plane of the top where the hand points.
  const auto cutWithKnife = [&](const WNodeHandle&) {
    ASSERT_TRUE(program.command(cmd::knifeTool));
    for (const Point end : {at(0, 28), at(50, 28)}) hand.click(top.map(end));
  };
  // The corner where its height was measured goes, alone or with the whole end.
  const auto erase = [&](const WNodeHandle&) {
    ASSERT_TRUE(tools::preferences().SetEraserWidth(7 * mm));
    ASSERT_TRUE(program.command(cmd::eraserTool));
    // With a width of 7 mm the eraser reaches 3.5 mm to either side of the edge at 0, and the drag
    // passes the 40 mm deep block by 8 mm at both ends, so the whole end goes.
    hand.drag(top.map(at(0, -8)), top.map(at(0, 48)));
  };
  const auto trim = [&](const WNodeHandle& block, int depth) {
    // The cutting plate starts at -8, -8 and is 20 mm wide. With a depth of 20 it reaches 12, 12
    // and takes only the corner; with 60 it reaches back to 52 and takes the whole end.
    ASSERT_TRUE(tools::create(program.view(),
                              tools::shapeOf(document::PathType::rectangle, plate(20, depth),
                                             then(Matrix::translation(-8 * mm, -8 * mm), top))));
    IDrawShapingData data{.kind = IDrawShapingData::Kind::trim};
    ASSERT_TRUE(LogWeld(
        {program.document(), {block, program.document().TreeMgr()->FirstSelected()}}, data));
  };
  const std::function<void(const WNodeHandle&)> ways[] = {
      cutWithKnife, erase, [&](const WNodeHandle& block) { trim(block, 20); },
      [&](const WNodeHandle& block) { trim(block, 60); }};
  for (const auto& cut : ways) {
    SCOPED_TRACE(&cut - ways);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    const WNodeHandle block = standing(document::PathType::rectangle, plate(50, 40), {}, 20 * mm);
    ASSERT_EQ(measured(cmd::slantedDimensionTool, front, {at(0, 0), at(0, 20), at(-10, 10)}), "20");
    const document::NodeId height = program.document().selection().first();
    // This is a copy, while version is a reference that shows later changes. A failed ASSERT
    // inside one of the ways only leaves that function, so the comparison after the cut makes sure
    // that something was really changed.
    const document::Version before = program.document().latest();
    cut(block);
    EXPECT_FALSE(version.isSameAs(before));
    EXPECT_EQ(tools::wordsOf(version, *version.find(height)), "20");
    ASSERT_TRUE(program.command(cmd::pickTool));
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// Two dimensions and a circle lie on the first block. The weld replaces the block by a new whole,
// which must stay below them in the stacking order.
TEST_F(Technical, WhatLiesOnABlockIsStillSeenWhenAnotherOneIsWeldedToIt) {
  lookWithoutGrid(at(-70, -70), at(100, 100));
  const document::Version& version = program.document().version();
  const Matrix front = version.data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const auto block = [&](int from, int width) {
    const document::Recipe plate(document::RectangleRecipe{width * mm, 40 * mm});
    const WNodeHandle shape = standing(document::PathType::rectangle, plate, at(from, 0), 20 * mm);
    EXPECT_TRUE(
        LogLook({program.document(), {shape}}, fills::alike(fills::Fill(colour::Colour::white()))));
    return shape;
  };
  (void)block(0, 50);
  ASSERT_TRUE(program.command(cmd::planeXY));
  std::vector<document::NodeId> seen;
  // The front edge is measured along the foot and along the top, so that one dimension belongs to
  // either end of the height.
  for (const int height : {0, 20}) {
    EXPECT_EQ(
        measured(cmd::slantedDimensionTool, front, {at(0, height), at(50, height), at(20, 10)}),
        "50");
    seen.push_back(program.document().selection().first());
  }
  // Only the vertical part of the height's vector is needed, as heights run straight up the page
  // here.
  const Matrix top = then(version.data().drawingProfile.matrixOf(EDrawingPlane::xz),
                          Matrix::translation(0, front.mapVector(RealPoint(at(0, 20))).y));
  ASSERT_TRUE(tools::create(
      program.view(), tools::shapeOf(document::PathType::ellipse,
                                     document::Recipe(document::EllipseRecipe{10 * mm, 10 * mm}),
                                     then(Matrix::translation(20 * mm, 20 * mm), top))));
  seen.push_back(program.document().selection().first());
  const WNodeHandle other = block(50, 20);
  ASSERT_TRUE(program.command(cmd::pickTool));
  // The block that is selected is welded to the one clicked next, so the newer block must be the
  // only one in the selection.
  program.document().TreeMgr()->restore(document::Selection({other.GetStaticID()}));
  ASSERT_TRUE(program.command(cmd::weldToClickedObject));
  // A height of 22 is above the 20 mm high front and so hits the top of the first block, 5 mm from
  // its left end.
  hand.click(front.map(at(5, 22)));
  const document::Node& whole = *version.find(program.document().selection().first());
  // The selected block is used up by the weld, and what remains selected is the whole.
  EXPECT_FALSE(other.NodeInUse());
  for (const document::NodeId each : seen)
    EXPECT_TRUE(version.isBehind(whole, *version.find(each)));
}

// The feet span -40 to -20 and 20 to 40, and the connector joins the corners that face each other.
// It has to come along when everything is copied or cut.
TEST_F(Technical, AConnectorBetweenTheFeetOfBlocksIsCopiedAndCutWithThem) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Recipe block(document::RectangleRecipe{20 * mm, 20 * mm});
  for (const Point corner : {at(-40, 0), at(20, 0)})
    standing(document::PathType::rectangle, block, corner, 15 * mm);
  const Matrix ground =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  ASSERT_TRUE(program.command(cmd::connectorTool));
  hand.drag(ground.map(at(-20, 0)), ground.map(at(20, 0)));
  // Counts anew on each call, as the number changes with every paste.
  const auto connectors = [&] {
    return std::ranges::count(hand.objects(), document::PathType::connector,
                              &document::Node::pathType);
  };
  ASSERT_EQ(connectors(), 1);
  // The order matters because the passes build on each other: copying makes 1 + 1 = 2 connectors,
  // then cutting takes both away and pasting brings both back. Cutting first would leave just 1.
  for (const UINT take : {cmd::copy, cmd::cut}) {
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(program.command(take));
    ASSERT_TRUE(program.command(cmd::paste));
    EXPECT_EQ(connectors(), 2) << take;
  }
}

// The measured edge belongs to the second block, whereas the weld lists the first one first. The
// dimension must pass to the same edge of the result.
TEST_F(Technical, AnEdgeKeepsItsMeasuredHeightWhenItsBlockIsWeldedToAnotherOneAndMoved) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const CDrawingProfile& profile = program.document().version().data().drawingProfile;
  const document::Recipe shape(document::RectangleRecipe{40 * mm, 30 * mm});
  const WNodeHandle first = standing(document::PathType::rectangle, shape, at(0, 0), 20 * mm);
  const WNodeHandle second = standing(document::PathType::rectangle, shape, at(25, -10), 20 * mm);
  // The second block starts at 25, -10 and is 40 mm wide, so its front right corner stands at 65,
  // -10, outside the first block. That corner is still there after the weld.
  const Point foot = profile.matrixOf(EDrawingPlane::xz).map(at(65, -10));
  const Matrix edge =
      then(profile.matrixOf(EDrawingPlane::xy), Matrix::translation(foot.x, foot.y));
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::slantedDimensionTool, edge, {at(0, 0), at(0, 20), at(10, 10)}), "20");
  const document::NodeId height = program.document().selection().first();
  IDrawShapingData data{.kind = IDrawShapingData::Kind::weld};
  ASSERT_TRUE(LogWeld({program.document(), {first, second}}, data));
  ASSERT_TRUE(LogDistortMove({program.document(), {data.result}}, at(10, 5)));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(height)), "20");
}

// A lug is welded to a block of 40 by 30 by 20 mm in different places. The figure must be the
// height of the whole, even when the lug covers or replaces the place where it was measured.
TEST_F(Technical, AMeasuredHeightIsThatOfTheWholeWhereverItsBlockWasWelded) {
  use("Isometric");
  lookWithoutGrid(at(-80, -60), at(140, 120));
  const document::Version& version = program.document().version();
  struct Case {
    const char* what;
    // measuredAt holds plain numbers that are passed on to inSpace, to the right and to the back.
    // The corner and the size of the lug have already been through at.
    Point measuredAt, corner, size;
    int height;
    // Whether the block comes first in the weld. Where it doesn't, the lug does, and the whole
    // takes the lug's height of 12 instead of 20.
    bool isBlockKept;
  };
  for (const Case& lug :
       {Case{"along its foot", {0, 0}, at(0, -10), at(40, 12), 20, true},
        {"over the corner", {0, 0}, at(-5, -5), at(20, 10), 20, true},
        {"before its foot", {40, 30}, at(35, 5), at(15, 15), 20, true},
        {"to a lower one", {0, 0}, at(35, 5), at(15, 15), 12, false},
        {"to a lower one that hides it", {0, 0}, at(-5, -5), at(20, 10), 12, false}}) {
    SCOPED_TRACE(lug.what);
    // The constant hides the method of the same name from here on, even in its own initializer, so
    // the method has to be called through this.
    const document::NodeId block = this->block({}, 0, at(40, 30), 20);
    ASSERT_TRUE(program.command(cmd::planeXY));
    const auto [right, back] = lug.measuredAt;
    ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(right, back, 0), inSpace(right, back, 20), inSpace(-45, 0, 10)}),
              "20");
    const document::NodeId height = program.document().selection().first();
    const auto figure = [&] { return tools::wordsOf(version, *version.find(height)); };
    document::Nodes both =
        program.document().handles({this->block(lug.corner, 0, lug.size, lug.height), block});
    // The list is made with the lug first and is turned round when the block is to be the first.
    if (lug.isBlockKept) std::ranges::reverse(both);
    IDrawShapingData data;
    ASSERT_TRUE(LogWeld({program.document(), both}, data));
    EXPECT_EQ(figure(), std::to_string(lug.height));
    tools::selectOnly(program.document(), {data.result.GetStaticID()});
    program.settle();
    program.numberField(cmd::extrusionDepth).change(35 * mm);
    // The dimension must also follow a height that is set later, so it is attached to the whole
    // and doesn't just keep its words.
    EXPECT_EQ(figure(), "35");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// The motor stands on a plate and is measured against it and along its own depth. Rounding its
// corners or giving it a new body removes the points that were measured, yet both figures must
// still follow when it is resized.
TEST_F(Technical, ABlockKeepsItsFiguresWhenItsCornersAreCutOrItsBodyIsMadeAnew) {
  const auto makeAnew = [&] {
    EXPECT_TRUE(program.command(cmd::clearEffect));
    pullUp(inSpace(0, 0, 30));
    // A default result counts as success, which lets this way share the signature of the two
    // operations.
    return Result();
  };
  const std::pair<const char*, std::function<Result()>> changes[] = {
      {"rounded", [&] { return LogFillet(program.document(), 3 * mm); }},
      {"hollow", [&] { return LogScallop(program.document(), 3 * mm); }},
      {"made anew", makeAnew}};
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    lookWithoutGrid(at(-60, -60), at(110, 90));
    for (const auto& [what, change] : changes) {
      SCOPED_TRACE(testing::Message() << name << ", " << what);
      (void)block({}, 0, at(80, 50), 8);
      const document::NodeId motor = block(at(10, 12), 8, at(30, 25), 22);
      ASSERT_TRUE(program.command(cmd::planeXZ));
      // Returns the id of the new dimension. Its words aren't checked at this point, only after
      // the change.
      const auto measure = [&](UINT tool, Point from, Point to, Point words) {
        (void)measured(tool, {}, {from, to, words});
        return program.document().selection().first();
      };
      const document::NodeId gap = measure(cmd::horizontalDimensionTool, inSpace(0, 0, 8),
                                           inSpace(10, 12, 8), inSpace(5, -20, 8));
      const document::NodeId depth = measure(cmd::slantedDimensionTool, inSpace(40, 12, 8),
                                             inSpace(40, 37, 8), inSpace(95, 25, 8));
      ASSERT_TRUE(program.command(cmd::pickTool));
      tools::selectOnly(program.document(), {motor});
      ASSERT_TRUE(change());
      program.settle();
      program.numberField(cmd::objectSize).change(40 * mm);
      // The second field with this name is the depth of the shape, which goes from 25 to 41 mm.
      program.numberField(cmd::objectSize, 1).change(41 * mm);
      program.settle();
      const document::Version& version = program.document().version();
      // The width grows from 30 to 40 mm about the middle, so the left side moves 5 mm outwards
      // and the gap shrinks from 10 to 5.
      EXPECT_EQ(tools::wordsOf(version, *version.find(gap)), "5");
      EXPECT_EQ(tools::wordsOf(version, *version.find(depth)), "41");
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
    }
  }
}

// The area is looked for at the middle of the front side, with a block behind it selected. The new
// shape must fit the side and lie over the body it was found on, not just over the selected one.
TEST_F(Technical, TheAreaOfASideOfABlockIsThatSideAndLiesBeforeIt) {
  const document::Version& version = program.document().version();
  using Type = effects::Extrusion::Type;
  for (const Type type : {Type::parallelFront, Type::smallFront}) {
    // It starts 27 mm back, which is 2 mm behind the 25 mm deep foot drawn next.
    const document::NodeId behind = blockByFront({-15, 27, -10}, at(30, 40), 10);
    drawFace(cmd::planeXZ, {0, 0, 0}, at(30, 25));
    const effects::Extrusion body{.type = type, .depth = 50, .point = inSpace(0, 0, 25)};
    ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
    const document::NodeId foot = program.document().selection().first();
    const Matrix toTop = wayToSight(version, *version.find(foot));
    Rect side;
    // The side is the box around the two front corners of the foot and the same corners at the
    // top. Going through toTop makes this right for the shrinking body as well, where the top is
    // narrower than the foot.
    for (const Point corner : {inSpace(0, 0, 0), inSpace(30, 0, 0)})
      for (const Point end : {corner, toTop.map(corner)}) side.include(end);
    program.document().TreeMgr()->SelectNode(program.document().handle(behind));
    const auto area = LogBoundary(program.document(), rounded(side.centre()), true);
    ASSERT_TRUE(area);
    const document::Node& made = *version.find(area->GetStaticID());
    // Each box must contain the other when that is enlarged a little, so the two are equal within
    // the tolerance.
    EXPECT_TRUE(version.box(made).grown(9).contains(side) &&
                side.grown(9).contains(version.box(made)))
        << int(type);
    EXPECT_TRUE(version.isBehind(*bodyOf(version, *version.find(foot)), made));
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// First a flat face and then two bodies are turned into outlines. The face must still be measured
// on the plane it was drawn on, and the bodies must still show their edges.
TEST_F(Technical, ABodyKeepsItsEdgesWhenTheyBecomeObjects) {
  lookWithoutGrid(at(-70, -70), at(70, 70));
  drawFace(cmd::planeXZ, {0, 0, 0}, at(40, 30));
  ASSERT_TRUE(LogOutlineToObject(program.document()));
  ASSERT_TRUE(program.command(cmd::planeXY));
  program.numberField(cmd::objectSize).change(50 * mm);
  program.settle();
  // The active plane is now the front, but the face lies on the ground: after widening it to 50 mm
  // its second size must still be its depth of 30 mm. Without a value the comparison uses 0 and
  // fails.
  const auto depth = program.numberField(cmd::objectSize, 1).value();
  EXPECT_NEAR(depth.value_or(0), 30. * mm, mm) << "on the top plane, as its shape";
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(LogObjectDelete(program.document()));
  // Both ways give the same solid, 40 mm wide, 30 deep and 20 high, so the same three edges can be
  // checked.
  for (const bool isByFoot : {true, false}) {
    if (isByFoot) {
      (void)block({}, 0, at(40, 30), 20);
    } else {
      (void)blockByFront({0, 0, 0}, at(40, 20), 30);
    }
    // The middles of the front and the right edge of the top, and of the upright edge between
    // front and right side.
    const std::vector<Point> edges{inSpace(20, 0, 20), inSpace(40, 15, 20), inSpace(40, 0, 10)};
    ASSERT_TRUE(LogOutlineToObject(program.document()));
    tools::selectOnly(program.document(), {});
    for (const Point edge : edges) EXPECT_TRUE(hand.seesInk(edge)) << isByFoot;
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// The gap is measured between the centres of two bolts on their upper ends, at a height of 10 + 5
// = 15. It must outlast changes that dissolve the bodies it hangs on.
TEST_F(Technical, BoltsStayAsFarApartWhenOnlyTheOutlinesOfTheirBodiesAreLeft) {
  lookWithoutGrid(at(-60, -90), at(160, 90));
  (void)block({}, 0, at(120, 50), 10);
  column({110, 8, 10}, 4, 5);
  column({50, 8, 10}, 4, 5);
  // The bolt drawn last is still selected, so this is the one at 50.
  const document::NodeId bolt = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  ASSERT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(110, 8, 15), inSpace(50, 8, 15), inSpace(80, -40, 15)}),
            "60");
  const document::NodeId gap = program.document().selection().first();
  const document::Version& version = program.document().version();
  // Breaking apart is applied to one bolt, so that only one end of the dimension loses its body.
  // The trimming is applied to everything at once.
  for (const UINT change : {cmd::breakApart, cmd::trimHiddenPartsAtOnce}) {
    if (change == cmd::breakApart)
      tools::selectOnly(program.document(), {bolt});
    else
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(program.command(change));
    EXPECT_EQ(tools::wordsOf(version, *version.find(gap)), "60");
    // Brings the bodies back, as the second pass uses the same bolts and the same dimension.
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

/// One stands on the plate, the other one on a block on that.
TEST_F(Technical, BoltsCutTheirHolesIntoThePlateRightBelowThemAndArentWeldedToIt) {
  WVGDoc& document = program.document();
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    // The plate has to be first, as it is the shape that is cut. The block added next stays out of
    // the list, though one of the bolts stands on it.
    document::Nodes shapes{document.handle(block({}, 0, at(120, 50), 10))};
    (void)block(at(70, 5), 10, at(40, 40), 30);
    // The second bolt stands at 10 + 30 = 40, on top of the block that reaches from 70 to 110
    // across.
    for (const auto& [across, height] : {std::pair(30, 10), {90, 40}}) {
      column({double(across), 18, double(height)}, 6, 8);
      shapes.push_back(document.handle(document.selection().first()));
    }
    IDrawShapingData weld, data{.kind = IDrawShapingData::Kind::trim, .keepsSources = true};
    // The refused weld must leave the shapes as they are, because the same list goes into the
    // trim.
    EXPECT_FALSE(LogWeld({document, shapes}, weld));
    ASSERT_TRUE(LogWeld({document, shapes}, data));
    const document::Version& version = document.version();
    geometry::Path plate = pathOnPage(version, *version.find(data.result.GetStaticID()));
    plate.transform(version.data().drawingProfile.matrixOf(EDrawingPlane::xz).inverted());
    const geometry::Path whole = geometry::rectangle(Rect::between({}, at(120, 50)));
    // Taking the drilled plate away from the full rectangle leaves just the holes. With a radius
    // of 6 around 30, 18 and 90, 18 they span 24 to 96 across and 12 to 24 back. A hole placed by
    // the bolt's look on the page and not by its foot would fall outside.
    const Rect holes = geometry::trim(whole, plate).pointBox();
    EXPECT_LT(length(RealPoint(Point{holes.left, holes.bottom}) - at(24, 12)), 10);
    EXPECT_LT(length(RealPoint(Point{holes.right, holes.top}) - at(96, 24)), 10);
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(document));
  }
}

// The house is drawn by its foot on the ground, but the window lies on its front. The trim is
// refused here, unlike that of the housing below, which is drawn by its front.
TEST_F(Technical, AWindowOnTheSideOfABodyStaysWhenItCantBeCutThere) {
  WVGDoc& document = program.document();
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    const document::NodeId house = block({}, 0, at(60, 30), 50);
    drawFace(cmd::planeXY, {20, 0, 20}, at(20, 15));
    IDrawShapingData data{.kind = IDrawShapingData::Kind::trim};
    const document::Nodes shapes = document.handles({house, document.selection().first()});
    EXPECT_FALSE(LogWeld({document, shapes}, data));
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(document));
  }
}

/// One was drawn by its foot and the other by its front: they turn together as a picture.
TEST_F(Technical, ADrilledHousingOnItsDrilledPlateIsTurnedAndTurnedBackAsBefore) {
  WVGDoc& document = program.document();
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    std::vector<document::NodeId> parts;
    // Cuts the shape drawn last into the part, so the disc has to be drawn directly before the
    // call. The id of the result is kept, since this is the node that is turned later.
    const auto drill = [&](document::NodeId part) {
      IDrawShapingData data{.kind = IDrawShapingData::Kind::trim};
      ASSERT_TRUE(
          LogWeld({document, document.handles({part, document.selection().first()})}, data));
      parts.push_back(data.result.GetStaticID());
    };
    const document::NodeId plate = block({}, 0, at(120, 40), 8);
    disc(EDrawingPlane::xz, inSpace(15, 20, 8), 5);
    drill(plate);
    const document::NodeId housing = blockByFront({35, 4, 8}, at(50, 50), 32);
    // The housing's front starts at 35, 8 and is 50 by 50 mm, so the disc at 60, 33 sits in its
    // middle.
    disc(EDrawingPlane::xy, inSpace(60, 4, 33), 15);
    drill(housing);
    // Maps three points that aren't in one line for each part. Together they fix the whole matrix,
    // so a shift, a turn or a slant that stays behind would show. The version is read on every
    // call.
    const auto places = [&] {
      std::vector<RealPoint> places;
      for (const document::NodeId part : parts)
        for (const Point corner : {Point(), at(40, 0), at(0, 40)})
          places.push_back(document.version().find(part)->transformation.map(RealPoint(corner)));
      return places;
    };
    const std::vector<RealPoint> before = places();
    ASSERT_TRUE(program.command(cmd::planeXZ));
    tools::selectOnly(document, parts);
    program.settle();
    const NumberField angle = program.numberField(cmd::rotationAngle);
    // The two parts were drawn on different planes and must still share one angle, 0, before they
    // are turned.
    EXPECT_EQ(angle.value(), 0);
    angle.change(90);
    // The field takes an angle and not a step, so 0 undoes the turn by 90.
    angle.change(0);
    for (std::size_t i = 0; i < before.size(); ++i)
      EXPECT_LT(length(places()[i] - before[i]), 9) << i;
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}
