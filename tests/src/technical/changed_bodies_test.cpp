// Bodies keep their depth and their look when they, their originals or their symbols are changed.

#include <algorithm>
#include <functional>
#include <ranges>
#include <span>
#include <sstream>

#include "document/Clones.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/MeasuringGround.h"
#include "document/MeasuringPlane.h"
#include "document/PointSharing.h"
#include "document/TUSR.h"
#include "document/Within.h"
#include "document/operations/Arranging.h"
#include "document/operations/BitmapMaking.h"
#include "document/operations/Containers.h"
#include "document/operations/ObjectData.h"
#include "document/operations/Objects.h"
#include "document/operations/Symbols.h"
#include "document/operations/shapes/Alignment.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Shaping.h"
#include "document/snapping/ObjectPoints.h"
#include "effects/lens/Lens.h"
#include "module/display/RulerUnits.h"
#include "module/symbols/ISymbolManager.h"
#include "module/technical/PlaneTransforms.h"
#include "module/technical/W3DImport.h"
#include "names/commands.h"
#include "src/technical/TechnicalDrawing.h"
#include "tools/base/Pointing.h"

using framework::NumberField;

// The lever is drawn as a 40 by 10 rectangle and pulled 6 towards the viewer, so its node stays on
// the far face while the pin lies on the near one. The pin is 4 wide and starts at (33, 3), which
// puts its middle at (35, 5). Both are turned by 30 degrees about (5, 5) and then mirrored, and
// are compared in the coordinates of the near face.
TEST_F(Technical, ALeverTurnsAboutThePivotThatIsSeenOnItsTopAndKeepsWhatStandsThereAlsoMirrored) {
  const document::Version& version = program.document().version();
  const document::Recipe lever(document::RectangleRecipe{40 * mm, 10 * mm}),
      pin(document::EllipseRecipe{4 * mm, 4 * mm});
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXY));
    const Matrix plate = program.view().drawingPlane();
    const RealPoint depth = version.data().drawingProfile.wayToViewer() * (6.0 * mm);
    // The plane of the near face is that of the plate, shifted on the page by the depth. It serves
    // to place the pin, to give the pivot, and, inverted, to read places back.
    const Matrix top = then(plate, Matrix::translation(depth.x, depth.y));
    const document::NodeId foot = filled(document::PathType::rectangle, lever, plate).GetStaticID();
    pullUp(rounded(depth));
    const Matrix place = then(Matrix::translation(33 * mm, 3 * mm), top);
    const document::NodeId standing = filled(document::PathType::ellipse, pin, place).GetStaticID();
    pullUp(rounded(depth));
    // Seen flat, as high as the top of the lever.
    const auto placeOf = [&](document::NodeId part, Point own) {
      // The node of the lever lies a depth below the face that is compared, so the way of its body
      // is added before the point is mapped back. The pin is drawn on that face already and gets
      // nothing added.
      const document::Node& shape = *version.find(part);
      const RealPoint up = part == foot ? wayOf(effectOf(*bodyOf(version, shape))) : RealPoint();
      return top.inverted().map(shape.transformation.map(RealPoint(own)) + up);
    };
    const Matrix turn = Matrix::rotation(30, RealPoint(at(5, 5)));
    tools::selectOnly(program.document(), {foot, standing});
    const document::MeasuringGround ground(version.data().drawingProfile, EDrawingPlane::xy);
    ASSERT_TRUE(technical::rotateExactly(program.document(), ground, toAngle(30), top.map(at(5, 5)),
                                         false, 0));
    // The far corner (40, 10) of the lever and the middle (35, 5) of the pin have to land where a
    // plain rotation about (5, 5) puts them. The limit of 9 is in units of the document, not in
    // millimetres, so it leaves room for rounding alone.
    EXPECT_LT(length(placeOf(foot, at(40, 10)) - turn.map(RealPoint(at(40, 10)))), 9);
    EXPECT_LT(length(placeOf(standing, at(2, 2)) - turn.map(RealPoint(at(35, 5)))), 9);
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    // After mirroring only the way between the two parts is compared, as the place of the whole
    // depends on the axis. Before the turn it is (35, 5) - (40, 10) = (-5, -5). That is turned by
    // 30 degrees, and then its x changes sign while its y stays.
    const RealPoint between = placeOf(standing, at(2, 2)) - placeOf(foot, at(40, 10));
    const RealPoint before = turn.mapVector(RealPoint(at(-5, -5)));
    EXPECT_LT(length(between - RealPoint{-before.x, before.y}), 9);
    // Both profiles are tried in one drawing, so each pass has to leave that empty. Parts that
    // stayed behind would be taken for neighbours of the next ones.
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

/// In isometry the pivot is seen right before a corner or an edge that the lever hides.
TEST_F(Technical, ALeverHalfAsThickAsWideTurnsAboutTheHoleOrTheNutThatTheUserHasShown) {
  WVGDoc& document = program.document();
  // Three cases: a block by its foot with a disc, a block by its front with a disc, and a block by
  // its foot with a nut. The pivot lies 5 from the end and in the middle of the width of 10. For
  // the first and third it is on the top at height 5, for the second on the front at depth 0.
  for (const auto& [isByFoot, hasNut] : {std::pair(true, false), {false, false}, {true, true}}) {
    const Point pivot = isByFoot ? inSpace(5, 5, 5) : inSpace(5, 0, 5);
    (void)(isByFoot ? block({}, 0, at(60, 10), 5) : blockByFront({0, 0, 0}, at(60, 10), 5));
    const EDrawingPlane face = isByFoot ? EDrawingPlane::xz : EDrawingPlane::xy;
    hasNut ? nut(face, pivot, 2) : disc(face, pivot, 2);
    // The disc or the nut was drawn last and is still selected, so its id has to be taken here,
    // before everything is selected for grouping.
    const document::NodeId hole = document.selection().first();
    ASSERT_TRUE(program.command(isByFoot ? cmd::planeXZ : cmd::planeXY));
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::groupObjects));
    // The centre of rotation is set before an angle is typed, since the angle turns the group
    // about that point. The round part is centred on it, so its middle must not move by more than
    // rounding.
    ASSERT_TRUE(LogObjectMoveCentre(document, pivot));
    program.settle();
    program.numberField(cmd::rotationAngle).change(90);
    const document::Version& version = document.version();
    EXPECT_LT(length(version.box(*version.find(hole)).centre() - pivot), 9) << isByFoot << hasNut;
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

// The board from (15, 0) bridges two rails of height 8, and the box touches the end of one rail at
// x = 80 from height 3 on. Neither stands on the floor, so their outlines are seen shifted
// upwards. Turning or mirroring has to tell such a shift from a place farther back on the ground.
TEST_F(Technical, ABoardOnRailsAndABoxOnTheirEndStayThereWhenAllIsTurnedOrMirroredOnTheGround) {
  const CDrawingProfile& profile = program.document().version().data().drawingProfile;
  const Matrix ground = profile.matrixOf(EDrawingPlane::xz);
  const document::NodeId rail = block(at(0, 40), 0, at(80, 6), 8);
  block(at(0, 8), 0, at(80, 6), 8);
  // Lower, and drawn later.
  block(at(20, 26), 0, at(10, 10), 3);
  const document::NodeId board = block(at(15, 0), 8, at(20, 54), 3);
  const document::NodeId box = block(at(80, 41), 3, at(6, 4), 4);
  // From a corner of the rail to one of a part so high above, as it is seen on the ground.
  const auto way = [&](document::NodeId to, int height) {
    const document::Version& version = program.document().version();
    const auto corner = [&](document::NodeId part) {
      return version.find(part)->transformation.map(RealPoint());
    };
    // The height is taken off as it is seen on the page before the way is mapped back to the
    // ground. Without that, 8 upwards would be read as a way across the floor. For the board this
    // leaves (15, 0) - (0, 40) = (15, -40), for the box (80, 1).
    const RealPoint up = profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint(at(0, height)));
    return ground.inverted().mapVector(corner(to) - up - corner(rail));
  };
  for (const auto& [part, height] : {std::pair(board, 8), {box, 3}}) {
    const RealPoint before = way(part, height);
    ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::selectAllObjects));
    program.numberField(cmd::rotationAngle).change(90);
    // A quarter turn takes (x, y) to (-y, x): the way to the board goes from (15, -40) to (40,
    // 15), and that to the box from (80, 1) to (-1, 80).
    EXPECT_LT(length(way(part, height) - Matrix::rotation(90).map(before)), 9) << height;
    // The turn is undone first, so that the mirrored way can be compared with the same starting
    // way. Mirrored, (15, -40) has to become (-15, -40).
    ASSERT_TRUE(program.command(cmd::undo) && program.command(cmd::mirrorLeftToRight));
    EXPECT_LT(length(way(part, height) - RealPoint{-before.x, before.y}), 9) << height;
    // The box is measured from the same drawing as the board, so the mirroring is undone as well
    // before the next pass.
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

// Each series of steps ends where it began: two flips to the side, two upwards, four turns by 90
// degrees. The next series therefore needs no undo, and an error that is left by one of them also
// shows in those that follow.
TEST_F(Technical, TwoBlocksOnABoardComeBackWhenAllIsFlippedBackOrTurnedRound) {
  ASSERT_TRUE(program.command(cmd::planeXZ));
  (void)block({}, 0, at(100, 70), 4);
  // Each covers part of the other one once they are flipped.
  const std::array parts{block(at(52, 35), 4, at(7, 9), 16), block(at(65, 40), 4, at(9, 11), 20)};
  const auto places = [&] {
    std::vector<RealPoint> places;
    // The origin of each part's own coordinates stands for the part. It is mapped by the
    // transformation, so it also shows when a part was moved off the board and not only turned.
    for (const document::NodeId part : parts)
      places.push_back(program.document().version().find(part)->transformation.map(RealPoint()));
    return places;
  };
  const std::vector<RealPoint> before = places();
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  const NumberField angle = program.numberField(cmd::rotationAngle);
  using Step = std::function<void()>;
  // The field holds the angle to reach, not the step. So the present value is read and 90 is
  // added, and an empty field counts as 0.
  const Step turn = [&] { angle.change(angle.value().value_or(0) + 90); };
  // A failed ASSERT leaves only the lambda in which it stands. The loop below goes on then, and
  // the comparison of places is what tells how far the parts are off.
  const Step flip = [&] { ASSERT_TRUE(program.command(cmd::mirrorLeftToRight)); };
  const Step flipUp = [&] { ASSERT_TRUE(program.command(cmd::mirrorTopToBottom)); };
  // All three steps have the same type Step, which lets the braced pairs after the first one
  // convert to the type that the first one sets. Closures used directly would each have a type of
  // their own.
  for (const auto& [step, times] : {std::pair(flip, 2), {flipUp, 2}, {turn, 4}}) {
    for (int i = 0; i < times; ++i) step();
    for (std::size_t i = 0; i < parts.size(); ++i)
      EXPECT_LT(length(places()[i] - before[i]) / mm, 0.1) << i << " after " << times;
  }
}

/// None covers the other before they get higher.
TEST_F(Technical, OfTwoPostsThatAreTurnedRoundAndMadeLongerThenTheNearerOneHidesTheOther) {
  WVGDoc& document = program.document();
  // The nearer post stands at 70 in isometry and at 30 in the cabinet projection, because depth is
  // seen to run in another direction there. The posts are 60 apart in depth, at 70 and at 10.
  for (const auto& [name, right] : {std::pair("Isometric", 70), {"Cabinet", 30}}) {
    SCOPED_TRACE(name);
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    (void)block({}, 0, at(100, 100), 10);
    const document::NodeId rear = block(at(10, 70), 10, at(16, 16), 12),
                           front = block(at(right, 10), 10, at(16, 16), 12);
    // The order of drawing is asked for, not what is seen on the screen. It has to be right even
    // while neither post covers the other.
    const auto isBehind = [&](document::NodeId one, document::NodeId other) {
      const document::Version& version = document.version();
      return version.isBehind(*version.find(one), *version.find(other));
    };
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    const NumberField angle = program.numberField(cmd::rotationAngle);
    // A half turn about the middle (50, 50) of the board swaps near and far: the rear post from
    // depth 70 to 86 comes to 14 to 30, and the front one from 10 to 26 comes to 74 to 90. So the
    // one that was nearer has to be behind now.
    angle.change(180);
    EXPECT_TRUE(isBehind(front, rear));
    // Typing 0 asks for the angle itself, which takes the board back to its start. The order of
    // the posts has to change back along with it.
    angle.change(0);
    EXPECT_TRUE(isBehind(rear, front));
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

// The lid lies 30 above the floor, so on the page the two outlines are shifted against each other.
// The size must still be that of the shared place on the ground, 60 by 40, and not that of a box
// around both as they are seen.
TEST_F(Technical, ABoxWithItsLidIsAsLargeAsItsFootAndTurnsOnTheSpot) {
  WVGDoc& document = program.document();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const document::NodeId box = block({}, 0, at(60, 40), 30), lid = block({}, 30, at(60, 40), 3);
  // The place picks one of the fields of a command: 0 is the width and 1 is the length on the
  // plane in use. The program is settled before each access, so that the field belongs to the
  // latest selection and size.
  const auto field = [&](UINT command, std::size_t place) {
    program.settle();
    return program.numberField(command, place);
  };
  // The box of the node is that of the foot alone, without the body that rises from it. Its middle
  // is therefore the point on the floor about which the turn has to go.
  const auto foot = [&] { return document.version().box(*document.version().find(box)); };
  tools::selectOnly(document, {box, lid});
  EXPECT_NEAR(*field(cmd::objectSize, 0).value(), 60 * mm, 5);
  EXPECT_NEAR(*field(cmd::objectSize, 1).value(), 40 * mm, 5);
  const RealPoint middle = foot().centre();
  field(cmd::rotationAngle, 0).change(180);
  EXPECT_LT(length(foot().centre() - middle), 5);
  field(cmd::objectSize, 0).change(80 * mm);
  // The width was typed for the box and the lid together. Selecting the box alone shows whether it
  // took part fully and is 80 wide itself.
  tools::selectOnly(document, {box});
  EXPECT_NEAR(*field(cmd::objectSize, 0).value(), 80 * mm, 5);
}

// Machines drawn by their tops have their outlines as high as they are, here 20 and 30, so the
// outlines lie on different levels. What counts is where the bodies meet the floor. A mat on the
// floor and a block drawn by its foot are mixed in to show that both ways of drawing agree.
TEST_F(Technical, MachinesThatWereDrawnByTheirTopsAreAsLargeTogetherAsTheirPlaceOnTheFloor) {
  WVGDoc& document = program.document();
  drawFace(cmd::planeXZ, {-5, -5, 0}, at(40, 30));
  const document::NodeId mat = document.selection().first();
  const document::Recipe top(document::RectangleRecipe{30 * mm, 20 * mm});
  const auto machine = [&](int left, int height) {
    return standing(document::PathType::rectangle, top, at(left, 0), height * mm).GetStaticID();
  };
  const document::NodeId low = machine(0, 20), high = machine(40, 30);
  const document::NodeId byFoot = block(at(80, 0), 0, at(30, 20), 25);
  struct Together {
    std::vector<document::NodeId> parts;
    int width, depth;
  };
  // Along the floor the mat reaches from -5 to 35, the low machine from 0 to 30, the high one from
  // 40 to 70 and the block from 80 to 110. So the mat and the low one are 40 wide, the two
  // machines 70, and the high one with the block 110 - 40 = 70. The depth is 30 with the mat and
  // 20 without it.
  for (const Together& each :
       {Together{{mat, low}, 40, 30}, {{low, high}, 70, 20}, {{high, byFoot}, 70, 20}}) {
    tools::selectOnly(document, each.parts);
    program.settle();
    EXPECT_NEAR(*program.numberField(cmd::objectSize).value(), each.width * mm, 5);
    EXPECT_NEAR(*program.numberField(cmd::objectSize, 1).value(), each.depth * mm, 5);
  }
}

// One machine stands on a platform 12 high and the other on the floor. They are measured and
// mirrored without the platform itself being selected, so its height has to be allowed for
// although it is no part of the change.
TEST_F(Technical, MachinesOnAPlatformAndOnTheFloorAreAsLargeTogetherAsTheyStandAndFlipOnTheSpot) {
  WVGDoc& document = program.document();
  (void)block({}, 0, at(60, 40), 12);
  const document::NodeId onPlatform = block(at(10, 10), 12, at(20, 15), 20),
                         onFloor = block(at(80, 0), 0, at(20, 15), 10);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  tools::selectOnly(document, {onPlatform, onFloor});
  program.settle();
  // On the floor they reach from 10 to 100 and from 0 to 25, which gives 90 by 25. Were the 12
  // upwards taken for depth, both numbers would differ.
  EXPECT_NEAR(*program.numberField(cmd::objectSize).value(), 90 * mm, 5);
  EXPECT_NEAR(*program.numberField(cmd::objectSize, 1).value(), 25 * mm, 5);
  ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
  const document::Version& version = document.version();
  const auto isAt = [&](document::NodeId foot, Point middle) {
    return length(version.box(*version.find(foot)).centre() - middle) < 0.01 * mm;
  };
  // The axis lies in the middle of 10 to 100, at 55. The machine on the platform goes from 10 to
  // 30 over to 80 to 100, so its middle is at 90, and the other one gets to 20. Their depths, 17.5
  // and 7.5, and their heights, 12 and 0, stay.
  EXPECT_TRUE(isAt(onPlatform, inSpace(90, 17.5, 12)));
  EXPECT_TRUE(isAt(onFloor, inSpace(20, 7.5, 0)));
}

// Each clone gets a dimension of its own height, while the original has none. All three are then
// scaled to a half at once, so a clone could be scaled twice, once for itself and once by
// following its original.
TEST_F(Technical, ClonesOfABoxKeepTheirTrueHeightWhenTheyAreScaledTogetherWithIt) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -60), at(120, 80));
  std::vector<document::NodeId> boxes{block({}, 0, at(40, 30), 20)}, heights;
  ASSERT_TRUE(program.command(cmd::planeXY));
  for (const int right : {50, 100}) {
    // The original is selected anew for each clone. The command leaves the new clone selected,
    // which is then moved, so without this the second clone would be made from the first.
    tools::selectOnly(document, {boxes.front()});
    ASSERT_TRUE(program.command(cmd::clone));
    boxes.push_back(document.selection().first());
    ASSERT_TRUE(LogDistortMove(document, inSpace(right, 0, 0)));
    const document::Node& clone = *document.version().find(boxes.back());
    // The ends of the dimension are computed from where the clone really lies, by mapping its own
    // corner (40, 0). The top is 20 above that, and the figure stands 5 to the right.
    const Point foot = clone.transformation.map(at(40, 0)), up = inSpace(0, 0, 20);
    const Point top{foot.x + up.x, foot.y + up.y}, words{top.x + 5 * mm, top.y};
    ASSERT_EQ(measured(cmd::verticalDimensionTool, {}, {foot, top, words}), "20");
    heights.push_back(document.selection().first());
  }
  tools::selectOnly(document, boxes);
  const document::MeasuringGround ground(document.version().data().drawingProfile,
                                         EDrawingPlane::xz);
  // Width and length are both scaled by 0.5, which makes the whole smaller in proportion. The
  // heights go along, so 20 has to become 10. A clone that was scaled twice would show 5.
  ASSERT_TRUE(technical::scaleExactly(document, ground, 0.5, 0.5, 0, 0));
  for (const document::NodeId height : heights) EXPECT_EQ(figureOf(height), "10");
}

