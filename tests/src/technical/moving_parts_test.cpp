// Parts that turn and fly from frame to frame.

#include <algorithm>
#include <functional>

#include "document/KeyFrames.h"
#include "document/MeasuringGround.h"
#include "document/TextFrames.h"
#include "document/operations/Objects.h"
#include "document/operations/TimeLines.h"
#include "document/operations/shapes/Alignment.h"
#include "document/snapping/ObjectPoints.h"
#include "module/technical/PlaneTransforms.h"
#include "names/commands.h"
#include "src/technical/TechnicalDrawing.h"
#include "tools/base/Pointing.h"
#include "tools/base/SelectionBox.h"

using framework::NumberField;

// Selection can hold an object that the active frame doesn't show. Turning and mirroring must
// leave such an object alone and must not count its box when they work out where the selection
// ends.
TEST_F(Technical, WhatAnotherFrameShowsIsNeitherTurnedNorMeasured) {
  WVGDoc& document = program.document();
  const auto draw = [&](double left) {
    EXPECT_TRUE(program.command(cmd::rectangleTool));
    hand.drag(at(left, 0), at(left + 20, 10));
    return document.TreeMgr()->FirstSelected();
  };
  hand.snapToMillimetres();
  const WNodeHandle plate = draw(0), later = draw(60);
  // The second rectangle exists just in frames 5 to 9, so it can be selected in frame 5 and is out
  // of sight in frame 2, where the edits are made.
  ASSERT_TRUE(LogObjectTimeLine(later, {5, 9}));
  // Selecting happens in a frame that shows both objects; going back to frame 2 afterwards leaves
  // the hidden one in the selection.
  document.SetActiveFrame(5);
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  document.SetActiveFrame(2);
  const Rect before = later.GetObjectBBox();
  const Point middle = rounded(plate.GetObjectBBox().centre());
  ASSERT_TRUE(technical::rotateExactly(document, {}, toAngle(90), middle, true, 0));
  EXPECT_EQ(later.GetObjectBBox(), before);
  constexpr int right = 8;
  ASSERT_TRUE(technical::flipExactly(document, {}, true, right, 0));
  // Mirrored over its own right edge, the plate goes from 0..20 mm to 20..40 mm. Had the hidden
  // one at 60..80 mm been measured too, the edge would lie at 80 mm and the plate would land at
  // 140..160 mm.
  EXPECT_EQ(plate.GetObjectBBox(), (Rect{20 * mm, 10 * mm, 40 * mm, 0}));
  ASSERT_TRUE(program.command(cmd::repeat));
  // The repeated flip measures afresh from where the plate is now, so its right edge of 40 mm
  // becomes the new left one.
  EXPECT_EQ(plate.GetObjectBBox(), (Rect{40 * mm, 10 * mm, 60 * mm, 0}));
  EXPECT_EQ(later.GetObjectBBox(), before);
}

// A round disc looks the same however far it is turned on its own plane, so the box of what is
// seen must keep its size in the key frames and in the frames between them. Blending the two
// matrices number by number would fail here: halfway through a turn by 180 degrees the disc would
// shrink to nothing.
TEST_F(Technical, KnobsTurnOnTheirPlaneFromFrameToFrame) {
  WVGDoc& document = program.document();
  const document::Recipe disc(document::EllipseRecipe{40 * mm, 40 * mm});
  for (const auto& [name, turn] :
       {std::pair{"Isometric", 90}, {"Isometric", 180}, {"Dimetric from the left", 90}}) {
    SCOPED_TRACE(testing::Message() << name << turn);
    use(name);
    standing(document::PathType::ellipse, disc, {}, 10 * mm);
    // Gives the box around what is drawn in a frame. The version is kept in a local because the
    // page and the drawn nodes point into it.
    const auto seenIn = [&](int frame) {
      const document::Version version = document.version().atFrame(frame);
      const document::Node& page = *version.find(version.data().activePage);
      geometry::Box seen;
      for (const document::Node* const each : version.drawn(page, version.paintedBox(page)))
        seen.include(geometry::Box(version.box(*each)));
      return seen.outer();
    };
    const Rect before = seenIn(1);
    document.SetActiveFrame(5);
    ASSERT_TRUE(program.command(cmd::insertKeyFrame));
    // The turn is made on the ground plane of the current projection. Turned on the page instead,
    // the ellipse would lean over and its box would change.
    const document::MeasuringGround top(
        document.version().data().drawingProfile.planeOf(EDrawingPlane::xz));
    const Point centre = rounded(document.GetSelectionInfo().facts().box.centre());
    ASSERT_TRUE(technical::rotateExactly(document, top, toAngle(turn), centre, false, 0));
    // Frame 5 is the key frame itself; 2 to 4 are worked out between it and frame 1.
    for (const int frame : {2, 3, 4, 5}) {
      const Rect now = seenIn(frame);
      EXPECT_NEAR(now.width(), before.width(), 0.1 * mm) << frame;
      EXPECT_NEAR(now.height(), before.height(), 0.1 * mm) << frame;
    }
    // Each round draws its own disc and measures it in frame 1 first, so the old one has to go and
    // the active frame has to be set back.
    ASSERT_TRUE(LogObjectDelete(document));
    document.SetActiveFrame(1);
  }
}

