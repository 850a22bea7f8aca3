// Dimensions and callouts go on with the parts that they measure.

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/MeasuringGround.h"
#include "document/MeasuringPlane.h"
#include "document/Pick.h"
#include "document/PointSharing.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "document/Within.h"
#include "document/operations/Containers.h"
#include "document/operations/Effects.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Projection.h"
#include "document/operations/Symbols.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Shaping.h"
#include "document/operations/text/TextLog.h"
#include "document/snapping/ObjectPoints.h"
#include "harness/OpenDrawing.h"
#include "harness/Unlogged.h"
#include "module/app/WVGApp.h"
#include "module/docview/PageCopy.h"
#include "module/filters/Importing.h"
#include "module/technical/PlaneTransforms.h"
#include "names/commands.h"
#include "src/technical/TechnicalDrawing.h"
#include "tools/base/Pointing.h"

using framework::NumberField;

/// Saves the drawing and opens it again. Tells what numbers these objects have now.
static std::vector<document::NodeId> reopen(RunningProgram& program,
                                            std::vector<document::NodeId> objects) {
  // Lists the numbers of everything on the pages in the order in which it is visited. The document
  // is asked for anew at each call, so the same function serves before closing and after opening.
  const auto numbers = [&] {
    std::vector<document::NodeId> all;
    document::forEachOnPages(program.document().version(),
                             [&](const document::Node& each) { all.push_back(each.id); });
    return all;
  };
  const std::vector<document::NodeId> before = numbers();
  const std::string path = program.home() / "own.plx";
  EXPECT_TRUE(program.document().DoSave(path));
  // Closed and read from the disk again, so what follows rests on what was written. Callers take
  // program.document() anew afterwards.
  program.document().OnCloseDocument();
  EXPECT_TRUE(openDrawing(program, path));
  const std::vector<document::NodeId> now = numbers();
  // Old and new numbers are paired by position: what came third before saving comes third now.
  // This needs the order of the objects to survive the file, and each object asked for must be on
  // a page.
  for (document::NodeId& each : objects)
    each = now.at(std::size_t(std::ranges::find(before, each) - before.begin()));
  return objects;
}

// The ends are upper corners of equal height, 24 mm apart across and 24 mm to the back, so the
// distance is the root of 24² + 24², or 33.94.
TEST_F(Technical, ADistanceOnTheGroundThatLooksLikeAnAxisIsTrueAlsoWhenAPartMoves) {
  lookWithoutGrid(at(-90, -90), at(150, 130));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  (void)block(at(30, 0), 0, at(10, 10), 8);
  // The second block was drawn last, but measuring changes the selection, so its number is kept
  // for the move.
  const document::NodeId other = block(at(6, 24), 0, at(10, 10), 8);
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(40, 0, 8), inSpace(16, 24, 8), inSpace(60, 0, 0)}),
            "33.94");
  const document::NodeId dimension = program.document().selection().first();
  // 5 mm farther back makes 29 mm instead of 24, while 24 mm across stay: the root of 576 + 841 is
  // 37.64. Had the distance been kept as a length along an axis, the sideways part would be lost.
  ASSERT_TRUE(
      LogDistortMove({program.document(), program.document().handles({other})}, inSpace(0, 5, 0)));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "37.64");
}

TEST_F(Technical, ADistanceOverTheGroundBetweenTwoHeightsStaysWhenEitherPartIsLifted) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -60), at(160, 130));
  (void)block(at(-20, -20), -3, at(140, 100), 3);
  const document::NodeId desk = block(at(50, 20), 0, at(30, 30), 20);
  // The lamp stands on the desk, from a height of 20 to 45. Its corner at (55, 25) lies inside the
  // desk as seen from above, so two parts come into question below that place.
  const document::NodeId lamp = block(at(55, 25), 20, at(10, 10), 25);
  const document::NodeId box = block(at(0, 0), 0, at(15, 12), 10);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix front = document.version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  // All three figures leave out the heights. From (15, 0) to (55, 25) it is the root of 40² + 25²,
  // or 47.17, from (0, 0) the root of 55² + 25², and from (15, 0) to (50, 20) the root of 35² +
  // 20².
  const Point top = inSpace(55, 25, 45);
  for (const auto& [from, to, figure] : {std::tuple(inSpace(15, 0, 10), top, "47.17"),
                                         {inSpace(0, 0, 10), top, "60.42"},
                                         {inSpace(15, 0, 10), inSpace(50, 20, 20), "40.31"}}) {
    EXPECT_EQ(measured(cmd::slantedDimensionTool, {}, {from, to, inSpace(30, -30, 0)}), figure);
    const document::NodeId dimension = document.selection().first();
    // Either the box at the start is lifted, or the desk together with the lamp. The feet stay
    // where they are on the ground in both cases, so the figure must not change.
    for (const auto& lifted : {std::vector{box}, std::vector{desk, lamp}}) {
      ASSERT_TRUE(
          LogDistortMove({document, document.handles(lifted)}, inSpace(0, 0, 12), false, front));
      EXPECT_EQ(figureOf(dimension), figure);
      // Each lift is taken back, so that the next one starts from what was measured.
      ASSERT_TRUE(program.command(cmd::undo));
    }
  }
}

TEST_F(Technical, ADistanceOverTheGroundStaysWhenABlockGetsRoundCornersAndIsLifted) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -80), at(160, 100));
  block({}, -5, at(140, 80), 5);
  // By its left side.
  drawFace(cmd::planeZY, {40, 20, 0}, at(20, 25));
  // Drawn as a face 20 deep and 25 high and pulled 40 to the right, the bench reaches from 40 to
  // 80 across and from 20 to 40 to the back.
  pullUp(inSpace(40, 0, 0));
  const document::NodeId bench = document.selection().first();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // From the front corner of the floor at (140, 0) to the upper corner of the bench at (80, 20) it
  // is the root of 60² + 20², or 63.25.
  ASSERT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(140, 0, 0), inSpace(80, 20, 25), inSpace(110, -15, 0)}),
            "63.25");
  const document::NodeId distance = document.selection().first();
  const document::Subject it(document, {document.handle(bench)});
  // Rounding takes away the very corner that was measured, so the end has to be found by where
  // that corner was.
  ASSERT_TRUE(LogFillet(it, 2 * mm));
  // The bench is lifted only after its corners are gone. A fault in either step would show in the
  // figure, which leaves the height out.
  ASSERT_TRUE(LogDistortMove(it, inSpace(0, 0, 30)));
  EXPECT_EQ(figureOf(distance), "63.25");
}

/// Their rims are clicked where these have no points.
TEST_F(Technical, BoresInTwoTopsStayAsFarApartFromRimToRimWhenAPlateIsLifted) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -60), at(160, 130));
  // Answers the plate together with its bore, since both have to be lifted as one.
  const auto plate = [&](Point corner, int height) {
    const document::NodeId made = block(corner, 0, at(40, 40), height);
    disc(EDrawingPlane::xz, inSpace(corner.x / mm + 20, corner.y / mm + 20, height), 10);
    return document.handles({made, document.selection().first()});
  };
  // The bores have their middles at (76, 62) and (20, 20), 56 across and 42 to the back, which is
  // 70 mm. Less a radius of 10 at both ends, 50 are left from rim to rim.
  const document::Nodes higher = plate(at(56, 42), 20), lower = plate({}, 10);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // The place (28, 26) lies 8 and 6 from the middle of the lower bore, so it is on the rim, as is
  // (68, 56) on the other one.
  ASSERT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(28, 26, 10), inSpace(68, 56, 20), inSpace(40, -30, 0)}),
            "50");
  const document::NodeId gap = document.selection().first();
  const Matrix front = document.version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  // The moves add up: after the second one both plates have risen by the same 25 mm, and in
  // between they differ.
  for (const document::Nodes& lifted : {higher, lower}) {
    ASSERT_TRUE(LogDistortMove({document, lifted}, inSpace(0, 0, 25), false, front));
    EXPECT_EQ(figureOf(gap), "50");
  }
}

TEST_F(Technical, AHeightOfNothingStaysThatWhenAllIsMirroredAndTurned) {
  WVGDoc& document = program.document();
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    // The view leaves room on all sides because everything is mirrored and turned below.
    lookWithoutGrid(at(-60, -120), at(220, 160));
    (void)block(at(40, 20), 0, at(40, 30), 30);
    // 20 high against 30 of the block behind it, so the height that is measured between their tops
    // is 10 at first.
    const document::NodeId lower = block({}, 0, at(40, 30), 20);
    ASSERT_TRUE(program.command(cmd::planeXY));
    ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(0, 0, 20), inSpace(80, 20, 30), inSpace(120, 0, 25)}),
              "10");
    const document::NodeId height = document.selection().first();
    tools::selectOnly(document, {lower});
    // Pulled up to 30, the lower block becomes as high as the other one. The dimension is nothing
    // then, although its ends are still far apart on the page.
    pullUp(inSpace(0, 0, 30));
    EXPECT_EQ(figureOf(height), "0");
    ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::selectAllObjects));
    // With a length of 0 the figure gives no hint of the direction in which it was measured, so
    // mirroring and turning must leave it at 0 and not take up the way between the ends.
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    EXPECT_EQ(figureOf(height), "0");
    const document::DimensionRecipe& there = *tools::dimensionOf(*document.version().find(height));
    // The words stood at 120, to the right of both ends. After mirroring they must be to the left
    // of both.
    EXPECT_LT(there.text.x, std::min(there.start.x, there.end.x)) << "its words are mirrored, too";
    program.numberField(cmd::rotationAngle).change(90);
    EXPECT_EQ(figureOf(height), "0");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

/// The edge at its foot lies behind it then.
TEST_F(Technical, APostThatWasMeasuredFromEdgeToEdgeIsAsHighAsTypedAlsoOnceItWasTurnedRound) {
  WVGDoc& document = program.document();
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    lookWithoutGrid(at(-60, -60), at(120, 120));
    // A square post, so that a turn by 180 degrees leaves it standing on the same area, with its
    // front at the back.
    const document::NodeId post = block({}, 0, at(20, 20), 60);
    ASSERT_TRUE(program.command(cmd::planeXY));
    // Both ends lie amid an edge, 5 mm from the corner, where the block has no point of its own.
    ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(5, 0, 0), inSpace(5, 0, 60), inSpace(40, 0, 30)}),
              "60");
    const document::NodeId height = document.selection().first();
    ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::selectAllObjects));
    program.numberField(cmd::rotationAngle).change(180);
    // Only the post is selected for the change of height. The dimension isn't stretched with it
    // and gets its new figure from what it holds on.
    tools::selectOnly(document, {post});
    program.settle();
    // The post is drawn by its foot, so its depth is its height. From 60 to 70 the upper end must
    // rise while the lower one, behind the post, stays.
    program.numberField(cmd::extrusionDepth).change(70 * mm);
    EXPECT_EQ(figureOf(height), "70");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

/// The edge lies behind it then.
TEST_F(Technical, ACupboardThatWasMeasuredAmidItsEdgeIsAsDeepAsTypedAlsoOnceItWasMirrored) {
  WVGDoc& document = program.document();
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    lookWithoutGrid(at(-40, -60), at(100, 120));
    // 12 wide, 16 deep and 70 high. The second end is taken at a height of 31, in the middle of
    // the rear upright edge on the right.
    const document::NodeId cupboard = block({}, 0, at(12, 16), 70);
    ASSERT_TRUE(program.command(cmd::planeZY));
    // Measured on the side, horizontal means to the back, so the different heights of 0 and 31 do
    // not count and the figure is 16.
    ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {inSpace(12, 0, 0), inSpace(12, 16, 31), inSpace(12, 6, -20)}),
              "16");
    const document::NodeId depth = document.selection().first();
    ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::selectAllObjects) &&
                program.command(cmd::mirrorLeftToRight));
    // Mirroring put the measured side to the left, where the body hides it. The cupboard alone is
    // selected now, and its dimension must find the hidden edge.
    tools::selectOnly(document, {cupboard});
    program.settle();
    // The second of the two size fields is the one for the depth on the ground. 10 mm more there
    // make 26 of the 16.
    program.numberField(cmd::objectSize, 1).change(26 * mm);
    EXPECT_EQ(figureOf(depth), "26");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

TEST_F(Technical, APlateIsAsThickAsBeforeWhenItIsTurnedAskewAndAsTypedThen) {
  WVGDoc& document = program.document();
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    lookWithoutGrid(inSpace(90, -20, -10), inSpace(150, 100, 40));
    // Its right side is 90 long and 10 high, and the pairs of ends are chosen so that both
    // dimensions run aslant over that side.
    const document::NodeId plate = block({}, 0, at(120, 90), 10);
    ASSERT_TRUE(program.command(cmd::planeZY));
    // Across its side, from corner to corner and to a place amid the lower edge.
    std::vector<document::NodeId> sizes;
    for (const int back : {90, 27}) {
      // One end is the upper front corner, the other one lies on the lower edge, once at the rear
      // corner and once 27 mm from the front. Only the height between the edges counts, 10 in both
      // cases.
      ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                         {inSpace(120, 0, 10), inSpace(120, back, 0), inSpace(120, -10, 0)}),
                "10");
      sizes.push_back(document.selection().first());
    }
    // Compares both dimensions with the same figure. One holds on a corner, the other one on a
    // mere place of the edge.
    const auto areAll = [&](const std::string& figure) {
      for (const document::NodeId each : sizes) EXPECT_EQ(figureOf(each), figure);
    };
    ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::selectAllObjects));
    // 290 degrees is no multiple of a right angle, so no side of the plate runs along an axis
    // afterwards.
    program.numberField(cmd::rotationAngle).change(290);
    areAll("10");
    tools::selectOnly(document, {plate});
    program.settle();
    // The plate gets thicker while it lies askew. Upper and lower ends must part by the 8 mm that
    // were added.
    program.numberField(cmd::extrusionDepth).change(18 * mm);
    areAll("18");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

/// A runner below the deck has a corner where the edge of that ends.
TEST_F(Technical, AHeightFromAmidTheEdgeOfADeckStaysWhenARunnerBelowGetsHigher) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-20, -100), at(220, 140));
  // The runner is 120 long and 10 high and lies under the rear of the deck, so its upper right
  // corners lie on the lower edge of the deck at (120, 80) and (120, 90).
  const document::NodeId runner = block(at(0, 80), 0, at(120, 10), 10);
  block({}, 10, at(120, 90), 3);
  block(at(2, 2), 13, at(56, 42), 36);
  ASSERT_TRUE(program.command(cmd::planeZY));
  // The lower end lies at 10, amid the edge of the deck, the upper one at 49, the top of the block
  // that stands on it. That is 39.
  ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(120, 27, 10), inSpace(58, 2, 49), inSpace(120, -20, 30)}),
            "39");
  const document::NodeId height = document.selection().first();
  tools::selectOnly(document, {runner});
  program.settle();
  // The runner grows to 18, but the deck isn't moved by that. If the end held on the runner, the
  // figure would become 31.
  program.numberField(cmd::extrusionDepth).change(18 * mm);
  EXPECT_EQ(figureOf(height), "39");
}

TEST_F(Technical, AFanOnAHousingIsAsHighAsItsMeasuredCornerWhenItIsTurnedOrPulledOff) {
  WVGDoc& document = program.document();
  const CDrawingProfile& profile = document.version().data().drawingProfile;
  lookWithoutGrid(at(-60, -60), at(120, 130));
  // Shows the given plane first, then measures upwards on it. The words go to the same place each
  // time.
  const auto height = [&](UINT plane, Point from, Point to) {
    EXPECT_TRUE(program.command(plane));
    return measured(cmd::verticalDimensionTool, {}, {from, to, inSpace(90, 0, 50)});
  };
  (void)blockByFront({}, at(60, 100), 40);
  // The fan is 40 wide and 10 high, from 20 to 60 across and from 70 to 80 up, and stands out 10
  // mm in front of the housing.
  const WNodeHandle fan = document.handle(blockByFront({20, -10, 70}, at(40, 10), 10));
  // As deep as the housing reaches the fan has another corner.
  ASSERT_EQ(height(cmd::planeZY, inSpace(60, 0, 0), inSpace(20, -10, 80)), "80");
  const document::NodeId turned = document.selection().first();
  // The handle of the fan is wrapped as a subject, so the turn and the deletion concern the fan
  // and leave the dimension alone.
  const document::Subject it(document, {fan});
  const CDrawingPlane front = profile.GetPlaneXY();
  // The middle of the fan is taken on the front itself, at 40 across and 75 up. The turn is exact
  // only about a rounded place of the page.
  const Point middle = rounded(front.GetMatrix().map(boxOnPlane(it, front).centre()));
  // Seen from that middle the measured corner lies 20 to the left and 5 up. A quarter turn brings
  // it 5 to the left and 20 down, to a height of 55.
  ASSERT_TRUE(LogDistortProjectedRotate(it, {profile, EDrawingPlane::xy}, toAngle(90), middle));
  EXPECT_EQ(figureOf(turned), "55");
  ASSERT_TRUE(LogObjectDelete(it));

  // Where it is seen in line with the depth.
  const WNodeHandle other = document.handle(blockByFront({10, -20, 80}, at(30, 20), 20));
  // The corner of the housing is at a height of 100 and that of the fan at 80, but across they are
  // 60 and 40, so the figure is 20.
  ASSERT_EQ(height(cmd::planeXY, inSpace(60, 0, 100), inSpace(40, -20, 80)), "20");
  const document::NodeId pulled = document.selection().first();
  // Pulled 6 mm to the front, the fan moves along the depth only, which a width on the front must
  // not take notice of.
  ASSERT_TRUE(LogDistortMove({document, {other}}, inSpace(0, -6, 0)));
  EXPECT_EQ(figureOf(pulled), "20");
}

TEST_F(Technical, ATurnedMachineIsAsFarFromTheNextOneWhenItsSymbolGetsWider) {
  // The same symbol is placed twice, so a change inside it reaches a place that was turned
  // meanwhile.
  WVGDoc& document = program.document();
  const Matrix floor = document.version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 20 * mm});
  ASSERT_TRUE(program.command(cmd::planeXZ));
  standing(document::PathType::rectangle, plate, at(-70, 0), 15 * mm);
  const WNodeHandle machine = *LogSymbolCreate(document, "Machine");
  // The way of 70 mm on the floor is turned into one on the page, because the duplicate is shifted
  // there. It brings the machine from -70 to 0, so its right side lies at 30.
  const RealPoint way = floor.mapVector(RealPoint(at(70, 0)));
  const WNodeHandle other =
      LogObjectDuplicateBy({document, {machine}}, Matrix::translation(way.x, way.y))->front();
  standing(document::PathType::rectangle, plate, at(60, 0), 15 * mm);
  // From 30 to the third block at 60 the gap is 30.
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, floor, {at(30, 0), at(60, 0), at(45, -12)}),
            "30");
  const document::NodeId gap = document.selection().first();
  // The corner that was measured lies behind it then.
  ASSERT_TRUE(turnOnFloor(other, 180));
  ASSERT_EQ(figureOf(gap), "60");
  // Entered through the first machine, not through the turned one that is measured.
  ASSERT_TRUE(LogInsetraStartEdit(document, machine));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  // From 30 to 44 the plate grows by 7 to each side. In the turned place the measured corner moves
  // from 0 to -7, which makes 67.
  program.numberField(cmd::objectSize).change(44 * mm);
  EXPECT_EQ(figureOf(gap), "67");
  EXPECT_TRUE(LogObjectDelete(document));
}

TEST_F(Technical, ADimensionThatIsCutAndPastedFollowsItsBlockAgainWhicheverPlaneIsInUse) {
  WVGDoc& document = program.document();
  use("Isometric");
  lookWithoutGrid(inSpace(-20, -20, -20), inSpace(120, 100, 80));
  // The plane that is shown while pasting is changed each time, the flat one included. The
  // dimension must keep the one on which it was measured.
  for (const UINT plane : {cmd::planeXZ, cmd::planeZY, cmd::flatPlane}) {
    SCOPED_TRACE(plane);
    const document::NodeId part = block({}, 0, at(60, 40), 20);
    ASSERT_EQ(measured(cmd::slantedDimensionTool, {},
                       {inSpace(0, 0, 20), inSpace(60, 0, 20), inSpace(30, -10, 20)}),
              "60");
    // Only the dimension is selected after measuring, so the block stays while its dimension is
    // taken away and loses its hold.
    ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::cut));
    ASSERT_TRUE(program.command(plane) && program.command(cmd::paste));
    // The pasted dimension is a new object, so its number is read again.
    const document::NodeId width = document.selection().first();
    EXPECT_EQ(figureOf(width), "60");
    ASSERT_TRUE(program.command(cmd::planeXZ));
    tools::selectOnly(document, {part});
    program.settle();
    // Both ends lie on corners of the upper front edge. If they hold again, the figure grows to 90
    // with the block, otherwise it stays at 60.
    program.numberField(cmd::objectSize).change(90 * mm);
    EXPECT_EQ(figureOf(width), "90");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

TEST_F(Technical, ATurnedAndScaledSymbolIsMeasuredAsBeforeWhenItIsPastedOrAnyPlaceOfItIsEdited) {
  WVGDoc& document = program.document();
  const document::Version& version = document.version();
  // Two of the cases edit the symbol without moving anything in it, to see that an edit as such
  // does no harm. Only the last one changes what is measured.
  enum What { paste, editFirst, editTurned, liftInFirst };
  // How high the post is above the other one, and how far away from that.
  using Figures = std::vector<std::string>;
  for (const auto& [profile, what, across, up, wanted] :
       {std::tuple("Isometric", paste, 1.0, 1.0, Figures{"18", "30"}),
        {"Cabinet", editTurned, 1.0, 1.0, {"18", "30"}},
        {"Isometric", liftInFirst, 1.0, 1.0, {"28", "30"}},
        {"Cabinet", liftInFirst, 1.5, 1.5, {"42", "45"}},
        {"Cabinet", paste, 1.5, 1.0, {"18", "30"}},
        {"Isometric", editFirst, 1.5, 1.0, {"18", "30"}},
        {"Isometric", editTurned, 1.0, 1.5, {"18", "45"}}}) {
    SCOPED_TRACE(testing::Message() << profile << " " << what << ", " << across << " x " << up);
    use(profile);
    lookWithoutGrid(inSpace(-20, -20, -20), inSpace(120, 100, 80));
    (void)block({}, 0, at(100, 80), 5);
    (void)block(at(60, 10), 5, at(20, 15), 12);
    (void)block(at(10, 40), 5, at(20, 20), 30);
    // The post reaches up to 35 and the other block to 17, which is 18. Across, their corners lie
    // at 30 and 60, which is 30.
    for (const auto& [plane, tool, figure] :
         {std::tuple(cmd::planeXY, cmd::verticalDimensionTool, "18"),
          {cmd::planeXZ, cmd::horizontalDimensionTool, "30"}}) {
      ASSERT_TRUE(program.command(plane));
      ASSERT_EQ(
          measured(tool, {}, {inSpace(30, 40, 35), inSpace(60, 10, 17), inSpace(45, -30, 10)}),
          figure);
    }
    ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects));
    // Both dimensions go into the symbol together with the blocks, so each of its places has a
    // pair of figures of its own.
    const WNodeHandle first = *LogSymbolCreate(document, "Unit");
    const WNodeHandle turned = *LogSymbolPlace(
        document, SymbolHelper::GetSymbolDefinitionFromSymbolInstance(first), inSpace(160, 0, 0));
    // After the quarter turn the 30 mm that were measured across run to the back. So a stretch
    // across leaves them alone, and one of 1.5 in the other way makes 45 of them.
    ASSERT_TRUE(turnOnFloor(turned, 90));
    // The stretch is on the ground. The expected figures tell that a height stays 18 when the two
    // factors differ, and grows with them when they are equal: 28 times 1.5 is 42.
    ASSERT_TRUE(LogDistortProjectedStretch(
        {document, {turned}}, version.data().drawingProfile.GetPlaneXZ(), across, up, 0));
    if (what == paste) {
      // Only the turned place is cut and pasted, the first one stays as it is.
      tools::selectOnly(document, {turned.GetStaticID()});
      ASSERT_TRUE(program.command(cmd::cut) && program.command(cmd::paste));
    } else {
      ASSERT_TRUE(LogInsetraStartEdit(document, what == editTurned ? turned : first));
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      // A black fill changes how everything looks but no place, so the figures have to come out of
      // the edit unchanged.
      ASSERT_TRUE(LogLook(document, fills::alike(fills::Fill(colour::Colour::black()))));
      if (what == liftInFirst) {
        tools::selectOnly(document, {});
        // Clicks on the front of the post, which reaches from 10 to 30 across and stands 40 to the
        // back. Lifting it by 10 makes 28 of the 18.
        hand.click(inSpace(25, 40, 25));
        ASSERT_TRUE(LogDistortMove(document, inSpace(0, 0, 10)));
      }
      ASSERT_TRUE(program.command(cmd::finishSymbol));
    }
    Figures figures;
    // Goes through the pages, where each place of the symbol shows its own words. The turned or
    // pasted one comes last, so its two figures are the last two.
    document::forEachOnPages(version, [&](const document::Node& each) {
      if (tools::dimensionOf(each)) figures.push_back(tools::wordsOf(version, each));
    });
    // The untouched place tells whether the edit reached it with the figures that belong to a
    // symbol that isn't scaled.
    EXPECT_EQ(Figures(figures.begin(), figures.end() - 2),
              Figures({what == liftInFirst ? "28" : "18", "30"}));
    EXPECT_EQ(Figures(figures.end() - 2, figures.end()), wanted);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