// The posts are drawn by their tops at height 45 and the shelf by its foot at height 12. The
// outlines thus lie on different levels although the parts make up one rack.
TEST_F(Technical, ARackWithShelvesIsFlippedOnTheSpotAlsoIfItsPostsWereDrawnByTheirTops) {
  const document::Recipe top(document::RectangleRecipe{3 * mm, 20 * mm});
  std::vector<document::NodeId> rack;
  const auto post = [&](int left) {
    rack.push_back(
        standing(document::PathType::rectangle, top, at(left, 0), 45 * mm).GetStaticID());
  };
  post(0);
  rack.push_back(block(at(3, 0), 12, at(50, 20), 2));
  post(53);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  tools::selectOnly(program.document(), rack);
  ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
  const document::Version& version = program.document().version();
  // The rack reaches from 0 to 53 + 3 = 56, so the axis is at 28. The shelf from 3 to 53 has its
  // middle there too and has to stay exactly where it was, also in depth and in height.
  EXPECT_LT(length(version.box(*version.find(rack[1])).centre() - inSpace(28, 10, 12)), 0.01 * mm);
}

// Two kinds of lines are tried, an open one with three corners and a closed one with four. Their
// points are mapped to the page before the curve is made, so the curve has no transformation that
// would tell that it lies on the ground.
TEST_F(Technical, LinesThatLeadAroundAMachineLieOnTheGroundAndAreMeasuredAndTurnedThere) {
  const document::Version& version = program.document().version();
  const Matrix ground = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  lookWithoutGrid(at(-160, -90), at(160, 160));
  // A cable before it, and the zone in which it works.
  for (const std::vector<Point>& corners : {std::vector{at(48, 60), at(48, -8), at(-20, -8)},
                                            {at(-50, -50), at(90, -50), at(90, 90), at(-50, 90)}}) {
    const document::NodeId machine = block(at(0, 0), 0, at(40, 40), 20);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    geometry::Path path;
    path.moveTo(ground.map(corners[0]));
    for (const Point corner : corners | std::views::drop(1)) path.lineTo(ground.map(corner));
    // The number of corners tells the two cases apart: the zone has four and is closed, the cable
    // has three and stays open.
    if (corners.size() > 3) path.close();
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(path)));
    const document::NodeId line = program.document().selection().first();
    const Point words = at(-20, -70);
    // The distance runs from the corner (0, 0) of the machine to the first corner of the line.
    // Measured along the ground it is the plain difference in x, 48 for the cable and 50 for the
    // zone, without its sign.
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, ground, {at(0, 0), corners[0], words}),
              std::to_string(std::abs(corners[0].x) / mm));
    // The dimension has done its work and is removed, so that only the machine and the line are
    // there to be turned.
    ASSERT_TRUE(program.command(cmd::undo));
    tools::selectOnly(program.document(), {machine, line});
    program.numberField(cmd::rotationAngle).change(90);
    const auto begin = [&](document::NodeId part) {
      const document::Node& drawn = *version.find(part);
      // The first point of the path is mapped by the transformation, which works for both parts:
      // for the machine, drawn as a shape, and for the line, whose points were given on the page.
      return drawn.transformation.map(RealPoint(drawn.path->points[0]));
    };
    const RealPoint way = ground.inverted().mapVector(begin(line) - begin(machine));
    // The way from the machine to the first corner turns with both: (48, 60) becomes (-60, 48) and
    // (-50, -50) becomes (50, -50).
    EXPECT_LT(length(way - Matrix::rotation(90).map(RealPoint(corners[0]))), 9);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// A body with a plate on its front is put onto the top, then onto the side, then back onto the
// front. Each pass starts from the result of the one before, so the three passes make a full round
// and errors add up instead of being hidden.
TEST_F(Technical, BodiesStandOnThePlaneOntoWhichTheyAreProjectedAndOnEachOther) {
  using enum EDrawingPlane;
  WVGDoc& document = program.document();
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    lookWithoutGrid(at(-90, -90), at(130, 130));
    const document::NodeId body = blockByFront({0, 0, 0}, at(60, 40), 30);
    // The plate is 10 thick and starts at depth -10, so its back touches the front of the body at
    // depth 0. It is set off by 5 to the right and 5 upwards, which gives it a known corner on
    // each plane.
    const document::NodeId plate = blockByFront({5, -10, 5}, at(20, 20), 10);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    (void)measured(cmd::slantedDimensionTool, {},
                   {inSpace(60, 0, 40), inSpace(60, 30, 40), inSpace(70, 20, 40)});
    const document::NodeId depth = document.selection().first();
    ASSERT_TRUE(program.command(cmd::planeXY));
    (void)measured(cmd::horizontalDimensionTool, {},
                   {inSpace(25, -10, 25), inSpace(60, 0, 40), inSpace(40, 0, 60)});
    const document::NodeId distance = document.selection().first();
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    // The third value is the way out of the plane that comes next, 10 long: upwards for the top,
    // to the right for the side and towards the viewer for the front. The thickness of the plate,
    // 10, and that of the body, 30, are multiples of it.
    for (const auto& [from, onto, out] : {std::tuple(xy, xz, inSpace(0, 0, 10)),
                                          {xz, zy, inSpace(10, 0, 0)},
                                          {zy, xy, inSpace(0, -10, 0)}}) {
      SCOPED_TRACE(int(onto));
      const CDrawingProfile& profile = document.version().data().drawingProfile;
      // Two steps are needed: the first, with true, takes the picture off the plane on which it
      // lies, and the second puts it onto the next one. Exchanged, the second plane would be
      // applied to a picture that is still slanted by the first.
      ASSERT_TRUE(technical::projectExactly(document, profile.planeOf(from), {}, true, 0));
      ASSERT_TRUE(technical::projectExactly(document, profile.planeOf(onto), {}, false, 0));
      const document::Version& version = document.version();
      const document::Node &lower = *version.find(body), &upper = *version.find(plate);
      // The body leads away from the plane, against the way out, and is three times as deep as
      // that is long. So the sum of both must vanish.
      EXPECT_LT(length(wayToFarEnd(version, lower) + RealPoint(out) * 3), 5);
      // The corner of the plate is 5 and 5 along the new plane and 10 out of it, just as it was on
      // the front. That shows that the plate still lies on the body and did not sink into it.
      const RealPoint corner = profile.matrixOf(onto).mapVector(RealPoint(at(5, 5))) + out;
      const auto placeOf = [](const document::Node& each) {
        return each.transformation.map(RealPoint());
      };
      EXPECT_LT(length(placeOf(upper) - placeOf(lower) - corner), 15);
      // The depth is 30 from the body itself, and the distance is 60 - 25 = 35, from the plate's
      // right edge to that of the body. Both have to hold on each plane, although the lines run in
      // other directions.
      EXPECT_EQ(tools::wordsOf(version, *version.find(depth)), "30");
      EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "35");
    }
    ASSERT_TRUE(LogObjectDelete(document));
  }
}

// The housing stands on a plate, carries a lid that juts out by 3 on each side, and has something
// round fixed to its front. Only the housing and the lid are turned, so what is fixed there may
// not mislead the search for what stands on what.
TEST_F(Technical, AHousingKeepsItsLidWhenItIsTurnedOverWhatIsFixedToItsFrontAndBack) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-90, -120), at(230, 160));
  const auto field = [&](UINT command, std::size_t place) {
    program.settle();
    return program.numberField(command, place);
  };
  // The flange with a radius of 24 covers nearly the full height of the front, from 9 to 57 of 8
  // to 58. The knob with 4 covers little. Large and small neighbours have to be treated alike.
  for (const auto& [part, radius] : {std::pair("flange", 24), {"knob", 4}}) {
    SCOPED_TRACE(part);
    (void)block({}, 0, at(160, 100), 8);
    const document::NodeId housing = block(at(25, 20), 8, at(110, 60), 50);
    disc(EDrawingPlane::xy, inSpace(80, 20, 33), radius);
    pullUp(inSpace(0, -6, 0));
    const document::NodeId lid = block(at(22, 17), 58, at(116, 66), 6);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    tools::selectOnly(document, {housing, lid});
    // The angle goes to 90 and back to 0. The housing and the lid lie on different levels, 8 and
    // 58, so a height taken wrongly in one turn would leave a shift that the way back need not
    // cancel.
    for (const double angle : {90, 0}) field(cmd::rotationAngle, 0).change(angle);
    const auto corner = [&](document::NodeId each) {
      return document.version().find(each)->transformation.map(RealPoint());
    };
    EXPECT_LT(length(corner(housing) - inSpace(25, 20, 8)), 0.01 * mm);
    EXPECT_LT(length(corner(lid) - inSpace(22, 17, 58)), 0.01 * mm);
    // The lid is the longer one on the ground, 66. The typed 86 applies to both together, and
    // reading the field again shows that it was reached.
    field(cmd::objectSize, 1).change(86 * mm);
    EXPECT_NEAR(*field(cmd::objectSize, 1).value(), 86 * mm, 5);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

// Clearing has to take back turns but not moves. The motor is therefore lifted by 15 before the
// reference is taken, and each of the three is turned on its own but cleared together with the
// others.
TEST_F(Technical, MachinesStandAsBeforeOnceTheirTurnsAreCleared) {
  WVGDoc& document = program.document();
  const document::Version& version = document.version();
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    lookWithoutGrid(at(-90, -90), at(150, 130));
    // Entries in braces are evaluated from left to right, so the lower block is drawn first and
    // the one that stands on it second.
    const std::vector housing{block({}, 0, at(60, 50), 15),
                              block(inSpace(25, 10, 0), 15, at(15, 10), 15)};
    const document::NodeId machine = LogGroup({document, document.handles(housing)})->GetStaticID(),
                           motor = block(inSpace(70, 20, 0), 0, at(20, 10), 5),
                           front = blockByFront({110, 0, 0}, at(20, 30), 10);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    (void)measured(cmd::slantedDimensionTool, {},
                   {inSpace(0, 0, 15), inSpace(90, 20, 5), inSpace(20, -20, 5)});
    const document::NodeId distance = document.selection().first();
    tools::selectOnly(document, {motor});
    ASSERT_TRUE(LogDistortMove(document, inSpace(0, 0, 15)));
    // Every corner that is seen is collected, except for those of dimensions, whose lines are laid
    // out anew. The corners come mapped to the page, which allows for a piece that is stored in
    // another way but looks the same.
    const auto look = [&] {
      std::vector<RealPoint> corners;
      for (const document::Node* const piece : hand.objects())
        if (piece->path && !document::isPartOfDimension(version, *piece))
          for (const Point node : piece->path->points)
            corners.push_back(piece->transformation.map(RealPoint(node)));
      return corners;
    };
    const std::vector<RealPoint> before = look();
    const std::string figure = tools::wordsOf(version, *version.find(distance));
    // Each of them turns about its own middle by itself, so the distances between them change for
    // the time being. They are right again only if clearing gives back each place as well as each
    // angle.
    for (const document::NodeId each : {machine, motor, front}) {
      tools::selectOnly(document, {each});
      program.numberField(cmd::rotationAngle).change(90);
    }
    tools::selectOnly(document, {machine, motor, front});
    ASSERT_TRUE(program.command(cmd::clearTransformations));
    // A corner has to lie within 5 units of one of the former corners, whichever that is. The
    // order isn't compared, since pieces may be listed or start differently after the change.
    for (const RealPoint corner : look())
      EXPECT_TRUE(
          std::ranges::any_of(before, [&](RealPoint was) { return length(was - corner) < 5; }))
          << corner.x << ", " << corner.y;
    // The dimension spans the machine and the lifted motor. The figure was taken after the lift,
    // so it also tells whether the motor fell back to its old height.
    EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), figure);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

// A floor and a front that lie on different planes are turned as one picture. First they are loose
// and then grouped, and in both cases clearing has to give back the very same directions.
TEST_F(Technical, ACupboardTurnsAsFarAsIsTypedAndComesBackWholeOnceThatIsCleared) {
  WVGDoc& document = program.document();
  const document::Version& version = document.version();
  lookWithoutGrid(at(-60, -90), at(130, 90));
  const std::array parts{block({}, 0, at(60, 40), 4), blockByFront({0, 0, 4}, at(60, 30), 2)};
  ASSERT_TRUE(program.command(cmd::planeXY));
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(0, 0, 0), inSpace(60, 0, 0), inSpace(30, 0, -15)}),
            "60");
  const document::NodeId width = document.selection().first();
  // Only the directions of the two sides of each part are kept, by mapping vectors. Vectors ignore
  // the place, so a whole that lies a little aside still counts as alike.
  const auto look = [&] {
    std::vector<RealPoint> sides;
    for (const document::NodeId part : parts) {
      const Matrix& lies = version.find(part)->transformation;
      sides.insert(sides.end(), {lies.mapVector({1, 0}), lies.mapVector({0, 1})});
    }
    return sides;
  };
  const auto areAlike = [](const std::vector<RealPoint>& a, const std::vector<RealPoint>& b) {
    // The mapped unit vectors are about 1 long and have no unit, which is why the limit is 1e-6
    // and not a length of the document. Equal lists also have to be equally long.
    return std::ranges::equal(a, b, [](RealPoint x, RealPoint y) { return length(x - y) < 1e-6; });
  };
  const std::vector<RealPoint> before = look();
  std::vector<RealPoint> turned = before;
  // What is expected is a plain turn by 20 degrees on the page, applied to the sides of both
  // parts. The front plane is in use, but parts of two planes can turn together only as a picture
  // does.
  for (RealPoint& side : turned) side = Matrix::rotation(20).mapVector(side);
  for (const bool isGrouped : {false, true}) {
    SCOPED_TRACE(isGrouped);
    tools::selectOnly(document, {parts[0], parts[1]});
    if (isGrouped) ASSERT_TRUE(program.command(cmd::groupObjects));
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    ASSERT_TRUE(program.command(cmd::clearTransformations));
    EXPECT_TRUE(areAlike(look(), before)) << "mirrored";
    program.settle();
    const NumberField angle = program.numberField(cmd::rotationAngle),
                      size = program.numberField(cmd::objectSize);
    // After a mirroring that was cleared the field has to start at 0 again. Otherwise the 20 that
    // is typed next would be counted from a leftover angle.
    EXPECT_NEAR(*angle.value(), 0, 1e-6);
    angle.change(20);
    EXPECT_TRUE(areAlike(look(), turned));
    // The turn is undone and typed again so that it can be followed by a stretch to 0.8 of the
    // width. Clearing then has to take back both at once, and the figure 60 has to return too.
    ASSERT_TRUE(program.command(cmd::undo));
    angle.change(20);
    size.change(0.8 * *size.value());
    ASSERT_TRUE(program.command(cmd::clearTransformations));
    EXPECT_TRUE(areAlike(look(), before));
    EXPECT_EQ(tools::wordsOf(version, *version.find(width)), "60");
  }
}

// Here the depth of the bodies is compared as well, and the order of turning and stretching
// changes. The two don't commute: a stretch after a turn slants the picture, so the order matters
// for what has to be cleared.
TEST_F(Technical, ACupboardStandsAsBeforeOnceTurnsAndStretchesInAnyOrderAreCleared) {
  WVGDoc& document = program.document();
  const document::Version& version = document.version();
  for (const char* name : {"Isometric", "Cabinet"})
    for (const bool isOfFronts : {false, true}) {
      use(name);
      lookWithoutGrid(at(-60, -90), at(130, 90));
      const std::vector parts{
          blockByFront({0, 0, 4}, at(60, 30), 20),
          isOfFronts ? blockByFront({0, 0, 0}, at(60, 4), 20) : block({}, 0, at(60, 40), 4)};
      ASSERT_TRUE(program.command(cmd::planeXY));
      (void)measured(cmd::horizontalDimensionTool, {},
                     {inSpace(0, 0, 0), inSpace(60, 0, 0), inSpace(30, 0, -15)});
      const document::NodeId width = document.selection().first();
      tools::selectOnly(document, parts);
      ASSERT_TRUE(program.command(cmd::groupObjects));
      program.settle();
      const auto look = [&] {
        std::vector<RealPoint> sides;
        for (const document::NodeId part : parts) {
          const document::Node& shape = *version.find(part);
          // The sides are mapped with a length of 1 mm instead of 1, so that they can be compared
          // with the ways of the bodies by one limit that is a length.
          for (const RealPoint side : {RealPoint{mm, 0}, RealPoint{0, mm}})
            sides.push_back(shape.transformation.mapVector(side));
          sides.push_back(wayOf(effectOf(*bodyOf(version, shape))));
        }
        return sides;
      };
      const std::vector<RealPoint> before = look();
      for (const std::string order : {"turn stretch", "stretch turn", "turn stretch turn"}) {
        SCOPED_TRACE(testing::Message() << name << isOfFronts << order);
        // The words of the order are read one by one and carried out as they come. A further order
        // can be tried by adding a string, as long as each word that isn't "turn" is meant as a
        // stretch.
        std::istringstream steps(order);
        for (std::string step; steps >> step;) {
          const UINT field = step == "turn" ? cmd::rotationAngle : cmd::objectSize;
          const auto value = program.numberField(field);
          // Both fields hold the value to reach, so each step starts from what is shown: 20
          // degrees are added, or the width is multiplied by 0.8. In the third order the second
          // turn is added to the first one in this way.
          value.change(step == "turn" ? *value.value() + 20 : *value.value() * 0.8);
        }
        ASSERT_TRUE(program.command(cmd::clearTransformations));
        EXPECT_TRUE(std::ranges::equal(
            look(), before, [](RealPoint a, RealPoint b) { return length(a - b) < 0.2 * mm; }));
        EXPECT_EQ(tools::wordsOf(version, *version.find(width)), "60");
      }
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
    }
}

