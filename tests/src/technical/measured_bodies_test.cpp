// What is measured on bodies and between them.

#include <chrono>
#include <memory>
#include <thread>

#include "document/MeasuringGround.h"
#include "document/PointSharing.h"
#include "document/Standing.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/shapes/Shaping.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Shapes.h"
#include "module/technical/PlaneTransforms.h"
#include "names/commands.h"
#include "src/technical/TechnicalDrawing.h"
#include "tools/base/Pointing.h"

// Checks the figures of linear and angular dimensions drawn on and between bodies, given as
// parallel or oblique projections on the page. A typical test draws bodies, picks a plane, lets a
// dimension tool click two ends and a place for the words, and compares the text with what follows
// from the coordinates. Many then move, widen or mirror a part and read the same dimension again.
// Bodies, grid settings, projection and selection share one document, so loops delete what they
// drew, and the id of a new object is taken from the selection before anything else is selected.
TEST_F(Technical, BlocksAndPlatesAreMeasuredInTheProjectionInWhichTheyWereDrawn) {
  lookWithoutGrid(at(-90, -90), at(150, 130));
  // The first name is the projection in which the bodies are drawn, the second one the projection
  // in use while they are measured. The figures are the same for all pairs, because they belong to
  // the bodies and not to the projection chosen last.
  for (const auto& [drawn, chosen] : {std::pair{"Isometric", "Dimetric"},
                                      {"Dimetric", "Isometric"},
                                      {"Trimetric", "Cabinet"},
                                      {"Trimetric", "Dimetric from the left"}}) {
    SCOPED_TRACE(testing::Message() << drawn << ", " << chosen);
    use(drawn);
    (void)block({}, 0, at(60, 30), 20);
    (void)blockByFront({90, -20, 0}, at(20, 15), 20);
    drawSide(EDrawingPlane::xz, at(0, -40), 50, 20);
    // These places have to be worked out before the other projection is chosen. Taken after that
    // they would no longer meet the corners as they were drawn. The three numbers are how far
    // right, how far back and how high: the block of 60 by 30 by 20 has its right front upper
    // corner at 60, 0, 20.
    const Point plate = inSpace(0, 0, -40), corner = inSpace(50, 20, -40);
    const Point left = inSpace(0, 0, 20), right = inSpace(60, 0, 20), foot = inSpace(60, 0, 0),
                rear = inSpace(60, 30, 20), other = inSpace(90, -20, 15), text = inSpace(80, 0, 50);
    use(chosen);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // With the ground plane in use, ends on different heights are compared by their distance on
    // the ground. From 60, 0 to 90, -20 that is the root of 30² + 20², or 36.06, and the 5 mm
    // between their heights don't count. The foot lies straight below the start, so there the
    // height of 20 is the figure.
    for (const auto& [to, figure] :
         {std::pair(left, "60"), {foot, "20"}, {rear, "30"}, {other, "36.06"}})
      EXPECT_EQ(measured(cmd::slantedDimensionTool, {}, {right, to, text}), figure);
    // The plate lies 40 mm below the ground and is 50 by 20, so its diagonal is the root of 2500 +
    // 400, or 53.85.
    EXPECT_EQ(measured(cmd::slantedDimensionTool, {}, {plate, corner, text}), "53.85");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// The hole is 15 mm from the front edge and 15 mm from the right one. In isometry such a step to
// the left and to the back is seen as one straight up, so the slanted dimension could be taken for
// a height on the front.
TEST_F(Technical, AHoleInTheTopOfABlockIsMeasuredThereAlsoAsFarFromBothEdgesOfItsFrontCorner) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const CDrawingProfile& profile = program.document().version().data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy),
               ground = profile.matrixOf(EDrawingPlane::xz);
  const Point up = front.map(at(0, 10));
  // The ground plane is applied first and the shift second, because the shift is already given on
  // the page. The other way round it would be mapped by the plane once more and would not lead
  // straight up by the 10 mm of the front.
  const Matrix top = then(ground, Matrix::translation(up.x, up.y));
  const document::Recipe face(document::RectangleRecipe{80 * mm, 10 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, face, front)));
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = ground.map(at(0, 50))};
  ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
  const document::Recipe hole(document::EllipseRecipe{6 * mm, 6 * mm});
  // Here the shift comes first, as 62 and 12 are counted along the axes of the top. They are the
  // corner of the frame around the circle of 6 mm, so its middle is at 65, 15.
  const Matrix place = then(Matrix::translation(62 * mm, 12 * mm), top);
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, hole, place)));
  // The hole was created last and is still selected. Its id is kept now, since measuring selects
  // the new dimension in its place.
  const document::NodeId moved = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // From the corner at 80, 0 to the middle at 65, 15 it is 15 mm to the left and 15 mm to the
  // back, so the slanted way is the root of 450, or 21.21.
  EXPECT_EQ(measured(cmd::slantedDimensionTool, top, {at(80, 0), at(65, 15), at(85, 15)}), "21.21");
  EXPECT_EQ(measured(cmd::verticalDimensionTool, top, {at(80, 0), at(65, 15), at(90, 7)}), "15");
  const document::NodeId dimension = program.document().selection().first();
  tools::selectOnly(program.document(), {moved});
  // Moving the hole 5 mm farther back has to take the vertical dimension from 15 to 20. This holds
  // only if its end is tied to the hole and not to the place that was clicked.
  ASSERT_TRUE(LogDistortMove(program.document(), ground.map(at(0, 5))));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "20");
}

/// In isometry an end that was led to where both lie level is seen right on an edge of the step.
TEST_F(Technical, HolesInTheTopAndInTheFrontOfASteppedBlockAreAsFarApartAsTheyAre) {
  // The first block is 20 mm high and carries a smaller one that begins 20 mm behind the front.
  // One disc lies on the top at 90, 40, the other on the front at 30 and 10 mm up. Across the
  // front these are 60 mm apart, whatever their depth and height.
  lookWithoutGrid(at(-20, -90), at(150, 60));
  (void)block({}, 0, at(120, 80), 20);
  (void)block(at(0, 20), 20, at(60, 40), 20);
  disc(EDrawingPlane::xz, inSpace(90, 40, 20), 10);
  disc(EDrawingPlane::xy, inSpace(30, 0, 10), 4);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(30, 0, 10), inSpace(90, 40, 20), inSpace(60, 0, -25)}),
            "60");
}

// The second end is clicked 10 mm up the upright edge of a body that is 20 mm high, so there is no
// corner to hold on. The dimension must still follow when the base of the body gets another shape.
TEST_F(Technical, ABodyIsMeasuredAmidItsEdgeAlsoWhenANodeIsMoved) {
  lookWithoutGrid(at(-100, -120), at(220, 160));
  drawByCorners({inSpace(0, 0, 0), inSpace(40, 0, 0), inSpace(40, 30, 0), inSpace(0, 30, 0)});
  const document::NodeId shape = program.document().selection().first();
  pullUp(inSpace(0, 0, 20));
  ASSERT_TRUE(program.command(cmd::planeXY));
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(0, 0, 0), inSpace(40, 0, 10), inSpace(20, 0, -20)}),
            "40");
  // The dimension is the selected object right after it was drawn. Its id is stored before the
  // shape is selected for the node tool.
  const document::NodeId width = program.document().selection().first();
  tools::selectOnly(program.document(), {shape});
  ASSERT_TRUE(program.command(cmd::nodeTool));
  // The node at 40 is pulled to 60 along the width, which makes the front edge 60 long. The figure
  // is compared as a number with half a millimetre of tolerance, because it comes from a drag and
  // not from an entered value.
  hand.drag(inSpace(40, 0, 0), inSpace(60, 0, 0));
  const document::Version& version = program.document().version();
  EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(width))), 60, 0.5);
}

/// In isometry a place above another one is seen as far to the right as to the back of it, too.
TEST_F(Technical, AHeightFromAmidAnEdgeIsThatAlsoOnTheTopPlane) {
  // The lower block is 12 mm high, and the one on it adds 17, so its top lies at 29. At 65 the
  // second height is taken amid the upper edge of the lower block, where no corner helps.
  lookWithoutGrid(at(-60, -60), at(120, 90));
  (void)block({}, 0, at(80, 50), 12);
  (void)block(at(23, 0), 12, at(30, 31), 17);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Point words = inSpace(-20, -20, 10);
  // Nobody clicks right below a corner.
  for (const double aside : {0.0, 0.3}) {
    EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                       {inSpace(23 + aside, 0, 0), inSpace(23, 0, 29), words}),
              "29");
    EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                       {inSpace(65 + aside, 0, 0), inSpace(65, 0, 12), words}),
              "12");
  }
}

// The vertex is the left front corner of the upper block at 75, 45. One leg follows its front edge
// to 125, 45, the other leads to the column at 100, 20. The ends lie 28 and 13 mm high, but the
// angle counts on the ground: 25 to the right and 25 to the front make 45 degrees.
TEST_F(Technical, AnAngleToALowerPartIsMeantWhereTheWordsAreSeenBetweenItsLegs) {
  lookWithoutGrid(at(-60, -60), at(200, 130));
  for (const char* name : {"Isometric", "Cabinet", "Dimetric"}) {
    use(name);
    (void)block({}, 0, at(140, 90), 8);
    (void)block(at(75, 45), 8, at(50, 30), 20);
    column({100, 20, 8}, 6, 5);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // The ends stay the same and the place of the words alone decides which side of the legs is
    // meant. It is given in space, on the level of the upper top, because that is where it has to
    // be read.
    const auto angle = [&](std::array<double, 3> words) {
      return measured(cmd::angularDimensionTool, {},
                      {inSpace(75, 45, 28), inSpace(125, 45, 28), inSpace(100, 20, 13),
                       inSpace(words[0], words[1], words[2])});
    };
    // Seen from the vertex these words lie 10 to the right and 3 to the front, which is about 17
    // degrees and so between the legs at 0 and 45.
    EXPECT_EQ(angle({85, 42, 28}), "45°") << name;
    // These words lie 30 to the left and 15 to the back, outside the legs, so the rest of the full
    // circle is shown: 360 - 45 = 315.
    EXPECT_EQ(angle({45, 60, 28}), "315°") << name;
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ABodyIsMeasuredAtItsFarCornersAlsoWhenAMovedNodeShowsAnotherSideOfIt) {
  lookWithoutGrid(at(-40, -40), at(80, 80));
  ASSERT_TRUE(program.command(cmd::planeXY));
  // This reference is taken before anything is drawn and read again after each change, so the test
  // relies on it following the document.
  const document::Version& version = program.document().version();
  const Matrix front = program.view().drawingPlane();
  const RealPoint back =
      version.data().drawingProfile.matrixOf(EDrawingPlane::zy).mapVector({20.0 * mm, 0});
  // It may have been moved since its sides were made.
  for (const Point way : {Point(), at(-15, 10)}) {
    SCOPED_TRACE(way.x);
    ASSERT_TRUE(program.command(cmd::bezierTool));
    // The last click repeats the first corner and so closes the outline. Its upper edge runs from
    // 20 to 40, and its slope from 20, 30 down to 0, 0.
    for (const Point corner : {at(0, 0), at(40, 0), at(40, 30), at(20, 30), at(0, 0)})
      hand.click(front.map(corner));
    const document::NodeId shape = program.document().selection().first();
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = rounded(back)};
    ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    // The ends are the corners of the upper edge on the far side of the body, so each is shifted
    // by the depth as it is seen on the page. From 20 to 40 makes a width of 20.
    for (const Point place : {at(20, 30), at(40, 30), at(30, 40)})
      hand.click(rounded(RealPoint(front.map(place)) + back));
    const document::NodeId width = program.document().selection().first();
    ASSERT_EQ(std::lround(std::stod(tools::wordsOf(version, *version.find(width)))), 20);
    tools::selectOnly(program.document(), {shape});
    ASSERT_TRUE(LogDistortMove(program.document(), way));
    ASSERT_TRUE(program.command(cmd::nodeTool));
    // The move was given on the page, hence it is added after the front plane. The node is then
    // grasped where it is seen now and not where it was drawn.
    const Matrix now = then(front, Matrix::translation(way.x, way.y));
    hand.drag(now.map(at(20, 30)), now.map(at(34, 30)));
    // The node goes from 20 to 34 while the other end stays at 40, which leaves 6. The far corner
    // has no node of its own, so its figure can change only through that of the front.
    EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(width))), 6, 0.5);
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// The same board of 40 by 16 by 9 is made in two ways: its outline is on the ground and pulled up,
// or on the top and led down. The measured edge lies on the ground, so once it belongs to the
// outline itself and once to the side across from that.
TEST_F(Technical, ABodyThatWasMirroredIsMeasuredBehindItAlsoWhenAnEndIsPulled) {
  using Type = effects::Extrusion::Type;
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-50, -50), at(70, 70));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix ground = program.view().drawingPlane();
  for (const bool isDrawnByTop : {false, true}) {
    SCOPED_TRACE(isDrawnByTop);
    // Drawn by its top the outline lies 9 mm higher on the page, and its depth of -9 leads back
    // down to the ground. Both variants therefore cover the same place and share the expected
    // figures.
    const Matrix face = then(ground, Matrix::translation(0, isDrawnByTop ? 9 * mm : 0));
    geometry::Path outline;
    outline.moveTo(face.map(at(0, 0)));
    for (const Point corner : {at(40, 0), at(40, 16), at(0, 16)}) outline.lineTo(face.map(corner));
    outline.close();
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(outline)));
    ASSERT_TRUE(LogLook(document, fills::alike(fills::Fill(colour::Colour::white()))));
    // The board must be remembered before measuring, as the flip and the node tool work on the
    // selection, which then holds the dimension.
    const document::NodeId board = document.selection().first();
    const effects::Extrusion body{.type = isDrawnByTop ? Type::parallelBack : Type::parallelFront,
                                  .point = at(0, isDrawnByTop ? -9 : 9)};
    ASSERT_TRUE(LogExtrude(document, Each<effects::Extrusion>::alike(body)));
    ASSERT_EQ(measured(cmd::slantedDimensionTool, ground, {at(40, 0), at(40, 16), at(50, 8)}),
              "16");
    const document::NodeId depth = document.selection().first();
    tools::selectOnly(document, {board});
    const document::MeasuringGround plane(document.version().data().drawingProfile,
                                          EDrawingPlane::xz);
    // The board is flipped after it was measured along its right edge at 40. That edge is found at
    // 0 afterwards, and this is why the next drag takes the corner there.
    ASSERT_TRUE(technical::flipExactly(document, plane, true, 0, 0));
    ASSERT_TRUE(program.command(cmd::nodeTool));
    // The corner goes from 16 to 30 along the depth. The dimension must show about 30, so its end
    // followed the flipped edge and is still tied to the right corner of it.
    hand.drag(face.map(at(0, 16)), face.map(at(0, 30)));
    const document::Version& version = document.version();
    EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(depth))), 30, 0.5);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

/// Who lays out a foundation checks by these whether it is square.
TEST_F(Technical, TheDiagonalsOfASlabAreEquallyLongFromWhicheverOfItsCorners) {
  // The slab is 120 by 90, so both diagonals are the root of 14400 + 8100, exactly 150. Were its
  // thickness of 10 counted as well, the figure would be 150.33, so even a small error of this
  // kind changes the text.
  lookWithoutGrid(at(-40, -80), at(170, 90));
  for (const char* name : {"Isometric", "Cabinet"})
    for (const bool isByFront : {false, true}) {
      use(name);
      (void)(isByFront ? blockByFront({0, 0, 0}, at(120, 10), 90) : block({}, 0, at(120, 90), 10));
      ASSERT_TRUE(program.command(cmd::planeXZ));
      // The four pairs lead between corners of the top, from the foot to the top, from the top to
      // the foot, and along the other diagonal. The heights of the ends differ in three of them,
      // but on the ground plane the result has to be one and the same.
      for (const auto& [from, to] : {std::pair(inSpace(0, 0, 10), inSpace(120, 90, 10)),
                                     {inSpace(0, 0, 0), inSpace(120, 90, 10)},
                                     {inSpace(0, 0, 10), inSpace(120, 90, 0)},
                                     {inSpace(120, 0, 0), inSpace(0, 90, 10)}})
        EXPECT_EQ(measured(cmd::slantedDimensionTool, {}, {from, to, inSpace(60, 20, 10)}), "150")
            << name << isByFront << " " << from.x << " " << to.x;
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
    }
}

// The slope leads from 80, 40 to 40, 70 on the front, so it runs 40 across and 30 up. On the front
// it has its true length of 50. On the ground just the 40 remain, and on the side plane, where the
// width doesn't count, the 30.
TEST_F(Technical, TheSlopeOfAGableIsAsLongAsItIsOrAsItReachesOnTheChosenPlane) {
  lookWithoutGrid(at(-40, -80), at(170, 120));
  drawByFront({at(0, 0), at(80, 0), at(80, 40), at(40, 70), at(0, 40)}, 90);
  for (const auto& [plane, figure] :
       {std::pair(cmd::planeXY, "50"), {cmd::planeXZ, "40"}, {cmd::planeZY, "30"}}) {
    ASSERT_TRUE(program.command(plane));
    EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                       {inSpace(80, 0, 40), inSpace(40, 0, 70), inSpace(70, 0, 80)}),
              figure);
  }
}

TEST_F(Technical, AStepIsMeasuredBetweenItsBlocksAlsoHalfwayUpTheHigherOne) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const document::Recipe block(document::RectangleRecipe{30 * mm, 30 * mm});
  // The higher block covers 0 to 30 and is 40 high, the lower one 30 to 60 and 20 high. They touch
  // at 30, so the first click at 30, 20 meets a corner of the lower one and also a place halfway
  // up the edge of the other.
  standing(document::PathType::rectangle, block, {}, 40 * mm);
  const WNodeHandle lower = standing(document::PathType::rectangle, block, at(30, 0), 20 * mm);
  ASSERT_TRUE(program.command(cmd::verticalDimensionTool));
  for (const Point place : {at(30, 20), at(30, 40), at(45, 50)}) hand.click(front.map(place));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  tools::selectOnly(program.document(), {lower.GetStaticID()});
  // Lowering the right block by 5 takes its top to 15, so the step grows from 20 to 25. Had the
  // end been tied to the edge of the higher block, the text would still be 20.
  ASSERT_TRUE(LogDistortMove(program.document(), front.map(at(0, -5))));
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "25");
}

// A small block stands where it is hidden by the two that are drawn after it. The test moves it at
// the end, and a dimension that was tied to it by mistake would give itself away by another
// figure.
TEST_F(Technical, AStepHoldsOnTheCornerThatIsSeenAndNotOnOneRightBehindThat) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const auto block = [&](Point corner, Point size, int height) {
    const document::Recipe base(document::RectangleRecipe{size.x, size.y});
    const WNodeHandle top = standing(document::PathType::rectangle, base, corner, height * mm);
    // The white fill makes the blocks opaque, so that corners behind them are not seen. Without
    // it, all three would show their edges through each other and nothing would tell which corner
    // was meant.
    EXPECT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
    return top;
  };
  const WNodeHandle hidden = block({}, at(10, 10), 10);
  block(at(0, -20), at(30, 20), 30);
  block(at(30, -20), at(20, 20), 15);
  const Matrix top = program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  // Gives the page place of a corner on the front side, which lies 20 mm before the origin. The
  // depth is mapped on the ground plane, and the height is added as a mere direction, so that no
  // offset of the front plane is counted twice.
  const auto corner = [&](int x, int height) {
    return rounded(top.map(RealPoint(at(x, -20))) + front.mapVector(RealPoint(at(0, height))));
  };
  ASSERT_TRUE(program.command(cmd::verticalDimensionTool));
  for (const Point place : {corner(30, 30), corner(50, 15), corner(60, 20)}) hand.click(place);
  const document::NodeId dimension = program.document().selection().first();
  // The hidden block is given explicitly, while the selection keeps the dimension. The step
  // between the tops at 30 and 15 stays 15, although the hidden one moved down by 5.
  ASSERT_TRUE(LogDistortMove({program.document(), {hidden}}, front.map(at(0, -5))));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "15");
}

// All clicks are given on the front plane, also those on what lies deeper. The rear block begins
// 30 mm back, so its left upper corner at a height of 45 is clicked at 30, 75.
TEST_F(Technical, BlocksAndStepsAreMeasuredAlongTheirEdgesWhicheverPlaneIsInUse) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const Matrix front =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const document::Recipe block(document::RectangleRecipe{40 * mm, 30 * mm});
  standing(document::PathType::rectangle, block, {}, 20 * mm);
  standing(document::PathType::rectangle, block, at(40, 0), 35 * mm);
  standing(document::PathType::rectangle, block, at(0, 30), 45 * mm);
  const document::Recipe narrow(document::RectangleRecipe{30 * mm, 15 * mm});
  standing(document::PathType::rectangle, block, at(0, -60), 20 * mm);
  standing(document::PathType::rectangle, narrow, at(40, -45), 25 * mm);
  // What stands 30 mm behind the front is seen as far to the right and above. Askew between blocks
  // only the plane in use tells on which of their faces.
  for (const auto& [plane, from, to, figure] :
       {std::tuple(cmd::flatPlane, at(0, 0), at(40, 0), "40"),
        {cmd::flatPlane, at(0, 0), at(0, 20), "20"},
        {cmd::flatPlane, at(40, 20), at(40, 35), "15"},
        {cmd::flatPlane, at(30, 50), at(30, 75), "25"},
        {cmd::planeXZ, at(40, 20), at(40, 35), "15"},
        {cmd::planeXY, at(-5, -45), at(-20, -60), "15"},
        {cmd::planeXY, at(0, 20), at(80, 35), "81.39"}}) {
    // The plane is changed before each tool is started. The step of 15 is asked for with the flat
    // plane and with the ground plane, and must not depend on it. In the last case it does: on the
    // front, 80 across and 15 up give 81.39.
    ASSERT_TRUE(program.command(plane));
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    for (const Point place : {from, to, at(-12, -12)}) hand.click(front.map(place));
    const document::Version& version = program.document().version();
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), figure);
  }
}

// In cabinet projection the front is drawn as it is, so its places can be given on the page
// directly. The board is flat, 120 by 8, and neither the ground nor the side plane may turn its
// height or width into something foreshortened.
TEST_F(Technical, ABlockDrawnByItsFrontHasItsEdgesInCabinetProjectionWhicheverPlaneIsInUse) {
  lookWithoutGrid(at(-40, -40), at(160, 80));
  use("Cabinet");
  (void)blockByFront({0, 0, 0}, at(120, 8), 60);
  for (const UINT plane : {cmd::planeXY, cmd::planeXZ, cmd::planeZY}) {
    ASSERT_TRUE(program.command(plane));
    EXPECT_EQ(measured(cmd::slantedDimensionTool, {}, {at(0, 0), at(0, 8), at(-12, 4)}), "8");
    EXPECT_EQ(measured(cmd::slantedDimensionTool, {}, {at(0, 0), at(120, 0), at(60, -12)}), "120");
  }
}

