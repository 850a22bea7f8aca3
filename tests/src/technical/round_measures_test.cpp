// Radii, diameters and what is measured from round shapes.

#include <map>
#include <numbers>

#include "base/Directions.h"
#include "document/MeasuringGround.h"
#include "document/operations/Objects.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Shaping.h"
#include "document/snapping/ObjectPoints.h"
#include "fills/Outline.h"
#include "geometry/Arcs.h"
#include "geometry/Shapes.h"
#include "names/commands.h"
#include "src/technical/TechnicalDrawing.h"
#include "tools/base/Pointing.h"

// Draws a disc of 160 mm, 80 mm in radius, on the flat plane and on a projected one, and measures
// from its middle to three places on the rim. The words must read 80 at each angle: what counts is
// the length on the drawing plane, not the length seen on the paper, which differs with direction
// on planeXY.
TEST_F(Technical, RadiiAndDiametersAreTrueInAllDirections) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Recipe disc(document::EllipseRecipe{160 * mm, 160 * mm});
  for (const UINT command : {cmd::flatPlane, cmd::planeXY}) {
    ASSERT_TRUE(program.command(command));
    const Matrix plane = program.view().drawingPlane();
    // The third click goes 1.3 times as far out as the rim, to 104 mm from the middle, so the view
    // has to reach clearly beyond the 80 mm of the disc.
    program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-140, -140), at(140, 140)));
    ASSERT_TRUE(tools::create(
        program.view(), tools::shapeOf(document::PathType::ellipse, disc,
                                       then(Matrix::translation(-80 * mm, -80 * mm), plane))));
    // Takes places in millimetres of the plane and maps them to the paper just before clicking.
    // The selection is cleared first, so that what is read from it after the third click is the
    // new dimension and not the disc or the dimension of the round before.
    const auto measured = [&](RealPoint from, RealPoint to) {
      program.document().TreeMgr()->ClearSel();
      EXPECT_TRUE(program.command(cmd::slantedDimensionTool));
      for (const RealPoint place : {from, to, to * 1.3}) hand.click(rounded(plane.map(place)));
      const document::Version& version = program.document().version();
      return tools::wordsOf(version, *version.find(program.document().selection().first()));
    };
    for (const double degrees : {20, 70, 115}) {
      const double angle = degrees * std::numbers::pi / 180;
      // The place is worked out on the plane, before projection. For 20 degrees it is about (75.2,
      // 27.4) mm, which is 80 mm from the middle whatever the plane makes of it on the paper.
      const RealPoint rim = RealPoint{std::cos(angle), std::sin(angle)} * (80 * mm);
      EXPECT_EQ(measured({}, rim), "80") << degrees;
    }
    // Both planes use the same middle. A disc left over from the flat plane would offer its own
    // middle and rim to the clicks of the next round.
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// Clicks two opposite places on the rim of an 11 mm hole, each a little amiss, and expects the
// full diameter. Then the hole is stretched to twice its size, and the dimensions made before must
// follow to 22, which shows that they hold on to the hole and not to places on the paper.
TEST_F(Technical, AHoleHasItsDiameterInAllDirectionsAlsoWhereTheHandMissesItsMiddle) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  const document::Version& version = program.document().version();
  const document::Recipe hole(document::EllipseRecipe{11 * mm, 11 * mm});
  for (const auto& [command, turn] :
       {std::pair(cmd::flatPlane, 0), {cmd::flatPlane, 30}, {cmd::planeXZ, 0}}) {
    ASSERT_TRUE(program.command(command));
    const Matrix plane = program.view().drawingPlane();
    program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-130, -100), at(130, 100)));
    // The recipe starts at its corner, so the hole is first moved back by its radius of 5.5 mm.
    // Only after that is it turned, about its own middle, and then laid on the plane. In another
    // order the middle would leave the origin, from which the clicks below are reckoned.
    const Matrix place =
        then(Matrix::translation(-5.5 * mm, -5.5 * mm), then(Matrix::rotation(turn), plane));
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, hole, place)));
    const document::NodeId drawn = program.document().selection().first();
    std::vector<document::NodeId> dimensions;
    // Above the ends of its long axis the pointer snaps to quadrants that don't face each other.
    const std::pair<RealPoint, RealPoint> below({2, -1}, {1, -2}), above({2, 2}, {-2, 2});
    // Pairs a direction with the way in which the hand misses. The cases at 30, 45 and 120 degrees
    // err below the rim places, while 45 comes again and 0 is added with both clicks erring
    // upwards.
    for (const auto& [degrees, misses] :
         {std::pair(30, below), {45, below}, {120, below}, {45, above}, {0, above}}) {
      const double angle = degrees * std::numbers::pi / 180;
      const RealPoint rim = RealPoint{std::cos(angle), std::sin(angle)} * (5.5 * mm);
      // At 0 degrees the two places lie level on the plane, so the horizontal tool can give the
      // diameter. The other directions need the slanted one.
      ASSERT_TRUE(
          program.command(degrees == 0 ? cmd::horizontalDimensionTool : cmd::slantedDimensionTool));
      hand.click(hand.beside(rounded(plane.map(rim * -1)), misses.first.x, misses.first.y));
      hand.click(hand.beside(rounded(plane.map(rim)), misses.second.x, misses.second.y));
      // Three times the radius is 16.5 mm from the middle, well outside the hole, so this click
      // places the dimension without coming near the rim again.
      hand.click(rounded(plane.map(rim * 3)));
      dimensions.push_back(program.document().selection().first());
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimensions.back())), "11") << degrees;
    }
    // The stretch is given the document and no list of objects, so the selection decides what it
    // changes. By now the last dimension is selected, hence the hole is chosen again first.
    tools::selectOnly(program.document(), {drawn});
    ASSERT_TRUE(LogDistortStretch(program.document(), 2, 2));
    // The five dimensions were made with different misses and tools, yet all must now read 2 * 11
    // = 22. One that had kept hold of a fixed place would still show 11 or something between.
    for (const document::NodeId dimension : dimensions)
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "22");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// A plate 20 mm wide and 16 mm deep gets a bore with its middle 7 mm from the front, and is then
// pulled up by 12 mm. Seen on the side plane a horizontal length is a depth, so the bore is 16 - 7
// = 9 mm from the rear.
TEST_F(Technical, ABoreInATopIsAsFarInFrontOfBothRearCornersOnTheSidePlane) {
  lookWithoutGrid(at(-20, -40), at(60, 60));
  drawFace(cmd::planeXZ, {}, at(20, 16));
  // Drawing the disc replaces the selection, so the plate is remembered here. Both are needed
  // together for combining, which turns the disc into a bore.
  const document::NodeId plate = program.document().selection().first();
  disc(EDrawingPlane::xz, inSpace(10, 7, 0), 3);
  tools::selectOnly(program.document(), {plate, program.document().selection().first()});
  program.settle();
  ASSERT_TRUE(program.command(cmd::combine));
  pullUp(inSpace(0, 0, 12));
  ASSERT_TRUE(program.command(cmd::planeZY));
  // The two rear corners lie at 0 and at 20 mm to the right but at the same depth. The sideways
  // distance from the bore, 10 mm either way, must not enter into the figure on this plane.
  for (const int right : {0, 20})
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {inSpace(10, 7, 12), inSpace(right, 16, 12), inSpace(10, 10, 30)}),
              "9")
        << right;
}

// Two nuts stand with their middles 50 mm apart on a block 8 mm high. Both are clicked a little
// beside the middle, in different directions, so a figure of exactly 50 shows that the middles
// were found and not the clicked places.
TEST_F(Technical, NutsAreAsFarApartFromMiddleToMiddleAlsoWhereTheHandMissesThese) {
  lookWithoutGrid(at(-20, -40), at(120, 80));
  for (const char* name : {"Isometric", "Cabinet"})
    for (const int up : {0, 7}) {
      SCOPED_TRACE(testing::Message() << name << up);
      use(name);
      (void)block({}, 0, at(100, 60), 8);
      for (const int right : {20, 70}) {
        nut(EDrawingPlane::xz, inSpace(right, 20, 8), 8);
        // With 0 the nuts stay flat outlines on the block, and with 7 they become bodies. The
        // clicks below go to 8 + up, so they meet the upper faces in either case.
        if (up > 0) pullUp(inSpace(0, 0, up));
      }
      ASSERT_TRUE(program.command(cmd::planeXZ));
      EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                         {hand.beside(inSpace(20, 20, 8 + up), 2, 1),
                          hand.beside(inSpace(70, 20, 8 + up), -1, 2), inSpace(40, -20, 8)}),
                "50");
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
    }
}

// The base is 9 mm high and the housing on it 59 mm, so its top lies at 68. The holes are 5 mm
// apart sideways, 55 mm in depth and 59 mm in height. On the front plane the depth must drop out
// of both figures.
TEST_F(Technical, HolesInTheTopsOfABaseAndItsHousingAreAsFarApartOnTheFrontAsTheyAre) {
  lookWithoutGrid(at(-40, -60), at(170, 130));
  (void)block({}, 0, at(120, 80), 9);
  (void)block(at(0, 54), 9, at(120, 26), 59);
  disc(EDrawingPlane::xz, inSpace(20, 12, 9), 5);
  disc(EDrawingPlane::xz, inSpace(25, 67, 68), 5);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The same two clicks serve both tools: the vertical one gives 68 - 9 = 59 and the horizontal
  // one 25 - 20 = 5. If the depth slipped in, both would be off, as it moves places on the paper
  // sideways and upwards.
  for (const auto& [tool, size] :
       {std::pair(cmd::verticalDimensionTool, "59"), {cmd::horizontalDimensionTool, "5"}})
    EXPECT_EQ(measured(tool, {}, {inSpace(20, 12, 9), inSpace(25, 67, 68), inSpace(-15, 0, 90)}),
              size);
}