/// But for the block these don't tell on which plane they lie.
TEST_F(Technical, GroupedPartsStandAsBeforeOnceTheirTurnsAreCleared) {
  WVGDoc& document = program.document();
  // From the first of them: as a whole they may lie a little aside.
  const auto look = [this] {
    std::vector<Rect> boxes;
    // The boxes are shifted so that the first of them starts at the origin. What is compared is
    // how the parts lie to each other.
    const Matrix aside = Matrix::translation(-hand.boxOf(0).left, -hand.boxOf(0).bottom);
    for (std::size_t i = 0; i < hand.objects().size(); ++i)
      boxes.push_back(aside.mapBox(hand.boxOf(i)));
    return boxes;
  };
  const auto isAlike = [](const Rect& a, const Rect& b) {
    // Each box, grown by 10 units, has to contain the other one. Asking both ways matters, since a
    // box that shrank to nothing would pass the first question alone.
    return a.grown(10).contains(b) && b.grown(10).contains(a);
  };
  const auto change = [this](UINT field, double value) {
    program.settle();
    program.numberField(field).change(value);
  };
  // The last of these three is the flat plane, on which the turns are made on the page instead of
  // on the ground. Together with the six kinds of parts this gives 18 cases.
  for (const auto& [name, inUse] : {std::pair("Isometric", cmd::planeXZ),
                                    {"Dimetric", cmd::planeXZ},
                                    {"Isometric", cmd::flatPlane}})
    for (const std::string what : {"block", "outline", "symbol", "label", "nothing else", "ring"}) {
      SCOPED_TRACE(testing::Message() << name << inUse << what);
      use(name);
      lookWithoutGrid(at(-60, -60), at(130, 110));
      ASSERT_TRUE(program.command(cmd::planeXZ));
      (void)block({}, 0, at(100, 60), 10);
      if (what == "block") {
        (void)block(inSpace(20, 20, 0), 10, at(20, 20), 15);
      } else if (what == "nothing else") {
        // The block that was just drawn is still selected and becomes the symbol. There is then no
        // other part beside it.
        ASSERT_TRUE(LogSymbolCreate(document, what));
      } else if (what == "ring") {
        // Each of these lies in a way of its own.
        const WNodeHandle first = *LogSymbolCreate(document, what);
        // The copies are made without any shift, at the place of the first, and only then turned
        // by 60 and 120 degrees on the floor. So the three cross each other, and no two have the
        // same transformation.
        for (const int degrees : {60, 120})
          ASSERT_TRUE(turnOnFloor(LogObjectDuplicateBy({document, {first}}, {})->front(), degrees));
      } else if (what == "label") {
        ASSERT_TRUE(program.command(cmd::textTool));
        hand.click(at(20, 60));
        test_input::type(program.view(), "Pump");
        ASSERT_TRUE(program.command(cmd::pickTool));
      } else {
        // An outline with six corners at height 10, on top of the block, drawn as free lines and
        // pulled up by 15. Such lines carry no plane of their own, which makes it hard to tell how
        // they lie.
        drawByCorners({inSpace(10, 10, 10), inSpace(60, 10, 10), inSpace(60, 30, 10),
                       inSpace(30, 30, 10), inSpace(30, 50, 10), inSpace(10, 50, 10)});
        pullUp(inSpace(0, 0, 15));
        if (what == "symbol") ASSERT_TRUE(LogSymbolCreate(document, what));
      }
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      (void)program.command(cmd::groupObjects);
      ASSERT_TRUE(program.command(inUse));
      const std::vector<Rect> before = look();
      // The number also picks the kind of change: 0 stands for mirroring, 90 for a turn, and 30
      // for a turn followed by a new width of 90. After each of them clearing has to lead back to
      // the same picture, so no undo is needed in between.
      for (const int degrees : {0, 90, 30}) {
        if (degrees == 0) ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
        if (degrees != 0) change(cmd::rotationAngle, degrees);
        if (degrees == 30) change(cmd::objectSize, 90 * mm);
        ASSERT_TRUE(program.command(cmd::clearTransformations));
        EXPECT_TRUE(std::ranges::equal(look(), before, isAlike)) << degrees;
      }
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
    }
}

// The window is drawn by free lines on the front of a block, 20 from its left edge and 15 above
// the floor, and made into a symbol. The two dimensions tie it to a corner of the block, so they
// show when it leaves its front.
TEST_F(Technical, AWindowOfFreeLinesStaysInItsFrontAsASymbolWhenAllIsMirroredOrTurned) {
  WVGDoc& document = program.document();
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    lookWithoutGrid(at(-60, -90), at(130, 90));
    (void)block({}, 0, at(100, 40), 30);
    drawByCorners({inSpace(20, 0, 15), inSpace(40, 0, 15), inSpace(40, 0, 21), inSpace(20, 0, 21)});
    ASSERT_TRUE(LogSymbolCreate(document, "Window"));
    std::vector<document::NodeId> distances;
    ASSERT_TRUE(program.command(cmd::planeXY));
    // Both dimensions use the same three points: the corner of the block, the lower left corner of
    // the window and the place of the figure. The tool decides which part of the way counts, 20
    // across or 15 upwards.
    for (const auto& [tool, figure] :
         {std::pair(cmd::horizontalDimensionTool, "20"), {cmd::verticalDimensionTool, "15"}}) {
      ASSERT_EQ(measured(tool, {}, {inSpace(0, 0, 0), inSpace(20, 0, 15), inSpace(50, 0, -20)}),
                figure);
      distances.push_back(document.selection().first());
    }
    ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::planeXZ));
    const auto expectTrue = [&] {
      const document::Version& version = document.version();
      // Mirroring and a half turn keep lengths, so the figures have to be the same as when they
      // were drawn. The version is fetched within the lambda, so each call reads the latest state.
      EXPECT_EQ(tools::wordsOf(version, *version.find(distances[0])), "20");
      EXPECT_EQ(tools::wordsOf(version, *version.find(distances[1])), "15");
    };
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::mirrorLeftToRight));
    expectTrue();
    // The half turn has to start from the drawing as it was, not from its mirror image.
    ASSERT_TRUE(program.command(cmd::undo));
    program.settle();
    program.numberField(cmd::rotationAngle).change(180);
    expectTrue();
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

// The top and a door are made narrower together, and the side on which the top rests isn't
// selected. The dimension belongs to the top alone, so its figure has to return to 60 when the
// shared width returns.
TEST_F(Technical, ATopKeepsItsFigureWhenItIsMadeNarrowerWithADoorAndWiderAgain) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -90), at(130, 90));
  (void)block({}, 0, at(2, 38), 40);
  const document::NodeId door = blockByFront({2, -2, 2}, at(30, 36), 2),
                         top = block(inSpace(0, 0, 0), 40, at(60, 40), 4);
  ASSERT_TRUE(program.command(cmd::planeXY));
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(0, 0, 44), inSpace(60, 0, 44), inSpace(30, 0, 60)}),
            "60");
  const document::NodeId width = document.selection().first();
  tools::selectOnly(document, {door, top});
  program.settle();
  const NumberField size = program.numberField(cmd::objectSize);
  const double whole = *size.value();
  // The first value is 0.7 of the whole and the second is the whole itself. Both are widths to
  // reach, so the second undoes the first without the use of undo.
  for (const double wanted : {0.7 * whole, whole}) size.change(wanted);
  EXPECT_EQ(figureOf(width), "60");
}

// The cupboard has a floor, a front from height 4 to 34 and a top that starts there. It is
// mirrored in one projection and cleared in another, so clearing may not rely on the axes that
// happen to be in use.
TEST_F(Technical, AMirroredCupboardComesBackWholeAlsoWhenItIsClearedInTheProjectionFromTheLeft) {
  WVGDoc& document = program.document();
  for (const std::string name : {"Dimetric", "Cabinet"}) {
    use(name.c_str());
    const std::vector parts{block({}, 0, at(60, 40), 4), blockByFront({0, 0, 4}, at(60, 30), 2),
                            block(inSpace(0, 0, 0), 34, at(60, 40), 4)};
    const auto boxes = [&] {
      std::vector<Rect> all;
      for (const document::NodeId part : parts)
        all.push_back(boxWithBody(document.version(), *document.version().find(part)));
      return all;
    };
    const std::vector<Rect> before = boxes();
    tools::selectOnly(document, parts);
    ASSERT_TRUE(program.command(cmd::groupObjects) && program.command(cmd::mirrorLeftToRight));
    // The name of the second projection is put together from the first one. The joined string
    // lives until the call returns, which is as long as the pointer to its letters is needed here.
    use((name + " from the left").c_str());
    ASSERT_TRUE(program.command(cmd::clearTransformations));
    EXPECT_TRUE(std::ranges::equal(boxes(), before, [](const Rect& a, const Rect& b) {
      return a.grown(2).contains(b) && b.grown(2).contains(a);
    })) << name;
  }
}

// The panel and the drawer lie on different planes, so there is no common plane on which to
// measure them. What is typed then has to mean the height of the picture, bodies included.
TEST_F(Technical, PanelsBesideADrawerAreAsHighTogetherAsTheyAreSeenAndAsIsTyped) {
  WVGDoc& document = program.document();
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    const std::array parts{block({}, 0, at(2, 38), 90), blockByFront({2, 0, 70}, at(60, 20), 38)};
    tools::selectOnly(document, {parts[0], parts[1]});
    const auto height = [&] {
      Rect seen;
      // The boxes of both parts are joined into one, starting from an empty box. Its height is
      // what a user would measure on the page.
      for (const document::NodeId part : parts)
        seen.include(boxWithBody(document.version(), *document.version().find(part)));
      return double(seen.height());
    };
    program.settle();
    const NumberField size = program.numberField(cmd::objectSize, 1);
    EXPECT_NEAR(*size.value(), height(), 5);
    // The height goes from what it was to 80, and is measured again from the drawing itself and
    // not read from the field. A field that merely kept the number would not pass.
    size.change(80 * mm);
    EXPECT_NEAR(height(), 80 * mm, 5);
    ASSERT_TRUE(LogObjectDelete(document));
  }
}

// The lever is drawn by its foot and pulled up by 6, and the pivot lies on its top. The turn has
// to go about that point, although the node that is turned lies lower on the page.
TEST_F(Technical, ALeverGoesOnTurningAboutThePivotOnItsTop) {
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const document::Version& version = program.document().version();
  const RealPoint up = version.data().drawingProfile.axes()[1] * (6.0 * mm);
  const document::Recipe lever(document::RectangleRecipe{40 * mm, 10 * mm});
  const WNodeHandle part =
      filled(document::PathType::rectangle, lever, program.view().drawingPlane());
  pullUp(rounded(up));
  const auto pivot = [&] {
    // The point (5, 5) of the foot is mapped and then lifted by the same way that the body has.
    // That gives the pivot on the top in page coordinates, where the centre is set as well.
    return version.find(part.GetStaticID())->transformation.map(RealPoint(at(5, 5))) + up;
  };
  const RealPoint before = pivot();
  ASSERT_TRUE(LogObjectMoveCentre(program.document(), rounded(before)));
  // The second angle continues from the first: 90 is the angle to reach, so the second step turns
  // by 60 more. The centre has to survive the first turn for that to work.
  for (const double angle : {30, 90}) {
    program.numberField(cmd::rotationAngle).change(angle);
    EXPECT_LT(length(pivot() - before), 5) << angle;
  }
}

// Twelve spokes, one and its 11 copies, go all round in steps of 30 degrees. Each starts 5 from
// the hub, 30 long and 8 wide, and is shifted by -4 so that its middle line runs through the hub.
TEST_F(Technical, SpokesTurnAboutOneHubWhicheverOfThemCoverTheMiddleOfIt) {
  const document::Recipe spoke(document::RectangleRecipe{30 * mm, 8 * mm});
  const document::Version& version = program.document().version();
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    ASSERT_TRUE(program.command(cmd::planeZY));
    const CDrawingProfile& profile = version.data().drawingProfile;
    const Matrix plane = program.view().drawingPlane();
    filled(document::PathType::rectangle, spoke, then(Matrix::translation(5 * mm, -4 * mm), plane));
    pullUp(rounded(profile.axes()[0] * (6.0 * mm)));
    const document::MeasuringGround ground(profile, EDrawingPlane::zy);
    ASSERT_TRUE(technical::rotateExactly(program.document(), ground, toAngle(30), {}, false,
                                         /*copies=*/11));
    // The first of the selected nodes is the copy that was turned farthest, by 11 times 30 = 330
    // degrees.
    const document::Node& last = *version.find(program.document().selection().first());
    const RealPoint corner = plane.inverted().map(last.transformation.map(RealPoint()));
    // Its corner was at (5, -4) before, and has to lie there turned by 330 degrees. The limit is
    // wider than elsewhere, 20 units.
    EXPECT_LT(length(corner - Matrix::rotation(330).map(RealPoint(at(5, -4)))), 20);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// The head has a width of 8 and starts at (40, 20), so its middle is at (44, 24) on top of a plate
// that is 12 thick. The plate and the screw are changed together, first with the screw as a shape
// and then as a symbol.
TEST_F(Technical, AScrewStaysOnItsPlateThatIsTurnedOrMadeLongerAlsoAsASymbol) {
  const document::Version& version = program.document().version();
  const document::Recipe shape(document::RectangleRecipe{60 * mm, 40 * mm}),
      head(document::EllipseRecipe{8 * mm, 8 * mm});
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix ground = program.view().drawingPlane();
  const RealPoint up = version.data().drawingProfile.axes()[1] * (12.0 * mm);
  const document::NodeId plate = filled(document::PathType::rectangle, shape, ground).GetStaticID();
  pullUp(rounded(up));
  const Matrix top = then(ground, Matrix::translation(up.x, up.y));
  document::NodeId screw =
      filled(document::PathType::ellipse, head, then(Matrix::translation(40 * mm, 20 * mm), top))
          .GetStaticID();
  for (const bool isSymbol : {false, true}) {
    // When the second pass begins, the screw alone is selected, as the end of the first pass saw
    // to that. The symbol gets a new id, which replaces the old one for the rest of the pass.
    if (isSymbol) screw = LogSymbolCreate(program.document(), "Screw")->GetStaticID();
    for (const auto& [field, value, change] :
         {std::tuple(cmd::rotationAngle, 90.0, Matrix::rotation(90)),
          {cmd::objectScale, 1.2, Matrix::scaling(1.2, 1)}}) {
      SCOPED_TRACE(testing::Message() << isSymbol << field);
      tools::selectOnly(program.document(), {plate, screw});
      program.numberField(field).change(value);
      const auto placeOf = [&](document::NodeId part, Point own) {
        return version.find(part)->transformation.map(RealPoint(own));
      };
      const RealPoint middle = version.box(*version.find(screw)).centre();
      // The screw lies on the top and the plate's node on the ground. So the thickness, as it is
      // seen, is taken off before the way is mapped back to the ground.
      const RealPoint way = ground.inverted().mapVector(middle - up - placeOf(plate, {}));
      EXPECT_LT(length(way - change.mapVector(RealPoint(at(44, 24)))), 20);
      ASSERT_TRUE(program.command(cmd::undo));
    }
    tools::selectOnly(program.document(), {screw});
  }
}

// A base and a knob on it are put into a holder, and a copy of that is changed. Inside the holder
// they still have to fit together. Two profiles, two planes, three holders and three changes make
// 36 cases.
TEST_F(Technical, AKnobStaysOnItsBlockInASymbolARolloverOrAContainerThatIsTurnedOrMadeWider) {
  WVGDoc& document = program.document();
  const document::Version& version = document.version();
  lookWithoutGrid(at(-60, -60), at(260, 140));
  for (const char* const profile : {"Isometric", "Cabinet"})
    for (const UINT plane : {cmd::planeXZ, cmd::planeXY})
      for (const char* const holder : {"symbol", "rollover", "container"})
        for (const auto& [field, value] : {std::pair(cmd::rotationAngle, 90.0),
                                           {cmd::rotationAngle, 180.0},
                                           {cmd::objectSize, 90.0 * mm}}) {
          SCOPED_TRACE(testing::Message() << profile << plane << holder << value);
          use(profile);
          ASSERT_TRUE(program.command(plane));
          const bool isOnTop = plane == cmd::planeXZ;
          // The ellipse is drawn in each case but serves as the container only. For a symbol or a
          // rollover the handle is replaced by the new holder further down.
          WNodeHandle whole = filled(document::PathType::ellipse,
                                     document::Recipe(document::EllipseRecipe{60 * mm, 40 * mm}),
                                     program.view().drawingPlane());
          const auto drawKnob = [&] {
            // On the ground the knob stands on the base at height 20. On the front it starts at
            // depth -30 and is 10 deep, so its back touches the front of the base at -20.
            return isOnTop ? block(at(20, 10), 20, at(20, 20), 10)
                           : blockByFront({20, -30, 10}, at(20, 20), 10);
          };
          const document::NodeId base =
              isOnTop ? block({}, 0, at(60, 40), 20) : blockByFront({0, -20, 0}, at(60, 40), 20);
          tools::selectOnly(document, {base, drawKnob()});
          if (*holder == 's') whole = *LogSymbolCreate(document, "Unit");
          if (*holder == 'r') {
            ASSERT_TRUE(program.command(cmd::createRollover));
            whole = document.TreeMgr()->FirstSelected();
          }
          if (*holder == 'c') ASSERT_TRUE(LogInsetraPlaceInside(document, whole, false));
          // The copy is moved 150 aside and changed, while the first one stays as it is. That one
          // is needed later, when the symbol is edited through it.
          const WNodeHandle changed =
              LogObjectDuplicateBy({document, {whole}}, Matrix::translation(150 * mm, 0))->front();
          tools::selectOnly(document, {changed.GetStaticID()});
          const NumberField number = program.numberField(field);
          if (field == cmd::objectSize) EXPECT_NEAR(number.value().value_or(0), 60 * mm, 5);
          number.change(value);
          const auto partsOf = [&](const WNodeHandle& held) {
            std::vector<const document::Node*> parts;
            // The rectangles inside are collected in the order in which they are drawn, so the
            // base and its knob follow each other. The ellipse of the container is left out by its
            // type.
            forEachWithin(version, *version.find(held.GetStaticID()),
                          [&](const document::Node& each) {
                            if (each.pathType == document::PathType::rectangle)
                              parts.push_back(&each);
                          });
            return parts;
          };
          const auto expectTogether = [&] {
            const std::vector<const document::Node*> parts = partsOf(changed);
            // A rollover has three states.
            ASSERT_EQ(parts.size(), *holder == 'r' ? 6u : 2u);
            // The middles of both rectangles coincide on their plane, so a step out of it is all
            // that is left: 20 upwards on the top, or from depth -20 to -30 on the front. It is
            // the same after any of the three changes.
            const RealPoint way(isOnTop ? inSpace(0, 0, 20) : inSpace(0, -10, 0));
            // The parts are compared in pairs, the base at an even index and its knob right after
            // it. For a rollover these are three pairs, one for each state.
            for (std::size_t i = 0; i < parts.size(); i += 2)
              EXPECT_LT(length(version.box(*parts[i + 1]).centre() -
                               version.box(*parts[i]).centre() - way),
                        10);
          };
          expectTogether();
          if (*holder == 's') {
            // The knob is deleted in the symbol and drawn again through the place that wasn't
            // changed. The other place, which was turned or widened, has to take up the new knob
            // where the old one was.
            ASSERT_TRUE(LogInsetraStartEdit(document, whole));
            ASSERT_TRUE(LogObjectDelete({document, {document.handle(*partsOf(whole)[1])}}));
            (void)drawKnob();
            ASSERT_TRUE(LogInsetraStopEdit(document));
            expectTogether();
          }
          ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
        }
}

// The sheet of 60 by 60 starts at (-10, -10) and lies on a block of 40 by 40, so it juts out on
// all sides. The hole at (43, -9) is over the part that juts out and not over the block. It still
// has to count as lying at height 10.
TEST_F(Technical, AHoleStaysInItsSheetAlsoWhereThatJutsOutOverTheBlockOnWhichItLies) {
  const document::Version& version = program.document().version();
  lookWithoutGrid(at(-60, -40), at(60, 80));
  block({}, 0, at(40, 40), 10);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix ground = program.view().drawingPlane();
  const Point up = inSpace(0, 0, 10);
  // Shapes are placed on the top by two shifts: first by the corner in the coordinates of the
  // ground, and then by the height on the page. In the other order the height would be slanted
  // along with the ground.
  const auto add = [&](document::PathType type, const document::Recipe& recipe, Point corner) {
    const Matrix top = then(ground, Matrix::translation(up.x, up.y));
    return filled(type, recipe, then(Matrix::translation(corner.x, corner.y), top)).GetStaticID();
  };
  const document::Recipe square(document::RectangleRecipe{60 * mm, 60 * mm}),
      circle(document::EllipseRecipe{6 * mm, 6 * mm});
  const document::NodeId sheet = add(document::PathType::rectangle, square, at(-10, -10)),
                         hole = add(document::PathType::ellipse, circle, at(43, -9));
  const auto placeOf = [&](document::NodeId part, Point own) {
    return version.find(part)->transformation.map(RealPoint(own));
  };
  // The hole has a width of 6, so its middle is at (46, -6). From the sheet's edge at -10 that is
  // 46 + 10 = 56 across.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, ground,
                     {rounded(ground.inverted().map(placeOf(sheet, {}))),
                      rounded(ground.inverted().map(placeOf(hole, at(3, 3)))), at(10, -40)}),
            "56");
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  program.numberField(cmd::rotationAngle).change(90);
  const RealPoint way = ground.inverted().mapVector(placeOf(hole, at(3, 3)) - placeOf(sheet, {}));
  // Before the turn the way from the sheet's corner to the middle of the hole is (56, 4). A
  // quarter turn makes that (-4, 56).
  EXPECT_LT(length(way - RealPoint(at(-4, 56))), 9);
}