// A lever turned about a point off its centre must swing along an arc between its key frames, not
// slide along the straight line between the two places of its centre.
TEST_F(Technical, LeversStayOnTheirPivotFromFrameToFrame) {
  WVGDoc& document = program.document();
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(60, 60)));
  const document::Recipe lever(document::RectangleRecipe{40 * mm, 10 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, lever, {})));
  document.SetActiveFrame(5);
  ASSERT_TRUE(program.command(cmd::insertKeyFrame));
  document.SetDistortMode(EDistortMode::turn);
  // In turn mode this drag takes the pivot from the middle of the lever to a place near its left
  // end.
  hand.drag(at(20, 5), at(5, 5));
  // The pivot is read back because the drag puts it near (5, 5) and not exactly there. The
  // expected place is then worked out from the true pivot, which allows the much finer tolerance
  // at the end.
  const RealPoint pivot =
      tools::SelectionBox(program.view(), tools::SelectionBox::Use::measuring).current().centre();
  ASSERT_LT(length(pivot - at(5, 5)), 0.5 * mm);
  program.numberField(cmd::rotationAngle).change(90);
  const document::Version version = document.version().atFrame(3);
  const document::Node& page = *version.find(version.data().activePage);
  const auto seen = version.drawn(page, version.paintedBox(page));
  ASSERT_EQ(seen.size(), 1u);
  // Frame 3 is halfway from 1 to 5, so 90 degrees have become 45. The centre stays 15 mm from the
  // pivot and comes to about (15.6, 15.6). On a straight line from (20, 5) to (5, 20) it would be
  // at (12.5, 12.5), only 10.6 mm away.
  const RealPoint middle = Matrix::rotation(45, pivot).map(RealPoint(at(20, 5)));
  EXPECT_LT(length(version.box(*seen[0]).centre() - middle), 0.01 * mm);
}

// The dimension isn't selected when the part is turned, yet it has to follow and keep its true
// length in the frames between.
TEST_F(Technical, DimensionsGoAlongWithAPartThatTurnsFromFrameToFrame) {
  WVGDoc& document = program.document();
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(60, 60)));
  const document::Recipe lever(document::RectangleRecipe{40 * mm, 10 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, lever, {})));
  const document::NodeId part = document.selection().first();
  ASSERT_EQ(measured(cmd::slantedDimensionTool, {}, {at(0, 0), at(40, 0), at(20, -10)}), "40");
  ASSERT_TRUE(program.command(cmd::pickTool));
  // After measuring, the dimension is what is selected. The part alone is picked again so that the
  // key frame and the turn are asked for it and not for its dimension.
  tools::selectOnly(document, {part});
  document.SetActiveFrame(5);
  ASSERT_TRUE(program.command(cmd::insertKeyFrame));
  ASSERT_TRUE(LogDistortRotate(document, toAngle(90), at(20, 5)));
  const document::Version version = document.version().atFrame(3);
  const document::Node& page = *version.find(version.data().activePage);
  // The line with the arrows.
  double longest = 0;
  // Other strokes with two points can belong to the dimension as well, so the longest is taken.
  // Differences of points are mapped as vectors, which leaves out the shift of the transformation.
  for (const document::Node* const each : version.drawn(page, version.paintedBox(page)))
    if (each->path && each->path->points.size() == 2)
      longest = std::max(longest, length(each->transformation.mapVector(
                                      RealPoint(each->path->points[1]) - each->path->points[0])));
  // If the ends of the line went straight from their first to their last places, they would be at
  // (12.5, -7.5) and (32.5, 12.5) in frame 3, and the line would measure just 28.3 mm.
  EXPECT_NEAR(longest, 40 * mm, 0.1 * mm);
}