/// One was lifted off the plane on which the gap was measured, and then both were turned.
TEST_F(Technical, TwoTurnedPlatesAreAsFarApartOnceEachWasTakenOffItsPlane) {
  WVGDoc& document = program.document();
  const document::Version& version = document.version();
  lookWithoutGrid(at(-60, -60), at(120, 100));
  drawFace(cmd::planeXY, {0, 0, 0}, at(40, 20));
  // The number is read after each face, as each becomes the selection when it is drawn.
  const document::NodeId left = document.selection().first();
  drawFace(cmd::planeXY, {60, 0, 0}, at(40, 20));
  const document::NodeId right = document.selection().first();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // The left plate ends at 40 and the right one begins at 60. Both stand on the front, but the gap
  // between their lower corners is measured on the ground.
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(40, 0, 0), inSpace(60, 0, 0), inSpace(50, 0, -10)}),
            "20");
  const document::NodeId gap = document.selection().first();
  // Lifted by 15, one end leaves the plane of the measurement. The gap across stays 20, although
  // the ends are farther apart than that on the page.
  ASSERT_TRUE(LogDistortMove({document, document.handles({right})}, inSpace(0, 0, 15)));
  const CDrawingPlane front = version.data().drawingProfile.GetPlaneXY();
  // Both turn by 20 degrees on the front about the same point, so they stay as far apart along the
  // turned direction.
  ASSERT_TRUE(LogDistortProjectedRotate({document, document.handles({left, right})}, front,
                                        toAngle(20), {}));
  for (const document::NodeId plate : {left, right})
    ASSERT_TRUE(LogDistortUnproject({document, document.handles({plate})}, front, {}));
  EXPECT_EQ(tools::wordsOf(version, *version.find(gap)), "20");
}

TEST_F(Technical, ADimensionHeldByACloneStaysWhenOnlyTheOriginalGetsWider) {
  WVGDoc& document = program.document();
  // Without the grid the pulled end can only be drawn to the clone, so the link that is checked
  // below comes from there.
  document.GetDocPrefs()->SetSnapToGrid(false);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -50), at(100, 120)));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix top = program.view().drawingPlane();
  const document::Recipe rectangle(document::RectangleRecipe{40 * mm, 20 * mm});
  // This one is the original. The clone that is made of it later keeps a link to it, which is what
  // makes the two hard to tell apart.
  const WNodeHandle plate = filled(document::PathType::rectangle, rectangle, top);
  // One end holds the plate, and is pulled to a younger clone. The other one lies in the air.
  (void)measured(cmd::horizontalDimensionTool, top, {at(0, 0), at(90, 60), at(45, 30)});
  const document::NodeId gap = document.selection().first();
  // 10 across and 40 to the back, so the clone reaches from 10 to 50 and from 40 to 60 and does
  // not cover the original.
  const Point way = rounded(top.mapVector(RealPoint(at(10, 40))));
  const WNodeHandle clone = LogClone({document, {plate}}, way)->front();
  tools::selectOnly(document, {gap});
  ASSERT_TRUE(program.command(cmd::nodeTool));
  // Pulls the end that was on the corner of the plate to the rear right corner of the clone at
  // (50, 60).
  hand.drag({}, top.map(at(50, 60)));
  ASSERT_TRUE(program.command(cmd::pickTool));
  // Changes the width of one shape alone and answers what the gap says then.
  const auto widen = [&](const WNodeHandle& shape, int width) {
    tools::selectOnly(document, {shape.GetStaticID()});
    program.numberField(cmd::objectSize).change(width * mm);
    return figureOf(gap);
  };
  const std::string figure = widen(clone, 30);
  // Makes sure that the end really holds the clone. Otherwise the comparison below would say
  // nothing.
  ASSERT_EQ(document.version().find(gap)->details->links.to.front().node, clone.GetStaticID());
  // The original is made wider last. The gap must read the same as right after the change of the
  // clone.
  EXPECT_EQ(widen(plate, 34), figure);
}

TEST_F(Technical, APlateKeepsItsThicknessWhenAPartThatStandsFlushOnItIsLifted) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  // As long as the plate, and flush at one end.
  for (const auto& [plane, width] :
       {std::pair(EDrawingPlane::flat, 10), std::pair(EDrawingPlane::xy, 60),
        std::pair(EDrawingPlane::xy, 10), std::pair(EDrawingPlane::xz, 10)}) {
    // The same is tried on the flat page and on the faces of the projection, with the matrix as
    // the only difference between them.
    const Matrix lies = program.document().version().data().drawingProfile.matrixOf(plane);
    SCOPED_TRACE(int(plane));
    WNodeHandle post;
    // The plate comes first and the post second. Only the last handle is kept in post, which is
    // the one that is moved below.
    for (const auto& [corner, size] :
         {std::pair(at(0, 0), at(60, 10)), std::pair(at(60 - width, 10), at(width, 40))}) {
      const document::Recipe side(document::RectangleRecipe{size.x, size.y});
      const Matrix there = then(Matrix::translation(corner.x, corner.y), lies);
      (void)filled(document::PathType::rectangle, side, there);
      post = program.document().handle(program.document().selection().first());
    }
    // The upper end of the measured side, (60, 10), is a corner of the plate and of the post as
    // well. The dimension measures one side of the plate and has to hold on that with both ends.
    EXPECT_EQ(measured(cmd::slantedDimensionTool, lies, {at(60, 0), at(60, 10), at(70, 5)}), "10");
    const document::NodeId thickness = program.document().selection().first();
    // The post goes 20 mm up. If the upper end went along, the thickness would become 30.
    ASSERT_TRUE(LogDistortMove({program.document(), {post}}, lies.map(at(0, 20))));
    const document::Version& version = program.document().version();
    EXPECT_EQ(tools::wordsOf(version, *version.find(thickness)), "10");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, AStepStaysOnTheFrontWhenOneOfItsBlocksGetsWider) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  const document::Recipe block(document::RectangleRecipe{30 * mm, 30 * mm});
  // Both blocks are drawn by their tops or feet of 30 by 30 and stand side by side, 40 and 20
  // high.
  const WNodeHandle higher = standing(document::PathType::rectangle, block, {}, 40 * mm);
  standing(document::PathType::rectangle, block, at(30, 0), 20 * mm);
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  // Both ends lie at 30 across, at heights of 20 and 40, so one belongs to the lower block and the
  // other one to the higher block.
  for (const Point place : {at(30, 20), at(30, 40), at(45, 30)}) hand.click(front.map(place));
  const document::Version& version = program.document().version();
  const document::NodeId dimension = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "20");
  // The upper left front corner of the higher block stays fixed in the stretch.
  const Point corner = front.map(at(0, 40));
  const Matrix top = then(version.data().drawingProfile.matrixOf(EDrawingPlane::xz),
                          Matrix::translation(corner.x, corner.y));
  // From the page into the plane, half as wide again along its first axis, and back. The corner of
  // the higher block goes from 30 to 45 while the lower one stays, so the step runs 15 across and
  // 20 up, which is 25.
  ASSERT_TRUE(LogDistortMatrix({program.document(), {higher}},
                               then(then(top.inverted(), Matrix::scaling(1.5, 1)), top)));
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "25");
}

TEST_F(Technical, ADimensionFollowsItsBlocksAlsoWhereOneStandsBehindTheEdgeOfTheOther) {
  lookWithoutGrid(at(0, 0), at(60, 60));
  use("Cabinet");
  ASSERT_TRUE(program.command(cmd::planeZY));
  const Matrix side = program.view().drawingPlane();
  // Draws a face on the side and pulls it to the right. In cabinet projection a millimetre to the
  // right is one on the page, so the lengths can be added there.
  const auto block = [&](Point corner, Point size, int length) {
    const Point there = side.map(corner);
    const WNodeHandle shape = filled(document::PathType::rectangle,
                                     document::Recipe(document::RectangleRecipe{size.x, size.y}),
                                     then(side, Matrix::translation(there.x, there.y)));
    pullUp(at(length, 0));
    return shape;
  };
  // A large side behind everything, whose edges run behind the blocks.
  drawSide(EDrawingPlane::zy, {}, 100, 70);
  (void)block(at(69, 9), at(8, 5), 22);
  // From 11 to 24 high and 10 long, while the block before it reaches from 9 to 14 and is 22 long.
  // Their ends lie in different depths of the drawing.
  const WNodeHandle moved = block(at(42, 11), at(8, 13), 10);
  // The place on the side, moved to the right by the length of the block, is the corner at its
  // free end.
  const auto end = [&](Point corner, int length) {
    return rounded(RealPoint(side.map(corner)) + at(length, 0));
  };
  // The heights of the two upper corners are 24 and 14, so the step is 10.
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {end(at(50, 24), 10), end(at(77, 14), 22), at(55, 30)}),
            "10");
  const document::NodeId step = program.document().selection().first();
  // 5 mm up on the page are 5 mm in height in this projection, so the step grows to 15. A
  // dimension that held on the edge behind would stay at 10.
  ASSERT_TRUE(LogDistortMove({program.document(), {moved}}, at(0, 5)));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(step)), "15");
}

TEST_F(Technical, ALengthAlongAnAxisStaysOneWhenAPartMovesOnAnotherPlaneThanTheOneItWasMeasuredOn) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeZY));
  const Matrix side = program.view().drawingPlane();
  const document::Recipe hole(document::EllipseRecipe{10 * mm, 10 * mm});
  // The holes have their middles at 0 and 50 on the side. The second one is moved.
  for (const Point corner : {at(-5, -5), at(45, -5)})
    ASSERT_TRUE(tools::create(program.view(),
                              tools::shapeOf(document::PathType::ellipse, hole,
                                             then(Matrix::translation(corner.x, corner.y), side))));
  const document::NodeId moved = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // Measured while the ground is shown, where vertical means to the back, although both holes lie
  // on the side.
  ASSERT_TRUE(program.command(cmd::verticalDimensionTool));
  for (const Point place : {at(0, 0), at(50, 0), at(25, -12)}) hand.click(side.map(place));
  const document::NodeId dimension = program.document().selection().first();
  tools::selectOnly(program.document(), {moved});
  ASSERT_TRUE(program.command(cmd::planeZY));
  // On the side the hole goes 10 farther back and 16 up. Only the way to the back counts, so 50
  // becomes 60.
  ASSERT_TRUE(LogDistortMove(program.document(), side.map(at(10, 16))));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "60");
}

TEST_F(Technical, ALengthAlongAnAxisIsTrueWhenAHoleIsMovedAslantOnAPlaneWithoutItAndBack) {
  lookWithoutGrid(at(-50, -110), at(170, 60));
  const document::Version& version = program.document().version();
  for (const char* name : {"Isometric", "Dimetric"}) {
    SCOPED_TRACE(name);
    use(name);
    // The hole at the origin is drawn last and so is the one that is moved.
    for (const int right : {140, 0}) disc(EDrawingPlane::xz, inSpace(right, 0, 0), 4);
    const document::NodeId moved = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // A slanted dimension whose ends both lie on an axis. It must not be taken for one that counts
    // along that axis only.
    ASSERT_EQ(measured(cmd::slantedDimensionTool, {},
                       {inSpace(0, 0, 0), inSpace(140, 0, 0), inSpace(70, -15, 0)}),
              "140");
    const document::NodeId distance = program.document().selection().first();
    tools::selectOnly(program.document(), {moved});
    ASSERT_TRUE(program.command(cmd::planeZY));
    // 7 mm across the page are read as a way on the side, which is longer there because the side
    // is seen at an angle. This tells how much.
    const double away = length(program.view().drawingPlane().inverted().mapVector({7, 0}));
    for (const auto& [way, figure] : {std::pair(7, std::hypot(140, away)), {-7, 140}}) {
      // The side is at right angles to the measured axis, so the new distance is the long side of
      // a right triangle with 140 and that way. The second move leads back and must give 140
      // again.
      ASSERT_TRUE(LogDistortMove(program.document(), at(way, 0)));
      EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(distance))), figure, 0.011);
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, PartsPulledOutOfTheirFaceStayAsFarApartOnIt) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const CDrawingProfile& profile = version.data().drawingProfile;
  // One way out of each face: up from the ground, to the right from the side and to the back from
  // the front. None of them has a part that lies in its face.
  const Point up = rounded(profile.matrixOf(EDrawingPlane::xy).map(RealPoint(at(0, 30))));
  const Point right = rounded(profile.matrixOf(EDrawingPlane::xy).map(RealPoint(at(30, 0))));
  const Point back = rounded(profile.matrixOf(EDrawingPlane::xz).map(RealPoint(at(0, 30))));
  for (const auto& [face, out] :
       {std::pair(cmd::planeXZ, up), {cmd::planeZY, right}, {cmd::planeXY, back}}) {
    ASSERT_TRUE(program.command(face));
    const Matrix plane = program.view().drawingPlane();
    const document::Recipe gear(document::EllipseRecipe{10 * mm, 10 * mm});
    for (const int left : {-5, 45}) {
      // The gears are 10 wide, so their middles lie at 0 and 50 on the face.
      const Matrix there = then(Matrix::translation(left * mm, -5 * mm), plane);
      ASSERT_TRUE(
          tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, gear, there)));
    }
    const document::NodeId moved = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {at(0, 0), at(50, 0), at(25, -20)}) hand.click(plane.map(place));
    const document::NodeId dimension = program.document().selection().first();
    tools::selectOnly(program.document(), {moved});
    // The gear moves at right angles to the face, so its distance on that stays 50 while it
    // changes on the page.
    ASSERT_TRUE(LogDistortMove(program.document(), out));
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "50");
    // By hand, too, onto something that is there.
    ASSERT_TRUE(program.command(cmd::undo));
    // The drag is given by the middle of the gear on the page and by the same way out as before.
    const RealPoint from(version.box(*version.find(moved)).centre());
    const Point to = rounded(from + out);
    geometry::Path post;
    // A short line that begins where the gear is to go. It gives the hand something to snap to, as
    // a drawn edge would.
    post.moveTo(to);
    post.lineTo(rounded(RealPoint(to) + out));
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(post)));
    ASSERT_TRUE(program.command(cmd::pickTool));
    tools::selectOnly(program.document(), {moved});
    hand.drag(rounded(from), to);
    // Tells first that the gear arrived at the end of the line, so that the figure below is judged
    // for the right move.
    EXPECT_EQ(rounded(version.box(*version.find(moved)).centre()), to);
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "50");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

/// From its pivot to the right, where the plate below it lies or nothing at all, and to its end.
TEST_F(Technical, TheAngleOfALeverIsTrueWhereverItsFirstLegEnds) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-80, -60), at(140, 120));
  (void)block({}, 0, at(80, 40), 10);
  const document::NodeId lever = block(at(20, 15), 10, at(40, 6), 4);
  // The lever points 30 degrees away from the axis that runs to the right, and that is the angle
  // to be measured.
  ASSERT_TRUE(turnOnFloor(document.handle(lever), 30));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // Gives a place in the coordinates in which the lever was drawn and adds a way in space. So the
  // clicks stay on the lever although it was turned.
  const auto placeOf = [&](Point own, Point beside) {
    return rounded(document.version().find(lever)->transformation.map(RealPoint(own)) +
                   RealPoint(beside));
  };
  // 40 mm to the right the plate lies below the leg, 95 mm to the right is beyond its edge at 80.
  // The clicks begin at the foot of the lever or at its top.
  for (const double reach : {40, 95})
    for (const double height : {0, 4}) {
      SCOPED_TRACE(testing::Message() << reach << " mm away, from a height of " << height);
      const std::string words =
          measured(cmd::angularDimensionTool, {},
                   {placeOf({}, inSpace(0, 0, height)), placeOf({}, inSpace(reach, 0, height)),
                    placeOf(at(40, 0), inSpace(0, 0, 4)), placeOf({}, inSpace(30, 8, 4))});
      // The hand clicks whole pixels, so half a degree is allowed here. Afterwards the words must
      // stay exactly as they were.
      EXPECT_NEAR(std::stod(words), 30, 0.5);
      const document::NodeId angle = document.selection().first();
      // The lever is pushed aside or lifted without turning, so its angle to the axis cannot
      // change.
      for (const Point way : {inSpace(7, 0, 0), inSpace(0, 0, 15)}) {
        tools::selectOnly(document, {lever});
        ASSERT_TRUE(LogDistortMove(document, way));
        EXPECT_EQ(figureOf(angle), words);
        ASSERT_TRUE(program.command(cmd::undo));
      }
      // Only the angle is deleted. The plate and the lever serve for the next reach and height.
      ASSERT_TRUE(LogObjectDelete({document, {document.handle(angle)}}));
    }
}

/// As in an exploded view.
TEST_F(Technical, TheAngleBetweenHolesStaysWhenTheShaftInTheirMiddleIsPulledOut) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-70, -70), at(70, 90));
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    column({0, 0, 0}, 50, 12);
    // Seen from the shaft, one hole lies 35 mm to the right and the other one 35 mm to the front,
    // which makes a right angle.
    const Point first = inSpace(35, 0, 12), second = inSpace(0, -35, 12);
    document::NodeId hole{};
    // The hole on the right is drawn last, so its number is the one that is kept.
    for (const Point middle : {second, first}) {
      disc(EDrawingPlane::xz, middle, 5);
      hole = document.selection().first();
    }
    // The shaft stands on the plate from 12 to 42, and its top is where the angle has its vertex,
    // 30 mm above the holes.
    column({0, 0, 12}, 10, 30);
    const document::NodeId shaft = document.selection().first();
    ASSERT_TRUE(program.command(cmd::planeXZ));
    ASSERT_EQ(measured(cmd::angularDimensionTool, {},
                       {inSpace(0, 0, 42), first, second, inSpace(30, -30, 12)}),
              "90°");
    const document::NodeId angle = document.selection().first();
    for (const auto& [part, way, after] : {std::tuple(shaft, inSpace(0, 0, 40), "90°"),
                                           {hole, inSpace(8, 0, 0), "90°"},
                                           {shaft, inSpace(0, 35, 0), "50.86°"},
                                           {hole, inSpace(0, 0, 30), "50.86°"}}) {
      tools::selectOnly(document, {part});
      // The moves add up. Pulling the shaft up and moving the hole along its own leg keep 90
      // degrees. Then the shaft goes 35 to the back, so the legs run 43 across and 35 to the
      // front, and 70 to the front, which is 50.86 degrees. The last lift changes no place on the
      // ground.
      ASSERT_TRUE(LogDistortMove(document, way));
      EXPECT_EQ(figureOf(angle), after);
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

/// As on the first page, once another projection was chosen for the next one.
TEST_F(Technical, AGapStaysAsWideWhenAPartIsLiftedInAnotherProjectionThanItWasDrawnIn) {
  WVGDoc& document = program.document();
  use("Isometric");
  lookWithoutGrid(at(-80, -60), at(140, 120));
  (void)block({}, 0, at(80, 40), 10);
  // Its right side lies at 20 + 40 = 60 and the plate ends at 80, so the gap is 20.
  const document::NodeId housing = block(at(20, 5), 10, at(40, 30), 20);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // Both ends lie at the height of 10, on top of the plate, where the housing stands.
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(60, 5, 10), inSpace(80, 0, 10), inSpace(70, -25, 10)}),
            "20");
  const document::NodeId gap = document.selection().first();
  tools::selectOnly(document, {housing});
  for (const char* name : {"Dimetric", "Cabinet"}) {
    use(name);
    // The drawing keeps the shapes of the first projection, while the arrow key and the plane
    // belong to the next one. The lift must still be told from a way on the ground.
    ASSERT_TRUE(program.command(cmd::nudgeUpFar));
    EXPECT_EQ(figureOf(gap), "20") << name;
  }
}

/// A diagonal of a flange, say, of which one bolt is made longer.
TEST_F(Technical, ALiftedLoadIsAsFarAwayAlsoWhereItsPlaceOnTheBaseIsSeenInLineWithTheOtherOne) {
  lookWithoutGrid(at(-60, -120), at(220, 120));
  WVGDoc& document = program.document();
  block({}, -10, at(200, 80), 10);
  // Two columns on one another, from 0 to 60 and on to 112. The dimension starts on the top of the
  // thinner one.
  column({40, 40, 0}, 15, 60);
  column({40, 40, 60}, 10, 52);
  column({140, 40, 0}, 30, 75);
  // The load stands on the column at 75 and reaches up to 105.
  const document::NodeId load = block(at(120, 20), 75, at(40, 40), 30);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // Across it is 40 to 120, so 80. The 20 mm between them to the back and the 7 mm in height do
  // not count.
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(40, 40, 112), inSpace(120, 20, 105), inSpace(80, -60, 0)}),
            "80");
  const document::NodeId gap = document.selection().first();
  tools::selectOnly(document, {load});
  // The axis is asked for because the plane in which a way upwards lies isn't the ground that is
  // shown.
  const auto up = technical::along(document, EDrawingPlane::xz, technical::MoveAxis::y);
  // 20 mm up, so the two ends differ more in height than before, while the places below them on
  // the base stay where they were.
  ASSERT_TRUE(technical::moveExactly(document, inSpace(0, 0, 20), 0, up.plane));
  EXPECT_EQ(figureOf(gap), "80");
}

TEST_F(Technical, ALoadIsAsHighAsBeforeWhenItWasLiftedALittleAndLetDownAgain) {
  lookWithoutGrid(at(-60, -120), at(220, 120));
  WVGDoc& document = program.document();
  // Its upper side lies on the ground and its lower one at -10, which is where the height begins.
  block({}, -10, at(200, 80), 10);
  column({140, 40, 0}, 35, 60);
  column({140, 40, 60}, 30, 15);
  // The load rests on the columns at 60 + 15 = 75.
  const document::NodeId load = block(at(120, 20), 75, at(40, 40), 30);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // From the lower edge of the base at -10 to the lower edge of the load at 75 it is 85.
  ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(200, 0, -10), inSpace(160, 20, 75), inSpace(230, 0, 40)}),
            "85");
  const document::NodeId height = document.selection().first();
  tools::selectOnly(document, {load});
  const auto up = technical::along(document, EDrawingPlane::xy, technical::MoveAxis::y);
  // 5 mm up and the same way back. After the second move the figure must be the first one again,
  // so nothing may have changed its hold at the top of the way.
  for (const auto& [way, figure] : {std::pair(5, "90"), {-5, "85"}}) {
    ASSERT_TRUE(technical::moveExactly(document, inSpace(0, 0, way), 0, up.plane));
    EXPECT_EQ(figureOf(height), figure);
  }
}

TEST_F(Technical, ADistanceIsTrueWhenAPartIsMovedInSmallStepsTogetherWithTheFigure) {
  lookWithoutGrid(at(-60, -120), at(220, 120));
  WVGDoc& document = program.document();
  (void)block({}, 0, at(60, 40), 30);
  // The blocks have their facing sides at 60 and 90 across, with corners at different heights and
  // depths.
  const document::NodeId part = block(at(90, 20), 0, at(30, 30), 20);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(60, 0, 30), inSpace(90, 20, 20), inSpace(75, -30, 0)}),
            "30");
  const document::NodeId gap = document.selection().first();
  // The dimension is selected as well, so it is moved with the part, although its other end has to
  // stay on the block that does not move.
  tools::selectOnly(document, {part, gap});
  const auto right = technical::along(document, EDrawingPlane::xz, technical::MoveAxis::x);
  for (const char* const figure : {"30.05", "30.1", "30.15"}) {
    // Each step is a twentieth of a millimetre and is rounded to the units of the page. The
    // figures must show 30.05, 30.1 and 30.15, without the rounding of one step adding to the
    // next.
    ASSERT_TRUE(technical::moveExactly(document, rounded(right.unit * 0.05 * mm), 0, right.plane));
    EXPECT_EQ(figureOf(gap), figure);
  }
}

TEST_F(Technical, WhatIsMeasuredAskewIsTrueAlsoWhenAPartLeavesThePlane) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const document::Recipe bolt(document::EllipseRecipe{6 * mm, 6 * mm});
  for (const char* name : {"Isometric", "Dimetric"}) {
    use(name);
    const CDrawingProfile& profile = version.data().drawingProfile;
    const Matrix front = profile.matrixOf(EDrawingPlane::xy);
    // The ways in which parts are moved: towards the viewer, up and across, each with the length
    // of one unit in space.
    const RealPoint near = profile.wayToViewer(), up = front.mapVector(RealPoint{0, 1}),
                    across = front.mapVector(RealPoint{1, 0});
    for (const auto& [face, out, aside] : {std::tuple(EDrawingPlane::xy, near, across),
                                           {EDrawingPlane::xz, up, across},
                                           {EDrawingPlane::zy, across, up}}) {
      SCOPED_TRACE(testing::Message() << name << int(face));
      const Matrix plane = profile.matrixOf(face);
      // The bolts are 6 wide, so their middles lie at (40, 30) and (0, 0). The second one is
      // moved.
      for (const Point corner : {at(37, 27), at(-3, -3)})
        filled(document::PathType::ellipse, bolt,
               then(Matrix::translation(corner.x, corner.y), plane));
      const WNodeHandle moved = program.document().handle(program.document().selection().first());
      // 40 and 30 on the face make a diagonal of 50.
      EXPECT_EQ(measured(cmd::slantedDimensionTool, plane, {at(40, 30), at(0, 0), at(0, 30)}),
                "50");
      const document::NodeId diagonal = program.document().selection().first();
      tools::selectOnly(program.document(), {moved.GetStaticID()});
      // Out, then nearer to the other one, and back onto the face.
      const double sideways = face == EDrawingPlane::zy ? 30 : 40;
      for (const auto& [way, figure] : {std::pair(out * 10, std::hypot(50, 10)),
                                        {aside * sideways, std::hypot(70 - sideways, 10)},
                                        {out * -10, 70 - sideways}}) {
        // After 10 mm out of the face the distance is the root of 50² + 10². Moved aside it is
        // that of 30 or 40 and 10, and back on the face it is 30 or 40 itself.
        ASSERT_TRUE(LogDistortMove(program.document(), rounded(way * double(mm))));
        EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(diagonal))), figure, 0.011);
      }
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
    }
  }
}