// In this projection the front lies as the page does, so a turn on it could be taken for one of
// the whole picture. The depth has to go on leading the same way, while the face alone is turned
// or mirrored.
TEST_F(Technical, PartsTurnedOrMirroredOnTheFrontDontLeanInCabinetProjection) {
  use("Cabinet");
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  const RealPoint depth = version.data().drawingProfile.wayToViewer() * (-6.0 * mm);
  const document::Recipe rod(document::RectangleRecipe{10 * mm, 50 * mm}),
      knob(document::EllipseRecipe{4 * mm, 4 * mm});
  const WNodeHandle part = filled(document::PathType::rectangle, rod, {});
  ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(
                                                 {.type = effects::Extrusion::Type::parallelBack,
                                                  .point = rounded(depth)})));
  const WNodeHandle handle =
      filled(document::PathType::ellipse, knob, Matrix::translation(3 * mm, 3 * mm));
  // The handle is pulled by -0.5 times the depth of the rod, so 3 towards the viewer while the rod
  // leads 6 away from him. Two bodies that lead in opposite directions are thus changed together.
  pullUp(rounded(depth * -0.5));
  tools::selectOnly(program.document(), {part.GetStaticID(), handle.GetStaticID()});
  const auto leads = [&] {
    return wayOf(effectOf(*bodyOf(version, *version.find(part.GetStaticID()))));
  };
  program.numberField(cmd::rotationAngle).change(12);
  EXPECT_LT(length(leads() - depth), 2);
  ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
  EXPECT_LT(length(leads() - depth), 2);
  // Who draws flat changes the picture.
  ASSERT_TRUE(program.command(cmd::flatPlane) && program.command(cmd::mirrorLeftToRight));
  // On the flat plane the picture itself is mirrored, so the depth has to go along and change the
  // sign of its x. Its y stays as it was.
  EXPECT_LT(length(leads() - RealPoint{-depth.x, depth.y}), 2);
}

// Two bodies of the same height 15 stand in a group, the smaller one within the outline of the
// larger one. The size of the group therefore has to be that of the larger top, 40 by 30.
TEST_F(Technical, AGroupedBlockIsAsLargeAsItsTopIs) {
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const document::Recipe block(document::RectangleRecipe{40 * mm, 30 * mm});
  const document::Recipe bore(document::RectangleRecipe{10 * mm, 10 * mm});
  const WNodeHandle top = standing(document::PathType::rectangle, block, at(0, 0), 15 * mm);
  const WNodeHandle other = standing(document::PathType::rectangle, bore, at(10, 10), 15 * mm);
  tools::selectOnly(program.document(), {top.GetStaticID(), other.GetStaticID()});
  ASSERT_TRUE(program.command(cmd::groupObjects));
  // It turns about the middle of its top.
  const RealPoint middle = top.GetObjectBBox().centre();
  program.numberField(cmd::rotationAngle).change(90);
  EXPECT_LT(length(top.GetObjectBBox().centre() - middle), 5);
  ASSERT_TRUE(program.command(cmd::undo));
  program.numberField(cmd::objectSize).change(80 * mm);
  // The width was typed for the group, but it is read from the larger block alone. It is 80 wide
  // now, and its length of 30 must not have grown with the width.
  tools::selectOnly(program.document(), {top.GetStaticID()});
  EXPECT_NEAR(*program.numberField(cmd::objectSize).value(), 80 * mm, 5);
  EXPECT_NEAR(*program.numberField(cmd::objectSize, 1).value(), 30 * mm, 5);
}

// A dimension runs along the edge that leads into the depth, and the face is then turned by 45 and
// 90 degrees and back. The corner it starts from moves on the page, but the figure must remain the
// depth that was drawn.
TEST_F(Technical, AMeasuredBlockStaysAsDeepHoweverOftenItIsTurned) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const CDrawingProfile& profile = program.document().version().data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy),
               side = profile.matrixOf(EDrawingPlane::zy);
  const RealPoint near = profile.wayToViewer(), right = front.mapVector(RealPoint{1, 0});
  const document::Recipe shape(document::RectangleRecipe{26 * mm, 25 * mm});
  // The fields are fetched once, before there is any block, and used for all of them. They act on
  // what is selected at the time, so each block is selected before it is changed.
  const auto& angle = program.numberField(cmd::rotationAngle);
  const auto& radius = program.numberField(cmd::cornerRadius);
  // At 45 degrees, an edge of the face is seen to run as the depth does, and to end behind that or
  // before. Of round corners nothing is seen.
  for (const auto& [face, way, deep, inUse, corner, round] :
       {std::tuple(front, near, 10, cmd::planeXZ, at(0, 25), 0),
        std::tuple(side, right, 35, cmd::planeXY, at(0, 0), 0),
        std::tuple(side, right, 35, cmd::planeXY, at(0, 0), 3)}) {
    const WNodeHandle block = filled(document::PathType::rectangle, shape, face);
    const Point depth = rounded(way * double(-deep * mm)), start = face.map(corner);
    ASSERT_TRUE(LogExtrude(program.document(),
                           Each<effects::Extrusion>::alike(
                               {.type = effects::Extrusion::Type::parallelBack, .point = depth})));
    ASSERT_TRUE(program.command(inUse));
    // The far end of the edge is the corner shifted by the depth. The figure is put 60 below it,
    // clear of the block.
    const Point end{start.x + depth.x, start.y + depth.y}, words{end.x, end.y - 60 * mm};
    const std::string figure = std::to_string(deep);
    EXPECT_EQ(measured(cmd::slantedDimensionTool, {}, {start, end, words}), figure);
    const document::NodeId dimension = program.document().selection().first();
    tools::selectOnly(program.document(), {block.GetStaticID()});
    radius.change(round * mm);
    for (const double turn : {45, 90, 0}) {
      angle.change(turn);
      const document::Version& version = program.document().version();
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), figure) << round << " " << turn;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// The drawer of 52 by 18 lies within the front of 60 by 40, so the group is as wide as the
// cupboard. The depth of 30 must not count, although it makes the picture wider, whichever of two
// planes is in use.
TEST_F(Technical, AGroupedCupboardHasTheSizeOfItsFrontAlsoWhereThatLiesAsThePageDoes) {
  const document::Recipe whole(document::RectangleRecipe{60 * mm, 40 * mm}),
      drawer(document::RectangleRecipe{52 * mm, 18 * mm});
  for (const char* name : {"Isometric", "Cabinet", "Cabinet from the left"}) {
    use(name);
    const CDrawingProfile& profile = program.document().version().data().drawingProfile;
    const Matrix front = profile.matrixOf(EDrawingPlane::xy);
    const document::NodeId cupboard =
        filled(document::PathType::rectangle, whole, front).GetStaticID();
    const Point depth = rounded(profile.wayToViewer() * (-30.0 * mm));
    ASSERT_TRUE(LogExtrude(program.document(),
                           Each<effects::Extrusion>::alike(
                               {.type = effects::Extrusion::Type::parallelBack, .point = depth})));
    filled(document::PathType::rectangle, drawer, then(Matrix::translation(4 * mm, 8 * mm), front));
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::groupObjects));
    for (const UINT inUse : {cmd::planeXY, cmd::planeXZ}) {
      SCOPED_TRACE(testing::Message() << name << inUse);
      ASSERT_TRUE(program.command(inUse));
      const auto& width = program.numberField(cmd::objectSize);
      EXPECT_NEAR(*width.value(), 60 * mm, 5);
      // With a gap of 0 the distance to the next copy is the width itself. So copies of the group
      // would stand side by side, front to front.
      EXPECT_NEAR(technical::along(program.document(), EDrawingPlane::xy, technical::MoveAxis::x)
                      .distance(0),
                  60 * mm, 5);
      width.change(80 * mm);
      const document::Version& version = program.document().version();
      const document::MeasuringGround ground(profile.planeOf(EDrawingPlane::xy));
      EXPECT_NEAR(ground.sizeOf(version, {cupboard}).x, 80 * mm, 5);
      // The depth is compared exactly and not within a limit. A wider front must not change the
      // way of the body at all, not even by a rounding.
      EXPECT_EQ(effects::extrusionOf(version, *version.find(cupboard))->point, depth);
      ASSERT_TRUE(program.command(cmd::undo));
    }
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// The dimension in the group has its figure at -25, far left of the block that starts at 0, and
// the other dimension reaches from 60 to 90. Both make the selection larger than the block, but
// the factor has to apply to the block as drawn.
TEST_F(Technical, AGroupedBlockGetsAsWideAsMeantWhateverIsMeasuredInTheGroupAndBesideIt) {
  ASSERT_TRUE(program.command(cmd::planeXY));
  const CDrawingPlane front =
      program.document().version().data().drawingProfile.planeOf(EDrawingPlane::xy);
  const Matrix& plane = front.GetMatrix();
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 20 * mm});
  const WNodeHandle block = filled(document::PathType::rectangle, plate, plane);
  pullUp(at(-8, -8));
  filled(document::PathType::rectangle, plate, then(Matrix::translation(60 * mm, 0), plane));
  // The dimension's handle is taken from the selection right after it was drawn. An empty figure
  // would mean that nothing was drawn, and the handle would belong to something else.
  const auto dimension = [&](std::initializer_list<Point> places) {
    EXPECT_NE(measured(cmd::slantedDimensionTool, plane, places), "");
    return program.document().handle(program.document().selection().first());
  };
  const WNodeHandle height = dimension({at(0, 0), at(0, 20), at(-25, 10)});
  const WNodeHandle ofOther = dimension({at(60, 0), at(90, 0), at(75, -15)});
  const auto group = LogGroup({program.document(), {block, height}});
  ASSERT_TRUE(group);
  const document::MeasuringGround ground(front);
  ASSERT_TRUE(LogDistortProjectedStretch({program.document(), {*group, ofOther}}, ground, 1.5, 1));
  // The width of 30 times 1.5 is 45. Were the factor worked out from a box that includes figures
  // or lines of dimensions, the block would miss that.
  EXPECT_NEAR(ground.sizeOf(program.document().version(), {block.GetStaticID()}).x, 45 * mm, 10);
}

// A user may select the top or the walls of the same block. Both lead to the same change: the top
// gets 80 wide and stays 30 long, measured on the ground, even though no plane is in use.
TEST_F(Technical, ABlockThatWasClickedOnItsWallGetsItsTypedWidthAlsoWhileTheUserDrawsFlat) {
  WVGDoc& document = program.document();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const document::Recipe block(document::RectangleRecipe{40 * mm, 30 * mm});
  const document::NodeId top =
      standing(document::PathType::rectangle, block, at(0, 0), 15 * mm).GetStaticID();
  // The walls are a node of their own, the effect that belongs to the top. Its id differs from
  // that of the top, which is what makes the second case.
  const document::NodeId walls =
      effectFor(document.version(), *document.version().find(top), document::PathType::extrude);
  ASSERT_TRUE(program.command(cmd::flatPlane));
  const CDrawingProfile& profile = document.version().data().drawingProfile;
  for (const document::NodeId clicked : {top, walls}) {
    tools::selectOnly(document, {clicked});
    program.numberField(cmd::objectSize).change(80 * mm);
    const RealPoint size = document::MeasuringGround(profile.planeOf(EDrawingPlane::xz))
                               .sizeOf(document.version(), {top});
    EXPECT_LT(length(size - at(80, 30)), 5) << size.x / mm << " x " << size.y / mm;
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

// The bracket is an outline whose points were mapped to the page before it was drawn. Nothing in
// it says that it lies on the ground, so the plane has to be found from the shape and its body,
// not from the plane in use.
TEST_F(Technical, ABodyOfFreeLinesIsChangedOnThePlaneOfItsFaceWhicheverIsInUse) {
  WVGDoc& document = program.document();
  const CDrawingProfile& profile = document.version().data().drawingProfile;
  const Matrix top = profile.matrixOf(EDrawingPlane::xz);
  // The way down is the vertical axis of the front, mapped to the page as a vector. The body hangs
  // 10 below its face.
  const RealPoint down = profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint{0, -10.0 * mm});
  const auto drawBracket = [&] {
    geometry::Path outline;
    outline.moveTo(Point());
    for (const Point corner : {at(40, 0), at(40, 10), at(10, 10), at(10, 30), at(0, 30)})
      outline.lineTo(top.map(corner));
    outline.close();
    EXPECT_TRUE(tools::createCurve(program.view(), std::move(outline)));
    EXPECT_TRUE(LogExtrude(
        document, Each<effects::Extrusion>::alike(
                      {.type = effects::Extrusion::Type::parallelBack, .point = rounded(down)})));
    return document.selection().first();
  };
  const document::NodeId bracket = drawBracket(), other = drawBracket();
  for (const bool isGrouped : {false, true}) {
    tools::selectOnly(document, {bracket, other});
    if (isGrouped) ASSERT_TRUE(program.command(cmd::groupObjects));
    // The ground comes last, as the case in which the plane in use is also the right one. On the
    // other two, the typed 60 still has to be a width on the ground, with the length of 30
    // unchanged.
    for (const UINT plane : {cmd::planeXY, cmd::planeZY, cmd::planeXZ}) {
      ASSERT_TRUE(program.command(plane));
      program.numberField(cmd::objectSize).change(60 * mm);
      const RealPoint size = document::MeasuringGround(profile.planeOf(EDrawingPlane::xz))
                                 .sizeOf(document.version(), {bracket});
      EXPECT_LT(length(size - at(60, 30)), 5) << plane << (isGrouped ? " in a group" : "");
      ASSERT_TRUE(program.command(cmd::undo));
    }
  }
  for (const EDrawingPlane inUse : {EDrawingPlane::xy, EDrawingPlane::zy}) {
    // The brackets are grouped by now, so the one to be rounded is addressed by its handle instead
    // of by the selection. The plane in use is passed along and has to make no difference.
    ASSERT_TRUE(LogFillet({document, {document.handle(bracket)}}, 4 * mm, false, true, inUse));
    const document::Node& round = *document.version().find(bracket);
    // A radius of 4 at the corner (40, 0) cuts 4 off both edges on the ground, so the arc ends at
    // (36, 0) and (40, 4). Rounded as seen on the page, it would end elsewhere on the slanted
    // edges.
    for (const Point end : {at(36, 0), at(40, 4)})
      EXPECT_TRUE(std::ranges::any_of(round.path->points, [&](Point point) {
        return length(round.transformation.map(RealPoint(point)) - top.map(RealPoint(end))) < 5;
      })) << int(inUse);
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

// The body is cloned and not the face, and afterwards both sizes of the original's face are
// changed to 60. The clone has to follow in size without leaving its place at (90, 20) from the
// original.
TEST_F(Technical, TheCloneOfABlockBecomesAsLargeAsThatWhereItStands) {
  WVGDoc& document = program.document();
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Recipe plate(document::RectangleRecipe{40 * mm, 20 * mm});
  ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate,
                                                           program.view().drawingPlane())));
  const document::NodeId face = document.selection().first();
  ASSERT_TRUE(LogExtrude(
      document, Each<effects::Extrusion>::alike(
                    {.type = effects::Extrusion::Type::parallelBack, .point = at(20, 12)})));
  // The id of a face is turned into that of the body around it. For the clone this is needed as
  // well, as the handle that comes back may be that of the face within it.
  const auto bodyOn = [&document](document::NodeId shape) {
    return bodyOf(document.version(), *document.version().find(shape))->id;
  };
  const document::NodeId block = bodyOn(face);
  const document::NodeId clone =
      bodyOn(LogClone({document, {document.handle(block)}}, at(90, 20))->front().GetStaticID());
  tools::selectOnly(document, {face});
  const auto& size = program.frame().fieldsOf(cmd::objectSize);
  for (const auto& field : size) std::get<NumberField>(field).change(60 * mm);
  const auto cornerOf = [&](document::NodeId id, bool isUpper) {
    const Rect box = document.version().box(*document.version().find(id));
    return isUpper ? RealPoint(box.right, box.top) : RealPoint(box.left, box.bottom);
  };
  // Both the lower left and the upper right corner keep the same distance. Two opposite corners
  // settle the place and the size at once.
  for (const bool isUpper : {false, true})
    EXPECT_LT(length(cornerOf(clone, isUpper) - cornerOf(block, isUpper) - at(90, 20)), 10);
}