// The small block is 20 mm deep and its rear ends exactly at the front of the larger one. The
// receding edge is drawn at half its length, and its far end also lies on the upper edge of the
// other front. The figure must be the depth of 20, though the front plane is in use.
TEST_F(Technical, ABlockIsAsDeepInCabinetProjectionAlsoWhereThatEndsAtTheFrontOfAnotherOne) {
  lookWithoutGrid(at(-70, -60), at(150, 110));
  use("Cabinet");
  (void)blockByFront({0, 20, 0}, at(60, 30), 20);
  (void)blockByFront({0, 0, 0}, at(30, 30), 20);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(30, 0, 30), inSpace(30, 20, 30), inSpace(45, 10, 30)}),
            "20");
}

TEST_F(Technical, ABarPulledTowardsTheViewerIsMeasuredAtTheCornerThatIsSeenAndNotBehindIt) {
  lookWithoutGrid(at(-70, -70), at(70, 70));
  // A copy is enough here, because the projection stays the same for the whole test.
  const CDrawingProfile profile = program.document().version().data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy);
  // Its shape, as high as the bar is deep, has an edge right behind the nearest corner.
  for (const auto& [lies, width, height, way] : {std::tuple(EDrawingPlane::xz, 20, 50, at(0, 20)),
                                                 {EDrawingPlane::xz, 50, 20, at(0, 20)},
                                                 {EDrawingPlane::zy, 20, 50, at(20, 0)},
                                                 {EDrawingPlane::zy, 50, 20, at(20, 0)}}) {
    const Matrix plane = profile.matrixOf(lies);
    const RealPoint depth = front.mapVector(RealPoint(way));
    const document::Recipe shape(document::RectangleRecipe{width * mm, height * mm});
    (void)filled(document::PathType::rectangle, shape, plane);
    pullUp(rounded(depth));
    // Of the four corners on the pulled side this looks for the one that lies least far along the
    // way of the pull. The first corner is the start value, the loop compares the other three, and
    // a negative product means that a corner lies farther back against that way.
    RealPoint nearest = plane.map(RealPoint()) + depth;
    for (const Point corner : {at(width, 0), at(width, height), at(0, height)}) {
      const RealPoint seen = plane.map(RealPoint(corner)) + depth;
      if (dot(seen - nearest, depth) < 0) nearest = seen;
    }
    // The foot is found by going back the whole depth from that corner, and the words are set
    // halfway between both and a little aside, so that they don't lie on the measured edge itself.
    const RealPoint foot = nearest - depth, words = nearest - depth * 0.5 + RealPoint(at(6, 6));
    EXPECT_EQ(
        measured(cmd::slantedDimensionTool, {}, {rounded(nearest), rounded(foot), rounded(words)}),
        "20")
        << int(lies) << " " << width;
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// The bar is 30 wide and 30 deep, so the corners of its shape and those of its pulled front can
// coincide on the page in isometry. The depth and the height are measured at the front, and the
// height has to follow later.
TEST_F(Technical, ABarAsDeepAsWideIsMeasuredAtItsFrontWhateverLiesRightBehindThat) {
  lookWithoutGrid(at(-70, -70), at(70, 70));
  const CDrawingProfile profile = program.document().version().data().drawingProfile;
  const Matrix back = profile.matrixOf(EDrawingPlane::xy);
  const RealPoint depth = profile.matrixOf(EDrawingPlane::xz).mapVector(RealPoint(at(0, -30)));
  // The front is the plane of the shape shifted by the depth as it is seen, since the shape itself
  // lies at the rear of the bar after it was pulled.
  const Matrix front = then(back, Matrix::translation(depth.x, depth.y));
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Recipe shape(document::RectangleRecipe{30 * mm, 40 * mm});
  const WNodeHandle bar = filled(document::PathType::rectangle, shape, back);
  pullUp(rounded(depth));
  const Point foot = back.map(at(30, 40)), corner = front.map(at(30, 40)),
              lower = front.map(at(30, 0));
  // From the corner of the shape to the same corner on the front it is the depth of 30, and from
  // the lower to the upper corner of the front the height of 40.
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {}, {foot, corner, back.map(at(45, 50))}), "30");
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {}, {lower, corner, front.map(at(45, 20))}), "40");
  const document::NodeId height = program.document().selection().first();
  // Measuring selected the dimension, but the size field works on the selection. The bar is
  // therefore selected again, and the program is given time to settle, so that the field shows the
  // bar before it is changed.
  program.document().TreeMgr()->restore(document::Selection({bar.GetStaticID()}));
  program.settle();
  // The second size is the height, which goes from 40 to 60. The dimension is on the front, which
  // has no outline of its own, and must show 60 all the same.
  program.numberField(cmd::objectSize, 1).change(60 * mm);
  program.settle();
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(height)), "60");
}

// The blocks are 20 wide and begin at 0 and 35, so 15 mm lie between them, and they are pulled up
// by 15, too. A wrong choice of the ends would give the same figure at first, so one block is
// moved afterwards.
TEST_F(Technical, BlocksPulledUpAsHighAsTheyStandApartAreMeasuredFromOneToTheOther) {
  lookWithoutGrid(at(-70, -70), at(70, 70));
  const CDrawingProfile profile = program.document().version().data().drawingProfile;
  const Matrix ground = profile.matrixOf(EDrawingPlane::xz);
  const RealPoint height = profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint(at(0, 15)));
  const document::Recipe shape(document::RectangleRecipe{20 * mm, 25 * mm});
  for (const int x : {0, 35}) {
    const Matrix place = then(Matrix::translation(x * mm, 0), ground);
    (void)filled(document::PathType::rectangle, shape, place);
    pullUp(rounded(height));
  }
  // The block that was drawn last is the selected one, which is the right one here. A handle is
  // kept, as the selection changes when the gap is measured.
  const WNodeHandle second = program.document().handle(program.document().selection().first());
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix top = then(ground, Matrix::translation(height.x, height.y));
  EXPECT_EQ(measured(cmd::slantedDimensionTool, top, {at(20, 0), at(35, 0), at(28, -12)}), "15");
  const document::NodeId gap = program.document().selection().first();
  const RealPoint away = ground.mapVector(RealPoint(at(10, 0)));
  // Moved 10 mm to the right along the ground, the second block is 25 away. This proves that one
  // end holds on it and the other one on the block that stayed.
  ASSERT_TRUE(LogDistortMove({program.document(), {second}}, rounded(away)));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(gap)), "25");
}

// The casting is broad at its foot and narrow above, with a bore through it. Its sides are
// measured on the top, and then the whole is widened, mirrored and drilled, which rebuilds its
// outline while the dimensions have to keep their ends.
TEST_F(Technical, SidesOfAPulledUpCastingAreMeasuredWhateverItHidesBesideThemAndBecomesLater) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = document.version();
  const auto& width = program.numberField(cmd::objectSize);
  // The ends of a length are given on the top plane in millimetres. The id is filled in once it
  // was measured, so the same record serves for looking it up after each change.
  struct Length {
    RealPoint from, to;
    double figure;
    document::NodeId dimension{};
  };
  struct Case {
    const char* name;
    UINT plane;
    /// The rim of the bore at the foot runs behind these places, or a corner lies there.
    std::vector<Length> lengths;
  };
  // The cases are taken by reference and not as constants, because measuring writes the ids into
  // them. The array lives as long as the loop does.
  for (Case& each : std::array{
           Case{"Isometric", cmd::planeXZ, {{{65, 20}, {15, 20}, 50}, {{80, 5}, {65, 25}, 15}}},
           Case{"Trimetric", cmd::planeXY, {{{65, 27.8}, {15, 18.3}, 50}}}}) {
    SCOPED_TRACE(each.name);
    use(each.name);
    ASSERT_TRUE(program.command(each.plane));
    const CDrawingProfile& profile = version.data().drawingProfile;
    const Matrix foot = program.view().drawingPlane();
    // Drawn on the front the casting is pulled out towards the viewer, and drawn on the ground it
    // is pulled straight up. Both ways are 30 mm long, and the top follows from the foot by the
    // same shift.
    const RealPoint up = each.plane == cmd::planeXY
                             ? profile.wayToViewer() * (30.0 * mm)
                             : profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint(at(0, 30)));
    const Matrix top = then(foot, Matrix::translation(up.x, up.y));
    const Point middle = top.map(at(40, 30));
    program.view().ZoomMgr()->ZoomToRect(Rect::between(middle, middle).grown(120 * mm));
    const auto bore = [&](const Matrix& plane, Point corner, int diameter) {
      const document::Recipe hole(document::EllipseRecipe{diameter * mm, diameter * mm});
      return filled(document::PathType::ellipse, hole,
                    then(Matrix::translation(corner.x, corner.y), plane));
    };
    geometry::Path outline;
    outline.moveTo(Point());
    // The outline is 80 wide up to 12, and 50 wide from there to 65, between 15 and 65. So one
    // side is 50 long and the step beside it 15, which are the figures of the lengths.
    for (const Point corner :
         {at(80, 0), at(80, 12), at(65, 12), at(65, 65), at(15, 65), at(15, 12), at(0, 12)})
      outline.lineTo(corner);
    outline.close();
    outline.transform(foot);
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(outline)));
    ASSERT_TRUE(LogLook(document, fills::alike(fills::Fill(colour::Colour::white()))));
    const document::NodeId plate = document.selection().first();
    // The id of the plate was stored before the bore is drawn, for drawing replaces the selection.
    // Both are selected again together, so that combining them turns the circle into a hole.
    tools::selectOnly(document, {plate, bore(foot, at(28, 28), 24).GetStaticID()});
    ASSERT_TRUE(program.command(cmd::combine));
    const WNodeHandle part = document.handle(document.selection().first());
    pullUp(rounded(up));

    // Compares all lengths of this case after a change. The factor is how much the width has
    // grown, and the program has to settle first. The tolerance of 0.011 lets the last of two
    // decimals differ by one.
    const auto expectFigures = [&](const char* when, double growth) {
      program.settle();
      for (const Length& length : each.lengths)
        EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(length.dimension))),
                    length.figure * growth, 0.011)
            << when;
    };
    for (Length& length : each.lengths) {
      // The plain numbers of the record become places on the page plane here, in the unit that the
      // measuring helper takes.
      const auto place = [](RealPoint there) { return at(there.x, there.y); };
      (void)measured(cmd::horizontalDimensionTool, top,
                     {place(length.from), place(length.to), at(-20, 80)});
      length.dimension = document.selection().first();
    }
    expectFigures("when measured", 1);
    tools::selectOnly(document, {part.GetStaticID()});
    // The casting is 80 wide and becomes 100, a factor of 1.25. So 50 has to become 62.5, and the
    // 15 beside it 18.75.
    width.change(100 * mm);
    expectFigures("wider", 1.25);
    // Undoing the new width first brings the original figures back, so mirroring is checked with a
    // factor of 1.
    ASSERT_TRUE(program.command(cmd::undo));
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    expectFigures("mirrored", 1);
    IDrawShapingData data{.kind = IDrawShapingData::Kind::trim};
    // The small bore is made on the top and cut out of the casting, which gives a new object. The
    // dimensions were tied to the old one, so they have to find their ends on the result, which is
    // selected for the next mirroring.
    ASSERT_TRUE(LogWeld({document, {part, bore(top, at(20, 55), 3)}}, data));
    tools::selectOnly(document, {data.result.GetStaticID()});
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    expectFigures("drilled and mirrored", 1);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::deleteSelection));
  }
}

// A plate of 60 by 30 with three holes is pulled out, and the distance and a diameter are taken on
// its upper side. They belong to curves inside a combined outline, which have to be recognized
// again after a turn and a new width.
TEST_F(Technical, HolesOfAPlateThatWasPulledUpKeepTheirFiguresWhenItIsTurnedOrMadeWider) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-30, -50), at(70, 40)));
  const Matrix front = program.view().drawingPlane();
  // Draws a shape at a corner of the front plane and returns its id. It relies on the new object
  // being the selected one.
  const auto draw = [&](document::PathType type, const document::Recipe& shape, Point corner) {
    filled(type, shape, then(Matrix::translation(corner.x, corner.y), front));
    return document.selection().first();
  };
  const document::Recipe outline(document::RectangleRecipe{60 * mm, 30 * mm});
  std::vector<document::NodeId> parts{draw(document::PathType::rectangle, outline, {})};
  const std::pair<Point, int> holes[] = {{at(6, 10), 4}, {at(40, 10), 6}, {at(20, 22), 5}};
  for (const auto& [middle, radius] : holes) {
    const document::Recipe hole(document::EllipseRecipe{2 * radius * mm, 2 * radius * mm});
    // A circle is placed by the corner of its frame, so the radius is taken off its middle: for
    // the first hole 6 - 4 and 10 - 4, which is 2, 6.
    const Point corner{middle.x - radius * mm, middle.y - radius * mm};
    parts.push_back(draw(document::PathType::ellipse, hole, corner));
  }
  tools::selectOnly(document, parts);
  ASSERT_TRUE(program.command(cmd::combine));
  const document::NodeId plate = document.selection().first();
  // As thick as the holes lie away from its edge: one is seen right before that of the foot.
  const RealPoint way = document.version().data().drawingProfile.wayToViewer() * (10.0 * mm);
  pullUp(rounded(way));
  const Matrix top = then(front, Matrix::translation(way.x, way.y));
  const auto measure = [&](std::initializer_list<Point> places) {
    EXPECT_NE(measured(cmd::slantedDimensionTool, top, places), "");
    return document.selection().first();
  };
  const document::NodeId distance = measure({at(6, 10), at(40, 10), at(25, -10)});
  // The walls of a hole are seen to begin there.
  const RealPoint rim = RealPoint{1, -1} * (4 * std::sqrt(0.5) * mm), middle(at(6, 10));
  const document::NodeId diameter =
      measure({rounded(middle - rim), rounded(middle + rim), at(20, 20)});
  using Figures = std::pair<std::string, std::string>;
  const auto figures = [&] {
    const document::Version& version = document.version();
    return Figures(tools::wordsOf(version, *version.find(distance)),
                   tools::wordsOf(version, *version.find(diameter)));
  };
  ASSERT_EQ(figures(), Figures("34", "8"));
  ASSERT_TRUE(program.command(cmd::pickTool));
  tools::selectOnly(document, {plate});
  // Turning by a quarter changes the direction of both dimensions and none of the lengths, so the
  // two texts are expected to be the same as before.
  program.numberField(cmd::rotationAngle).change(90);
  EXPECT_EQ(figures(), Figures("34", "8"));
  ASSERT_TRUE(program.command(cmd::undo));
  // The width goes from 60 to 90, so the distance grows by half, from 34 to 51. The diameter isn't
  // compared here, since its figure doesn't follow from the new width alone.
  program.numberField(cmd::objectSize).change(90 * mm);
  EXPECT_EQ(figures().first, "51");
}

// The lamp sticks out by 6 mm towards the viewer, so its end is seen away from its foot. What
// counts is where it stands on the door: its frame of 10 mm begins at 10, 75, which puts its
// middle at 15, 80.
TEST_F(Technical, ALampIsAsFarFromTheEdgeOfItsDoorAsItStandsThereHoweverFarItSticksOut) {
  lookWithoutGrid(at(-20, -20), at(110, 110));
  const document::Recipe door(document::RectangleRecipe{90 * mm, 100 * mm}),
      lamp(document::EllipseRecipe{10 * mm, 10 * mm});
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXY));
    const Matrix front = program.view().drawingPlane();
    const Point out =
        rounded(program.document().version().data().drawingProfile.wayToViewer() * (6.0 * mm));
    (void)filled(document::PathType::rectangle, door, front);
    // The door gets its thickness to the rear, by the opposite of the way to the viewer. Its drawn
    // face therefore stays the front, on which the lamp is placed.
    const effects::Extrusion thick{.type = effects::Extrusion::Type::parallelBack,
                                   .point = {-out.x, -out.y}};
    ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(thick)));
    const WNodeHandle foot = filled(document::PathType::ellipse, lamp,
                                    then(Matrix::translation(10 * mm, 75 * mm), front));
    pullUp(out);
    const RealPoint middle = RealPoint(front.map(at(15, 80))) + RealPoint(out);
    // This place is on the left edge of the door, as high as the end of the lamp is seen on the
    // front. From there the slanted dimension leads level across, and can be compared with the
    // horizontal one.
    const Point beside{0, std::int32_t(front.inverted().map(middle).y)};
    // The last two texts are the figure before and after the lamp was moved 5 mm to the right.
    // Across the door 15 becomes 20, while the height of 80 stays, as the move doesn't change it.
    for (const auto& [tool, edge, figure, moved] :
         {std::tuple(cmd::horizontalDimensionTool, at(0, 100), "15", "20"),
          {cmd::verticalDimensionTool, at(0, 0), "80", "80"},
          {cmd::slantedDimensionTool, beside, "15", "20"}}) {
      SCOPED_TRACE(testing::Message() << name << figure);
      EXPECT_EQ(measured(tool, {}, {front.map(edge), rounded(middle), front.map(at(-8, 108))}),
                figure);
      const document::NodeId dimension = program.document().selection().first();
      ASSERT_TRUE(
          LogDistortMove({program.document(), {foot}}, rounded(front.mapVector({5 * mm, 0}))));
      const document::Version& version = program.document().version();
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), moved);
      // Takes back the move, so that the next tool starts with the lamp at 15 again.
      ASSERT_TRUE(program.command(cmd::undo));
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// The bolts stand on boards, these on rails and those on legs, so each end lies several bodies
// above the ground. The legs reach to 40, the rails to 50, the boards to 53 and the bolts to 57,
// and the clicked places use these sums.
TEST_F(Technical, BoltsOnTheBoardsOfABenchAreAsFarApartAsTheyStandThereAndFromTheEndOfItsRail) {
  lookWithoutGrid(at(-20, -60), at(140, 80));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const CDrawingProfile& profile = program.document().version().data().drawingProfile;
  const Matrix ground = profile.matrixOf(EDrawingPlane::xz),
               front = profile.matrixOf(EDrawingPlane::xy);
  const auto place = [&](int x, int height, int z) {
    return rounded(ground.map(RealPoint(at(x, z))) + front.mapVector(RealPoint(at(0, height))));
  };
  const document::Recipe tube(document::RectangleRecipe{10 * mm, 10 * mm});
  const effects::Extrusion rail{.type = effects::Extrusion::Type::parallelBack,
                                .point = rounded(front.mapVector(RealPoint(at(-120, 0))))};
  for (const bool isDrawnByItsEnd : {false, true}) {
    SCOPED_TRACE(isDrawnByItsEnd);
    // The rear legs and rails are drawn before the front ones, so that nearer parts cover the
    // farther ones as a viewer would see them.
    for (const int z : {40, 0})
      for (const int x : {0, 110}) block(at(x, z), 0, at(10, 10), 40);
    for (const int z : {40, 0}) {
      if (!isDrawnByItsEnd) {
        block(at(0, z), 40, at(120, 10), 10);
        continue;
      }
      const Point end = place(120, 40, z);
      // Drawn by its end, a rail starts as a square on the side plane at 120 and is then led back
      // by 120 along the width. It fills the same space as the block of the other variant, so the
      // figures may not differ.
      filled(document::PathType::rectangle, tube,
             then(profile.matrixOf(EDrawingPlane::zy), Matrix::translation(end.x, end.y)));
      ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(rail)));
    }
    for (const int x : {0, 24}) block(at(x, -5), 50, at(20, 60), 3);
    for (const int x : {7, 31}) block(at(x, 20), 53, at(6, 6), 4);
    const Point words = place(60, 0, -40);
    // Both are left front corners of bolts, at 7 and at 31, which makes 24. The second dimension
    // leads from the right side of that bolt, 31 + 6 = 37, to the end of the rail at 120, which
    // makes 83.
    EXPECT_EQ(measured(cmd::slantedDimensionTool, {}, {place(7, 57, 20), place(31, 57, 20), words}),
              "24");
    EXPECT_EQ(
        measured(cmd::horizontalDimensionTool, {}, {place(37, 57, 20), place(120, 50, 0), words}),
        "83");
    ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// The same four places are measured on a base that was made in five ways, so that none of them