TEST_F(Technical, APartPushedBackKeepsItsPlaceAlsoWhereTheFrontLiesAsThePageDoes) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  // In these projections the front is drawn as it is, so plates on it look like plates on a flat
  // page, and nothing but the plane in use tells them apart.
  const document::Recipe plate(document::RectangleRecipe{20 * mm, 20 * mm});
  for (const char* name : {"Cabinet", "Cavalier from the left"}) {
    SCOPED_TRACE(name);
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXY));
    (void)filled(document::PathType::rectangle, plate, {});
    const document::NodeId moved =
        filled(document::PathType::rectangle, plate, Matrix::translation(50 * mm, 40 * mm))
            .GetStaticID();
    std::vector<document::NodeId> dimensions;
    for (const auto& [tool, figure] :
         {std::pair(cmd::horizontalDimensionTool, "30"), {cmd::verticalDimensionTool, "20"}}) {
      // From the corner at (20, 20) to that at (50, 40) it is 30 across and 20 up.
      EXPECT_EQ(measured(tool, {}, {at(20, 20), at(50, 40), at(35, 30)}), figure);
      dimensions.push_back(document.selection().first());
    }
    // Both figures are checked after each way of pushing. A move to the back is seen as one across
    // and up at once, so each of them would show a mistake.
    const auto expectSame = [&] {
      const document::Version& version = document.version();
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimensions[0])), "30");
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimensions[1])), "20");
    };
    ASSERT_TRUE(program.command(cmd::pickTool));
    tools::selectOnly(document, {moved});
    // The third axis runs to the back. The unit is its direction and length on the page, so 10 of
    // them are 10 mm in space.
    const auto back = technical::along(document, EDrawingPlane::xy, technical::MoveAxis::z);
    const Point way = rounded(back.unit * (10.0 * mm)), from = at(70, 60);
    // Pushed by a number first, with the plane to which the way belongs.
    ASSERT_TRUE(technical::moveExactly(document, way, 0, back.plane));
    expectSame();
    ASSERT_TRUE(program.command(cmd::undo));
    // By hand, too, onto something that is there.
    const Point to{from.x + way.x, from.y + way.y};
    geometry::Path post;
    // Begins at the place to which the corner of the plate is led, so that the drag has a target
    // to snap to.
    post.moveTo(to);
    post.lineTo({to.x, to.y + 20 * mm});
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(post)));
    ASSERT_TRUE(program.command(cmd::pickTool));
    tools::selectOnly(document, {moved});
    // Held at the rear right corner, 50 + 20 and 40 + 20, and moved a little first, because the
    // key is to be pressed while the drag is under way.
    hand.hold(from, at(71, 61));
    // While this key is held the part follows the axis to the back. It is let go only after the
    // button, so that the plate is put down on that axis.
    test_input::hold(program.view(), 'Z', true);
    hand.move(to);
    hand.release(to);
    test_input::hold(program.view(), 'Z', false);
    // The plate has to lie exactly where the axis leads, so that the figures are judged for the
    // intended move.
    EXPECT_EQ(document.version().find(moved)->transformation.map(Point()),
              Point(50 * mm + way.x, 40 * mm + way.y));
    expectSame();
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(document));
  }
}

TEST_F(Technical, ABodyDraggedAsFarAcrossAsUpWhileDrawingFlatIsntPushedBackInCabinetProjection) {
  WVGDoc& document = program.document();
  // The drag has to end on whole millimetres, because the figure is compared exactly.
  hand.snapToMillimetres();
  use("Cabinet");
  ASSERT_TRUE(program.command(cmd::flatPlane));
  const document::Recipe drawer(document::RectangleRecipe{20 * mm, 20 * mm});
  // The bodies begin at 0 and 50 and are 20 wide. Their depth runs 5 across and 5 up, the
  // direction in which this projection shows the way to the back.
  for (const int left : {0, 50}) {
    (void)filled(document::PathType::rectangle, drawer, Matrix::translation(left * mm, 0));
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = at(5, 5)};
    ASSERT_TRUE(LogExtrude(document, Each<effects::Extrusion>::alike(body)));
  }
  const document::NodeId moved = document.selection().first();
  // The flat plane is in use when the gap from 20 to 50 is measured, too.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {}, {at(20, 0), at(50, 0), at(35, -10)}), "30");
  const document::NodeId gap = document.selection().first();
  ASSERT_TRUE(program.command(cmd::pickTool));
  tools::selectOnly(document, {moved});
  // 10 across and 10 up look just like a way to the back. As all of this is drawn flat, it counts
  // as a way on the page, and the gap grows from 30 to 40.
  hand.drag(at(54, 7), at(64, 17));
  EXPECT_EQ(figureOf(gap), "40");
}

TEST_F(Technical, ABodyDrawnByItsFootIsPushedBackInCabinetProjectionAlsoWhileDrawingFlat) {
  WVGDoc& document = program.document();
  hand.snapToMillimetres();
  use("Cabinet");
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-40, -40), at(100, 70)));
  (void)block({}, 0, at(20, 20), 15);
  // Unlike a body that is drawn by its front on the page, this one is drawn by its foot on the
  // ground, so it is clear how it lies in space.
  const document::NodeId moved = block(at(50, 0), 0, at(20, 20), 15);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // Between the upper front corners at 20 and 50 the gap is 30.
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(20, 0, 15), inSpace(50, 0, 15), inSpace(35, -30, 0)}),
            "30");
  const document::NodeId gap = document.selection().first();
  // The ground was shown for measuring, now the flat page is. The plane in use no longer tells
  // that the drag leads to the back.
  ASSERT_TRUE(program.command(cmd::flatPlane) && program.command(cmd::pickTool));
  tools::selectOnly(document, {moved});
  // Both places lie on the top of the right block, 10 mm behind one another. The block goes to the
  // back, and the gap across stays 30.
  hand.drag(inSpace(63, 4, 15), inSpace(63, 14, 15));
  EXPECT_EQ(figureOf(gap), "30");
}

TEST_F(Technical, ABlockKeepsItsPlaceAndItsHeightWhenItLeavesThePlaneOnWhichTheyWereMeasured) {
  lookWithoutGrid(at(-90, -90), at(90, 90));
  const document::Version& version = program.document().version();
  // What is drawn, how far it is lifted, how far it is pushed afterwards, and the figure that is
  // expected after each of the three.
  struct Case {
    const char* projection;
    UINT tool, plane;
    Point corner;
    std::vector<Point> places;
    const char* drawn;
    int lift;
    const char* lifted;
    Point push;
    const char* pushed;
  };
  // The places are given on the plane that is in use: two ends and the words. The first end is the
  // corner of the table at the origin.
  const std::vector height{at(0, 0), at(13, 43), at(-15, 20)},
      place{at(0, 0), at(13, 9), at(6, -12)};
  // In these two cases the block stands 23 across and 20 to the back, and only the tool decides
  // which of the numbers is shown.
  const std::vector width{at(0, 0), at(23, 20), at(10, -12)},
      depth{at(0, 0), at(23, 20), at(-15, 9)};
  constexpr UINT across = cmd::horizontalDimensionTool, up = cmd::verticalDimensionTool;
  for (const Case& each : {
           Case{"Isometric", up, cmd::planeXY, at(13, 0), height, "43", 40, "83", at(7, 12), "83"},
           {"Cabinet", up, cmd::planeXY, at(13, 0), height, "43", 40, "83", at(7, 12), "83"},
           {"Isometric", across, cmd::planeXZ, at(13, 9), place, "13", 40, "13", at(7, 12), "20"},
           // The plane through both ends is seen from right above.
           {"Isometric", across, cmd::planeXZ, at(23, 20), width, "23", 20, "23", at(0, 5), "23"},
           // It is seen from its edge.
           {"Isometric", up, cmd::planeXZ, at(23, 20), depth, "20", 20, "20", at(0, 5), "25"},
       }) {
    SCOPED_TRACE(testing::Message() << each.projection << each.drawn << each.lift);
    use(each.projection);
    const CDrawingProfile& profile = version.data().drawingProfile;
    const Matrix front = profile.matrixOf(EDrawingPlane::xy);
    const Matrix ground = profile.matrixOf(EDrawingPlane::xz);
    // Sizes are plain millimetres here and are scaled inside, while the corner already comes in
    // units of the page.
    const auto box = [&](int width, int depth, Point corner, int height) {
      const document::Recipe top(document::RectangleRecipe{width * mm, depth * mm});
      return standing(document::PathType::rectangle, top, corner, height * mm);
    };
    (void)box(90, 50, at(-90, 0), 18);
    // 43 high, so its upper left front corner is at 43 when it is measured on the front. This is
    // the block that moves.
    const WNodeHandle block = box(15, 31, each.corner, 43);
    ASSERT_TRUE(program.command(each.plane));
    const Matrix plane = program.view().drawingPlane();
    ASSERT_TRUE(program.command(each.tool));
    for (const Point place : each.places) hand.click(plane.map(place));
    const document::NodeId dimension = program.document().selection().first();
    const auto words = [&] { return tools::wordsOf(version, *version.find(dimension)); };
    EXPECT_EQ(words(), each.drawn);
    const document::Subject moved{program.document(), {block}};
    // No plane is given for the lift, so the way on the page has to be told from one on the
    // ground. A height of 43 becomes 83, while the distances on the ground stay.
    ASSERT_TRUE(LogDistortMove(moved, front.map(at(0, each.lift))));
    EXPECT_EQ(words(), each.lifted);
    // Here the ground is given. 7 across make 20 of 13, 5 to the back make 25 of 20, and neither
    // changes a height.
    ASSERT_TRUE(LogDistortMove(moved, ground.map(each.push), false, ground));
    EXPECT_EQ(words(), each.pushed);
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, AGapThatWasClosedStaysSoWhenOneOfItsBlocksIsLifted) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const Matrix front = version.data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const document::Recipe top(document::RectangleRecipe{40 * mm, 30 * mm});
  (void)standing(document::PathType::rectangle, top, at(0, 0), 20 * mm);
  // The first block ends at 40 and this one begins at 47.
  const WNodeHandle block = standing(document::PathType::rectangle, top, at(47, 0), 20 * mm);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // The ground is in use, but the places are given on the front. Both planes share the line at the
  // foot of the blocks, so these are the same places.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, front, {at(40, 0), at(47, 0), at(43, -15)}),
            "7");
  const document::NodeId gap = program.document().selection().first();
  // First 7 to the left, so that the blocks touch and both ends fall together, then 39 up. With no
  // length left, nothing in the dimension itself tells its direction.
  for (const Point way : {at(-7, 0), at(0, 39)}) {
    ASSERT_TRUE(LogDistortMove({program.document(), {block}}, front.map(way)));
    EXPECT_EQ(tools::wordsOf(version, *version.find(gap)), "0");
  }
}

TEST_F(Technical, ABlockLiftedAsFarAsItStandsAsideAndPutBackKeepsItsDistance) {
  lookWithoutGrid(at(-60, -60), at(120, 90));
  const document::Version& version = program.document().version();
  const Matrix ground = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  // 10 mm up, the same amount by which the block stands before or behind the other one. On the
  // page such a lift may bring its corner level with the first end.
  const Point up = version.data().drawingProfile.matrixOf(EDrawingPlane::xy).map(at(0, 10));
  const document::Recipe shape(document::RectangleRecipe{30 * mm, 25 * mm});
  for (const int aside : {-10, 10}) {
    SCOPED_TRACE(aside);
    (void)standing(document::PathType::rectangle, shape, {}, 15 * mm);
    const WNodeHandle block =
        standing(document::PathType::rectangle, shape, at(50, aside), 15 * mm);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // Between the left front corners it is 50 across. The 10 mm to the front or to the back do not
    // count.
    ASSERT_EQ(
        measured(cmd::horizontalDimensionTool, ground, {at(0, 0), at(50, aside), at(25, -20)}),
        "50");
    const document::NodeId distance = program.document().selection().first();
    // Up and by the same way down again. The figure is checked at the top and at the end, since a
    // wrong guess on the way up may cancel out on the way down.
    for (const Point way : {up, Point{-up.x, -up.y}}) {
      ASSERT_TRUE(LogDistortMove({program.document(), {block}}, way));
      EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "50");
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, APartPutBackIntoItsFaceIsAsFarAwayAsBeforeThoughItWasSeenInLineThere) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  // 30 mm up, given as a way on the page, as no plane is handed over with the move.
  const Point up =
      rounded(version.data().drawingProfile.matrixOf(EDrawingPlane::xy).map(RealPoint(at(0, 30))));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix plane = program.view().drawingPlane();
  const document::Recipe pin(document::EllipseRecipe{10 * mm, 10 * mm});
  for (const Point place : {at(0, 0), at(30, 15)}) {
    // The pins are 10 wide, so the corner of each lies 5 mm before its middle in both directions.
    const Matrix there = then(Matrix::translation(place.x - 5 * mm, place.y - 5 * mm), plane);
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, pin, there)));
  }
  // The pin at (30, 15) is drawn last and is the one that is taken out and put back.
  const document::NodeId moved = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  for (const Point place : {at(0, 0), at(30, 15), at(15, -20)}) hand.click(plane.map(place));
  const document::NodeId dimension = program.document().selection().first();
  // Only the end of both moves is checked: the pin lies in its face again, 30 across from the
  // other one.
  for (const Point way : {up, Point{-up.x, -up.y}}) {
    tools::selectOnly(program.document(), {moved});
    ASSERT_TRUE(LogDistortMove(program.document(), way));
  }
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "30");
}

TEST_F(Technical, ADistanceGoesOnOnItsPlaneWhenOneOfItsPartsIsGoneAndTheOtherMoves) {
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 20 * mm});
  for (const UINT face : {cmd::planeXY, cmd::planeZY, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(face));
    const Matrix plane = program.view().drawingPlane();
    // Draws a plate at the given place along the face and answers its handle. It is called twice,
    // for the part that goes and for the one that stays.
    const auto add = [&](int left) {
      const Matrix there = then(Matrix::translation(left * mm, 0), plane);
      EXPECT_TRUE(tools::create(program.view(),
                                tools::shapeOf(document::PathType::rectangle, plate, there)));
      return program.document().handle(program.document().selection().first());
    };
    // The first plate ends at 30 and the second one begins at 50, so 20 are between them.
    const WNodeHandle gone = add(0), other = add(50);
    ASSERT_EQ(measured(cmd::horizontalDimensionTool, plane, {at(30, 0), at(50, 0), at(42, -12)}),
              "20");
    const document::NodeId gap = program.document().selection().first();
    // One end has nothing left to hold on. It has to stay where it was.
    ASSERT_TRUE(LogObjectDelete({program.document(), {gone}}));
    // 7 along the measured direction and 3 across it, both on the face. Only the 7 count, which
    // makes 27.
    ASSERT_TRUE(LogDistortMove({program.document(), {other}}, plane.map(at(7, 3))));
    const document::Version& version = program.document().version();
    EXPECT_EQ(tools::wordsOf(version, *version.find(gap)), "27") << face;
  }
}

TEST_F(Technical, ADistanceIsTrueWhenOneOfItsPartsIsGoneAndTheWholeFloorIsMirrored) {
  lookWithoutGrid(at(-60, -80), at(160, 100));
  block({}, -5, at(140, 80), 5);
  // The block that is deleted later. Its corner at (40, 40) is where the distance begins.
  const document::NodeId gone = block(at(20, 40), 0, at(20, 20), 60);
  block(at(90, 10), 0, at(20, 20), 25);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // From 40 to 90 it is 50 across, between corners of different heights and depths.
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(40, 40, 60), inSpace(90, 10, 25), inSpace(60, -15, 0)}),
            "50");
  const document::NodeId distance = program.document().selection().first();
  // Once this block is gone, nothing tells any more at which height and depth the first end lies.
  ASSERT_TRUE(LogObjectDelete({program.document(), {program.document().handle(gone)}}));
  // Everything that is left is mirrored together, the dimension with its free end, too. So the
  // length must remain 50.
  ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::mirrorLeftToRight));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "50");
}

TEST_F(Technical, ABlockGetsWiderAlsoWhenAPartThatWasMeasuredFromItIsGone) {
  ASSERT_TRUE(program.command(cmd::planeXY));
  const CDrawingPlane front =
      program.document().version().data().drawingProfile.planeOf(EDrawingPlane::xy);
  const Matrix& plane = front.GetMatrix();
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 20 * mm});
  const WNodeHandle block = filled(document::PathType::rectangle, plate, plane);
  // The depth runs 8 across and 8 up on the page. The rear corner that is clicked below lies that
  // much away from the front one.
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack, .point = at(8, 8)};
  ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
  const WNodeHandle gone =
      filled(document::PathType::rectangle, plate, then(Matrix::translation(60 * mm, 0), plane));
  // From its rear.
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  // One end on the rear of the body, the other one on a plate beside it, which is then deleted.
  for (const Point place : {rounded(plane.map(RealPoint(at(30, 0))) + at(8, 8)),
                            plane.map(at(60, 0)), plane.map(at(42, -12))})
    hand.click(place);
  const document::NodeId distance = program.document().selection().first();
  ASSERT_TRUE(LogObjectDelete({program.document(), {gone}}));
  // The end is read from the dimension, since the figure would not tell which of the two ends has
  // moved.
  const auto endOf = [&] {
    return tools::dimensionOf(*program.document().version().find(distance))->start;
  };
  const Point before = endOf();
  // The block gets half as wide again on its front. The end on its rear has to move to the right
  // with it, and that direction is all that is asked for.
  ASSERT_TRUE(LogDistortProjectedStretch({program.document(), {block}},
                                         document::MeasuringGround(front), 1.5, 1));
  EXPECT_GT(endOf().x, before.x);
}

TEST_F(Technical, APartDraggedAsFarAcrossAsUpStaysInItsFaceThoughItLooksPulledOutOfThat) {
  const document::Version& version = program.document().version();
  for (const UINT face : {cmd::planeXY, cmd::planeZY, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(face));
    const Matrix plane = program.view().drawingPlane();
    const document::Recipe hole(document::EllipseRecipe{10 * mm, 10 * mm});
    // The holes are 10 wide and have their middles at 0 and 50 on the face.
    for (const int left : {-5, 45}) {
      const Matrix there = then(Matrix::translation(left * mm, -5 * mm), plane);
      ASSERT_TRUE(
          tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, hole, there)));
    }
    const document::NodeId moved = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {at(0, 0), at(50, 0), at(25, -20)}) hand.click(plane.map(place));
    const document::NodeId dimension = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::pickTool));
    // The drags add up: the first leads 10 across and 10 up, the second 10 across and 10 down, so
    // 50 becomes 60 and then 70.
    for (const auto& [up, apart] : {std::pair(10, 60), {-10, 70}}) {
      tools::selectOnly(program.document(), {moved});
      const RealPoint middle(version.box(*version.find(moved)).centre());
      // The way is given on the face. Equal parts across and up may look on the page like a way
      // out of the face, but the hole was dragged on the face in use.
      hand.drag(rounded(middle), rounded(middle + plane.mapVector(RealPoint(at(10, up)))));
      // From afar a pixel is almost half a millimetre.
      EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(dimension))), apart, 0.5);
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, PartsLieAsFarBehindOneAnotherWhereALiftedOneIsSeenInLineWithTheOther) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  // Two shapes, because a circle is measured from its middle and a plate from a corner.
  const document::Recipe bolt(document::EllipseRecipe{10 * mm, 10 * mm}),
      plate(document::RectangleRecipe{15 * mm, 15 * mm});
  // The recipe is held by reference, so the two above must outlive the list of cases.
  struct Case {
    const char* projection;
    document::PathType type;
    const document::Recipe& recipe;
    Point measured, place;
    int lift;
    const char* words;
  };
  for (const Case& each :
       {Case{"Isometric", document::PathType::ellipse, bolt, at(5, 5), at(40, 20), 40, "20"},
        // From no corner it leaves that line by much.
        {"Cabinet", document::PathType::rectangle, plate, {}, at(47, 8), 50, "8"}}) {
    SCOPED_TRACE(each.projection);
    use(each.projection);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    const Matrix ground = program.view().drawingPlane();
    filled(each.type, each.recipe, ground);
    const Matrix there = then(Matrix::translation(each.place.x, each.place.y), ground);
    const WNodeHandle lifted = filled(each.type, each.recipe, there);
    // The second shape is drawn like the first one, only moved. So the place that corresponds to
    // the measured one is that much farther on.
    const Point from = each.measured, to{from.x + each.place.x, from.y + each.place.y};
    // Vertical on the ground is the way to the back, 20 for the bolts and 8 for the plates,
    // whatever lies between them across.
    EXPECT_EQ(measured(cmd::verticalDimensionTool, ground, {from, to, at(-20, 10)}), each.words);
    const document::NodeId depth = program.document().selection().first();
    const document::Version& version = program.document().version();
    const Matrix front = version.data().drawingProfile.matrixOf(EDrawingPlane::xy);
    // The lift is so high that the two ends come in line on the page. The distance to the back
    // must still be read from the ground and not from the page.
    ASSERT_TRUE(LogDistortMove({program.document(), {lifted}}, front.map(at(0, each.lift))));
    EXPECT_EQ(tools::wordsOf(version, *version.find(depth)), each.words);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, APartDraggedAsFarAcrossAsUpIsAsFarFromTheOneBehindItAsBefore) {
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  const CDrawingProfile& profile = version.data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy),
               ground = profile.matrixOf(EDrawingPlane::xz);
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 20 * mm});
  // The other plate stands 25 mm behind the one that is dragged. Both are drawn on fronts, one
  // behind the other.
  const Point back = ground.map(at(0, 25));
  filled(document::PathType::rectangle, plate, then(front, Matrix::translation(back.x, back.y)));
  const document::NodeId moved = filled(document::PathType::rectangle, plate, front).GetStaticID();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // Measured on the ground between their lower left corners, so the figure is their distance to
  // the back.
  EXPECT_EQ(measured(cmd::verticalDimensionTool, ground, {{}, at(0, 25), at(-15, 12)}), "25");
  const document::NodeId distance = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::planeXY) && program.command(cmd::pickTool));
  tools::selectOnly(program.document(), {moved});
  // On the front the plate goes 10 across and 10 up, which can look like a way to the back.
  hand.drag(front.map(at(20, 6)), front.map(at(30, 16)));
  // Checks that the plate arrived at (10, 10) on the front. Only then does a distance of 25 prove
  // anything.
  EXPECT_LT(length(version.find(moved)->transformation.map(RealPoint()) - front.map(at(10, 10))),
            5);
  EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "25");
}

TEST_F(Technical, AGapBetweenTurnedPlatesGrowsWhenOneIsMovedAlongAnAxisByANumber) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix ground = program.view().drawingPlane();
  const document::Recipe plate(document::RectangleRecipe{10 * mm, 10 * mm});
  filled(document::PathType::rectangle, plate, ground);
  const WNodeHandle moved =
      filled(document::PathType::rectangle, plate, then(Matrix::translation(30 * mm, 0), ground));
  // The first plate ends at 10 and the second one begins at 30.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, ground, {at(10, 0), at(30, 0), at(20, -12)}),
            "20");
  const document::NodeId gap = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects));
  const document::Version& version = program.document().version();
  // The ground is taken for everything that is selected, so the plates and the dimension turn as
  // one about the origin.
  const auto onGround = document::MeasuringGround::of(
      version, document::selectedNow(program.document()), EDrawingPlane::xz);
  ASSERT_TRUE(technical::rotateExactly(program.document(), onGround, toAngle(30), {}, false, 0));
  tools::selectOnly(program.document(), {moved.GetStaticID()});
  // 10 mm along the axis of the ground, which the gap no longer follows after its turn by 30
  // degrees. It grows by 10 times the cosine of 30, or 8.66.
  ASSERT_TRUE(technical::moveExactly(program.document(), ground.map(at(10, 0)), 0));
  EXPECT_EQ(tools::wordsOf(version, *version.find(gap)), "28.66");
}

TEST_F(Technical, AMachineIsAsFarFromTheNextOneAlongTheFrontWhenItIsTurnedOnTheFloor) {
  WVGDoc& document = program.document();
  const Matrix front = document.version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 20 * mm});
  (void)standing(document::PathType::rectangle, plate, at(0, 0), 15 * mm);
  // 30 wide and 20 deep, so its middle is at 65 across and 10 to the back.
  const WNodeHandle next = standing(document::PathType::rectangle, plate, at(50, 0), 15 * mm);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // Measured on the front, although the turn is made on the floor, where the front itself does not
  // turn along.
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, front, {at(30, 0), at(50, 0), at(40, -12)}),
            "20");
  const document::NodeId gap = document.selection().first();
  // From the middle the measured corner lies 15 to the left and 10 to the front. A quarter turn
  // brings it 10 to the right and 15 to the front, at 75, and 75 - 30 is 45.
  ASSERT_TRUE(turnOnFloor(next, 90));
  // The corner that was measured stands at the right now.
  EXPECT_EQ(figureOf(gap), "45");
}