// Builds the round end as models have it: a plain curve without a recipe, over a white disc that
// is very slightly larger. Diameters in four directions must read 20, although the larger disc
// offers a second rim right beside the one that is meant.
TEST_F(Technical, TheRoundEndOfAModelHasItsDiameterInAllDirections) {
  lookWithoutGrid(at(-30, -30), at(30, 30));
  for (const char* name : {"Dimetric", "Cabinet"}) {
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    const Matrix top = program.view().drawingPlane();
    // Models have nodes there, where an end is seen to reach highest and lowest.
    const RealPoint up = top.inverted().mapVector({0, 1});
    // The direction on the plane that is seen as straight up, as an angle in degrees. Turning the
    // circle by it brings one of its four nodes there, while the other nodes follow at quarter
    // turns.
    const double turn = std::atan2(up.y, up.x) * 180 / std::numbers::pi;
    // The circle is turned on the plane first and projected afterwards. Turned after projection it
    // would be a tilted oval that is no circle on the plane any more.
    const auto draw = [&](std::int32_t radius) {
      geometry::Path rim = geometry::ellipse({-radius, radius, radius, -radius});
      rim.transform(then(Matrix::rotation(turn), top));
      ASSERT_TRUE(tools::createCurve(program.view(), std::move(rim)));
    };
    // What hides others behind it was cut out of a mesh.
    draw(10.02 * mm);
    ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
    fills::Outline none;
    none.kind = fills::OutlineKind::none;
    ASSERT_TRUE(LogLook(program.document(), fills::alike(none)));
    draw(10 * mm);
    // Besides the direction with nodes at its ends, the test uses places between nodes. They
    // differ in length, so each is brought to 10 mm on the next line: (1, 2), for one, has length
    // 2.236 and becomes about (4.47, 8.94) mm.
    for (const RealPoint way : {up, {1, 0}, {1, 1}, {1, 2}}) {
      const RealPoint rim = way * (10 * mm / length(way));
      EXPECT_EQ(measured(cmd::slantedDimensionTool, top,
                         {rounded(rim * -1), rounded(rim), rounded(rim * 1.5)}),
                "20")
          << name << ' ' << way.x << ' ' << way.y;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// Measures the radius of an arc of 60 degrees, from 315 over 0 to 15. Its middle is at the origin,
// but the arc itself stays more than 7 mm to the right of that, as 10 * cos 45° is 7.07. So the
// middle has to be found although nothing is drawn near it.
TEST_F(Technical, AShortArcHasItsRadiusThoughItsCentreLiesFarBesideIt) {
  lookWithoutGrid(at(-30, -30), at(30, 30));
  const document::Recipe arc(document::EllipseRecipe{20 * mm, 20 * mm, 315 * angleUnitsPerDegree,
                                                     15 * angleUnitsPerDegree});
  for (const UINT command : {cmd::flatPlane, cmd::planeXY}) {
    ASSERT_TRUE(program.command(command));
    const Matrix plane = program.view().drawingPlane();
    // Moving the recipe by minus its radius puts the middle of the full circle at the origin, not
    // the middle of the arc's own box. The clicks below count on this.
    ASSERT_TRUE(tools::create(
        program.view(), tools::shapeOf(document::PathType::ellipse, arc,
                                       then(Matrix::translation(-10 * mm, -10 * mm), plane))));
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    hand.click(hand.beside({}, 2, -2));
    // The place at 0 degrees lies inside the arc and not at one of its ends, so the radius is
    // measured to the curve and not to an end node.
    hand.click(plane.map(at(10, 0)));
    hand.click(plane.map(at(5, 15)));
    const document::Version& version = program.document().version();
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "10");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// A lever has two round ends of 14 and 6 mm radius, 50 mm apart, joined by straight lines that
// touch both. However it is tilted, its length and height must reach to the outermost places of
// the ends, though the path has no nodes there.
TEST_F(Technical, ALeverIsAsLongAndHighAsItsRoundEndsReachHoweverItIsTilted) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  for (const UINT command : {cmd::flatPlane, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(command));
    const Matrix plane = program.view().drawingPlane();
    program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(100, 60)));
    for (const int tilt : {0, 25, 40, 65}) {
      // As other programs draw it, without nodes at the quadrants.
      const double half = std::acos(8. / 50), turn = tilt * std::numbers::pi / 180;
      const RealPoint other = RealPoint{std::cos(turn), std::sin(turn)} * 50;
      std::vector<geometry::Segment> ends;
      // Both arcs run the same way round. The large one starts where the upper side touches it and
      // goes round the back to the lower side, then the small one goes on from there to the upper
      // side. In another order the sides would cross.
      for (const auto& [middle, radius, from, angle] :
           {std::tuple(RealPoint(), 14., turn + half, 2 * (std::numbers::pi - half)),
            {other, 6., turn - half, 2 * half}}) {
        const RealPoint begin = middle + RealPoint{std::cos(from), std::sin(from)} * radius;
        geometry::appendArc(ends, begin * mm, middle * mm, angle);
      }
      geometry::Path lever;
      lever.moveTo(rounded(plane.map(ends.front().start)));
      for (const geometry::Segment& each : ends) {
        const Point begin = rounded(plane.map(each.start));
        // An arc may come as several pieces, each starting where the last one stopped, and those
        // need no line between them. A line is added where the places differ: from the large arc
        // to the small one. The other side comes from closing the path.
        if (lever.points.back() != begin) lever.lineTo(begin);
        geometry::appendSegment(lever, each.mapped(plane));
      }
      lever.close();
      ASSERT_TRUE(tools::createCurve(program.view(), std::move(lever)));
      // Takes plain millimetres on the plane, misses both places a little and gives back a number
      // instead of words. The expected lengths are sums like 20 + 45.32 for a tilt of 25 degrees,
      // so they are compared within 0.01.
      const auto measured = [&](UINT tool, RealPoint from, RealPoint to) {
        EXPECT_TRUE(program.command(tool));
        hand.click(hand.beside(plane.map(at(from.x, from.y)), 2, 2));
        hand.click(hand.beside(plane.map(at(to.x, to.y)), -2, -2));
        hand.click(plane.map(at(70, -30)));
        const document::Version& version = program.document().version();
        const document::NodeId dimension = program.document().selection().first();
        return std::stod(tools::wordsOf(version, *version.find(dimension)));
      };
      // From the left end of the large circle to the right end of the small one: 14 + 50 *
      // cos(tilt) + 6. Untilted this is 70, at 65 degrees about 41.13.
      EXPECT_NEAR(measured(cmd::horizontalDimensionTool, {-14, 0}, other + RealPoint{6, 0}),
                  20 + other.x, 0.01)
          << tilt;
      // Untilted, the arc of the small end stops at 80.8 degrees and does not reach the top of its
      // circle at 90. From 25 degrees on it passes through the top, and then the height is 14 + 50
      // * sin(tilt) + 6.
      if (tilt > 0) {
        EXPECT_NEAR(measured(cmd::verticalDimensionTool, {0, -14}, other + RealPoint{0, 6}),
                    20 + other.y, 0.01)
            << tilt;
      }
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      ASSERT_TRUE(LogObjectDelete(program.document()));
    }
  }
}

// Measures from the middle of a round corner to its arc while a fine grid pulls the clicks to
// crossings that are not the middle. The figure must be the radius of 12 and follow when the
// radius is changed to 15, for a flat plate as for one with a body.
TEST_F(Technical, ARoundCornerHasItsRadiusAlsoWhereTheHandMissesItsMiddle) {
  // Its crossings lie beside the middle.
  program.document().GetDocPrefs()->SetSnapToGrid(true);
  program.document().GetDocPrefs()->SetXGridFreq(0.2);
  program.document().GetDocPrefs()->SetYGridFreq(0.2);
  const document::Version& version = program.document().version();
  const document::Recipe plate(
      document::RectangleRecipe{80 * mm, 50 * mm, {12 * mm, 12 * mm, 12 * mm, 12 * mm}});
  // The step from the middle of the corner to the middle of its arc, the same in both directions:
  // about 8.49 mm. The corner's middle lies 12 mm inside both sides, at (68, 38) on a plate of 80
  // by 50.
  const double aside = 12 * std::sqrt(0.5);
  for (const auto& [command, height] :
       {std::pair(cmd::flatPlane, 0), {cmd::planeXZ, 0}, {cmd::planeXZ, 15}}) {
    ASSERT_TRUE(program.command(command));
    const Matrix plane = program.view().drawingPlane();
    program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-40, -70), at(130, 100)));
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate, plane)));
    const document::NodeId drawn = program.document().selection().first();
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = at(0, -height)};
    // Only the third case has a height. The clicks are the same in all three, so a body behind the
    // plate must not change what they find.
    if (height > 0) {
      ASSERT_TRUE(LogExtrude({program.document(), {program.document().handle(drawn)}},
                             Each<effects::Extrusion>::alike(body)));
    }
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    hand.click(hand.beside(plane.map(at(68, 38)), 3, -2));
    hand.click(hand.beside(plane.map(at(68 + aside, 38 + aside)), -1, 2));
    hand.click(plane.map(at(90, 60)));
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "12");
    // The field for the corner radius works on what is selected, and after measuring that is the
    // dimension. So the plate is chosen again.
    tools::selectOnly(program.document(), {drawn});
    program.numberField(cmd::cornerRadius).change(15 * mm);
    // With a radius of 15 the middle of the corner moves to (65, 35) and the arc moves as well.
    // The figure is right only if both ends of the dimension went along.
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "15");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// The hole has a radius of 4 mm and the same middle as the rounded corner: 64 + 4 = 68 and 34 + 4
// = 38. The first click thus fits both circles, and the second one has to settle that the radius
// is that of the corner.
TEST_F(Technical, ARoundCornerHasItsRadiusAlsoWhereAHoleLiesInItsMiddle) {
  lookWithoutGrid(at(-40, -70), at(130, 100));
  const document::Recipe plate(
      document::RectangleRecipe{80 * mm, 50 * mm, {12 * mm, 12 * mm, 12 * mm, 12 * mm}}),
      hole(document::EllipseRecipe{8 * mm, 8 * mm});
  for (const UINT command : {cmd::flatPlane, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(command));
    const Matrix plane = program.view().drawingPlane();
    (void)filled(document::PathType::rectangle, plate, plane);
    (void)filled(document::PathType::ellipse, hole,
                 then(Matrix::translation(64 * mm, 34 * mm), plane));
    const double aside = 12 * std::sqrt(0.5);
    EXPECT_EQ(measured(cmd::slantedDimensionTool, plane,
                       {at(68, 38), at(68 + aside, 38 + aside), at(100, 60)}),
              "12");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

/// Drawn by its top it has it.
TEST_F(Technical, ARoundCornerHasItsRadiusAlsoOnAPlateThatWasPulledUp) {
  // The plate lies on the top plane and is pulled up by 10 mm, so the rounded corner exists twice,
  // at the foot and at the top. The view is taken wide enough for the third click, 15 mm before
  // the front edge.
  lookWithoutGrid(at(-20, -70), at(110, 60));
  const document::Recipe plate(
      document::RectangleRecipe{80 * mm, 50 * mm, {12 * mm, 12 * mm, 12 * mm, 12 * mm}});
  const double aside = 12 * std::sqrt(0.5);
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    (void)filled(document::PathType::rectangle, plate, program.view().drawingPlane());
    pullUp(inSpace(0, 0, 10));
    // The corner at the right and front has its middle at (68, 12). From there the arc lies to the
    // right and forwards, hence plus for the first number and minus for the second, at the height
    // of 10 for both clicks.
    EXPECT_EQ(
        measured(cmd::slantedDimensionTool, {},
                 {inSpace(68, 12, 10), inSpace(68 + aside, 12 - aside, 10), inSpace(95, -15, 10)}),
        "12");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// Rounds corners of five angles with a radius of 8 mm and measures two things: the radius, and the
// length of a side up to the point where both sides would meet. No node lies at that point, so it
// has to be found from the directions of the sides.
TEST_F(Technical, RoundCornersAreMeasuredAlikeWhateverAngleTheirSidesMake) {
  lookWithoutGrid(at(-20, -60), at(100, 60));
  for (const UINT command : {cmd::flatPlane, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(command));
    const Matrix plane = program.view().drawingPlane();
    for (const int degrees : {40, 60, 90, 120, 135}) {
      // The corner points to the left, with its tip at the origin and its halving line along the
      // horizontal axis. An arc of 8 mm that touches both sides has its middle 8 / sin(half) from
      // the tip: 16 mm for 60 degrees, about 11.3 mm for 90.
      const double half = degrees * std::numbers::pi / 360, middle = 8 / std::sin(half);
      const RealPoint side{60 * std::cos(half), 60 * std::sin(half)};
      // Where the arc meets the side: 8 / tan(half) from the tip. Dividing by 60 turns this into a
      // part of the side, which is 60 mm long. For 90 degrees it is 8 mm, for 40 degrees about 22
      // mm, still well inside the side.
      const RealPoint arc = side * (8 / std::tan(half) / 60);
      std::vector<geometry::Segment> corner{
          geometry::Segment::line(at(side.x, side.y), at(arc.x, arc.y))};
      // The arc turns by what the angle of the corner lacks to 180 degrees: 120 for a corner of
      // 60, 45 for one of 135. It starts at the end of the upper side and passes the place nearest
      // to the tip.
      geometry::appendArc(corner, corner.back().end, at(middle, 0), std::numbers::pi - 2 * half);
      corner.push_back(geometry::Segment::line(at(arc.x, -arc.y), at(side.x, -side.y)));
      geometry::Path gusset;
      gusset.moveTo(rounded(plane.map(corner.front().start)));
      for (const geometry::Segment& each : corner)
        geometry::appendSegment(gusset, each.mapped(plane));
      gusset.close();
      ASSERT_TRUE(tools::createCurve(program.view(), std::move(gusset)));
      const auto measured = [&](RealPoint from, RealPoint to) {
        EXPECT_TRUE(program.command(cmd::slantedDimensionTool));
        hand.click(hand.beside(plane.map(at(from.x, from.y)), 3, -2));
        hand.click(hand.beside(plane.map(at(to.x, to.y)), 1, 2));
        hand.click(plane.map(at(-15, 0)));
        const document::Version& version = program.document().version();
        return tools::wordsOf(version, *version.find(program.document().selection().first()));
      };
      EXPECT_EQ(measured({middle, 0}, {middle - 8, 0}), "8") << degrees;
      // The second click goes to the bare tip, which the rounding has taken away. At 40 degrees
      // the nearest place of the arc is more than 15 mm from it, at 135 degrees less than 1 mm,
      // and the side must read 60 for both.
      EXPECT_EQ(measured(side, {}), "60") << degrees << " to where the sides would meet";
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      ASSERT_TRUE(LogObjectDelete(program.document()));
    }
  }
}

// Arcs that are no longer part of an ellipse recipe must still give the radius of the circle they
// came from. The test gets such arcs in two ways: by welding a disc to a plate, and by turning a
// thick outline into an object.
TEST_F(Technical, ArcsThatWereCutKeepTheRadiusOfTheirCircle) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-30, -40), at(60, 40));
  const auto measured = [&](const Matrix& plane, Point middle, Point rim) {
    EXPECT_TRUE(program.command(cmd::slantedDimensionTool));
    hand.click(hand.beside(plane.map(middle), 2, -2));
    hand.click(hand.beside(plane.map(rim), 1, 1));
    hand.click(plane.map(at(0, 30)));
    const document::Version& version = document.version();
    return tools::wordsOf(version, *version.find(document.selection().first()));
  };
  // Gives back a handle, as welding takes a list of parts. It reads the plane at the time of the
  // call, so the plane command has to come before it.
  const auto draw = [&](document::PathType type, const document::Recipe& recipe, Point corner) {
    const Matrix place =
        then(Matrix::translation(corner.x, corner.y), program.view().drawingPlane());
    EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(type, recipe, place)));
    return document.handle(document.selection().first());
  };
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 50 * mm});
  const document::Recipe disc(document::EllipseRecipe{40 * mm, 40 * mm});
  for (const UINT command : {cmd::flatPlane, cmd::planeXY, cmd::planeXZ}) {
    ASSERT_TRUE(program.command(command));
    // The plate covers -30 to 0 sideways. The disc has its middle at (-8, 0) and a radius of 20,
    // so its left part vanishes in the plate and an arc to the right of 0 is left over. The middle
    // lies inside the welded shape, away from its nodes.
    const document::Nodes parts{draw(document::PathType::rectangle, plate, at(-30, -25)),
                                draw(document::PathType::ellipse, disc, at(-28, -20))};
    IDrawShapingData data{.kind = IDrawShapingData::Kind::weld};
    ASSERT_TRUE(LogWeld({document, parts}, data));
    // The rim place is 16 mm to the right of the middle and 12 mm above it, and 16, 12 and 20 make
    // a right-angled triangle. So it lies exactly on the circle of the disc.
    EXPECT_EQ(measured(program.view().drawingPlane(), at(-8, 0), at(8, 12)), "20");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(document));
  }
  // The parallels of a quarter are cut in two.
  ASSERT_TRUE(program.command(cmd::flatPlane));
  const document::Recipe quarter(
      document::EllipseRecipe{72 * mm, 72 * mm, 0, 90 * angleUnitsPerDegree});
  draw(document::PathType::ellipse, quarter, at(-36, -36));
  // An outline of 6 mm reaches 3 mm to either side of the quarter circle of 36 mm. Made an object,
  // it has an outer arc of 39 mm and an inner one of 33.
  ASSERT_TRUE(LogLook(document, fills::alike(fills::Outline(6 * mm))));
  ASSERT_TRUE(LogOutlineToObject(document));
  // The clicked place (15, 36) is on the outer arc, since 15 * 15 + 36 * 36 = 39 * 39. The middle
  // at the origin belongs to both arcs, so the second click decides which radius is shown.
  EXPECT_EQ(measured({}, {}, at(15, 36)), "39");
}

// Measures a height and an angle on a plate with sharp corners, and rounds the corners afterwards.
// The places that were clicked are then cut away, and both figures must stay as they were.
TEST_F(Technical, APlateKeepsItsHeightAndItsAngleWhenItsCornersGetRoundWhereTheyWereClicked) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-20, -10), at(50, 32));
  const document::Recipe plate(document::RectangleRecipe{50 * mm, 22 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate, {})));
  const WNodeHandle part = document.handle(document.selection().first());
  // The corners will end at 6 mm.
  const RealPoint below{5.6, 0}, above{5.6, 22}, beside{0, 5.6};
  const auto place = [](RealPoint each) { return at(each.x, each.y); };
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {place(below), place(above), at(-10, 11)}),
            "22");
  const document::NodeId height = document.selection().first();
  // The first click is the corner itself, the next two are places on the edges that meet there.
  // The rounding takes the corner away as well, and 90° has to be kept from the directions of the
  // edges.
  EXPECT_EQ(measured(cmd::angularDimensionTool, {}, {{}, place(below), place(beside), at(9, 9)}),
            "90°");
  const document::NodeId angle = document.selection().first();
  // The plate is named by its handle, because the selection holds the angle by now.
  ASSERT_TRUE(LogFillet({document, {part}}, 6 * mm));
  const document::Version& version = document.version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(height)), "22");
  EXPECT_EQ(tools::wordsOf(version, *version.find(angle)), "90°");
}

// Stands three bodies of 20 mm on the ground: a plate with round corners, a slot and a disc. Their
// height is measured along the line where they are seen to end on the left, which has no corner at
// its foot. Then the shape on the ground is changed, and the height must stay.
TEST_F(Technical, ARoundBodyIsAsHighWhereItIsSeenToEndAlsoWhenItsShapeIsChanged) {
  lookWithoutGrid(at(-60, -60), at(100, 90));
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  const Matrix front = program.view().drawingPlane();
  const Matrix top = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  constexpr int round = 4 * mm, size = 30 * mm;
  const document::RectangleRecipe plate{size, size, {round, round, round, round}};
  // The slot is as deep as two corner radii, 8 mm, so its narrow sides are nothing but arcs and
  // turn into half circles. The plate, 30 mm deep, keeps straight parts of 22 mm between its
  // corners.
  const document::RectangleRecipe slot{size, 2 * round, {round, round, round, round}};
  const document::EllipseRecipe disc{size, size};
  for (const auto& [type, recipe, radius] :
       {std::tuple(document::PathType::rectangle, document::Recipe(plate), round),
        std::tuple(document::PathType::rectangle, document::Recipe(slot), round),
        std::tuple(document::PathType::ellipse, document::Recipe(disc), size / 2)}) {
    const document::NodeId shape = standing(type, recipe, {}, 20 * mm).GetStaticID();
    // The foot of the outline on the left, put together from two sources: sideways it is the left
    // end of the box, and its height on the paper is that of the middle of the round corner at
    // (radius, radius) on the ground.
    const RealPoint ground{double(version.box(*version.find(shape)).left),
                           top.map(RealPoint{double(radius), double(radius)}).y};
    ASSERT_TRUE(program.command(cmd::verticalDimensionTool));
    // The places are added to the foot as ways on the front plane, therefore mapped as vectors.
    // Mapped as points they would bring in the origin of the plane a second time.
    for (const Point place : {at(0, 0), at(0, 20), at(-20, 10)})
      hand.click(rounded(ground + front.mapVector(RealPoint(place))));
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "20") << radius;
    // The changes add up, since none is undone: the turn by 45 degrees meets a shape that was
    // already stretched in both directions. Stretched corners are no circles any more, so the
    // height cannot rest on a corner radius.
    for (const Matrix& change :
         {Matrix::scaling(1, 1.5), Matrix::scaling(2, 1), Matrix::rotation(45)}) {
      tools::selectOnly(program.document(), {shape});
      // The matrix leads from the paper to the ground plane, changes the shape there and leads
      // back. Thus the body is altered as seen from above, which leaves its height at 20 mm.
      ASSERT_TRUE(LogDistortMatrix(program.document(), then(then(top.inverted(), change), top)));
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "20") << radius;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// The corners have a radius of only 1 mm here, so the foot of the seen edge, the ends of the arc
// and the sharp corner that would be there lie close together. Wherever the hand hits among them,
// the height must be 20.
TEST_F(Technical, ABodyWithSmallRoundCornersIsAsHighAsTheLineWhereItIsSeenToEnd) {
  lookWithoutGrid(at(-60, -60), at(100, 90));
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  const Matrix front = program.view().drawingPlane();
  const Matrix top = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 30 * mm, {mm, mm, mm, mm}});
  const document::NodeId shape =
      standing(document::PathType::rectangle, plate, {}, 20 * mm).GetStaticID();
  const RealPoint ground{double(version.box(*version.find(shape)).left),
                         top.map(RealPoint{double(mm), double(mm)}).y};
  // The foot is hit once exactly and once missed to either side. The click at the top misses by
  // the same amount each time, so the two ends of the edge are not found in the same way.
  for (const int right : {-2, 0, 2}) {
    ASSERT_TRUE(program.command(cmd::verticalDimensionTool));
    hand.click(hand.beside(rounded(ground), right, 0));
    hand.click(hand.beside(rounded(ground + front.mapVector(RealPoint(at(0, 20)))), 2, 1));
    hand.click(rounded(ground + front.mapVector(RealPoint(at(-20, 10)))));
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "20") << right;
  }
}