// depends on how the plate came about. Their ends lie at different heights, but across and deep on
// the base they are where they stand.
TEST_F(Technical, PartsAreAsFarApartAsTheyStandOnTheirBaseHoweverThatWasDrawnAndHighTheyAre) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-20, -60), at(140, 80));
  // The order matters: the first three are solid and 20 mm high, and the comparison further down
  // takes everything up to the rounded one as such. A new kind has to be put on the right side of
  // that.
  enum class Base { pulledUp, fromFront, fromRoundedFront, withoutFill, byPen };
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    const CDrawingProfile& profile = document.version().data().drawingProfile;
    const Matrix front = profile.matrixOf(EDrawingPlane::xy),
                 ground = profile.matrixOf(EDrawingPlane::xz);
    const auto up = [&](int height) { return rounded(front.mapVector(RealPoint(at(0, height)))); };
    for (const Base base : {Base::pulledUp, Base::fromFront, Base::fromRoundedFront,
                            Base::withoutFill, Base::byPen}) {
      SCOPED_TRACE(testing::Message() << name << int(base));
      ASSERT_TRUE(program.command(cmd::planeXZ));
      const auto draw = [&](Point corner, Point size) {
        geometry::Path outline = geometry::rectangle(Rect::between(Point(), size));
        outline.transform(then(Matrix::translation(corner.x, corner.y), ground));
        ASSERT_TRUE(tools::createCurve(program.view(), std::move(outline)));
        ASSERT_TRUE(LogLook(document, fills::alike(fills::Fill(colour::Colour::white()))));
      };
      const document::Recipe plate(document::RectangleRecipe{90 * mm, 60 * mm});
      if (base == Base::byPen) {
        draw({}, at(90, 60));
      } else if (base == Base::fromFront || base == Base::fromRoundedFront) {
        const std::int32_t radius = base == Base::fromFront ? 0 : 3 * mm;
        // Here the plate is drawn by its front of 90 by 20 and led back by 60. The radius of 3 mm
        // or none is what tells the two variants apart, and it rounds the very corners from which
        // is measured.
        const document::RectangleRecipe side{90 * mm, 20 * mm, {radius, radius, radius, radius}};
        (void)filled(document::PathType::rectangle, document::Recipe(side), front);
        const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                      .point = rounded(ground.mapVector(RealPoint(at(0, 60))))};
        ASSERT_TRUE(LogExtrude(document, Each<effects::Extrusion>::alike(body)));
      } else {
        ASSERT_TRUE(tools::create(program.view(),
                                  tools::shapeOf(document::PathType::rectangle, plate, ground)));
      }
      if (base == Base::pulledUp) {
        ASSERT_TRUE(LogLook(document, fills::alike(fills::Fill(colour::Colour::white()))));
        pullUp(up(20));
      }
      // What stands on a solid base begins 20 mm higher, and on a flat one on the ground itself.
      // All further places add this level, so the same coordinates serve for each base.
      const Point level = base <= Base::fromRoundedFront ? up(20) : Point();
      const auto place = [&](int x, int z, int height) {
        return rounded(ground.map(RealPoint(at(x, z))) + level + up(height));
      };
      // The place given is the middle, so the radius is taken off for the frame. The disc is left
      // selected, and the pull that may follow it works on this one.
      const auto disc = [&](int x, int z, int radius, int height) {
        const document::Recipe round(document::EllipseRecipe{2 * radius * mm, 2 * radius * mm});
        const Point foot = place(x - radius, z - radius, height);
        (void)filled(document::PathType::ellipse, round,
                     then(ground, Matrix::translation(foot.x, foot.y)));
      };
      disc(70, 45, 4, 0);
      // A ring of 2 mm carries a narrower bolt of 6 mm, so the end of the bolt is 8 above the
      // base. The first disc isn't pulled at all and lies flat in the top.
      disc(20, 25, 8, 0);
      pullUp(up(2));
      disc(20, 25, 5, 2);
      pullUp(up(6));
      disc(60, 15, 5, 0);
      pullUp(up(12));
      const Point corner = place(0, 0, 0), hole = place(70, 45, 0), bolt = place(20, 25, 8),
                  post = place(60, 15, 12);
      // Corner 0, 0, hole 70, 45, bolt 20, 25 and post 60, 15 give the figures as plain
      // differences. From the bolt to the hole it is 50 across and 20 deep, and to the post 40 and
      // 10.
      for (const auto& [from, to, across, deep] : {std::tuple(corner, bolt, "20", "25"),
                                                   {corner, post, "60", "15"},
                                                   {bolt, hole, "50", "20"},
                                                   {bolt, post, "40", "10"}}) {
        EXPECT_EQ(measured(cmd::horizontalDimensionTool, {}, {from, to, place(30, -10, 0)}),
                  across);
        EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {from, to, place(-10, 30, 0)}), deep);
      }
      // The height is asked for on the base drawn by the pen alone. The others are cleared away
      // here and go on with the next kind.
      if (base != Base::byPen) {
        ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
        continue;
      }
      // How high something is the front tells, and not where it stands.
      draw(at(40, 0), at(10, 10));
      pullUp(up(25));
      ASSERT_TRUE(program.command(cmd::planeXY));
      // On the front plane the same kind of tool has to give the height instead of the depth. The
      // new block is 25 high on a base without thickness, and its corner at 40, 0 isn't above the
      // start, yet 25 is the figure.
      EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {corner, place(40, 0, 25), at(-10, 10)}),
                "25");
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
    }
  }
}

// A row of small scenes, each with something below or beside the measured parts that might be
// taken for what they stand on. Whatever is measured is compared on the ground plane, and the
// scene is removed right after.
TEST_F(Technical, PartsAreAsLargeAndAsFarApartAsTheyStandWhateverLiesBelowThem) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-20, -40), at(120, 80));
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    const CDrawingProfile& profile = document.version().data().drawingProfile;
    const Matrix front = profile.matrixOf(EDrawingPlane::xy),
                 ground = profile.matrixOf(EDrawingPlane::xz);
    const auto place = [&](int x, int z, int height) {
      return rounded(ground.map(RealPoint(at(x, z))) + front.mapVector(RealPoint(at(0, height))));
    };
    const auto draw = [&](const document::Recipe& shape, const Matrix& plane, Point corner) {
      const bool isRound = std::holds_alternative<document::EllipseRecipe>(shape.content);
      (void)filled(isRound ? document::PathType::ellipse : document::PathType::rectangle, shape,
                   then(plane, Matrix::translation(corner.x, corner.y)));
    };
    const auto plate = [&](Point corner, int width, int depth, int height) {
      draw(document::Recipe(document::RectangleRecipe{width * mm, depth * mm}), ground, corner);
      // A height of 0 leaves the plate a flat sheet. It serves as a floor, a door or a table in
      // the scenes below.
      if (height > 0) pullUp(place(0, 0, height));
    };
    const auto blockByItsFront = [&](Point corner, int width, int height, int depth) {
      draw(document::Recipe(document::RectangleRecipe{width * mm, height * mm}), front, corner);
      const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                    .point = place(0, depth, 0)};
      ASSERT_TRUE(LogExtrude(document, Each<effects::Extrusion>::alike(body)));
    };
    const auto disc = [&](Point corner, int size) {
      draw(document::Recipe(document::EllipseRecipe{size * mm, size * mm}), ground, corner);
    };
    // Measures on the ground plane and then deletes everything, so that each scene starts with an
    // empty page. Nothing that was drawn before such a call can be used after it.
    const auto expect = [&](UINT tool, Point from, Point to, const char* figure) {
      ASSERT_TRUE(program.command(cmd::planeXZ));
      EXPECT_EQ(measured(tool, {}, {from, to, place(30, -12, 0)}), figure);
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
    };
    // A bore in a boss on a block.
    blockByItsFront(place(0, 0, -10), 90, 10, 60);
    disc(place(20, 20, 0), 16);
    pullUp(place(0, 0, 12));
    disc(place(24, 24, 12), 8);
    expect(cmd::horizontalDimensionTool, place(0, 0, 0), place(28, 28, 12), "28");
    // A board with one corner above a block.
    plate({}, 90, 60, 0);
    // The block covers 5 to 25 across and 8 to 24 deep. The board begins at 18, 23, so the two
    // overlap just by 7 by 1 mm, and this corner is all that carries it. Its own length is 66 - 18
    // = 48.
    plate(place(5, 8, 0), 20, 16, 14);
    plate(place(18, 23, 14), 48, 24, 4);
    expect(cmd::horizontalDimensionTool, place(66, 23, 18), place(18, 23, 18), "48");
    // Two bricks of a wall, one half on the other.
    plate({}, 32, 16, 10);
    // The upper brick covers 16 to 48, so one half of it lies on the lower one and the other half
    // on nothing. Both together reach from 0 to 48.
    plate(place(16, 0, 10), 32, 16, 10);
    expect(cmd::horizontalDimensionTool, place(0, 0, 10), place(48, 0, 10), "48");
    // Two blocks as high that were drawn in different ways.
    plate({}, 90, 60, 0);
    // One block is drawn by its front and led back by 20, the other by its foot and pulled up.
    // Both are 15 high, and from the right side of the first at 30 to the left one of the second
    // at 60 it is 30.
    blockByItsFront(place(10, 20, 0), 20, 15, 20);
    plate(place(60, 20, 0), 20, 20, 15);
    expect(cmd::horizontalDimensionTool, place(30, 20, 15), place(60, 20, 15), "30");
    // Two on a ground that wasn't drawn.
    plate({}, 30, 20, 10);
    plate(place(60, 0, 0), 30, 20, 15);
    expect(cmd::horizontalDimensionTool, place(30, 0, 10), place(60, 0, 15), "30");
    // A knob on one door, and the edge of the next.
    plate({}, 30, 40, 0);
    plate(place(34, 0, 0), 30, 40, 0);
    // The knob ends at 26 on the first door. The next door covers 34 to 64, so its far edge is 38
    // away, though the knob doesn't stand on that door.
    plate(place(20, 15, 0), 6, 6, 9);
    expect(cmd::horizontalDimensionTool, place(26, 15, 9), place(64, 0, 0), "38");
    // A lid that juts out over its box, and the top of a table, beside a block as high.
    for (const bool isByFront : {false, true}) {
      if (isByFront)
        blockByItsFront(place(2, 2, 0), 36, 17, 26);
      else
        plate(place(2, 2, 0), 36, 26, 17);
      // The lid covers 0 to 40 and the box below it 2 to 38, so the lid reaches 2 mm beyond it on
      // each side. Its right end is 20 away from the block at 60, and both tops are at 20.
      plate(place(0, 0, 17), 40, 30, 3);
      plate(place(60, 0, 0), 30, 30, 20);
      expect(cmd::horizontalDimensionTool, place(40, 0, 20), place(60, 0, 20), "20");
    }
    plate({}, 90, 60, 0);
    // The rear legs come first and the front ones cover them. The corners are already in page
    // units, hence they are divided again before the helper multiplies the plain numbers.
    for (const Point leg : {at(5, 21), at(31, 21), at(5, 5), at(31, 5)})
      plate(place(leg.x / mm, leg.y / mm, 0), 4, 4, 17);
    plate(place(0, 0, 17), 40, 30, 3);
    plate(place(60, 0, 0), 30, 30, 10);
    expect(cmd::horizontalDimensionTool, place(40, 0, 20), place(60, 0, 10), "20");
    // A box on the side of a housing. One is seen right above the far end of that.
    for (const auto& [hasFloor, behind, low, height] : {std::tuple(false, 8, 10, 20),
                                                        {true, 8, 10, 20},
                                                        {true, 8, 10, 12},
                                                        {false, 16, 14, 12}}) {
      if (hasFloor) plate(place(-5, -5, 0), 110, 60, 0);
      // The housing is 40 wide, and the box is fixed to its right side without touching the
      // ground, so it covers 40 to 55. The cases change how far behind and how high it sits, but
      // the way from the left edge stays 55.
      plate({}, 40, 30, 30);
      plate(place(40, behind, low), 15, 14, height);
      expect(cmd::horizontalDimensionTool, place(0, 0, 30), place(55, behind, low + height), "55");
    }
    // The feet of blocks with round corners.
    for (const auto& [x, height] : {std::pair(0, 10), {60, 20}}) {
      draw(document::Recipe(document::RectangleRecipe{30 * mm, 20 * mm, {mm, mm, mm, mm}}), ground,
           place(x, 0, 0));
      pullUp(place(0, 0, height));
    }
    expect(cmd::horizontalDimensionTool, place(30, 0, 0), place(60, 0, 0), "30");
    // A head in the middle of a post, whose corners are seen in line.
    plate({}, 90, 60, 0);
    plate(place(11, 6, 0), 13, 13, 21);
    plate(place(13, 8, 21), 9, 9, 7);
    // From 0, 0 to 13, 17 it is the root of 169 + 289, or 21.40. The text drops the last zero. The
    // head begins 2 mm inside the post on each side.
    expect(cmd::slantedDimensionTool, place(0, 0, 0), place(13, 17, 28), "21.4");
  }
}

// A bore is a body that leads downwards from the face, so its far end must not be taken for its
// foot. The depths of 6, 20 and 25 end within the plate of 20, right at its lower side, and beyond
// it.
TEST_F(Technical, AHoleLiesInTheFaceOfItsPlateHoweverDeepItIsAndCarriesNothing) {
  lookWithoutGrid(at(-60, -40), at(140, 140));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const CDrawingProfile& profile = program.document().version().data().drawingProfile;
  // Makes a circle of 10 mm at the given corner and leads it away from the viewer into the body.
  // The circle drawn is the mouth of the bore, and its middle is 5 mm from the corner both ways.
  const auto drill = [&](EDrawingPlane lies, Point corner, Point way) {
    const document::Recipe circle(document::EllipseRecipe{10 * mm, 10 * mm});
    const Matrix place = then(profile.matrixOf(lies), Matrix::translation(corner.x, corner.y));
    EXPECT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, circle, place)));
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack, .point = way};
    EXPECT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
    return program.document().selection().first();
  };
  for (const int depth : {6, 20, 25}) {
    SCOPED_TRACE(depth);
    (void)block({}, 0, at(80, 60), 20);
    const document::NodeId hole =
        drill(EDrawingPlane::xz, inSpace(15, 20, 20), inSpace(0, 0, -depth));
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {inSpace(0, 0, 20), inSpace(20, 25, 20), inSpace(10, -20, 20)}),
              "20");
    tools::selectOnly(program.document(), {hole});
    // Turning by half a circle about 40, 30 takes the middle from 20, 25 to 60, 35. The hole has
    // to land there on the height of 20, so it was turned as a part of the upper face.
    ASSERT_TRUE(technical::rotateExactly(program.document(), {profile, EDrawingPlane::xz},
                                         toAngle(180), inSpace(40, 30, 20), false, 0));
    const document::Version& version = program.document().version();
    EXPECT_LT(length(version.box(*version.find(hole)).centre() - inSpace(60, 35, 20)), 5);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
  // A boss above a hole that leads through from the front.
  (void)block({}, 0, at(80, 60), 50);
  (void)drill(EDrawingPlane::xy, inSpace(35, 0, 20), inSpace(0, 60, 0));
  (void)block(at(50, 35), 50, at(20, 20), 12);
  // The boss ends at 50 + 20 = 70 and stands on the top at 50. The bore that leads through from
  // the front below it must not be taken for what carries it.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(0, 0, 50), inSpace(70, 35, 62), inSpace(10, -20, 50)}),
            "70");
  // What covers a bore stands on the plate, and is measured there.
  (void)drill(EDrawingPlane::xz, inSpace(15, 20, 50), inSpace(0, 0, -10));
  (void)block(at(10, 15), 50, at(20, 20), 12);
  // The block covers 10 to 30 and so hides the bore of 15 to 25 completely. Its right side is 30
  // away from the edge, no matter that a hole is below it.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(0, 0, 50), inSpace(30, 15, 62), inSpace(10, -20, 50)}),
            "30");
  const document::Node& dimension =
      *program.document().version().find(program.document().selection().first());
  // The clicked corner is 62 high, yet the stored end has to be at its foot on the plate, at a
  // height of 50. A few units of rounding are allowed.
  EXPECT_LT(length(RealPoint(tools::dimensionOf(dimension)->end) - inSpace(30, 15, 50)), 5);
}

// The second block hovers 15 mm above a housing that is 40 high, and its top ends at 55 + 12 = 67.
// Seen over the corner of the housing it could seem to belong there, but across the front it is
// the full 100 from one side to the other.
TEST_F(Technical, APartThatWasLiftedIsMeasuredThereAlsoSeenAtTheEdgeOfItsHousing) {
  lookWithoutGrid(at(-60, -60), at(140, 140));
  (void)block({}, 0, at(100, 60), 40);
  (void)block({}, 55, at(20, 20), 12);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(100, 0, 0), inSpace(0, 0, 67), inSpace(60, -40, 0)}),
            "100");
}

TEST_F(Technical, PartsThatHoverAboveTheirPlacesAreMeasuredThere) {
  lookWithoutGrid(at(-60, -40), at(140, 140));
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    (void)block({}, 0, at(100, 60), 40);
    (void)block(at(80, 0), 60, at(20, 20), 12);
    ASSERT_TRUE(program.command(cmd::planeXY));
    // The lower body ends at 40 and the hovering one begins at 60, with the same right front edge
    // at 100. The 20 between them are air, which no edge of either body spans.
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(100, 0, 40), inSpace(100, 0, 60), inSpace(115, 0, 40)}),
              "20");
    // Two screws above a lid, of which one is seen over that.
    (void)block({}, 80, at(100, 60), 5);
    // The screws hover another 20 mm above the lid, which ends at 85. They begin at 4 and at 88,
    // so they are 84 apart, and the second one must not be brought down to something that is seen
    // below it.
    for (const int x : {4, 88}) (void)block(at(x, 4), 105, at(8, 8), 4);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {inSpace(4, 4, 109), inSpace(88, 4, 109), inSpace(40, -20, 109)}),
              "84");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// In isometry a step to the back is seen as an equal one to the right and one upwards. The corner
// of the post at 40, 20 is therefore seen at 40 + 20 = 60, straight above the corner of the plate
// at 60, 0.
TEST_F(Technical, APostOnAPlateIsAsHighAsItStandsAlsoSeenRightAboveTheCornerOfThat) {
  lookWithoutGrid(at(-60, -60), at(100, 100));
  (void)block({}, 0, at(60, 60), 10);
  (void)block(at(20, 20), 10, at(20, 20), 30);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The post stands on the plate of 10 and is 30 high, so its top is at 40. Measured from the foot
  // of the plate that is the figure, and from the upper edge of the plate it is 30.
  for (const auto& [from, height] : {std::pair(0, "40"), {10, "30"}})
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(60, 0, from), inSpace(40, 20, 40), inSpace(90, 0, 20)}),
              height);
}

// The floor and the zone on it are sheets without a thickness. The corner of the machine at 50, 30
// is seen in one line with that of the zone at 60, 20 and of the floor at 80, 0, since 50 + 30, 60
// + 20 and 80 + 0 are all 80.
TEST_F(Technical, AMachineIsAsHighAsItStandsAlsoSeenRightAboveTheCornerOfItsZoneOrFloor) {
  lookWithoutGrid(at(-60, -60), at(100, 100));
  drawFace(cmd::planeXZ, {0, 0, 0}, at(80, 70));
  drawFace(cmd::planeXZ, {10, 20, 0}, at(50, 40));
  (void)block(at(20, 30), 0, at(30, 20), 25);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // Both starts are on the ground, so the machine is 25 high from either of them. The height seen
  // on the page is larger and differs between the two.
  for (const Point corner : {inSpace(80, 0, 0), inSpace(60, 20, 0)})
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                       {corner, inSpace(50, 30, 25), inSpace(100, 0, 10)}),
              "25");
}

// No floor is drawn, so the feet of the cupboards alone tell where the ground is. The cupboards
// begin 2 mm behind the front of the worktop and are 36 high, the worktop adds 2.
TEST_F(Technical, AWorktopIsAsHighAboveTheFootOfEachOfItsCupboardsAlsoWithoutAFloor) {
  lookWithoutGrid(at(-60, -60), at(120, 100));
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    for (const double left : {0., 25., 50.}) (void)blockByFront({left, 2, 0}, at(25, 36), 30);
    (void)blockByFront({0, 0, 36}, at(75, 2), 32);
    ASSERT_TRUE(program.command(cmd::planeXY));
    // The start moves to the foot of the second cupboard, while the end stays at the left corner
    // of the worktop. The height of 38 is the same, although the corner isn't above that cupboard.
    for (const double left : {0., 25.})
      EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                         {inSpace(left, 2, 0), inSpace(0, 0, 38), inSpace(-15, 0, 20)}),
                "38");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ATableIsAsHighAsItStandsAlsoSeenRightAboveTheCornerOfAnyLeg) {
  lookWithoutGrid(at(-60, -60), at(120, 100));
  (void)block(at(-10, -10), 0, at(100, 60), 2);
  // The nearest one first.
  for (const Point leg : {at(74, 2), at(2, 2), at(74, 36), at(2, 36)})
    (void)block(leg, 2, at(4, 4), 36);
  (void)block({}, 38, at(80, 42), 2);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The leg begins at 2 on the floor plate, and the table top ends at 40, so 38 are between them.
  // In isometry 78, 2 and 80, 0 are seen above each other, as the sums are the same.
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(78, 2, 2), inSpace(80, 0, 40), inSpace(95, 0, 20)}),
            "38");
}

// The base lies on a layer that all pages share and the block on the one of the page. Looking for
// what carries the block has to go beyond its own layer.
TEST_F(Technical, PartsStandAlsoOnABaseThatAllPagesShare) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -60), at(100, 100));
  // The handle is taken while the own layer is still the active one. Creating the shared one
  // changes that, as the base is then drawn there.
  const WNodeHandle own = document.handle(document.version().data().activeLayer);
  const auto shared = LogLayerCreate(document, {.name = "Base", .isMaster = true});
  (void)block({}, 0, at(80, 40), 6);
  // The own layer is moved to its place beside the shared one and made active again, so the block
  // is drawn on the page itself and covers the base.
  ASSERT_TRUE(LogLayerMove(document, own, *shared, false) && document.SetActiveLayer(own));
  (void)block(at(5, 0), 6, at(10, 10), 30);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // The block ends at 5 + 10 = 15 and the base at 80, which leaves 65. Both places are 6 high, on
  // the top of the base.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(15, 0, 6), inSpace(80, 0, 6), inSpace(40, -15, 6)}),
            "65");
}

// The body is pulled up by 20, so its visible top isn't the drawn shape but its copy on a higher
// plane. The plane in use is a different one on purpose: the front, the side and none.
TEST_F(Technical, TheTopOfABodyPulledTowardsTheViewerIsMeasuredOnItsPlaneWhicheverIsInUse) {
  lookWithoutGrid(at(-70, -70), at(70, 70));
  const Matrix ground =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const Matrix top = then(ground, Matrix::translation(0, 20 * mm));
  struct Case {
    document::PathType type;
    document::Recipe shape;
    UINT inUse;
    Point from, to;
    const char* length;
  };
  const document::Recipe disc(document::EllipseRecipe{40 * mm, 40 * mm}),
      plate(document::RectangleRecipe{30 * mm, 40 * mm});
  // The disc has a diameter of 40, taken once to the back and once across. The plate of 30 by 40
  // gives the diagonal of 50. On any other plane these lengths would be foreshortened or
  // stretched.
  for (const Case& each :
       {Case{document::PathType::ellipse, disc, cmd::planeXY, at(20, 0), at(20, 40), "40"},
        Case{document::PathType::ellipse, disc, cmd::planeZY, at(0, 20), at(40, 20), "40"},
        Case{document::PathType::rectangle, plate, cmd::flatPlane, at(0, 0), at(30, 40), "50"}}) {
    ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(each.type, each.shape, ground)));
    pullUp(at(0, 20));
    ASSERT_TRUE(program.command(each.inUse));
    EXPECT_EQ(measured(cmd::slantedDimensionTool, top, {each.from, each.to, at(50, 50)}),
              each.length);
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// In cabinet projection the front plane has no distortion, so page and front agree. The step leads
// from the right upper corner of the first block at 40, 60 to that of the second one at 80, 30,
// which is 40 across, 30 down and 50 askew.
TEST_F(Technical, AStepBetweenBlocksIsMeasuredOnTheFrontAlsoWhereThatLiesAsThePageDoes) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  use("Cabinet");
  const document::Recipe top(document::RectangleRecipe{40 * mm, 20 * mm});
  (void)standing(document::PathType::rectangle, top, at(0, 0), 60 * mm);
  (void)standing(document::PathType::rectangle, top, at(40, 0), 30 * mm);
  ASSERT_TRUE(program.command(cmd::planeXY));
  for (const auto& [tool, size] : {std::pair(cmd::slantedDimensionTool, "50"),
                                   {cmd::horizontalDimensionTool, "40"},
                                   {cmd::verticalDimensionTool, "30"}})
    EXPECT_EQ(measured(tool, {}, {at(40, 60), at(80, 30), at(90, 70)}), size);
}