TEST_F(Technical, CopiesOfABlockThatAreTurnedOnTheGroundAreAsHighAsThat) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Recipe top(document::RectangleRecipe{14 * mm, 11 * mm});
  (void)standing(document::PathType::rectangle, top, {}, 9 * mm);
  const document::Version& version = program.document().version();
  const Matrix front = version.data().drawingProfile.matrixOf(EDrawingPlane::xy);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // A block 9 mm high, measured along its left front edge.
  EXPECT_EQ(measured(cmd::verticalDimensionTool, front, {{}, at(0, 9), at(-8, 4)}), "9");
  ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::pickTool));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  const auto ground = document::MeasuringGround::of(
      version, document::selectedNow(program.document()), EDrawingPlane::xz);
  // The last number asks for three copies, each turned 15 degrees further about a place on the
  // front 20 mm to the left. The heights are selected, so they are copied as well.
  ASSERT_TRUE(technical::rotateExactly(program.document(), ground, toAngle(15),
                                       front.map(at(-20, 0)), false, 3));
  int heights = 0;
  for (const document::Node* const each : document::editableObjects(version)) {
    // Passes over the blocks. What is left are the height that was drawn and the heights of the
    // copies.
    if (!tools::dimensionOf(*each)) continue;
    EXPECT_EQ(tools::wordsOf(version, *each), "9");
    ++heights;
  }
  // One original and three copies. Without this count the loop would also be content with no
  // height at all.
  EXPECT_EQ(heights, 4);
}

TEST_F(Technical, ANodeDraggedAsFarAcrossAsUpStaysInItsFaceThoughItLooksPulledOutOfThat) {
  const document::Version& version = program.document().version();
  // 80 wide, and the width is measured along the lower edge, whose right end is dragged.
  const document::Recipe plate(document::RectangleRecipe{80 * mm, 50 * mm});
  for (const auto& [face, measuredOn, draggedOn] :
       {std::tuple(cmd::planeXY, cmd::planeXY, cmd::planeXY),
        {cmd::planeZY, cmd::planeZY, cmd::planeZY},
        {cmd::planeXZ, cmd::planeXZ, cmd::planeXZ},
        {cmd::planeXZ, cmd::planeXY, cmd::planeXZ},
        {cmd::planeXZ, cmd::planeXZ, cmd::planeXY}}) {
    ASSERT_TRUE(program.command(face));
    const Matrix plane = program.view().drawingPlane();
    // The drag ends once 5 above and once 5 below the edge, as only one of the two may look like a
    // way out of the face.
    for (const int up : {5, -5}) {
      ASSERT_TRUE(tools::create(program.view(),
                                tools::shapeOf(document::PathType::rectangle, plate, plane)));
      const document::NodeId part = program.document().selection().first();
      // As a curve it has nodes of its own, so a single corner can be moved while the other three
      // stay.
      ASSERT_TRUE(program.command(cmd::convertToCurves));
      ASSERT_TRUE(program.command(measuredOn));
      ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
      for (const Point place : {at(0, 0), at(80, 0), at(40, -20)}) hand.click(plane.map(place));
      const document::NodeId width = program.document().selection().first();
      // In some cases the plane for drawing, that for measuring and that for dragging differ. The
      // part must be judged by the one on which it lies.
      ASSERT_TRUE(program.command(draggedOn));
      tools::selectOnly(program.document(), {part});
      ASSERT_TRUE(program.command(cmd::nodeTool));
      const auto figure = [&] { return std::stod(tools::wordsOf(version, *version.find(width))); };
      // An arrow key leads along the page, as if the node left its plane.
      hand.click(plane.map(at(80, 0)));
      ASSERT_TRUE(program.command(cmd::nudgeDown));
      // The arrow key does not follow the face, so the figure that is expected is worked out from
      // the nodes: the greatest coordinate along the measured axis.
      double farthest = 0;
      for (const Point each : hand.nodesOf(0))
        farthest = std::max(farthest, plane.inverted().map(RealPoint(each)).x);
      EXPECT_NEAR(figure(), farthest / mm, 0.01) << face << " " << draggedOn;
      ASSERT_TRUE(program.command(cmd::undo));
      // The nudge was undone before this, so the corner starts from 80 again and ends at 85.
      hand.drag(plane.map(at(80, 0)), plane.map(at(85, up)));
      EXPECT_NEAR(figure(), 85, 0.5) << face << " " << draggedOn;
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      ASSERT_TRUE(LogObjectDelete(program.document()));
    }
  }
}

TEST_F(Technical, DimensionsHoldOnToTheirCornersWhenAnOutlineOnAPlaneRunsBackwards) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix plane = program.view().drawingPlane();
  // Once as a mere outline and once as a body, whose upper edge is measured then.
  for (const int height : {0, 10}) {
    SCOPED_TRACE(height);
    ASSERT_TRUE(program.command(cmd::bezierTool));
    // The first corner is clicked again at the end, which closes the outline.
    for (const Point corner : {at(0, 0), at(40, 0), at(40, 20), at(0, 20), at(0, 0)})
      hand.click(plane.map(corner));
    const document::NodeId part = program.document().selection().first();
    const Point up = inSpace(0, 0, height);
    if (height > 0) pullUp(up);
    // For a body the places are moved up by its height, so that the clicks fall on the edge of its
    // top.
    const std::string width =
        measured(cmd::slantedDimensionTool, then(plane, Matrix::translation(up.x, up.y)),
                 {at(0, 0), at(40, 0), at(20, -10)});
    const document::NodeId dimension = program.document().selection().first();
    const document::Version& version = program.document().version();
    tools::selectOnly(program.document(), {part});
    ASSERT_TRUE(program.command(cmd::nodeTool));
    // Moves a corner that is not measured, so the lower edge keeps its length. The outline is no
    // rectangle any more.
    hand.drag(plane.map(at(40, 20)), plane.map(at(45, 20)));
    // The corners are numbered the other way round now. A dimension that went by the old numbers
    // would hold on to other corners and show another width.
    ASSERT_TRUE(program.command(cmd::reverseDirection));
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), width);
    ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ADimensionPulledToAHoleAsFarFromBothEdgesIsMeasuredOnThePlate) {
  const document::Version& version = program.document().version();
  const document::Recipe plate(document::RectangleRecipe{80 * mm, 50 * mm}),
      hole(document::EllipseRecipe{10 * mm, 10 * mm});
  // On all three faces, since a way aslant on a face may look like one that leaves it.
  for (const UINT face : {cmd::planeXY, cmd::planeZY, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(face));
    const Matrix plane = program.view().drawingPlane();
    const auto add = [&](document::PathType type, const document::Recipe& recipe, Point corner) {
      const Matrix there = then(Matrix::translation(corner.x, corner.y), plane);
      EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(type, recipe, there)));
    };
    add(document::PathType::rectangle, plate, {});
    // The holes are 10 wide, so their middles are (20, 20) and (60, 20). Each lies 20 from the
    // lower edge and 20 from the nearer side.
    for (const int left : {15, 55}) add(document::PathType::ellipse, hole, at(left, 15));
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {at(0, 0), at(80, 0), at(40, -20)}) hand.click(plane.map(place));
    const document::NodeId width = program.document().selection().first();
    // The dimension is still selected after it was drawn, so the node tool shows its ends.
    ASSERT_TRUE(program.command(cmd::nodeTool));
    for (const auto& [corner, middle] :
         {std::pair(at(80, 0), at(60, 20)), {at(0, 0), at(20, 20)}}) {
      hand.drag(plane.map(corner), plane.map(middle));
      // From 0 to 60, or from 20 to 80, it is 60 both times. The 20 mm upwards are not part of a
      // horizontal distance.
      EXPECT_EQ(tools::wordsOf(version, *version.find(width)), "60") << face;
      ASSERT_TRUE(program.command(cmd::undo));
    }
    // On along the rim, which looks like the way to another height.
    for (const auto& [from, to, words] :
         {std::tuple(at(25, 20), at(20, 25), "65"), {at(20, 25), at(15, 20), "71.59"}}) {
      // From the upper right corner (80, 50) to a place on the rim of the left hole.
      ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
      for (const Point place : {at(80, 50), from, at(30, 60)}) hand.click(plane.map(place));
      const document::NodeId aslant = program.document().selection().first();
      ASSERT_TRUE(program.command(cmd::nodeTool));
      hand.drag(plane.map(from), plane.map(to));
      // The ends lie on the rim at the top and at the left: the root of 60² + 25² is 65, and that
      // of 65² + 30² is 71.59.
      EXPECT_EQ(tools::wordsOf(version, *version.find(aslant)), words) << face;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ADimensionPulledToAPartInPlaceOfAnotherHoldsOnItWithAllEnds) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  // A triangle with its right angle at the lower right. The angle at the origin depends on the
  // height, 45 degrees if it is as high as wide.
  const auto draw = [&](int width, int height) {
    geometry::Path gusset;
    gusset.moveTo({});
    gusset.lineTo(at(width, 0));
    gusset.lineTo(at(width, height));
    gusset.close();
    EXPECT_TRUE(tools::createCurve(program.view(), std::move(gusset)));
    return program.document().selection().first();
  };
  const document::NodeId old = draw(80, 60);
  // Draws a dimension by clicks and answers its number, as it is selected afterwards.
  const auto measure = [&](UINT tool, std::initializer_list<Point> places) {
    EXPECT_TRUE(program.command(tool));
    for (const Point place : places) hand.click(place);
    return program.document().selection().first();
  };
  const document::NodeId width =
      measure(cmd::horizontalDimensionTool, {at(0, 0), at(80, 0), at(40, -20)});
  // The second leg runs through (40, 30), which is on the slope of the old triangle because 30 /
  // 40 equals 60 / 80.
  const document::NodeId slope =
      measure(cmd::angularDimensionTool, {at(0, 0), at(60, 0), at(40, 30), at(30, 10)});
  // The dimensions outlive the part that they measured, with no hold for any of their ends.
  ASSERT_TRUE(LogObjectDelete({program.document(), program.document().handles({old})}));
  const document::NodeId gusset = draw(90, 90);
  ASSERT_TRUE(program.command(cmd::nodeTool));
  for (const auto& [dimension, from, to] :
       {std::tuple(width, at(80, 0), at(90, 0)), {slope, at(40, 30), at(45, 45)}}) {
    tools::selectOnly(program.document(), {dimension});
    // Only one end of each is pulled. The others lie where the new triangle has its corner and its
    // lower edge, and they must take hold of that, too.
    hand.drag(from, to);
  }
  ASSERT_TRUE(
      LogDistortMove({program.document(), program.document().handles({gusset})}, at(10, 5)));
  const document::Version& version = program.document().version();
  // After the move by (10, 5) the figures are those of the new triangle. An end that had stayed
  // behind would change the width to 80 or 100 and the slope as well.
  EXPECT_EQ(tools::wordsOf(version, *version.find(width)), "90");
  EXPECT_EQ(tools::wordsOf(version, *version.find(slope)), "45°");
}

TEST_F(Technical, ADimensionPulledToANewMachineHoldsOnAllPartsOfItThatItMeasures) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  // A housing and its lid.
  const auto draw = [&](int thickness) {
    // The housing reaches from 0 to 40 and the lid from there to 48 or 50, depending on its
    // thickness.
    for (const auto& [low, high] : {std::pair(0, 40), {40, 40 + thickness}}) {
      const document::Recipe part(document::RectangleRecipe{80 * mm, (high - low) * mm});
      const Matrix place = Matrix::translation(0, low * mm);
      EXPECT_TRUE(tools::create(program.view(),
                                tools::shapeOf(document::PathType::rectangle, part, place)));
    }
    // The two objects that were drawn last, the housing first.
    return std::vector{hand.objects()[hand.objects().size() - 2]->id, last()->id};
  };
  const std::vector<document::NodeId> old = draw(8);
  ASSERT_TRUE(program.command(cmd::verticalDimensionTool));
  // From the foot of the housing to the top of its lid, so each end belongs to another part.
  for (const Point place : {at(0, 0), at(0, 48), at(-20, 24)}) hand.click(place);
  const document::NodeId height = program.document().selection().first();
  // Both parts are gone when the new machine is drawn in the same place.
  ASSERT_TRUE(LogObjectDelete({program.document(), program.document().handles(old)}));
  const std::vector<document::NodeId> machine = draw(10);
  ASSERT_TRUE(program.command(cmd::nodeTool));
  tools::selectOnly(program.document(), {height});
  // Only the upper end is pulled, from 48 to 50, to the top of the new lid. The lower one lies at
  // the foot of the new housing already.
  hand.drag(at(0, 48), at(0, 50));
  // Housing and lid move together. The height stays 50 only if the lower end has taken hold of the
  // housing as well.
  ASSERT_TRUE(LogDistortMove({program.document(), program.document().handles(machine)}, at(3, 5)));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(height)), "50");
}

TEST_F(Technical, ADimensionPulledToAnotherPartMeasuresThatAsIfItWereDrawnThere) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const auto add = [&](document::PathType type, const document::Recipe& recipe, Point corner) {
    const Matrix there = Matrix::translation(corner.x, corner.y);
    EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(type, recipe, there)));
  };
  add(document::PathType::rectangle, document::Recipe(document::RectangleRecipe{80 * mm, 50 * mm}),
      {});
  // 11 wide from 14.5 on, so the middle of the hole is (20, 20) and its radius 5.5.
  add(document::PathType::ellipse, document::Recipe(document::EllipseRecipe{11 * mm, 11 * mm}),
      rounded(RealPoint{14.5, 14.5} * mm));
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-10, -40), at(90, 60)));
  // A hole across its middle, its distance from a side, and the height of the plate.
  for (const auto& [from, to, words] :
       {std::tuple(RealPoint{16.7, 15.6}, RealPoint{24.4, 23.3}, "11"),
        {RealPoint{0, 21}, RealPoint{20, 20}, "20"},
        {RealPoint{50, 0}, RealPoint{51.5, 50}, "50"}}) {
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    // Drawn below the plate, where its ends hold on nothing. What it measures is decided by the
    // two drags that follow.
    for (const Point place : {at(0, -30), at(30, -20), at(15, -36)}) hand.click(place);
    const document::NodeId dimension = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::nodeTool));
    hand.drag(at(0, -30), rounded(from * mm));
    // None of the clicks is exact. The ends on the rim are 10.89 apart in a straight line but give
    // the diameter of 11, and the other two pairs are 20.02 and 50.02 apart but give 20 and 50 at
    // right angles to the side.
    hand.drag(at(30, -20), rounded(to * mm));
    const document::Version& version = program.document().version();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), words);
    // Deleted, so that the next one isn't drawn to its lines.
    tools::selectOnly(program.document(), {dimension});
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, WhatMeasuresTheTopOfABodyStaysBesideItWhenThatIsTurnedOrMirrored) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  g_pVGApp->GetAppPrefs().SetCalloutBalloon(true);
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-70, -70), at(70, 70)));
  const CDrawingProfile profile = document.version().data().drawingProfile;
  const Matrix ground = profile.matrixOf(EDrawingPlane::xz);
  const document::Recipe shape(document::RectangleRecipe{40 * mm, 20 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, shape, ground)));
  const document::NodeId foot = document.selection().first();
  const RealPoint up = profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint(at(0, 15)));
  ASSERT_TRUE(LogExtrude(
      document, Each<effects::Extrusion>::alike(
                    {.type = effects::Extrusion::Type::parallelFront, .point = rounded(up)})));
  // The upper side of the body as a plane of its own: the ground moved up by 15 mm. Places are
  // clicked on it as if it were the ground.
  const Matrix top = then(ground, Matrix::translation(up.x, up.y));
  // What is drawn and whether all that it holds on belongs to the body. If not, it isn't expected
  // to follow when the body is changed alone.
  struct Case {
    UINT tool;
    std::vector<Point> places;
    bool goesWithBody = true;
  };
  const Case cases[] = {
      {cmd::slantedDimensionTool, {at(0, 20), at(40, 20), at(20, 32)}},
      {cmd::angularDimensionTool, {at(0, 0), at(40, 0), at(0, 20), at(10, 10)}},
      // One leg ends in the air, as the words of a callout do.
      {cmd::angularDimensionTool, {at(0, 0), at(40, 0), at(-15, 30), at(10, 10)}, false},
      {cmd::calloutTool, {at(40, 20), at(50, 40), at(60, 40)}, false},
  };
  for (const Case& each : cases) {
    // Each dimension stays in the drawing while the next ones are drawn and changed, as they are
    // not deleted in between.
    ASSERT_TRUE(program.command(cmd::planeXZ));
    ASSERT_TRUE(program.command(each.tool));
    for (const Point place : each.places) hand.click(top.map(place));
    ASSERT_TRUE(program.command(cmd::pickTool));
    const document::NodeId id = document.selection().first();
    const auto words = [&] { return figureOf(id); };
    // How far the words are from the first end, measured on the ground in millimetres. A turn or a
    // mirroring leaves that length alone, while the way itself changes its direction.
    const auto beside = [&] {
      const document::DimensionRecipe& now = *tools::dimensionOf(*document.version().find(id));
      return length(ground.inverted().mapVector(RealPoint(now.text) - now.start)) / mm;
    };
    const std::string said = words();
    const double was = beside();
    // First everything is selected, then the body only. In the second case the dimension isn't
    // selected and has to follow through its links.
    for (const bool isBodyAlone : {false, true}) {
      if (isBodyAlone && !each.goesWithBody) continue;
      for (const bool isTurned : {true, false}) {
        SCOPED_TRACE(testing::Message() << each.tool << said << isBodyAlone << isTurned);
        ASSERT_TRUE(program.command(cmd::selectAllObjects));
        if (isBodyAlone) tools::selectOnly(document, {foot});
        const document::MeasuringGround plane(profile.planeOf(EDrawingPlane::xz));
        // A quarter turn about a place beside the body, or a mirroring about the middle of what is
        // selected.
        ASSERT_TRUE(isTurned
                        ? technical::rotateExactly(document, plane, toAngle(90),
                                                   ground.map(at(-60, 0)), false, 0)
                        : technical::flipExactly(document, plane, true, document::centreOfBox, 0));
        // The words of a callout count as its figure here, so they must not change either.
        EXPECT_EQ(words(), said);
        EXPECT_NEAR(beside(), was, 0.1);
        // Each change is taken back before the next one, so all start from the same drawing.
        ASSERT_TRUE(program.command(cmd::undo));
      }
    }
  }
}

TEST_F(Technical, TheHeightOfABodyGoesAlongWhenThatIsTurnedByHalfATurn) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-70, -70), at(70, 70));
  const CDrawingProfile profile = document.version().data().drawingProfile;
  const Matrix ground = profile.matrixOf(EDrawingPlane::xz),
               front = profile.matrixOf(EDrawingPlane::xy);
  const document::Recipe shape(document::RectangleRecipe{30 * mm, 20 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, shape, ground)));
  const document::NodeId foot = document.selection().first();
  const Point up = front.map(at(0, 15));
  // Pulled up by 15 from its foot, so the left front edge that is measured is 15 long.
  ASSERT_TRUE(
      LogExtrude(document, Each<effects::Extrusion>::alike(
                               {.type = effects::Extrusion::Type::parallelFront, .point = up})));
  EXPECT_EQ(measured(cmd::slantedDimensionTool, front, {at(0, 0), at(0, 15), at(-12, 7)}), "15");
  const document::NodeId id = document.selection().first();
  // The way from the first end to the words on the page. Its direction tells on which side of the
  // edge they stand.
  const auto beside = [&] {
    const document::DimensionRecipe& now = *tools::dimensionOf(*document.version().find(id));
    return RealPoint(now.text) - now.start;
  };
  const RealPoint was = beside();
  // Only the body is turned. The height is not selected and follows its edge.
  tools::selectOnly(document, {foot});
  ASSERT_TRUE(technical::rotateExactly(document, profile.planeOf(EDrawingPlane::xz), toAngle(180),
                                       ground.map(at(-60, 0)), false, 0));
  // It stands on the other side of the body now, as its edge does.
  const RealPoint flat = front.inverted().mapVector(was);
  EXPECT_LT(length(beside() - front.mapVector(RealPoint{-flat.x, flat.y})), 10);
}

TEST_F(Technical, ABlockThatWasTurnedAndTurnedBackIsAsDeepAtItsFootAsItIsMade) {
  lookWithoutGrid(at(-70, -70), at(70, 70));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // 35 wide, 40 deep and 60 high, so from the front the body hides much of what lies behind its
  // foot.
  const WNodeHandle block =
      standing(document::PathType::rectangle,
               document::Recipe(document::RectangleRecipe{35 * mm, 40 * mm}), {}, 60 * mm);
  const Matrix ground =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  // The depth is measured along the right edge of the foot, from the front corner to the rear one.
  ASSERT_EQ(measured(cmd::slantedDimensionTool, ground, {at(35, 0), at(35, 40), at(50, 20)}), "40");
  const document::NodeId depth = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::pickTool));
  tools::selectOnly(program.document(), {block.GetStaticID()});
  program.settle();
  // One end lies hidden behind the block in between.
  for (const double angle : {90, 0}) program.numberField(cmd::rotationAngle).change(angle);
  // 10 mm more in depth must reach the dimension, which needs both ends to hold on the same edge
  // as at the beginning.
  program.numberField(cmd::objectSize, 1).change(50 * mm);
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(depth)), "50");
}

TEST_F(Technical, ACalloutStaysOnTheFootOfABodyThatLosesWhatABlockOnItHides) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  // A base of 160 by 100 and a block that covers a small part of it.
  const document::Recipe base(document::RectangleRecipe{160 * mm, 100 * mm}),
      block(document::RectangleRecipe{20 * mm, 30 * mm});
  const Matrix front =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const WNodeHandle lower = standing(document::PathType::rectangle, base, {}, 20 * mm);
  ASSERT_TRUE(program.command(cmd::calloutTool));
  // The tip is set on the lower front edge of the base, 30 mm from its corner. The block that is
  // drawn later does not reach there.
  for (const Point place : {at(30, 0), at(40, -20), at(50, -20)}) hand.click(front.map(place));
  test_input::type(program.view(), "Base");
  ASSERT_TRUE(program.command(cmd::pickTool));
  const document::NodeId callout = program.document().selection().first();
  const WNodeHandle upper = standing(document::PathType::rectangle, block, at(60, 40), 30 * mm);
  // Where the callout points to. The words do not matter here.
  const auto tip = [&] {
    return tools::dimensionOf(*program.document().version().find(callout))->start;
  };
  const Point before = tip();
  // Cuts away from the parts what is hidden by others. The base gets a new outline by that, and
  // the callout has to find its place on the edge again.
  IDrawShapingData data{.kind = IDrawShapingData::Kind::trimHidden};
  ASSERT_TRUE(LogWeld({program.document(), {lower, upper}}, data));
  // Compared exactly, since nothing at the front edge was moved or cut.
  EXPECT_EQ(tip(), before);
}

TEST_F(Technical, BoltsStayAsFarApartOnTheirTopsOnceHiddenPartsAreTrimmed) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-20, -60), at(130, 60));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // The plate is 10 thick. The bolts stand on it and reach up to 25.
  std::vector<document::NodeId> parts{block({}, 0, at(100, 60), 10)};
  // The numbers of all three parts are collected, as the measuring that follows takes the
  // selection for itself.
  for (const int right : {20, 80}) {
    column({double(right), 20, 10}, 5, 15);
    parts.push_back(document.selection().first());
  }
  // Between the middles of the upper ends, at 20 and 80 across, the distance is 60.
  ASSERT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(20, 20, 25), inSpace(80, 20, 25), inSpace(50, -5, 25)}),
            "60");
  const document::NodeId distance = document.selection().first();
  ASSERT_TRUE(program.command(cmd::pickTool));
  tools::selectOnly(document, parts);
  // The three bodies are cut at once. What the dimension holds on is replaced or changed, but the
  // middles of the tops stay in sight and stay 60 apart.
  ASSERT_TRUE(program.command(cmd::trimHiddenPartsAtOnce));
  EXPECT_EQ(figureOf(distance), "60");
}

TEST_F(Technical, ADistanceFollowsItsBlocksAlsoOnceHiddenPartsAreTrimmed) {
  lookWithoutGrid(at(-60, -80), at(160, 100));
  block({}, -5, at(140, 80), 5);
  // 60 high and farther back than the next one. Its measured corner is the upper right one at the
  // front.
  block(at(20, 40), 0, at(20, 20), 60);
  block(at(90, 10), 0, at(20, 20), 25);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(40, 40, 60), inSpace(90, 10, 25), inSpace(60, -15, 0)}),
            "50");
  const document::NodeId distance = program.document().selection().first();
  // The dimension is selected and goes through the command together with the blocks.
  ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects) &&
              program.command(cmd::trimHiddenPartsAtOnce));
  tools::selectOnly(program.document(), {});
  // The block is picked by a click on its front, 10 to 20 mm wide around the place, and not by its
  // old number, since trimming may have put other objects in its place.
  hand.click(inSpace(100, 10, 12));
  // The right block goes 10 farther to the right. The figure follows from 50 to 60 only if the end
  // still holds on it.
  ASSERT_TRUE(LogDistortMove(program.document(), inSpace(10, 0, 0)));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "60");
}