// Two plates get key frames at different times, while a dimension and a connector hang on both.
// The lines must fit in the frames where one plate has a key and the other is on its way, and also
// after a key is edited or moved in time.
TEST_F(Technical, DistancesAndConnectorsAreTrueInEachFrameWhenPartsFlyAtTheirOwnTimes) {
  WVGDoc& document = program.document();
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(110, 60)));
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 20 * mm});
  std::vector<document::NodeId> parts;
  for (const Point place : {at(0, 0), at(50, 0)}) {
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate,
                                                     Matrix::translation(place.x, place.y))));
    parts.push_back(document.selection().first());
  }
  // The plates cover 0..30 and 50..80 mm, so the gap starts at 20 mm. The dimension is laid below
  // them and the connector joins their upper corners, which lets the check tell them apart by
  // height.
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {}, {at(30, 0), at(50, 0), at(40, -10)}), "20");
  const document::NodeId distance = document.selection().first();
  ASSERT_TRUE(program.command(cmd::connectorTool));
  hand.drag(at(30, 20), at(50, 20));
  ASSERT_TRUE(program.command(cmd::pickTool));
  // Selects the part in frame 1, then adds a key in the given frame and moves the part there. The
  // move comes after the new key so that it applies to that key and not to the start of the
  // flight.
  const auto fly = [&](document::NodeId part, int frame, Point way) {
    document.SetActiveFrame(1);
    tools::selectOnly(document, {part});
    document.SetActiveFrame(frame);
    ASSERT_TRUE(program.command(cmd::insertKeyFrame));
    ASSERT_TRUE(LogDistortMove(document, way));
  };
  // Takes apart what is drawn in frames 1 to 12 and compares the lines with the plates as they
  // stand in that same frame, so no expected places have to be written down for each flight.
  const auto expectTrue = [&] {
    for (int frame = 1; frame <= 12; ++frame) {
      const document::Version version = document.version().atFrame(frame);
      const document::Node& page = *version.find(version.data().activePage);
      double measured = 0;
      std::vector<Rect> plates;
      std::vector<RealPoint> ends;
      for (const document::Node* const each : version.drawn(page, version.paintedBox(page))) {
        const Rect box = version.box(*each);
        if (!each->path || each->path->isEmpty()) continue;
        if (each->path->types.back().isClosed()) {
          // Wide closed shapes are the plates; narrower closed ones are passed over.
          if (box.width() > 20 * mm) plates.push_back(box);
        } else if (box.top < 0) {
          // Open paths below zero are taken for the dimension, and the widest of them for its
          // measuring line.
          measured = std::max(measured, double(box.width()));
        } else {
          for (const Point end : {each->path->points.front(), each->path->points.back()})
            ends.push_back(each->transformation.map(RealPoint(end)));
        }
      }
      ASSERT_EQ(plates.size(), 2u) << frame;
      // This counts on the left plate being drawn first, as it was created first. Both numbers are
      // taken from the same frame, whatever the plates have done by then.
      EXPECT_NEAR(measured, plates[1].left - plates[0].right, 0.01 * mm) << frame;
      for (const RealPoint corner :
           {RealPoint(plates[0].right, plates[0].top), RealPoint(plates[1].left, plates[1].top)}) {
        // The points also hold ends of strokes that aren't the connector's, so it is enough that
        // one of them meets the corner.
        EXPECT_TRUE(std::ranges::any_of(ends, [&](RealPoint end) {
          return length(end - corner) < 0.01 * mm;
        })) << frame;
      }
    }
  };
  // The left plate is at its goal in frame 5 while the right one flies on until frame 8. In frame
  // 8 the gap has grown from 20 to 20 + 12 + 20 = 52 mm.
  fly(parts[0], 5, {-12 * mm, 0});
  fly(parts[1], 8, {20 * mm, 0});
  expectTrue();
  const document::Version& version = document.version();
  // The last key frame of the dimension has to carry the final place. The inner edges are then at
  // 18 and 70 mm, and the middle between them is 44 mm.
  const auto last = sequenceOf(version, *version.find(distance)).back();
  EXPECT_NEAR(tools::dimensionOf(*version.find(last))->text.x, 44 * mm, 0.1 * mm) << "its middle";
  // A further leg for the left plate alone, straight down and past the last key of the right one,
  // makes the lines go on changing after frame 8.
  fly(parts[0], 12, {0, -15 * mm});
  expectTrue();

  // Changed in a key frame that the lines don't have, and set to another time.
  const document::NodeId middle = sequenceOf(version, *version.find(parts[0]))[1];
  ASSERT_TRUE(LogDistortMove({document, {document.handle(middle)}}, {0, 10 * mm}));
  expectTrue();
  // In frame 8 the key coincides with the one of the right plate, in frame 6 it falls between keys
  // again. The lines have to be worked out anew in both cases.
  for (const int frame : {8, 6}) {
    ASSERT_TRUE(LogObjectTimeLine(document.handle(middle), {.start = frame}));
    expectTrue();
  }
}

// A part and its dimension share a group that has key frames. Stretching the group in frame 1 must
// change the figure there by that stretch alone, without mixing in the one made in frame 5.
TEST_F(Technical, APartThatFliesTogetherWithItsDimensionIsChangedAloneInItsKeyFrames) {
  WVGDoc& document = program.document();
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(60, 60)));
  const document::Recipe plate(document::RectangleRecipe{30 * mm, 20 * mm});
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, plate, {})));
  const document::NodeId part = document.selection().first();
  ASSERT_EQ(measured(cmd::horizontalDimensionTool, {}, {at(0, 0), at(30, 0), at(15, -10)}), "30");
  const document::NodeId dimension = document.selection().first();
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::groupObjects));
  const document::NodeId group = document.selection().first();
  document.SetActiveFrame(5);
  ASSERT_TRUE(program.command(cmd::insertKeyFrame));
  // This makes the plate 45 mm wide in frame 5, a width that must not show up in the first frame.
  ASSERT_TRUE(LogDistortStretch(document, 1.5, 1));
  document.SetActiveFrame(1);
  // The group is picked anew in frame 1, since the selection was last used for the key in frame 5.
  tools::selectOnly(document, {group});
  ASSERT_TRUE(LogDistortStretch(document, 2, 1));
  const document::Version& version = document.version();
  EXPECT_NEAR(version.box(*version.find(part)).width(), 60 * mm, 2);
  // The start is stretched from 30 to 60 mm. The words of the dimension are compared as well as
  // the box, because the figure could lag behind the geometry.
  EXPECT_EQ(tools::wordsOf(version, *version.find(dimension)), "60");
}