TEST_F(Technical, ABlockIsMeasuredAcrossItsSidesAlsoWhereThatLooksLikeAnAxisOfAnotherPlane) {
  use("Cabinet");
  lookWithoutGrid(at(-10, -10), at(60, 60));
  block({}, 0, at(20, 12), 20);
  ASSERT_TRUE(program.command(cmd::planeZY));
  // The second place takes its x from the foot at the rear and its y from the start. On the page
  // it is straight to the right of the first one, though on the body it lies 12 mm behind that.
  const Point before = inSpace(20, 0, 10), behind(inSpace(20, 12, 0).x, before.y);
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {}, {before, behind, at(22, -5)}), "12");
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // The same for the top: the rear edge gives the height on the page and the start the position
  // across. The depth of 12 is meant, though on the page the line looks like an upright one.
  const Point front = inSpace(8, 0, 20), back(front.x, inSpace(0, 12, 20).y);
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {front, back, at(-5, 22)}), "12");
  // From corner to corner of a square front, as the depth leads.
  ASSERT_TRUE(program.command(cmd::planeXY));
  // On a front of 20 by 20 the diagonal runs at 45 degrees, as receding edges do here. The width
  // of 20 has to be found and not a depth.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {}, {{}, at(20, 20), at(10, -5)}), "20");
}

TEST_F(Technical, ABlockIsAsWideWhereItStandsInTheCornerOfAnotherOne) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const document::Recipe plate(document::RectangleRecipe{60 * mm, 30 * mm});
  const document::Recipe block(document::RectangleRecipe{20 * mm, 30 * mm});
  standing(document::PathType::rectangle, plate, {}, 10 * mm);
  const WNodeHandle upper = standing(document::PathType::rectangle, block, {}, 15 * mm);
  // Lifts the block by the 10 mm of the plate, so that it stands on the corner of that. Its left
  // front edge then continues the one of the plate, and the place at 0, 10 belongs to both.
  ASSERT_TRUE(LogDistortMove({program.document(), {upper}}, front.map(at(0, 10))));
  // Along its foot, and from there to the other corner of its face.
  for (const Point corner : {at(20, 10), at(20, 25)}) {
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {at(0, 10), corner, at(10, 4)}) hand.click(front.map(place));
    const document::Version& version = program.document().version();
    const document::NodeId dimension = program.document().selection().first();
    // The block alone goes 5 mm to the right and the text must stay 20. If one end had been tied
    // to the plate, it would read 25.
    ASSERT_TRUE(LogDistortMove({program.document(), {upper}}, front.map(at(5, 0))));
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "20") << corner.y;
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

// Both shapes are drawn flat and touch at 70, where the first click is. The block has its depth
// shown by an offset of 5, 10, so its rear corner is at 85 + 5 = 90 and the figure is 20.
TEST_F(Technical, ABlockBesideAPlateIsMeasuredByItselfAlsoToWhatLiesBehind) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const auto draw = [&](Point corner, int width) {
    const document::Recipe plate(document::RectangleRecipe{width, 35 * mm});
    EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate,
                                                             Matrix::translation(corner.x, 0))));
    return program.document().TreeMgr()->FirstSelected();
  };
  const WNodeHandle plate = draw({}, 70 * mm), block = draw(at(70, 0), 15 * mm);
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack, .point = at(5, 10)};
  ASSERT_TRUE(LogExtrude({program.document(), {block}}, Each<effects::Extrusion>::alike(body)));
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {at(70, 20), at(90, 10), at(80, -10)}) hand.click(place);
  const document::NodeId dimension = program.document().selection().first();
  // Moving the plate away by 10 shows whether the start belongs to the block. Tied to the plate it
  // would follow and give 30.
  ASSERT_TRUE(LogDistortMove({program.document(), {plate}}, at(-10, 0)));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "20");
}

TEST_F(Technical, ABlockIsMeasuredToItsCornerAndNotToTheMiddleOfItsOutlineBesideThat) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const document::Recipe nearlyCube(document::RectangleRecipe{30 * mm, 31 * mm});
  const WNodeHandle block = standing(document::PathType::rectangle, nearlyCube, {}, 30 * mm);
  ASSERT_TRUE(LogLook({program.document(), {block}},
                      fills::alike(fills::Fill(colour::Colour::rgb(200, 220, 240)))));
  program.view().ZoomMgr()->ZoomToRect({-20 * mm, 50 * mm, 60 * mm, -30 * mm});
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  // The depth is 31 and the width 30, so in isometry the middle of the outline is seen a hair
  // beside the corner, about 0.43 mm to the right and 0.25 mm above. The first click, 0.35 aside,
  // is nearer to that middle than to the corner, the second one lies beyond it. Both have to take
  // the corner, which gives the width of 30.
  for (const double aside : {0.35, 0.65}) {
    const RealPoint beside = front.map(RealPoint(at(30, 30))) + RealPoint{aside * mm, 0.2 * mm};
    for (const Point place : {front.map(at(0, 30)), rounded(beside), front.map(at(15, 45))})
      hand.click(place);
    const document::Version& version = program.document().version();
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "30") << aside;
  }
}

TEST_F(Technical, ARowOfBlocksIsMeasuredToTheEndOfTheLastOne) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  int end = 0;
  // The widths add up to 25 + 30 + 30 + 30 = 115, and each block begins where the one before it
  // ends. The heights vary, so their upper corners don't line up.
  for (const auto& [width, height] : {std::pair(25, 25), {30, 10}, {30, 40}, {30, 16}}) {
    const document::Recipe block(document::RectangleRecipe{width * mm, 30 * mm});
    standing(document::PathType::rectangle, block, at(end, 0), height * mm);
    end += width;
  }
  const document::NodeId last = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {at(0, 0), at(end, 0), at(20, -14)}) hand.click(front.map(place));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  tools::selectOnly(program.document(), {last});
  // Moving the last block by 5 takes its end to 120. The end was clicked at its foot and has to
  // follow it, while the start stays on the first block.
  ASSERT_TRUE(LogDistortMove(program.document(), front.map(at(5, 0))));
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "120");
}

// The place at 40, 0 is shared by the lower right corner of one block and the lower left corner of
// the next. The other end, at 60, 40, is a corner of the higher block alone, so both ends are
// meant on its face.
TEST_F(Technical, ABlockIsMeasuredFromCornerToCornerOfItsFaceAlsoBesideAnotherOne) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const auto block = [&](int left, int width, int height) {
    const document::Recipe base(document::RectangleRecipe{width * mm, 30 * mm});
    return standing(document::PathType::rectangle, base, at(left, 0), height * mm).GetStaticID();
  };
  block(0, 40, 20);
  const document::NodeId higher = block(40, 20, 40);
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {at(40, 0), at(60, 40), at(50, 50)}) hand.click(front.map(place));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  tools::selectOnly(program.document(), {higher});
  // The higher block moves as a whole and keeps its width of 20. An end that held on its neighbour
  // would show 25 now.
  ASSERT_TRUE(LogDistortMove(program.document(), front.map(at(5, 0))));
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "20");
}

// With the flat plane a length would be taken as it is seen on the page. The bodies tell the true
// ones nevertheless: 60 along a foot, 15 between 60 and 75, and 30 along the receding side of the
// second block, which ends at 135.
TEST_F(Technical, BlocksHaveTheirTrueMeasuresAtTheFootAlsoWhileTheUserDrawsFlat) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const document::Version& version = program.document().version();
  const Matrix side = version.data().drawingProfile.matrixOf(EDrawingPlane::zy);
  const document::Recipe block(document::RectangleRecipe{60 * mm, 30 * mm});
  standing(document::PathType::rectangle, block, {}, 20 * mm);
  standing(document::PathType::rectangle, block, at(75, 0), 40 * mm);
  ASSERT_TRUE(program.command(cmd::flatPlane));
  const RealPoint foot = front.map(RealPoint(at(135, 0)));
  // The rear corner is the foot shifted by 30 mm along the depth axis of the side plane, mapped as
  // a direction.
  const Point back = rounded(foot + side.mapVector(RealPoint(at(30, 0))));
  for (const auto& [from, to, length] :
       {std::tuple(front.map(at(0, 0)), front.map(at(60, 0)), "60"),
        {front.map(at(60, 0)), front.map(at(75, 0)), "15"},
        {rounded(foot), back, "30"}}) {
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    for (const Point place : {from, to, Point{to.x, to.y - 15 * mm}}) hand.click(place);
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), length);
  }
}

// The depth of 40 is drawn at half its length and at 45 degrees, which is also the direction of
// the diagonal of a square front. One line of this direction has to read 40, and the other one
// 84.85, the 60 times the root of two of the page.
TEST_F(Technical, ACupboardInCabinetProjectionHasItsTrueDepthAlsoWhileTheUserDrawsFlat) {
  use("Cabinet");
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const Matrix side = version.data().drawingProfile.matrixOf(EDrawingPlane::zy);
  const Point depth = side.map(at(40, 0));
  ASSERT_TRUE(program.command(cmd::flatPlane));
  const document::Recipe front(document::RectangleRecipe{60 * mm, 60 * mm});
  ASSERT_TRUE(tools::create(program.view(),
                            tools::shapeOf(document::PathType::rectangle, front, Matrix())));
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack, .point = depth};
  ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
  // The diagonal of the front runs the same way as its depth.
  const Point back = rounded(RealPoint(at(60, 0)) + depth);
  for (const auto& [from, to, length] :
       {std::tuple(at(60, 0), back, "40"), {at(0, 0), at(60, 60), "84.85"}}) {
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    for (const Point place : {from, to, at(80, 0)}) hand.click(place);
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), length);
  }
}

// The chamfer leads from 0, 20 to 20, 40, so it runs 20 across and 20 up. In isometry the depth
// has this very direction, and the figures could become those of an edge that recedes.
TEST_F(Technical, AChamferOfABodyIsMeasuredOnItsFaceAlsoWhereTheDepthRunsTheSameWay) {
  using Type = effects::Extrusion::Type;
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  for (const auto& [name, type, depth] : {std::tuple("Isometric", Type::parallelBack, 50),
                                          {"Dimetric", Type::parallelBack, 50},
                                          {"Dimetric", Type::parallelFront, -50}}) {
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXY));
    Matrix front = program.view().drawingPlane();
    geometry::Path face;
    face.moveTo(at(0, 0));
    for (const Point corner : {at(60, 0), at(60, 40), at(20, 40), at(0, 20)}) face.lineTo(corner);
    face.close();
    face.transform(front);
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(face)));
    const Matrix side = version.data().drawingProfile.matrixOf(EDrawingPlane::zy);
    // The depth is taken along the side plane and is negative where the face is pulled towards the
    // viewer, while the other two lead away from them.
    const Point way = side.map(at(depth, 0));
    ASSERT_TRUE(LogExtrude(program.document(),
                           Each<effects::Extrusion>::alike({.type = type, .point = way})));
    // Pulled to the front, the visible face isn't the drawn one any more but its shifted copy. The
    // plane on which the clicks are given has to move along.
    if (type == Type::parallelFront) front = then(front, Matrix::translation(way.x, way.y));
    // On the face the figures are 20 for the width and 28.28, the root of 800, for the slanted
    // way. They hold for every combination of projection and direction above.
    for (const auto& [tool, figure] :
         {std::pair(cmd::horizontalDimensionTool, "20"), {cmd::slantedDimensionTool, "28.28"}}) {
      EXPECT_EQ(measured(tool, front, {at(0, 20), at(20, 40), at(5, 45)}), figure) << name;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, OnTheFrontOfAHousingWhatLiesAsFarAcrossAsUpIsMeasuredThereAlsoInCabinet) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  use("Cabinet");
  const RealPoint toViewer = program.document().version().data().drawingProfile.wayToViewer();
  // Says where something is seen that sticks out by so many millimetres. A negative value leads
  // into the housing, which is how its body of 20 is made behind the drawn face.
  const auto out = [&](double height) { return rounded(toViewer * (height * mm)); };
  const auto add = [&](Point corner, int width, int height) {
    const document::Recipe recipe(document::RectangleRecipe{width * mm, height * mm});
    (void)filled(document::PathType::rectangle, recipe, Matrix::translation(corner.x, corner.y));
  };
  add({}, 100, 70);
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack, .point = out(-20)};
  ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
  // The buttons are 10 by 10, placed by their lower left corner, and stick out by different
  // heights. The upper right corner of the first one is at 80, 50, which is 20 left of and 20
  // below the corner of the housing at 100, 70.
  for (const auto& [corner, height] :
       {std::tuple(at(70, 40), 15), {at(38, 38), 20}, {at(20, 20), 19}}) {
    add(corner, 10, 10);
    pullUp(out(height));
  }
  ASSERT_TRUE(program.command(cmd::planeXY));
  const auto onTop = [&](Point foot, double height) {
    return rounded(RealPoint(foot) + out(height));
  };
  // Both ways run at 45 degrees on the front, as the depth does in this projection. From 38, 48 to
  // 20, 30 it is 18 across, though one end sticks out by 20 and the other by 19.
  for (const auto& [from, to, figure] : {std::tuple(at(100, 70), onTop(at(80, 50), 15), "20"),
                                         {onTop(at(38, 48), 20), onTop(at(20, 30), 19), "18"}})
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, {}, {from, to, at(60, 80)}), figure);
}

TEST_F(Technical, TheSideOfABoardIsMeasuredWhereItIsClickedThoughItHidesACrossingEdgeThere) {
  lookWithoutGrid(at(-20, -20), at(120, 120));
  use("Cabinet");
  const CDrawingProfile& profile = program.document().version().data().drawingProfile;
  const Matrix ground = profile.matrixOf(EDrawingPlane::xz),
               front = profile.matrixOf(EDrawingPlane::xy);
  const auto place = [&](double height, double z) {
    return rounded(ground.map(RealPoint(at(70, z))) + front.mapVector(RealPoint(at(0, height))));
  };
  // A post, and a board on it that juts out.
  block(at(60, 0), 0, at(10, 10), 60);
  block(at(0, -6), 60, at(70, 40), 10);
  ASSERT_TRUE(program.command(cmd::planeZY));
  EXPECT_EQ(
      measured(cmd::horizontalDimensionTool, {}, {place(60, 10), place(65.5, -6), place(40, 0)}),
      "16");
}

// The boards are 12 deep and begin at 0 and 13, so just 1 mm is between them. An end that slipped
// to the other side of the gap would give 12 instead of 13.
TEST_F(Technical, ABoardIsMeasuredToTheNextOneAlsoAcrossANarrowGap) {
  // The section is chosen narrow around the gap. On a wider one the two edges would be too close
  // together on the screen to be told apart by a click.
  lookWithoutGrid(at(85, -10), at(115, 15));
  use("Cabinet");
  block(at(0, 13), 0, at(94, 12), 3);
  block(at(0, 0), 0, at(94, 12), 3);
  ASSERT_TRUE(program.command(cmd::planeZY));
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(94, 0, 3), inSpace(94, 13, 2.4), inSpace(94, 6, -4)}),
            "13");
}

// The outline of the portal is open below, with legs of 6 mm and a beam from 32 to 40. The motor
// stands in that opening, so it is within the frame of the portal without being carried by it.
TEST_F(Technical, APortalAndWhatStandsBelowItAreMeasuredWhereTheyStand) {
  lookWithoutGrid(at(-40, -40), at(130, 90));
  const auto addMotor = [&] { (void)block(at(22, 2), 0, at(10, 6), 9); };
  // The motor is drawn once before the portal and once after it. Which of them covers the other
  // changes with that, the figures may not.
  for (const bool isMotorFirst : {true, false}) {
    if (isMotorFirst) addMotor();
    drawByFront(
        {at(0, 0), at(6, 0), at(6, 32), at(54, 32), at(54, 0), at(60, 0), at(60, 40), at(0, 40)},
        10);
    if (!isMotorFirst) addMotor();
    (void)block(at(80, 1), 0, at(20, 20), 15);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // The block on the right begins at 80. The portal ends at 60 and the motor at 22 + 10 = 32,
    // which gives 20 and 48.
    for (const auto& [corner, distance] :
         {std::pair(inSpace(60, 0, 40), "20"), {inSpace(32, 2, 9), "48"}})
      EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                         {inSpace(80, 1, 15), corner, inSpace(70, -30, 0)}),
                distance)
          << isMotorFirst;
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ACornerOfAStepIsMeasuredAndNotThePlaceBesideItAtRightAngles) {
  lookWithoutGrid(at(-40, -40), at(90, 90));
  (void)block(at(0, 40), 0, at(10, 10), 20);
  drawByFront({at(0, 0), at(40, 0), at(40, 15), at(16, 15), at(16, 30), at(0, 30)}, 10);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // The step has its inner upper corner at 16 on a height of 30. On the ground that is 6 across
  // and 40 deep from the corner of the block, so the root of 1636, or 40.45. A place straight
  // across would give a round figure instead.
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(10, 40, 20), inSpace(16, 0, 30), inSpace(50, 20, 0)}),
            "40.45");
}

// Each case is a small assembly in which the upper end stands deeper than the lower one, so the
// height seen on the page contains a part of the depth. After measuring, the deeper part is made
// higher, moved, lifted and turned, and the figure has to change by exactly what that adds.
TEST_F(Technical, HeightsAreTrueAlsoWhereOneEndLiesDeeperAndFollowTheirParts) {
  WVGDoc& document = program.document();
  const document::Version& version = document.version();
  lookWithoutGrid(at(-90, -60), at(160, 150));
  /// Without a depth it is round.
  struct Part {
    Point corner;
    int height, width, depth, thickness;
  };
  // The two ends are given by their place on the ground and by their heights, whose difference is
  // the figure expected. The last member is the index of the part that carries the upper end and
  // is changed afterwards.
  struct Case {
    const char* what;
    std::vector<Part> parts;
    /// Where the sides of discs are seen to end, only how far that lies from their middle.
    RealPoint from, to;
    int low, high;
    std::size_t deeper;
  };
  const std::vector<Case> cases{
      {"from the rim of a jug to its knob",
       {{at(0, 0), 0, 60, 0, 62}, {at(-2, -2), 62, 64, 0, 8}, {at(25, 25), 70, 10, 0, 15}},
       {30, 0},
       {5, 0},
       0,
       85,
       2},
      {"into a housing",
       {{at(0, 0), 0, 80, 50, 4}, {at(0, 46), 4, 80, 4, 50}, {at(30, 20), 4, 25, 12, 16}},
       {80, 0},
       {55, 20},
       0,
       20,
       2},
      {"from the floor to a block behind another one",
       {{at(0, -5), -3, 90, 80, 3}, {at(10, 50), 0, 30, 20, 45}, {at(50, 0), 0, 30, 20, 15}},
       {80, 0},
       {40, 50},
       0,
       45,
       1},
      {"to what hovers above something as deep",
       {{at(0, 0), 0, 60, 30, 40}, {at(0, 0), 60, 60, 30, 10}},
       {60, 0},
       {60, 0},
       40,
       70,
       1},
      {"from a rail to another one above it",
       {{at(0, 49), 0, 3, 3, 70},
        {at(3, 0), 64, 73, 2, 6},
        {at(-2, 23), 70, 83, 9, 2},
        {at(-2, 12), 70, 83, 9, 2},
        {at(-2, -3), 70, 83, 9, 2},
        {at(3, 0), 72, 73, 2, 3}},
       {76, 0},
       {76, 0},
       64,
       75,
       5}};
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"}) {
    use(name);
    const CDrawingProfile& profile = version.data().drawingProfile;
    const Matrix ground = profile.matrixOf(EDrawingPlane::xz),
                 front = profile.matrixOf(EDrawingPlane::xy);
    const auto place = [&](RealPoint foot, double height) {
      return rounded(ground.map(foot * mm) + front.mapVector(RealPoint{0, height * mm}));
    };
    const auto draw = [&](const Part& part) {
      if (part.depth)
        return block(part.corner, part.height, at(part.width, part.depth), part.thickness);
      // The corner is already in page units, while the place helper takes millimetres, so it is
      // divided by that unit first.
      const Point corner = place(RealPoint(part.corner) * (1.0 / mm), part.height);
      const document::Recipe foot(document::EllipseRecipe{part.width * mm, part.width * mm});
      const WNodeHandle disc = filled(document::PathType::ellipse, foot,
                                      then(ground, Matrix::translation(corner.x, corner.y)));
      pullUp(front.map(at(0, part.thickness)));
      return disc.GetStaticID();
    };
    const RealPoint up = front.mapVector({0, 1});
    // The product of the upright direction with a direction on the ground tells how far the latter
    // leads aside on the page. Taken for both axes these numbers form the direction in which a
    // round body is seen to be widest, so its outermost line is found there.
    const RealPoint side{cross(up, ground.mapVector({1, 0})), cross(up, ground.mapVector({0, 1}))};
    for (const Case& each : cases)
      for (const UINT plane : {cmd::planeXY, cmd::planeZY}) {
        SCOPED_TRACE(testing::Message() << name << " " << each.what << " on plane " << plane);
        std::vector<document::NodeId> drawn;
        // All parts are drawn before anything is measured, and their ids are kept in the order of
        // the list, so that the index of the deeper part finds its object.
        for (const Part& part : each.parts) drawn.push_back(draw(part));
        const WNodeHandle deeper = document.handle(drawn[each.deeper]);
        // For round parts the place is the middle at 30, 30 plus the given radius along the
        // outermost direction, 30 for the jug and 5 for the knob. The division makes that
        // direction one millimetre long. Other parts use the place as it is.
        const auto seen = [&](RealPoint foot, int height) {
          const bool isRound = each.parts.front().depth == 0;
          return place(isRound ? RealPoint{30, 30} + side * (foot.x / length(side)) : foot, height);
        };
        ASSERT_TRUE(program.command(plane));
        const Point words =
            place(plane == cmd::planeXY ? RealPoint{110, 0} : RealPoint{80, -30}, 40);
        (void)measured(cmd::verticalDimensionTool, {},
                       {seen(each.from, each.low), seen(each.to, each.high), words});
        const document::NodeId dimension = document.selection().first();
        // Compares the dimension with the height of the case plus what was added since. The steps
        // below build on each other, so the amounts add up and their order matters.
        const auto expectHigher = [&](double by, const char* when) {
          EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(dimension))),
                      each.high - each.low + by, 0.015)
              << when;
        };
        expectHigher(0, "measured");
        // The new depth replaces the old one and isn't added to it, hence the old thickness is
        // part of the value. The top rises by 10.
        const int thickness = each.parts[each.deeper].thickness + 10;
        const effects::Extrusion higher{.type = effects::Extrusion::Type::parallelFront,
                                        .point = front.map(at(0, thickness))};
        ASSERT_TRUE(LogExtrude({document, {deeper}}, Each<effects::Extrusion>::alike(higher)));
        expectHigher(10, "made higher");
        // Moving the part 6 mm farther back changes where it is seen and not how high it is, so
        // the 10 remain. The next move is along the front and lifts it by 5, which makes 15.
        ASSERT_TRUE(LogDistortMove({document, {deeper}}, ground.map(at(0, 6))));
        expectHigher(10, "moved back");
        ASSERT_TRUE(LogDistortMove({document, {deeper}}, front.map(at(0, 5))));
        expectHigher(15, "lifted");
        ASSERT_TRUE(program.command(cmd::selectAllObjects));
        // All is turned by a quarter on the ground, the dimension included. Another side of the
        // parts is seen then, and the heights have to survive that.
        ASSERT_TRUE(LogDistortProjectedRotate(document::Subject(document),
                                              {profile, EDrawingPlane::xz}, toAngle(90),
                                              ground.map(at(40, 25))));
        expectHigher(15, "turned");
        ASSERT_TRUE(LogObjectDelete(document));
      }
  }
}