TEST_F(Technical, WhatMeasuresTheFrontStaysLegibleBelowItWhenAllIsMirroredOrTurned) {
  use("Cabinet");
  lookWithoutGrid(at(-70, -70), at(130, 110));
  (void)block({}, 0, at(100, 70), 4);
  ASSERT_TRUE(program.command(cmd::planeXY) && program.command(cmd::horizontalDimensionTool));
  // The words are put 15 mm below the middle of the lower front edge. That is the place that is
  // checked after each change.
  for (const Point each : {inSpace(0, 0, 0), inSpace(100, 0, 0), inSpace(50, 0, -15)})
    hand.click(each);
  const document::NodeId width = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::planeXZ));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  program.settle();
  const NumberField angle = program.numberField(cmd::rotationAngle);
  // Adds to the angle that the field shows, so that the two turns cancel out.
  const auto turn = [&](double degrees) { angle.change(angle.value().value_or(0) + degrees); };
  // The steps follow on one another without undo, so each has to cope with what the one before has
  // left.
  const std::function<void()> steps[] = {
      [&] { ASSERT_TRUE(program.command(cmd::mirrorTopToBottom)); },
      [&] { ASSERT_TRUE(program.command(cmd::mirrorLeftToRight)); }, [&] { turn(90); },
      [&] { turn(-90); }};
  for (const auto& step : steps) {
    SCOPED_TRACE(&step - steps);
    step();
    const document::Version& version = program.document().version();
    const document::DimensionRecipe& recipe = *tools::dimensionOf(*version.find(width));
    // Across the way in which they run, letters have all of their height, or that of the side.
    const Matrix& letters = version.find(tools::textObjectOf(version, width))->transformation;
    // The determinant is the area of a letter of one by one, and divided by the length of its foot
    // it gives the height at right angles to that. It is 1 for upright letters and falls when they
    // are slanted or squeezed.
    EXPECT_GT(std::abs(letters.determinant()) / length(letters.mapVector({1, 0})), 0.7);
    const RealPoint middle = (RealPoint(recipe.start) + recipe.end) * 0.5;
    // Whichever side has come to the front, the words are to be 15 mm below the middle between the
    // ends, within a millimetre.
    EXPECT_LT(length(RealPoint(recipe.text) - middle - inSpace(0, 0, -15)), mm);
  }
}

TEST_F(Technical, ACalloutStaysAsFarAlongTheEdgeOfAPinThatIsMirrored) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -60), at(80, 80));
  const CDrawingProfile profile = document.version().data().drawingProfile;
  const document::Recipe round(document::EllipseRecipe{8 * mm, 8 * mm});
  const document::NodeId pin =
      filled(document::PathType::ellipse, round, profile.matrixOf(EDrawingPlane::zy)).GetStaticID();
  // Asks for the shape anew each time, since each change makes another state of the document.
  const auto shapeNow = [&]() -> const document::Node& { return *document.version().find(pin); };
  // The pin is 30 long and runs along the axis to the right.
  const RealPoint along = profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint(at(30, 0)));
  const effects::Extrusion record{.type = effects::Extrusion::Type::parallelBack,
                                  .point = rounded(along)};
  ASSERT_TRUE(LogExtrude(document, Each<effects::Extrusion>::alike(record)));
  std::optional<RealPoint> foot;
  for (const document::NodeId part :
       document::partsOf(document.version(), bodyOf(document.version(), shapeNow())->id))
    for (const geometry::Segment& side : document::sidesOf(*document.version().find(part)))
      if (side.isLine) foot = dot(side.end - side.start, along) > 0 ? side.start : side.end;
  ASSERT_TRUE(foot);
  // A pixel beside the pin.
  const RealPoint out = *foot - document.version().box(shapeNow()).centre();
  // Goes one pixel outwards, away from the middle of the round end, so that the clicks do not lie
  // on the edge itself.
  const RealPoint beside = *foot + out * (hand.pixel() / length(out));
  // Places at a fifth, the middle and four fifths of the edge. In the middle a callout that is
  // counted from the wrong end would look right.
  for (const double part : {0.2, 0.5, 0.8}) {
    ASSERT_TRUE(program.command(cmd::calloutTool));
    for (const Point place : {rounded(beside + along * part), at(50, 60), at(60, 60)})
      hand.click(place);
    test_input::type(program.view(), "14");
    ASSERT_TRUE(program.command(cmd::pickTool));
    const document::NodeId callout = document.selection().first();
    const Matrix before = shapeNow().transformation;
    for (const UINT flip : {cmd::mirrorLeftToRight, cmd::mirrorTopToBottom}) {
      tools::selectOnly(document, {pin});
      ASSERT_TRUE(program.command(flip));
      const RealPoint tip(tools::dimensionOf(*document.version().find(callout))->start);
      // What the mirroring did to the round end, taken from its place before and after. It leads
      // the foot of the edge to its new place.
      const Matrix change = then(before.inverted(), shapeNow().transformation);
      // The tip must be as far along the edge as before, counted from that foot in the direction
      // in which the pin runs. A millimetre is allowed for the click beside it.
      EXPECT_LT(length(tip - (change.map(*foot) + along * part)), mm) << part << flip;
      ASSERT_TRUE(program.command(cmd::undo));
    }
  }
}

TEST_F(Technical, ACalloutAmidTheFrontOfABlockTurnsWithThatAboutTheMiddleOfTheBlock) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -60), at(100, 100));
  const CDrawingProfile& profile = document.version().data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy);
  // 60 wide, 20 deep and 40 high. The callout points to its front, not to a corner or an edge of
  // that.
  const document::NodeId foot = block({}, 0, at(60, 20), 40);
  const RealPoint back = profile.matrixOf(EDrawingPlane::xz).mapVector(RealPoint(at(0, 20)));
  // There the far edge of its foot runs behind the front.
  const RealPoint behind = front.inverted().mapVector(back);
  // A place on that hidden edge, half way along, and yet on the front as well. So the same click
  // could mean either of them.
  const RealPoint tip{30 * mm + behind.x / 2, behind.y};
  ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::calloutTool));
  for (const Point place : {rounded(front.map(tip)), at(20, 80), at(30, 80)}) hand.click(place);
  test_input::type(program.view(), "Block");
  ASSERT_TRUE(program.command(cmd::pickTool));
  const document::NodeId callout = document.selection().first();
  // The middle of the foot on the page, which must stay when the block turns about itself.
  const RealPoint middle = document.version().box(*document.version().find(foot)).centre();
  // The callout is selected with the block, since it is to be turned like a part of it.
  tools::selectOnly(document, {foot, callout});
  program.settle();
  program.numberField(cmd::rotationAngle).change(180);
  const document::Version& version = document.version();
  EXPECT_LT(length(version.box(*version.find(foot)).centre() - middle), 5);
  // After the half turn the front is the rear. What was so far from its left side is as far from
  // its right one now, as high as before and 20 mm farther back.
  const RealPoint now = front.map(RealPoint{60 * mm - tip.x, tip.y}) + back;
  EXPECT_LT(length(RealPoint(tools::dimensionOf(*version.find(callout))->start) - now),
            hand.pixel());
}

TEST_F(Technical, FiguresAndCalloutsStayAboveAMachineThatIsTurnedOrMirroredOnTheFloor) {
  WVGDoc& document = program.document();
  program.app().GetAppPrefs().SetCalloutBalloon(true);
  // These two are stored and called later, once the drawing is there. The angle is copied into the
  // inner function, because the outer one has ended by then.
  const auto mirror = [&] { ASSERT_TRUE(program.command(cmd::mirrorLeftToRight)); };
  const auto turn = [&](double angle) {
    return [this, angle] { program.numberField(cmd::rotationAngle).change(angle); };
  };
  // What was drawn to the right comes to the left only where the floor runs across the page.
  for (const auto& [name, change, side] :
       {std::tuple<const char*, std::function<void()>, int>("Isometric", mirror, 1),
        {"Isometric", turn(90), 1},
        {"Isometric", turn(180), -1},
        {"Cabinet", mirror, -1},
        {"Cabinet", turn(180), -1}}) {
    SCOPED_TRACE(name);
    use(name);
    lookWithoutGrid(at(-60, -60), at(160, 130));
    (void)block({}, 0, at(60, 40), 20);
    ASSERT_TRUE(program.command(cmd::planeXY));
    // The figure is written 15 mm above the upper edge of the block.
    ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {inSpace(0, 0, 20), inSpace(60, 0, 20), inSpace(30, 0, 35)}),
              "60");
    const document::NodeId width = document.selection().first();
    ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::calloutTool));
    const RealPoint tip(inSpace(40, 20, 20));
    // The tip lies on the top of the block, and the callout goes 40 up, with its corner at 10 and
    // its words at 20 to the right.
    for (const Point way : {Point(), at(10, 40), at(20, 40)}) hand.click(rounded(tip + way));
    const document::NodeId callout = document.selection().first();
    ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects));
    change();
    const auto& now = *tools::dimensionOf(*document.version().find(callout));
    // The sign tells on which side the callout is to be. Its height of 40 is expected in all
    // cases, so nothing may have been put upside down.
    EXPECT_LT(length(RealPoint(now.vertex) - now.start - at(10 * side, 40)), 0.5 * mm);
    EXPECT_LT(length(RealPoint(now.text) - now.start - at(20 * side, 40)), 0.5 * mm);
    const auto& line = *tools::dimensionOf(*document.version().find(width));
    // The words of the width have to be at least 10 mm above the middle of its line, wherever that
    // has come to lie.
    EXPECT_GT(line.text.y, line.start.y / 2 + line.end.y / 2 + 10 * mm);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

TEST_F(Technical, ACalloutBesideAFigureHoldsOnThePlateThatIsClickedThere) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -60), at(80, 80));
  const document::Recipe recipe(document::RectangleRecipe{60 * mm, 40 * mm});
  const WNodeHandle plate = filled(document::PathType::rectangle, recipe, {});
  // The figure is written inside the plate, 15 mm above the lower edge, so the next click near it
  // may mean the figure or the plate.
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {}, {{}, at(60, 0), at(30, 15)}), "60");
  const Rect figure = document.version().box(*last());
  ASSERT_TRUE(program.command(cmd::calloutTool));
  // The tip is set just beside a corner of the box around the figure.
  for (const Point place : {hand.beside({figure.right, figure.top}, 5, 5), at(50, 60), at(60, 60)})
    hand.click(place);
  test_input::type(program.view(), "Plate");
  ASSERT_TRUE(program.command(cmd::pickTool));
  const document::NodeId callout = document.selection().first();
  const auto tip = [&] {
    return RealPoint(tools::dimensionOf(*document.version().find(callout))->start);
  };
  const RealPoint before = tip();
  // Only the plate is turned, about the origin. If the callout holds on the plate, its tip makes
  // the same turn.
  ASSERT_TRUE(LogDistortRotate({document, {plate}}, toAngle(90), {}));
  EXPECT_LT(length(tip() - Matrix::rotation(90).map(before)), 5);
}

TEST_F(Technical, APlateThatWasTurnedOnItsPlaneAndStretchedThereKeepsItsFigures) {
  use("Isometric");
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // The plate of 40 by 20 is drawn on the ground and measured along two of its sides.
  const Matrix top = program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const document::Recipe recipe(document::RectangleRecipe{40 * mm, 20 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, recipe, top)));
  const WNodeHandle plate = program.document().TreeMgr()->FirstSelected();
  std::vector<document::NodeId> dimensions;
  // Both dimensions begin at the origin, one along the long side and one along the short one.
  for (const Point corner : {at(40, 0), at(0, 20)}) {
    (void)measured(cmd::slantedDimensionTool, top, {{0, 0}, corner, at(-10, -10)});
    dimensions.push_back(program.document().selection().first());
  }
  ASSERT_TRUE(program.command(cmd::pickTool));
  program.document().TreeMgr()->ClearSel();
  program.document().TreeMgr()->SelectNode(plate);
  program.settle();
  // After 45 degrees the plate takes (40 + 20) times 0.7071, or 42.43 mm, across.
  program.numberField(cmd::rotationAngle).change(45);
  program.settle();
  // 71 instead of 42.43 is a stretch by 1.673 along the axis only, so the sides are no longer at
  // right angles and the figures have to be worked out anew.
  program.numberField(cmd::objectSize).change(71 * mm);
  program.settle();
  const document::Version& version = program.document().version();
  // The long side ran 28.28 across and 28.28 to the back. It runs 47.33 and 28.28 now, which is
  // 55.14, and the short one is half of that.
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimensions[0])), "55.14");
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimensions[1])), "27.57");
}

/// As when a symbol becomes wider in its library, and one of its places is turned.
TEST_F(Technical, AGapIsTrueWhenThePartsAtItsEndsGrowOneAcrossAndTheOtherOneUp) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const Matrix front =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const document::Recipe recipe(document::RectangleRecipe{20 * mm, 20 * mm});
  // Once the ends are level, once one of them lies 15 higher, so the gap runs along its dimension
  // or aslant to it.
  for (const int step : {0, 15}) {
    const WNodeHandle one = filled(document::PathType::rectangle, recipe, front);
    const WNodeHandle other = filled(document::PathType::rectangle, recipe,
                                     then(Matrix::translation(50 * mm, step * mm), front));
    // The first square ends at 20 and the other one begins at 50.
    EXPECT_EQ(
        measured(cmd::horizontalDimensionTool, front, {at(20, 20), at(50, 20 + step), at(35, 45)}),
        "30");
    const document::NodeId gap = program.document().selection().first();
    const Point up = rounded(front.mapVector(RealPoint(at(0, 10)))),
                across = rounded(front.mapVector(RealPoint(at(-10, 0))));
    // Both squares are moved within one change, so the dimension sees the two new places at the
    // same time and cannot follow them one by one.
    ASSERT_TRUE(Unlogged::edit(program.document(), [&](document::Draft& draft) {
      // The first goes 10 up, which does not count across. The other one goes 10 to the left, so
      // 20 are left of the 30.
      draft.shift(one.GetStaticID(), up.x, up.y);
      draft.shift(other.GetStaticID(), across.x, across.y);
      return Result();
    }));
    const document::Version& version = program.document().version();
    EXPECT_EQ(tools::wordsOf(version, *version.find(gap)), "20") << step;
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ABoltThatTurnsAboutItsHubStaysAsFarFromThatWhicheverWasClickedFirst) {
  lookWithoutGrid(at(-40, -40), at(50, 40));
  const auto addDisc = [&](RealPoint corner, int size) {
    const document::Recipe disc(document::EllipseRecipe{size * mm, size * mm});
    return filled(document::PathType::ellipse, disc, Matrix::translation(corner.x, corner.y));
  };
  // The hub is 12 wide about the origin, and the bolt is 8 wide about (30, 0).
  addDisc(at(-6, -6), 12);
  const WNodeHandle bolt = addDisc(at(26, -4), 8);
  std::vector<document::NodeId> distances;
  // The same distance from hub to bolt and from bolt to hub, because the end that turns is the
  // second one in one case and the first one in the other.
  for (const auto& places : {std::array{at(0, 0), at(30, 0)}, std::array{at(30, 0), at(0, 0)}}) {
    ASSERT_EQ(measured(cmd::horizontalDimensionTool, {}, {places[0], places[1], at(15, -20)}),
              "30");
    distances.push_back(program.document().selection().first());
  }
  // The bolt goes round the hub to (0, 30). Counted across the page, the distance would be 0 now.
  // As one end stays in the middle of the turn, the dimension turns about it and keeps its 30.
  ASSERT_TRUE(LogDistortRotate({program.document(), {bolt}}, toAngle(90), {}));
  const document::Version& version = program.document().version();
  for (const document::NodeId each : distances)
    EXPECT_EQ(tools::wordsOf(version, *version.find(each)), "30");
}

TEST_F(Technical, ABlockOnAnotherOneIsMeasuredOnTheBaseOfBothAlsoOnceItIsTurnedOrWider) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  use("Dimetric");
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const CDrawingProfile& profile = program.document().version().data().drawingProfile;
  const Matrix ground = profile.matrixOf(EDrawingPlane::xz);
  // A place on the ground at the given height. The second axis of the profile is the way upwards.
  const auto placeAt = [&](Point place, int height) {
    return ground.map(RealPoint(place)) + profile.axes()[1] * double(height * mm);
  };
  // Draws the foot on a plane at its height and pulls it up from there, so blocks can be put on
  // one another.
  const auto block = [&](Point corner, int foot, Point size, int height) {
    const RealPoint place = placeAt(corner, foot);
    const WNodeHandle shape = filled(document::PathType::rectangle,
                                     document::Recipe(document::RectangleRecipe{size.x, size.y}),
                                     then(ground, Matrix::translation(place.x, place.y)));
    pullUp(rounded(profile.axes()[1] * double(height * mm)));
    return shape;
  };
  // A base 5 high, a block on it from 5 to 11, and the upper one from 11 to 15.
  block({}, 0, at(80, 50), 5);
  block(at(20, 10), 5, at(30, 24), 6);
  const WNodeHandle upper = block(at(26, 14), 11, at(14, 10), 4);
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  // From the corner of the base to the upper left front corner of the topmost block, which are 26
  // apart across.
  for (const RealPoint place : {placeAt({}, 5), placeAt(at(26, 14), 15), placeAt(at(10, -10), 5)})
    hand.click(rounded(place));
  const document::NodeId dimension = program.document().selection().first();
  const auto figure = [&] {
    const document::Version& version = program.document().version();
    return tools::wordsOf(version, *version.find(dimension));
  };
  ASSERT_EQ(figure(), "26");
  // The upper block is 14 by 10 about (33, 19). Its measured corner goes from 7 to the left and 5
  // to the front to 5 to the right and 7 to the front, which is 38.
  ASSERT_TRUE(turnOnFloor(upper, 90));
  EXPECT_EQ(figure(), "38");
  ASSERT_TRUE(program.command(cmd::undo));
  tools::selectOnly(program.document(), {upper.GetStaticID()});
  program.settle();
  // Back in its place it grows from 14 to 20 about the same middle, so its left side moves from 26
  // to 23.
  program.numberField(cmd::objectSize).change(20 * mm);
  EXPECT_EQ(figure(), "23");
}

/// In isometric projection the place below one corner of the pocket is seen in another one.
TEST_F(Technical, WhatIsCutIntoABossKeepsItsDistancesOnTheBaseWhateverBecomesOfIt) {
  WVGDoc& document = program.document();
  const document::Version& version = document.version();
  lookWithoutGrid(at(-30, -50), at(160, 90));
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    const CDrawingProfile& profile = version.data().drawingProfile;
    const Matrix ground = profile.matrixOf(EDrawingPlane::xz);
    // Gives the place on the page of a point at some height, rounded as clicks and nodes are.
    const auto placeAt = [&](double x, double y, int height) {
      return rounded(ground.map(RealPoint{x, y} * double(mm)) +
                     profile.axes()[1] * double(height * mm));
    };
    // A base 12 high with two bosses on it, one up to 17 with a hole and one up to 22 with the
    // pocket.
    block({}, 0, at(120, 80), 12);
    block(at(10, 20), 12, at(30, 40), 5);
    const Point hole = placeAt(21, 36, 17);
    (void)filled(document::PathType::ellipse,
                 document::Recipe(document::EllipseRecipe{8 * mm, 8 * mm}),
                 then(ground, Matrix::translation(hole.x, hole.y)));
    block(at(60, 20), 12, at(50, 50), 10);
    geometry::Path outline;
    // An outline in the shape of an L on top of the higher boss. It is 20 wide, from 70 to 90,
    // with an inner corner at (80, 40).
    outline.moveTo(placeAt(70, 30, 22));
    for (const RealPoint corner : {RealPoint{90, 30}, {90, 40}, {80, 40}, {80, 50}, {70, 50}})
      outline.lineTo(placeAt(corner.x, corner.y, 22));
    outline.close();
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(outline)));
    const document::NodeId pocket = document.selection().first();
    std::vector<document::NodeId> dimensions;
    for (const auto& [from, to] : {std::pair(placeAt(0, 0, 12), placeAt(70, 30, 22)),
                                   {placeAt(0, 0, 12), placeAt(80, 50, 22)},
                                   {placeAt(25, 40, 17), placeAt(70, 30, 22)}}) {
      ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
      // The figures are 70, 80 and 45 at first: two corners of the pocket from the side of the
      // base, and one of them from the middle of the hole at 25.
      for (const Point place : {from, to, placeAt(40, -20, 12)}) hand.click(place);
      dimensions.push_back(document.selection().first());
    }
    const auto figures = [&] {
      std::vector<std::string> all;
      for (const document::NodeId each : dimensions)
        all.push_back(tools::wordsOf(version, *version.find(each)));
      return all;
    };
    using Figures = std::vector<std::string>;
    tools::selectOnly(document, {pocket});
    program.settle();
    // From 20 to 30 about the middle at 80, so the left side goes to 65 while the corner at 80
    // stays. 65 - 25 makes 40.
    program.numberField(cmd::objectSize).change(30 * mm);
    EXPECT_EQ(figures(), Figures({"65", "80", "40"}));
    ASSERT_TRUE(program.command(cmd::undo));
    geometry::Path longer = *version.find(pocket)->path;
    // In a closed outline the first and the last point are the same corner, so both have to be
    // moved.
    longer.points.front() = longer.points.back() = placeAt(66, 30, 22);
    ASSERT_TRUE(LogCurveEdit(document.handle(pocket), std::move(longer)));
    // Only the corner at 70 has gone to 66. The figure of 80 belongs to another corner and stays.
    EXPECT_EQ(figures(), Figures({"66", "80", "41"}));
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    // Everything turns together, so the distances are as before, although they run to the back
    // now.
    program.numberField(cmd::rotationAngle).change(90);
    EXPECT_EQ(figures(), Figures({"66", "80", "41"}));
    ASSERT_TRUE(LogObjectDelete(document));
  }
}

TEST_F(Technical, ABoardThatIsMeasuredAmidALowerEdgeMayGrowByAsMuchAsItIsThick) {
  lookWithoutGrid(at(-20, -20), at(100, 60));
  use("Cabinet");
  // 60 wide, 40 deep and 5 thick, drawn in the projection in which the depth runs aslant at the
  // right.
  const document::Recipe top(document::RectangleRecipe{60 * mm, 40 * mm});
  const document::NodeId board =
      standing(document::PathType::rectangle, top, {}, 5 * mm).GetStaticID();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // The second end lies amid the lower right edge, 25 mm from the front.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, program.view().drawingPlane(),
                     {at(0, 0), at(60, 25), at(20, -10)}),
            "60");
  const document::NodeId dimension = program.document().selection().first();
  tools::selectOnly(program.document(), {board});
  constexpr int left = 4;
  // With the left side held, all of the growth goes to the right, where the end is measured.
  program.app().GetAppPrefs().SetAnchor(left);
  // 5 mm more are as much as the board is thick, so the old place of the end may lie on another
  // edge now. The end must go on with its own one, to 65.
  program.numberField(cmd::objectSize).change(65 * mm);
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "65");
}

TEST_F(Technical, BlocksAreAsFarApartAsTheyStandHoweverTheyWereDrawnAlsoWhenTheyGrowAndTurn) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-40, -60), at(120, 80));
  const document::Version& version = document.version();
  const CDrawingProfile& profile = version.data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy),
               ground = profile.matrixOf(EDrawingPlane::xz);
  // A place in space on the page: across and to the back on the ground, and the height along the
  // front.
  const auto place = [&](int x, int z, int height) {
    return rounded(ground.map(RealPoint(at(x, z))) + front.mapVector(RealPoint(at(0, height))));
  };
  // The corner to the right of its top that lies in front, and that behind.
  for (const bool isByFront : {false, true})
    for (const int z : {5, 20}) {
      SCOPED_TRACE(testing::Message() << (isByFront ? "by its front, " : "by its top, ") << z);
      (void)block({}, 0, at(20, 20), 10);
      // Gives the selected shape a depth. Called again, it replaces the depth that it had.
      const auto deepen = [&](Point way) {
        const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack, .point = way};
        ASSERT_TRUE(LogExtrude(document, Each<effects::Extrusion>::alike(body)));
      };
      // Both ways make the same body, from 50 to 70 across, from 5 to 20 to the back and up to 25.
      // It is drawn once by its front at the foot and once by its top.
      const Point corner = place(50, 5, isByFront ? 0 : 25);
      const document::Recipe side(document::RectangleRecipe{20 * mm, (isByFront ? 25 : 15) * mm});
      const WNodeHandle shape =
          filled(document::PathType::rectangle, side,
                 then(isByFront ? front : ground, Matrix::translation(corner.x, corner.y)));
      deepen(isByFront ? place(0, 15, 0) : place(0, 0, -25));
      const document::Subject drawn{document, {shape}};
      ASSERT_TRUE(program.command(cmd::planeXZ));
      // From 20 to 70 it is 50 across, and the second dimension tells 5 or 20 to the back,
      // depending on the corner.
      EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                         {place(20, 0, 10), place(70, z, 25), place(30, -20, 0)}),
                "50");
      const document::NodeId across = document.selection().first();
      EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                         {place(20, 0, 10), place(70, z, 25), place(90, 0, 0)}),
                std::to_string(z));
      const document::NodeId deep = document.selection().first();
      // Both figures in one text, so that a failure shows them side by side.
      const auto words = [&] {
        return tools::wordsOf(version, *version.find(across)) + " " +
               tools::wordsOf(version, *version.find(deep));
      };
      constexpr int bottomLeft = 5;
      // Growing higher is done from the lower left corner, by a stretch of the front or by a
      // greater depth below the top. Neither changes a place on the ground.
      tools::selectOnly(document, {shape.GetStaticID()});
      if (isByFront)
        ASSERT_TRUE(
            LogDistortProjectedStretch(drawn, {profile, EDrawingPlane::xy}, 1, 2, bottomLeft));
      else
        deepen(place(0, 0, -35));
      EXPECT_EQ(words(), "50 " + std::to_string(z)) << "higher";
      ASSERT_TRUE(program.command(cmd::undo));
      // Half as wide again from the left is 30 instead of 20, so the measured corner goes from 70
      // to 80 and the distance to 60.
      ASSERT_TRUE(LogDistortProjectedStretch(
          drawn, {profile, isByFront ? EDrawingPlane::xy : EDrawingPlane::xz}, 1.5, 1, bottomLeft));
      EXPECT_EQ(words(), "60 " + std::to_string(z)) << "wider";
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      // Those that were drawn by their fronts topple there.
      if (!isByFront) {
        ASSERT_TRUE(
            LogDistortProjectedRotate(document, {profile, EDrawingPlane::xz}, toAngle(90), {}));
        EXPECT_EQ(words(), "60 " + std::to_string(z)) << "turned";
      }
      ASSERT_TRUE(LogObjectDelete(document));
    }
}