// Two levers turn together with a straight and an angled connector between them. Halfway through
// the turn, the ends of both connectors must still lie on corners of the levers.
TEST_F(Technical, ConnectorsStayOnPartsThatTurnFromFrameToFrame) {
  WVGDoc& document = program.document();
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-60, -60), at(60, 60)));
  for (const Point place : {at(0, 0), at(-40, -50)}) {
    const document::Recipe lever(document::RectangleRecipe{40 * mm, 10 * mm});
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, lever,
                                                     Matrix::translation(place.x, place.y))));
  }
  for (const UINT tool : {cmd::connectorTool, cmd::angledConnectorTool}) {
    ASSERT_TRUE(program.command(tool));
    // Both tools draw from the lower right corner of the first lever to the upper right corner of
    // the second, so each end has a corner to be compared with.
    hand.drag(at(40, 0), at(0, -40));
  }
  ASSERT_TRUE(program.command(cmd::pickTool));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  document.SetActiveFrame(5);
  ASSERT_TRUE(program.command(cmd::insertKeyFrame));
  ASSERT_TRUE(LogDistortRotate(document, toAngle(90), at(0, 0)));
  const document::Version version = document.version().atFrame(3);
  const document::Node& page = *version.find(version.data().activePage);
  std::vector<RealPoint> corners, ends;
  for (const document::Node* const each : version.drawn(page, version.paintedBox(page))) {
    const std::vector<Point>& points = each->path->points;
    // Closed paths are the levers and open ones the connectors. The points are mapped to the page
    // first, because each node has a transformation of its own.
    if (each->path->types.back().isClosed()) {
      for (const Point corner : points)
        corners.push_back(each->transformation.map(RealPoint(corner)));
    } else {
      for (const Point end : {points.front(), points.back()})
        ends.push_back(each->transformation.map(RealPoint(end)));
    }
  }
  // Two connectors with two ends each. Without this count the loop below would pass even if no
  // connector were drawn.
  ASSERT_EQ(ends.size(), 4u);
  for (const RealPoint end : ends)
    EXPECT_TRUE(std::ranges::any_of(
        corners, [&](RealPoint corner) { return length(end - corner) < 0.01 * mm; }));
}

// While a device flies, its angled connectors must be routed again in each frame. Blending the
// bends of two routes could give slanting legs.
TEST_F(Technical, AngledConnectorsRunAlongTheAxesFromFrameToFrame) {
  WVGDoc& document = program.document();
  program.view().ZoomMgr()->ZoomToRect(Rect::between(at(-10, -80), at(140, 40)));
  const document::Recipe device(document::RectangleRecipe{30 * mm, 20 * mm});
  for (const Point place : {at(0, 0), at(80, 0), at(40, -70)}) {
    ASSERT_TRUE(
        tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, device,
                                                     Matrix::translation(place.x, place.y))));
  }
  // Taken before the connectors are drawn, while the devices are the objects there are.
  const document::NodeId plug = hand.objects()[0]->id;
  ASSERT_TRUE(program.command(cmd::angledConnectorTool));
  hand.drag(at(30, 10), at(80, 10));
  hand.drag(at(15, 0), at(40, -60));
  ASSERT_TRUE(program.command(cmd::pickTool));
  tools::selectOnly(document, {plug});
  document.SetActiveFrame(9);
  ASSERT_TRUE(program.command(cmd::insertKeyFrame));
  // Both coordinates change, so the connectors can't stay level or upright just by being shifted.
  ASSERT_TRUE(LogDistortMove(document, {7 * mm, -30 * mm}));
  for (int frame = 1; frame <= 9; ++frame) {
    const document::Version version = document.version().atFrame(frame);
    const document::Node& page = *version.find(version.data().activePage);
    int legs = 0;
    for (const document::Node* const each : version.drawn(page, version.paintedBox(page))) {
      const std::vector<Point>& places = each->path->points;
      if (each->path->types.back().isClosed()) continue;
      // A leg is along an axis when its ends share x or y exactly. The places are compared as they
      // are stored, without mapping them, so no rounding can blur this. The legs of both
      // connectors are counted together.
      for (std::size_t i = 1; i < places.size(); ++i, ++legs)
        EXPECT_TRUE(places[i].x == places[i - 1].x || places[i].y == places[i - 1].y) << frame;
    }
    // At the start the connector between the sides is a single level leg and the one from below
    // needs at least two, which makes three. The count also keeps the test from passing when
    // nothing was checked.
    EXPECT_GT(legs, 2) << frame;
  }
}