// Distances on the front and on the side are taken between parts at different depths. On the front
// the width counts and on the side the depth, and whatever else lies between the ends is left out.
TEST_F(Technical, PartsOfAMachineAreAsFarApartOnItsFrontAndItsSideAlsoWhereOneStandsDeeper) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-40, -60), at(200, 110));
  struct Case {
    UINT plane;
    std::array<double, 3> from, to;
    int distance, moved;
  };
  // Also amid upright edges, and to the end of a shaft.
  const std::array cases{Case{cmd::planeXY, {0, 0, 8}, {25, 12, 8}, 25, 35},
                         Case{cmd::planeXY, {0, 0, 4}, {25, 12, 30}, 25, 35},
                         Case{cmd::planeZY, {160, 0, 0}, {105, 12, 40}, 12, 12},
                         Case{cmd::planeZY, {160, 0, 8}, {130, 44, 40}, 44, 44}};
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    (void)block({}, 0, at(160, 90), 8);
    const document::NodeId housing = block(at(25, 12), 8, at(80, 64), 50);
    ASSERT_TRUE(program.command(cmd::planeZY));
    const Matrix side = program.view().drawingPlane();
    // The shaft has a diameter of 16 and its middle at 44, 40. Half of it is taken off along both
    // axes of the side plane to get the corner of its frame.
    const RealPoint corner = RealPoint(inSpace(130, 44, 40)) - side.mapVector(RealPoint(at(8, 8)));
    (void)filled(document::PathType::ellipse,
                 document::Recipe(document::EllipseRecipe{16 * mm, 16 * mm}),
                 then(side, Matrix::translation(corner.x, corner.y)));
    // The shaft leads back by 25 from 130 to 105, where the housing of 25 + 80 ends. Its visible
    // end is the drawn circle.
    const effects::Extrusion shaft{.type = effects::Extrusion::Type::parallelBack,
                                   .point = inSpace(-25, 0, 0)};
    ASSERT_TRUE(LogExtrude(document, Each<effects::Extrusion>::alike(shaft)));
    for (const Case& each : cases) {
      SCOPED_TRACE(testing::Message() << name << " " << each.distance);
      const auto place = [&](const std::array<double, 3>& there) {
        return inSpace(there[0], there[1], there[2]);
      };
      ASSERT_TRUE(program.command(each.plane));
      EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                         {place(each.from), place(each.to), inSpace(80, 0, -40)}),
                std::to_string(each.distance));
      const document::NodeId distance = document.selection().first();
      ASSERT_TRUE(LogDistortMove({document, document.handles({housing})}, inSpace(10, 0, 0)));
      EXPECT_EQ(figureOf(distance), std::to_string(each.moved));
      // One step takes back the move of the housing and the other one the dimension, so each case
      // finds the same drawing.
      ASSERT_TRUE(program.command(cmd::undo) && program.command(cmd::undo));
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

// The housing ends at 25 + 60 = 85, and the cover hovers at 110 beside it, 10 mm above the base.
// Nothing joins the two, but both are 12 mm deep, and the gap between them is 25.
TEST_F(Technical, ACoverPulledOffItsHousingIsAsFarFromThatAsItWasMoved) {
  lookWithoutGrid(at(-40, -60), at(200, 110));
  (void)block({}, 0, at(160, 90), 8);
  (void)block(at(25, 12), 8, at(60, 64), 50);
  (void)block(at(110, 12), 18, at(5, 64), 30);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(85, 12, 58), inSpace(110, 12, 48), inSpace(95, 0, 90)}),
            "25");
}

// The bore is marked on the right side of the housing at 85. The shaft has its circle at 110 and
// is pulled 40 farther to the right, so its end is at 150, and 150 - 85 = 65.
TEST_F(Technical, AShaftPulledOutOfItsHousingIsAsFarFromItsBoreAsItWasMoved) {
  lookWithoutGrid(at(-40, -100), at(200, 110));
  (void)block({}, 0, at(160, 90), 8);
  (void)block(at(25, 12), 8, at(60, 64), 50);
  disc(EDrawingPlane::zy, inSpace(85, 44, 33), 5);
  disc(EDrawingPlane::zy, inSpace(110, 44, 33), 5);
  pullUp(inSpace(40, 0, 0));
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(85, 44, 33), inSpace(150, 44, 33), inSpace(95, 0, 90)}),
            "65");
}

TEST_F(Technical, PartsInARowAreAsFarApartAsTheyStandAlsoFromTheFrontOfOneToTheRearOfTheOther) {
  const document::Version& version = program.document().version();
  lookWithoutGrid(at(-40, -100), at(200, 110));
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    (void)block({}, 0, at(160, 90), 12);
    for (const int left : {0, 120}) (void)block(at(left, 20), 12, at(20, 20), 40);
    ASSERT_TRUE(program.command(cmd::planeXY));
    // The start is the left front foot of the first block and the end the right rear foot of the
    // second one, 20 mm deeper. On the front the depth doesn't count, so it is 120 + 20 = 140.
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {inSpace(0, 20, 12), inSpace(140, 40, 12), inSpace(70, 0, -20)}),
              "140")
        << name;
    const document::NodeId distance = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::selectAllObjects));
    // Mirroring swaps which of the ends is on the left. The text stays if both ends stay on their
    // blocks.
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "140") << name << " mirrored";
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
  // The higher one stands nearer to the viewer, and is seen in one row with the other.
  use("Isometric");
  (void)block({}, -10, at(180, 120), 10);
  (void)block(at(10, 50), 0, at(30, 30), 30);
  (void)block(at(90, 30), 0, at(30, 40), 60);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // Here the blocks differ in height and depth at once. The first one ends at 10 + 30 = 40 and the
  // second one at 90 + 30 = 120, which gives 80.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(40, 50, 30), inSpace(120, 30, 60), inSpace(70, 0, -20)}),
            "80");
}

// The block before the wall covers 4 to 36 and is twice as high, so just a piece of 4 mm is left
// of the front of the wall. The whole edge of 40 must not be taken for that piece.
TEST_F(Technical, AWallIsMeasuredFromTheBlockBeforeItToItsEnd) {
  lookWithoutGrid(at(-20, -40), at(60, 40));
  (void)block({}, 0, at(40, 8), 12);
  // So high that the other end of the wall is hidden.
  (void)block(at(4, -20), 0, at(32, 20), 24);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(36, 0, 0), inSpace(40, 0, 0), inSpace(38, -10, 0)}),
            "4");
}

// The vertex and the first leg lie along the front edge of the floor, the second leg ends at the
// top of a block whose corner is at 60, 60. On the ground this is as far to the right as to the
// back, hence 45 degrees.
TEST_F(Technical, TheAngleFromTheEdgeOfAFloorToWhatStandsThereIsTrueAlsoMirrored) {
  const document::Version& version = program.document().version();
  lookWithoutGrid(at(-40, -100), at(200, 110));
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    (void)block({}, -3, at(160, 90), 3);
    (void)block(at(60, 60), 0, at(25, 20), 30);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // From the upper edge to the lower one, and to the top.
    EXPECT_EQ(
        measured(cmd::angularDimensionTool, {},
                 {inSpace(0, 0, 0), inSpace(160, 0, -3), inSpace(60, 60, 30), inSpace(40, 20, 0)}),
        "45°")
        << name;
    const document::NodeId angle = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::mirrorLeftToRight));
    EXPECT_EQ(tools::wordsOf(version, *version.find(angle)), "45°") << name << " mirrored";
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// The left front edge of the housing continues upwards where that of the base is lost behind it,
// so the click at 40.9 could be given to either. The window is 45 - 25 = 20 from the right one.
TEST_F(Technical, AnEdgeIsMeasuredAndNotOneThatRunsOnBehindIt) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-40, -60), at(200, 110));
  use("Trimetric");
  (void)block({}, 0, at(160, 90), 8);
  const document::NodeId housing = block(at(25, 12), 8, at(80, 64), 56);
  drawFace(cmd::planeXY, {45, 12, 35}, at(10, 10));
  const document::NodeId window = document.selection().first();
  // There the left edge of the base is lost behind the housing.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(25, 12, 40.9), inSpace(45, 12, 35), inSpace(35, 12, 20)}),
            "20");
  const document::NodeId distance = document.selection().first();
  // Housing and window are moved together, so their distance stays 20. An end on the base would
  // stay behind and change the figure by 10.
  ASSERT_TRUE(LogDistortMove({document, document.handles({housing, window})}, inSpace(10, 0, 0)));
  EXPECT_EQ(figureOf(distance), "20");
}

TEST_F(Technical, BlocksBesideEachOtherAreMeasuredOnTheFrontThoughOnlyOneStandsOnABase) {
  lookWithoutGrid(at(-60, -60), at(120, 90));
  const Matrix front =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  // Puts a square of 36 on a plane parallel to the front, so many millimetres nearer to the
  // viewer, and pulls it out from there. A negative distance lies behind the front.
  const auto pullOut = [&](Point corner, int out, int depth) {
    const Point there = rounded(RealPoint(front.map(corner)) + inSpace(0, -out, 0));
    const document::Recipe foot(document::RectangleRecipe{36 * mm, 36 * mm});
    (void)filled(document::PathType::rectangle, foot,
                 then(front, Matrix::translation(there.x, there.y)));
    pullUp(inSpace(0, -depth, 0));
  };
  // The first body fills the space from 20 behind the front up to the front, so the second one is
  // pulled out of it. The third stands beside them at 52 with nothing behind it. Both fronts end
  // 40 before the plane, and from 0 to 52 + 36 it is 88.
  pullOut(at(0, 0), -20, 20);
  pullOut(at(0, 0), 0, 40);
  pullOut(at(52, 4), 0, 40);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(0, -40, 36), inSpace(88, -40, 4), inSpace(40, -40, 60)}),
            "88");
}

// The parts of a kitchen begin at different depths: the plinth at 7, the cupboards at 2, their
// doors at 0 and the worktop at -2. Heights are still counted from the floor, whose top is at 0.
TEST_F(Technical, CupboardsInARowAreMeasuredFromTheFloorAndWhereTheyStand) {
  lookWithoutGrid(at(-20, -20), at(120, 110));
  for (const char* name : {"Dimetric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    (void)blockByFront({0, -10, -2}, at(100, 2), 45);
    // A plinth, cupboards that jut out over it, their doors, the worktop and a fridge.
    (void)blockByFront({0, 7, 0}, at(60, 10), 23);
    for (const double left : {0., 30.}) {
      (void)blockByFront({left, 2, 10}, at(30, 40), 28);
      (void)blockByFront({left, 0, 10}, at(30, 40), 2);
    }
    (void)blockByFront({0, -2, 50}, at(60, 4), 32);
    (void)blockByFront({60, 0, 0}, at(30, 90), 30);
    ASSERT_TRUE(program.command(cmd::planeXY));
    // The worktop begins at 50 and is 4 thick, which gives 54. The doors begin where the plinth
    // ends, at 10.
    for (const auto& [corner, height] :
         {std::pair(inSpace(0, -2, 54), "54"), {inSpace(0, 0, 10), "10"}})
      EXPECT_EQ(
          measured(cmd::verticalDimensionTool, {}, {inSpace(0, 7, 0), corner, inSpace(-15, 0, 20)}),
          height);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // Two cupboards of 30 and the fridge of 30 make 90. The ends are on the worktop and at the
    // foot of the fridge, 54 apart in height and 2 in depth.
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {inSpace(0, -2, 54), inSpace(90, 0, 0), inSpace(60, -20, 0)}),
              "90");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

/// The key figure of a bearing block: as high as its axis lies above the base.
TEST_F(Technical, ABoreInABlockIsAsHighAboveTheBaseAsItLiesThereHoweverDeepItIs) {
  WVGDoc& document = program.document();
  const document::Version& version = document.version();
  lookWithoutGrid(at(-60, -100), at(200, 130));
  // The corner is that of the frame around the circle, and the middle is 12 mm from it along both
  // axes of the plane. The way is where a blind bore leads, 15 mm into the block.
  struct Bore {
    EDrawingPlane lies;
    UINT command;
    Point corner, middle, way, words;
  };
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    const CDrawingProfile& profile = version.data().drawingProfile;
    for (const Bore& each : {Bore{EDrawingPlane::xy, cmd::planeXY, inSpace(58, 12, 26),
                                  inSpace(70, 12, 38), inSpace(0, 15, 0), inSpace(160, 0, 20)},
                             {EDrawingPlane::zy, cmd::planeZY, inSpace(95, 24, 26),
                              inSpace(95, 36, 38), inSpace(-15, 0, 0), inSpace(140, -20, 20)}})
      for (const bool isBlind : {false, true}) {
        SCOPED_TRACE(testing::Message() << name << each.command << isBlind);
        block({}, 0, at(140, 60), 15);
        block(at(45, 12), 15, at(50, 48), 45);
        const document::Recipe circle(document::EllipseRecipe{24 * mm, 24 * mm});
        const Matrix place =
            then(profile.matrixOf(each.lies), Matrix::translation(each.corner.x, each.corner.y));
        ASSERT_TRUE(tools::create(program.view(),
                                  tools::shapeOf(document::PathType::ellipse, circle, place)));
        const WNodeHandle bore = document.handle(document.selection().first());
        const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                      .point = each.way};
        if (isBlind) ASSERT_TRUE(LogExtrude(document, Each<effects::Extrusion>::alike(body)));
        ASSERT_TRUE(program.command(each.command));
        EXPECT_EQ(
            measured(cmd::verticalDimensionTool, {}, {inSpace(140, 0, 0), each.middle, each.words}),
            "38");
        const document::NodeId height = document.selection().first();
        // Lifting the bore by 4 has to give 42, which shows that the upper end holds on the bore
        // and the lower one on the base.
        ASSERT_TRUE(LogDistortMove({document, {bore}}, inSpace(0, 0, 4)));
        EXPECT_EQ(tools::wordsOf(version, *version.find(height)), "42");
        ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
      }
  }
}

TEST_F(Technical, HeightsAreTrueOnAFloorThatWasDrawnAsASheet) {
  lookWithoutGrid(at(-60, -60), at(140, 140));
  // Draws the floor as a rectangle or as an outline with a corner cut out, of the same outer size.
  // In the second one the block at 0, 0 and the one at 40, 40 stand on different arms of it.
  const auto addFloor = [&](bool isRectangle) {
    if (isRectangle) return drawFace(cmd::planeXZ, {0, 0, 0}, at(60, 50));
    geometry::Path outline;
    for (const Point corner : {at(0, 0), at(60, 0), at(60, 50), at(30, 50), at(30, 20), at(0, 20)})
      outline.isEmpty() ? outline.moveTo(corner) : outline.lineTo(corner);
    outline.close();
    ASSERT_TRUE(program.command(cmd::planeXZ));
    outline.transform(program.view().drawingPlane());
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(outline)));
  };
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"}) {
    use(name);
    for (const UINT plane : {cmd::planeXY, cmd::planeZY})
      for (const bool isRectangle : {true, false}) {
        SCOPED_TRACE(testing::Message() << name << plane << isRectangle);
        addFloor(isRectangle);
        // One stands in a zone that is marked there, the other one right in the corner.
        drawFace(cmd::planeXZ, {0, 0, 0}, at(15, 12));
        (void)block(at(40, 40), 0, at(20, 10), 80);
        (void)blockByFront({0, 0, 0}, at(10, 20), 10);
        ASSERT_TRUE(program.command(plane));
        // From the foot of one block, and from the edge of the floor, to the top of the other.
        for (const Point from : {inSpace(0, 0, 0), inSpace(60, 0, 0)})
          EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                             {from, inSpace(40, 40, 80), inSpace(-20, -20, 40)}),
                    "80");
        ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
      }
  }
}

// Three sheets form a box: a top at 30, a front and a right side. The top is parallel to the floor
// and might be taken for a part of it, which would put the ground 30 too high or low.
TEST_F(Technical, TheTopOfABoxOfThreeFacesIsNoPartOfTheFloorBelowIt) {
  lookWithoutGrid(at(-60, -60), at(140, 140));
  drawFace(cmd::planeXZ, {-20, -20, 0}, at(130, 110));
  drawFace(cmd::planeXZ, {0, 0, 30}, at(20, 10));
  drawFace(cmd::planeXY, {0, 0, 0}, at(20, 30));
  drawFace(cmd::planeZY, {20, 0, 0}, at(10, 30));
  (void)blockByFront({5, 3, 30}, at(8, 15), 5);
  (void)blockByFront({40, 0, 0}, at(20, 20), 10);
  (void)blockByFront({70, 3, 0}, at(15, 22), 10);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // From the top of the box at 30 to the block of 20 it is 10. Below, the part on the box ends at
  // 30 + 15 = 45 and the last block at 22, so 23 are between them.
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(0, 0, 30), inSpace(40, 0, 20), inSpace(-20, 0, 25)}),
            "10");
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(5, 3, 45), inSpace(70, 3, 22), inSpace(-25, 3, 25)}),
            "23");
}

TEST_F(Technical, WhatStandsInAHousingOrInACornerIsMeasuredFromTheWallsAroundIt) {
  lookWithoutGrid(at(-10, -70), at(160, 100));
  // The second rectangle is 3 mm inside the first, so the two together make walls of that
  // thickness around an opening. The other outline has two walls of 10 that meet in a corner.
  geometry::Path housing = geometry::rectangle(Rect::between({}, at(100, 70)));
  housing.append(geometry::rectangle(Rect::between(at(3, 3), at(97, 67))));
  geometry::Path corner;
  for (const Point each : {at(0, 0), at(100, 0), at(100, 10), at(10, 10), at(10, 70), at(0, 70)})
    corner.isEmpty() ? corner.moveTo(each) : corner.lineTo(each);
  corner.close();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  for (const geometry::Path& outline : {housing, corner})
    for (const bool isDrawnLast : {false, true}) {
      SCOPED_TRACE(testing::Message() << outline.points.size() << isDrawnLast);
      if (isDrawnLast) block(at(20, 40), 0, at(15, 12), 6);
      // The outline is copied, because it is transformed and then moved into the document, while
      // the original is needed for the second pass.
      geometry::Path walls = outline;
      walls.transform(program.view().drawingPlane());
      ASSERT_TRUE(tools::createCurve(program.view(), std::move(walls)));
      ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
      pullUp(inSpace(0, 0, 10));
      if (!isDrawnLast) block(at(20, 40), 0, at(15, 12), 6);
      EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                         {inSpace(0, 0, 10), inSpace(20, 40, 6), inSpace(10, -10, 10)}),
                "20");
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
    }
}

// The jar ends at 55 + 20 = 75 and begins at 5, so it is 5 mm from the edge at 80 and 5 mm from
// the front. On the page that looks like one upright step.
TEST_F(Technical, WhatStandsAsFarFromBothWallsOfItsCrateIsMeasuredOnTheGroundAlsoWhenItMoves) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-40, -80), at(140, 110));
  drawFace(cmd::planeXZ, {0, 0, 0}, at(80, 60));
  const WNodeHandle jar = document.handle(block(at(55, 5), 0, at(20, 20), 48));
  block(at(78, 2), 0, at(2, 58), 40);
  block({}, 0, at(80, 2), 40);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // In isometric projection these corners are seen right above each other.
  ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(80, 0, 40), inSpace(75, 5, 48), inSpace(100, 0, 40)}),
            "5");
  const document::NodeId gap = document.selection().first();
  // The jar goes 3 mm to the back, and the depth between the two corners grows from 5 to 8. As it
  // is 48 high and the wall 40, a figure taken as a height would be another one.
  ASSERT_TRUE(LogDistortMove({document, {jar}}, inSpace(0, 3, 0)));
  EXPECT_EQ(figureOf(gap), "8");
}

// One block ends at -33 + 25 = -8 and begins 38 deep, the other one begins at 0 and ends 30 deep.
// Their nearest corners are 8 apart both ways, which gives 8 across and 11.31 askew.
TEST_F(Technical, BlocksAsFarApartToTheLeftAsToTheBackAreMeasuredOnTheGround) {
  lookWithoutGrid(at(-80, -80), at(120, 110));
  block(at(-33, 38), 0, at(25, 30), 28);
  block({}, 0, at(40, 30), 20);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  for (const auto& [tool, figure] :
       {std::pair(cmd::horizontalDimensionTool, "8"), {cmd::slantedDimensionTool, "11.31"}})
    EXPECT_EQ(measured(tool, {}, {inSpace(0, 30, 20), inSpace(-8, 38, 28), inSpace(5, 45, 20)}),
              figure);
}

// The two walls touch at the corner of 0, 70, and each may be drawn over the other one. Neither
// order may make one wall seem to stand on or behind the other, as the block is measured from the
// left one.
TEST_F(Technical, WallsThatMeetInACornerStandOnOneFloorWhicheverWasDrawnLast) {
  lookWithoutGrid(at(-40, -40), at(140, 110));
  const auto addBack = [&] { block(at(0, 70), 0, at(100, 4), 40); };
  const auto addSide = [&] { block(at(-4, 0), 0, at(4, 74), 40); };
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"})
    for (const bool isSideLast : {false, true}) {
      SCOPED_TRACE(testing::Message() << name << isSideLast);
      use(name);
      if (!isSideLast) addSide();
      addBack();
      if (isSideLast) addSide();
      block(at(30, 40), 0, at(20, 15), 12);
      ASSERT_TRUE(program.command(cmd::planeXZ));
      EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                         {inSpace(0, 0, 40), inSpace(30, 40, 12), inSpace(10, -20, 0)}),
                "30");
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
    }
}

// The rear posts come first, then the shelf with a box on it, and the front posts at last. The
// shelf is 2 mm thick and begins at 20, so the box on it stands at 22.
TEST_F(Technical, WhatLiesOnTheShelfOfARackIsMeasuredWhereItStandsHoweverTheShelfWasDrawn) {
  lookWithoutGrid(at(-40, -60), at(140, 110));
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    for (const int left : {0, 48}) block(at(left, 20), 0, at(2, 2), 50);
    (void)blockByFront({0, 2, 20}, at(50, 2), 18);
    block(at(20, 6), 22, at(12, 10), 8);
    for (const int left : {0, 48}) block(at(left, 0), 0, at(2, 2), 50);
    block(at(80, 3), 0, at(20, 15), 12);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // The box on the shelf ends at 20 + 12 = 32 and the block on the ground begins at 80, which is
    // 48. Their heights of 30 and 12 must not matter.
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {inSpace(32, 6, 30), inSpace(80, 3, 12), inSpace(50, -20, 0)}),
              "48");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