// The original is never changed here, only its clone is turned. The body of the clone gets its way
// from the original, so the turn must neither be applied to that way nor take the clone off its
// plane.
TEST_F(Technical, ClonesGoOnStandingWhenTheyAreTurned) {
  WVGDoc& document = program.document();
  const document::Version& version = document.version();
  // Free lines don't tell on which plane they lie, nor does what lies as the page does.
  for (const auto& [name, face, inUse, turn] :
       {std::tuple("Isometric", EDrawingPlane::xz, cmd::planeXZ, 180.0),
        {"Cabinet", EDrawingPlane::xy, cmd::planeXY, 90.0}}) {
    SCOPED_TRACE(name);
    use(name);
    ASSERT_TRUE(program.command(inUse));
    const CDrawingProfile& profile = version.data().drawingProfile;
    // The way out of the face is upwards for the ground and towards the viewer for the front. The
    // bracket is pulled along it by 20, and that is what the clone has to keep.
    const RealPoint out = (face == EDrawingPlane::xz ? profile.axes()[1] : profile.wayToViewer());
    geometry::Path bracket;
    bracket.moveTo(Point());
    for (const Point corner : {at(40, 0), at(40, 10), at(10, 10), at(10, 30), at(0, 30)})
      bracket.lineTo(profile.matrixOf(face).map(corner));
    bracket.close();
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(bracket)));
    pullUp(rounded(out * (20.0 * mm)));
    const document::Node& body = *bodyOf(version, *version.find(document.selection().first()));
    const auto clones = LogClone({document, {document.handle(body.id)}}, at(90, 20));
    ASSERT_TRUE(clones);
    const document::NodeId clone = clones->front().GetStaticID();
    // What is selected is the shape of the cloned body, since that is what a user turns. The body
    // is then looked up again from the clone's id.
    tools::selectOnly(document, {document::shapeOfBody(version, clone)});
    program.numberField(cmd::rotationAngle).change(turn);
    const RealPoint way = wayOf(effectOf(*bodyOf(version, *version.find(clone))));
    EXPECT_LT(length(way - out * (20.0 * mm)), 5);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

// A block, its height, its length and a callout are cloned together. Then the original alone is
// changed, and each clone has to stay the same way from its own original, also the dimensions and
// the callout, which move when the block does.
TEST_F(Technical, DimensionsAndCalloutsStayOnAClonedBlockWhenTheOriginalIsChanged) {
  WVGDoc& document = program.document();
  const document::Version& version = document.version();
  lookWithoutGrid(inSpace(-40, -40, -30), inSpace(170, 100, 80));
  const document::NodeId base = block({}, 0, at(100, 60), 10);
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(100, 0, 0), inSpace(100, 0, 10), inSpace(120, 0, 5)}),
            "10");
  ASSERT_TRUE(program.command(cmd::planeXZ));
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(100, 0, 10), inSpace(100, 60, 10), inSpace(130, 30, 10)}),
            "60");
  ASSERT_TRUE(program.command(cmd::calloutTool));
  for (const Point place : {inSpace(0, 0, 5), inSpace(-20, 0, 5), inSpace(-30, 0, 5)})
    hand.click(place);
  ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects));
  const Point way = at(0, -90);
  const document::Nodes clones = *LogClone(document, way);
  // The changes build on each other without an undo: the block gets 120 wide, then 25 high, and is
  // then turned. The distance between clones and originals has to hold after each one.
  const std::function<void()> changes[] = {
      [&] { program.numberField(cmd::objectSize).change(120 * mm); },
      [&] { pullUp(inSpace(0, 0, 25)); },
      [&] { EXPECT_TRUE(turnOnFloor(document.handle(base), 90)); },
  };
  for (const auto& change : changes) {
    tools::selectOnly(document, {base});
    program.settle();
    change();
    for (const WNodeHandle& clone : clones) {
      const document::Node& node = *version.find(clone.GetStaticID());
      // Each clone is compared with the node from which it was made. The boxes may have any size,
      // as only the way between their middles counts.
      const Rect is = version.box(node), theirs = version.box(*version.find(masterOf(node)));
      EXPECT_LT(length(is.centre() - theirs.centre() - RealPoint(way)), 10)
          << &change - changes << " " << int(node.pathType);
    }
  }
}

// The block is cloned together with its two dimensions, so the cloned dimensions have to measure
// the cloned block. In a second pass the originals are deleted halfway, after which the clones
// have nothing left to follow.
TEST_F(Technical, DimensionsThatWereClonedBesideABlockMeasureItWhenItIsChangedThere) {
  WVGDoc& document = program.document();
  const document::Version& version = document.version();
  lookWithoutGrid(inSpace(-40, -40, -30), inSpace(170, 100, 80));
  for (const bool deletesOriginals : {false, true}) {
    SCOPED_TRACE(deletesOriginals);
    const WNodeHandle base = document.handle(block({}, 0, at(100, 60), 10));
    ASSERT_TRUE(program.command(cmd::planeXY));
    ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(100, 0, 0), inSpace(100, 0, 10), inSpace(120, 0, 5)}),
              "10");
    const WNodeHandle height = document.handle(document.selection().first());
    ASSERT_TRUE(program.command(cmd::planeXZ));
    ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {inSpace(0, 0, 10), inSpace(100, 0, 10), inSpace(50, -20, 10)}),
              "100");
    const WNodeHandle width = document.handle(document.selection().first());
    ASSERT_TRUE(program.command(cmd::pickTool));
    // The clones come back in the order in which the originals are given: 0 is the block, 1 is its
    // height and 2 is its width. The figures below rely on that order.
    const document::Nodes clones = *LogClone({document, {base, height, width}}, at(0, -90));
    const auto widen = [&](const WNodeHandle& part, int to) {
      tools::selectOnly(document, {part.GetStaticID()});
      program.settle();
      program.numberField(cmd::objectSize).change(to * mm);
    };
    const auto figure = [&](int clone) {
      return tools::wordsOf(version, *version.find(clones[clone].GetStaticID()));
    };
    // Until then they follow, also when all are moved together.
    ASSERT_TRUE(LogDistortMove({document, clones}, at(0, -10)));
    // The original gets 110 wide, and the clone beside it follows. Thus the cloned width also has
    // to show 110, although neither of the two cloned objects was touched.
    widen(base, 110);
    EXPECT_EQ(figure(2), "110");
    if (deletesOriginals) ASSERT_TRUE(LogObjectDelete({document, {base, height, width}}));
    // Now the clone itself gets 120 wide, which differs from the original with its 110. The figure
    // shows which of the two is really measured.
    widen(clones[0], 120);
    EXPECT_EQ(figure(2), "120");
    // The clone is still selected from the step before, so it is the one that gets 25 high.
    pullUp(inSpace(0, 0, 25));
    EXPECT_EQ(figure(1), "25");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

// The plate has no body, but its clone has one. The height is measured at the back of that, so the
// dimension depends on the width from the original and on the depth of the clone.
TEST_F(Technical, TheBodyOnACloneKeepsItsFiguresWhenTheOriginalGetsWiderOrNarrower) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  use("Dimetric");
  ASSERT_TRUE(program.command(cmd::planeXY));
  const CDrawingProfile& profile = document.version().data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy);
  const Point depth = rounded(profile.matrixOf(EDrawingPlane::xz).mapVector({0, 20 * mm}));
  const WNodeHandle plate =
      filled(document::PathType::rectangle,
             document::Recipe(document::RectangleRecipe{40 * mm, 20 * mm}), front);
  const Point way = at(70, 0);
  const document::Nodes clones = *LogClone({document, {plate}}, way);
  ASSERT_TRUE(LogExtrude({document, clones},
                         Each<effects::Extrusion>::alike(
                             {.type = effects::Extrusion::Type::parallelBack, .point = depth})));
  // The plane of the back is that of the front, shifted by the way to the clone and by the depth
  // together. Points can then be given as on the original's front.
  const Matrix back = then(front, Matrix::translation(way.x + depth.x, way.y + depth.y));
  ASSERT_EQ(measured(cmd::slantedDimensionTool, back, {at(40, 0), at(40, 20), at(48, 10)}), "20");
  const document::NodeId height = document.selection().first();
  // The width goes from 40 down to 24 and up to 43, so the measured edge moves in both directions.
  // Its height remains 20 in each case.
  for (const int width : {24, 43}) {
    tools::selectOnly(document, {plate.GetStaticID()});
    program.numberField(cmd::objectSize).change(width * mm);
    EXPECT_EQ(figureOf(height), "20") << width;
  }
}

// A plain outline and a frame made of nested groups are cloned 90 to the side. The originals are
// then changed on the ground in three ways, one after the other, and the clones have to keep their
// distance.
TEST_F(Technical, ClonesStayInTheirRowWhenTheOriginalIsChangedOnItsPlane) {
  WVGDoc& document = program.document();
  use("Dimetric");
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix top = program.view().drawingPlane();
  const auto angle = [&] {
    geometry::Path outline;
    outline.moveTo(at(0, 0));
    for (const Point corner : {at(60, 0), at(60, 10), at(10, 10), at(10, 40), at(0, 40)})
      outline.lineTo(corner);
    outline.close();
    outline.transform(top);
    EXPECT_TRUE(tools::createCurve(program.view(), std::move(outline)));
    return document.handle(document.selection().first());
  };
  const WNodeHandle plate = angle(), profile = angle();
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                .point = {0, -20 * mm}};
  ASSERT_TRUE(LogExtrude({document, {profile}}, Each<effects::Extrusion>::alike(body)));
  // The innermost group holds an outline with a body and one without, and the outer group adds a
  // third. So a change has to reach through two levels.
  const auto inner = LogGroup({document, {profile, angle()}});
  const WNodeHandle frame = *LogGroup({document, {*inner, angle()}});
  // For a group this goes down to the last child again and again, until there is a node with a
  // path. A group on the way down needs at least one child. The first point of that path stands
  // for the whole object.
  const auto cornerOf = [&](const WNodeHandle& object) {
    const document::Node* shape = document.version().find(object.GetStaticID());
    while (!shape->path) shape = document.version().find(shape->children.back());
    return shape->transformation.map(RealPoint(shape->path->points.front()));
  };
  const auto change = [&](UINT field, double value) { program.numberField(field).change(value); };
  // Nothing is undone between the three changes, so the turn acts on the wider object and the
  // mirroring on the turned one.
  for (const WNodeHandle& original : {plate, frame}) {
    const WNodeHandle clone = LogClone({document, {original}}, at(90, 0))->front();
    const auto expectInRow = [&](const char* when) {
      EXPECT_LT(length(cornerOf(clone) - cornerOf(original) - at(90, 0)), 10) << when;
    };
    tools::selectOnly(document, {original.GetStaticID()});
    change(cmd::objectSize, 75 * mm);
    expectInRow("wider");
    change(cmd::rotationAngle, 90);
    expectInRow("turned");
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    expectInRow("mirrored");
  }
}

// The steps build on each other: the foot and its clone get their own widths, while the height
// goes on coming from the original until the clone is broken apart. The order therefore matters.
TEST_F(Technical, TheCloneOfABlockThatStandsOnItsFootprintIsMeasuredAndChangedAsABlock) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix front = document.version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const auto up = [&](int height) { return rounded(front.mapVector({0, double(height * mm)})); };
  const WNodeHandle foot = filled(document::PathType::rectangle,
                                  document::Recipe(document::RectangleRecipe{40 * mm, 30 * mm}),
                                  program.view().drawingPlane());
  pullUp(up(20));
  const Point way = at(70, 0);
  const WNodeHandle clone = LogClone({document, {foot}}, way)->front();
  const auto heightOf = [&](const WNodeHandle& shape) {
    return effects::extrusionOf(document.version(), *document.version().find(shape.GetStaticID()))
        ->point;
  };
  // The front plane is shifted to the clone, so that its height can be measured at the edge x =
  // 40, as on the original.
  const Matrix beside = then(front, Matrix::translation(way.x, way.y));
  ASSERT_EQ(measured(cmd::slantedDimensionTool, beside, {at(40, 0), at(40, 20), at(48, 10)}), "20");
  const document::NodeId height = document.selection().first();

  // Each change of the width also checks that the length is still 30. A block that was stretched
  // as a picture would lose that.
  const auto widen = [&](const WNodeHandle& shape, int width) {
    tools::selectOnly(document, {shape.GetStaticID()});
    program.numberField(cmd::objectSize).change(width * mm);
    EXPECT_NEAR(*program.numberField(cmd::objectSize, 1).value(), 30 * mm, 5);
  };
  widen(foot, 50);
  pullUp(up(35));
  EXPECT_EQ(figureOf(height), "35");
  // The clone gets 60 wide while the original stays at 50. From here on it has a width of its own,
  // but its height still has to be that of the original, 35.
  widen(clone, 60);
  EXPECT_EQ(heightOf(clone), up(35));
  // As much longer as it is wider, it could also have been scaled.
  program.numberField(cmd::objectSize, 1).change(36 * mm);
  EXPECT_EQ(heightOf(clone), up(35));
  tools::selectOnly(document, {foot.GetStaticID()});
  // The original is still the source of the height after the clone got its own sizes, so 25 has to
  // reach the clone too.
  pullUp(up(25));
  EXPECT_EQ(heightOf(clone), up(25));
  tools::selectOnly(document, {clone.GetStaticID()});
  // On its own it stays a block.
  ASSERT_TRUE(program.command(cmd::breakApart));
  tools::selectOnly(document, {foot.GetStaticID()});
  // After it was broken apart, the clone keeps 25 while the original goes down to 10.
  pullUp(up(10));
  EXPECT_EQ(heightOf(clone), up(25));
}

// The clone goes from 40 by 40 to 60 by 60, which looks like a scaling by 1.5. It must not make
// the depth of 25 any larger, and neither may the copies that are made of it on several paths.
TEST_F(Technical, AClonedBlockAndItsCopiesStayAsDeepHoweverWideAndLongTheyBecome) {
  WVGDoc& document = program.document();
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const document::Recipe plate(document::RectangleRecipe{40 * mm, 40 * mm});
  const WNodeHandle block = standing(document::PathType::rectangle, plate, at(0, 0), 25 * mm);
  const WNodeHandle clone = LogClone({document, {block}}, at(90, 0))->front();
  tools::selectOnly(document, {clone.GetStaticID()});
  for (const std::size_t side : {0, 1}) program.numberField(cmd::objectSize, side).change(60 * mm);
  ASSERT_TRUE(LogObjectDuplicate(document, at(90, 0)));
  ASSERT_TRUE(program.command(cmd::copy) && program.command(cmd::paste));
  // The clone gives up its own size and takes that of the original again. That too has to leave
  // the depth alone.
  ASSERT_TRUE(LogCloneRevertToMaster({document, {clone}}, {.transformation = true}));
  tools::selectOnly(document, {block.GetStaticID()});
  // The original is cut and comes back as a new object. Its clones lose what they followed and
  // have to keep the depth by themselves.
  ASSERT_TRUE(program.command(cmd::cut) && program.command(cmd::paste));
  std::vector<RealPoint> ways;
  forEachInDrawing(document.version(), [&](const document::Node& node) {
    if (isBody(node)) ways.push_back(wayOf(effectOf(node)));
  });
  // Four bodies are left: the original that was pasted, its clone, the duplicate and the pasted
  // copy. Comparing with a list of four equal ways checks the number and the depth at the same
  // time, without any tolerance.
  EXPECT_EQ(ways, std::vector(4, ways.front()));
}