// On the front plane the foot of a body runs from 0 to 40 mm, but with round corners nothing sharp
// lies at either end. The width has to be that of the whole shape, for corners of 1 mm as for
// those of 5 mm.
TEST_F(Technical, ABodyWithRoundCornersIsAsWideAtItsFootAsItsShape) {
  lookWithoutGrid(at(-60, -60), at(100, 90));
  const document::Version& version = program.document().version();
  const Matrix top = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  for (const int radius : {mm, 5 * mm}) {
    ASSERT_TRUE(program.command(cmd::planeXY));
    const Matrix front = program.view().drawingPlane();
    const document::Recipe plate(
        document::RectangleRecipe{40 * mm, 30 * mm, {radius, radius, radius, radius}});
    const document::NodeId shape =
        standing(document::PathType::rectangle, plate, {}, 20 * mm).GetStaticID();
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    hand.click(hand.beside(front.map(at(0, 0)), 1, 1));
    hand.click(hand.beside(front.map(at(40, 0)), -1, 1));
    hand.click(front.map(at(20, -12)));
    const document::NodeId dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "40") << radius;
    tools::selectOnly(program.document(), {shape});
    // Stretches the shape on the ground to 1.5 times its width. The dimension must go along from
    // 40 to 60, so it is bound to the sides of the shape and not to arcs, which are stretched to
    // ovals here.
    ASSERT_TRUE(LogDistortMatrix(program.document(),
                                 then(then(top.inverted(), Matrix::scaling(1.5, 1)), top)));
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "60") << radius;
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// Two discs of 24 mm stand 50 mm apart and are pulled by 8 mm, less than their radius of 12. On
// the paper the rims of foot and top therefore cross, and the middle of either is seen inside
// both. The clicks go to the upper ends.
TEST_F(Technical, DiscsPulledTowardsTheViewerAreMeasuredFromTheMiddlesThatAreSeen) {
  lookWithoutGrid(at(-70, -70), at(70, 70));
  const CDrawingProfile profile = program.document().version().data().drawingProfile;
  const Matrix top = profile.matrixOf(EDrawingPlane::xz);
  const document::Recipe disc(document::EllipseRecipe{24 * mm, 24 * mm});
  const Point height = at(0, 8);
  for (const Point corner : {at(0, 0), at(50, 0)}) {
    const Matrix place = then(Matrix::translation(corner.x, corner.y), top);
    (void)filled(document::PathType::ellipse, disc, place);
    pullUp(height);
  }
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  // A place on the upper end is the place on the ground plus the way by which the disc was pulled.
  // That way is a step on the paper and is not mapped through the plane again.
  const auto above = [&](Point place) {
    return rounded(RealPoint(top.map(place)) + RealPoint(height));
  };
  hand.click(hand.beside(above(at(12, 12)), 2, 1));
  // The second disc starts at 50, so its middle is at 62, and 62 - 12 gives the 50 that is
  // expected. The clicks miss both middles a little, in different directions.
  hand.click(hand.beside(above(at(62, 12)), -1, 2));
  hand.click(above(at(40, 40)));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(program.document().selection().first())), "50");
  // On their top, whichever plane is in use.
  for (const UINT plane : {cmd::flatPlane, cmd::planeXZ, cmd::planeXY, cmd::planeZY}) {
    ASSERT_TRUE(program.command(plane));
    EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                       {above(at(0, 12)), above(at(24, 12)), above(at(12, -20))}),
              "24")
        << plane;
  }
}

// Three blocks touch each other, two of them with round corners, so one place on the paper can
// belong to more than one body. By moving one block at a time the test finds out to which of them
// a dimension was tied.
TEST_F(Technical, ABlockWithRoundCornersIsMeasuredByItselfAndToWhatItTouches) {
  lookWithoutGrid(at(-60, -60), at(100, 90));
  ASSERT_TRUE(program.command(cmd::planeXY));
  const Matrix front = program.view().drawingPlane();
  constexpr int r = 5 * mm;
  const document::Recipe block(document::RectangleRecipe{60 * mm, 30 * mm});
  const document::Recipe round(document::RectangleRecipe{20 * mm, 30 * mm, {r, r, r, r}});
  const WNodeHandle wide = standing(document::PathType::rectangle, block, {}, 20 * mm);
  standing(document::PathType::rectangle, round, at(60, 0), 20 * mm);
  const WNodeHandle inFront = standing(document::PathType::rectangle, round, at(0, -30), 20 * mm);
  const auto measure = [&](Point from, Point to) {
    EXPECT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {from, to, front.map(at(30, -15))}) hand.click(place);
    return program.document().selection().first();
  };
  const document::Version& version = program.document().version();
  // The round block spans 60 to 80, and its left end is also the right end of the wide one. When
  // the wide block goes 5 mm to the left the figure must remain 20. Tied to the wide block it
  // would grow to 25.
  const document::NodeId besideWide = measure(front.map(at(60, 0)), front.map(at(80, 0)));
  ASSERT_TRUE(LogDistortMove({program.document(), {wide}}, front.map(at(-5, 0))));
  EXPECT_EQ(tools::wordsOf(version, *version.find(besideWide)), "20");
  // The next length is measured to the place at 60 again, where the wide block has to stand as
  // before.
  ASSERT_TRUE(program.command(cmd::undo));
  // Its foot ends on the lower edge of the wide one.
  const document::NodeId between =
      measure(hand.beside(front.map(at(20, 0)), 2, -1), front.map(at(60, 0)));
  EXPECT_EQ(tools::wordsOf(version, *version.find(between)), "40");
  // The dimension runs from the right end of the block in front, at 20, to 60. If that block moves
  // 5 mm to the right, 40 must become 35. Had the first click caught the edge of the wide block,
  // which runs there too, the figure would stay at 40.
  ASSERT_TRUE(LogDistortMove({program.document(), {inFront}}, front.map(at(5, 0))));
  EXPECT_EQ(tools::wordsOf(version, *version.find(between)), "35");
}

// The lower edge of a block with corners of 4 mm is clicked at two places that are not its end: on
// the arc, and where the arc runs into the edge. Both must give the full width of 50.
TEST_F(Technical, ABlockWithRoundCornersIsAsWideAlongItsLowerEdgeAsItWasDrawn) {
  lookWithoutGrid(at(-60, -60), at(100, 90));
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  const Matrix front = program.view().drawingPlane();
  const Matrix top = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  constexpr int r = 4 * mm;
  const document::Recipe plate(document::RectangleRecipe{50 * mm, 30 * mm, {r, r, r, r}});
  const WNodeHandle block = standing(document::PathType::rectangle, plate, {}, 20 * mm);
  // Where it is seen to end on the left, and where the arc ends right beside that.
  const double onArc = r * (1 - std::sqrt(0.5));
  document::NodeId dimension = document::noNode;
  // Taken as clicked, the first place would make the length about 48.83 and the second one 46.
  // That both give 50 shows that the length begins at the side of the block.
  for (const RealPoint left : {RealPoint{onArc, onArc}, RealPoint{double(r), 0}}) {
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {rounded(top.map(left)), front.map(at(50, 0)), front.map(at(25, -12))})
      hand.click(place);
    dimension = program.document().selection().first();
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "50") << left.x;
  }
  // Checks the dimension of the last round, which is why it is kept outside the loop. The block
  // moves in both directions of the front plane, and both ends have to move with it.
  ASSERT_TRUE(LogDistortMove({program.document(), {block}}, front.map(at(5, 8))));
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "50");
}

TEST_F(Technical, TheEndOfAShaftIsAsHighFromItsSideToItsTopAsItIsThick) {
  lookWithoutGrid(at(-90, -90), at(150, 130));
  (void)pieceOfShaft(15, 8, 30);
  ASSERT_TRUE(program.command(cmd::planeZY));
  // From the top of the end, 8 mm above the axis, to its side at the height of the axis. The side
  // place also lies 8 mm to the right, but that direction runs across the side plane and does not
  // count.
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(0, -45, 8), inSpace(8, -45, 0), inSpace(70, 0, 50)}),
            "8");
}

// With corners of 15 mm on a side of 60 mm, half of the edge is straight: from 15 to 45. Clicked
// at both ends of this part, the length must be 30 and not be carried on to the full 60, unlike at
// places on the arc.
TEST_F(Technical, TheStraightPartOfAnEdgeBetweenLargeRoundCornersIsMeasured) {
  lookWithoutGrid(at(-70, -60), at(150, 110));
  const Matrix top = program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  constexpr int r = 15 * mm;
  const document::Recipe plate(document::RectangleRecipe{60 * mm, 50 * mm, {r, r, r, r}});
  (void)standing(document::PathType::rectangle, plate, {}, 20 * mm);
  EXPECT_EQ(measured(cmd::slantedDimensionTool, top, {at(15, 0), at(45, 0), at(30, -12)}), "30");
}

// A sharp-edged body is pulled up and its height measured. Then the body gets round corners,
// another width and another height, and is mirrored. The same dimension must give the true height
// after every one of these steps.
TEST_F(Technical, ABodyPulledUpKeepsItsMeasuredHeightWhenItGetsRoundCornersAndIsThenChanged) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -60), at(100, 90));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix front = document.version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  const document::Recipe foot(document::RectangleRecipe{50 * mm, 40 * mm});
  document::Node face =
      tools::shapeOf(document::PathType::rectangle, foot, program.view().drawingPlane());
  face.fill = std::make_shared<const fills::Fill>(colour::Colour::white());
  ASSERT_TRUE(tools::create(program.view(), face));
  const WNodeHandle body = document.handle(document.selection().first());
  // Sets the height anew, counted from the foot. Calling it with 45 after 30 makes the body 45 mm
  // high and not 75, as the last check shows. The body is named by handle, so the selection plays
  // no part.
  const auto pullUp = [&](int height) {
    const effects::Extrusion up{.type = effects::Extrusion::Type::parallelFront,
                                .point = front.map(at(0, height))};
    EXPECT_TRUE(LogExtrude({document, {body}}, Each<effects::Extrusion>::alike(up)));
  };
  pullUp(30);
  ASSERT_TRUE(program.command(cmd::planeXY));
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  for (const Point place : {at(0, 0), at(0, 30), at(-12, 15)}) hand.click(front.map(place));
  const document::NodeId dimension = document.selection().first();
  const auto height = [&] { return figureOf(dimension); };
  // After the third click the dimension is selected, while the number fields below are meant for
  // the body.
  tools::selectOnly(document, {body.GetStaticID()});
  // The rounding takes away the vertical edge that was clicked, and the new width moves the sides
  // of the body. Neither touches the height, so the figure has to be 30 after both.
  for (const auto& [field, value] :
       {std::pair{cmd::cornerRadius, 4 * mm}, {cmd::objectSize, 70 * mm}}) {
    program.numberField(field).change(value);
    EXPECT_EQ(height(), "30") << field;
  }
  pullUp(45);
  EXPECT_EQ(height(), "45");
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // The dimension is selected as well and mirrored together with the body. Its figure must still
  // be the height of the body.
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
  EXPECT_EQ(height(), "45");
}

// The lid has the same outline as its box and lies on it, so the top of the box and the foot of
// the lid are seen at one place. The full height counts from the foot of the box to the top of the
// lid, the height of the lid must belong to the lid alone.
TEST_F(Technical, AThinLidWithRoundCornersCountsWithItsBoxAndKeepsItsOwnHeightWhenLifted) {
  lookWithoutGrid(at(-100, -100), at(140, 120));
  ASSERT_TRUE(program.command(cmd::planeXY));
  const document::Version& version = program.document().version();
  const Matrix front = program.view().drawingPlane();
  for (const int r : {2 * mm, 5 * mm}) {
    const document::Recipe plate(document::RectangleRecipe{50 * mm, 30 * mm, {r, r, r, r}});
    standing(document::PathType::rectangle, plate, {}, 40 * mm);
    const WNodeHandle lid = standing(document::PathType::rectangle, plate, {}, 2 * mm);
    // The lid is made on the ground and then lifted by the 40 mm of the box. Its top comes to 42.
    ASSERT_TRUE(LogDistortMove({program.document(), {lid}}, front.map(at(0, 40))));
    const auto heightFrom = [&](int bottom) {
      EXPECT_TRUE(program.command(cmd::verticalDimensionTool));
      for (const Point place : {at(0, bottom), at(0, 42), at(-20, 20)})
        hand.click(front.map(place));
      return program.document().selection().first();
    };
    EXPECT_EQ(tools::wordsOf(version, *version.find(heightFrom(0))), "42");
    // From the seam at 40 to 42. When the lid rises by 10 mm the figure must remain 2. Tied to the
    // top of the box with one end, it would show 12.
    const document::NodeId ofLid = heightFrom(40);
    ASSERT_TRUE(LogDistortMove({program.document(), {lid}}, front.map(at(0, 10))));
    EXPECT_EQ(tools::wordsOf(version, *version.find(ofLid)), "2");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::deleteSelection));
  }
}

// The plate is deleted between the second and the third click, while the dimension is still being
// made. The tool has to finish it all the same, with the 20 mm that were found while the corner
// existed.
TEST_F(Technical, ARoundCornerThatGoesWhileItIsMeasuredLeavesTheDimension) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  constexpr std::int32_t radius = 20 * mm;
  const document::Recipe plate(
      document::RectangleRecipe{80 * mm, 60 * mm, {radius, radius, radius, radius}});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate, {})));
  ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
  hand.click(at(20, 20));
  // The arc of the corner begins at (0, 20), level with its middle at (20, 20), so the two clicks
  // are one radius apart.
  hand.click(at(0, 20));
  ASSERT_TRUE(LogObjectDelete(program.document()));
  hand.click(at(10, 30));
  const document::Version& version = program.document().version();
  const document::NodeId made = program.document().selection().first();
  EXPECT_EQ(tools::wordsOf(version, *version.find(made)), "20");
}

// The hole sits in the middle of the plate, level with the middle of its left side. A length from
// the hole to that place could mean the middle of the side or the side as a whole, and the test
// wants the whole side: moved along it, the hole stays 35 mm away.
TEST_F(Technical, AHoleLevelWithTheMiddleOfASideIsMeasuredFromTheSide) {
  const document::Version& version = program.document().version();
  for (const UINT inUse : {cmd::flatPlane, cmd::planeXZ, cmd::planeZY}) {
    ASSERT_TRUE(program.command(inUse));
    const Matrix plane = program.view().drawingPlane();
    const auto add = [&](document::PathType type, const document::Recipe& recipe, Point place) {
      EXPECT_TRUE(tools::create(
          program.view(),
          tools::shapeOf(type, recipe, then(Matrix::translation(place.x, place.y), plane))));
      return program.document().handle(program.document().selection().first());
    };
    const WNodeHandle plate =
        add(document::PathType::rectangle,
            document::Recipe(document::RectangleRecipe{70 * mm, 50 * mm}), {});
    const WNodeHandle hole =
        add(document::PathType::ellipse,
            document::Recipe(document::EllipseRecipe{10 * mm, 10 * mm}), at(30, 20));
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    // The hole starts at (30, 20) and is 10 mm wide, so its middle is (35, 25), which is also the
    // middle of the plate of 70 by 50.
    for (const Point place : {at(35, 25), at(0, 25), at(15, 10)}) hand.click(plane.map(place));
    const document::NodeId distance = program.document().selection().first();
    // First the hole moves by 5 mm along the side, then the plate follows. In between, the
    // distance to the middle of the side would be the root of 35 * 35 + 5 * 5, about 35.36, and
    // miss the expected 35 by far more than 0.01.
    for (const WNodeHandle& part : {hole, plate}) {
      ASSERT_TRUE(LogDistortMove({program.document(), {part}},
                                 rounded(plane.mapVector(RealPoint(at(0, 5))))));
      EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(distance))), 35, 0.01) << inUse;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// Works as a user would, with drags, clicks and number fields, and checks that dimensions go along
// when the plate is moved, rounded or widened. The second half does so with two holes inside the
// plate.
TEST_F(Technical, WhatIsMeasuredFromRoundCornersAndTheMiddlesOfHolesFollowsThePlate) {
  hand.snapToMillimetres();
  const auto measure = [&](UINT tool, std::initializer_list<Point> places) {
    ASSERT_TRUE(program.command(tool));
    for (const Point place : places) hand.click(place);
  };
  // The newest object is a part of the dimension, not the dimension itself, so the words are read
  // from its parent.
  const auto figure = [&] {
    const document::Version& version = program.document().version();
    return tools::wordsOf(version, *version.parent(*last()));
  };
  // Chooses the plate by a click on its upper edge and then types a value. The place (0, 40) is on
  // that edge in each state in which this is called: the plate spans -60 to 60 at first and -40 to
  // 80 after the move.
  const auto change = [&](UINT field, double value) {
    ASSERT_TRUE(program.command(cmd::pickTool));
    hand.key(VK_ESCAPE);
    hand.click(at(0, 40));
    program.numberField(field).change(value);
  };
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(-60, -40), at(60, 40));
  program.numberField(cmd::cornerRadius).change(10 * mm);
  // The corner of 10 mm has its middle at (50, 30). The second place lies 10 * 0.70711 further in
  // both directions, in the middle of the arc.
  measure(cmd::slantedDimensionTool,
          {at(50, 30), rounded(RealPoint{57.0711, 37.0711} * mm), at(70, 50)});
  change(cmd::objectPosition, 20 * mm);
  EXPECT_EQ(figure(), "10");
  change(cmd::cornerRadius, 15 * mm);
  EXPECT_EQ(figure(), "15");
  // The plate was moved by 20 mm, so its lower corners would now lie at -40 and 80. They are
  // rounded with 15 mm by then, and these clicks go to where the sides would meet.
  measure(cmd::horizontalDimensionTool, {at(-40, -40), at(80, -40), at(0, -60)});
  change(cmd::objectSize, 150 * mm);
  EXPECT_EQ(figure(), "150");

  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(LogObjectDelete(program.document()));
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(-60, -40), at(60, 40));
  ASSERT_TRUE(program.command(cmd::ellipseTool));
  // With both keys held the drag starts in the middle of the circle, so the holes have their
  // middles at -30 and 30, which is where they are clicked later.
  for (const int x : {-30, 30})
    hand.drag(at(x, 0), at(x + 10, 10), {.control = true, .shift = true});
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::combine));
  measure(cmd::horizontalDimensionTool, {at(-30, 0), at(30, 0), at(0, 20)});
  // The plate grows from 120 to 150 mm and takes its holes along. Their distance grows by the same
  // factor of 1.25, from 60 to 75.
  change(cmd::objectSize, 150 * mm);
  EXPECT_EQ(figure(), "75");
}