/// They lead through its corners, or stand beside it and its rails.
TEST_F(Technical, WhatLiesOnAShelfIsAsHighAsItStandsBetweenItsLegs) {
  lookWithoutGrid(at(-60, -160), at(300, 160));
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"})
    for (const auto& [aside, hasRails] : {std::pair(0, false), {10, false}, {10, true}}) {
      SCOPED_TRACE(testing::Message() << name << aside << hasRails);
      use(name);
      const std::array legs{-aside, 190 + aside};
      block(at(-30, -30), -4, at(260, 160), 4);
      for (const int left : legs) block(at(left, 90), 0, at(10, 10), 80);
      if (hasRails)
        for (const int deep : {92, 3}) block(at(0, deep), 10, at(200, 5), 5);
      block({}, 15, at(200, 100), 3);
      block(at(60, 30), 18, at(40, 30), 20);
      for (const int left : legs) block(at(left, 0), 0, at(10, 10), 80);
      ASSERT_TRUE(program.command(cmd::planeXY));
      // The shelf begins at 15 and is 3 thick, and the box on it is 20 high, which makes 38 from
      // the foot of the leg. The legs reach up to 80 and are no measure for it.
      EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                         {inSpace(-aside, 0, 0), inSpace(60, 30, 38), inSpace(-20, 0, 20)}),
                "38");
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
    }
}

// The box covers 13 to 33 in depth, and the wall begins at 40, so there is a gap behind it. The
// floor plate ends at 4 and the shelf begins at 45, hence 41, also from the foot of the box.
TEST_F(Technical, AShelfIsAsHighAboveABoxThatStandsBelowItWithoutReachingTheirRearWall) {
  lookWithoutGrid(at(-40, -100), at(150, 130));
  blockByFront({0, 40, 0}, at(90, 100), 4);
  block({}, 0, at(90, 40), 4);
  block(at(12, 13), 4, at(25, 20), 21);
  block({}, 45, at(90, 40), 3);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(37, 13, 4), inSpace(90, 0, 45), inSpace(110, 0, 20)}),
            "41");
}

// The sign is 15 high and begins at 28, so it ends at 43, above the posts of 40. It is fixed to
// their front: it is 2 mm thick from 18 to 20, and the posts begin at 20.
TEST_F(Technical, ASignThatReachesAboveItsPostIsMeasuredWhereItHangs) {
  lookWithoutGrid(at(-60, -60), at(140, 140));
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"})
    for (const bool hasTwoPosts : {false, true}) {
      SCOPED_TRACE(testing::Message() << name << hasTwoPosts);
      use(name);
      drawFace(cmd::planeXZ, {-30, -40, 0}, at(110, 100));
      for (const int left : {0, 20})
        if (left == 0 || hasTwoPosts) block(at(left, 20), 0, at(3, 3), 40);
      (void)blockByFront({-5, 18, 28}, at(30, 15), 2);
      block(at(50, 5), 0, at(15, 10), 13);
      const Point sign = inSpace(25, 18, 43);
      ASSERT_TRUE(program.command(cmd::planeXZ));
      // The sign ends at -5 + 30 = 25 and the block begins at 50. Just one post is behind the sign
      // in half of the runs, so its right end may have nothing behind it.
      EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                         {sign, inSpace(50, 5, 13), inSpace(40, -30, 0)}),
                "25");
      ASSERT_TRUE(program.command(cmd::planeXY));
      EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                         {inSpace(80, -40, 0), sign, inSpace(95, -40, 20)}),
                "43");
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
    }
}

// The rail is 3 mm thick and lies before the posts, from -3 to 0, at a height of 50. It ends at 7
// + 100 = 107, beyond the last post at 100, and its top is at 58.
TEST_F(Technical, ARailIsAsHighAsItTouchesItsPostsAlsoWhereBothEndsAreSeenInLineLowerDown) {
  lookWithoutGrid(at(-100, -100), at(200, 130));
  block(at(-30, -30), -4, at(160, 60), 4);
  for (const int left : {0, 90}) block(at(left, 0), 0, at(10, 10), 80);
  block(at(7, -3), 50, at(100, 3), 8);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(100, 0, 0), inSpace(107, -3, 58), inSpace(120, 0, 20)}),
            "58");
}

// The beam lies on two posts and covers the heights from 30 to 35. The sign reaches from 25 to 33
// and touches the front of the beam at a depth of 20, so its lower edge hangs free at 25.
TEST_F(Technical, ASignThatHangsBelowItsBeamIsMeasuredThere) {
  lookWithoutGrid(at(-60, -60), at(140, 140));
  drawFace(cmd::planeXZ, {-40, -40, 0}, at(100, 100));
  for (const int left : {-30, 27}) block(at(left, 20), 0, at(3, 3), 30);
  block(at(-32, 20), 30, at(64, 3), 5);
  (void)blockByFront({-10, 18, 25}, at(23, 8), 2);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(60, -40, 0), inSpace(13, 18, 25), inSpace(75, -40, 20)}),
            "25");
}

TEST_F(Technical, ARoofAndTheChimneyOnItsSlopeAreMeasuredWhereTheyStand) {
  lookWithoutGrid(at(-80, -40), at(120, 120));
  struct Case {
    /// At 45 degrees one slope is seen from its edge.
    int rise;
    /// How thick the covering of the roof is, if it has one.
    int cover;
    /// Where the chimney begins.
    int left;
  };
  for (const auto& [rise, cover, left] : {Case{15, 4, 40}, Case{30, 4, 40}, Case{20, 0, 15}}) {
    SCOPED_TRACE(testing::Message() << rise << ' ' << cover << ' ' << left);
    // Gives the height of the roof at a width: 30 at the walls and the rise added at the middle of
    // 30. Outside the walls it goes on falling, so with a rise of 15 it is 27 at 66. The division
    // is one of whole numbers, and the cases are chosen such that nothing remains.
    const auto slope = [&](int x) { return 30 + (30 - std::abs(x - 30)) * rise / 30; };
    // An outline drawn by its front starts at a depth of 0, so the body is moved afterwards to
    // where it belongs. The covering goes 5 mm forwards this way and the chimney 20 mm to the
    // back.
    const auto drawDeeper = [&](std::initializer_list<Point> outline, double from, double depth) {
      drawByFront(outline, depth);
      ASSERT_TRUE(LogDistortMove(program.document(), inSpace(0, from, 0)));
    };
    const int ridge = slope(30), eaves = slope(66), right = left + 6;
    drawDeeper({at(0, 0), at(60, 0), at(60, 30), at(30, ridge), at(0, 30)}, 0, 80);
    if (cover > 0)
      drawDeeper({at(66, eaves), at(30, ridge), at(-6, eaves), at(-6, eaves + cover),
                  at(30, ridge + cover), at(66, eaves + cover)},
                 -5, 90);
    // The lower edge of the chimney follows the slope. With a rise of 15 and a cover of 4 it
    // begins at 40 + 4 on its left and at 37 + 4 on its right, and its top is level at 80.
    drawDeeper({at(left, slope(left) + cover), at(right, slope(right) + cover), at(right, 80),
                at(left, 80)},
               20, 8);
    const Point foot = inSpace(60, 0, 0), chimney = inSpace(right, 20, 80),
                top = inSpace(30, cover > 0 ? -5 : 0, ridge + cover);
    ASSERT_TRUE(program.command(cmd::planeXY));
    // The ridge is 30 plus the rise plus the covering: 49, 64 and 50 in the three cases. The
    // chimney ends at 80 in all of them, and on the ground it is 20 behind the front of the house.
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {foot, top, inSpace(90, 0, 20)}),
              std::to_string(ridge + cover));
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {foot, chimney, inSpace(90, 0, 20)}), "80");
    ASSERT_TRUE(program.command(cmd::planeXZ));
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {foot, chimney, inSpace(90, 0, 0)}), "20");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// The house has its gable on the side plane, with the ridge at 35 and a height of 50. The slope
// rises 20 over 35, which is 4 for each 7 mm, and all places on the roof keep to that: 26 at -7,
// 34 at 7, 38 at 14, 42 at 21.
TEST_F(Technical, SolarPanelsAndTheCoveringOfARoofThatJutsOutAreMeasuredOnItsSlope) {
  lookWithoutGrid(at(-150, -80), at(150, 120));
  for (const char* name : {"Isometric", "Dimetric"}) {
    SCOPED_TRACE(name);
    use(name);
    drawByCorners({inSpace(0, 0, 0), inSpace(0, 70, 0), inSpace(0, 70, 30), inSpace(0, 35, 50),
                   inSpace(0, 0, 30)});
    pullUp(inSpace(100, 0, 0));
    const Point eaves = inSpace(105, -7, 26), ridge = inSpace(105, 35, 50);
    drawByCorners({inSpace(-5, -7, 26), eaves, ridge, inSpace(-5, 35, 50)});
    const Point panel = inSpace(90, 7, 34);
    drawByCorners({inSpace(70, 7, 34), panel, inSpace(90, 21, 42), inSpace(70, 21, 42)});
    const Point chimney = inSpace(60, 14, 62);
    drawByCorners({inSpace(60, 14, 38), inSpace(60, 21, 42), inSpace(60, 21, 62), chimney});
    // The chimney is drawn by its right side and led back by 8 mm along the width, so the clicked
    // corner at 60 is on the drawn face.
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = inSpace(-8, 0, 0)};
    ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
    const Point foot = inSpace(100, 0, 0), words = inSpace(120, -20, 0);
    // The heights are taken on the front and on the side, both of which show them. Each of the
    // four ends lies on another depth, and the start is the same foot of the house.
    for (const UINT plane : {cmd::planeXY, cmd::planeZY}) {
      ASSERT_TRUE(program.command(plane));
      EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {foot, eaves, words}), "26");
      EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {foot, ridge, words}), "50");
      EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {foot, panel, words}), "34");
      EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {foot, chimney, words}), "62");
    }
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // On the ground the panel is 105 - 90 = 15 from the end of the covering and 7 + 7 = 14 behind
    // its eaves.
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, {}, {eaves, panel, words}), "15");
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {eaves, panel, words}), "14");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ARoofLeansOnTheWallsOfAPlainBlockAndAChimneyStandsThereWithItsLowestEdge) {
  lookWithoutGrid(at(-150, -80), at(150, 120));
  for (const char* name : {"Isometric", "Dimetric"}) {
    SCOPED_TRACE(name);
    use(name);
    for (const bool hasGable : {false, true}) {
      SCOPED_TRACE(hasGable);
      const Point foot = inSpace(100, 0, 0), words = inSpace(120, -20, 0);
      // Checks one place by its height on both upright planes and by its depth on the ground.
      // Height and depth together leave no room for a wrong place that happens to be seen at the
      // same spot.
      const auto expectPlace = [&](Point place, const char* height, const char* depth) {
        for (const UINT plane : {cmd::planeXY, cmd::planeZY}) {
          ASSERT_TRUE(program.command(plane));
          EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {foot, place, words}), height);
        }
        ASSERT_TRUE(program.command(cmd::planeXZ));
        EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {foot, place, words}), depth);
      };
      if (hasGable) {
        drawByCorners({inSpace(0, 0, 0), inSpace(0, 70, 0), inSpace(0, 70, 30), inSpace(0, 35, 50),
                       inSpace(0, 0, 30)});
        pullUp(inSpace(100, 0, 0));
      } else {
        (void)block({}, 0, at(100, 70), 30);
        // Without a gable nothing but the walls of 30 carries the roof. Its halves are sheets that
        // meet at the ridge, 35 deep and 50 high, and their eaves reach 7 mm beyond the walls at a
        // height of 26.
        const Point ridge = inSpace(105, 35, 50), eaves = inSpace(105, 77, 26);
        drawByCorners({inSpace(-5, 35, 50), ridge, eaves, inSpace(-5, 77, 26)});
        drawByCorners({inSpace(-5, -7, 26), inSpace(105, -7, 26), ridge, inSpace(-5, 35, 50)});
        expectPlace(ridge, "50", "35");
        expectPlace(eaves, "26", "77");
        const Point panel = inSpace(90, 7, 34);
        drawByCorners({inSpace(70, 7, 34), panel, inSpace(90, 21, 42), inSpace(70, 21, 42)});
        expectPlace(panel, "34", "7");
      }
      (void)block(at(50, 14), 38, at(8, 7), 32);
      // The chimney begins at 38, which is the height of the slope at its front edge, 14 deep. At
      // its rear the roof is already at 42. It ends at 38 + 32 = 70.
      expectPlace(inSpace(58, 14, 70), "70", "14");
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
    }
  }
}

// The sheet is parallel to the slope of the house but hovers 10 or 40 mm above it. The figure must
// contain that gap, so 60 and 90 instead of the 50 of the ridge below.
TEST_F(Technical, ARoofThatWasLiftedOffItsHouseDoesNotLieOnTheSlopeBelowIt) {
  lookWithoutGrid(at(-150, -80), at(150, 180));
  drawByCorners({inSpace(0, 0, 0), inSpace(0, 70, 0), inSpace(0, 70, 30), inSpace(0, 35, 50),
                 inSpace(0, 0, 30)});
  pullUp(inSpace(100, 0, 0));
  for (const int lifted : {10, 40}) {
    const Point ridge = inSpace(100, 35, 50 + lifted);
    drawByCorners({inSpace(0, 0, 30 + lifted), inSpace(100, 0, 30 + lifted), ridge,
                   inSpace(0, 35, 50 + lifted)});
    ASSERT_TRUE(program.command(cmd::planeZY));
    EXPECT_EQ(
        measured(cmd::verticalDimensionTool, {}, {inSpace(100, 0, 0), ridge, inSpace(120, -20, 0)}),
        std::to_string(50 + lifted));
  }
  ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  // The same once more with a house that has its gable on the front. The sheet is 10 above its
  // right slope, from 40 at the eaves to 60 at the ridge.
  drawByFront({at(0, 0), at(70, 0), at(70, 30), at(35, 50), at(0, 30)}, 100);
  const Point ridge = inSpace(35, 0, 60);
  drawByCorners({inSpace(70, 0, 40), inSpace(70, 100, 40), inSpace(35, 100, 60), ridge});
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {inSpace(0, 0, 0), ridge, inSpace(-20, 0, 0)}),
            "60");
}

// The lawn is a sheet, once a rectangle and once an outline with a slanting side. It has no
// thickness and no height to tell the ground, yet the blocks on it have to be seen to stand on one
// level.
TEST_F(Technical, HeightsAreTrueAlsoBetweenThingsOnALawnWithoutAnyThickness) {
  lookWithoutGrid(at(-80, -80), at(120, 120));
  for (const bool isAskew : {false, true}) {
    SCOPED_TRACE(isAskew);
    if (isAskew)
      drawByCorners({inSpace(-20, -20, 0), inSpace(100, -20, 0), inSpace(120, 10, 0),
                     inSpace(120, 80, 0), inSpace(-20, 80, 0)});
    else
      drawFace(cmd::planeXZ, {-20, -20, 0}, at(140, 100));
    block(at(0, 30), 0, at(50, 40), 35);
    block(at(62, 5), 0, at(30, 40), 22);
    ASSERT_TRUE(program.command(cmd::planeXY));
    const auto heightTo = [&](Point from) {
      return measured(cmd::verticalDimensionTool, {},
                      {from, inSpace(50, 30, 35), inSpace(55, 0, 0)});
    };
    // The tops are at 35 and 22, which are 13 apart. From the corner of the lawn the full height
    // of 35 counts.
    EXPECT_EQ(heightTo(inSpace(62, 5, 22)), "13");
    EXPECT_EQ(heightTo(inSpace(-20, -20, 0)), "35");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, HeightsAreTrueOnABoardAlsoOfPlugsThatJutOutAndOfAChipOnAPrintedArea) {
  lookWithoutGrid(at(-80, -80), at(120, 120));
  for (const char* name : {"Isometric", "Dimetric"}) {
    SCOPED_TRACE(name);
    use(name);
    (void)block({}, 0, at(100, 70), 2);
    // Puts a block on the board, whose top is at 2, or on something that is already as high as the
    // last argument. The height is that of the top above the board, so the block itself is thinner
    // by what carries it.
    const auto expectHeight = [&](Point corner, Point size, int height, int carrier = 0) {
      (void)block(corner, 2 + carrier, size, height - carrier);
      ASSERT_TRUE(program.command(cmd::planeXY));
      const Point top = inSpace(double(corner.x + size.x) / mm, double(corner.y) / mm, 2 + height);
      EXPECT_EQ(
          measured(cmd::verticalDimensionTool, {}, {inSpace(100, 0, 2), top, inSpace(115, 0, 2)}),
          std::to_string(height));
    };
    // Each of these jut out over another edge of the board by 2 mm, as 58 + 14 = 72 does over the
    // depth of 70 and 86 + 16 = 102 over the width of 100. Their lower corners there are beside
    // the board, not on it.
    for (const Point corner : {at(40, 58), at(-2, 30), at(86, 30), at(40, -2)})
      expectHeight(corner, at(16, 14), 7);
    drawFace(cmd::planeXZ, {50, 24, 2}, at(24, 22));
    // The first one stands on the printed area, a sheet without thickness. The second one stands
    // on the first: it begins at 2 + 3 and ends at 2 + 8, so 8 is expected.
    expectHeight(at(55, 28), at(10, 10), 3);
    expectHeight(at(57, 30), at(6, 6), 8, 3);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, AColumnStandsOnItsBasePlateAndNotOnTheBoltsThatWereDrawnBefore) {
  lookWithoutGrid(at(-60, -60), at(60, 60));
  for (const char* name : {"Isometric", "Cabinet"})
    // Seen to cover a part of the bolt before its corner, or all of that but its foot.
    for (const int height : {2, 3}) {
      SCOPED_TRACE(testing::Message() << name << height);
      use(name);
      (void)block({}, 0, at(20, 20), 1);
      // The bolts are made of two columns each, a washer of 1 mm and the rest on it. They are
      // drawn before the post and stand around it, so it covers some of them on the page.
      for (const auto& [right, back] :
           {std::pair(15.5, 16.5), {3.5, 16.5}, {3.5, 4.5}, {15.5, 4.5}}) {
        column({right, back, 1}, 1, 1);
        column({right, back, 2}, 1, height - 1);
      }
      (void)block(at(6, 6), 1, at(8, 8), 30);
      const Point corner = inSpace(0, 0, 1), top = inSpace(6, 6, 31), words = inSpace(-9, -9, 1);
      ASSERT_TRUE(program.command(cmd::planeXZ));
      // The post begins at 6 on a plate whose corner is at 0, and it is 30 high from the top of
      // the plate at 1 to 31. Taken as standing on a bolt it would give other figures.
      EXPECT_EQ(measured(cmd::horizontalDimensionTool, {}, {corner, top, words}), "6");
      ASSERT_TRUE(program.command(cmd::planeXY));
      EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {corner, top, words}), "30");
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
    }
}

// The offsets are chosen such that two separate corners are seen along one axis of the projection.
// A line like that looks like an edge, though the two belong to different blocks, and the
// difference of their heights is what counts.
TEST_F(Technical, HeightsAreTrueAlsoOfNothingAndBetweenPartsThatHappenToBeSeenAlongAnAxis) {
  lookWithoutGrid(at(-80, -80), at(120, 120));
  struct Case {
    const char* projection;
    /// From the right front corner on the top of one part to that of another one behind it.
    int right, back, up;
  };
  // Along the width, right above each other, along the depth, and equally high.
  for (const auto& [projection, right, back, up] : {Case{"Isometric", 24, 12, -12},
                                                    {"Isometric", -24, 24, 6},
                                                    {"Cabinet", 6, 18, 6},
                                                    {"Isometric", 30, 25, 0},
                                                    {"Cabinet", 30, 25, 0}}) {
    SCOPED_TRACE(testing::Message() << projection << " " << right << " " << back);
    use(projection);
    (void)block({}, 0, at(100, 100), 2);
    (void)block(at(30 + right, 40 + back), 2, at(10, 10), 14 + up);
    (void)block(at(30, 40), 2, at(10, 10), 14);
    ASSERT_TRUE(program.command(cmd::planeXY));
    // The figure is the difference without its sign, so the lower block gives 12, and two of equal
    // height give 0.
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(40, 40, 16), inSpace(40 + right, 40 + back, 16 + up),
                        inSpace(115, 0, 2)}),
              std::to_string(std::abs(up)));
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ABlockDrawnLastIsAsHighAsItStandsAlsoSeenRightAboveTheCornerOfAnotherOne) {
  lookWithoutGrid(at(-80, -80), at(120, 120));
  // On a step and as large as the other one, and on the ground beside that.
  for (const auto& [corner, foot, size, thickness] :
       {std::tuple(at(6, 64), 8, at(10, 10), 14), {at(16, 64), 2, at(10, 12), 20}}) {
    (void)block({}, 0, at(100, 100), 2);
    (void)block(at(30, 40), 2, at(10, 10), 14);
    if (foot > 2) (void)block(corner, 2, at(20, 20), foot - 2);
    (void)block(corner, foot, size, thickness);
    ASSERT_TRUE(program.command(cmd::planeXY));
    // The first block ends at 2 + 14 = 16 and the other one at 22, so the figure is 6 in both
    // variants, however large the step on the page looks.
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(40, 40, 16), inSpace(16, 64, 22), inSpace(115, 0, 2)}),
              "6")
        << foot;
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// The small block begins 12 to the right and 7 to the back on the plate. The end is clicked on its
// top, 6 above that, and must still give the 12 across.
TEST_F(Technical, ABlockOnAnotherOneIsMeasuredFromItsSideAlsoWhereBothAreSeenInARow) {
  lookWithoutGrid(at(-90, -90), at(150, 130));
  (void)block({}, 0, at(40, 40), 10);
  (void)block(at(12, 7), 10, at(10, 10), 6);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(0, 0, 10), inSpace(12, 7, 16), inSpace(0, 0, 50)}),
            "12");
}

// The tower is 60 high and carries the lamp, which ends at 80. The block of 30 stands before it
// and was drawn after the tower, but before the lamp. From its top to that of the lamp it is 50.
TEST_F(Technical, ALampIsAsHighAsItsTowerCarriesItAboveALowerBlockThatWasDrawnBefore) {
  lookWithoutGrid(at(-80, -80), at(150, 150));
  block(at(-20, -20), -4, at(200, 100), 4);
  block(at(0, 40), 0, at(20, 20), 60);
  block(at(40, 0), 0, at(50, 30), 30);
  block(at(4, 44), 60, at(10, 10), 20);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(90, 0, 30), inSpace(4, 44, 80), inSpace(110, 0, 20)}),
            "50");
}