/// A block of 40 × 20 × 10 mm that flies 20 mm to the left, up to frame 9.
class FlyingBlock : public Technical {
 protected:
  // The ground plane is made active first, and the block is then put on it with its corner at the
  // origin. Its top is 10 mm up.
  void SetUp() override {
    lookWithoutGrid(at(-60, -60), at(160, 110));
    ASSERT_TRUE(program.command(cmd::planeXZ));
    slide_ = block({}, 0, at(40, 20), 10);
  }
  // Leaves frame 9 active and the moved key frame selected; tests that go on in another frame have
  // to set it themselves. The middle of the flight is frame 5, where the block is 10 mm to the
  // left.
  void fly() {
    ASSERT_TRUE(program.command(cmd::pickTool));
    tools::selectOnly(program.document(), {slide_});
    program.document().SetActiveFrame(9);
    ASSERT_TRUE(program.command(cmd::insertKeyFrame));
    ASSERT_TRUE(LogDistortMove(program.document(), inSpace(-20, 0, 0)));
  }
  // The nodes returned belong to the version kept in the fixture. They hold until the next call,
  // which replaces that version; this goes for boxIn too, as it calls this method.
  std::vector<const document::Node*> seenIn(int frame) {
    version_ = program.document().version().atFrame(frame);
    const document::Node& page = *version_.find(version_.data().activePage);
    return version_.drawn(page, version_.paintedBox(page));
  }
  // The union of the boxes of whatever is drawn in the frame, so anything else in the document
  // counts as well.
  Rect boxIn(int frame) {
    Rect box;
    for (const document::Node* const each : seenIn(frame)) box.include(version_.box(*each));
    return box;
  }
  /// Of width and height, say.
  NumberField field(UINT command, std::size_t number) {
    program.settle();
    return program.numberField(command, number);
  }

  document::NodeId slide_ = document::noNode;
  document::Version version_;
};

// Lines that end on a corner of the block must follow it whether they are drawn before the flight
// is made, afterwards in its first frame, or afterwards in the middle of it.
TEST_F(FlyingBlock, TakesAlongWhatIsDrawnOnItBeforeAndAfterItFlies) {
  (void)block(at(80, 0), 0, at(20, 20), 10);
  WVGDoc& document = program.document();
  // Counted after the second block is drawn, so that undoing down to this number takes away the
  // lines and the flight but leaves both blocks for the next round.
  const std::size_t begun = hand.steps();
  // Zero is no frame but stands for drawing first and flying later; that round draws in frame 1.
  for (const int frame : {0, 1, 5}) {
    SCOPED_TRACE(frame);
    if (frame > 0) fly();
    document.SetActiveFrame(std::max(frame, 1));
    // In frame 5 the corner has gone half of its 20 mm, from 40 to 30. The distance to the other
    // block at 80 mm is then 50 instead of 40.
    const double corner = frame == 5 ? 30 : 40;
    ASSERT_TRUE(program.command(cmd::slantedDimensionTool));
    for (const Point place : {inSpace(corner, 0, 10), inSpace(80, 0, 10)}) hand.click(place);
    hand.move(inSpace(60, -15, 10));
    // Read while the line is still being led, before the click that sets it down.
    EXPECT_EQ(hand.readout(), frame == 5 ? "50" : "40");
    hand.click(inSpace(60, -15, 10));
    ASSERT_TRUE(program.command(cmd::calloutTool));
    for (const Point place : {inSpace(corner, 0, 10), at(60, 30), at(70, 30)}) hand.click(place);
    test_input::type(program.view(), "Slide");
    hand.key(VK_ESCAPE);
    ASSERT_TRUE(program.command(cmd::connectorTool));
    hand.drag(inSpace(corner, 0, 10), inSpace(80, 20, 10));
    // For the first round the flight comes only now, when the lines already hang on the block.
    if (frame == 0) fly();
    // The figures at both ends of the flight don't depend on where the lines were drawn: 80 - 40
    // in frame 1 and 80 - 20 in frame 9.
    for (const auto& [then, gap] : {std::pair(1, "40"), {9, "60"}}) {
      std::vector<std::string> words;
      int ending = 0;
      const RealPoint there(inSpace(then == 1 ? 40 : 20, 0, 10));
      for (const document::Node* const each : seenIn(then)) {
        if (document::isText(*each)) words.push_back(each->details->story->text());
        const bool isLine = each->pathType == document::PathType::connector ||
                            document::isPartOfDimension(version_, *each);
        // Adds one for a line with some point on the corner, however many of its points are there.
        ending += isLine && each->path && std::ranges::any_of(each->path->points, [&](Point end) {
                    return length(each->transformation.map(RealPoint(end)) - there) < 0.1 * mm;
                  });
      }
      // The order counts here: the figure of the dimension is drawn before the words of the
      // callout.
      EXPECT_EQ(words, (std::vector<std::string>{gap, "Slide"})) << then;
      EXPECT_EQ(ending, 2) << then;
    }
    while (hand.steps() > begun) ASSERT_TRUE(program.command(cmd::undo));
  }
}