// A disc is turned by 20 degrees, on the flat plane and on the top plane. The size fields must go
// on showing its diameter of 100 mm, not the size of its turned box, and a typed size must become
// the true diameter.
TEST_F(Technical, ADiscThatWasTurnedIsAsWideAsBeforeAndAsWideAsTyped) {
  WVGDoc& document = program.document();
  for (const EDrawingPlane plane : {EDrawingPlane::flat, EDrawingPlane::xz}) {
    SCOPED_TRACE(int(plane));
    disc(plane, {}, 50);
    program.numberField(cmd::rotationAngle).change(20);
    // Settles the program before the field is fetched, and fetches it anew each time, so that no
    // value is read from before the last change.
    const auto field = [&](std::size_t place) {
      program.settle();
      return program.numberField(cmd::objectSize, place);
    };
    // The second field is read after the first side was set to 120 mm and still has to show 100.
    // Thus each field is shown to change its own side alone.
    for (const std::size_t i : {0, 1}) {
      EXPECT_NEAR(*field(i).value(), 100 * mm, 5);
      field(i).change(120 * mm);
    }
    const document::Node& disc = *document.version().find(document.selection().first());
    const Matrix flat = document.version().data().drawingProfile.matrixOf(plane).inverted();
    const std::vector<Point>& nodes = disc.path->points;
    // Leads the nodes through the disc's own transformation and then from the paper back to the
    // plane, where lengths are true. Between points 0 and 6 lies a whole diameter, as the expected
    // 120 mm show. Only the way between them matters, so it is mapped as a vector.
    const RealPoint across =
        then(disc.transformation, flat).mapVector(RealPoint(nodes[6]) - nodes[0]);
    EXPECT_NEAR(length(across), 120 * mm, 5);
    ASSERT_TRUE(LogObjectDelete(document));
  }
}

// The hole lies exactly in the middle of the plate, so a click there fits both. One corner of the
// plate is then dragged away, which moves the middle of the plate but not the hole, and the length
// must stay with the hole.
TEST_F(Technical, TheHoleInTheMiddleOfAPlateIsMeasuredAndNotTheMiddleOfThat) {
  hand.snapToMillimetres();
  const document::Version& version = program.document().version();
  for (const bool isCutFirst : {true, false}) {
    ASSERT_TRUE(program.command(cmd::rectangleTool));
    hand.drag(at(-60, -40), at(60, 40));
    const document::NodeId plate = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::ellipseTool));
    hand.drag(at(0, 0), at(10, 10), {.control = true, .shift = true});
    const document::NodeId hole = program.document().selection().first();
    // Combines hole and plate into one object, before measuring in one round and after it in the
    // other. In the second case the dimension has to find the hole again inside the new object.
    const auto cut = [&] {
      tools::selectOnly(program.document(), {hole, plate});
      return program.command(cmd::combine);
    };
    if (isCutFirst) ASSERT_TRUE(cut());
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : {at(-60, -40), at(0, 0), at(-30, -60)}) hand.click(place);
    const document::NodeId dimension = program.document().selection().first();
    if (!isCutFirst) ASSERT_TRUE(cut());
    ASSERT_TRUE(program.command(cmd::nodeTool));
    hand.click(at(0, 40));
    // The corner goes from 60 to 100, so the plate spans -60 to 100 and the middle of its box lies
    // at 20. The check after this makes sure that the drag worked; without it the next one would
    // prove nothing.
    hand.drag(at(60, 40), at(100, 40));
    EXPECT_EQ(version.box(*version.find(program.document().selection().first())).centre().x,
              at(20, 0).x);
    // From the left side at -60 to the hole at 0 is 60. A dimension tied to the middle of the
    // plate would now show 80.
    EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "60");
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

// A disc of 24 mm and a hole of 12 mm share the middle (12, 16). They are separate objects, so
// moving the disc alone shows which of them the length was tied to.
TEST_F(Technical, AHoleIsMeasuredToItsMiddleAndNotToThatOfTheDiscAroundIt) {
  lookWithoutGrid(at(-20, -20), at(60, 60));
  const auto draw = [&](Point corner, int size) {
    const document::Recipe disc(document::EllipseRecipe{size * mm, size * mm});
    EXPECT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, disc,
                                                     Matrix::translation(corner.x, corner.y))));
    return program.document().TreeMgr()->FirstSelected();
  };
  const WNodeHandle disc = draw(at(0, 4), 24);
  (void)draw(at(6, 10), 12);
  (void)draw(at(0, 28), 8);
  (void)measured(cmd::horizontalDimensionTool, {}, {at(0, 32), at(12, 16), at(5, 50)});
  const document::NodeId dimension = program.document().selection().first();
  ASSERT_TRUE(LogDistortMove({program.document(), {disc}}, at(7, 5)));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "12");
}

// Redraws by hand what a projected model has for a hole in a thin sheet: half of the near rim and
// the visible bit of the far rim in one curve, the other half among the edges in another. The far
// rim runs close to the middle of the hole and must not draw the click away from it.
TEST_F(Technical, AHoleHasItsMiddleThoughTheFarRimOfItsSheetIsSeenToRunThere) {
  lookWithoutGrid(at(-20, -20), at(20, 20));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Matrix top = program.view().drawingPlane();
  // Adds an arc as a separate line of the path, with its middle and start given on the top plane.
  // The pieces are projected one by one, so the circle is true on the plane and an oval on the
  // paper.
  const auto addArc = [&](geometry::Path& path, RealPoint from, RealPoint centre, double angle) {
    std::vector<geometry::Segment> arcs;
    geometry::appendArc(arcs, from, centre, angle);
    path.moveTo(rounded(top.map(arcs.front().start)));
    for (const geometry::Segment& arc : arcs) geometry::appendSegment(path, arc.mapped(top));
  };
  // For a screw of 5 mm in a sheet of 2 mm. Models have one half of its rim among their outlines.
  constexpr double radius = 2.75 * mm;
  // The way down through the sheet, as the step on the top plane that looks the same on the paper.
  // Adding it to a place of the near rim gives the place where the far rim is seen.
  const RealPoint down = top.inverted().mapVector(RealPoint(inSpace(0, 0, -2)));
  const RealPoint nearest = down * (radius / length(down)), side = turnedLeft(nearest);
  // Half the angle of the far rim that is seen through the hole. Two equal circles whose middles
  // lie d apart cross at an angle with cosine d / (2 * radius), measured at the middle of either
  // one.
  const double seen = std::acos(length(down) / radius / 2);
  // Where the visible bit of the far rim begins. It lies opposite to the way down, seen from the
  // middle of the far circle, and the arc added below goes through twice the angle to the other
  // crossing.
  const RealPoint farEnd =
      Matrix::rotation(-seen * 180 / std::numbers::pi).mapVector(nearest * -1) + down;
  geometry::Path outlines, edges;
  addArc(outlines, side * -1, {}, std::numbers::pi);
  addArc(outlines, farEnd, down, 2 * seen);
  // The other half of the near rim starts where the first one ended and closes the circle, but as
  // part of another object. The middle has to be found from halves that do not belong together.
  addArc(edges, side, {}, std::numbers::pi);
  edges.moveTo(top.map(at(12, 3)));
  edges.lineTo(top.map(at(12, 0)));
  ASSERT_TRUE(tools::createCurve(program.view(), std::move(outlines)));
  ASSERT_TRUE(tools::createCurve(program.view(), std::move(edges)));

  EXPECT_EQ(measured(cmd::horizontalDimensionTool, top, {{}, at(12, 0), at(6, -8)}), "12");
  // Checks the same for drawing: a line that is begun at the middle of the hole must start there,
  // within 3 units of the document, and not on the far rim beside it.
  ASSERT_TRUE(program.command(cmd::freehandTool));
  hand.click({});
  hand.click(at(15, 15));
  EXPECT_LT(length(RealPoint(hand.nodesOf(hand.objects().size() - 1).front())), 3);
}

// Two bores of 12 mm lie on the side plane, 40 mm apart along the axis. They are measured while
// the flat plane is in use, where the plain distance on the paper would count, yet the answer has
// to be the true 40.
TEST_F(Technical, AShaftIsAsLongFromBoreToBoreAlsoWhileTheUserDrawsFlat) {
  lookWithoutGrid(at(-40, -40), at(80, 60));
  use("Dimetric");
  const Matrix side =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::zy);
  const document::Recipe bore(document::EllipseRecipe{12 * mm, 12 * mm});
  // From the corner of a bore to its middle, 6 mm in both directions of the side plane, as a step
  // on the paper. The same step serves both bores, as they differ only by a shift.
  const RealPoint middle = side.mapVector(RealPoint(at(6, 6)));
  for (const int x : {0, 40}) {
    const Point end = inSpace(x, 0, 0);
    ASSERT_TRUE(tools::create(program.view(),
                              tools::shapeOf(document::PathType::ellipse, bore,
                                             then(side, Matrix::translation(end.x, end.y)))));
  }
  ASSERT_TRUE(program.command(cmd::flatPlane));
  const auto inMiddle = [&](int x) { return rounded(middle + inSpace(x, 0, 0)); };
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {}, {inMiddle(0), inMiddle(40), at(20, 30)}), "40");
}

// The thick piece runs from 0 to 40 mm with a radius of 15, the thin one from 40 to 70 with a
// radius of 10. The length is clicked on the outline, halfway between side and top, and has to
// follow when the thin piece is pulled out.
TEST_F(Technical, AShaftIsAsLongBetweenThePlacesWhereItsPiecesAreSeenToEnd) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  (void)pieceOfShaft(0, 15, 40);
  const document::NodeId thin = pieceOfShaft(40, 10, 30);
  const double aside = std::sqrt(0.5);
  const Point start = inSpace(-15 * aside, 0, 15 * aside),
              end = inSpace(-10 * aside, -70, 10 * aside);
  constexpr struct {
    UINT plane, tool;
    const char *before, *after;
  } measures[] = {{cmd::planeZY, cmd::horizontalDimensionTool, "70", "82"},
                  {cmd::planeXZ, cmd::verticalDimensionTool, "70", "82"},
                  // To the edge that lies 5 mm nearer to the axis.
                  {cmd::planeZY, cmd::slantedDimensionTool, "70.18", "82.15"}};
  // The thin piece moves 12 mm along the axis, so 70 becomes 82. The slanted tool also counts the
  // 5 mm by which the radii differ: the root of 70 * 70 + 5 * 5 is 70.18, and with 82 it is 82.15.
  for (const auto& [plane, tool, before, after] : measures) {
    ASSERT_TRUE(program.command(plane));
    EXPECT_EQ(measured(tool, {}, {start, end, inSpace(-30, -35, 30)}), before);
    const document::NodeId length = program.document().selection().first();
    tools::selectOnly(program.document(), {thin});
    ASSERT_TRUE(LogDistortMove(program.document(), inSpace(0, -12, 0)));
    const document::Version& version = program.document().version();
    EXPECT_EQ(tools::wordsOf(version, *version.find(length)), after);
    // Puts the thin piece back, since the next measure starts from 70 again. The dimension that
    // was made before stays in the drawing.
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

// Here the thin piece comes first, from 0 to 40 mm, and the thick one from 40 to 80. The length
// goes from the thin end to the shoulder at 40. It is the same along the side plane, where the
// tool is the horizontal one, and along the top plane, where it is the vertical one.
TEST_F(Technical, AShaftIsAsLongFromItsThinEndToTheShoulderOfAThickerPieceBeforeThat) {
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  (void)pieceOfShaft(0, 10, 40);
  (void)pieceOfShaft(40, 15, 40);
  for (const auto& [plane, tool] : {std::pair(cmd::planeZY, cmd::horizontalDimensionTool),
                                    {cmd::planeXZ, cmd::verticalDimensionTool}}) {
    ASSERT_TRUE(program.command(plane));
    EXPECT_EQ(measured(tool, {}, {inSpace(10, 0, 0), inSpace(15, -40, 0), inSpace(50, -40, 30)}),
              "40");
  }
}

// A shaft ends at 60 mm and the next piece begins only at 90, with a gear from 20 to 30 on the
// first. Though there is a gap between them, all have one axis, so lengths along it must not take
// in the different radii.
TEST_F(Technical, PiecesOfAShaftThatWasPulledApartHaveOneAxisAlsoOnTheTopPlane) {
  lookWithoutGrid(at(-100, -120), at(100, 60));
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    (void)pieceOfShaft(0, 8, 60);
    // A gear on it.
    (void)pieceOfShaft(20, 20, 10);
    (void)pieceOfShaft(90, 15, 20);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // On the top plane the vertical tool measures along the shaft. A click on the top of a rim, 15
    // or 20 mm above the axis, must count like one on the axis itself: 110 - 60 = 50 in two ways,
    // and 60 - 30 = 30 from the gear.
    for (const auto& [from, to, distance] :
         {std::tuple(inSpace(0, -60, 0), inSpace(0, -110, 0), "50"),
          {inSpace(0, -60, 0), inSpace(0, -110, 15), "50"},
          {inSpace(0, -30, 20), inSpace(0, -60, 0), "30"}})
      EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {from, to, inSpace(-40, -60, 0)}),
                distance);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

/// Out of an axis to where something round is seen to end, on the side of the last way.
static RealPoint towardsSeenEnd(RealPoint axis, RealPoint across, RealPoint side) {
  // A round body is seen to end where its rim runs in line with its axis. For the rim place across
  // * cos + side * sin this holds when the tangent of the angle is cross(side, axis) /
  // cross(across, axis). The three ways are given as they are seen on the paper.
  const double angle = std::atan(cross(side, axis) / cross(across, axis));
  // Two places on the rim fulfil this, opposite to each other. The angle lies between -90 and 90
  // degrees, so a negative one would lead away from the given side, and turning the sign round
  // picks the other place. Callers multiply by the radius, or by minus that for the far side.
  return (across * std::cos(angle) + side * std::sin(angle)) * (angle < 0 ? -1 : 1);
}

/// The rims of both ends of such a bush meet where it is measured.
TEST_F(Technical, AGapInARowIsTrueAlsoBesideABushAsLongAsItsRadius) {
  // Two bushes stand in a row with a gap of 10 mm. The first has a radius equal to its length in
  // one case, and a radius of 12 with a length of 3 in the other. In both the gap must be taken
  // between the facing ends.
  lookWithoutGrid(at(-30, -60), at(70, 40));
  for (const auto& [name, radius, length] :
       {std::tuple("Isometric", 10, 10), {"Dimetric", 12, 3}}) {
    SCOPED_TRACE(name);
    use(name);
    const RealPoint toSide = towardsSeenEnd(inSpace(1, 0, 0), inSpace(0, 0, 1), inSpace(0, 1, 0));
    disc(EDrawingPlane::zy, {}, radius);
    pullUp(inSpace(length, 0, 0));
    disc(EDrawingPlane::zy, inSpace(length + 10, 0, 0), 7);
    pullUp(inSpace(15, 0, 0));
    ASSERT_TRUE(program.command(cmd::planeXY));
    // The clicks go to the outline on the same side, at the end of the first bush and the
    // beginning of the second, with radii of 10 or 12 and 7. The difference of the radii must not
    // enter into the horizontal length.
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {rounded(inSpace(length, 0, 0) + toSide * radius),
                        rounded(inSpace(length + 10, 0, 0) + toSide * 7),
                        rounded(inSpace(length + 5, 0, 0) + toSide * 22)}),
              "10");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// A shaft of 6 mm radius starts at the face of a nut whose bore is equally wide, so their rims
// coincide at 8 mm. A length from there to the end of the shaft must belong to the shaft at both
// ends, as shown by pulling it away from the nut.
TEST_F(Technical, AShaftKeepsItsLengthWhenItIsPulledOffTheNutWhoseBoreIsAsWide) {
  lookWithoutGrid(at(-30, -60), at(70, 40));
  use("Trimetric");
  const document::Version& version = program.document().version();
  boredNut(EDrawingPlane::zy, 10, 6, inSpace(8, 0, 0));
  disc(EDrawingPlane::zy, inSpace(8, 0, 0), 6);
  pullUp(inSpace(12, 0, 0));
  const document::NodeId shaft = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::planeXY));
  const RealPoint toSide = towardsSeenEnd(inSpace(1, 0, 0), inSpace(0, 0, 1), inSpace(0, 1, 0));
  // Begins the length on either side of the shaft, as the sign picks the opposite place of the
  // outline. The shaft spans 8 to 20, so it is 12 mm long. If the start stayed at the bore, the
  // figure would grow to 22 after the move.
  for (const int side : {-6, 6}) {
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {rounded(inSpace(8, 0, 0) + toSide * side), inSpace(20, 0, 0),
                        inSpace(14, -30, 30)}),
              "12");
    const document::NodeId length = program.document().selection().first();
    tools::selectOnly(program.document(), {shaft});
    ASSERT_TRUE(LogDistortMove(program.document(), inSpace(10, 0, 0)));
    EXPECT_EQ(tools::wordsOf(version, *version.find(length)), "12") << side;
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