// The cover hovers at 35 above a housing whose top is at 15, and their right front corners are
// both at 80, 10. The 20 between them must be taken there and not down to the base.
TEST_F(Technical, ACoverThatHoversAboveTheCornerOfItsHousingIsMeasuredThere) {
  lookWithoutGrid(at(-80, -80), at(120, 120));
  (void)block({}, 0, at(100, 80), 5);
  (void)block(at(50, 10), 5, at(30, 20), 10);
  (void)block(at(65, 10), 35, at(15, 10), 6);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(80, 10, 15), inSpace(80, 10, 35), inSpace(115, 0, 2)}),
            "20");
}

// Both ends are on one upright edge, so on the ground they have no distance at all. Both tools
// therefore give the height of 25 + 10 = 35, although neither of them has an upright axis on this
// plane.
TEST_F(Technical, AStackIsAsHighAsItIsAlsoWhileItsTopPlaneIsInUse) {
  lookWithoutGrid(at(-90, -90), at(150, 130));
  block(at(-30, -30), -4, at(100, 90), 4);
  block({}, 0, at(40, 30), 25);
  block({}, 25, at(40, 30), 10);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  for (const UINT tool : {cmd::horizontalDimensionTool, cmd::verticalDimensionTool})
    EXPECT_EQ(measured(tool, {}, {inSpace(0, 0, 0), inSpace(0, 0, 35), inSpace(-15, 0, 5)}), "35");
}

TEST_F(Technical, HeightsAreTrueOfWhatStandsOnSeveralThingsThatJutOut) {
  lookWithoutGrid(at(-60, -60), at(120, 100));
  const auto height = [&](Point low, Point high) {
    EXPECT_TRUE(program.command(cmd::planeXY));
    return measured(cmd::verticalDimensionTool, {}, {low, high, inSpace(-20, 0, 20)});
  };
  // A machine on its feet.
  for (const Point foot : {at(-4, 32), at(52, 32), at(-4, -4), at(52, -4)})
    block(foot, 0, at(12, 12), 4);
  // The machine reaches from 0 to 60 and its feet from -4 to 64, so these jut out on all sides.
  // Its top is at 4 + 36 = 40 above the ground on which the feet stand.
  block({}, 4, at(60, 40), 36);
  EXPECT_EQ(height(inSpace(52, -4, 0), inSpace(0, 0, 40)), "40");
  ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  // Bricks.
  for (const int x : {0, 25}) block(at(x, 0), 0, at(24, 12), 7);
  // The upper brick lies across the gap between the two lower ones, which end at 24 and begin at
  // 25. Two rows of 7 make 14.
  block(at(12, 0), 7, at(24, 12), 7);
  EXPECT_EQ(height(inSpace(49, 0, 0), inSpace(12, 12, 14)), "14");
  ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  // A motor that ends amid its rails.
  for (const int y : {40, 0}) block(at(0, y), 0, at(100, 10), 8);
  // The motor covers 5 to 45 in depth, and the rails 0 to 10 and 40 to 50, so its edges end in the
  // middle of both. It is 25 high on rails of 8, which makes 33.
  block(at(20, 5), 8, at(40, 40), 25);
  EXPECT_EQ(height(inSpace(100, 0, 0), inSpace(20, 5, 33)), "33");
}

TEST_F(Technical, ThingsAreMeasuredWhereTheyStandAlsoAtTheEndOnPartsWithoutFillAndOnRoundCorners) {
  lookWithoutGrid(at(-120, -90), at(160, 130));
  // From the edge of the floor.
  const auto across = [&](Point place) {
    EXPECT_TRUE(program.command(cmd::planeXZ));
    return measured(cmd::horizontalDimensionTool, {},
                    {inSpace(0, 0, 4), place, inSpace(10, -40, 0)});
  };
  const auto up = [&](Point place) {
    EXPECT_TRUE(program.command(cmd::planeXY));
    return measured(cmd::verticalDimensionTool, {}, {inSpace(0, 0, 4), place, inSpace(-30, 0, 10)});
  };
  // Clears the page if there is something to select, and draws a floor of 4 mm. The two helpers
  // above measure from the corner of this floor, so it has to be there before they are used.
  const auto startOnFloor = [&] {
    if (program.command(cmd::selectAllObjects)) EXPECT_TRUE(LogObjectDelete(program.document()));
    (void)block(at(0, 0), 0, at(100, 60), 4);
  };
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    // A machine of which only one foot was drawn.
    startOnFloor();
    (void)block(at(10, 10), 4, at(20, 20), 3);
    (void)block(at(10, 10), 7, at(60, 20), 40);
    // The body is carried at one end only, by a foot of 3 mm. Its other end at 10 + 60 = 70 is in
    // the air, and its top is at 47, which is 43 above the floor.
    EXPECT_EQ(across(inSpace(70, 10, 7)), "70");
    EXPECT_EQ(up(inSpace(70, 10, 47)), "43");
    // The arm of a crane, on the cap of its post, which stands on the floor or behind it.
    for (const auto& [back, ground, isByFront] :
         {std::tuple(20, 4, false), {70, 0, false}, {20, 4, true}}) {
      startOnFloor();
      (void)block(at(20, back), ground, at(10, 10), 20);
      (void)block(at(22, back + 2), ground + 20, at(6, 6), 3);
      (void)(isByFront ? blockByFront({23, back + 3., ground + 23.}, at(60, 8), 4)
                       : block(at(23, back + 3), ground + 23, at(60, 4), 8));
      // The arm begins at 23 and is 60 long, so its free end is at 83. It lies on the cap, which
      // ends 23 above the ground of the post, be that the floor or the ground behind it.
      EXPECT_EQ(across(inSpace(83, back + 3, ground + 23)), "83");
    }
    // On a frame of which all edges are seen.
    startOnFloor();
    (void)block(at(20, 20), 4, at(30, 20), 12);
    // The fill is taken away, so the frame hides nothing and its rear edges are seen as well as
    // the front ones. The block on it begins at 25, the frame itself at 20.
    ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill())));
    (void)block(at(25, 25), 16, at(10, 10), 6);
    EXPECT_EQ(across(inSpace(20, 20, 4)), "20");
    EXPECT_EQ(across(inSpace(25, 25, 22)), "25");
    // On a housing, where its round corner begins.
    startOnFloor();
    geometry::Path front;
    front.moveTo(at(20, 4));
    for (const Point corner : {at(80, 4), at(80, 34)}) front.lineTo(corner);
    // The corner is rounded with a radius of 8: from 80, 34 to 72, 42. The control places lie
    // 4.418 from the ends, which is 0.5523 of the radius, the usual value for a quarter of a
    // circle.
    front.curveTo(at(80, 38.418), at(76.418, 42), at(72, 42));
    front.lineTo(at(20, 42));
    front.close();
    const Matrix plane =
        program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
    const Point back = inSpace(0, 20, 0);
    front.transform(then(plane, Matrix::translation(back.x, back.y)));
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(front)));
    ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
    pullUp(inSpace(0, 30, 0));
    (void)block(at(64, 25), 42, at(16, 10), 8);
    // The block covers 64 to 80, while the flat top ends at 72 where the rounding begins. It still
    // stands on that top at 42 and ends at 50, which is 46 above the floor.
    EXPECT_EQ(up(inSpace(64, 25, 50)), "46");
  }
}

// On a ceiling, parts hang down, and on a wall they stick out sideways, so what carries them isn't
// below them. Each case gives the direction of the pull for the plane on which it is drawn.
TEST_F(Technical, ALampIsMeasuredOnItsCeilingFromBelowAndOnItsWallFromTheLeft) {
  lookWithoutGrid(at(-160, -130), at(200, 170));
  for (const auto& [name, plane, out] :
       {std::tuple("Isometric from below", cmd::planeXZ, std::array{0, 0, -30}),
        {"Cabinet from below left", cmd::planeXZ, {0, 0, -30}},
        {"Cabinet from the left", cmd::planeZY, {-30, 0, 0}},
        {"Isometric", cmd::planeZY, {30, 0, 0}}}) {
    SCOPED_TRACE(testing::Message() << name << plane);
    use(name);
    drawFace(plane, {0, 0, 0}, at(100, 80));
    drawFace(plane, {0, 0, 0}, at(20, 20));
    const Point way = inSpace(out[0], out[1], out[2]);
    pullUp(way);
    const Matrix face = program.view().drawingPlane();
    // The lamp is a square of 20 in the corner of the plane. Its far corner at 20 is clicked where
    // it is seen after the pull of 30, and from the edge at 100 the distance on the plane is 80.
    EXPECT_EQ(
        measured(cmd::horizontalDimensionTool, {},
                 {rounded(face.map(at(100, 80))), rounded(RealPoint(face.map(at(20, 20))) + way),
                  rounded(face.map(at(50, 110)))}),
        "80");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// Both bodies are pulled out of the same plane, by 10 and by 25, and nothing is drawn there. The
// right side of the second one is at 32 + 20 = 52 and the left side of the first at 22, so they
// are 30 apart.
TEST_F(Technical,
       ThingsPulledOutOfAWallThatNobodyDrewAreAsFarApartThoughOneSeemsToStandOnTheOther) {
  lookWithoutGrid(at(-120, -90), at(160, 130));
  drawFace(cmd::planeXY, {22, 0, 1}, at(15, 20));
  pullUp(inSpace(0, -10, 0));
  drawFace(cmd::planeXY, {32, 0, 36}, at(20, 5));
  pullUp(inSpace(0, -25, 0));
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(22, -10, 1), inSpace(52, -25, 41), inSpace(40, 0, 90)}),
            "30");
}

// The small body ends at 30 + 20 = 50 on a bar of 80, which leaves a gap of 30.
TEST_F(Technical, AGapToACubeChangesAsFarAsThatGetsWider) {
  WVGDoc& document = program.document();
  use("Isometric");
  lookWithoutGrid(at(-60, -60), at(160, 130));
  (void)block(at(0, 0), 0, at(80, 8), 20);
  const document::NodeId cube = block(at(30, 0), 20, at(20, 6), 6);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // Its front corner is seen right at the rear edge of its foot.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(80, 0, 20), inSpace(50, 6, 26), inSpace(70, 0, 50)}),
            "30");
  const document::NodeId gap = document.selection().first();
  tools::selectOnly(document, {cube});
  program.settle();
  // The width grows from 20 to 30 on both sides of the middle at 40, so the right side goes to 55
  // and the gap shrinks to 25. The end has to hold on the side of the body and not on the bar
  // below it.
  program.numberField(cmd::objectSize).change(30 * mm);
  EXPECT_EQ(figureOf(gap), "25");
}

// The right rear corner of one post is at 180, 50 and the left front corner of the other at 174,
// 0. On the front just the width counts, so the 50 mm of depth vanish and 6 is left.
TEST_F(Technical, TheRearAndTheFrontPostOfNotchedShelvesAreMeasuredAcross) {
  use("Cabinet");
  lookWithoutGrid(inSpace(120, -10, 60), inSpace(230, 40, 150));
  (void)block(at(-30, -30), -3, at(240, 120), 3);
  for (const int left : {0, 174}) (void)block(at(left, 44), 0, at(6, 6), 110);
  for (const int height : {20, 70}) (void)block(at(0, 0), height, at(180, 50), 4);
  (void)block(at(174, 0), 0, at(6, 6), 110);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(180, 50, 110), inSpace(174, 0, 110), inSpace(180, 0, 130)}),
            "6");
}

// The marked area has no fill and lies on the beam at a height of 40. It ends at 2 + 50 = 52, and
// the block begins at 80, which leaves 28.
TEST_F(Technical, AnAreaMarkedOnAPortalIsMeasuredThere) {
  lookWithoutGrid(at(-120, -90), at(160, 130));
  drawByFront(
      {at(0, 0), at(6, 0), at(6, 32), at(54, 32), at(54, 0), at(60, 0), at(60, 40), at(0, 40)}, 30);
  drawFace(cmd::planeXZ, {2, 5, 40}, at(50, 20));
  ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill())));
  (void)block(at(80, 1), 0, at(20, 20), 15);
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(80, 1, 15), inSpace(52, 5, 40), inSpace(10, -40, 0)}),
            "28");
}

TEST_F(Technical, PartsThatEndBehindTheirNeighboursAreMeasuredWholeAndNotOnlyAsFarAsTheyAreSeen) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-80, -100), at(140, 90));
  // An apron set back between two legs, and the table top that juts out over these.
  block(at(4, 6), 0, at(7, 7), 72);
  const document::NodeId apron = blockByFront({11, 8, 60}, at(98, 12), 2);
  block(at(109, 6), 0, at(7, 7), 72);
  block(at(0, 0), 72, at(120, 50), 3);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The leg is 72 high, but the table top juts out over it and hides its upper end, so the edge is
  // seen to end at 68. A click there has to mean the whole leg.
  const Point leg = inSpace(116, 6, 0), cover = inSpace(116, 6, 68);
  for (const UINT tool : {cmd::slantedDimensionTool, cmd::verticalDimensionTool})
    EXPECT_EQ(measured(tool, {}, {leg, cover, inSpace(130, 6, 30)}), "72");
  // The apron covers 11 to 109, and its right end is hidden by the leg that stands before it. It
  // is clicked where it is seen to end, at 107, and has to give 98 and not 96.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(107, 8, 60), inSpace(11, 8, 60), inSpace(60, 8, 50)}),
            "98");
  const document::NodeId length = document.selection().first();
  // Brought 30 mm to the front the apron is seen as a whole. The text stays 98, as both ends were
  // tied to it and none to the legs.
  ASSERT_TRUE(LogDistortMove({document, document.handles({apron})}, inSpace(0, -30, 0)));
  EXPECT_EQ(figureOf(length), "98");
  // What touches a side is measured there, as a rail on a leg, or a box on its board.
  ASSERT_TRUE(program.command(cmd::planeZY));
  (void)blockByFront({114, 13, 30}, at(2, 5), 30);
  // The rail ends at 116, flush with the side of the leg, and begins where that ends, 13 deep.
  // From the foot of the leg to its lower edge it is 30.
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(116, 13, 0), inSpace(116, 13, 30), inSpace(116, 25, 15)}),
            "30");
  block(at(0, -60), 0, at(50, 40), 5);
  block(at(0, -35), 5, at(20, 15), 30);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(0, -60, 5), inSpace(0, -35, 5), inSpace(-15, -50, 5)}),
            "25");
  ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  // A tenon and its rail that were pulled out of the leg.
  (void)blockByFront({27, 2, 58}, at(4, 12), 3);
  (void)blockByFront({31, 1, 56}, at(69, 16), 5);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The tenon is 4 wide, from 27 to 31. The rail begins 1 mm nearer to the viewer, so it hides the
  // last bit and the tenon is seen to end at 30. Its true width is asked for.
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(27, 2, 70), inSpace(30, 2, 70), inSpace(27, 2, 80)}),
            "4");
}

// The apron is drawn between the two legs, so one leg covers it and the other doesn't. Its lower
// edge is at 60, and from the foot of either leg the height is the same.
TEST_F(Technical, AnApronIsAsHighAboveTheFloorFromTheLegThatWasDrawnAfterItAsFromTheOther) {
  lookWithoutGrid(at(-80, -100), at(140, 90));
  block(at(4, 6), 0, at(7, 7), 72);
  (void)blockByFront({11, 8, 60}, at(98, 12), 2);
  block(at(109, 6), 0, at(7, 7), 72);
  ASSERT_TRUE(program.command(cmd::planeXY));
  for (const Point foot : {inSpace(4, 6, 0), inSpace(116, 6, 0)})
    EXPECT_EQ(
        measured(cmd::verticalDimensionTool, {}, {foot, inSpace(11, 8, 60), inSpace(-15, 6, 30)}),
        "60");
}

// The first device ends at 40 and 60 and sticks out by 12, the second one begins at 50 and 70 and
// sticks out by 20. On the wall they are 10 apart across and 10 up.
TEST_F(Technical, DevicesOnAWallAreAsFarApartAcrossAsUpHoweverFarTheyStickOut) {
  lookWithoutGrid(at(-20, -60), at(100, 100));
  drawFace(cmd::planeXY, {0, 0, 0}, at(120, 160));
  const Point corner = inSpace(40, -12, 60), next = inSpace(50, -20, 70);
  (void)blockByFront({20, -12, 20}, at(20, 40), 12);
  (void)blockByFront({50, -20, 70}, at(30, 30), 20);
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {}, {corner, next, inSpace(45, -12, 30)}), "10");
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {corner, next, inSpace(90, -12, 65)}), "10");
}

TEST_F(Technical, ADeviceIsAsHighAndWideAlsoWhereItsCornerIsSeenAtThatOfItsDuct) {
  // In isometry the corner of the device at 20, -20, 40 is seen at the same spot as the upper left
  // corner of the duct at 10, -10, 30, as both come out at 0 across and 20 up on the front.
  lookWithoutGrid(at(-40, -100), at(100, 140));
  (void)blockByFront({0, 0, 0}, at(120, 160), 2);
  (void)blockByFront({10, -10, 20}, at(100, 10), 10);
  (void)blockByFront({20, -20, 40}, at(25, 35), 20);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Point corner = inSpace(20, -20, 40);
  // The device is 25 wide and 35 high. Both dimensions share the ambiguous corner, and an end that
  // went to the duct would spoil either of them.
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(20, -20, 75), corner, inSpace(10, -20, 60)}),
            "35");
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {corner, inSpace(45, -20, 40), inSpace(30, -20, 25)}),
            "25");
}

/// Where both meet, the corner of the one that was drawn first is found, though the other is meant.
TEST_F(Technical, AWallCupboardIsAsHighFromTheCornerWhereItsWallMeetsTheFloor) {
  lookWithoutGrid(at(-60, -120), at(200, 120));
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    // The floor is a sheet that ends where the wall begins, at a depth of 0, so the clicked corner
    // at 160 belongs to both. The cupboard hangs at 60 and ends at 130, which gives 60 up and 30
    // across.
    drawFace(cmd::planeXZ, {0, -60, 0}, at(160, 60));
    (void)blockByFront({0, 0, 0}, at(160, 90), 5);
    (void)blockByFront({100, -12, 60}, at(30, 25), 12);
    ASSERT_TRUE(program.command(cmd::planeXY));
    for (const auto& [tool, figure] :
         {std::pair(cmd::verticalDimensionTool, "60"), {cmd::horizontalDimensionTool, "30"}})
      EXPECT_EQ(
          measured(tool, {}, {inSpace(160, 0, 0), inSpace(130, -12, 60), inSpace(175, 0, 30)}),
          figure);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

/// What stands on the floor stands before the wall that was drawn, too.
TEST_F(Technical, AWallCupboardIsAsHighAboveTheWorktopAlsoOnAWallWithoutAnyThickness) {
  lookWithoutGrid(at(-60, -120), at(200, 120));
  for (const char* name : {"Isometric", "Dimetric"}) {
    SCOPED_TRACE(name);
    use(name);
    (void)block(at(0, -60), -5, at(160, 60), 5);
    // The wall is a sheet without thickness. The lower cupboard touches it with its rear and
    // stands on the floor, the upper one hangs on it.
    drawFace(cmd::planeXY, {0, 0, 0}, at(160, 90));
    (void)block(at(90, -30), 0, at(50, 30), 40);
    (void)blockByFront({100, -18, 58}, at(30, 25), 18);
    ASSERT_TRUE(program.command(cmd::planeXY));
    // The worktop is 40 high and the upper cupboard begins at 58, so 18 are free between them.
    // Their fronts are at different depths, 30 and 18 before the wall.
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(140, -30, 40), inSpace(130, -18, 58), inSpace(150, -18, 50)}),
              "18");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

/// A bracket that is 36 mm deep sticks out from its wall as far.
TEST_F(Technical, WhatHangsOnAWallIsMeasuredOnTheSideAndTheTopPlaneAlsoBesideTheEndOfThat) {
  lookWithoutGrid(at(-60, -120), at(200, 120));
  for (const auto& [name, isPulledOut] : {std::pair("Isometric", false),
                                          {"Dimetric", false},
                                          {"Cabinet", false},
                                          {"Cabinet", true}}) {
    SCOPED_TRACE(testing::Message() << name << isPulledOut);
    use(name);
    drawFace(cmd::planeXY, {0, 0, 0}, at(160, 60));
    // Each bracket is given by its place on the wall and its depth. It is either drawn on the wall
    // and pulled out, or drawn by its front and led back to the wall, which fills the same space.
    for (const auto& [right, up, depth] : {std::array{74, 16, 12}, {122, 42, 36}}) {
      if (isPulledOut) {
        drawFace(cmd::planeXY, {double(right), 0, double(up)}, at(8, 4));
        pullUp(inSpace(0, -depth, 0));
      } else {
        (void)blockByFront({double(right), -double(depth), double(up)}, at(8, 4), depth);
      }
    }
    const Point corner = inSpace(130, -36, 42);
    // On the side plane the depth of 36 and the height of 42 count, which give 55.32 askew. On the
    // ground the horizontal way is that across the wall, 160 - 130 = 30.
    for (const auto& [plane, tool, figure] :
         {std::tuple(cmd::planeZY, cmd::horizontalDimensionTool, "36"),
          {cmd::planeZY, cmd::verticalDimensionTool, "42"},
          {cmd::planeZY, cmd::slantedDimensionTool, "55.32"},
          {cmd::planeXZ, cmd::horizontalDimensionTool, "30"}}) {
      ASSERT_TRUE(program.command(plane));
      EXPECT_EQ(measured(tool, {}, {inSpace(160, 0, 0), corner, inSpace(175, 0, -20)}), figure);
    }
    // In cabinet projection only who measures from it, or has pulled them out of it, tells that it
    // is no coloured ground.
    if (name != std::string("Cabinet") || isPulledOut)
      EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                         {inSpace(82, -12, 20), corner, inSpace(100, 0, -20)}),
                "48");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// The arm lies on a mast that ends at 8 + 120 = 128. It begins in the middle of the mast and
// reaches far beyond it, and with a depth of 10 the mast is also seen before and behind it. Its
// top is at 143, so 135 above the base.
TEST_F(Technical, AnArmIsAsHighAsTheMastOnWhichItLiesAlsoWhereThatJutsOutBehindIt) {
  lookWithoutGrid(at(-20, -120), at(220, 200));
  for (const char* name : {"Isometric", "Cabinet"})
    // As deep as the mast, and less deep.
    for (const int depth : {20, 10}) {
      SCOPED_TRACE(testing::Message() << name << " " << depth);
      use(name);
      (void)block({}, 0, at(180, 100), 8);
      (void)block(at(10, 40), 8, at(30, 20), 120);
      (void)block(at(15, 50 - depth / 2), 128, at(130, depth), 15);
      ASSERT_TRUE(program.command(cmd::planeXY));
      EXPECT_EQ(
          measured(cmd::verticalDimensionTool, {},
                   {inSpace(180, 0, 8), inSpace(145, 50 - depth / 2, 143), inSpace(190, 0, 60)}),
          "135");
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::deleteSelection));
    }
}