// Between its key frames the block must give its true sizes on the ground plane, and changes made
// there must reach the last key frame too.
TEST_F(FlyingBlock, IsMeasuredStretchedAndTurnedOnItsPlaneBetweenItsKeyFrames) {
  fly();
  program.document().SetActiveFrame(5);
  // In frame 5 the block reaches from -10 to 30 mm, so this point on its top hits it.
  hand.click(inSpace(20, 10, 10));
  EXPECT_NEAR(field(cmd::objectSize, 0).value().value_or(0), 40 * mm, 0.01 * mm);
  field(cmd::objectSize, 0).change(80 * mm);
  // Stretching one side must leave the other at 20 mm.
  EXPECT_NEAR(field(cmd::objectSize, 1).value().value_or(0), 20 * mm, 0.01 * mm);
  // In isometry a block is as wide on the page when it is turned.
  const Rect before = boxIn(9);
  field(cmd::rotationAngle, 0).change(90);
  // The width on the page goes by the sum of both sides, and 80 + 20 is the same as 20 + 80. A
  // turn on the page instead of on the ground plane would change the box.
  EXPECT_NEAR(boxIn(9).width(), before.width(), 0.01 * mm);
  EXPECT_NEAR(boxIn(9).height(), before.height(), 0.01 * mm);
}

// The height of a body is blended between key frames like its place. The new height is set in
// frame 9 alone, so frame 1 keeps 10 mm.
TEST_F(FlyingBlock, GetsHigherFromFrameToFrame) {
  fly();
  const auto before = boxIn(1).height();
  field(cmd::extrusionDepth, 0).change(30 * mm);
  const auto after = boxIn(9).height();
  // The box has to grow by exactly what the additional 20 mm of height cover on the page, or the
  // halfway value below would prove little.
  ASSERT_NEAR(after - before, length(RealPoint(inSpace(0, 0, 20))), 0.01 * mm);
  // Frame 5 lies midway, where the block is 20 mm high.
  EXPECT_NEAR(boxIn(5).height(), (before + after) / 2, 0.01 * mm);
}

// A place on the page can stand for many places in space. Moving a block over the ground must be
// read as a move at the same height, so the difference between the two tops stays as it was.
TEST_F(Technical, HeightsStayTrueWhenABlockIsLedOverItsBaseToACornerOrByAnArrowKey) {
  lookWithoutGrid(at(-80, -80), at(120, 120));
  WVGDoc& document = program.document();
  // The slab starts 3 mm below zero and is 3 mm thick, which puts its top at height 0, where the
  // other blocks stand.
  block(at(-20, -60), -3, at(140, 140), 3);
  const Point corner = inSpace(54, -12, 0);
  const document::Recipe path(document::RectangleRecipe{30 * mm, 8 * mm});
  filled(document::PathType::rectangle, path,
         then(document.version().data().drawingProfile.matrixOf(EDrawingPlane::xz),
              Matrix::translation(corner.x, corner.y)));
  block(at(0, 30), 0, at(50, 40), 35);
  const document::NodeId garage = block(at(62, 5), 0, at(30, 40), 22);
  ASSERT_TRUE(program.command(cmd::planeXY));
  // The tops are at 35 and 22 mm, which gives 13. Heights are measured on the front plane, and the
  // ground plane is made active again before anything is moved.
  ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(62, 5, 22), inSpace(50, 30, 35), inSpace(55, 0, 0)}),
            "13");
  const document::NodeId height = document.selection().first();
  ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::pickTool));
  const document::Version& version = document.version();
  // By its lower corner, and by the middle of its top.
  for (const Point held : {inSpace(62, 5, 0), inSpace(77, 25, 22)}) {
    tools::selectOnly(document, {garage});
    hand.drag(held, corner);
    EXPECT_EQ(tools::wordsOf(version, *version.find(height)), "13");
    ASSERT_TRUE(program.command(cmd::undo));
  }
  tools::selectOnly(document, {garage});
  hand.key(VK_RIGHT);
  EXPECT_EQ(tools::wordsOf(version, *version.find(height)), "13");
}