/// As long as its radius, its foot is seen right above the middle of the lower one.
TEST_F(Technical, AScrewThatIsPulledOutOfItsCoverIsAsFarFromTheNextOneAlsoOnTheTopPlane) {
  lookWithoutGrid(at(-60, -60), at(60, 60));
  const document::Version& version = program.document().version();
  // The cover is 5 mm thick, and on it stand two screws of 3 mm radius and 3 mm length, 26 mm
  // above each other. The lower one is made first, so that the selection holds the upper one after
  // the loop.
  drawFace(cmd::planeZY, {0, -18, -18}, at(36, 36));
  pullUp(inSpace(5, 0, 0));
  for (const int up : {-13, 13}) {
    disc(EDrawingPlane::zy, inSpace(5, -13, up), 3);
    pullUp(inSpace(3, 0, 0));
  }
  const document::NodeId upper = program.document().selection().first();
  const RealPoint toSide = towardsSeenEnd(inSpace(1, 0, 0), inSpace(0, 0, 1), inSpace(0, 1, 0));
  for (const int side : {-3, 3}) {
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // From the foot of the upper screw at 5 mm to the end of the lower one at 8 mm: 3 mm along
    // their axes. The height between them does not show on the top plane.
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {rounded(inSpace(5, -13, 13) + toSide * side), inSpace(8, -13, -13),
                        inSpace(20, -45, 45)}),
              "3");
    const document::NodeId distance = program.document().selection().first();
    tools::selectOnly(program.document(), {upper});
    // The upper screw moves out by 20 mm and its foot comes to 25. The end of the lower one stays
    // at 8, so 17 is due. A foot taken for a place on the lower screw would not have moved at all.
    ASSERT_TRUE(LogDistortMove(program.document(), inSpace(20, 0, 0)));
    EXPECT_EQ(tools::wordsOf(version, *version.find(distance)), "17") << side;
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

/// Twice as long as its radius, its middle is seen on the rim of its far end.
TEST_F(Technical, TheAxisOfAShaftIsAsFarFromTheEdgeOfItsHousingWhenItGetsThicker) {
  lookWithoutGrid(at(-60, -60), at(60, 60));
  use("Cabinet");
  (void)blockByFront({-30, 0, -30}, at(60, 60), 12);
  const document::NodeId shaft = pieceOfShaft(0, 6, 12);
  ASSERT_TRUE(program.command(cmd::planeZY));
  // From the axis at the end of the shaft up to the edge of the housing, 30 mm above. The depth of
  // 12 mm between them runs along the horizontal of the side plane and does not count.
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(0, -12, 0), inSpace(30, 0, 30), inSpace(0, -50, 30)}),
            "30");
  const document::NodeId height = program.document().selection().first();
  tools::selectOnly(program.document(), {shaft});
  program.settle();
  // Both sides are set, so that the end stays a circle, now with a radius of 9 mm. Its axis does
  // not move, and 30 has to remain. Had a place on the old rim been measured, the figure would
  // change with the radius.
  for (const int side : {0, 1}) program.numberField(cmd::objectSize, side).change(18 * mm);
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(height)), "30");
}

/// One of them is seen where the axis of the nut behind the cover runs.
TEST_F(Technical, TheScrewsOfACoverAreAsFarApartAlsoBeforeANutWithABore) {
  lookWithoutGrid(at(-40, -40), at(40, 40));
  boredNut(EDrawingPlane::xy, 10, 6, inSpace(0, -8, 0));
  (void)blockByFront({-18, -13, -18}, at(36, 36), 5);
  for (const int place : {-13, 13}) (void)pieceOfShaft(13, 3, 3, at(place, place));
  ASSERT_TRUE(program.command(cmd::planeXY));
  // From -13 to 13 is 26 mm sideways. The screws differ in height by the same amount, which the
  // horizontal tool has to leave out.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(-13, -16, -13), inSpace(13, -16, 13), inSpace(0, -16, 30)}),
            "26");
}

/// Clicked at their lower edges, where the far end of the second one is seen, too.
TEST_F(Technical, EqualBushesAsLongAsTheirRadiusAreAsFarApartAlsoAboveAFloor) {
  lookWithoutGrid(at(-10, -40), at(40, 10));
  (void)block(at(-40, -40), -25, at(140, 80), 5);
  for (const int left : {0, 19}) {
    disc(EDrawingPlane::zy, inSpace(left, 0, 0), 9);
    pullUp(inSpace(9, 0, 0));
  }
  ASSERT_TRUE(program.command(cmd::planeXY));
  // Clicked at 45 degrees below the axis and before it, about 6.36 mm away from it in both
  // directions.
  const double aside = -9 * std::sqrt(0.5);
  // The first bush spans 0 to 9 and the second one 19 to 28, both 9 mm in radius. The gap is 19 -
  // 9 = 10, though the far rim of the second bush is seen near the clicked place as well.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(9, aside, aside), inSpace(19, aside, aside), inSpace(14, -20, -20)}),
            "10");
}

/// A wheel before its bush, which is as long as its radius and was drawn by its near end, and a
/// washer: they hover above the floor.
TEST_F(Technical, ThePartsOfAnExplodedViewAreMeasuredOnTheirAxisHoweverThickTheyAre) {
  lookWithoutGrid(at(-60, -60), at(80, 60));
  (void)block(inSpace(-20, -40, 0), -35, at(100, 80), 5);
  // Together with what was drawn before.
  const auto becomesOne = [&](UINT command, int out, const std::function<void()>& draw) {
    const document::NodeId first = program.document().selection().first();
    draw();
    tools::selectOnly(program.document(), {first, program.document().selection().first()});
    program.settle();
    ASSERT_TRUE(program.command(command));
    pullUp(inSpace(out, 0, 0));
  };
  // Joining a disc of 4 mm radius by combining makes it a bore in the shape that is selected.
  const auto bore = [&](int right, int out) {
    becomesOne(cmd::combine, out, [&] { disc(EDrawingPlane::zy, inSpace(right, 0, 0), 4); });
  };
  disc(EDrawingPlane::zy, inSpace(-50, 0, 0), 13);
  // Cuts the disc of 13 mm radius off above a height of 5 mm. The flat is then 24 mm wide, as 5,
  // 12 and 13 make a right-angled triangle, which is why its edge is clicked 12 mm before the axis
  // further down.
  becomesOne(cmd::trimBackObjectAtOnce, 10, [&] {
    drawFace(cmd::planeZY, {-50, -20, 5}, at(40, 20));
  });
  drawFace(cmd::planeZY, {-20, -20, -20}, at(40, 40));
  bore(-20, 6);
  disc(EDrawingPlane::zy, {}, 25);
  pullUp(inSpace(20, 0, 0));
  disc(EDrawingPlane::zy, inSpace(34, 0, 0), 9);
  // This bush is drawn by its near end at 34 and pushed back by 9 mm, so it spans 25 to 34. The
  // other parts are drawn by the end from which they are pulled to the right.
  const effects::Extrusion pushedBack{.type = effects::Extrusion::Type::parallelBack,
                                      .point = inSpace(-9, 0, 0)};
  ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(pushedBack)));
  disc(EDrawingPlane::zy, inSpace(50, 0, 0), 12);
  pullUp(inSpace(2, 0, 0));
  nut(EDrawingPlane::zy, inSpace(62, 0, 0), 8);
  bore(62, 8);
  const double aside = std::sqrt(0.5);
  // A place on the rim halfway between front and top. A negative radius gives the one opposite to
  // it, below and behind the axis.
  const auto edge = [&](double right, double radius) {
    return inSpace(right, radius * aside, radius * aside);
  };
  struct Case {
    const char* what;
    UINT plane, tool;
    Point from, to;
    const char* length;
  };
  // Along the axis the ends lie as follows: the shaft with its flat ends at -40, the flange at
  // -14, the wheel at 20, the bush at 34, the washer at 52 and the nut at 70. The lengths are
  // differences of these, such as 52 - 20 = 32. The last case is a diameter, 2 * 9.
  for (const Case& each : {
           Case{"wheel to washer", cmd::planeXZ, cmd::horizontalDimensionTool, inSpace(20, 0, 0),
                inSpace(52, 0, 0), "32"},
           {"flat of a shaft to the flange", cmd::planeXY, cmd::horizontalDimensionTool,
            inSpace(-40, -12, 5), inSpace(-14, -20, 20), "26"},
           {"flange to washer", cmd::planeXY, cmd::horizontalDimensionTool, inSpace(-14, -20, 20),
            inSpace(52, 0, 0), "66"},
           {"washer to nut", cmd::planeXZ, cmd::horizontalDimensionTool, inSpace(52, 0, 0),
            inSpace(70, 0, 0), "18"},
           {"wheel to bush", cmd::planeXY, cmd::horizontalDimensionTool, inSpace(20, 0, 0),
            inSpace(34, 0, 0), "14"},
           {"far end of the bush", cmd::planeXY, cmd::horizontalDimensionTool, edge(25, 9),
            edge(52, 12), "27"},
           {"far end of the bush, on top", cmd::planeXZ, cmd::horizontalDimensionTool, edge(25, 9),
            edge(52, 12), "27"},
           {"top of the bush", cmd::planeXZ, cmd::horizontalDimensionTool, inSpace(34, 0, 9),
            inSpace(52, 0, 12), "18"},
           {"across the bush", cmd::planeXY, cmd::slantedDimensionTool, edge(25, 9), edge(25, -9),
            "18"},
       }) {
    ASSERT_TRUE(program.command(each.plane));
    EXPECT_EQ(measured(each.tool, {}, {each.from, each.to, inSpace(30, -40, 30)}), each.length)
        << each.what;
  }
}

// The two pieces are clicked on different sides, one below the axis and one before it. The figure
// must be right, and the dimension has to stand near the shaft rather than far away from it.
TEST_F(Technical, ALengthAlongAShaftStandsBesideThatWhereverTheRimsOfItsPiecesAreClicked) {
  const document::Version& version = program.document().version();
  lookWithoutGrid(at(-60, -110), at(130, 60));
  for (const auto& [right, radius, length] : {std::tuple(0, 18, 10), {65, 16, 4}}) {
    disc(EDrawingPlane::zy, inSpace(right, 0, 0), radius);
    pullUp(inSpace(length, 0, 0));
  }
  ASSERT_TRUE(program.command(cmd::planeXY));
  // Along the axis it is 65 - 10 = 55 mm. The slanted tool gives the straight way through space
  // between the clicked rims: the root of 55 * 55 + 18 * 18 + 16 * 16, about 60.04.
  for (const auto& [tool, figure] :
       {std::pair(cmd::horizontalDimensionTool, "55"), {cmd::slantedDimensionTool, "60.04"}}) {
    // Below the axis and before it.
    EXPECT_EQ(measured(tool, {}, {inSpace(10, 0, -18), inSpace(65, -16, 0), inSpace(40, 0, -40)}),
              figure);
    // The box holds the whole dimension with its lines and words. At 80 mm it leaves some room
    // around a length of 55 to 60, but none for lines that lead off to a distant place.
    const Rect seen = version.box(*version.find(program.document().selection().first()));
    EXPECT_LT(std::max(seen.width(), seen.height()), 80 * mm) << figure;
  }
}

/// Its bore is seen to end in line with that.
TEST_F(Technical, AFlangeIsMeasuredFromTheFrontOfItsRimAlsoInLineWithItsBore) {
  // A flange with a radius of 15 and a bore of 5 is 10 mm thick, and a smaller disc stands from 20
  // to 25. In this projection the outline of the bore is seen in line with the clicked place on
  // the rim.
  use("Cabinet");
  lookWithoutGrid(at(-20, -50), at(60, 40));
  disc(EDrawingPlane::zy, {}, 15);
  const document::NodeId outline = program.document().selection().first();
  disc(EDrawingPlane::zy, {}, 5);
  tools::selectOnly(program.document(), {outline, program.document().selection().first()});
  program.settle();
  ASSERT_TRUE(program.command(cmd::combine));
  pullUp(inSpace(10, 0, 0));
  disc(EDrawingPlane::zy, inSpace(20, 0, 0), 10);
  pullUp(inSpace(5, 0, 0));
  ASSERT_TRUE(program.command(cmd::planeXY));
  // From the front of the rim at 10 to the end of the disc at 25 is 15. Had the start been taken
  // at the other end of the flange, at 0, the figure would read 25.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(10, -15, 0), inSpace(25, 0, 0), inSpace(15, 0, -30)}),
            "15");
}

// Looks at where the ends of the dimension were put, not just at the figure. On a shaft both ends
// must lie on its front side, even if one was clicked on top, and on a rounded plate the start has
// to stay on the outline that was clicked.
TEST_F(Technical, ALengthBeginsOnOneSideOfAShaftAndOnTheOutlineOfARoundedPlate) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -110), at(130, 80));
  // Gives back the two ends as the dimension itself stores them. The third click is the same for
  // every call, as the figure is not looked at here.
  const auto endsOf = [&](UINT tool, Point from, Point to) {
    (void)measured(tool, {}, {from, to, inSpace(40, -60, -20)});
    const auto* const drawn =
        tools::dimensionOf(*document.version().find(document.selection().first()));
    return std::array{RealPoint(drawn->start), RealPoint(drawn->end)};
  };
  for (const char* name : {"Cabinet", "Isometric"}) {
    use(name);
    for (const auto& [right, radius, length] : {std::tuple(0, 15, 10), {10, 8, 60}}) {
      disc(EDrawingPlane::zy, inSpace(right, 0, 0), radius);
      pullUp(inSpace(length, 0, 0));
    }
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // From its front or its top to the top of its end.
    for (const Point from : {inSpace(10, -15, 0), inSpace(10, 0, 15)}) {
      const auto ends = endsOf(cmd::horizontalDimensionTool, from, inSpace(70, 0, 8));
      EXPECT_TRUE(document::isSamePlace(ends[0], RealPoint(inSpace(10, -15, 0)))) << name;
      EXPECT_TRUE(document::isSamePlace(ends[1], RealPoint(inSpace(70, -8, 0)))) << name;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }

  document::RectangleRecipe plate{60 * mm, 40 * mm};
  plate.corners.fill(10 * mm);
  // Stacks two rounded plates: the lower one from 0 to 5 mm, the upper one from 5 to 15.
  for (const int up : {0, 5}) {
    const Point corner = inSpace(0, 0, up);
    (void)filled(document::PathType::rectangle, document::Recipe(plate),
                 then(document.version().data().drawingProfile.matrixOf(EDrawingPlane::xz),
                      Matrix::translation(corner.x, corner.y)));
    pullUp(inSpace(0, 0, 5 + up));
  }
  ASSERT_TRUE(program.command(cmd::planeXY));
  // With corners of 10 mm on a width of 60, the front edge ends at 50, where the arc begins. The
  // measured height must start exactly there and not at the missing corner at 60.
  const Point foot = inSpace(50, 0, 0);
  const auto up = endsOf(cmd::verticalDimensionTool, foot, inSpace(60, 10, 15));
  EXPECT_TRUE(document::isSamePlace(up[0], RealPoint(foot)));
}

/// There it is seen in line with the depth.
TEST_F(Technical, AWasherIsAsFarFromABoltAsItIsAlsoAsFarAsItsRadius) {
  // A bolt ends at 8 mm and a washer of 10 mm radius begins at 18, so the gap is as large as that
  // radius. The equal lengths can make places of the two fall together on the paper, depending on
  // the projection, hence three of them are tried.
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"}) {
    use(name);
    lookWithoutGrid(at(-40, -50), at(60, 40));
    for (const auto& [right, radius, length] : {std::tuple(0, 9, 8), {18, 10, 2}}) {
      disc(EDrawingPlane::zy, inSpace(right, 0, 0), radius);
      pullUp(inSpace(length, 0, 0));
    }
    ASSERT_TRUE(program.command(cmd::planeXY));
    // The washer is clicked at the top of its rim and the bolt in the middle of its end. The 10 mm
    // of height between these must not show in the horizontal length.
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                       {inSpace(8, 0, 0), inSpace(18, 0, 10), inSpace(13, 0, -25)}),
              "10")
        << name;
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