TEST_F(Technical, WhatJutsOutByMoreThanHalfOverItsTableIsMeasuredWhereItLies) {
  lookWithoutGrid(at(-160, -160), at(260, 200));
  for (const char* name : {"Isometric", "Cabinet"})
    for (const auto& [corner, size] : {std::pair(at(70, 25), at(100, 10)),
                                       {at(-70, 25), at(100, 10)},
                                       {at(45, 45), at(10, 90)},
                                       {at(45, -15), at(10, 20)}}) {
      SCOPED_TRACE(testing::Message() << name << corner.x / mm);
      use(name);
      (void)block(at(-100, -100), -3, at(320, 260), 3);
      (void)block({}, 0, at(100, 60), 60);
      (void)block(corner, 60, size, 12);
      ASSERT_TRUE(program.command(cmd::planeXY));
      // The floor ends at -100 + 320 = 220, from where the distance is taken. For the first one,
      // which ends at 170, that is 50, and the height is 60 + 12 = 72 for all of them.
      const int right = (corner.x + size.x) / mm;
      for (const auto& [tool, figure] :
           {std::pair(cmd::verticalDimensionTool, 72), {cmd::horizontalDimensionTool, 220 - right}})
        EXPECT_EQ(measured(tool, {},
                           {inSpace(220, -100, 0), inSpace(right, double(corner.y) / mm, 72),
                            inSpace(230, -100, 20)}),
                  std::to_string(figure));
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
    }
}

// The cube ends at 40 on a board that ends at 120, so it is 80. One end is at its top, 30 high,
// and the other at the foot of the board.
TEST_F(Technical, ACubeOnABoardIsAsFarFromTheFootOfThatWhenItGetsWiderOrAllIsMirrored) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-40, -100), at(120, 60));
  (void)block({}, 0, at(120, 60), 10);
  // In isometry its nearest corner is seen before the farthest one.
  const document::NodeId cube = block(at(20, 15), 10, at(20, 20), 20);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(40, 15, 30), inSpace(120, 0, 0), inSpace(80, -30, 0)}),
            "80");
  const document::NodeId distance = document.selection().first();
  tools::selectOnly(document, {cube});
  // The width of 30 spreads around the middle at 30, so the right side goes to 45 and 75 are left.
  // After undoing this, mirroring has to give 80 again.
  program.numberField(cmd::objectSize).change(30 * mm);
  EXPECT_EQ(figureOf(distance), "75");
  ASSERT_TRUE(program.command(cmd::undo) && program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
  EXPECT_EQ(figureOf(distance), "80");
}

// Two boards of 2 mm are fixed to the front of the posts and touch neither the floor nor each
// other. The first covers 9 to 19 and the second one begins at 24, so 5 are between them, and the
// upper edge of the first is 19 above the floor.
TEST_F(Technical, ABoardThatIsFixedBeforeTwoPostsIsAsHighAsItHangsThere) {
  lookWithoutGrid(at(-40, -130), at(160, 90));
  (void)block(at(-20, -30), -2, at(200, 90), 2);
  for (const int left : {10, 130}) (void)block(at(left, 0), 0, at(7, 7), 60);
  // As high as it and a post are thick together, it would also fit right behind them.
  (void)blockByFront({0, -2, 9}, at(147, 10), 2);
  (void)blockByFront({0, -2, 24}, at(147, 10), 2);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(147, -2, 19), inSpace(147, -2, 24), inSpace(165, 0, 30)}),
            "5");
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(180, -30, 0), inSpace(147, -2, 19), inSpace(200, 0, 20)}),
            "19");
}

// Picket and rails are 3 mm thick each, and the picket lies from 2 to 5 right before the rails,
// which begin at 5. It begins at 15 and is 90 long, so it ends at 105.
TEST_F(Technical, APicketAsThickAsItsRailsIsAsHighAsItLiesBeforeThem) {
  lookWithoutGrid(at(-90, -90), at(200, 180));
  (void)block(at(-50, -60), -3, at(240, 140), 3);
  (void)block({}, 0, at(12, 12), 116);
  for (const int up : {25, 85}) (void)blockByFront({12, 5, double(up)}, at(98, 8), 3);
  (void)blockByFront({58, 2, 15}, at(9, 90), 3);
  (void)block(at(110, 0), 0, at(12, 12), 116);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(-50, -60, 0), inSpace(58, 2, 105), inSpace(-65, -60, 60)}),
            "105");
}

// The handle covers 58 to 71 and its plate 68 to 73, so it touches that with 3 of its 13 mm and
// juts out to the left over the door. It begins at 60, as the door does at 0.
TEST_F(Technical, ADoorHandleThatJutsOutBesideItsPlateIsAsHighAsItIsFixedThere) {
  lookWithoutGrid(at(-90, -90), at(200, 180));
  (void)block(at(-60, -60), -3, at(240, 110), 3);
  (void)block(at(-60, 20), 0, at(240, 10), 150);
  (void)blockByFront({8, 16, 0}, at(70, 120), 4);
  (void)blockByFront({68, 15, 50}, at(5, 18), 1);
  (void)blockByFront({58, 12, 60}, at(13, 3), 3);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(8, 16, 0), inSpace(58, 12, 60), inSpace(0, 16, 30)}),
            "60");
}

TEST_F(Technical, ASashAroundItsPaneLiesBeforeItsFrameAndNotInTheOpeningOfThat) {
  lookWithoutGrid(at(-90, -90), at(200, 180));
  WVGDoc& document = program.document();
  // Draws a rectangle and a smaller one inside it, combines both to a frame and leads it to the
  // back. The width of the frame is taken off on both sides, hence twice in the size, and the
  // first id is kept as the second rectangle replaces the selection.
  const auto frame = [&](std::array<double, 3> corner, Point size, int wide, double depth) {
    drawFace(cmd::planeXY, corner, size);
    const document::NodeId outline = document.selection().first();
    drawFace(cmd::planeXY, {corner[0] + wide, corner[1], corner[2] + wide},
             {size.x - 2 * wide * mm, size.y - 2 * wide * mm});
    tools::selectOnly(document, {outline, document.selection().first()});
    ASSERT_TRUE(program.command(cmd::combine));
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = inSpace(0, depth, 0)};
    ASSERT_TRUE(LogExtrude(document, Each<effects::Extrusion>::alike(body)));
  };
  (void)block(at(-5, -8), -3, at(130, 24), 3);
  // The outer frame is 7 wide and lies 6 to 13 deep. The sash begins at 5, so it covers the frame
  // by 2 mm, and it ends at 6, right before it. Its upper edge is at 135, which is 5 below that of
  // the frame.
  frame({0, 6, 0}, at(120, 140), 7, 7);
  frame({5, 3, 5}, at(110, 130), 8, 3);
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(0, 6, 140), inSpace(5, 3, 135), inSpace(-15, 6, 137)}),
            "5");
}

// Nothing has a fill here, so all edges are seen and nothing is hidden. The post stands 33 mm
// before the plinth on the floor and is 60 high, the plinth 20, which makes a difference of 40.
TEST_F(Technical, APostBeforeAPlinthIsAsHighAsItStandsThereAlsoWhereNothingHasAFill) {
  lookWithoutGrid(at(-40, -100), at(140, 80));
  drawFace(cmd::planeXZ, {-10, -40, 0}, at(100, 110));
  const auto box = [&](Point corner, Point size, int height) {
    (void)standing(document::PathType::rectangle,
                   document::Recipe(document::RectangleRecipe{size.x, size.y}), corner,
                   height * mm);
  };
  box({}, at(60, 60), 20);
  // Its top is seen on that of the plinth.
  box(at(47, -33), at(15, 15), 60);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(0, 0, 20), inSpace(62, -33, 60), inSpace(72, -33, 30)}),
            "40");
}

// Both blocks are pulled sideways out of one wall by different lengths. Their upper edges are at
// 10 and at 15 + 10 = 25, so 15 is expected, although the projection makes them look as if they
// shared a ground.
TEST_F(Technical, WhatIsPulledUpFromOneWallIsMeasuredThereThoughItMaySeemToStandOnOneGround) {
  lookWithoutGrid(at(-60, -60), at(60, 60));
  for (const auto& [name, depth, back] : {std::tuple("Isometric", 15, -5), {"Dimetric", 5, -10}}) {
    SCOPED_TRACE(name);
    use(name);
    drawFace(cmd::planeZY, {0, -80, -20}, at(180, 100));
    drawFace(cmd::planeZY, {0, 0, 0}, at(10, 10));
    pullUp(inSpace(depth, 0, 0));
    drawFace(cmd::planeZY, {0, double(back), 15}, at(10, 10));
    pullUp(inSpace(15, 0, 0));
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(depth, 0, 10), inSpace(15, back, 25), inSpace(30, back, 15)}),
              "15");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::deleteSelection));
  }
}

// The bracket has an inner corner, and its front reaches to -16 on the left half only. The box
// ends right there, from -56 to -16, so it touches the front step. Had it been placed farther
// back, it would cut into the bracket.
TEST_F(Technical, ABoxBeforeABracketWithAStepLiesOnWhatItWouldOtherwiseReachInto) {
  lookWithoutGrid(at(-60, -60), at(80, 60));
  drawByCorners({inSpace(0, 0, 0), inSpace(20, 0, 0), inSpace(20, -8, 0), inSpace(10, -8, 0),
                 inSpace(10, -16, 0), inSpace(0, -16, 0)});
  pullUp(inSpace(0, 0, 24));
  (void)blockByFront({4, -56, 0}, at(40, 16), 40);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The step ends at 10 and the box at 4 + 40 = 44, which gives 34 across, though one end is 24
  // high and the other 16.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(10, -16, 24), inSpace(44, -16, 16), inSpace(30, -16, 40)}),
            "34");
}

TEST_F(Technical,
       AMotorDrawnByItsFrontIsAsFarFromItsRailOnTheGroundWhenItGetsWiderOrAllIsMirrored) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-40, -100), at(120, 60));
  // The two rails are 5 high and begin at 10 and 45. The motor lies across them from 10 to 50,
  // drawn by its front, 10 mm behind the ends of the rails.
  for (const int left : {10, 45}) (void)blockByFront({double(left), 0, 0}, at(10, 5), 80);
  const document::NodeId motor = blockByFront({10, 10, 5}, at(40, 20), 30);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // As far to the left as to the back: on the front that looks like a height.
  ASSERT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(20, 0, 5), inSpace(10, 10, 25), inSpace(0, -10, 5)}),
            "14.14");
  const document::NodeId distance = document.selection().first();
  tools::selectOnly(document, {motor});
  // The motor grows from 40 to 50 around its middle at 30, so its left side goes from 10 to 5. Now
  // it is 15 across and still 10 deep, and the root of 325 is 18.03.
  program.numberField(cmd::objectSize).change(50 * mm);
  EXPECT_EQ(figureOf(distance), "18.03");
  ASSERT_TRUE(program.command(cmd::undo) && program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
  EXPECT_EQ(figureOf(distance), "14.14");
}

/// The window has no upright side, and the tag on the roof a single one along each axis.
TEST_F(Technical, FreeLinesAreMeasuredOnTheFaceOfTheCarThatHoldsThem) {
  // The window is on the side of the body, and the tag on its roof at 60. Neither has edges that
  // tell its plane for sure, so this has to come from the faces on which they lie.
  lookWithoutGrid(at(-60, -160), at(260, 200));
  (void)block(at(-20, -60), -5, at(220, 160), 5);
  (void)block(at(0, 0), 0, at(150, 60), 60);
  (void)block(at(40, 20), 60, at(50, 30), 15);
  drawByCorners({inSpace(20, 0, 30), inSpace(90, 0, 30), inSpace(80, 0, 50), inSpace(30, 0, 50)});
  drawByCorners(
      {inSpace(100, 10, 60), inSpace(130, 10, 60), inSpace(135, 20, 60), inSpace(100, 30, 60)});
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Point box = inSpace(90, 20, 60), floor = inSpace(200, -60, 0);
  // The window begins at 30 and the cabin stands on the roof at 60, which gives 30. From the upper
  // corner of the window at 80 to the end of the floor at 200 it is 120. The tag lies on the roof,
  // 60 above the floor.
  for (const auto& [tool, from, to, figure] :
       {std::tuple(cmd::verticalDimensionTool, inSpace(90, 0, 30), box, "30"),
        {cmd::horizontalDimensionTool, inSpace(80, 0, 50), floor, "120"},
        {cmd::verticalDimensionTool, inSpace(130, 10, 60), floor, "60"}})
    EXPECT_EQ(measured(tool, {}, {from, to, inSpace(60, -40, 40)}), figure);
}

// The grip is a free outline on the front of the crate and has no depth. From its left end at 20
// to the side of the crate at 60 it is 40, and mirrored together the two have to keep this.
TEST_F(Technical, AGripOfFreeLinesStaysOnItsCrateWhenBothAreMirrored) {
  lookWithoutGrid(at(-60, -160), at(260, 200));
  (void)block(at(-40, -50), -3, at(260, 160), 3);
  (void)block(at(0, 0), 0, at(60, 40), 30);
  drawByCorners({inSpace(20, 0, 18), inSpace(40, 0, 18), inSpace(40, 0, 24), inSpace(20, 0, 24)});
  ASSERT_TRUE(program.command(cmd::planeXY));
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(20, 0, 18), inSpace(60, 0, 30), inSpace(40, -40, 40)}),
            "40");
  const document::NodeId dimension = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::mirrorLeftToRight));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "40");
}

// The body of the tractor touches the wheels with its rear at a depth of 52 and begins at 14, so
// nothing is below it. It ends at 120, while the wheels end at 49 and 124, and its top is at 44.
TEST_F(Technical, ATractorHangsBetweenItsWheelsThoughItReachesFartherThanEachOfThem) {
  lookWithoutGrid(at(-60, -160), at(260, 200));
  (void)block(at(-50, -60), -3, at(300, 200), 3);
  (void)blockByFront({5, 52, 0}, at(44, 44), 14);
  (void)blockByFront({100, 52, 0}, at(24, 24), 10);
  (void)blockByFront({10, 6, 14}, at(110, 30), 46);
  ASSERT_TRUE(program.command(cmd::planeXY));
  for (const auto& [tool, figure] :
       {std::pair(cmd::verticalDimensionTool, "44"), {cmd::horizontalDimensionTool, "130"}})
    EXPECT_EQ(measured(tool, {}, {inSpace(250, -60, 0), inSpace(120, 6, 44), inSpace(200, 0, 20)}),
              figure);
}

// The sideboard begins at 8 and is 45 high, so it ends at 53. Only the two front feet are drawn,
// and from the end of the floor at 210 to its right side it is 110.
TEST_F(Technical, ASideboardStandsOnItsFrontFeetAlsoWhereItHidesTheOthers) {
  lookWithoutGrid(at(-60, -160), at(260, 200));
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    (void)block(at(-30, -60), -3, at(240, 160), 3);
    for (const int left : {15, 80}) (void)block(at(left, 0), 0, at(5, 5), 8);
    (void)blockByFront({0, 0, 8}, at(100, 45), 40);
    ASSERT_TRUE(program.command(cmd::planeXY));
    for (const auto& [tool, figure] :
         {std::pair(cmd::verticalDimensionTool, "53"), {cmd::horizontalDimensionTool, "110"}})
      EXPECT_EQ(
          measured(tool, {}, {inSpace(210, -60, 0), inSpace(100, 0, 53), inSpace(180, 0, 20)}),
          figure);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// The bolts end at 8 + 6 = 14 and the post at 8 + 50 = 58, a difference of 44. It is taken from
// the left and from the right front bolt.
TEST_F(Technical, APostIsAsMuchHigherThanEachBoltOfItsPlateAlsoSeenInLineWithThat) {
  lookWithoutGrid(at(-40, -60), at(130, 110));
  (void)block({}, 0, at(80, 80), 8);
  // In isometry the nearest one is seen right below the post.
  for (const auto& [x, y] : {std::pair(10, 70), {70, 70}, {10, 10}, {70, 10}})
    column({double(x), double(y), 8}, 5, 6);
  column({40, 40, 8}, 10, 50);
  ASSERT_TRUE(program.command(cmd::planeXY));
  for (const int x : {10, 70})
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(x, 10, 14), inSpace(40, 40, 58), inSpace(100, 0, 30)}),
              "44")
        << x;
}

TEST_F(Technical, TheLastOfAThousandSlatsIsAsFarFromABoxOnTheFloorAsItIs) {
  use("Isometric");
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // The first slat and 999 copies, each 10 mm farther to the right, fill the whole length of
  // 10000. The slat begins at 2 and is 8 wide, so the last one ends at 9992 + 8, right at the end
  // of its base.
  constexpr int copies = 999, length = (copies + 1) * 10;
  (void)block(at(-40, -200), -10, at(length + 200, 300), 10);
  (void)block(at(0, 0), 0, at(length, 10), 50);
  (void)block(at(2, 0), 50, at(8, 8), 5);
  ASSERT_TRUE(technical::moveExactly(program.document(), inSpace(10, 0, 0), copies, {}));
  (void)block(at(length + 10, -60), 0, at(20, 20), 15);
  // The box ends 30 beyond the row and its rear is at -60 + 20 = -40, while the front of the slats
  // is at 0. So it is 40 deep and 30 across.
  const Point slat = inSpace(length, 0, 55), box = inSpace(length + 30, -40, 15);
  // The two corners that are measured define the section to look at, with 20 mm around them. The
  // slat is the upper left one of both on the page.
  lookWithoutGrid({slat.x - 20 * mm, box.y - 20 * mm}, {box.x + 20 * mm, slat.y + 20 * mm});
  const Point text{box.x + 5 * mm, box.y - 5 * mm};
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {slat, box, text}), "40");
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {}, {slat, box, text}), "30");
}

TEST_F(Technical, HowHighThingsStandIsFoundOutOnceAndForgottenWithTheirDrawing) {
  (void)block(at(0, 0), 0, at(20, 20), 10);
  const document::Version version = program.document().latest();
  const Matrix floor = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  // A weak pointer watches the result without keeping it alive. Held by a shared one here, it
  // could not expire, and the end of the test would fail.
  const std::weak_ptr known = document::standingOn(version, floor);
  // A second call for the same drawing and plane has to give the very same object, which means
  // that it was kept and not worked out again.
  EXPECT_EQ(document::standingOn(program.document().version(), floor), known.lock());
  // Closing the document has to release what was found out, even though a copy of the version is
  // still held by this test. The wait below lasts at most 500 times 10 milliseconds and ends as
  // soon as the result is gone.
  program.document().OnCloseDocument();
  // It is taken apart in the background.
  for (int i = 0; i < 500 && !known.expired(); ++i)
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  EXPECT_TRUE(known.expired());
}

// The upper block is 20 wide and its top is at 40, so the width is 20. The second half compares
// the extent of the dimension in the ground plane with the one worked out without any bodies.
TEST_F(Technical, ADimensionIsAsLargeAsItIsSeenAlsoOverBodies) {
  use("Isometric");
  ASSERT_TRUE(program.command(cmd::planeXZ));
  (void)block(at(0, 0), 0, at(60, 60), 20);
  (void)block(at(10, 10), 20, at(20, 20), 20);
  lookWithoutGrid(at(-70, -70), at(70, 70));
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(10, 10, 40), inSpace(30, 10, 40), inSpace(20, -8, 20)}),
            "20");
  const document::Version& version = program.document().version();
  const std::vector dimension{program.document().selection().first()};
  const document::MeasuringGround floor(version.data().drawingProfile, EDrawingPlane::xz);
  // The box is taken twice, by the ground that knows about bodies and by the plain inverse of its
  // plane. Both have to agree, so a dimension isn't projected down to what stands below it.
  EXPECT_EQ(floor.wholeBoxOf(version, dimension),
            wholeBoxIn(floor.plane().GetInverseMatrix(), version, dimension));
}

// Here the machine is on the shared layer and its base on the layer of the page, and the machine
// is drawn first. It begins at 10, where the base ends, and from its right side at 30 to that of
// the base at 80 it is 50.
TEST_F(Technical, AMachineThatAllPagesShowStandsOnTheBaseOfThePageInUse) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-80, -60), at(140, 120));
  // The own layer is remembered before the shared one is created, so that it can be made active
  // again for the base.
  const WNodeHandle own = document.handle(document.version().data().activeLayer);
  ASSERT_TRUE(LogLayerCreate(document, {.name = "Machine", .isMaster = true}));
  (void)block(at(10, 10), 10, at(20, 20), 30);
  ASSERT_TRUE(document.SetActiveLayer(own));
  (void)block({}, 0, at(80, 40), 10);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(30, 10, 10), inSpace(80, 0, 10), inSpace(50, -25, 10)}),
            "50");
}

TEST_F(Technical, ABoxStandsOnItsTableAlsoBesideThePaper) {
  const document::Version& version = program.document().version();
  // The right edge of the paper is turned into millimetres, because the section and the blocks are
  // given in these.
  const int edge = version.pages()[0]->details->page->area().right / mm;
  lookWithoutGrid(at(edge - 40, -130), at(edge + 100, 20));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // Looks for the width in space that is seen 20 mm left of the edge of the paper. A width of 1 mm
  // is seen as less than that on the page, so the distance is divided by how much of it is seen.
  // The table of 140 then reaches far beyond the paper.
  const int left = int((edge - 20) * mm / inSpace(1, 0, 0).x);
  (void)block(at(left, 0), 0, at(140, 60), 30);
  (void)block(at(left + 100, 15), 30, at(30, 20), 25);
  // A second page is added and left again, so that the place beside the paper belongs to a
  // document with more than one page. The box ends at 100 + 30 = 130 on a table of 140, which
  // gives 10.
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  ASSERT_TRUE(program.command(cmd::previousPage));
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(left + 140, 0, 30), inSpace(left + 130, 15, 55),
                      inSpace(left + 135, -20, 30)}),
            "10");
}

// The rail is 5 high and hangs from 59 to 64, right below the shelf, whose front is at the same
// depth of 3. The one post stands far behind at 53. Both ends are clicked amid the edges of the
// rail, at 17 and 34, and the height between them is 5.
TEST_F(Technical, ARailIsAsHighAsItWasDrawnAlsoWhereItHangsUnderAShelf) {
  lookWithoutGrid(at(-60, -70), at(100, 100));
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"}) {
    use(name);
    (void)block(at(0, 53), 0, at(3, 3), 64);
    (void)blockByFront({3, 3, 59}, at(70, 5), 3);
    (void)block(at(25, 3), 64, at(24, 62), 3);
    ASSERT_TRUE(program.command(cmd::planeXY));
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(17, 3, 59), inSpace(34, 3, 64), inSpace(10, 3, 61)}),
              "5")
        << name;
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}