// With the front plane active, moves go sideways and upwards. However they are made, the distance
// to the back must stay as measured, although a slanting way on the page could also be read as
// depth.
TEST_F(Technical, ABlockIsAsFarBehindAsBeforeHoweverItIsMovedOnTheFront) {
  use("Cabinet");
  lookWithoutGrid(inSpace(-20, -20, -20), inSpace(120, 100, 80));
  WVGDoc& document = program.document();
  (void)block({}, 0, at(100, 80), 5);
  const document::NodeId rear = block(at(10, 40), 5, at(20, 20), 30);
  const document::NodeId other = block(at(60, 10), 5, at(20, 15), 12);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // On the ground plane this measures from front to back: the corners are 40 and 10 mm behind,
  // which gives 30. Their different heights must not enter the figure.
  ASSERT_EQ(measured(cmd::verticalDimensionTool, {},
                     {inSpace(10, 40, 35), inSpace(60, 10, 17), inSpace(-15, 20, 5)}),
            "30");
  const document::NodeId depth = document.selection().first();
  ASSERT_TRUE(program.command(cmd::planeXY) && program.command(cmd::pickTool));
  const Point way = inSpace(8, 0, 5);
  CTransactionMgr& history = *document.GetTransactionMgr();
  using Side = IDrawAlignDistributeData::Side;
  // Twenty steps in a row, so that a small error in each one would add up to something that shows
  // in the figure.
  const auto byKeys = [&] {
    hand.key(VK_UP);
    for (int i = 0; i < 20; ++i) hand.key(VK_RIGHT);
  };
  const std::pair<const char*, std::function<void()>> moves[] = {
      {"fields and macros", [&] { EXPECT_TRUE(LogDistortMove(document, way)); }},
      {"Transform, Move", [&] { EXPECT_TRUE(technical::moveExactly(document, way, 0)); }},
      {"Align",
       [&] {
         EXPECT_TRUE(
             LogAlign({document, document.handles({other, rear})}, {.isHorizontal = true,
                                                                    .isVertical = true,
                                                                    .horizontal = Side::second,
                                                                    .vertical = Side::second}));
       }},
      {"many small steps", byKeys}};
  for (const auto& [name, move] : moves) {
    tools::selectOnly(document, {rear});
    // A move may take more than one step to undo, as the one by keys does, so the history is wound
    // back to this number rather than by a single step.
    const std::size_t steps = history.GetNumUndos();
    move();
    EXPECT_EQ(figureOf(depth), "30") << name;
    while (history.GetNumUndos() > steps) ASSERT_TRUE(history.Undo());
  }
}

// Alignment goes by a body as it is seen, with its height. With something drawn on a face of a
// body, it goes by the face instead.
TEST_F(Technical, BodiesLineUpByAllThatIsSeenOfThem) {
  WVGDoc& document = program.document();
  const document::NodeId low = block(at(0, 0), 0, at(20, 20), 10);
  const document::NodeId high = block(at(60, 0), 0, at(20, 20), 40);
  // Looks the node up again at each call, because its box changes with the alignments in between.
  const auto seen = [&](document::NodeId id) {
    return boxWithBody(document.version(), *document.version().find(id));
  };
  tools::selectOnly(document, {low, high});
  ASSERT_TRUE(program.command(cmd::alignTop));
  // The heights of 10 and 40 mm differ, so aligning the footprints alone would leave the tops far
  // apart.
  EXPECT_NEAR(double(seen(low).top), double(seen(high).top), 2);
  tools::selectOnly(document, {high});
  ASSERT_TRUE(program.command(cmd::centreOnPage));
  EXPECT_LT(length(seen(high).centre() - program.view().zoom().page().centre()), 2);

  // A bore or a boss comes into the middle of the face on which it is drawn.
  const document::NodeId housing = blockByFront({0, -60, 0}, at(30, 20), 40);
  // Zero leaves the disc flat on the front face, and 10 pulls it out towards the viewer. The
  // middle must be found in both cases.
  for (const int height : {0, 10}) {
    disc(EDrawingPlane::xy, inSpace(5, -60, 5), 3);
    const document::NodeId round = document.selection().first();
    if (height > 0) pullUp(inSpace(0, -height, 0));
    tools::selectOnly(document, {housing, round});
    ASSERT_TRUE(program.command(cmd::alignMiddle) && program.command(cmd::alignCentre));
    const document::Version& version = document.version();
    // These boxes are without the body, unlike those above, since the centres of the drawn faces
    // are what has to meet.
    EXPECT_LT(length(version.box(*version.find(round)).centre() -
                     version.box(*version.find(housing)).centre()),
              2)
        << height;
  }
}

// A block dropped on the top corner of another one must rise to that height, even when no slab
// lies under them and the side plane is active.
TEST_F(Technical, ABlockIsAsHighAsTheOneOntoWhichItIsLaidAlsoWithoutAFloor) {
  lookWithoutGrid(at(-100, -120), at(220, 160));
  WVGDoc& document = program.document();
  (void)block(at(80, 10), 0, at(20, 20), 30);
  const document::NodeId laid = block(at(20, -10), 0, at(10, 10), 10);
  ASSERT_TRUE(program.command(cmd::planeXY));
  (void)measured(cmd::verticalDimensionTool, {},
                 {inSpace(80, 10, 30), inSpace(20, -10, 10), inSpace(60, 0, -20)});
  const document::NodeId height = document.selection().first();
  ASSERT_TRUE(program.command(cmd::planeZY) && program.command(cmd::pickTool));
  tools::selectOnly(document, {laid});
  // The block is held by its lower corner, which goes up to the other's top at 30 mm.
  hand.drag(inSpace(20, -10, 0), inSpace(80, 10, 30));
  // Its top is now at 30 + 10 = 40 mm, and the other's at 30. Left on the ground, it would give
  // 20.
  EXPECT_EQ(figureOf(height), "10");
}