/// Its line is seen to end at their outlines.
TEST_F(Technical, AShaftIsMeasuredToTheBoredGearThatCoversTheRestOfIt) {
  lookWithoutGrid(at(-70, -70), at(70, 70));
  // The outline of the shaft lies halfway between front and top, 3.54 mm from the axis in both
  // directions for a radius of 5. With a minus sign it is the line opposite to that.
  const double edge = 5 * std::sqrt(0.5);
  // At 40 mm the shaft ends where the gear begins, at 80 it goes through the bore and comes out on
  // the other side of the gear, which is 20 mm thick. What is seen before the gear is the same, so
  // the length must be the same.
  for (const int length : {40, 80}) {
    disc(EDrawingPlane::zy, {}, 5);
    pullUp(inSpace(length, 0, 0));
    disc(EDrawingPlane::zy, inSpace(40, 0, 0), 12);
    const document::NodeId gear = program.document().selection().first();
    disc(EDrawingPlane::zy, inSpace(40, 0, 0), 5);
    tools::selectOnly(program.document(), {gear, program.document().selection().first()});
    program.settle();
    ASSERT_TRUE(program.command(cmd::combine));
    pullUp(inSpace(20, 0, 0));
    for (const UINT plane : {cmd::planeXY, cmd::planeXZ})
      for (const UINT tool : {cmd::horizontalDimensionTool, cmd::slantedDimensionTool})
        for (const double side : {edge, -edge}) {
          ASSERT_TRUE(program.command(plane));
          // The second click goes to 32.29 mm along the line of the shaft, where the gear covers
          // the rest. The line goes on behind the gear up to its face, and the length has to be
          // the full 40.
          EXPECT_EQ(measured(tool, {},
                             {inSpace(0, side, side), inSpace(32.29, side, side),
                              inSpace(16, 5 * side, 5 * side)}),
                    "40")
              << length;
        }
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// A rod is clicked on the lines where it is seen to end, which in these projections are neither
// its top nor its side. Heights must come out as if taken on the upright plane through the axis,
// and follow when the rod gets thicker.
TEST_F(Technical, ARodIsMeasuredFromWhereItIsSeenToEndAsOnThePlaneThatHoldsItsAxis) {
  const document::Version& version = program.document().version();
  lookWithoutGrid(at(-70, -80), at(90, 80));
  struct Case {
    UINT tool;
    Point from, to;
    const char *before, *after;
  };
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    const document::NodeId rod = pieceOfShaft(0, 9, 60);
    // Of its housing.
    drawFace(cmd::planeZY, {0, -40, 15}, at(40, 8));
    const Point corner = inSpace(0, -40, 15);
    const RealPoint up = towardsSeenEnd(inSpace(0, 1, 0), inSpace(1, 0, 0), inSpace(0, 0, 1));
    // A place on the seen outline, so many millimetres out along the rod. A negative radius stands
    // for the lower line.
    const auto seen = [&](double out, double radius) {
      return rounded(inSpace(0, -out, 0) + up * radius);
    };
    std::map<document::NodeId, const char*> figures;
    for (const auto& [tool, from, to, before, after] :
         {Case{cmd::verticalDimensionTool, seen(50, 9), seen(50, -9), "18", "24"},
          {cmd::slantedDimensionTool, seen(50, 9), seen(48, -9), "18", "24"},
          {cmd::verticalDimensionTool, corner, seen(50, 9), "6", "3"},
          {cmd::horizontalDimensionTool, corner, seen(60, 9), "20", "20"}}) {
      EXPECT_EQ(measured(tool, {}, {from, to, inSpace(0, -70, 30)}), before);
      // Keeps what the figure has to be after the change, by the dimension that was just made, so
      // that all four can be checked after one single change of the rod.
      figures[program.document().selection().first()] = after;
    }
    tools::selectOnly(program.document(), {rod});
    program.settle();
    for (const int side : {0, 1}) program.numberField(cmd::objectSize, side).change(24 * mm);
    for (const auto& [dimension, after] : figures)
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), after);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// The side of a tank has no edge, just a line where it is seen to end, and that line is not the
// place farthest to the right. A distance to it must still be taken to the farthest place, as one
// would measure the real tank.
TEST_F(Technical, ATankIsAsFarFromTheEdgeOfItsFloorAsItStandsWhereverItsSideIsClicked) {
  lookWithoutGrid(at(-60, -100), at(200, 130));
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    block({}, -3, at(140, 60), 3);
    // The tank is 40 mm wide and starts at (20, 10), so its middle stands at (40, 30) and its
    // sides reach from 20 to 60.
    const Point corner = inSpace(20, 10, 0);
    (void)filled(
        document::PathType::ellipse, document::Recipe(document::EllipseRecipe{40 * mm, 40 * mm}),
        then(program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz),
             Matrix::translation(corner.x, corner.y)));
    pullUp(inSpace(0, 0, 50));
    ASSERT_TRUE(program.command(cmd::planeXZ));
    const RealPoint right = towardsSeenEnd(inSpace(0, 0, 1), inSpace(0, 1, 0), inSpace(1, 0, 0));
    // From the edge of the floor at 140 it is 140 - 60 = 80 to the near side and 140 - 20 = 120 to
    // the far one. The height of the click, halfway up or at the upper rim, must make no
    // difference.
    for (const int height : {25, 50})
      for (const auto& [radius, distance] : {std::pair(20, "80"), {-20, "120"}})
        EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                           {inSpace(140, 0, 0), rounded(inSpace(40, 30, height) + right * radius),
                            inSpace(100, -20, 0)}),
                  distance);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// Three columns of 8 mm radius stand at the corners of a right angle, 50 mm apart along either
// leg. Measured from outline to outline the slanted tool has to give the distance in the direction
// in which they stand.
TEST_F(Technical, ColumnsAreAsFarApartAsTheyStandFromOneOfTheirSidesToTheOther) {
  lookWithoutGrid(at(-100, -120), at(220, 160));
  for (const char* name : {"Isometric", "Dimetric"}) {
    SCOPED_TRACE(name);
    use(name);
    block(at(-20, -60), -3, at(140, 140), 3);
    column({20, 50, 0}, 8, 45);
    column({20, 0, 0}, 8, 60);
    column({70, 0, 0}, 8, 40);
    const RealPoint right = towardsSeenEnd(inSpace(0, 0, 1), inSpace(0, 1, 0), inSpace(1, 0, 0));
    // The second column is clicked on its left outline each time. The sign of the side says
    // whether the first one is clicked on the right or on the left.
    const auto distance = [&](Point from, int side, Point to) {
      return measured(cmd::slantedDimensionTool, {},
                      {rounded(from + right * side), rounded(to - right * 8), inSpace(50, -50, 0)});
    };
    ASSERT_TRUE(program.command(cmd::planeXY));
    // From the right side of one to the left side of the other it is 50 - 2 * 8 = 34. From left
    // side to left side the radii cancel out and 50 is left, the distance of the axes.
    EXPECT_EQ(distance(inSpace(20, 0, 20), 8, inSpace(70, 0, 20)), "34");
    EXPECT_EQ(distance(inSpace(20, 0, 20), -8, inSpace(70, 0, 20)), "50");
    ASSERT_TRUE(program.command(cmd::planeXZ));
    EXPECT_EQ(distance(inSpace(20, 0, 0), -8, inSpace(20, 50, 0)), "50");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// The second column stands 50 mm away to the right, at the back, or in between with 30 and 40 mm.
// The gap has to be 50 - 16 = 34 in each direction, even though the outlines that are clicked do
// not face each other along the line between the axes.
TEST_F(Technical, TheGapBetweenColumnsIsTrueOnTheTopPlaneWhereverTheirSidesAreClicked) {
  lookWithoutGrid(at(-100, -120), at(220, 160));
  for (const char* name : {"Isometric", "Cabinet"})
    for (const Point way : {at(50, 0), at(30, 40), at(0, 50)}) {
      SCOPED_TRACE(testing::Message() << name << " " << way.x / mm);
      use(name);
      // The way is in units of the document, while the helpers that follow take millimetres, so it
      // is divided again.
      const double right = way.x / double(mm), back = way.y / double(mm);
      column({right, back, 0}, 8, 40);
      column({0, 0, 0}, 8, 60);
      const RealPoint side = towardsSeenEnd(inSpace(0, 0, 1), inSpace(0, 1, 0), inSpace(1, 0, 0));
      ASSERT_TRUE(program.command(cmd::planeXZ));
      // The clicks are at heights of 20 and 35 mm. On the top plane this difference has to drop
      // out.
      EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                         {rounded(inSpace(0, 0, 20) + side * 8),
                          rounded(inSpace(right, back, 35) - side * 8), inSpace(50, -50, 0)}),
                "34");
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
    }
}

// The holes have a radius of 15 and lie in blocks of different heights. Their middles are 45 mm
// apart sideways and 60 in depth, which makes 75 in all, so the gap between the rims is 75 - 30 =
// 45.
TEST_F(Technical, TheGapBetweenHolesInTwoTopsIsTrueHoweverHighTheseAre) {
  lookWithoutGrid(at(-50, -60), at(160, 130));
  for (const char* name : {"Isometric", "Cabinet"})
    for (const int height : {10, 30}) {
      SCOPED_TRACE(testing::Message() << name << " " << height);
      use(name);
      (void)block(at(45, 60), 0, at(40, 40), 20);
      disc(EDrawingPlane::xz, inSpace(65, 80, 20), 15);
      (void)block({}, 0, at(40, 40), height);
      disc(EDrawingPlane::xz, inSpace(20, 20, height), 15);
      ASSERT_TRUE(program.command(cmd::planeXZ));
      // The clicked places face each other. Along the line between the middles a radius of 15 is a
      // step of 9 mm sideways and 12 in depth, so (20, 20) leads to (29, 32) and (65, 80) back to
      // (56, 68).
      EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                         {inSpace(29, 32, height), inSpace(56, 68, 20), inSpace(30, -30, 0)}),
                "45");
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
    }
}

// A bracket is drawn as a flat face that begins just where the tank is seen to end. Its own
// corners have to count here. If the start were moved to the farthest side of the tank, as for
// lengths to the tank itself, its 30 mm would come out wrong.
TEST_F(Technical, ABracketIsAsLongAsItIsDrawnFromWhereItsTankIsSeenToEnd) {
  lookWithoutGrid(at(-60, -60), at(80, 80));
  const Matrix ground =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  (void)filled(document::PathType::ellipse,
               document::Recipe(document::EllipseRecipe{40 * mm, 40 * mm}), ground);
  pullUp(inSpace(0, 0, 60));
  ASSERT_TRUE(program.command(cmd::planeXY));
  const RealPoint right = towardsSeenEnd(inSpace(0, 0, 1), inSpace(0, 1, 0), inSpace(1, 0, 0));
  // A place on the right outline of the tank at half its height. The tank has its middle at (20,
  // 20) and a radius of 20.
  const Point corner = rounded(inSpace(20, 20, 30) + right * 20);
  const Matrix front = then(program.view().drawingPlane(), Matrix::translation(corner.x, corner.y));
  (void)filled(document::PathType::rectangle,
               document::Recipe(document::RectangleRecipe{30 * mm, 10 * mm}), front);
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, front, {at(0, 0), at(30, 0), at(15, -10)}),
            "30");
  EXPECT_EQ(measured(cmd::slantedDimensionTool, front, {at(0, 0), at(0, 10), at(40, 5)}), "10");
}

// Two holes of different size in a flat plate have their middles on a diagonal, at (10, 10) and
// (30, 30). On the paper this may look like the two ends of a shaft that runs into the depth, but
// the slanted length must be the one on the plate.
TEST_F(Technical, HolesOnADiagonalOfTheirPlateAreNoEndsOfAShaft) {
  lookWithoutGrid(at(-40, -40), at(60, 60));
  drawFace(cmd::planeXY, {0, 0, 0}, at(45, 45));
  const Matrix front = program.view().drawingPlane();
  for (const auto& [corner, size] : {std::pair(at(5, 5), 10), {at(20, 20), 20}})
    (void)filled(document::PathType::ellipse,
                 document::Recipe(document::EllipseRecipe{size * mm, size * mm}),
                 then(Matrix::translation(corner.x, corner.y), front));
  for (const UINT plane : {cmd::planeXY, cmd::planeXZ, cmd::planeZY}) {
    ASSERT_TRUE(program.command(plane));
    // 20 mm to the right and 5 mm up.
    EXPECT_EQ(measured(cmd::slantedDimensionTool, front, {at(10, 15), at(30, 20), at(10, 40)}),
              "20.62")
        << plane;
  }
}

// A boss of 10 mm height stands on the plate, and its screw hovers 30 mm above it, from 40 to 55.
// Nothing joins the two but their common axis, and behind the screw the plate is seen.
TEST_F(Technical, AScrewThatHoversAboveItsBossIsMeasuredThereAlsoSeenOverThePlateBehind) {
  lookWithoutGrid(at(-40, -40), at(140, 140));
  block(at(0, 0), -5, at(80, 80), 5);
  column({60, 20, 0}, 10, 10);
  column({60, 20, 40}, 6, 15);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // From the upper rim of the boss to the top of the screw: 55 - 10 = 45. Were the screw taken to
  // stand somewhere on the plate behind it, its height would be another one.
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(50, 20, 10), inSpace(66, 20, 55), inSpace(95, 0, 40)}),
            "45");
}

// Both screws stand on the plate, one behind the other as the plate is seen. The rear one could be
// mistaken for a part that hovers above the front one, and would then get a wrong height.
TEST_F(Technical, ScrewsOnADiagonalOfTheirPlateDontHoverAboveEachOther) {
  lookWithoutGrid(at(-40, -40), at(140, 140));
  block(at(0, 0), -5, at(80, 80), 5);
  column({35, 45, 0}, 6, 15);
  column({55, 25, 0}, 6, 15);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // From the foot of the front screw to the top of the rear one. Both start on the plate at 0 and
  // are 15 mm high, so 15 is due although they are 20 mm apart in depth.
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(61, 25, 0), inSpace(35, 45, 15), inSpace(95, 0, 40)}),
            "15");
}

// The tank is 30 mm high and the post 70, so the post is 40 mm higher. The two stand so that the
// sum of their places, 60 + 60 and 105 + 15, is the same, which makes the post appear in line with
// the axis of the tank in isometry.
TEST_F(Technical, APostIsAsMuchHigherThanTheTankBehindItAlsoSeenInLineWithTheAxisOfThat) {
  lookWithoutGrid(at(-100, -140), at(140, 60));
  block({}, -10, at(120, 120), 10);
  const Matrix ground =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  // On a diagonal of their plate.
  for (const auto& [radius, right, back, height] : {std::tuple(30, 60, 60, 30), {5, 105, 15, 70}}) {
    const Point corner = inSpace(right - radius, back - radius, 0);
    (void)filled(document::PathType::ellipse,
                 document::Recipe(document::EllipseRecipe{2 * radius * mm, 2 * radius * mm}),
                 then(ground, Matrix::translation(corner.x, corner.y)));
    pullUp(inSpace(0, 0, height));
  }
  ASSERT_TRUE(program.command(cmd::planeXY));
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(105, 15, 70), inSpace(90, 60, 30), inSpace(140, 15, 50)}),
            "40");
}

// A neck of 20 mm radius stands on a flange of 50, with two bolts around it. The bolts are 38 mm
// and about 37.7 mm from its axis, so some 13 mm are left between them and the neck, although they
// may touch on the paper.
TEST_F(Technical, ANeckStandsOnItsFlangeBesideABoltThatItOnlyComesNearTo) {
  lookWithoutGrid(at(-80, -80), at(80, 80));
  column({0, 0, 0}, 50, 12);
  column({38, 0, 12}, 5, 8);
  column({20, -32, 12}, 5, 8);
  column({0, 0, 12}, 20, 40);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // From the axis of the neck to that of the first bolt. The clicks go to the tops, at 52 and at
  // 20 mm, so the neck has to be known to stand at the middle of the flange and not where its top
  // is seen.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(0, 0, 52), inSpace(38, 0, 20), inSpace(20, 60, 12)}),
            "38");
}

// A high hub hides a bolt that stands behind it, and the middle of the hidden bolt may be seen
// near the middle of the hub. The length from the corner of the plate must go to the hub at 60,
// not to the bolt at 20.
TEST_F(Technical, AHubIsMeasuredToItsMiddleAlsoWhereThatHidesTheMiddleOfABolt) {
  lookWithoutGrid(at(-60, -100), at(160, 120));
  block(at(0, 0), 0, at(120, 120), 10);
  column({20, 100, 10}, 5, 6);
  column({60, 60, 10}, 25, 40);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(0, 0, 10), inSpace(60, 60, 50), inSpace(30, -40, 10)}),
            "60");
}

// The radii of neighbouring gears, 32 and 22 or 22 and 42, add up to more than the 50 and 60 mm
// between their axes. As their circles overlap, one might be taken to lie on top of the other, but
// all three sit on the plate.
TEST_F(Technical, GearsOfWhichTheCirclesOverlapLieSideBySideOnTheirPlateAlsoMirrored) {
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-60, -160), at(240, 160));
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    blockByFront({0, 0, 0}, at(220, 120), 8);
    for (const auto& [middle, radius] : {std::pair(50, 32), {100, 22}, {160, 42}})
      pieceOfShaft(0, radius, 10, at(middle, 60));
    std::map<document::NodeId, const char*> figures;
    // One length goes from axis to axis, 100 - 50, the other from the right edge of the plate at
    // 220 to the last gear at 160. Each dimension is kept with its figure for the check after
    // mirroring.
    for (const auto& [from, to, distance] :
         {std::tuple(inSpace(50, -10, 60), 100, "50"), {inSpace(220, 0, 120), 160, "60"}}) {
      ASSERT_TRUE(program.command(cmd::planeXY));
      EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                         {from, inSpace(to, -10, 60), inSpace(110, 0, 140)}),
                distance);
      figures[document.selection().first()] = distance;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::mirrorLeftToRight));
    for (const auto& [figure, distance] : figures) EXPECT_EQ(figureOf(figure), distance);
    ASSERT_TRUE(LogObjectDelete(document));
  }
}

// The shaft ends at 25 mm, while the wheel spans 22 to 30 and so sticks out beyond it by 5 mm. It
// has the axis of the shaft, at the height 0.
TEST_F(Technical, AWheelLiesOnItsShaftWhereItIsSeenThereAlsoBeyondTheEndOfThat) {
  lookWithoutGrid(at(-60, -100), at(160, 120));
  block(at(-40, -30), -35, at(120, 110), 10);
  block(at(-25, 0), -25, at(50, 50), 50);
  pieceOfShaft(0, 4, 25);
  pieceOfShaft(22, 12, 8);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The edge of the base lies at -35, so the middle of the wheel is 35 mm above it. The wheel also
  // hovers over the base, and taken as standing there it would have another height.
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(80, -30, -35), inSpace(0, -30, 0), inSpace(110, 0, -20)}),
            "35");
}