TEST_F(Technical, BlocksMeasuredAmidTheirSidesAreAsFarApartWhenAllIsTurnedOrMirrored) {
  WVGDoc& document = program.document();
  const document::Version& version = document.version();
  lookWithoutGrid(at(-40, -40), at(120, 100));
  // Draws the top of a block at its height and lets it reach down to the ground, so the given size
  // is that of the top.
  const auto sink = [&](std::array<double, 3> corner, Point size) {
    drawFace(cmd::planeXZ, corner, size);
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = inSpace(0, 0, -corner[2])};
    ASSERT_TRUE(LogExtrude(document, Each<effects::Extrusion>::alike(body)));
  };
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"}) {
    use(name);
    // Amid an upper edge, and amid a lower one.
    for (const int height : {9, 0}) {
      SCOPED_TRACE(testing::Message() << name << height);
      // 44 wide from 10 on and 5 high. The next one reaches from 60 to 75 and is 9 high.
      sink({10, 40, 5}, at(44, 20));
      sink({60, 30, 9}, at(15, 10));
      // The left side of the first block and the right side of the second one, both amid an edge,
      // 65 apart across.
      EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                         {inSpace(10, 52, 5), inSpace(75, 36, height), inSpace(40, -10, 0)}),
                "65");
      const document::NodeId distance = document.selection().first();
      ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects));
      // After mirroring, the sides that were measured lie the other way round, and edges that were
      // seen may be hidden.
      ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
      EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "65") << "mirrored";
      // Taken back, so that the turn starts from the drawing as it was measured.
      ASSERT_TRUE(program.command(cmd::undo));
      ASSERT_TRUE(LogDistortProjectedRotate(document,
                                            {version.data().drawingProfile, EDrawingPlane::xz},
                                            toAngle(90), inSpace(40, 40, 0)));
      EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "65") << "turned";
      ASSERT_TRUE(LogObjectDelete(document));
    }
  }
}

/// Right above its foot lies its other side.
TEST_F(Technical, AWallAsThickAsItsPlateIsMeasuredAmidItsSideAlsoWhenAllIsMirrored) {
  lookWithoutGrid(at(-40, -40), at(150, 100));
  block({}, 0, at(100, 70), 4);
  // The wall stands on the right edge of the plate. It is 4 thick, as the plate is, and reaches
  // from 4 to 9 in height.
  block(at(96, 0), 4, at(4, 70), 5);
  block(at(40, 40), 4, at(10, 16), 20);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // From the outer side of the wall at 100, amid its upper edge, to the corner at 40 it is 60. The
  // inner side at 96 would give 56.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(100, 30, 9), inSpace(40, 44, 24), inSpace(60, -20, 0)}),
            "60");
  const document::NodeId distance = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects));
  // The wall comes to the left. Its outer and its inner side have to be told apart there, too.
  ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "60");
}

TEST_F(Technical, TextFlowsAroundTheSidesOfABodyAlsoWhenThatGetsDeeper) {
  WVGDoc& document = program.document();
  const WNodeHandle text = createFramedText(document, {-60 * mm, 90 * mm, 100 * mm, -40 * mm});
  std::string words;
  // Enough words to fill the frame with lines behind both bodies.
  for (int i = 0; i < 90; ++i) words += "Put on the cover. ";
  ASSERT_TRUE(setWords(text, words) && LogObjectCreate({document, {text}}));
  // From one of them the sides run behind its shape, from the other in front of that.
  const document::NodeId housing = blockByFront({-20, 0, 20}, at(20, 20), 10),
                         foot = block(at(20, 0), 0, at(20, 20), 10);
  // Counts the lines of the text whose room, from the top of the letters to their foot, touches
  // the box around the whole body with its sides.
  const auto linesOn = [&](document::NodeId part) {
    const document::Version& version = document.version();
    const Rect body = version.box(*bodyOf(version, *version.find(part)));
    const document::Node& frame = *version.find(text.GetStaticID());
    return std::ranges::count_if(frame.details->layout->lines(0), [&](const text::Line& line) {
      const Rect room{toUnit(line.start.x), toUnit(line.start.y + line.ascent), toUnit(line.end.x),
                      toUnit(line.end.y + line.descent)};
      return frame.transformation.mapBox(room).touches(body);
    });
  };
  for (const document::NodeId part : {housing, foot}) {
    // Tells that lines run through the body at first. Otherwise the 0 below would prove nothing.
    EXPECT_GT(linesOn(part), 0);
    tools::selectOnly(document, {part});
    // The text keeps a millimetre away from the box on both sides.
    const Each<CTxtRepelInfo> around = Each<CTxtRepelInfo>::alike({text::Wrap::boxBoth, mm});
    ASSERT_TRUE(LogTextRepel(document, around));
    EXPECT_EQ(linesOn(part), 0);
    // Twice as deep in the direction that it has, so the room that is kept free must grow with the
    // sides and not only with the shape.
    Each<effects::Extrusion> deeper(
        [](effects::Extrusion& own) { own.point = rounded(RealPoint(own.point) * 2); });
    ASSERT_TRUE(LogExtrude(document, deeper));
    EXPECT_EQ(linesOn(part), 0);
    // A stretch changes shape and depth at once, and the text has to give way again.
    ASSERT_TRUE(LogDistortStretch(document, 1.5, 1.5, {}));
    EXPECT_EQ(linesOn(part), 0);
  }
}

TEST_F(Technical, WordsAreWrittenOnTheTopOfABodyWhereThatIsSeenAndGoAlongWithIt) {
  lookWithoutGrid(at(-40, -40), at(120, 110));
  // A tank of radius 25 about (30, 30) and 40 high.
  column({30, 30, 0}, 25, 40);
  WVGDoc& document = program.document();
  const document::NodeId tank = document.selection().first();
  // Types a word at the place and answers its number. The pick tool ends the typing.
  const auto write = [&](Point there) {
    EXPECT_TRUE(program.command(cmd::textTool));
    hand.click(there);
    test_input::type(program.view(), "DIESEL");
    EXPECT_TRUE(program.command(cmd::pickTool));
    program.settle();
    return document.selection().first();
  };
  // A quarter of the way round between right and front, so the place is on the rim where nothing
  // of the tank hides it.
  const double aside = 25 * std::sqrt(0.5);
  const Point rim = inSpace(30 + aside, 30 - aside, 40), side = inSpace(30 + aside, 30 - aside, 20);
  // A click half way up the side starts plain words that hold on no shape.
  EXPECT_EQ(shapeOf(*document.version().find(write(side))), document::noNode);
  ASSERT_TRUE(LogObjectDelete(document));
  // Typed there, or led there by the rim or the side.
  for (const std::optional<Point> target : {std::optional<Point>(), {rim}, {side}}) {
    // Without a target the words are typed on the rim itself. Otherwise they are typed beside the
    // tank and led there by the command.
    const document::NodeId words = write(target ? at(100, 0) : rim);
    if (target) {
      ASSERT_TRUE(program.command(cmd::fitTextToPath));
      hand.click(*target);
    }
    // The line on which the words stand has its middle on the axis of the tank, at the height that
    // is expected.
    const auto expectAround = [&](int height) {
      const document::Node& text = *document.version().find(words);
      ASSERT_NE(shapeOf(text), document::noNode);
      geometry::Path line = *frameOf(text).path;
      line.transform(text.transformation);
      EXPECT_TRUE(document::isSamePlace(line.pointBox().centre(), inSpace(30, 30, height)));
    };
    expectAround(40);
    tools::selectOnly(document, {tank});
    // Half as high again is 60, and the words have to rise with the top.
    ASSERT_TRUE(LogExtrude(document, Each<effects::Extrusion>([](effects::Extrusion& own) {
                             own.point = rounded(RealPoint(own.point) * 1.5);
                           })));
    expectAround(60);
    // Without its depth the tank is only the round on the ground, so the words come down to 0.
    ASSERT_TRUE(LogEffectClear(document, document::PathType::extrude));
    expectAround(0);
    // Takes back the clearing and the growth, so the top is at 40 again.
    ASSERT_TRUE(program.command(cmd::undo) && program.command(cmd::undo));
    // Once the body is taken apart its top is a shape of its own, and the words must stay with
    // that.
    ASSERT_TRUE(program.command(cmd::breakApart));
    expectAround(40);
    // Puts the tank together again for the next target.
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

TEST_F(Technical, WordsLedToTheSideOfABodyWithAVanishingPointStandOnItsTop) {
  lookWithoutGrid(at(-90, -110), at(140, 110));
  WVGDoc& document = program.document();
  const document::Version& version = document.version();
  using Type = effects::Extrusion::Type;
  // One body gets smaller and the other one bigger towards its vanishing point, so the top isn't
  // the same shape as the foot.
  for (const Type type : {Type::smallFront, Type::bigFront}) {
    drawFace(cmd::planeXZ, {0, 0, 0}, at(40, 40));
    const document::NodeId shape = document.selection().first();
    const effects::Extrusion body{.type = type, .depth = 50, .point = at(20, 60)};
    ASSERT_TRUE(LogExtrude(document, Each<effects::Extrusion>::alike(body)));
    const document::Node& group = *bodyOf(version, *version.find(shape));
    // The box around the top is read before the body is taken apart, when the top can still be
    // found through its group.
    const Rect top = version.box(*lidOf(version, group));
    // The middle of the last piece of the body, which is one of its sides.
    const Point side = rounded(version.box(*version.find(group.children.back())).centre());
    const document::NodeId words = createArtisticText(document, at(100, -90), "UP").GetStaticID();
    tools::selectOnly(document, {words});
    ASSERT_TRUE(program.command(cmd::fitTextToPath));
    // The click on a side leads the words to the top, as there is no line to write on along the
    // side.
    hand.click(side);
    for (const bool isApart : {false, true}) {
      tools::selectOnly(document, {shape});
      if (isApart) ASSERT_TRUE(program.command(cmd::breakApart));
      const document::Node& text = *version.find(words);
      ASSERT_NE(shapeOf(text), document::noNode);
      geometry::Path line = *frameOf(text).path;
      line.transform(text.transformation);
      // The line of the words must have the middle of the top, before and after the body is taken
      // apart.
      EXPECT_TRUE(document::isSamePlace(line.pointBox().centre(), top.centre())) << isApart;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

TEST_F(Technical, ABoreStaysAsFarFromTheEdgeOfTheBaseWhenItsBossGetsHigher) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-30, -50), at(160, 90));
  block({}, 0, at(120, 80), 12);
  // The boss stands on the base from 12 to 17.
  const WNodeHandle boss = document.handle(block(at(25, 15), 12, at(30, 30), 5));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // The bore is 8 wide, so its middle is at (40, 30), on top of the boss.
  const Point corner = inSpace(36, 26, 17);
  const WNodeHandle bore =
      filled(document::PathType::ellipse, document::Recipe(document::EllipseRecipe{8 * mm, 8 * mm}),
             then(program.view().drawingPlane(), Matrix::translation(corner.x, corner.y)));
  // From the corner of the base it is 40 across and 30 to the back, so 50. The 5 mm in height do
  // not count.
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(0, 0, 12), inSpace(40, 30, 17), inSpace(40, -20, 12)}),
            "50");
  const document::NodeId distance = document.selection().first();
  const effects::Extrusion higher{.type = effects::Extrusion::Type::parallelFront,
                                  .point = inSpace(0, 0, 15)};
  // The top of the boss goes from 17 to 27. The bore is a shape of its own and stays below until
  // it is lifted in the next line.
  ASSERT_TRUE(LogExtrude({document, {boss}}, Each<effects::Extrusion>::alike(higher)));
  // By the same 10 mm, so it lies on the top again and has not moved on the ground.
  ASSERT_TRUE(LogDistortMove({document, {bore}}, inSpace(0, 0, 10)));
  EXPECT_EQ(figureOf(distance), "50");
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  // Now base, boss, bore and dimension rise together, and that must not be taken for a way on the
  // ground either.
  ASSERT_TRUE(LogDistortMove(document, inSpace(0, 0, 10)));
  EXPECT_EQ(figureOf(distance), "50");
}

TEST_F(Technical,
       ACupboardDrawnByItsTopIsMeasuredHigherWhenItIsLiftedByAsMuchAsItIsHigherThanWide) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-40, -30), at(180, 120));
  use("Cabinet");
  (void)block(at(-10, -10), -2, at(150, 130), 2);
  const document::Recipe top(document::RectangleRecipe{30 * mm, 40 * mm});
  // 30 wide, 40 deep and 40 high, so it is 10 higher than wide.
  const WNodeHandle cupboard = standing(document::PathType::rectangle, top, at(60, 60), 40 * mm);
  (void)block(at(0, 0), 0, at(20, 20), 15);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // From the top of the low block at 15 to the top of the cupboard at 40 it is 25.
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(20, 0, 15), inSpace(90, 60, 40), inSpace(140, 0, 30)}),
            "25");
  const document::NodeId height = document.selection().first();
  // Lifted by these 10 mm, its corners may come to be seen where others were before. The height
  // still has to grow to 35.
  ASSERT_TRUE(LogDistortMove({document, {cupboard}}, inSpace(0, 0, 10)));
  EXPECT_EQ(figureOf(height), "35");
}

TEST_F(Technical, AHoleInABossDrawnByItsTopIsAsFarFromTheEdgeOfTheBaseWhenThatGetsHigher) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-30, -50), at(160, 90));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // Draws a round on the ground that is in use, moved to its place on the page, and answers its
  // number.
  const auto disc = [&](Point corner, int size) {
    const Matrix top = then(program.view().drawingPlane(), Matrix::translation(corner.x, corner.y));
    const document::Recipe round(document::EllipseRecipe{size * mm, size * mm});
    return filled(document::PathType::ellipse, round, top).GetStaticID();
  };
  block({}, 0, at(120, 80), 12);
  // The hole lies beside the middle.
  tools::selectOnly(document, {disc(inSpace(27, 11, 17), 32), disc(inSpace(36, 26, 17), 8)});
  ASSERT_TRUE(program.command(cmd::combine));
  const WNodeHandle boss = document.TreeMgr()->FirstSelected();
  // The depth leads downwards from the top, so a deeper boss reaches farther down while its top
  // stays.
  const auto sink = [&](double depth) {
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = inSpace(0, 0, -depth)};
    ASSERT_TRUE(LogExtrude({document, {boss}}, Each<effects::Extrusion>::alike(body)));
  };
  // From 17 down to 12, the upper side of the base.
  sink(5);
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(0, 0, 12), inSpace(40, 30, 17), inSpace(40, -20, 12)}),
            "50");
  const document::NodeId distance = document.selection().first();
  // 15 deep, it would reach into the base, so it is lifted by 10 in the next step. Its foot is at
  // 12 again and its top at 27.
  sink(15);
  ASSERT_TRUE(LogDistortMove({document, {boss}}, inSpace(0, 0, 10)));
  const document::Version& version = document.version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "50");
}

TEST_F(Technical, AWorktopIsAsFarFromTheTableWhenItChangesOnCupboardsDrawnByTheirFronts) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -80), at(160, 120));
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    (void)blockByFront({0, 60, 0}, at(60, 36), 35);
    // The worktop juts out by 1 mm at each side of the cupboards and reaches from -1 to 61.
    const document::NodeId worktop = block(at(-1, 57), 36, at(62, 38), 3);
    (void)block(at(90, 0), 0, at(20, 20), 25);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // From its right side at 61 to the table at 90 the gap is 29.
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {inSpace(61, 57, 39), inSpace(90, 0, 25), inSpace(75, -10, 0)}),
              "29");
    const document::NodeId gap = document.selection().first();
    tools::selectOnly(document, {worktop});
    program.settle();
    // 70 wide about its middle at 30, it ends at 65, and the gap is 25.
    program.numberField(cmd::objectSize).change(70 * mm);
    EXPECT_EQ(figureOf(gap), "25");
    // The corner that was measured comes to the left, to -5, and is 95 from the table.
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    EXPECT_EQ(figureOf(gap), "95");
    ASSERT_TRUE(program.command(cmd::undo) && program.command(cmd::undo));
    // As a picture the cupboard goes along.
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    // A stretch of the page itself, not of the ground. Everything is twice as big, so 29 becomes
    // 58.
    ASSERT_TRUE(LogDistortStretch(document, 2, 2));
    EXPECT_EQ(figureOf(gap), "58");
    ASSERT_TRUE(LogObjectDelete(document));
  }
}

/// Its height is shown at the depth of the edge. There another corner or side of its front may be
/// seen to lie.
TEST_F(Technical, ABlockIsAsHighAboveTheFrontEdgeOfItsFloorWhenItGetsHigherFartherBehind) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-40, -60), at(160, 120));
  for (const char* name : {"Isometric", "Cabinet"})
    for (const Point front : {at(30, 30), at(20, 40)}) {
      SCOPED_TRACE(testing::Message() << name << front.x);
      use(name);
      (void)block({}, 0, at(110, 90), 5);
      // The size of the front is given in units of the page, and the places in space are in
      // millimetres.
      const double width = front.x / double(mm), height = front.y / double(mm);
      // It stands 20 mm behind the front edge of the floor, where the height begins.
      const document::NodeId motor = blockByFront({33, 20, 5}, front, 25);
      ASSERT_TRUE(program.command(cmd::planeXY));
      EXPECT_EQ(
          measured(cmd::verticalDimensionTool, {},
                   {inSpace(110, 0, 5), inSpace(33 + width, 20, 5 + height), inSpace(-15, 0, 20)}),
          std::to_string(int(height)));
      const document::NodeId dimension = document.selection().first();
      tools::selectOnly(document, {motor});
      program.settle();
      // The second field is the height of the front. It is made 10 greater about its middle, so
      // only half of that is added at the top.
      program.numberField(cmd::objectSize, 1).change(front.y + 10 * mm);
      // It grows to both sides.
      EXPECT_EQ(figureOf(dimension), std::to_string(int(height) + 5));
      // Cleared before the next front is drawn, so that its edges cannot be snapped to.
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
    }
}

TEST_F(Technical, AHousingIsAsWideFromTheTopOfItsWallToItsFloorWhenAllIsTurnedOnTheGround) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-40, -60), at(160, 120));
  for (const char* name : {"Isometric", "Cabinet"})
    for (const double angle : {30., 90.}) {
      SCOPED_TRACE(testing::Message() << name << angle);
      use(name);
      (void)block({}, 0, at(110, 80), 5);
      (void)block({}, 5, at(4, 80), 40);
      ASSERT_TRUE(program.command(cmd::planeXY));
      // From the top of the wall at 45 to the foot of the floor, measured on the front. Both outer
      // sides together give 110.
      EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                         {inSpace(0, 0, 45), inSpace(110, 0, 0), inSpace(50, 0, -20)}),
                "110");
      const document::NodeId width = document.selection().first();
      ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::selectAllObjects));
      program.settle();
      // The front turns away with the housing. Measured on the old front, the width would shrink
      // with the cosine of the angle.
      program.numberField(cmd::rotationAngle).change(angle);
      EXPECT_EQ(figureOf(width), "110");
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
    }
}

TEST_F(Technical, ABoxIsAsFarBelowTheTopOfItsPanelWhenBothAreTurnedOnTheFaceThatTheyWereDrawnBy) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -60), at(160, 120));
  // What differs when the panel is drawn by its front or by its side: the ways out, the measured
  // corners and the place of the box.
  struct Case {
    UINT drawnOn, measuredOn;
    Point panelOut, boxOut, panelTop, boxTop;
    std::array<double, 3> box;
  };
  for (const char* name : {"Isometric", "Cabinet"})
    for (const double angle : {30., 90.}) {
      use(name);
      for (const Case& each : {Case{cmd::planeXY,
                                    cmd::planeZY,
                                    inSpace(0, -8, 0),
                                    inSpace(0, -15, 0),
                                    inSpace(100, -8, 60),
                                    inSpace(30, -23, 40),
                                    {10, -8, 10}},
                               Case{cmd::planeZY,
                                    cmd::planeXY,
                                    inSpace(8, 0, 0),
                                    inSpace(15, 0, 0),
                                    inSpace(8, 0, 60),
                                    inSpace(23, 70, 40),
                                    {8, 70, 10}}}) {
        SCOPED_TRACE(testing::Message() << name << each.drawnOn << " " << angle);
        // The panel is 100 by 60 and comes 8 mm out of its face.
        drawFace(each.drawnOn, {}, at(100, 60));
        pullUp(each.panelOut);
        // The box is 20 by 30, begins on the panel 10 above its lower edge and so ends at 40.
        drawFace(each.drawnOn, each.box, at(20, 30));
        pullUp(each.boxOut);
        ASSERT_TRUE(program.command(each.measuredOn));
        // From the top of the box at 40 to that of the panel at 60 it is 20. The plane of this
        // figure is not the one on which both were drawn.
        EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                           {each.boxTop, each.panelTop, inSpace(60, 0, 90)}),
                  "20");
        const document::NodeId height = document.selection().first();
        ASSERT_TRUE(program.command(each.drawnOn) && program.command(cmd::selectAllObjects));
        program.settle();
        // Turned on the face of the drawing, so panel, box and figure lean to one side together
        // and the distance goes along.
        program.numberField(cmd::rotationAngle).change(angle);
        EXPECT_EQ(figureOf(height), "20");
        ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
      }
    }
}

/// In isometry that happens to the side after 45 degrees, and to the front after 135.
TEST_F(Technical, HeightsAreKeptWhenAllIsTurnedUntilTheirPlaneIsSeenFromItsEdge) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-30, -80), at(220, 150));
  (void)block({}, 0, at(150, 130), 5);
  (void)block(at(10, 70), 5, at(130, 50), 30);
  (void)block(at(90, 90), 35, at(40, 20), 15);
  (void)block(at(100, 30), 5, at(25, 25), 20);
  // One height between two tops or feet, with its figure.
  struct Height {
    Point from, to;
    const char* figure;
  };
  // The first goes from the base at 5 to a top at 25. The second goes from a foot at 35 down to a
  // top at 25, so its ends lie on two blocks that stand on different things.
  const std::array heights{Height{inSpace(150, 0, 5), inSpace(100, 30, 25), "20"},
                           // Its foot lies hidden after that.
                           Height{inSpace(130, 110, 35), inSpace(125, 55, 25), "10"}};
  for (const auto& [plane, angle] : {std::pair(cmd::planeZY, 45.), {cmd::planeXY, 135.}})
    for (const Height& height : heights) {
      SCOPED_TRACE(testing::Message() << angle << " " << height.figure);
      ASSERT_TRUE(program.command(plane));
      EXPECT_EQ(
          measured(cmd::verticalDimensionTool, {}, {height.from, height.to, inSpace(160, -10, 20)}),
          height.figure);
      const document::NodeId dimension = document.selection().first();
      ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::selectAllObjects));
      program.settle();
      // At this angle the plane of the measurement is seen as a line, so heights can no longer be
      // read from two directions in it.
      program.numberField(cmd::rotationAngle).change(angle);
      EXPECT_EQ(figureOf(dimension), height.figure);
      // Takes back the turn, so the next height is measured on the blocks as drawn.
      ASSERT_TRUE(program.command(cmd::undo));
    }
}

/// Of the corners that are seen in line one lies as far below the shaft as the other one above it.
TEST_F(Technical, ASquareMotorIsAsHighAboveTheMiddleOfItsShaftWhenItGetsHigher) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-40, -60), at(160, 120));
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    (void)block({}, 0, at(110, 80), 4);
    // 30 by 30 on its front, from 4 to 34 high, so its middle is at 19.
    const document::NodeId motor = blockByFront({20, 30, 4}, at(30, 30), 20);
    ASSERT_TRUE(program.command(cmd::planeXY));
    // The shaft is 14 wide, so its middle lies at 35 across and 19 up, right in the middle of the
    // motor.
    const Point corner = inSpace(28, 30, 12);
    (void)filled(document::PathType::ellipse,
                 document::Recipe(document::EllipseRecipe{14 * mm, 14 * mm}),
                 then(program.view().drawingPlane(), Matrix::translation(corner.x, corner.y)));
    // It comes 8 mm out of the front, so it is measured at 22 to the back instead of 30.
    pullUp(inSpace(0, -8, 0));
    // From 19 to the upper corner at 34 it is 15. The lower corner at 4 is just as far away, so
    // the number alone does not tell them apart.
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(35, 22, 19), inSpace(50, 30, 34), inSpace(70, 22, 25)}),
              "15");
    const document::NodeId height = document.selection().first();
    tools::selectOnly(document, {motor});
    program.settle();
    // 40 high about the same middle, the motor reaches up to 39, which is 20 above the shaft.
    program.numberField(cmd::objectSize, 1).change(40 * mm);
    EXPECT_EQ(figureOf(height), "20");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

/// Right below one corner of its front another one is seen, from there along the way to the back.
TEST_F(Technical, ACubeOnABaseAsHighAsItselfIsMeasuredOnTheFloorAlsoWhenItGetsWider) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-40, -60), at(160, 120));
  (void)block({}, 0, at(110, 90), 5);
  (void)block(at(20, 10), 5, at(70, 70), 20);
  // It stands on the base at 25, as high above the floor as it is itself.
  const document::NodeId cube = blockByFront({33, 30, 25}, at(20, 20), 20);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // From the right side of the floor at 110 to the left side of the cube at 33 it is 77.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(110, 0, 5), inSpace(33, 30, 45), inSpace(70, -20, 5)}),
            "77");
  const document::NodeId distance = document.selection().first();
  tools::selectOnly(document, {cube});
  program.settle();
  // Wider by 10 about its middle, so the left side goes from 33 to 28.
  program.numberField(cmd::objectSize).change(30 * mm);
  EXPECT_EQ(figureOf(distance), "82");
}