// The block and its two dimensions lie in a group within a group, and the outer one is cloned.
// Then the cloned block alone is changed, so the cloned dimensions have to follow that and not the
// original.
TEST_F(Technical, WhatMeasuresABlockInAClonedGroupFollowsThatWhenItIsChangedThere) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix front = document.version().data().drawingProfile.matrixOf(EDrawingPlane::xy),
               foot = program.view().drawingPlane();
  const auto up = [&](int height) { return rounded(front.mapVector({0, double(height * mm)})); };
  const Matrix top = then(foot, Matrix::translation(up(25).x, up(25).y));
  // Both dimensions are drawn where the block has its edges: the width on the top, which is the
  // ground shifted upwards by 25, and the height on the front.
  const document::Recipe plate(document::RectangleRecipe{40 * mm, 30 * mm});
  const WNodeHandle block = filled(document::PathType::rectangle, plate, foot);
  pullUp(up(25));
  document::Nodes parts{block};
  ASSERT_EQ(measured(cmd::slantedDimensionTool, top, {at(0, 0), at(40, 0), at(20, -10)}), "40");
  parts.push_back(document.handle(document.selection().first()));
  ASSERT_EQ(measured(cmd::slantedDimensionTool, front, {at(0, 0), at(0, 25), at(-8, 12)}), "25");
  parts.push_back(document.handle(document.selection().first()));
  const WNodeHandle inner = *LogGroup({document, parts});
  const WNodeHandle whole = *LogGroup(
      {document,
       {inner, filled(document::PathType::rectangle, plate, Matrix::translation(0, 50 * mm))}});
  const WNodeHandle clone = LogClone({document, {whole}}, at(90, 0))->front();
  std::vector<document::NodeId> shapes, dimensions;
  // The ids inside the clone are new ones, so they are found by walking through it. The block is
  // known by its body, whose controls are what a user selects, and the dimensions by what they
  // are.
  forEachWithin(document.version(), *document.version().find(clone.GetStaticID()),
                [&](const document::Node& node) {
                  if (isBody(node)) shapes = document::controlsOf(node);
                  if (tools::dimensionOf(node)) dimensions.push_back(node.id);
                });
  tools::selectOnly(document, shapes);
  program.numberField(cmd::objectSize).change(60 * mm);
  pullUp(up(35));
  std::vector<std::string> figures;
  for (const document::NodeId id : dimensions) figures.push_back(figureOf(id));
  // The width becomes 60 and the height 35. The order isn't compared, as it depends on how the
  // group is walked through.
  EXPECT_THAT(figures, testing::UnorderedElementsAre("60", "35"));
}

// A symbol with a block is placed twice, and the second place is either made larger or turned.
// Then the symbol is edited through each of its places. The depth in each place has to stay what
// it was before the edit.
TEST_F(Technical, ABlockStaysAsDeepInEachPlaceOfItsSymbolWhenThatIsEditedOrCopied) {
  WVGDoc& document = program.document();
  // The document is taken from the handle and not from the test, since the last check looks into
  // another drawing. If there were several bodies, the way of the last one would count.
  const auto wayIn = [&](const WNodeHandle& place) {
    RealPoint way;
    const document::Version& version = place.GetDocument()->version();
    forEachWithin(version, *version.find(place.GetStaticID()), [&](const document::Node& part) {
      if (isBody(part)) way = wayOf(effectOf(part));
    });
    return way;
  };
  const auto change = [&](UINT field, std::initializer_list<double> values, std::size_t from) {
    // The values go into neighbouring fields, from the given one on. Two values thus set the width
    // and the length.
    for (const double value : values) program.numberField(field, from++).change(value);
  };
  const document::Recipe plate(document::RectangleRecipe{40 * mm, 30 * mm});
  RealPoint there;
  for (const bool isTurned : {false, true}) {
    ASSERT_TRUE(program.command(cmd::planeXZ));
    standing(document::PathType::rectangle, plate, at(0, 0), 15 * mm);
    const WNodeHandle symbol = *LogSymbolCreate(document, "Block");
    const RealPoint depth = wayIn(symbol);
    const WNodeHandle other =
        LogObjectDuplicateBy({document, {symbol}}, Matrix::translation(80 * mm, 0))->front();
    tools::selectOnly(document, {other.GetStaticID()});
    if (isTurned) {
      ASSERT_TRUE(program.command(cmd::flatPlane));
      change(cmd::rotationAngle, {180}, 0);
    } else {
      // From 40 by 30 to 60 by 45 is a factor of 1.5 in both directions. The depth still has to
      // stay, as these are sizes on the ground.
      change(cmd::objectSize, {60.0 * mm, 45.0 * mm}, 0);
    }
    // Turned by 180 degrees on the flat plane, the picture is upside down, and so the depth leads
    // the opposite way. This is kept outside of the loop, because the paste at the end needs it
    // again.
    there = isTurned ? depth * -1 : depth;
    ASSERT_TRUE(program.command(cmd::copy));
    ASSERT_TRUE(program.command(cmd::paste));
    const WNodeHandle pasted = document.TreeMgr()->FirstSelected();
    // The checks stand before the edit, so the second pass judges what the first edit has left.
    // The fill differs between the two edits, black and then white, so each of them really changes
    // something.
    for (const WNodeHandle& open : {symbol, other}) {
      EXPECT_LT(length(wayIn(symbol) - depth), 5) << isTurned;
      for (const WNodeHandle& place : {other, pasted})
        EXPECT_LT(length(wayIn(place) - there), 5) << isTurned;
      ASSERT_TRUE(LogInsetraStartEdit(document, open));
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      const bool isFirst = open == symbol;
      ASSERT_TRUE(LogLook(document, fills::alike(fills::Fill(isFirst ? colour::Colour::black()
                                                                     : colour::Colour::white()))));
      ASSERT_TRUE(LogInsetraStopEdit(document));
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(document));
  }
  ASSERT_TRUE(program.command(cmd::newDrawing));
  ASSERT_TRUE(program.command(cmd::paste));
  // The clipboard still holds the turned place from the last pass, so its depth has to be the
  // reversed one in the new drawing too. That drawing is reached through the program, since the
  // reference from above belongs to the first one.
  EXPECT_LT(length(wayIn(program.document().TreeMgr()->FirstSelected()) - there), 5);
}

// The second place is stretched by 2, so the edge of 40 measures 80 there. Then the symbol is
// opened through the first place and recoloured, which must not move or resize the second.
TEST_F(Technical, AMeasuredBlockOfASymbolIsAsDeepAndAsWideAsBeforeWhenThatWasEdited) {
  WVGDoc& document = program.document();
  const document::Recipe plate(document::RectangleRecipe{40 * mm, 30 * mm});
  ASSERT_TRUE(program.command(cmd::planeXY));
  filled(document::PathType::rectangle, plate, program.view().drawingPlane());
  pullUp(at(-8, -8));
  const WNodeHandle symbol = *LogSymbolCreate(document, "Block");
  const WNodeHandle other =
      LogObjectDuplicateBy({document, {symbol}}, Matrix::translation(80 * mm, 0))->front();
  ASSERT_TRUE(LogDistortStretch({document, {other}}, 2, 2));
  const Rect before = other.GetObjectBBox();
  const std::vector<const document::Node*> objects = hand.objects();
  // The search goes backwards from the last object, so it finds the rectangle that was drawn last.
  // There has to be one, because the index is unsigned and would wrap around below 0.
  std::size_t face = objects.size() - 1;
  while (objects[face]->pathType != document::PathType::rectangle) --face;
  const std::vector<Point> corners = hand.nodesOf(face);
  // The figure goes on the line from the second corner through the first, half an edge beyond it:
  // 1.5 times the first minus 0.5 times the second. That keeps it outside of the face.
  const Point aside = rounded(RealPoint(corners[0]) * 1.5 - RealPoint(corners[1]) * 0.5);
  ASSERT_EQ(measured(cmd::slantedDimensionTool, {}, {corners[3], corners[0], aside}), "80");
  const document::NodeId width = document.selection().first();
  ASSERT_TRUE(LogInsetraStartEdit(document, symbol));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(LogLook(document, fills::alike(fills::Fill(colour::Colour::black()))));
  // The box is compared exactly while the symbol is still open for editing.
  EXPECT_EQ(other.GetObjectBBox(), before);
  EXPECT_EQ(figureOf(width), "80");
}

// A front and a top of the same size are mirrored together on each of four planes. Mirrored to the
// side as a picture, each face keeps the width and the height of its box, whereas mirroring along
// a slanted axis would change them.
TEST_F(Technical, FacesOfABodyAreMirroredTogetherAsTheyAreSeen) {
  const document::Recipe shape(document::RectangleRecipe{40 * mm, 20 * mm});
  for (const UINT plane : {cmd::planeXY, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(plane));
    ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, shape,
                                                             program.view().drawingPlane())));
  }
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  const std::array faces = {hand.boxOf(0), hand.boxOf(1)};
  for (const UINT plane : {cmd::flatPlane, cmd::planeXY, cmd::planeZY, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(plane));
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    for (const std::size_t face : {0, 1}) {
      EXPECT_NEAR(double(hand.boxOf(face).width()), double(faces[face].width()), 5) << plane;
      EXPECT_NEAR(double(hand.boxOf(face).height()), double(faces[face].height()), 5) << plane;
    }
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

// The fronts are flush, but the bodies are 20 and 45 deep, which follows from 20 + left / 2. If
// the axis were taken from boxes that include the depths, the fronts would not simply change
// places.
TEST_F(Technical, CupboardsWithFlushFrontsAreMirroredWithThemOnTheFrontHoweverDeepTheyAre) {
  ASSERT_TRUE(program.command(cmd::planeXY));
  std::vector<document::NodeId> cupboards;
  for (const double left : {0, 50}) {
    drawByFront({at(left, 0), at(left + 30, 0), at(left + 30, 40), at(left, 40)}, 20 + left / 2);
    cupboards.push_back(program.document().selection().first());
  }
  const auto way = [&] {
    const document::Version& version = program.document().version();
    return version.box(*version.find(cupboards[1])).centre() -
           version.box(*version.find(cupboards[0])).centre();
  };
  const RealPoint before = way();
  tools::selectOnly(program.document(), cupboards);
  ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
  // The way from the first front to the second turns into its opposite, from 50 to the right to 50
  // to the left. Its sum with the former way has to vanish.
  EXPECT_LT(length(way() + before), 5);
}

// The plinth is set back by 5 and the worktop juts out by 2 to the front and by 10 to the right.
// The fronts thus lie at the depths 5, 0 and -2, while all backs end at 35.
TEST_F(Technical, ACupboardOnAPlinthThatIsSetBackHasItsTrueSizeAndStaysThereWhenItIsMirrored) {
  const document::Version& version = program.document().version();
  for (const char* name : {"Isometric", "Cabinet"})
    for (const bool hasFloor : {false, true}) {
      SCOPED_TRACE(testing::Message() << name << " floor " << hasFloor);
      use(name);
      ASSERT_TRUE(program.command(cmd::planeXY));
      // A floor under everything is tried as well. It touches the plinth, and it is mirrored along
      // with the rest, but the expected ways between the parts are the same.
      if (hasFloor) (void)blockByFront({-20, -30, -2}, at(100, 2), 70);
      const std::vector parts{blockByFront({0, 5, 0}, at(40, 10), 30),
                              blockByFront({0, 0, 10}, at(40, 50), 35),
                              blockByFront({0, -2, 60}, at(50, 4), 37)};
      const document::MeasuringGround front(version.data().drawingProfile, EDrawingPlane::xy);
      // The width is that of the worktop, 50, and the height goes from 0 to 60 + 4 = 64. The
      // different depths shift the fronts on the page and must not be added to that.
      EXPECT_LT(length(front.sizeOf(version, parts) - RealPoint(at(50, 64))), 5);
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
      const auto wayFromPlinth = [&](std::size_t part) {
        return version.box(*version.find(parts[part])).centre() -
               version.box(*version.find(parts[0])).centre();
      };
      // The middles of plinth and cupboard are both at 20 across, so mirroring changes nothing
      // between them: 5 nearer and from height 5 to 35, so 30 higher.
      EXPECT_LT(length(wayFromPlinth(1) - RealPoint(inSpace(0, -5, 30))), 5);
      // The worktop has its middle at 25 across, so 5 to the right of the plinth, and mirrored
      // that becomes 5 to the left. It is 5 + 2 = 7 nearer and 62 - 5 = 57 higher.
      EXPECT_LT(length(wayFromPlinth(2) - RealPoint(inSpace(-5, -7, 57))), 5);
      ASSERT_TRUE(LogObjectDelete(program.document()));
    }
}

// Four lines form a closed room of 40 by 30, but each is an object of its own with a body of its
// own. They are pulled up together and turned, and their ends have to go on meeting.
TEST_F(Technical, WallsThatWerePulledUpFromLinesStayTogetherWhenAllAreTurned) {
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // The first corner is repeated at the end, so that the fourth line leads back to the start and
  // the loop needs no special case.
  const std::array corners{at(0, 0), at(40, 0), at(40, 30), at(0, 30), at(0, 0)};
  std::vector<document::NodeId> walls;
  for (std::size_t i = 1; i < corners.size(); ++i) {
    geometry::Path line;
    line.moveTo(corners[i - 1]);
    line.lineTo(corners[i]);
    line.transform(program.view().drawingPlane());
    ASSERT_TRUE(tools::createCurve(program.view(), std::move(line)));
    walls.push_back(program.document().selection().first());
  }
  tools::selectOnly(program.document(), walls);
  pullUp(inSpace(0, 0, 10));
  program.numberField(cmd::rotationAngle).change(90);
  const auto endOf = [&](std::size_t wall, std::size_t point) {
    const document::Node& line = *program.document().version().find(walls[wall]);
    return line.transformation.map(RealPoint(line.path->points[point]));
  };
  for (std::size_t i = 0; i < walls.size(); ++i)
    EXPECT_LT(length(endOf(i, 1) - endOf((i + 1) % walls.size(), 0)), 5) << i;
}

/// That has no fill, and is no wall.
TEST_F(Technical, PlatesStayTogetherWhenTheyAreTurnedWithinAFrame) {
  // The frame around both is neither selected nor filled. A block and a flat plate inside it are
  // turned on the front, and the frame must not be taken for a wall on which they lie.
  const document::Version& version = program.document().version();
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Recipe frame(document::RectangleRecipe{200 * mm, 200 * mm});
  ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, frame,
                                                           program.view().drawingPlane())));
  const document::NodeId block = blockByFront({20, 0, 20}, at(30, 30), 10);
  drawFace(cmd::planeXY, {60, 0, 20}, at(30, 30));
  const document::NodeId plate = program.document().selection().first();
  tools::selectOnly(program.document(), {block, plate});
  program.numberField(cmd::rotationAngle).change(90);
  const RealPoint way = RealPoint(version.box(*version.find(plate)).centre()) -
                        version.box(*version.find(block)).centre();
  // The middles are at 35 and 75 across and equally high, so the plate is 40 to the right of the
  // block. After a quarter turn it has to be 40 above it.
  EXPECT_LT(length(way - inSpace(0, 0, 40)), 0.01 * mm);
}

// The sink is a flat face on the counter at height 10, with no body of its own. It is measured
// once with a block on the same counter and once with a mat on the floor, so its height has to be
// found from what it lies on.
TEST_F(Technical, ThingsOnACounterAreAsLargeTogetherAsTheyLieThereAndFlipOnTheSpot) {
  WVGDoc& document = program.document();
  const document::Version& version = document.version();
  (void)block({}, 0, at(120, 40), 10);
  drawFace(cmd::planeXZ, {10, 10, 10}, at(20, 20));
  const document::NodeId sink = document.selection().first();
  drawFace(cmd::planeXZ, {140, 10, 0}, at(20, 20));
  const document::NodeId mat = document.selection().first(),
                         scales = block(at(70, 10), 10, at(20, 20), 8);
  struct Case {
    document::NodeId other;
    int width, left, height;
  };
  // A sink far beside the scales, and a mat on the floor.
  for (const Case& each : {Case{scales, 80, 70, 10}, {mat, 150, 140, 0}}) {
    tools::selectOnly(document, {sink, each.other});
    program.settle();
    EXPECT_NEAR(*program.numberField(cmd::objectSize).value(), each.width * mm, 5);
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    const auto isAt = [&](document::NodeId part, Point middle) {
      return length(version.box(*version.find(part)).centre() - middle) < 0.01 * mm;
    };
    // The sink has a width of 20, so its middle is 10 right of its new left edge. The other part
    // gets to where the sink was, with its middle at 20, and each keeps its height.
    EXPECT_TRUE(isAt(sink, inSpace(each.left + 10, 20, 10)));
    EXPECT_TRUE(isAt(each.other, inSpace(20, 20, each.height)));
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

// A lens shows a corner of the block enlarged, and its glass is drawn flat beside it. When
// everything is changed on the ground, the point that the lens looks at has to move with that
// corner.
TEST_F(Technical, AnEnlargedDetailStaysThatWhenAllIsTurnedMirroredOrMadeWiderOnAPlane) {
  WVGDoc& document = program.document();
  const document::NodeId base = block({}, 0, at(60, 40), 30);
  (void)block(at(0, 0), 30, at(5, 5), 20);
  disc(EDrawingPlane::xz, inSpace(61, -2, 0), 1);
  ASSERT_TRUE(program.command(cmd::flatPlane) && program.command(cmd::ellipseTool));
  hand.drag(at(60, 10), at(120, 70));
  const document::NodeId glass = document.selection().first();
  // The corner is shown once 5 above the floor and once at the top of the block, at 30. The point
  // lies on the same edge both times, but not on the ground.
  for (const int height : {5, 30}) {
    const fills::Lens lens{
        .kind = fills::LensKind::magnify, .rate = 5, .viewPoint = inSpace(60, 0, height)};
    ASSERT_TRUE(LogLens({document, {document.handle(glass)}}, Each<fills::Lens>::alike(lens)));
    ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::selectAllObjects));
    const std::function<void()> changes[] = {
        [&] { program.numberField(cmd::rotationAngle).change(90); },
        [&] { program.command(cmd::mirrorLeftToRight); },
        [&] { program.numberField(cmd::objectSize).change(50 * mm); }};
    for (const auto& change : changes) {
      change();
      const document::Node& foot = *document.version().find(base);
      const RealPoint corner =
          foot.transformation.map(RealPoint(double(foot.path->pointBox().right), 0));
      const RealPoint shown(*document.version().find(glass)->details->lens->viewPoint);
      EXPECT_LT(length(shown - corner - inSpace(0, 0, height)), 0.1 * mm) << height;
      ASSERT_TRUE(program.command(cmd::undo));
    }
  }
}

// Both tops have the same outline and lie 15 and 30 above the floor. With the flat plane in use
// the picture is mirrored, so the way from one top to the other, which leads straight up, must not
// change.
TEST_F(Technical, AStackOfBlocksIsMirroredWholeWhileTheUserDrawsFlat) {
  const document::Recipe block(document::RectangleRecipe{40 * mm, 20 * mm});
  const std::array tops = {standing(document::PathType::rectangle, block, at(0, 0), 15 * mm),
                           standing(document::PathType::rectangle, block, at(0, 0), 30 * mm)};
  const auto rise = [&] {
    return RealPoint(tops[1].GetObjectBBox().centre()) - tops[0].GetObjectBBox().centre();
  };
  const RealPoint before = rise();
  ASSERT_TRUE(program.command(cmd::flatPlane));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
  EXPECT_LT(length(rise() - before), 5);
}