// A roller of 20 mm radius lies on a base whose upper side is at -20. Its far end is at a depth of
// 0 in both rounds, and the base reaches 40 mm forwards. So the distance must be 40 whether the
// roller was drawn by its near or by its far end.
TEST_F(Technical, ARollerIsAsFarFromTheEdgeOfItsBaseAtItsFarEndWhicheverItWasDrawnBy) {
  lookWithoutGrid(at(-80, -90), at(80, 60));
  const double aside = 20 * std::sqrt(0.5);
  for (const char* name : {"Isometric", "Cabinet"})
    for (const bool byNearEnd : {true, false}) {
      SCOPED_TRACE(testing::Message() << name << byNearEnd);
      use(name);
      (void)block(at(-30, -40), -28, at(80, 60), 8);
      if (byNearEnd) {
        // Drawn 25 mm before the origin and pushed back by the same amount, the roller ends at 0.
        // The other way starts at 0 and comes 20 mm forwards.
        disc(EDrawingPlane::xy, inSpace(0, -25, 0), 20);
        const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                      .point = inSpace(0, 25, 0)};
        ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
      } else {
        // As long as its radius, it has places at one end that isometry shows at the other one.
        (void)pieceOfShaft(0, 20, 20);
      }
      ASSERT_TRUE(program.command(cmd::planeZY));
      // The far end is clicked on its rim at the lower right, at 45 degrees. On the side plane its
      // place to the right does not count, only the 40 mm of depth between it and the front edge
      // of the base.
      EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                         {inSpace(50, -40, -28), inSpace(aside, 0, -aside), inSpace(50, -20, -50)}),
                "40");
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
    }
}

/// From the line where its flange is seen to end.
TEST_F(Technical, ATurnedPartIsAsHighAsItStandsAlsoDrawnByTheTopsOfItsPieces) {
  lookWithoutGrid(at(-60, -60), at(90, 80));
  // The flange spans 0 to 10 and the neck 10 to 40. Both are drawn by their tops and pushed down,
  // so the drawn circles lie at 10 and 40, and the foot at 0 is just the far end of a body.
  for (const auto& [radius, top, height] : {std::tuple(35, 10, 10), {15, 40, 30}}) {
    disc(EDrawingPlane::xz, inSpace(0, 0, top), radius);
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = inSpace(0, 0, -height)};
    ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
  }
  ASSERT_TRUE(program.command(cmd::planeXY));
  const double aside = std::sqrt(0.5);
  // The foot of the flange is clicked at 45 degrees on its rim of 35 mm, the top of the neck
  // likewise on its rim of 15. The full height is 40, and the different depths of the two places
  // must not change it.
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(35 * aside, 35 * aside, 0), inSpace(15 * aside, 15 * aside, 40),
                      inSpace(70, 0, 20)}),
            "40");
}

// The shaft has thin ends of 10 mm radius and a middle of 15 that rests on the plate, whose upper
// side is at -15. The thin ends hover 5 mm above the plate. Their height follows from the axis
// they share with the middle, not from the plate below.
TEST_F(Technical, TheThinEndsOfAShaftLieOnItsAxisAlsoOnAPlateWhicheverPieceWasDrawnFirst) {
  lookWithoutGrid(at(-100, -110), at(100, 60));
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    (void)block(at(-40, -100), -23, at(100, 120), 8);
    (void)pieceOfShaft(0, 10, 30);
    (void)pieceOfShaft(30, 15, 20);
    (void)pieceOfShaft(50, 10, 30);
    // A small hole on top of the thin piece, 10 mm above the axis.
    disc(EDrawingPlane::xz, inSpace(0, -15, 10), 3);
    const Point corner = inSpace(60, -100, -15), hole = inSpace(0, -15, 10),
                end = inSpace(0, -80, 0);
    ASSERT_TRUE(program.command(cmd::planeXY));
    // The edge of the plate lies 15 mm below the axis, so the middle of the end is 15 above it and
    // the hole 15 + 10 = 25. On the top plane the same hole is 100 - 15 = 85 mm from the front
    // edge.
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {corner, end, inSpace(80, -80, 0)}), "15");
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {corner, hole, inSpace(90, -80, 0)}), "25");
    ASSERT_TRUE(program.command(cmd::planeXZ));
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {corner, hole, inSpace(80, -60, -15)}),
              "85");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, TheFlangesOfAPipeAreAsHighAsThatLiesOnItsSaddles) {
  lookWithoutGrid(at(-40, -100), at(190, 80));
  // Draws a cylinder by its right end and pushes it back to the left, so the number for its end is
  // where it stops, not where it begins. The axis is the same for all three.
  const auto cylinder = [&](double end, int radius, double length) {
    disc(EDrawingPlane::zy, inSpace(end, 30, 30), radius);
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = inSpace(-length, 0, 0)};
    ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
  };
  (void)block(at(-20, -10), -8, at(180, 80), 8);
  // The saddles are 15 mm high. The pipe has its axis at 30 and a radius of 15, so it just lies on
  // them. The flanges with 25 reach down to 5 and touch neither saddles nor base.
  for (const int saddle : {20, 90}) (void)block(at(saddle, 10), 0, at(10, 40), 15);
  cylinder(0, 25, 6);
  cylinder(120, 15, 120);
  cylinder(126, 25, 6);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The top of a flange is 30 + 25 = 55 above the base. Its front, at the depth 30 - 25 = 5, is
  // level with the axis and thus 25 below the top of the other flange.
  for (const auto& [from, to, height] : {std::tuple(inSpace(160, -10, 0), inSpace(0, 30, 55), "55"),
                                         {inSpace(126, 30, 55), inSpace(0, 5, 30), "25"}})
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {}, {from, to, inSpace(190, -10, 30)}), height);
}

/// The end of the shaft is clicked in its middle, and the keyway lies above that.
TEST_F(Technical, AKeywayIsAsFarFromTheEndOfItsShaftAlsoMeasuredOnTheTopPlane) {
  lookWithoutGrid(at(-100, -110), at(80, 60));
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    (void)pieceOfShaft(0, 15, 80);
    // The keyway is a flat face that touches the shaft along its top, 15 mm above the axis. It is
    // 25 mm long and spans the depths from 30 to 55.
    drawFace(cmd::planeXZ, {-4, -55, 15}, at(8, 25));
    // From the front of the keyway at 55 to the end of the shaft at 80. The end is clicked at the
    // height of the axis and the keyway 15 mm higher, which must not matter on the top plane.
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(-4, -55, 15), inSpace(0, -80, 0), inSpace(-40, -70, 15)}),
              "25");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// A clamp is drawn as a block around a pole and touches neither the base nor the top of the pole.
// Its lower edge is at 120, and measured from the foot of the base, at 0, just that height must
// come out.
TEST_F(Technical, AClampIsAsHighAsItIsSeenOnThePoleOfItsStand) {
  lookWithoutGrid(at(-60, -100), at(160, 180));
  for (const char* name : {"Isometric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    block(at(0, 0), 0, at(80, 60), 8);
    column({20, 30, 8}, 4, 150);
    blockByFront({10, 20, 120}, at(20, 14), 20);
    ASSERT_TRUE(program.command(cmd::planeXY));
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(0, 0, 0), inSpace(10, 20, 120), inSpace(-20, 0, 60)}),
              "120");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

TEST_F(Technical, ACylinderIsMeasuredOnItsCutFacesWhereverThePistonLiesInIt) {
  lookWithoutGrid(at(-60, -130), at(170, 80));
  for (const char* name : {"Isometric", "Dimetric"}) {
    SCOPED_TRACE(name);
    use(name);
    // The cylinder spans 0 to 120 with radii of 30 and 20, the piston 40 to 60 with 20 and 5. The
    // outer radius of the piston is the bore of the cylinder, so their outlines run into each
    // other.
    halfTube(0, 120, 30, 20);
    halfTube(40, 60, 20, 5);
    const Matrix front =
        program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
    // The faces of the cut, as rectangles on the front plane through the axis: two walls of 10 mm
    // for the cylinder, and two of 15 for the piston. The lengths below go between corners of
    // these.
    for (const auto& [corner, size] : {std::pair(at(0, 20), at(120, 10)),
                                       {at(0, -30), at(120, 10)},
                                       {at(40, 5), at(20, 15)},
                                       {at(40, -20), at(20, 15)}})
      (void)filled(document::PathType::rectangle,
                   document::Recipe(document::RectangleRecipe{size.x, size.y}),
                   then(Matrix::translation(corner.x, corner.y), front));
    ASSERT_TRUE(program.command(cmd::planeXY));
    // From the top of the upper wall to the top of the lower one: 30 + 20 = 50. Sideways it is 40
    // from the end of the cylinder to the piston, and 120 - 60 = 60 from the piston to the other
    // end.
    EXPECT_EQ(measured(cmd::verticalDimensionTool, front, {at(0, 30), at(0, -20), at(-20, 0)}),
              "50");
    EXPECT_EQ(measured(cmd::horizontalDimensionTool, front, {at(0, 30), at(40, 5), at(20, 50)}),
              "40");
    EXPECT_EQ(
        measured(cmd::horizontalDimensionTool, front, {at(60, -5), at(120, -30), at(90, -50)}),
        "60");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// A thin rod lies in front of an open cylinder. Its axis is at -25, its radius is 5, and the base
// has its upper side at -30, so the rod lies on the base.
TEST_F(Technical, ARodBeforeAnOpenCylinderIsAsHighAsItLiesThereAndNotAsTheBore) {
  lookWithoutGrid(at(-60, -130), at(170, 80));
  block(at(-20, -80), -34, at(180, 130), 4);
  halfTube(0, 120, 30, 20);
  disc(EDrawingPlane::zy, inSpace(20, -45, -25), 5);
  pullUp(inSpace(60, 0, 0));
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The axis at the end of the rod is 5 mm above the base. The bore behind it has its lowest line
  // at -20, and taken for that the height would read 10.
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(160, -80, -30), inSpace(80, -45, -25), inSpace(170, -80, -10)}),
            "5");
}

// A bush with an outer radius of 20 sits in a bore of the same radius, and both end at 120. So the
// click at the upper edge belongs to both.
TEST_F(Technical, ABoreIsAsWideAsBeforeWhenABushLiesInIt) {
  lookWithoutGrid(at(-60, -130), at(170, 80));
  halfTube(0, 120, 30, 20);
  halfTube(105, 120, 20, 8);
  ASSERT_TRUE(program.command(cmd::planeZY));
  // Down to -20 it is the bore, 40 mm wide. To 8, where the hole of the bush begins, it is the
  // wall of the bush, 20 - 8 = 12.
  for (const auto& [low, size] : {std::pair(-20, "40"), {8, "12"}})
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(120, 0, 20), inSpace(120, 0, low), inSpace(150, -20, 0)}),
              size);
}

// Draws an open housing from two halves with a stepped shaft between them, the near half last, so
// that it covers part of the shaft. Lengths on the top plane must be right and stay so when
// everything is mirrored.
TEST_F(Technical, AShaftIsMeasuredFromTheOpenHousingInWhichItLiesAlsoWhenBothAreMirrored) {
  const document::Version& version = program.document().version();
  lookWithoutGrid(at(-60, -130), at(170, 80));
  for (const char* name : {"Isometric", "Dimetric"}) {
    SCOPED_TRACE(name);
    use(name);
    const Matrix side = version.data().drawingProfile.matrixOf(EDrawingPlane::zy);
    // Up to the height of the axis. The near one hides part of the shaft.
    const auto drawHalfOfHousing = [&](int back) {
      geometry::Path half;
      half.moveTo(at(12 * back, 0));
      for (const Point corner : {at(30 * back, 0), at(30 * back, -25), at(0, -25), at(0, -12)})
        half.lineTo(corner);
      std::vector<geometry::Segment> bearing;
      // Starts right below the axis and turns a quarter towards the side of this half, so that it
      // ends at the very place where the outline began.
      geometry::appendArc(bearing, at(0, -12), {}, back * std::numbers::pi / 2);
      geometry::appendSegment(half, bearing.front());
      half.close();
      half.transform(side);
      ASSERT_TRUE(tools::createCurve(program.view(), std::move(half)));
      ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
      pullUp(inSpace(110, 0, 0));
    };
    drawHalfOfHousing(1);
    // The shaft has a step at 90: a radius of 11 up to there, then 5 as far as 135. It has less
    // than the 12 mm of the bearing, so it hangs free in the housing.
    for (const auto& [from, to, radius] : {std::tuple(20, 90, 11), {90, 135, 5}}) {
      const Point corner = inSpace(from, -radius, -radius);
      (void)filled(document::PathType::ellipse,
                   document::Recipe(document::EllipseRecipe{2 * radius * mm, 2 * radius * mm}),
                   then(side, Matrix::translation(corner.x, corner.y)));
      pullUp(inSpace(to - from, 0, 0));
    }
    drawHalfOfHousing(-1);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    std::map<document::NodeId, const char*> figures;
    // The housing ends at 110. The step of the shaft lies 20 mm before that and the thin end 25 mm
    // beyond it. From rear to front the housing measures 2 * 30 = 60.
    for (const auto& [tool, from, distance] :
         {std::tuple(cmd::horizontalDimensionTool, inSpace(90, -11, 0), "20"),
          {cmd::horizontalDimensionTool, inSpace(135, -5, 0), "25"},
          {cmd::verticalDimensionTool, inSpace(110, 30, 0), "60"}}) {
      EXPECT_EQ(measured(tool, {}, {from, inSpace(110, -30, 0), inSpace(125, -45, 0)}), distance);
      figures[program.document().selection().first()] = distance;
    }
    ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects) &&
                program.command(cmd::mirrorLeftToRight));
    for (const auto& [dimension, distance] : figures)
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), distance);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// The foot is a closed half circle, with its straight side where the tank was cut. The width of
// that side is the diameter of 80, and it must not change when tank and dimension are mirrored.
TEST_F(Technical, ATankThatIsCutOpenKeepsTheWidthOfItsFootWhenItIsMirrored) {
  lookWithoutGrid(at(-60, -70), at(90, 90));
  const document::Recipe half(
      document::EllipseRecipe{80 * mm, 80 * mm, 0, 180 * angleUnitsPerDegree, true});
  ASSERT_TRUE(program.command(cmd::planeXZ));
  (void)filled(document::PathType::ellipse, half, program.view().drawingPlane());
  pullUp(inSpace(0, 0, 60));
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The circle has its middle 40 mm deep, so the cut runs at that depth from 0 to 80.
  const Point left = inSpace(0, 40, 0), right = inSpace(80, 40, 0);
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {}, {left, right, inSpace(40, 20, 0)}), "80");
  const document::NodeId width = program.document().selection().first();
  ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects) &&
              program.command(cmd::mirrorLeftToRight));
  const document::Version& version = program.document().version();
  EXPECT_EQ(tools::wordsOf(version, *version.find(width)), "80");
}

// In the Cabinet projection a disc on the top plane is turned so that the radius to one of its
// nodes is seen upright. It could be read as a height, and would then have another length, since
// heights and depths are not drawn alike there.
TEST_F(Technical, ADiscHasItsRadiusAlsoWhereThatLooksLikeAHeight) {
  lookWithoutGrid(at(-40, -40), at(40, 40));
  use("Cabinet");
  const Matrix top = program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const RealPoint up = top.inverted().mapVector({0, 1});
  // One of its nodes lies right above its middle.
  const Matrix turn = Matrix::rotation(std::atan2(up.y, up.x) * 180 / std::numbers::pi);
  const document::Recipe disc(document::EllipseRecipe{50 * mm, 50 * mm});
  const Matrix place = then(then(Matrix::translation(-25 * mm, -25 * mm), turn), top);
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::ellipse, disc, place)));
  // The way that is seen straight up, brought to a length of 25 mm on the top plane and only then
  // projected. So it ends on the rim.
  const Point rim = rounded(top.map(up * (25 * mm / length(up))));
  // With the flat plane in use nothing tells that the top plane is meant. The 25 mm have to come
  // from the disc.
  ASSERT_TRUE(program.command(cmd::flatPlane));
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {}, {{}, rim, at(15, 5)}), "25");
}

// The shape stands upright on the front plane, 28 mm wide and 32 high, and is pulled 20 mm towards
// the viewer. The width is taken from its right side at the foot to its left side at the front
// end, across the whole depth.
TEST_F(Technical, ABodyWithRoundCornersIsAsWideFromItsFootToItsFront) {
  lookWithoutGrid(at(-200, -200), at(200, 200));
  use("Dimetric");
  constexpr int r = 3 * mm;
  const document::Recipe foot(document::RectangleRecipe{28 * mm, 32 * mm, {r, r, r, r}});
  (void)filled(document::PathType::rectangle, foot,
               program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy));
  pullUp(inSpace(0, -20, 0));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // Both clicks are at upper corners that the rounding of 3 mm has taken away. On the top plane
  // the 20 mm of depth between them must not enter into the horizontal length.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(28, 0, 32), inSpace(0, -20, 32), inSpace(14, -30, 32)}),
            "28");
}