TEST_F(Technical, ARearCornerIsMeasuredOnTheGroundAlsoWhenWhatStandsOnATableChanges) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -80), at(260, 220));
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    (void)blockByFront({20, 22, 0}, at(90, 30), 45);
    // The oven stands on the table at 30. It reaches from 35 to 85 across and to 61 up, and its
    // rear is at 59 or 60 to the back.
    const document::NodeId oven = blockByFront({35, 29, 30}, at(50, 31), 30);
    (void)blockByFront({131, 11, 0}, at(20, 25), 17);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // From the rear upper corner at 85 to the block at 151 it is 66. What lies between, to the
    // front or in height, doesn't count on the ground.
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {inSpace(85, 59, 61), inSpace(151, 11, 25), inSpace(110, -30, 0)}),
              "66");
    const document::NodeId distance = document.selection().first();
    tools::selectOnly(document, {oven});
    program.settle();
    // 60 wide about 60, the oven ends at 90, and 61 are left.
    program.numberField(cmd::objectSize).change(60 * mm);
    EXPECT_EQ(figureOf(distance), "61");
    // Mirrored about the same middle, the measured corner comes to 30, which is 121 from the
    // block.
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    EXPECT_EQ(figureOf(distance), "121");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

TEST_F(Technical, AFlangeIsMeasuredAlsoWhereAnotherLineOfItsPipeLeadsToItOnThePage) {
  lookWithoutGrid(at(-90, -90), at(90, 90));
  ASSERT_TRUE(program.command(cmd::planeXY));
  // A pipe that runs to the right, up and to the back. Its later legs may lead over the first one
  // on the page.
  drawLine({inSpace(0, 0, 0), inSpace(70, 0, 0), inSpace(70, 0, 40), inSpace(70, 50, 40)});
  // The flanges are short strokes across the pipe, at 60 and at 30.
  drawLine({inSpace(60, 0, -3), inSpace(60, 0, 3)});
  const document::NodeId flange = drawLine({inSpace(30, 0, -3), inSpace(30, 0, 3)});
  // The flanges are measured where they cross the pipe, where neither of them has an end.
  EXPECT_EQ(measured(cmd::slantedDimensionTool, program.view().drawingPlane(),
                     {at(30, 0), at(60, 0), at(45, 12)}),
            "30");
  const document::NodeId distance = program.document().selection().first();
  // Only the flange moves, not the pipe, so its end has to hold on the stroke. 7 nearer to the
  // other one make 23.
  ASSERT_TRUE(
      LogDistortMove({program.document(), {program.document().handle(flange)}}, inSpace(7, 0, 0)));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "23");
}

TEST_F(Technical, ACalloutGoesWithTheWeldToWhichItLeadsAlsoInTheMiddleOfAPipe) {
  lookWithoutGrid(at(-90, -90), at(90, 90));
  drawLine({inSpace(0, 0, 0), inSpace(60, 0, 0)});
  // A short stroke across the middle of the pipe. Where it is clicked, both lines run.
  const document::NodeId weld = drawLine({inSpace(30, 0, -3), inSpace(30, 0, 3)});
  tools::preferences().SetCalloutBalloon(true);
  ASSERT_TRUE(program.command(cmd::calloutTool));
  // The tip is put on the crossing, and the callout goes up from there.
  for (const Point place : {inSpace(30, 0, 0), inSpace(30, 0, 20), inSpace(40, 0, 20)})
    hand.click(place);
  const document::NodeId callout = program.document().selection().first();
  ASSERT_TRUE(LogDistortMove({program.document(), {program.document().handle(weld)}}, at(7, 0)));
  const document::Node& now = *program.document().version().find(callout);
  // The weld alone was moved by 7 mm. Had the callout held on the pipe, the tip would still be at
  // 30.
  EXPECT_LT(length(RealPoint(tools::dimensionOf(now)->start) - inSpace(30, 0, 0) - at(7, 0)), 3);
}

TEST_F(Technical, FlangesStayAsFarApartWhenTheirPipeIsLedElsewhereByItsBends) {
  const document::Version& version = program.document().version();
  for (const char* name : {"Isometric", "Dimetric"}) {
    use(name);
    lookWithoutGrid(at(-20, -20), at(180, 260));
    // The flange is a stroke on the last leg, 11 mm behind the bend at 80.
    const document::NodeId pipe =
        drawLine({inSpace(0, 0, 0), inSpace(0, 80, 0), inSpace(0, 80, 100), inSpace(0, 175, 100)});
    drawLine({inSpace(0, 91, 97), inSpace(0, 91, 103)});
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // Both ends are at a height of 100, at 175 and 91 to the back, so it is 84.
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(0, 175, 100), inSpace(0, 91, 100), inSpace(-15, 130, 100)}),
              "84");
    const document::NodeId distance = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::planeXY) && program.command(cmd::pickTool));
    tools::selectOnly(program.document(), {pipe});
    ASSERT_TRUE(program.command(cmd::nodeTool));
    // The bend and the end of the pipe are both selected, so the whole last leg is moved and not
    // only one of its corners.
    hand.click(inSpace(0, 80, 100));
    hand.click(inSpace(0, 175, 100), {.shift = true});
    hand.press(inSpace(0, 80, 100));
    // The key holds the movement to the way upwards, and the leg goes from 100 to 123.
    test_input::hold(program.view(), 'Y', true);
    hand.move(inSpace(0, 80, 123));
    hand.release(inSpace(0, 80, 123));
    test_input::hold(program.view(), 'Y', false);
    // The flange stays at 100, while the end of the pipe has risen. Along the way to the back
    // nothing has changed.
    EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "84") << name;
    ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, AFlangeThatFollowsItsPipeTogetherWithTheFigureIsAsFarFromTheBendAsBefore) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-90, -90), at(90, 90));
  // The pipe leads downwards from the origin, and the flange lies 50 above that end.
  const document::NodeId pipe = drawLine({inSpace(0, 0, 0), inSpace(0, 0, -30)});
  const document::NodeId flange = drawLine({inSpace(0, -3, 50), inSpace(0, 3, 50)});
  ASSERT_TRUE(program.command(cmd::planeZY));
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(0, 0, 0), inSpace(0, 0, 50), inSpace(0, 15, 25)}),
            "50");
  const document::NodeId distance = document.selection().first();
  // The pipe goes first and alone, so for a moment it stands 20 beside the flange. The distance
  // upwards stays 50.
  ASSERT_TRUE(LogDistortMove({document, document.handles({pipe})}, inSpace(20, 0, 0)));
  // Then the flange follows together with the dimension. That is moved as a whole and through its
  // links as well, and must not count the way twice.
  ASSERT_TRUE(LogDistortMove({document, document.handles({flange, distance})}, inSpace(20, 0, 0)));
  EXPECT_EQ(figureOf(distance), "50");
}

TEST_F(Technical, ACalloutStaysOnItsLegOfAPipeThatIsCutWhereAnotherOnePassesInFront) {
  lookWithoutGrid(at(-80, -60), at(100, 160));
  const document::NodeId pipe =
      drawLine({inSpace(0, 0, 0), inSpace(0, 60, 0), inSpace(0, 60, 60), inSpace(0, 10, 60),
                inSpace(-70, 10, 60), inSpace(-70, 10, 165)});
  tools::preferences().SetCalloutBalloon(true);
  ASSERT_TRUE(program.command(cmd::calloutTool));
  // The tip lies on the leg that runs at a height of 60 from 60 to 10, at 20 to the back.
  for (const Point place : {inSpace(0, 20, 60), inSpace(0, 20, 75), inSpace(10, 20, 75)})
    hand.click(place);
  const document::NodeId callout = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::pickTool));
  tools::selectOnly(program.document(), {pipe});
  ASSERT_TRUE(program.command(cmd::knifeTool));
  // Cuts that leg across at 30 to the back, so the pipe falls into two pieces and the tip lies on
  // one of them.
  hand.drag(inSpace(0, 30, 57), inSpace(0, 30, 63));
  const document::Version& version = program.document().version();
  const document::Node* const held =
      version.find(version.find(callout)->details->links.find(document::LinkRole::start));
  // The piece must exist. A callout that held on the pipe as it was before would find nothing.
  ASSERT_TRUE(held);
  const RealPoint tip(tools::dimensionOf(*version.find(callout))->start);
  // It isn't enough that some piece is held, it must be the one that passes under the tip.
  EXPECT_TRUE(document::runsThrough(*held, tip));
}

TEST_F(Technical, PanelsAndChimneysStayOnTheirRoofWhicheverPlaneIsInUseWhenTheyAreMoved) {
  lookWithoutGrid(at(-150, -80), at(150, 120));
  // A house 70 deep, whose roof rises from 30 at the front to 50 in the middle, 4 mm for each 7 to
  // the back.
  drawByCorners({inSpace(0, 0, 0), inSpace(0, 70, 0), inSpace(0, 70, 30), inSpace(0, 35, 50),
                 inSpace(0, 0, 30)});
  pullUp(inSpace(100, 0, 0));
  // On the roof at 7 to the back the height is 34, where the panel has its corner. The chimney
  // ends 30 above that.
  const Point panel = inSpace(90, 7, 34), chimney = inSpace(40, 7, 64);
  (void)block(at(32, 7), 34, at(8, 7), 30);
  const WNodeHandle body = program.document().handle(program.document().selection().first());
  drawByCorners({inSpace(70, 7, 34), panel, inSpace(90, 14, 38), inSpace(70, 14, 38)});
  const WNodeHandle sheet = program.document().handle(program.document().selection().first());
  std::vector<std::pair<document::NodeId, const char*>> figures;
  // Measures from the corner of the roof at (100, 0, 30) and notes what the figure must be after
  // the move.
  const auto measure = [&](UINT plane, UINT tool, Point place, const char* is, const char* willBe) {
    EXPECT_TRUE(program.command(plane));
    EXPECT_EQ(measured(tool, {}, {inSpace(100, 0, 30), place, inSpace(120, -20, 0)}), is);
    figures.push_back({program.document().selection().first(), willBe});
  };
  measure(cmd::planeXZ, cmd::horizontalDimensionTool, panel, "10", "10");
  // The move adds 14 to the back and 8 to the height, so 7 becomes 21 and 4 becomes 12, while the
  // distances across stay.
  measure(cmd::planeXZ, cmd::verticalDimensionTool, panel, "7", "21");
  measure(cmd::planeXY, cmd::verticalDimensionTool, panel, "4", "12");
  measure(cmd::planeXZ, cmd::horizontalDimensionTool, chimney, "60", "60");
  measure(cmd::planeXZ, cmd::verticalDimensionTool, chimney, "7", "21");
  measure(cmd::planeXY, cmd::verticalDimensionTool, chimney, "34", "42");
  const CDrawingProfile& profile = program.document().version().data().drawingProfile;
  const auto moveOn = [&](const WNodeHandle& part, const std::optional<Matrix>& plane) {
    // 14 to the back and 8 up keep the slope of the roof, 4 to 7, so a part stays on it. The plane
    // may be left open or name one on which this way does not lie.
    return LogDistortMove({program.document(), {part}}, inSpace(0, 14, 8), false, plane);
  };
  // The chimney is moved once, before the loop, and isn't touched by the undo in it.
  ASSERT_TRUE(moveOn(body, std::nullopt));
  for (const auto& plane :
       {std::optional<Matrix>(), std::optional(profile.matrixOf(EDrawingPlane::xz)),
        std::optional(profile.matrixOf(EDrawingPlane::zy))}) {
    // Each time the panel is moved from its old place, with no plane, with the ground and with the
    // side.
    ASSERT_TRUE(moveOn(sheet, plane));
    const document::Version& version = program.document().version();
    for (const auto& [figure, words] : figures)
      EXPECT_EQ(tools::wordsOf(version, *version.find(figure)), words);
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

TEST_F(Technical, ADistanceBetweenBlocksIsTrueHoweverOftenTheyAreTurnedAndTheirCornersHidden) {
  lookWithoutGrid(at(-60, -60), at(120, 120));
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    block({}, 0, at(20, 20), 10);
    // The second block ends at 80 across and 35 to the back. This rear corner on the ground is
    // hidden by the block itself.
    block(at(60, 5), 0, at(20, 30), 50);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // From the corner at the origin to that one it is 80 across.
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {inSpace(0, 0, 0), inSpace(80, 35, 0), inSpace(0, -30, 0)}),
              "80");
    const document::NodeId distance = program.document().selection().first();
    // The angle in the list only names the turn. Each round adds another 90 degrees, so the blocks
    // come back to where they were at the end.
    for (const int angle : {90, 180, 270, 360}) {
      SCOPED_TRACE(testing::Message() << name << " " << angle);
      const document::Version& version = program.document().version();
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      const document::MeasuringGround ground(version.data().drawingProfile, EDrawingPlane::xz);
      // Everything turns about the origin. With each turn other corners are hidden, and the figure
      // must not depend on that.
      ASSERT_TRUE(technical::rotateExactly(program.document(), ground, toAngle(90), {}, false, 0));
      EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "80");
    }
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

/// As far to the right as to the front, its corner is seen right above that of the leg.
TEST_F(Technical, ATableTopJutsOutAsFarAsBeforeWhenItIsLiftedAndFartherWhenItIsPushedAside) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -40), at(120, 120));
  (void)block(at(60, 4), 0, at(7, 7), 72);
  // The top is 71 wide and only 3 thick, and lies on the leg at 72.
  const document::NodeId top = blockByFront({0, 0, 72}, at(71, 3), 50);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // From the right side of the leg at 67 to that of the top at 71 it is 4, with 72 mm or more
  // between them in height.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(67, 4, 0), inSpace(71, 0, 75), inSpace(69, -15, 0)}),
            "4");
  const document::NodeId over = document.selection().first();
  for (const auto& [way, figure] : {std::pair(inSpace(0, 0, 30), "4"), {inSpace(9, 0, 0), "13"}}) {
    // Lifting leaves the 4 mm alone. The push that follows adds 9 to the right, and the two moves
    // add up in space.
    ASSERT_TRUE(LogDistortMove({document, document.handles({top})}, way));
    EXPECT_EQ(figureOf(over), figure);
  }
}

TEST_F(Technical, DevicesDrawnByTheirFrontsAreAsFarFromTheEdgeOfTheirPlateOrWallAlsoMirrored) {
  lookWithoutGrid(at(-20, -100), at(120, 140));
  const document::Version& version = program.document().version();
  // On a front that lies as the page does a coloured ground is no wall.
  for (const auto& [name, isWall] :
       {std::pair("Isometric", false), {"Isometric", true}, {"Cabinet", false}}) {
    SCOPED_TRACE(testing::Message() << name << isWall);
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXY));
    // The ground is once a mere face and once a plate 2 mm thick. The dimension has to find its
    // plane with either of them.
    if (isWall)
      drawFace(cmd::planeXY, {0, 0, 0}, at(120, 100));
    else
      (void)blockByFront({0, 0, 0}, at(120, 100), 2);
    (void)blockByFront({50, -12, 40}, at(30, 40), 12);
    // From the corner of the plate to the left side of the device, which stands 12 in front of it,
    // it is 50 across.
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {inSpace(0, 0, 100), inSpace(50, -12, 80), inSpace(25, 0, 110)}),
              "50");
    const document::NodeId dimension = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects));
    // Plate and device change sides together, so the distance to the measured edge stays with
    // them.
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "50");
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The wall is larger than the two devices on all sides, and no edge of it is measured here.
  drawFace(cmd::planeXY, {-20, 0, -20}, at(160, 140));
  (void)blockByFront({10, 0, 0}, at(20, 30), 10);
  (void)blockByFront({60, 0, 0}, at(20, 50), 40);
  // From 30 to 60 along the foot of two devices that differ in depth, so 30.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(30, 0, 0), inSpace(60, 0, 0), inSpace(45, 0, -10)}),
            "30");
}

TEST_F(Technical, ADeviceAsDeepAsHighIsAsFarFromItsDuctWhenAllIsTurnedOnTheFront) {
  lookWithoutGrid(at(-20, -60), at(120, 140));
  (void)blockByFront({0, 0, 0}, at(120, 160), 2);
  (void)blockByFront({4, -14, 4}, at(112, 8), 14);
  (void)blockByFront({10, -13, 39}, at(14, 13), 13);
  // The device is 13 deep and 13 high, and its front is 13 before the plate, while the duct comes
  // 14 out of that.
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The left sides lie at 10 and at 4, so the gap is 6.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(10, -13, 39), inSpace(4, -14, 12), inSpace(7, 0, 70)}),
            "6");
  const document::NodeId dimension = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects));
  // All turn by a quarter on the front, so the 6 mm run upwards afterwards.
  program.numberField(cmd::rotationAngle).change(90);
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "6");
}

TEST_F(Technical, AHeightFromThePlatformIsTrueWhenTheLecternOnThatIsScaledWhole) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-20, -90), at(160, 90));
  (void)block({}, 0, at(120, 80), 18);
  // The lectern is 20 by 20 and stands from 18 to 58.
  const document::NodeId lectern = block(at(70, 20), 18, at(20, 20), 40);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The height begins at the floor, not on the platform, so it contains the 18 of that.
  ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(120, 0, 0), inSpace(90, 20, 58), inSpace(130, 0, 30)}),
            "58");
  const document::NodeId height = document.selection().first();
  tools::selectOnly(document, {lectern});
  // With the sides kept in proportion, typing a width changes the depth and the height as well.
  ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::keepAspectRatio));
  program.numberField(cmd::objectSize).change(25 * mm);
  // 25 for 20 is 1.25 times as much, so the lectern is 50 high now. This is asked first, as the
  // figure depends on it.
  ASSERT_EQ(effects::extrusionOf(document.version(), *document.version().find(lectern))->point,
            inSpace(0, 0, 50));
  // The lectern grows upwards from the platform, so 18 + 50 makes 68.
  EXPECT_EQ(figureOf(height), "68");
}

TEST_F(Technical, ACaseIsAsHighWithItsLidAsItIsWhenBothAreScaledWhole) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-20, -50), at(90, 90));
  (void)block(at(-40, -40), -2, at(130, 110), 2);
  // The case is 60 high, and its lid is 2 thick and juts out by 2 all round, so both together are
  // 54 wide.
  const document::NodeId box = block({}, 0, at(50, 30), 60),
                         lid = block(at(-2, -2), 60, at(54, 34), 2);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // From the ground to the top of the lid it is 62, with one end on each part.
  ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(50, 0, 0), inSpace(52, -2, 62), inSpace(60, 0, 30)}),
            "62");
  const document::NodeId height = document.selection().first();
  tools::selectOnly(document, {box, lid});
  ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::keepAspectRatio));
  // 81 for 54 is 1.5 times as much for both parts as one.
  program.numberField(cmd::objectSize).change(81 * mm);
  ASSERT_EQ(effects::extrusionOf(document.version(), *document.version().find(box))->point,
            inSpace(0, 0, 90));
  // 1.5 times 62. The lid has to rise with the case and to become thicker, as 90 + 3 is 93.
  EXPECT_EQ(figureOf(height), "93");
}

TEST_F(Technical, ABoxOnAPlatformIsAsFarFromTheEndOfThatAsItIsWhenItGetsWider) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-20, -90), at(140, 60));
  (void)block({}, 0, at(120, 50), 10);
  // Its rear lies as far behind the edge of the platform as that is high.
  const document::NodeId box = block(at(50, 5), 10, at(20, 5), 15);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // From its right side at 70 to the end of the platform at 120 it is 50.
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(70, 5, 10), inSpace(120, 0, 10), inSpace(95, 0, -10)}),
            "50");
  const document::NodeId distance = document.selection().first();
  tools::selectOnly(document, {box});
  // From 20 to 30 about the middle at 60, so the right side goes to 75.
  program.numberField(cmd::objectSize).change(30 * mm);
  EXPECT_EQ(figureOf(distance), "45");
}

TEST_F(Technical, AGapToACupboardFartherBehindIsTrueWhenThatGetsWiderOrIsMirrored) {
  lookWithoutGrid(at(-60, -160), at(300, 160));
  WVGDoc& document = program.document();
  block(at(-30, -30), -4, at(260, 170), 4);
  block(at(0, 0), 0, at(40, 50), 60);
  // The cupboard is drawn by its front 40 mm behind that of the first block and reaches from 100
  // to 160.
  const document::NodeId cupboard = blockByFront({100, 40, 0}, at(60, 80), 50);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // From 40 to 100 across it is 60, although the two corners lie at different depths.
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(40, 0, 0), inSpace(100, 40, 0), inSpace(70, -30, 0)}),
            "60");
  const document::NodeId gap = document.selection().first();
  tools::selectOnly(document, {cupboard});
  // 10 wider about its middle at 130, so it begins at 95 and the gap is 55.
  program.numberField(cmd::objectSize).change(70 * mm);
  EXPECT_EQ(figureOf(gap), "55");
  // The width is taken back first. Mirrored, the measured corner goes from 100 to 160, which is
  // 120 from 40.
  ASSERT_TRUE(program.command(cmd::undo) && program.command(cmd::mirrorLeftToRight));
  // The corner that was measured lies at the right now.
  EXPECT_EQ(figureOf(gap), "120");
}

TEST_F(Technical, AMachineIsAsFarFromTheEdgeOfItsBaseWhenItIsTurnedThereAlsoOnceSaved) {
  lookWithoutGrid(at(-60, -160), at(300, 160));
  block({}, -10, at(80, 110), 10);
  // The vice is 30 by 20 about the middle (40, 25).
  const document::NodeId vice = block(at(25, 15), 0, at(30, 20), 10);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // From the left side of the base to that of the vice it is 25.
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(0, 0, 0), inSpace(25, 15, 0), inSpace(10, 0, -30)}),
            "25");
  // Saved and opened between measuring and turning, so that the turn can use only what the file
  // tells about the hold of the dimension.
  const auto now = reopen(program, {vice, program.document().selection().first()});
  WVGDoc& document = program.document();
  ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::pickTool));
  tools::selectOnly(document, {now[0]});
  // The measured corner lay 15 to the left and 10 to the front of the middle. After a quarter turn
  // it is 10 to the right, at 50.
  program.numberField(cmd::rotationAngle).change(90);
  // The corner that was measured lies at the right now.
  EXPECT_EQ(figureOf(now[1]), "50");
}

TEST_F(Technical, AHeightFromAmidAnEdgeIsTrueWhenTheHousingGetsHigherOrDeeperAlsoOnceSaved) {
  lookWithoutGrid(at(-40, -100), at(220, 160));
  block(at(-25, -50), -6, at(200, 130), 6);
  // The housing is 110 wide, 80 high and 60 deep, drawn by its front.
  const document::NodeId housing = blockByFront({}, at(110, 80), 60);
  block(at(130, -35), 0, at(20, 20), 10);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The first end lies on the upper right edge, 12 mm behind the front, and the other one on the
  // low block at a height of 10.
  ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(110, 12, 80), inSpace(150, -35, 10), inSpace(170, 0, 40)}),
            "70");
  const auto now = reopen(program, {housing, program.document().selection().first()});
  // Selects the housing by its new number, types one size and answers the height after that. The
  // sizes add up from one call to the next.
  const auto figureWith = [&](UINT field, std::size_t number, int size) {
    tools::selectOnly(program.document(), {now[0]});
    program.settle();
    program.numberField(field, number).change(size * mm);
    const document::Version& version = program.document().version();
    return tools::wordsOf(version, *version.find(now[1]));
  };
  // Its middle stays where it is.
  EXPECT_EQ(figureWith(cmd::objectSize, 1, 90), "75");
  // Less deep or wider, the housing keeps its height. The place on its edge has to move with that
  // and still be found at the same height.
  EXPECT_EQ(figureWith(cmd::extrusionDepth, 0, 40), "75");
  EXPECT_EQ(figureWith(cmd::objectSize, 0, 150), "75");
}

/// Where it was it is seen on the rear edge of the foot then.
TEST_F(Technical, ADistanceToTheMiddleOfAnUprightEdgeIsTrueWhenItsBlockGetsDeeperAlsoChamfered) {
  WVGDoc& document = program.document();
  for (const bool isChamfered : {false, true}) {
    SCOPED_TRACE(isChamfered);
    lookWithoutGrid(at(-40, -100), at(170, 110));
    block({}, -10, at(120, 90), 10);
    // The rail is 20 deep, from 30 to 50 to the back, and 20 high.
    const document::NodeId rail = block(at(0, 30), 0, at(120, 20), 20);
    ASSERT_TRUE(program.command(cmd::planeZY));
    // The second end is half way up the rear right edge, where the rail has no corner.
    ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {inSpace(120, 0, 0), inSpace(120, 50, 10), inSpace(120, 20, -30)}),
              "50");
    const document::NodeId distance = document.selection().first();
    tools::selectOnly(document, {rail});
    program.settle();
    // Chamfering takes away the edge itself and leaves a narrow face in its place. The end has to
    // hold on nevertheless.
    if (isChamfered) ASSERT_TRUE(LogChamfer(document, 2 * mm, 2 * mm));
    // 40 instead of 20 about the middle at 40, so the rear goes from 50 to 60.
    program.numberField(cmd::objectSize, 1).change(40 * mm);
    EXPECT_EQ(figureOf(distance), "60");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

TEST_F(Technical, AHeightFromTheMiddleOfAnEdgeIsTrueWhenThatIsRoundedAndItsHousingGetsHigher) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-40, -100), at(220, 160));
  block(at(-25, -50), -6, at(200, 130), 6);
  const document::NodeId housing = blockByFront({}, at(110, 80), 60);
  block(at(130, -35), 0, at(20, 20), 10);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The end lies in the middle of the upper right edge, at 30 of 60 to the back, and the figure is
  // 80 - 10.
  ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(110, 30, 80), inSpace(150, -35, 10), inSpace(170, 0, 40)}),
            "70");
  const document::NodeId height = document.selection().first();
  tools::selectOnly(document, {housing});
  program.settle();
  // The edge that was measured is round now, so no line runs through the place any more.
  ASSERT_TRUE(LogFillet(document, 8 * mm));
  // 100 high about the middle at 40, the housing reaches up to 90, which is 80 above the other
  // block.
  program.numberField(cmd::objectSize, 1).change(100 * mm);
  EXPECT_EQ(figureOf(height), "80");
}