TEST_F(Technical, APictureOfBodiesIsScaledWholeWhenWidthAndHeightAreTypedOneAfterTheOther) {
  const CDrawingProfile profile = program.document().version().data().drawingProfile;
  const document::Recipe plate(document::RectangleRecipe{40 * mm, 30 * mm}),
      round(document::EllipseRecipe{8 * mm, 8 * mm});
  const Matrix front = profile.matrixOf(EDrawingPlane::xy);
  const WNodeHandle base = standing(document::PathType::rectangle, plate, at(0, 0), 6 * mm);
  const WNodeHandle pin =
      filled(document::PathType::ellipse, round, profile.matrixOf(EDrawingPlane::zy));
  pullUp(rounded(front.mapVector(RealPoint(at(25, 0)))));
  const auto wayOfBody = [&](const WNodeHandle& shape) {
    const document::Version& version = program.document().version();
    return wayOf(effectOf(*bodyOf(version, *version.find(shape.GetStaticID()))));
  };
  const RealPoint ofBase = wayOfBody(base), ofPin = wayOfBody(pin);
  // In the second pass the same parts are scaled as a group. The ways from before the loop still
  // serve, since the scaling is undone at the end of each pass.
  for (const bool isGrouped : {false, true}) {
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    if (isGrouped) ASSERT_TRUE(program.command(cmd::groupObjects));
    for (const auto& scale : program.frame().fieldsOf(cmd::objectScale))
      std::get<NumberField>(scale).change(0.8);
    EXPECT_LT(length(wayOfBody(base) - ofBase * 0.8), 5) << isGrouped;
    EXPECT_LT(length(wayOfBody(pin) - ofPin * 0.8), 5) << isGrouped;
    // The two fields make two steps, so it takes two times undo to get back to the full size.
    for (int i = 0; i < 2; ++i) ASSERT_TRUE(program.command(cmd::undo));
  }
}

// The distance for copies depends on the axis: the plot is 120 wide and 80 deep, and the tallest
// thing on it is 35 high, against 25 for the other. With a gap of 5 that makes 125, 85 and 40.
TEST_F(Technical, CopiesOfAWholePlotLieEdgeToEdgeAlongEachAxis) {
  using enum technical::MoveAxis;
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    drawFace(cmd::planeXZ, {0, 0, 0}, at(120, 80));
    (void)block(at(20, 20), 0, at(40, 30), 25);
    (void)blockByFront({80, 30, 0}, at(20, 35), 20);
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    for (const auto& [axis, size] : {std::pair(x, 120), {y, 35}, {z, 80}})
      EXPECT_NEAR(technical::along(program.document(), EDrawingPlane::xz, axis).distance(5 * mm),
                  (size + 5) * mm, 5);
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// The vertical axis belongs to the ground that is asked for, not to a side of the outline. So a
// height of 20 and a gap of 5 give a step of 25.
TEST_F(Technical, BlocksAreStackedByTheirHeight) {
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    const document::Recipe shape(document::RectangleRecipe{60 * mm, 40 * mm});
    (void)standing(document::PathType::rectangle, shape, at(0, 0), 20 * mm);
    const auto along =
        technical::along(program.document(), EDrawingPlane::xz, technical::MoveAxis::y);
    EXPECT_NEAR(along.distance(5 * mm), 25 * mm, 5) << name;
  }
}

// Three blocks stand at -80, -40 and 60, each with a dimension of its width. Spreading them moves
// the middle one, and the dimensions in the selection must not count as objects that need a place
// of their own.
TEST_F(Technical, BlocksAreSpreadEvenlyAlsoTogetherWithTheirDimensions) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const Matrix front =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const document::Recipe top(document::RectangleRecipe{20 * mm, 10 * mm});
  std::vector<WNodeHandle> blocks;
  ASSERT_TRUE(program.command(cmd::planeXY));
  for (const int x : {-80, -40, 60}) {
    blocks.push_back(standing(document::PathType::rectangle, top, at(x, 0), 15 * mm));
    ASSERT_TRUE(LogLook({program.document(), {blocks.back()}},
                        fills::alike(fills::Fill(colour::Colour::white()))));
    EXPECT_EQ(measured(cmd::slantedDimensionTool, front, {at(x, 0), at(x + 20, 0), at(x + 5, -12)}),
              "20");
  }
  const auto leftOf = [&](const WNodeHandle& block) {
    const document::Version& version = program.document().version();
    return version.box(*version.find(block.GetStaticID())).left / double(mm);
  };
  // All blocks are equally wide, so the left edges can stand for the middles. The block in between
  // has to end up halfway between the two outer ones, which don't move.
  const double middle = (leftOf(blocks[0]) + leftOf(blocks[2])) / 2;
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  using Side = IDrawAlignDistributeData::Side;
  ASSERT_TRUE(LogDistribute(program.document(), {.horizontal = Side::centre}));
  EXPECT_NEAR(leftOf(blocks[1]), middle, 0.01);
}

// The plate lies wholly beside the paper, from 60 to 40 left of it. In the first part its
// dimension reaches onto the paper, and in the second part its sides do. It has to stay with the
// page on which it was drawn in both cases.
TEST_F(Technical, ABlockBesideThePaperStaysWholeWhenItsDimensionOrItsSidesReachThat) {
  const document::Version& version = program.document().version();
  const Rect paper = version.find(version.data().activePage)->details->page->area();
  const std::int32_t left = paper.left - 60 * mm, right = left + 20 * mm;
  const auto drawPlate = [&] {
    const document::Recipe plate(document::RectangleRecipe{20 * mm, 20 * mm});
    (void)filled(document::PathType::rectangle, plate, Matrix::translation(left, 0));
  };
  // What counts is how much of the active page is drawn, within the paper and 100 around it. The
  // number tells whether something has gone to another page.
  const auto seen = [&] {
    const document::Node& page = *version.find(version.data().activePage);
    return version.drawn(page, paper.grown(100 * mm)).size();
  };
  drawPlate();
  pullUp(at(5, 8));
  program.view().ZoomMgr()->ZoomToRect({left, 40 * mm, paper.right, 0});
  // The figure is put 70 right of the plate's right edge. That edge is 40 left of the paper, so
  // the figure is 30 inside.
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {{right, 0}, {right, 20 * mm}, {right + 70 * mm, 10 * mm}}),
            "20");
  const std::size_t onFirst = seen();
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  EXPECT_EQ(seen(), 0u);

  drawPlate();
  // Pulled by 50 to the right, the sides reach 10 into the paper of the second page. The first
  // page must show as much as before when it is opened again.
  pullUp(at(50, 8));
  ASSERT_TRUE(program.command(cmd::previousPage));
  EXPECT_EQ(seen(), onFirst);
}

// A smaller block stands on the bed from height 30 on. How far the whole reaches along the ground
// is set by the bed alone, 40 by 20, and neither the heights nor the grouping may add to it.
TEST_F(Technical, AMachineReachesAsFarAsItStandsOnTheGroundHoweverHighItIs) {
  program.command(cmd::planeXZ);
  const document::NodeId bed = block(at(0, 0), 0, at(40, 20), 30);
  tools::selectOnly(program.document(), {bed, block(at(5, 5), 30, at(30, 10), 15)});
  for (const bool isGrouped : {false, true}) {
    if (isGrouped) ASSERT_TRUE(program.command(cmd::groupObjects));
    using enum technical::MoveAxis;
    EXPECT_NEAR(along(program.document(), EDrawingPlane::xz, x).extent, 40 * mm, 5);
    EXPECT_NEAR(along(program.document(), EDrawingPlane::xz, z).extent, 20 * mm, 5);
  }
}

// The block goes to a new drawing and back by the clipboard. The projection there differs, but the
// look of the block must not be fitted to it on either way.
TEST_F(Technical, ABlockStaysAsItIsWhenItComesBackFromADrawingWithAnotherProjection) {
  use("Dimetric");
  program.command(cmd::planeXZ);
  const document::NodeId machine = block(at(0, 0), 0, at(40, 20), 30);
  const auto shape = [&](document::NodeId id) {
    Matrix lies = program.document().version().find(id)->transformation;
    // The shift is set to 0, as a pasted object may lie elsewhere. What is left tells how the
    // block is slanted, turned and scaled, and it is compared exactly.
    lies.c = lies.f = 0;
    return lies;
  };
  const Matrix before = shape(machine);
  ASSERT_TRUE(program.command(cmd::copy));
  ASSERT_TRUE(program.command(cmd::newDrawing));
  ASSERT_TRUE(program.command(cmd::flatPlane));
  ASSERT_TRUE(program.command(cmd::paste));
  EXPECT_EQ(shape(program.document().selection().first()), before);
  // The block is copied again from the new drawing, which is then closed. The last paste thus goes
  // into the first drawing.
  ASSERT_TRUE(program.command(cmd::copy));
  program.document().SetModifiedFlag(false);
  program.document().OnCloseDocument();
  program.settle();
  ASSERT_TRUE(program.command(cmd::paste));
  EXPECT_EQ(shape(program.document().selection().first()), before);
}

// A plate of 40 by 30 and a hole of 8 by 8 get their bodies in one call, so neither was there
// before the other as something to lie on. Tops that lead down, feet that are pulled up and fronts
// that lead back are tried.
TEST_F(Technical, HolesThatWereExtrudedTogetherWithTheirPlateStayInItWhenBothAreTurned) {
  using Type = effects::Extrusion::Type;
  for (const auto& [lies, type] : {std::pair(EDrawingPlane::xz, Type::parallelBack),
                                   {EDrawingPlane::xz, Type::parallelFront},
                                   {EDrawingPlane::xy, Type::parallelBack}}) {
    const CDrawingProfile& profile = program.document().version().data().drawingProfile;
    const bool isOnTop = lies == EDrawingPlane::xz;
    // The way back is 15 long, downwards from a top or away from the viewer on a front. When the
    // body is pulled up instead, its sign is changed again.
    const RealPoint back = (isOnTop ? profile.axes()[1] : profile.wayToViewer()) * (-15.0 * mm);
    const bool isPulledUp = type == Type::parallelFront;
    std::vector<document::NodeId> parts;
    for (const auto& [corner, size] : {std::pair(at(0, 0), at(40, 30)), {at(10, 11), at(8, 8)}}) {
      const document::Recipe outline(document::RectangleRecipe{size.x, size.y});
      const Matrix place = then(Matrix::translation(corner.x, corner.y), profile.matrixOf(lies));
      ASSERT_TRUE(tools::create(program.view(),
                                tools::shapeOf(document::PathType::rectangle, outline, place)));
      parts.push_back(program.document().selection().first());
    }
    tools::selectOnly(program.document(), parts);
    const effects::Extrusion body{.type = type, .point = rounded(isPulledUp ? back * -1 : back)};
    ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
    ASSERT_TRUE(program.command(cmd::planeXZ));
    const auto way = [&] {
      const document::Version& version = program.document().version();
      return version.box(*version.find(parts[1])).centre() -
             version.box(*version.find(parts[0])).centre();
    };
    const RealPoint before = way();
    program.numberField(cmd::rotationAngle).change(180);
    // The middle of the hole is at (14, 15) and that of the plate at (20, 15), so the hole is 6
    // left of it. After a half turn it has to be 6 right of it, which makes the sum of both ways
    // vanish.
    EXPECT_LT(length(way() + before), 5) << isOnTop << isPulledUp;
  }
}

// The upper block stands at (10, 10) on a base that is 20 high. A skew acts on places on the
// ground, so its height must not be taken for a place farther back, which would shift it too far.
TEST_F(Technical, WhatStandsOnABlockStaysThereWhenBothAreSkewedOnTheGround) {
  const document::Version& version = program.document().version();
  const document::NodeId base = block({}, 0, at(60, 40), 20),
                         top = block(at(10, 10), 20, at(20, 20), 10);
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  const document::MeasuringGround ground(version.data().drawingProfile, EDrawingPlane::xz);
  ASSERT_TRUE(technical::skewExactly(program.document(), ground, toAngle(45), 0, 0, 0));
  const auto corner = [&](document::NodeId part) {
    return version.find(part)->transformation.map(RealPoint());
  };
  // At 45 degrees a point moves to the right by as much as it lies back. The corner of the base
  // stays at 0, and that of the upper block goes from (10, 10) to (20, 10), still 20 high.
  EXPECT_LT(length(corner(top) - corner(base) - inSpace(20, 10, 20)), 9);
}

// A front of free lines and a floor before it are mirrored together, and then turned by 90
// degrees. The plane of the ground is in use, but the result has to be that of a picture that is
// turned as a whole.
TEST_F(Technical, AMirroredPictureOfAFloorAndAFrontOfFreeLinesIsTurnedAsOne) {
  use("Dimetric");
  drawByFront({at(0, 0), at(40, 0), at(40, 30), at(0, 30)}, 4);
  block(at(0, -20), 0, at(40, 20), 5);
  ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::selectAllObjects) &&
              program.command(cmd::mirrorLeftToRight));
  program.settle();
  const auto box = [&] { return program.document().GetSelectionInfo().facts().box; };
  const Rect before = box();
  program.numberField(cmd::rotationAngle).change(90);
  // A quarter turn on the page swaps the width and the height of the box. A turn on the ground
  // would slant the parts and give other numbers.
  EXPECT_NEAR(double(box().width()), double(before.height()), 3);
  EXPECT_NEAR(double(box().height()), double(before.width()), 3);
}

// The board leads 30 back and the post 50 up. The field shows a true length along the body and not
// the length on the page, and that has to be so on the flat plane as well as on the ground.
TEST_F(Technical, TheBarTellsHowLongBodiesAreAndMakesThemSoLongEachInItsDirection) {
  const auto field = [&] { return program.numberField(cmd::extrusionDepth); };
  for (const char* name : {"Isometric", "Cabinet", "Dimetric"}) {
    SCOPED_TRACE(name);
    use(name);
    const document::NodeId board = blockByFront({0, 0, 0}, at(60, 40), 30);
    const document::NodeId post = block(inSpace(80, 0, 0), 0, at(10, 10), 50);
    const auto wayOfBody = [&](document::NodeId shape) {
      const document::Version& version = program.document().version();
      return effects::extrusionOf(version, *version.find(shape))->point;
    };
    for (const UINT plane : {cmd::flatPlane, cmd::planeXZ}) {
      ASSERT_TRUE(program.command(plane));
      tools::selectOnly(program.document(), {board});
      EXPECT_NEAR(field().value().value_or(0), 30 * mm, 3);
      tools::selectOnly(program.document(), {board, post});
      // With 30 and 50 selected there is no common length, so the field is empty. A typed 19 still
      // applies to both.
      EXPECT_EQ(field().value(), std::nullopt);
      field().change(19 * mm);
      EXPECT_NEAR(field().value().value_or(0), 19 * mm, 3);
      // Each body keeps its own direction: the board leads back by 19 and the post goes up by 19.
      // A way that was copied from one to the other would fail one of the two.
      EXPECT_LT(length(RealPoint(wayOfBody(board)) - inSpace(0, 19, 0)), 3);
      EXPECT_LT(length(RealPoint(wayOfBody(post)) - inSpace(0, 0, 19)), 3);
      ASSERT_TRUE(program.command(cmd::undo));
      EXPECT_EQ(wayOfBody(board), inSpace(0, 30, 0));
    }
  }
}

// A front gets its body from an upright post in three ways: copied, cloned or by repeating the
// last step. The length of 12 has to be taken over, but the direction has to be that of the front,
// towards the viewer.
TEST_F(Technical, ACopiedBodyIsAsDeepAsTheOtherOneAndLeadsOutOfItsOwnFace) {
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    lookWithoutGrid(inSpace(-10, -10, -10), inSpace(80, 40, 40));
    for (const UINT command : {cmd::copyExtrusion, cmd::cloneExtrusion, cmd::repeat}) {
      drawFace(cmd::planeXY, {50, 0, 0}, at(20, 15));
      const document::NodeId front = program.document().selection().first();
      const document::NodeId post = block({}, 0, at(20, 15), 12);
      tools::selectOnly(program.document(), {front});
      ASSERT_TRUE(program.command(command));
      // Copying and cloning need a click on the post to tell which body is meant. Repeating needs
      // none, as drawing the post was the last step.
      if (command != cmd::repeat) hand.click(inSpace(10, 5, 12));
      const auto depth = [&] {
        const document::Version& version = program.document().version();
        return effects::extrusionOf(version, *version.find(front)).value().point;
      };
      EXPECT_LT(length(RealPoint(depth()) - inSpace(0, -12, 0)), 3) << name;
      tools::selectOnly(program.document(), {post});
      ASSERT_TRUE(LogLengthOfBodies(program.document(), 30 * mm));
      // The post is made 30 long afterwards. Only a cloned body follows its source, and the other
      // two keep 12.
      const double wanted = command == cmd::cloneExtrusion ? 30 : 12;
      EXPECT_LT(length(RealPoint(depth()) - inSpace(0, -wanted, 0)), 3) << name;
      ASSERT_TRUE(program.command(cmd::undo));
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// Five kinds of pictures are changed on three planes, and each change is followed by its opposite.
// The size of the selection is compared with that at the start, so a slant that stays behind shows
// up as another width or height.
TEST_F(Technical, PicturesKeepTheirShapeHoweverOftenTheyAreChangedWhileAPlaneIsInUse) {
  lookWithoutGrid(at(-80, -80), at(160, 140));
  WVGDoc& document = program.document();
  const std::string path = modelOfBlock();
  const auto import = [&](const char* profile) {
    const auto& known = technical::knownProfiles();
    // The profile is looked up by its name in the list of known ones, and the result is used
    // without a check. The name therefore has to be one of that list.
    technical::ImportModels(
        {.files = {path}, .profile = std::ranges::find_if(known, [&](const auto& each) {
                                       return each.profile.name == profile;
                                     })->profile});
    hand.click(at(0, 60));
  };
  const std::pair<const char*, std::function<void()>> pictures[] = {
      {"a model", [&] { import("Dimetric"); }},
      // What the window for turning gives lies along axes of its own, as this does.
      {"a model turned by hand", [&] { import("Trimetric"); }},
      {"a box of lines",
       [&] {
         const Point corner = inSpace(60, 0, 30);
         const auto line = [&](std::initializer_list<Point> points) {
           geometry::Path path;
           path.moveTo(*points.begin());
           for (const Point each : std::span(points).subspan(1)) path.lineTo(each);
           EXPECT_TRUE(tools::createCurve(program.view(), std::move(path)));
         };
         // The outline runs through six corners and closes at the first one. Three more lines lead
         // from the near upper right corner to its neighbours, which gives the picture of a box
         // without any body.
         line({inSpace(0, 0, 30), inSpace(0, 0, 0), inSpace(60, 0, 0), inSpace(60, 40, 0),
               inSpace(60, 40, 30), inSpace(0, 40, 30), inSpace(0, 0, 30)});
         for (const Point end : {inSpace(0, 0, 30), inSpace(60, 0, 0), inSpace(60, 40, 30)})
           line({corner, end});
         EXPECT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::groupObjects));
       }},
      {"a block that came apart",
       [&] {
         (void)block({}, 0, at(60, 40), 30);
         EXPECT_TRUE(program.command(cmd::breakApart) && program.command(cmd::groupObjects));
       }},
      {"words as curves",
       [&] {
         const WNodeHandle words = createArtisticText(document, {}, "ACME Pumps");
         tools::selectOnly(document, {words.GetStaticID()});
         EXPECT_TRUE(program.command(cmd::convertToCurves));
       }},
  };
  const auto flip = [&] { EXPECT_TRUE(program.command(cmd::mirrorLeftToRight)); };
  // The step is added to the value that is shown, since the field takes the value to reach.
  // Calling it again with the opposite sign has to lead back.
  const auto change = [&](UINT field, double by) {
    auto& number = program.numberField(field);
    number.change(*number.value() + by);
  };
  use("Dimetric");
  for (const auto& [name, draw] : pictures) {
    for (const UINT plane : {cmd::planeXY, cmd::planeXZ, cmd::planeZY}) {
      SCOPED_TRACE(testing::Message() << name << " on plane " << plane - cmd::firstPlane);
      ASSERT_TRUE(program.command(plane));
      draw();
      const auto size = [&] {
        const Rect box = document.GetSelectionInfo().facts().box;
        return RealPoint{double(box.width()), double(box.height())};
      };
      const RealPoint before = size();
      flip();
      // Flipped once, the picture already has to have the same size as before. The second flip
      // takes it back for the changes that follow.
      EXPECT_LT(length(size() - before), 0.1 * mm) << "flipped";
      flip();
      for (const auto& [field, by] :
           {std::pair{cmd::objectSize, 20. * mm}, {cmd::rotationAngle, 30.}}) {
        change(field, by);
        change(field, -by);
        EXPECT_LT(length(size() - before), 0.1 * mm) << field;
      }
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      ASSERT_TRUE(LogObjectDelete(document));
    }
  }
}