// Going 30 mm to the left and 30 mm to the back cancels out sideways on the page, which leaves a
// move that looks just like lifting. The corner it is led to has to decide that it is a move over
// the floor.
TEST_F(Technical, ABlockThatIsLedToACornerAsFarToTheLeftAsToTheBackStaysOnItsFloor) {
  lookWithoutGrid(at(-80, -80), at(120, 120));
  WVGDoc& document = program.document();
  drawFace(cmd::planeXZ, {0, 0, 0}, at(100, 90));
  drawFace(cmd::planeXZ, {10, 50, 0}, at(20, 8));
  const document::NodeId part = block(at(40, 20), 0, at(12, 9), 6);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Point corner = inSpace(40, 20, 0);
  ASSERT_EQ(
      measured(cmd::horizontalDimensionTool, {}, {inSpace(0, 0, 0), corner, inSpace(-10, 10, 0)}),
      "40");
  const document::NodeId distance = document.selection().first();
  ASSERT_TRUE(program.command(cmd::pickTool));
  tools::selectOnly(document, {part});
  // On the page it goes straight up.
  hand.drag(corner, inSpace(10, 50, 0));
  // The distance from the left edge shrinks from 40 to 10. Lifting the block would have left it at
  // 40.
  EXPECT_EQ(figureOf(distance), "10");
}

/// As when a shelf was pasted over its bracket and is now laid on that.
TEST_F(Technical, APartIsLaidOnACornerThatItCoveredItselfAndNotBesideThatOnTheGrid) {
  // The shelf hides the corner it is to be laid on. While it is dragged, that corner must still
  // attract it, and more strongly than the grid points close by.
  WVGDoc& document = program.document();
  lookWithoutGrid(at(-40, -80), at(120, 90));
  WPrefsDoc& preferences = *document.GetDocPrefs();
  preferences.SetXGridFreq(2.5);
  preferences.SetYGridFreq(2.5);
  preferences.SetSnapToGrid(true);
  (void)block(at(40, 10), 0, at(30, 8), 30);
  const document::NodeId shelf = block(at(20, -10), 30, at(70, 40), 4);
  // Follows the origin of the shelf's outline, so the difference of two calls is exactly the way
  // it was moved.
  const auto place = [&] {
    return document.version().find(shelf)->transformation.map(RealPoint());
  };
  const RealPoint before = place();
  ASSERT_TRUE(program.command(cmd::pickTool));
  // The drop is a little beside the corner, so that snapping has something to correct.
  hand.drag(inSpace(90, 30, 30), hand.beside(inSpace(70, 18, 30), 1, -1));
  // From the shelf's corner at (90, 30) to the bracket's at (70, 18) it is -20 and -12 mm, with no
  // change in height.
  EXPECT_LT(length(place() - before - RealPoint(inSpace(-20, -12, 0))), 0.01 * mm);
}

// Mirroring twice has to bring the parts of an assembly back to their places, in three projections
// and for parts drawn on different planes.
TEST_F(Technical, AnAssemblyOfFootprintsAndFrontsIsAsItWasOnceItWasFlippedTwice) {
  lookWithoutGrid(at(-40, -80), at(200, 120));
  // Used as a live view of the document: the parts looked up through it are drawn later.
  const document::Version& version = program.document().version();
  const std::function<void()> assemblies[] = {
      [&] {
        (void)block(at(-30, -30), -3, at(160, 80), 3);
        (void)blockByFront({40, 10, 0}, at(30, 50), 20);
      },
      [&] {
        (void)block(at(-30, -30), -3, at(160, 80), 3);
        // The left side leans from 40 to 55 mm, so this outline isn't its own mirror image.
        drawByFront({at(40, 0), at(90, 0), at(90, 50), at(55, 50)}, 20);
      },
      // A box of its three faces.
      [&] {
        // Front, top and right side share their edges, so a face that were mirrored differently
        // from the others would come apart from them.
        drawFace(cmd::planeXY, {0, 0, 0}, at(60, 30));
        drawFace(cmd::planeXZ, {0, 0, 30}, at(60, 40));
        drawFace(cmd::planeZY, {60, 0, 0}, at(40, 30));
      }};
  for (const char* name : {"Isometric", "Dimetric", "Cabinet"})
    for (const auto& draw : assemblies) {
      // The difference of the addresses is the index of the assembly.
      SCOPED_TRACE(testing::Message() << name << " " << &draw - assemblies);
      use(name);
      draw();
      ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::selectAllObjects));
      const std::vector<document::NodeId> parts = program.document().selection().ids();
      // Three points that aren't in line fix a transformation completely, so shifts, turns and
      // slants all show up in them.
      const auto corners = [&] {
        std::vector<RealPoint> corners;
        for (const document::NodeId part : parts)
          for (const Point corner : {Point(), at(30, 0), at(0, 30)})
            corners.push_back(version.find(part)->transformation.map(RealPoint(corner)));
        return corners;
      };
      const std::vector<RealPoint> before = corners();
      // The selection stays the same for both flips, so the second one mirrors the result of the
      // first.
      for (int i = 0; i < 2; ++i) ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
      for (std::size_t i = 0; i < before.size(); ++i)
        EXPECT_LT(length(corners()[i] - before[i]), 9) << i;
      // The parts are still selected here, and deleting them gives the next assembly an empty
      // page.
      ASSERT_TRUE(LogObjectDelete(program.document()));
    }
}