/// In isometry its chamfers run as its depth does, and rounding tells which of them are seen.
TEST_F(Technical, AChamferedPlateIsAsThickAtItsCornersAsIsTyped) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-10, -20), at(30, 40));
  const document::NodeId plate = blockByFront({}, at(9, 20), 3);
  // 1 mm is cut off at each corner of the front, so its right side runs from 1 to 19.
  ASSERT_TRUE(LogChamfer({document, document.handles({plate})}, mm, mm));
  ASSERT_TRUE(program.command(cmd::planeZY));
  std::vector<document::NodeId> sizes;
  // These are the ends of that side, just where the chamfers begin. Their depth is measured there.
  for (const int up : {1, 19}) {
    ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {inSpace(9, 0, up), inSpace(9, 3, up), inSpace(9, 1, up - 8)}),
              "3");
    sizes.push_back(document.selection().first());
  }
  // From 2 to 11 mm in steps of one, since another rounding of the coordinates may show or hide
  // the chamfers at each of them.
  for (int thickness = 2; thickness < 12; ++thickness) {
    tools::selectOnly(document, {plate});
    program.settle();
    program.numberField(cmd::extrusionDepth).change(thickness * mm);
    for (const document::NodeId each : sizes) EXPECT_EQ(figureOf(each), std::to_string(thickness));
  }
}

TEST_F(Technical, AColumnThatStandsAsFarBehindATableAsTheirBaseIsThickKeepsItsDistanceMirrored) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-40, -100), at(170, 110));
  block({}, 0, at(120, 80), 10);
  // The column begins 35 to the back and the table 25, so it stands 10 behind that, as much as the
  // base is thick.
  block(at(10, 35), 10, at(18, 20), 60);
  block(at(45, 25), 10, at(30, 30), 15);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The column ends at 28 and the table begins at 45, so 17 are between them.
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(28, 35, 10), inSpace(45, 25, 10), inSpace(30, 0, -20)}),
            "17");
  const document::NodeId gap = document.selection().first();
  ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::selectAllObjects));
  // Going 10 to the back or 10 down may look alike on the page. The hidden foot of the column must
  // be found on top of the base and not on the ground.
  ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
  EXPECT_EQ(figureOf(gap), "17");
}

TEST_F(Technical, AHeightOnTheSideStaysTrueWhenItsEndsWouldBeSeenInLine) {
  use("Isometric");
  lookWithoutGrid(at(-20, -60), at(140, 120));
  const Matrix side =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::zy);
  // A place on the side that lies some way out to the right of it. Across runs to the back here.
  const auto onSide = [&](double across, double up, double out) {
    return rounded(side.map(RealPoint{across * mm, up * mm}) + RealPoint(inSpace(out, 0, 0)));
  };
  // Draws a shape on the side and pulls it out to the right by the given length.
  const auto lay = [&](document::PathType type, const document::Recipe& recipe, Point corner,
                       double out) {
    const WNodeHandle made =
        filled(type, recipe, then(side, Matrix::translation(corner.x, corner.y)));
    pullUp(inSpace(out, 0, 0));
    return made;
  };
  lay(document::PathType::rectangle, document::Recipe(document::RectangleRecipe{100 * mm, 70 * mm}),
      onSide(0, 0, 0), 4);
  // The knob is 17 wide, so its middle is at 88.5 and 49.5. It begins on the panel at 4 and ends
  // at 19.
  const WNodeHandle knob =
      lay(document::PathType::ellipse, document::Recipe(document::EllipseRecipe{17 * mm, 17 * mm}),
          onSide(80, 41, 4), 15);
  ASSERT_TRUE(program.command(cmd::planeZY));
  // From the lower edge of the panel to the rear end of the axis of the knob, 88.5 + 8.5 = 97 to
  // the back. Its height is 49.5.
  ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                     {onSide(100, 0, 4), onSide(97, 49.5, 19), onSide(130, 20, 4)}),
            "49.5");
  const document::NodeId height = program.document().selection().first();
  // 18 instead of 15 long, so the free end comes 3 farther out, to 22. This changes no height, but
  // it may bring the two ends in line on the page.
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelFront,
                                .point = inSpace(18, 0, 0)};
  ASSERT_TRUE(LogExtrude({program.document(), {knob}}, Each<effects::Extrusion>::alike(body)));
  program.settle();
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(height)), "49.5");
}

TEST_F(Technical, APlateWithItsHoleIsMovedOnTheFrontOnWhichItWasMeasured) {
  lookWithoutGrid(at(-20, -60), at(120, 60));
  const document::Version& version = program.document().version();
  const Matrix front = version.data().drawingProfile.matrixOf(EDrawingPlane::xy);
  // A place on the front in millimetres. Halves are allowed, so the result is rounded.
  const auto onFront = [&](double right, double up) {
    return rounded(front.map(RealPoint{right * mm, up * mm}));
  };
  ASSERT_TRUE(program.command(cmd::planeXY));
  std::vector<document::NodeId> plate;
  // Draws on the front and notes the number. The list is to contain only what is moved as the
  // plate.
  const auto draw = [&](document::PathType type, const document::Recipe& recipe, Point corner) {
    const Matrix place = then(front, Matrix::translation(corner.x, corner.y));
    EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(type, recipe, place)));
    plate.push_back(program.document().selection().first());
  };
  const document::Recipe hole(document::EllipseRecipe{6 * mm, 6 * mm});
  draw(document::PathType::ellipse, hole, onFront(60, 10));
  // The first hole isn't part of the plate, so it is taken off the list again and stays where it
  // is.
  plate.clear();
  draw(document::PathType::rectangle, document::Recipe(document::RectangleRecipe{30 * mm, 30 * mm}),
       onFront(0, 0));
  draw(document::PathType::ellipse, hole, onFront(10, 10));
  // The middles of the two holes, at 13 and 63 across and at the same height.
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {onFront(13, 13), onFront(63, 13), onFront(40, 40)}),
            "50");
  const document::NodeId length = program.document().selection().first();
  const document::Subject both(program.document(), program.document().handles(plate));
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = inSpace(0, 10, 0)};
  // The plate and its hole get their depth together, so the measured hole becomes a body after the
  // dimension was drawn.
  ASSERT_TRUE(LogExtrude(both, Each<effects::Extrusion>::alike(body)));
  // It looks like 3.5 mm to the right and as far to the back, too.
  ASSERT_TRUE(LogDistortMove(both, onFront(7, 3.5)));
  program.settle();
  EXPECT_EQ(tools::wordsOf(version, *version.find(length)), "43");
}

TEST_F(Technical, ATurnedDimensionFollowsAPlateThatIsMovedWhileNoPlaneIsKnown) {
  const document::Version& version = program.document().version();
  lookWithoutGrid(at(-60, -60), at(120, 80));
  const CDrawingProfile& profile = version.data().drawingProfile;
  const Matrix floor = profile.matrixOf(EDrawingPlane::xz);
  // A place on the floor in millimetres, rounded to the page.
  const auto onFloor = [&](double right, double back) {
    return rounded(floor.map(RealPoint{right * mm, back * mm}));
  };
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // A large plate below the others. It isn't put into the list, so it is not turned with them.
  const Point outer = onFloor(-100, -100);
  (void)filled(document::PathType::rectangle,
               document::Recipe(document::RectangleRecipe{250 * mm, 250 * mm}),
               then(floor, Matrix::translation(outer.x, outer.y)));
  document::Nodes all;
  // Two plates that begin at 0 and 50. The last one in the list is the one that is moved later.
  for (const int left : {0, 50}) {
    const Point corner = onFloor(left, 0);
    const document::Recipe plate(document::RectangleRecipe{30 * mm, 20 * mm});
    all.push_back(filled(document::PathType::rectangle, plate,
                         then(floor, Matrix::translation(corner.x, corner.y))));
  }
  ASSERT_EQ(
      measured(cmd::horizontalDimensionTool, {}, {onFloor(0, 0), onFloor(50, 0), onFloor(25, -10)}),
      "50");
  const WNodeHandle length = program.document().handle(program.document().selection().first());
  // The plates turn by 30 degrees about the corner from which the length is measured, and the
  // length has to turn with them without being selected.
  ASSERT_TRUE(LogDistortProjectedRotate({program.document(), all}, {profile, EDrawingPlane::xz},
                                        30 * angleUnitsPerDegree, onFloor(0, 0)));
  // 1 to the left and 3.5 to the back, along the axes of the floor and not along the turned
  // length. No plane is handed over with it.
  ASSERT_TRUE(LogDistortMove({program.document(), {all.back()}}, onFloor(-1, 3.5)));
  program.settle();
  // 50 - cos 30° + 3.5 sin 30°
  EXPECT_EQ(tools::wordsOf(version, *version.find(length.GetStaticID())), "50.88");
}

TEST_F(Technical, ABodyStaysMeasuredFromItsFootThatJutsOutAsFarAsItIsThick) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-40, -60), at(80, 40));
  (void)block(at(10, 10), 0, at(48, 38), 4);
  // The body stands on the foot and keeps 4 mm from its edges on the left, the right and in front.
  const document::NodeId body = block(at(14, 14), 4, at(40, 30), 8);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // Led down to the floor, the corner of the body is seen on the edge of the foot.
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(58, 10, 0), inSpace(54, 14, 12), inSpace(58, -5, 0)}),
            "4");
  const document::NodeId distance = document.selection().first();
  tools::selectOnly(document, {body});
  // 8 to the left, the body ends at 46 and leaves 12. If the end held on the foot, the figure
  // would still be 4.
  ASSERT_TRUE(technical::moveExactly(document, inSpace(-8, 0, 0), 0));
  EXPECT_EQ(figureOf(distance), "12");
}

/// Where the front lies as the page does, the ends on the block come to lie right on its corners.
TEST_F(Technical, AnAngleFromTheEdgeOfABlockToAHigherBossFollowsTheBlock) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -60), at(180, 120));
  use("Cabinet");
  // Draws a plate parallel to the front, which begins some way before it and comes farther out. In
  // this projection the front needs no matrix but a shift.
  const auto pulledOut = [&](Point corner, int from, Point size, int height) {
    const Point there = inSpace(corner.x / mm, -from, corner.y / mm);
    const document::Recipe foot(document::RectangleRecipe{size.x, size.y});
    const WNodeHandle made =
        filled(document::PathType::rectangle, foot, Matrix::translation(there.x, there.y));
    pullUp(inSpace(0, -height, 0));
    return made.GetStaticID();
  };
  (void)pulledOut({}, 0, at(140, 90), 8);
  // It lies on the first plate, 8 before the front, reaches 14 out and has its upper edge at 45,
  // from 70 to 120.
  const document::NodeId lower = pulledOut(at(70, 15), 8, at(50, 30), 6);
  (void)pieceOfShaft(8, 6, 10, at(100, 70));
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The angle begins at the left end of that edge, runs along it, and goes to the boss at (100,
  // 70). 25 up for 30 across is 39.81 degrees.
  ASSERT_EQ(measured(cmd::angularDimensionTool, {},
                     {inSpace(70, -14, 45), inSpace(120, -14, 45), inSpace(100, -18, 70),
                      inSpace(110, -8, 55)}),
            "39.81°");
  const document::NodeId angle = document.selection().first();
  tools::selectOnly(document, {lower});
  // The vertex goes from 70 to 75, and the boss stays. 25 up for 25 across is 45 degrees.
  ASSERT_TRUE(technical::moveExactly(document, inSpace(5, 0, 0), 0));
  EXPECT_EQ(figureOf(angle), "45°");
}

TEST_F(Technical, ADistanceOverTheGroundIsTrueWhenAPartComesIntoLineWithTheOtherOneAndMovesOn) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -90), at(200, 130));
  (void)block({}, 0, at(20, 20), 20);
  (void)block(at(20, 8), 0, at(80, 40), 10);
  // The box stands on the second block, at 60 across and 15 to the back.
  const document::NodeId box = block(at(60, 15), 10, at(20, 20), 20);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // From (20, 0) to (60, 15) on the ground it is the root of 40² + 15², or 42.72.
  ASSERT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(20, 0, 20), inSpace(60, 15, 30), inSpace(45, -20, 0)}),
            "42.72");
  const document::NodeId distance = document.selection().first();
  // 40 to the left brings both ends to the same place across, so only the 15 to the back are left.
  // From there 20 to the right give the root of 20² + 15², or 25.
  for (const auto& [way, figure] : {std::pair(-40, "15"), {20, "25"}}) {
    // The ground is handed over with the way, so it is known that the box slides and does not
    // rise.
    ASSERT_TRUE(LogDistortMove({document, document.handles({box})}, inSpace(way, 0, 0), false,
                               program.view().drawingPlane()));
    EXPECT_EQ(figureOf(distance), figure);
  }
}

/// For a second view on the same sheet.
TEST_F(Technical, ADistanceIsTrueWhenAPartMovesWhileAnotherProjectionIsInUse) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -90), at(200, 130));
  (void)block({}, 0, at(40, 40), 20);
  // The gap between the two blocks runs from 40 to 80.
  const document::NodeId other = block(at(80, 0), 0, at(40, 40), 20);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(40, 0, 0), inSpace(80, 0, 0), inSpace(60, -20, 0)}),
            "40");
  const document::NodeId gap = document.selection().first();
  // Taken before the projection is changed, so it is 10 mm to the right as the blocks are drawn
  // and not as the new projection would show it.
  const Point way = inSpace(10, 0, 0);
  use("Cabinet");
  // The plane that is handed over belongs to the projection now in use. The dimension has to read
  // the way with the one in which it was drawn, and grows to 50.
  ASSERT_TRUE(LogDistortMove({document, document.handles({other})}, way, false,
                             program.view().drawingPlane()));
  EXPECT_EQ(figureOf(gap), "50");
}

TEST_F(Technical, WhatWasMovedSinceItWasMeasuredIsAsFarAwayWhenBothAreTurnedOnTheFloor) {
  WVGDoc& document = program.document();
  using enum technical::MoveAxis;
  // Where and with which tool it is measured, and the axis along which the outlet is moved, which
  // is at right angles to the measured one.
  struct Case {
    UINT plane, tool;
    technical::MoveAxis way;
    const char* figure;
  };
  // The pump ends at 68 and the outlet begins at 20, so 48 on the front. To the back they are 0
  // and 20 on the ground.
  const std::array cases{Case{cmd::planeXY, cmd::horizontalDimensionTool, z, "48"},
                         Case{cmd::planeXZ, cmd::verticalDimensionTool, y, "20"}};
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"})
    for (const Case& each : cases) {
      SCOPED_TRACE(testing::Message() << name << each.figure);
      use(name);
      lookWithoutGrid(at(-90, -160), at(220, 220));
      // The outlet stands on the pump, from 75 to 115.
      const document::NodeId pump = block({}, 0, at(68, 60), 75),
                             outlet = block(at(20, 20), 75, at(20, 20), 40);
      ASSERT_TRUE(program.command(each.plane));
      ASSERT_EQ(
          measured(each.tool, {}, {inSpace(68, 0, 75), inSpace(20, 20, 115), inSpace(40, 0, 130)}),
          each.figure);
      const document::NodeId gap = document.selection().first();
      ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::pickTool));
      tools::selectOnly(document, {outlet});
      const auto axis = technical::along(document, EDrawingPlane::xz, each.way);
      // 11 mm the other way along the axis: to the front in the first case and down in the second
      // one. The figure keeps its value, but the ends do not lie as they did when it was measured.
      ASSERT_TRUE(
          technical::moveExactly(document, rounded(axis.unit * (-11.0 * mm)), 0, axis.plane));
      // The dimension isn't selected, so it turns only because both of its parts do.
      tools::selectOnly(document, {pump, outlet});
      for (const int degrees : {0, 90, 30, -30}) {
        const auto angle = program.numberField(cmd::rotationAngle);
        // The angles add up, so the parts stand at 0, 90, 120 and 90 degrees. The first change
        // asks for the angle that is already there.
        angle.change(angle.value().value_or(0) + degrees);
        EXPECT_EQ(figureOf(gap), each.figure) << degrees;
      }
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
    }
}

TEST_F(Technical, ACornerSeenInLineWithAnotherOneIsStillMeasuredWhenItsBlockIsTurnedOn) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -160), at(360, 220));
  (void)block(at(-40, -40), -3, at(300, 140), 3);
  (void)block(at(190, 50), 0, at(8, 8), 60);
  (void)block(at(0, 50), 60, at(210, 6), 14);
  // The motor is 30 by 30 about (230, 25), so its front is at 10 and its rear at 40.
  const document::NodeId motor = block(at(215, 10), 0, at(30, 30), 35);
  ASSERT_TRUE(program.command(cmd::planeZY));
  // To the back it is from 50, the front of the beam, to 10, the front of the motor, so 40.
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(210, 50, 74), inSpace(245, 10, 35), inSpace(230, 10, 90)}),
            "40");
  const document::NodeId gap = document.selection().first();
  ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::pickTool));
  tools::selectOnly(document, {motor});
  // Each quarter turn leads the measured corner on: from the front to the rear, along that, and
  // back again. At the rear it is 10 from the beam and at the front 40.
  for (const char* const figure : {"10", "10", "40", "40"}) {
    const auto angle = program.numberField(cmd::rotationAngle);
    angle.change(angle.value().value_or(0) + 90);
    EXPECT_EQ(figureOf(gap), figure);
  }
}

/// They are measured on the planes that stand on the floor, which turn with it.
TEST_F(Technical, DistancesBetweenTwoHeightsAreTrueHoweverAllIsTurnedAndAPartMoved) {
  WVGDoc& document = program.document();
  // Turning and mirroring concern the whole drawing, while the other two move the lower block
  // alone.
  enum Change { turned, mirrored, movedRight, lifted };
  // The changes follow on one another. The two texts are the figures on the front and on the side
  // after the last of them.
  struct Case {
    std::vector<std::pair<Change, double>> changes;
    const char *front, *side;
  };
  const std::array cases{Case{{{turned, 10}, {turned, 10}}, "40", "55"},
                         Case{{{turned, 30}, {mirrored, 0}}, "40", "55"},
                         // In cabinet projection the front is seen almost from its edge then.
                         Case{{{turned, 110}}, "40", "55"},
                         Case{{{turned, 10}, {movedRight, 10}}, "49.85", "56.74"},
                         // By as much as it is lower.
                         Case{{{movedRight, 10}, {turned, 90}}, "50", "55"},
                         Case{{{lifted, 20}, {turned, 30}}, "40", "55"}};
  // Selects what the change concerns and makes it by the fields or the command, as by hand.
  const auto change = [&](document::NodeId block, Change how, double by) {
    const bool isWhole = how == turned || how == mirrored;
    if (isWhole) ASSERT_TRUE(program.command(cmd::selectAllObjects));
    if (!isWhole) tools::selectOnly(document, {block});
    program.settle();
    if (how == turned) {
      const auto angle = program.numberField(cmd::rotationAngle);
      return angle.change(angle.value().value_or(0) + by);
    }
    if (how == mirrored) return (void)program.command(cmd::mirrorLeftToRight);
    const auto axis =
        technical::along(document, how == lifted ? EDrawingPlane::xy : EDrawingPlane::xz,
                         how == lifted ? technical::MoveAxis::y : technical::MoveAxis::x);
    // The way is given along an axis of the projection, so after a turn it runs aslant to what is
    // measured.
    ASSERT_TRUE(technical::moveExactly(document, rounded(axis.unit * (by * mm)), 0, axis.plane));
  };
  for (const char* name : {"Isometric", "Cabinet"})
    for (const Case& each : cases) {
      use(name);
      lookWithoutGrid(at(-160, -200), at(300, 260));
      (void)block(at(-60, -100), -3, at(260, 260), 3);
      (void)block(at(0, 60), 0, at(50, 40), 30);
      // It is 20 high and the other block 30, so both distances lead from one height to another.
      const document::NodeId lower = block(at(90, 5), 0, at(30, 30), 20);
      std::array<document::NodeId, 2> distances;
      for (const bool isSide : {false, true}) {
        ASSERT_TRUE(program.command(isSide ? cmd::planeZY : cmd::planeXY));
        // The corners lie at 90 and 50 across, and at 5 and 60 to the back. That is 40 on the
        // front and 55 on the side.
        EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                           {inSpace(90, 5, 20), inSpace(50, 60, 30), inSpace(90, 30, 100)}),
                  isSide ? "55" : "40");
        distances[isSide] = document.selection().first();
      }
      ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::pickTool));
      // After a turn by 10 degrees, 10 mm to the right add 10 times the cosine, 9.85, to the 40
      // and 10 times the sine, 1.74, to the 55.
      for (const auto& [how, by] : each.changes) change(lower, how, by);
      // The case is told by its place in the list, since several of them expect the same figures.
      const auto figure = [&](document::NodeId dimension) { return figureOf(dimension); };
      EXPECT_EQ(figure(distances[0]) + " " + figure(distances[1]),
                std::string(each.front) + " " + each.side)
          << name << ", case " << &each - cases.data();
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
    }
}

TEST_F(Technical, OnEachPageOfAnImportedDrawingDimensionsFollowTheBaseThatItHasGotThere) {
  WVGDoc& document = program.document();
  program.app().GetAppPrefs().SetMultiThreading(false);
  lookWithoutGrid(at(-80, -60), at(140, 120));
  (void)block({}, 0, at(80, 40), 10);
  // The layer with the plate is shown on all pages, so the copied page has the same base but a
  // machine of its own.
  ASSERT_TRUE(
      LogLayerOnAllPages(document, document.handle(document.version().data().activeLayer), true));
  // The new layer becomes the one that is drawn on, so machine and dimension belong to the first
  // page only.
  ASSERT_TRUE(LogLayerCreate(document, {.name = "Machines"}));
  (void)block(at(10, 10), 10, at(20, 20), 30);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // The machine ends at 30 and the base at 80, so it is 50.
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(30, 10, 10), inSpace(80, 0, 10), inSpace(50, -25, 10)}),
            "50");
  const WNodeHandle page = document.handle(document.version().data().activePage);
  // The second page has a copy of the machine and of its dimension. The base belongs to both pages
  // before the import.
  ASSERT_TRUE(CopyPageToNewPage(document, page, 1, false, false));
  const std::string path = program.home() / "steps.plx";
  ASSERT_TRUE(document.DoSave(path) && program.command(cmd::newDrawing));

  WVGDoc& other = program.document();
  // Read into a new, empty drawing, where everything gets other numbers and each page a base of
  // its own.
  ASSERT_TRUE(ImportFileIntoDocument(&other, path, {.asksForPages = false}));
  const document::Version imported = other.version();
  document::NodeId gap = document::noNode, base = document::noNode;
  // Looks through the second page for the dimension and for the only rectangle that is wider than
  // 50 mm on the page, as the old numbers are of no use here.
  forEachWithin(imported, *imported.pages().at(1), [&](const document::Node& each) {
    if (tools::dimensionOf(each)) gap = each.id;
    if (each.pathType == document::PathType::rectangle && imported.box(each).width() > 50 * mm)
      base = each.id;
  });
  // The base of that page goes 10 to the right, from 80 to 90. The dimension there grows to 60
  // only if it holds on this base and not on that of the first page.
  ASSERT_TRUE(LogDistortMove({other, other.handles({base})}, inSpace(10, 0, 0)));
  EXPECT_EQ(tools::wordsOf(other.version(), *other.version().find(gap)), "60");
}

TEST_F(Technical, ADeskKeepsItsFiguresWhenItIsMirroredTwiceOrMadeWiderAndNarrowAgain) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-40, -60), at(200, 130));
  for (const char* name : {"Cabinet", "Isometric"}) {
    SCOPED_TRACE(name);
    use(name);
    // The drawers reach from 0 to 40, and the leg stands from 142 to 148.
    const document::NodeId drawers = blockByFront({0, 0, 0}, at(40, 68), 55),
                           leg = block(at(142, 0), 0, at(6, 55), 68);
    ASSERT_TRUE(program.command(cmd::planeXY));
    std::vector<document::NodeId> widths;
    // Both widths share the place at 40: one is the gap up to the leg, the other the drawers
    // themselves.
    for (const auto& [from, to] : {std::pair(40, 142), {0, 40}}) {
      EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                         {inSpace(from, 0, 0), inSpace(to, 0, 0), inSpace(20, 0, -20)}),
                std::to_string(to - from));
      widths.push_back(document.selection().first());
    }
    // The figures of the gap and of the drawers, in the order in which they were measured.
    const auto isAsBefore = [&] {
      const document::Version& version = document.version();
      EXPECT_EQ(tools::wordsOf(version, *version.find(widths[0])), "102");
      EXPECT_EQ(tools::wordsOf(version, *version.find(widths[1])), "40");
    };
    tools::selectOnly(document, {drawers, leg});
    program.settle();
    // The first mirroring swaps the sides and the second one brings them back. Both widths have to
    // hold after each, also while the drawers stand at the right.
    for (int i = 0; i < 2; ++i) {
      ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
      isAsBefore();
    }
    const NumberField width = program.numberField(cmd::objectSize);
    // The whole width as drawn, which is typed again at the end.
    const double drawn = *width.value();
    // Wider by three tenths and then back. The figures in between are not asked for, only that
    // nothing is lost on the way there and back.
    for (const double size : {1.3 * drawn, drawn}) {
      width.change(size);
      program.settle();
    }
    isAsBefore();
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}