TEST_F(Technical, ABodyWithRoundCornersIsAsHighAtItsFrontAlsoBeforeAnEdgeThatItHides) {
  lookWithoutGrid(at(-200, -200), at(200, 200));
  constexpr int r = 3 * mm;
  const Matrix front =
      program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
  // Draws a rounded shape upright with its lower left corner at the given place and pulls it
  // towards the viewer.
  const auto pullOut = [&](Point corner, Point size, int depth) {
    const document::Recipe foot(document::RectangleRecipe{size.x, size.y, {r, r, r, r}});
    (void)filled(document::PathType::rectangle, foot,
                 then(front, Matrix::translation(corner.x, corner.y)));
    pullUp(inSpace(0, -depth, 0));
  };
  // Its lower edge is seen in line with the upper corner of the next one.
  pullOut(inSpace(4, 8, 0), at(40, 16), 8);
  pullOut(inSpace(20, 0, 4), at(32, 16), 20);
  ASSERT_TRUE(program.command(cmd::flatPlane));
  // The second body spans 4 to 20 in height and its front lies 20 mm before the origin. With the
  // flat plane in use the slanted tool has to find its height of 16, and not end at the edge of
  // the first body that is hidden behind it.
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(52, -20, 4), inSpace(52, -20, 20), inSpace(62, -20, 12)}),
            "16");
}

/// The housing of a bearing, of which the axis lies 24 mm above the foot of the base.
TEST_F(Technical, ARoundPartIsAsHighAsItsDiameterMakesItAlsoDeeperThanWhereItIsMeasuredFrom) {
  WVGDoc& document = program.document();
  const document::Version& version = document.version();
  lookWithoutGrid(at(-60, -100), at(200, 130));
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"})
    for (const bool isBore : {false, true}) {
      SCOPED_TRACE(testing::Message() << name << (isBore ? " bore" : " ring"));
      use(name);
      block({}, 0, at(140, 60), 10);
      // In the round with a bore the circle lies on the front of a block of 45 mm height.
      // Otherwise it becomes a ring of its own on the base, 20 mm deep, by the extrusion below.
      if (isBore) block(at(45, 12), 10, at(50, 25), 45);
      // The circle of 28 mm starts at a height of 10, the upper side of the base. Its middle thus
      // comes to 24 and its top to 38.
      const Point corner = inSpace(56, 12, 10);
      const WNodeHandle disc = filled(
          document::PathType::ellipse, document::Recipe(document::EllipseRecipe{28 * mm, 28 * mm}),
          then(version.data().drawingProfile.matrixOf(EDrawingPlane::xy),
               Matrix::translation(corner.x, corner.y)));
      const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                    .point = inSpace(0, 20, 0)};
      if (!isBore) ASSERT_TRUE(LogExtrude(document, Each<effects::Extrusion>::alike(body)));
      ASSERT_TRUE(program.command(cmd::planeXY));
      EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                         {inSpace(140, 0, 0), inSpace(70, 12, 38), inSpace(160, 0, 20)}),
                "38");
      const document::NodeId height = document.selection().first();
      tools::selectOnly(document, {disc.GetStaticID()});
      program.settle();
      // With 36 mm the radius grows from 14 to 18 while the middle stays at 24. The top rises by 4
      // to 42, and the dimension must follow it there, though its other end lies 12 mm nearer to
      // the viewer.
      for (const int side : {0, 1}) program.numberField(cmd::objectSize, side).change(36 * mm);
      EXPECT_EQ(tools::wordsOf(version, *version.find(height)), "42");
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
    }
}

// A boss of 8 mm radius is clicked at the front of its rim, where the axis and the rim are at the
// same distance from the left edge. The length must keep its 48 when all is mirrored and then
// turned, so it has to stick to the axis.
TEST_F(Technical, TheAxisOfABossKeepsItsFigureWhenAllIsTurnedOrMirroredThoughItWasClickedAtTheRim) {
  const document::Version& version = program.document().version();
  lookWithoutGrid(at(-60, -60), at(160, 100));
  const document::Recipe disc(document::EllipseRecipe{16 * mm, 16 * mm});
  for (const char* name : {"Isometric", "Cabinet"})
    for (const int start : {0, 4}) {
      SCOPED_TRACE(testing::Message() << name << " from " << start);
      use(name);
      block({}, 0, at(100, 70), 4);
      // By its top.
      const Point corner = inSpace(40, 30, 15);
      (void)filled(document::PathType::ellipse, disc,
                   then(version.data().drawingProfile.matrixOf(EDrawingPlane::xz),
                        Matrix::translation(corner.x, corner.y)));
      const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                    .point = inSpace(0, 0, -11)};
      ASSERT_TRUE(LogExtrude(program.document(), Each<effects::Extrusion>::alike(body)));
      ASSERT_TRUE(program.command(cmd::planeXZ));
      // Starts at the foot of the block or at its upper edge, as the loop says. Both have the same
      // place sideways, and on the top plane the height does not count.
      ASSERT_EQ(measured(cmd::horizontalDimensionTool, {},
                         {inSpace(0, 0, start), inSpace(48, 30, 15), inSpace(20, -20, 0)}),
                "48");
      const document::NodeId dimension = program.document().selection().first();
      // The mirrored objects are turned by 90 degrees afterwards, without going back in between,
      // so the second check holds for both changes together.
      const auto expectSame = [&](const char* when) {
        EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "48") << when;
      };
      ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::selectAllObjects));
      ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
      expectSame("mirrored");
      program.settle();
      program.numberField(cmd::rotationAngle).change(90);
      expectSame("turned");
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
    }
}

// The bore has a radius of only 2 mm in a disc of 34, with the same middle. Its near side, its
// middle and its far side are seen close together, and each must be hit when it is clicked.
TEST_F(Technical, ADiscIsMeasuredToTheNearSideOfItsBoreHoweverSmallThatIsSeen) {
  lookWithoutGrid(at(-70, -60), at(190, 110));
  for (const UINT command : {cmd::flatPlane, cmd::planeXY}) {
    ASSERT_TRUE(program.command(command));
    const Matrix plane = program.view().drawingPlane();
    for (const int radius : {34, 2}) {
      const document::Recipe disc(document::EllipseRecipe{2 * radius * mm, 2 * radius * mm});
      const Matrix place = then(Matrix::translation(-radius * mm, -radius * mm), plane);
      (void)filled(document::PathType::ellipse, disc, place);
    }
    // From the left end of the disc at -34 to the bore: 32 to its near side, 34 to the middle and
    // 36 to its far side. Snapping to the middle too eagerly would give 34 for all three.
    for (const auto& [end, length] : {std::pair(-2, "32"), {0, "34"}, {2, "36"}})
      EXPECT_EQ(measured(cmd::horizontalDimensionTool, plane, {at(-34, 0), at(end, 0), at(0, -42)}),
                length);
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// Two wheels with hubs are joined by plain lines for the tubes. The lines have no depth of their
// own, and lengths to their ends must be right because they end on the hubs, also after mirroring.
TEST_F(Technical, TheTubesOfABicycleLieOnTheHubsWhereTheyEndAlsoMirrored) {
  const document::Version& version = program.document().version();
  lookWithoutGrid(at(-70, -80), at(170, 120));
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    ASSERT_TRUE(program.command(cmd::planeXY));
    const Matrix front = program.view().drawingPlane();
    for (const int middle : {0, 104})
      for (const auto& [radius, back, thick] : {std::tuple(34, 0, 4), {3, -4, 3}}) {
        const document::Recipe disc(document::EllipseRecipe{2 * radius * mm, 2 * radius * mm});
        const Point corner = inSpace(middle - radius, back, -radius);
        (void)filled(document::PathType::ellipse, disc,
                     then(front, Matrix::translation(corner.x, corner.y)));
        pullUp(inSpace(0, -thick, 0));
      }
    // A place on the front of the hubs, the plane in which the frame is drawn.
    const auto onHubs = [&](double right, double up) { return inSpace(right, -7, up); };
    const Point seat = onHubs(28, 42), head = onHubs(84, 40), pedals = onHubs(43, -6);
    for (const auto& [from, to] : {std::pair(seat, head),
                                   {head, pedals},
                                   {pedals, onHubs(0, 0)},
                                   {onHubs(0, 0), seat},
                                   {onHubs(104, 0), onHubs(82, 56)}}) {
      geometry::Path tube;
      tube.moveTo(from);
      tube.lineTo(to);
      ASSERT_TRUE(tools::createCurve(program.view(), std::move(tube)));
    }
    std::map<document::NodeId, std::string> figures;
    // From hub to hub it is 104. From the rim at -34 to the hub it is 34, though the rim lies 3 mm
    // behind the front of the hub. To the head of the frame, where no hub is, it is 84.
    for (const auto& [from, to, length] : {std::tuple(onHubs(0, 0), onHubs(104, 0), "104"),
                                           {inSpace(-34, -4, 0), onHubs(0, 0), "34"},
                                           {onHubs(0, 0), head, "84"}}) {
      EXPECT_EQ(measured(cmd::horizontalDimensionTool, {}, {from, to, onHubs(50, -45)}), length);
      figures[program.document().selection().first()] = length;
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    for (const auto& [dimension, length] : figures)
      EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), length) << name << " mirrored";
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// The two holes lie at right angles around a hub, 35 mm from its axis. The angle is clicked at the
// top of the hub, 10 mm above the plane of the holes, and must be what it would be around the axis
// in that plane.
TEST_F(Technical, TheAngleBetweenHolesIsTrueAlsoFromTheMiddleOfAHubThatStandsBetweenThem) {
  const document::Version& version = program.document().version();
  lookWithoutGrid(at(-60, -60), at(60, 60));
  for (const char* name : {"Isometric", "Cabinet"}) {
    use(name);
    column({0, 0, 0}, 50, 12);
    column({0, 0, 12}, 15, 10);
    const Point first = inSpace(35, 0, 12), second = inSpace(0, -35, 12);
    for (const Point middle : {first, second}) disc(EDrawingPlane::xz, middle, 5);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // The first click is the tip of the angle, the next two are the middles of the holes. Taken on
    // the plane of the holes as it is seen, the top of the hub would lie away from the axis, and
    // the angle would not be 90°.
    EXPECT_EQ(measured(cmd::angularDimensionTool, {},
                       {inSpace(0, 0, 22), first, second, inSpace(25, -25, 12)}),
              "90°")
        << name;
    const document::NodeId angle = program.document().selection().first();
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::mirrorLeftToRight));
    EXPECT_EQ(tools::wordsOf(version, *version.find(angle)), "90°") << name << " mirrored";
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// The column is 20 mm high and has a radius of 20. In isometry a height equal to the radius can
// make places at the foot and at the top coincide. A smaller circle of 10 mm radius lies on its
// top around the same axis.
TEST_F(Technical, WhatLiesInADiscAsHighAsItsRadiusIsMeasuredToItsRim) {
  use("Isometric");
  lookWithoutGrid(at(-40, -40), at(40, 60));
  column({0, 0, 0}, 20, 20);
  const Point corner = inSpace(-10, -10, 20);
  (void)filled(document::PathType::ellipse,
               document::Recipe(document::EllipseRecipe{20 * mm, 20 * mm}),
               then(program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::xz),
                    Matrix::translation(corner.x, corner.y)));
  ASSERT_TRUE(program.command(cmd::planeZY));
  // From the front of the large rim to the front of the small one: 20 - 10 = 10, both at the top.
  EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                     {inSpace(0, -20, 20), inSpace(0, -10, 20), inSpace(0, -15, 30)}),
            "10");
}

// The shape stands on the side plane and is pulled 20 mm to the right. Its foot, where it was
// drawn, is measured here, not the end it was pulled to.
TEST_F(Technical, ABodyWithRoundCornersThatWasPulledUpIsMeasuredAtItsFootToo) {
  lookWithoutGrid(at(-80, -80), at(80, 80));
  constexpr int radius = 3 * mm;
  (void)filled(document::PathType::rectangle,
               document::Recipe(
                   document::RectangleRecipe{40 * mm, 16 * mm, {radius, radius, radius, radius}}),
               program.document().version().data().drawingProfile.matrixOf(EDrawingPlane::zy));
  pullUp(inSpace(20, 0, 0));
  ASSERT_TRUE(program.command(cmd::planeZY));
  // Goes from the rear upper corner to the front lower one, both rounded off with 3 mm. The
  // vertical length is the 16 mm of the whole shape, and the 40 mm of depth do not count.
  EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(0, 40, 16), inSpace(0, 0, 0), inSpace(0, -8, 8)}),
            "16");
}

// A block with corners of 3 mm stands on a plate, and its top is measured from the edge of the
// plate. When the block gets higher, the figure has to follow, although its vertical edge is no
// real edge any more.
TEST_F(Technical, ABlockWithRoundCornersIsAsHighAboveTheEdgeOfItsPlateWhenItGetsHigher) {
  WVGDoc& document = program.document();
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    lookWithoutGrid(at(-40, -80), at(160, 110));
    (void)block({}, 0, at(100, 80), 10);
    const document::NodeId rounded = block(at(20, 20), 10, at(50, 30), 30);
    // The rounding takes no list of objects, so it works on the block, which has just been made
    // and is still selected.
    ASSERT_TRUE(LogFillet(document, 3 * mm) && program.command(cmd::planeXY));
    // The plate has its upper side at 10 and the block its top at 10 + 30 = 40. Pulled up to 39
    // mm, the block must give 39, since the plate stays where it is.
    ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(100, 0, 10), inSpace(70, 20, 40), inSpace(110, 20, 30)}),
              "30");
    const document::NodeId height = document.selection().first();
    tools::selectOnly(document, {rounded});
    pullUp(inSpace(0, 0, 39));
    EXPECT_EQ(figureOf(height), "39");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

TEST_F(Technical, BlocksWithRoundCornersAreAsFarApartWhenOneGetsHigherAndIsTurnedThen) {
  WVGDoc& document = program.document();
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"}) {
    SCOPED_TRACE(name);
    use(name);
    lookWithoutGrid(at(-40, -60), at(170, 120));
    // The rear block is rounded before the front one is drawn, while it is still selected.
    const document::NodeId rear = block(at(0, 60), 0, at(50, 30), 30);
    ASSERT_TRUE(LogFillet(document, 5 * mm));
    (void)block(at(0, 10), 0, at(50, 20), 30);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // From the rear side of the rear block at 90 to the front side of the front one at 10.
    ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(50, 90, 30), inSpace(0, 10, 30), inSpace(90, 50, 0)}),
              "80");
    const document::NodeId distance = document.selection().first();
    tools::selectOnly(document, {rear});
    pullUp(inSpace(0, 0, 40));
    // The rear block covers 50 by 30 mm with its middle at a depth of 75. After a quarter turn
    // about that middle it is 50 deep and reaches from 50 to 100. So the distance becomes 100 - 10
    // = 90, and the new height must not matter.
    ASSERT_TRUE(turnOnFloor(document.handle(rear), 90));
    EXPECT_EQ(figureOf(distance), "90");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(document));
  }
}

/// In isometry the middle of the corner is seen right beside an edge of the foot.
TEST_F(Technical, ARoundCornerOfABodyHasItsRadiusAlsoWhereTheHiddenFootEndsInItsMiddle) {
  lookWithoutGrid(at(-10, -90), at(150, 70));
  constexpr int r = 9 * mm;
  // Heights just below, at and just above the radius of 9 mm bring the edge of the hidden foot
  // close to the middle of the corner, from one side and from the other.
  for (const double height : {8.0, 9.0, 10.0}) {
    SCOPED_TRACE(height);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    const document::Recipe foot(document::RectangleRecipe{60 * mm, 20 * mm, {r, r, r, r}});
    (void)filled(document::PathType::rectangle, foot, program.view().drawingPlane());
    pullUp(inSpace(0, 0, height));
    // The corner at the right and rear has its middle at (60 - 9, 20 - 9), which is (51, 11), and
    // the arc begins at the right side level with it. Both clicks are on the upper face.
    EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                       {inSpace(51, 11, height), inSpace(60, 11, height), inSpace(60, 25, height)}),
              "9");
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}

// A knob stands 10 mm off the middle of a lid that lies on a can. It may be seen as a wheel beside
// the lid, but its height has to come from standing on it. Each projection gets its own direction
// and thickness.
TEST_F(Technical, AKnobBesideTheMiddleOfItsLidStandsOnThatAndIsNoGearBesideIt) {
  lookWithoutGrid(at(-90, -130), at(190, 130));
  for (const auto& [name, back, right, thick] :
       {std::tuple("Cabinet", 10, 0, 4), {"Dimetric", 0, 10, 8}}) {
    SCOPED_TRACE(name);
    use(name);
    (void)block(at(-30, -30), -4, at(160, 130), 4);
    // The can is 60 mm high, the lid adds 4 or 8, and the knob 6 more. With its radius of 4 mm the
    // knob lies well within the 18 mm of the lid.
    column({30, 30, 0}, 25, 60);
    column({30, 30, 60}, 18, thick);
    column({30. + right, 30. + back, 60. + thick}, 4, 6);
    ASSERT_TRUE(program.command(cmd::planeXY));
    // The edge of the floor is at 0, so the top of the knob must be at 66 plus the thickness of
    // the lid: 70 in one case and 74 in the other.
    EXPECT_EQ(measured(cmd::verticalDimensionTool, {},
                       {inSpace(130, -30, 0), inSpace(30 + right, 30 + back, 66 + thick),
                        inSpace(140, -30, 45)}),
              std::to_string(66 + thick));
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && LogObjectDelete(program.document()));
  }
}