// The depth goes from 30 to 50 in two steps, first across and then up. In between it doesn't lie
// on the axis of the depth. The dimensions have to be right at the end, whatever they made of the
// step between.
TEST_F(Technical, ADepthThatIsSetAcrossFirstAndThenUpIsMeasuredAlongItsAxis) {
  lookWithoutGrid(at(-60, -60), at(160, 120));
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    const WNodeHandle front = program.document().handle(blockByFront({0, 0, 0}, at(60, 40), 30));
    std::vector<document::NodeId> depths;
    for (const auto& [plane, height] : {std::pair(cmd::planeXZ, 40), {cmd::planeZY, 0}}) {
      ASSERT_TRUE(program.command(plane));
      EXPECT_EQ(
          measured(cmd::slantedDimensionTool, {},
                   {inSpace(60, 0, height), inSpace(60, 30, height), inSpace(80, 15, height)}),
          "30");
      depths.push_back(program.document().selection().first());
    }
    const Point deeper = inSpace(0, 50, 0);
    // The first way has the new x and the old y, and the second is the whole new way. Each is set
    // by a call of its own, as two separate changes.
    for (const Point way : {Point{deeper.x, inSpace(0, 30, 0).y}, deeper}) {
      const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack, .point = way};
      ASSERT_TRUE(LogExtrude({program.document(), {front}}, Each<effects::Extrusion>::alike(body)));
    }
    const document::Version& version = program.document().version();
    for (const document::NodeId each : depths)
      EXPECT_EQ(tools::wordsOf(version, *version.find(each)), "50");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

/// As macros do that were recorded while a typed length made it deeper.
TEST_F(Technical, ABodyIsAsHighAndAsFarBackWhenItsDepthIsSetAcrossFirstAndThenUp) {
  // A bench of 30 by 40 is drawn by its end and pulled 60 to the right. The dimensions run from
  // its far end to a corner of the floor, so they tell how high and how far back that end is.
  lookWithoutGrid(at(-120, -120), at(300, 160));
  block(at(-20, -20), -5, at(180, 120), 5);
  drawFace(cmd::planeZY, {0, 10, 0}, at(30, 40));
  pullUp(inSpace(60, 0, 0));
  const WNodeHandle bench = program.document().handle(program.document().selection().first());
  std::vector<std::pair<document::NodeId, const char*>> sizes;
  // Both use the same points on the side plane: from depth 10 to -20 that is 30 across, and from
  // height 40 to 0 it is 40 upwards. The way to the right isn't part of either.
  for (const auto& [tool, size] :
       {std::pair(cmd::horizontalDimensionTool, "30"), {cmd::verticalDimensionTool, "40"}}) {
    ASSERT_TRUE(program.command(cmd::planeZY));
    ASSERT_EQ(measured(tool, {}, {inSpace(60, 10, 40), inSpace(-20, -20, 0), inSpace(75, -15, 0)}),
              size);
    sizes.emplace_back(program.document().selection().first(), size);
  }
  const Point longer = inSpace(70, 0, 0);
  // The length goes from 60 to 70, with x first and y after it. In between the far end is seen
  // beside the axis, which could be taken for a change of height or of depth. Both figures have to
  // be the same as before.
  for (const Point way : {Point{longer.x, inSpace(60, 0, 0).y}, longer}) {
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelFront, .point = way};
    ASSERT_TRUE(LogExtrude({program.document(), {bench}}, Each<effects::Extrusion>::alike(body)));
  }
  const document::Version& version = program.document().version();
  for (const auto& [id, size] : sizes) EXPECT_EQ(tools::wordsOf(version, *version.find(id)), size);
}

// At a scale of 1:50 a height of 30 on paper stands for 1500. The block goes to a drawing at 1:10
// by two ways, from a library and by the clipboard, and these treat its size differently.
TEST_F(Technical, AMeasuredBlockOfALibraryHasFiguresLikeOthersAndStaysTrueWhenItIsPasted) {
  WVGDoc& plan = program.document();
  lookWithoutGrid(at(-80, -60), at(140, 120));
  ASSERT_TRUE(setDrawingScale(plan, 50));
  (void)block({}, 0, at(80, 40), 30);
  ASSERT_TRUE(program.command(cmd::planeXY));
  ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(80, 0, 0), inSpace(80, 0, 30), inSpace(100, 0, 15)}),
            "1500");
  /// Those of all heights, and how large they are.
  const auto figures = [this] {
    std::vector<std::pair<std::string, std::int64_t>> all;
    const document::Version& version = program.document().version();
    document::forEachOnPages(version, [&](const document::Node& each) {
      if (!tools::dimensionOf(each)) return;
      // The width of the letters is rounded to tenths of a millimetre. So two figures are equal if
      // they say the same and look the same on paper, small differences in rounding aside.
      const Rect letters = version.box(*version.find(tools::textObjectOf(version, each.id)));
      all.emplace_back(tools::wordsOf(version, each), std::lround(letters.width() / (0.1 * mm)));
    });
    return all;
  };
  const auto drawn = figures();
  ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogSymbolCreate(plan, "Block"));
  ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::copy));
  const std::string path = program.home() / "Blocks.nsl";
  ASSERT_TRUE(ISymbolManager::instance().SaveLibrary(plan, path));

  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  WVGDoc& detail = program.document();
  ASSERT_TRUE(setDrawingScale(detail, 10));
  ASSERT_TRUE(ISymbolManager::instance().PlaceSymbol(detail, "Block", path, {}));
  // Placed from the library, the block keeps its true size, so it still says 1500 in the new
  // scale. Its letters are as large on paper as those of the first drawing.
  EXPECT_EQ(figures(), drawn);
  ASSERT_TRUE(program.command(cmd::paste));
  // Pasted, it keeps its size on paper: 30 at 1:10 is 300.
  EXPECT_EQ(figures().back().first, "300") << "as large on paper as it was";
  ASSERT_TRUE(setDrawingScale(detail, 50));
  // Back at 1:50 the pasted one says 1500 again, with letters as wide as at first.
  EXPECT_EQ(figures().back(), drawn.back());
}

// The measured point (60, 73, 50) is the far upper right corner of the headboard, at depth 70 + 3
// and height 8 + 42. The corner is then cut in three ways, and the board is made wider and
// thicker. The dimensions have to go on although the point itself is gone.
TEST_F(Technical, TheFarCornerOfABedheadIsMeasuredWhereItWasOnceItIsCutAndAllGetsLarger) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -70), at(150, 110));
  (void)block(at(-20, -20), -3, at(100, 120), 3);
  (void)block(at(0, 65), 0, at(60, 15), 8);
  const document::NodeId head = blockByFront({0, 70, 8}, at(60, 42), 3);
  (void)blockByFront({0, 0, 0}, at(60, 30), 3);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  std::vector<document::NodeId> distances;
  for (const UINT tool : {cmd::horizontalDimensionTool, cmd::verticalDimensionTool}) {
    (void)measured(tool, {}, {inSpace(60, 73, 50), inSpace(0, 0, 30), inSpace(60, -15, 0)});
    distances.push_back(document.selection().first());
  }
  const auto change = [&](UINT field, double value) {
    tools::selectOnly(document, {head});
    program.settle();
    program.numberField(field).change(value * mm);
  };
  const document::Subject it(document, {document.handle(head)});
  const std::function<void()> cuts[] = {[&] { change(cmd::cornerRadius, 5); },
                                        [&] { EXPECT_TRUE(LogFillet(it, 5 * mm)); },
                                        [&] { EXPECT_TRUE(LogChamfer(it, 5 * mm, 5 * mm)); }};
  // The number of steps is noted before the first cut. Each pass undoes until it is reached again,
  // so a pass may take any number of steps.
  const std::size_t steps = hand.steps();
  // Six passes: the remainder by 3 picks the kind of cut, and from the fourth pass on everything
  // is also grouped and mirrored before the size changes.
  for (int i = 0; i < 6; ++i) {
    const bool isMirrored = i >= 3;
    SCOPED_TRACE(i);
    cuts[i % 3]();
    if (isMirrored)
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::groupObjects) &&
                  program.command(cmd::mirrorLeftToRight));
    change(cmd::objectSize, 70);
    change(cmd::extrusionDepth, 5);
    std::vector<std::string> figures;
    for (const document::NodeId each : distances) figures.push_back(figureOf(each));
    // The second figure is the depth of the board's front, 70, plus the new thickness of 5. Both
    // figures have to be the same for each kind of cut, and also after mirroring.
    EXPECT_THAT(figures, testing::ElementsAre("65", "75"));
    while (hand.steps() > steps) ASSERT_TRUE(program.command(cmd::undo));
  }
}

// Data that a user has attached to a block has to go over to what replaces it: a bitmap, a symbol,
// or the part that is left when a symbol is taken apart.
TEST_F(Technical, ABlockStaysThePartThatItIsAsAPictureAndAsASymbol) {
  WVGDoc& document = program.document();
  for (const std::string what : {"picture", "symbol", "symbol taken apart"}) {
    SCOPED_TRACE(what);
    const document::NodeId part = block({}, 0, at(60, 40), 20);
    tools::selectOnly(document, {part});
    ASSERT_TRUE(
        LogObjectDataModifyData(document, std::string("Part number"), std::string_view("B-17")));
    // The data is kept here before the change, since the node may be gone afterwards.
    const auto said = document.version().find(part)->details->data;
    if (what == "picture") {
      ASSERT_TRUE(LogConvertToBitmap(document, {.isTransparent = true}));
    } else {
      ASSERT_TRUE(LogSymbolCreate(document, "Block"));
      if (what != "symbol") ASSERT_TRUE(LogSymbolRevert(document));
    }
    // Exactly one object has to be left and selected, as the next line looks at the first of them
    // alone.
    ASSERT_EQ(document.selection().size(), 1u);
    EXPECT_EQ(document.version().find(document.selection().first())->details->data, said);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

/// Four posts with a board between them.
class CopiedRack : public Technical {
 protected:
  // The floor is drawn first and isn't among the parts. The two rear posts at depth 44 come next,
  // then the board from height 20 on, then the two front posts at -6, so they are drawn from the
  // back to the front. All five are left selected, which the changes below rely on.
  void SetUp() override {
    (void)block(at(-300, -300), -3, at(900, 900), 3);
    parts_ = {block(at(0, 44), 0, at(6, 6), 110), block(at(174, 44), 0, at(6, 6), 110),
              block({}, 20, at(180, 44), 4), block(at(0, -6), 0, at(6, 6), 110),
              block(at(174, -6), 0, at(6, 6), 110)};
    tools::selectOnly(program.document(), parts_);
  }
  // A quarter turn about a point on the floor beside the rack. With 0 copies the parts themselves
  // are turned, and with more they stay and the copies are turned step by step.
  Result turnAside(int copies) {
    return technical::rotateExactly(program.document(), floor(), toAngle(90), inSpace(-30, -30, 0),
                                    false, copies);
  }
  document::MeasuringGround floor() {
    return {program.document().version().data().drawingProfile, EDrawingPlane::xz};
  }
  /// Where the selected parts are seen.
  std::vector<std::pair<std::int32_t, std::int32_t>> corners() {
    // The boxes include the bodies. They are sorted, so two states can be compared even if their
    // parts are listed in another order.
    const document::Version& version = program.document().version();
    std::vector<std::pair<std::int32_t, std::int32_t>> all;
    for (const document::NodeId part : document::selectedNow(program.document())) {
      const Rect box = boxWithBody(version, *version.find(part));
      all.emplace_back(box.left, box.top);
    }
    std::ranges::sort(all);
    return all;
  }

  std::vector<document::NodeId> parts_;
};

// The result of changing the parts themselves is the standard. A turned or mirrored copy, and a
// pasted rack that is then changed, have to match it exactly, although their originals still stand
// in the way.
TEST_F(CopiedRack, IsTurnedAndMirroredAsItsOriginalWouldBe) {
  WVGDoc& document = program.document();
  const std::size_t steps = hand.steps();
  constexpr int right = 8;
  const std::function<Result(int)> changes[] = {
      [&](int copies) { return turnAside(copies); },
      [&](int copies) { return technical::flipExactly(document, floor(), true, right, copies); }};
  for (const auto& change : changes) {
    SCOPED_TRACE(&change - changes);
    ASSERT_TRUE(change(0));
    const auto wanted = corners();
    // Each try starts from the same drawing: all later steps are undone, and the five parts are
    // selected again, since the change before it left something else selected.
    const auto begin = [&] {
      while (hand.steps() > steps) ASSERT_TRUE(program.command(cmd::undo));
      tools::selectOnly(document, parts_);
    };
    begin();
    ASSERT_TRUE(change(1));
    EXPECT_EQ(corners(), wanted);
    begin();
    // The pasted rack is selected now and is changed itself, with 0 copies. It lies in the same
    // place as the originals, which must not be taken for its support.
    ASSERT_TRUE(program.command(cmd::copy) && program.command(cmd::paste));
    ASSERT_TRUE(change(0));
    EXPECT_EQ(corners(), wanted) << "pasted";
    begin();
  }
}

TEST_F(CopiedRack, HoldsTogetherAllRoundAnAxis) {
  const std::size_t steps = hand.steps();
  // Three single turns by 90 degrees take the rack to 270 degrees, each starting from the result
  // of the last.
  for (int i = 0; i < 3; ++i) ASSERT_TRUE(turnAside(0));
  const auto wanted = corners();
  while (hand.steps() > steps) ASSERT_TRUE(program.command(cmd::undo));
  tools::selectOnly(program.document(), parts_);
  // The third copy has to stand where the three single turns led to. The last copy is what is
  // selected afterwards, so its five boxes are what is compared.
  ASSERT_TRUE(turnAside(3));
  EXPECT_EQ(corners(), wanted);
}

// Copies get their place in the order of drawing by where they stand, not right above or below
// their original. Two cases show it: copies in a row between two rails, and a copy that goes to
// the far side of a hub.
TEST_F(Technical, CopiesLieBehindWhatCoversThemThere) {
  WVGDoc& document = program.document();
  const auto isBehind = [&](document::NodeId part, document::NodeId other) {
    const document::Version& version = document.version();
    return version.isBehind(*version.find(part), *version.find(other));
  };
  (void)blockByFront({0, 54, 60}, at(280, 14), 6);
  const document::NodeId roller = pieceOfShaft(-54, 5, 48, at(13, 67));
  const document::NodeId rail = blockByFront({0, 0, 60}, at(280, 14), 6);
  tools::selectOnly(document, {roller});
  const auto right = technical::along(document, EDrawingPlane::xy, technical::MoveAxis::x);
  // Five copies follow each other in steps of 20 to the right. They have to lie in front of the
  // original and yet behind the front rail, which was drawn after it.
  ASSERT_TRUE(technical::moveExactly(document, rounded(right.unit * (20.0 * mm)), 5, right.plane));
  EXPECT_TRUE(isBehind(roller, document.selection().first()));
  EXPECT_TRUE(isBehind(document.selection().first(), rail));
  ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));

  column({50, 50, 0}, 20, 40);
  const document::NodeId hub = document.selection().first();
  const document::NodeId post = block(at(80, 45), 0, at(10, 10), 30);
  tools::selectOnly(document, {post});
  const document::MeasuringGround floor(document.version().data().drawingProfile,
                                        EDrawingPlane::xz);
  // The middle of the post is 35 to the right of the axis. Turned by 120 degrees it gets to about
  // 17 left of it and 30 farther back, so the copy has to lie behind the hub, while the original
  // stays in front of it.
  ASSERT_TRUE(
      technical::rotateExactly(document, floor, toAngle(120), inSpace(50, 50, 40), false, 1));
  EXPECT_TRUE(isBehind(document.selection().first(), hub));
  EXPECT_TRUE(isBehind(hub, post));
}
