// An illustrator lets a part fly: by the timeline, its commands and the buttons below the drawing.
#include <chrono>

#include "base/Strings.h"
#include "com/Turn.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/Paper.h"
#include "document/TextFrames.h"
#include "document/operations/Arranging.h"
#include "document/operations/BitmapMaking.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/TimeLines.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Shaping.h"
#include "document/snapping/ObjectPoints.h"
#include "document/snapping/SnapPoint.h"
#include "effects/blend/KeyFrames.h"
#include "effects/blend/TiedKeyFrames.h"
#include "effects/extrusion/Extrusion.h"
#include "harness/Unlogged.h"
#include "harness/User.h"
#include "module/animation/AnimationCommands.h"
#include "module/animation/Player.h"
#include "module/animation/TimelineDrag.h"
#include "module/docview/files/Exporting.h"
#include "module/frame/DockerEvents.h"
#include "module/selection/Hints.h"
#include "names/dialogs/InsertFrames.h"
#include "names/dialogs/Timeline.h"
#include "names/texts/prompts.h"
#include "src/frame/Shapes.h"
#include "tools/connector/ConnectorTool.h"
#include "tools/dimension/Dimension.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/controls/CSliderCtrl.h"
#include "windows/native/TestInput.h"

namespace {

namespace ui = dialogs::Timeline;
using document::FrameSpan;

// Works the timeline docker with mouse input at pixel places, and the drawing with commands or
// direct Log calls, then reads the result from the document's current version. Pixel places come
// from the rows of the tree, so the layer has to be expanded and the program settled before at or
// drag can be used. Node ids are kept by the tests across steps, while spans and key frames are
// looked up anew each time.
class Timeline : public WithShapes {
 protected:
  // The order matters: the command opens the docker, settling lets it appear, and only then can
  // tree find its control. The second settle lets the expanded rows take their places before a
  // test asks for them.
  void SetUp() override {
    ASSERT_TRUE(program->command(cmd::animationTimeline));
    program->settle();
    tree().Expand(drawing().version().data().activeLayer);
    program->settle();
  }
  CWnd& panel() { return *frame().dockerWindow(dockerIds::animation); }
  CRowsCtrl& tree() { return *panel().GetDlgItem<CRowsCtrl>(ui::tree); }
  CWnd& frames() { return *panel().GetDlgItem(ui::frames); }

  /// The middle of a frame beside an object.
  PixelPoint at(document::NodeId object, int frameNumber) {
    // Must agree with the width that the control draws: frame 5 has its middle at 4 * 14 + 7 = 63.
    // The count starts at the left edge of the window, so the place is right only while the
    // columns aren't scrolled.
    constexpr int columnWidth = 14;
    const PixelRect row = tree().GetRowRect(object);
    const PixelPoint place =
        frames().ScreenToClient(tree().ClientToScreen({0, (row.top + row.bottom) / 2}));
    // The row is known in the tree's own coordinates, so its middle goes through screen
    // coordinates to the window of the frames beside it.
    return {(frameNumber - 1) * columnWidth + columnWidth / 2, place.y};
  }
  // Moves in two steps, so that the control sees a drag on its way and not just a jump to the end.
  // From frame 12 to 7 the pointer goes from x = 161 over 126 to 91.
  void drag(document::NodeId object, int from, int to) {
    const PixelPoint start = at(object, from), end = at(object, to);
    test_input::press(frames(), start);
    test_input::move(frames(), {(start.x + end.x) / 2, end.y});
    test_input::move(frames(), end);
    test_input::release(frames(), end);
    program->settle();
  }
  /// From middle to middle.
  document::NodeId connect(document::NodeId from, document::NodeId to) {
    // Both ends are given with a place and a tie to the centre of their part, and the place is
    // worked out from the box as it is in the draft. If the edit fails the caller gets noNode
    // along with the failed expectation.
    document::NodeId wire = document::noNode;
    EXPECT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
      const auto middleOf = [&](document::NodeId part) {
        return tools::End{rounded(draft.version().box(*draft.find(part)).centre()), part,
                          document::snapIndex::centre};
      };
      wire = tools::addConnector(draft, middleOf(from), middleOf(to), false,
                                 document::Spot::frontOf(draft.version().data().activeLayer));
      return Result();
    }));
    return wire;
  }
  FrameSpan span(document::NodeId object) { return spanOf(drawing().version(), node(object)); }
  document::NodeId calloutOn(document::NodeId part) {
    document::NodeId callout = document::noNode;
    EXPECT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
      document::DimensionRecipe recipe;
      recipe.kind = document::DimensionRecipe::Kind::leader;
      // Only the vertex and the text get a place here. The start is left to the tie, which names
      // the part but no point on it.
      recipe.vertex = recipe.text = {0, 60 * mm};
      callout = tools::addDimension(draft, recipe, "1", {{document::LinkRole::start, part}},
                                    document::Spot::frontOf(draft.version().data().activeLayer));
      return Result();
    }));
    return callout;
  }
  // Lists the first frame of each state in the order of the sequence. An object that doesn't fly
  // gives an empty list, which some tests count on.
  std::vector<int> keysOf(document::NodeId object) {
    std::vector<int> keys;
    for (const auto id : sequenceOf(drawing().version(), node(object)))
      keys.push_back(span(id).first);
    return keys;
  }
};

}  // namespace

TEST_F(Timeline, SwitchesLoopsAndLayersBesideTheirRows) {
  const document::NodeId part = draw();
  drawing().SetActiveFrame(5);
  select({part});
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  program->settle();
  // The buttons stand in columns of 22 pixels counted from the right edge of the tree, and the
  // click goes 8 pixels into one. Column 1 is hit at right - 14 and switches the loop; column 2 is
  // hit at right - 36 and switches what is seen.
  const auto push = [this](RowId row, int columnFromRight) {
    const PixelRect place = tree().GetRowRect(row);
    test_input::click(tree(), {tree().GetClientRect().right - 22 * columnFromRight + 8,
                               (place.top + place.bottom) / 2});
    program->settle();
  };
  // Reads the node anew with each call, so the same lambda serves before and after a click.
  const auto loops = [&] { return timeLineOf(node(part))->loop.has_value(); };
  push(part, 1);
  EXPECT_TRUE(loops());
  push(part, 1);
  EXPECT_FALSE(loops());

  const document::NodeId layer = drawing().version().data().activeLayer;
  push(layer, 2);
  EXPECT_FALSE(node(layer).flags.isVisibleItself);
}

TEST_F(Timeline, LetsAPartFly) {
  // The second object never gets a key frame. It shows that the flight of the first neither moves
  // it nor cuts its time short: it is seen for all 12 frames.
  const document::NodeId part = draw(), other = draw({0, 50 * mm});
  ASSERT_TRUE(drawing().GetLastFrameUsed() == 1);
  drawing().SetActiveFrame(12);
  select({part});
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  EXPECT_EQ(keysOf(part), (std::vector{1, 12}));
  ASSERT_TRUE(LogDistortMove(drawing(), {110 * mm, 0}));
  program->settle();
  // The other one stays, and the part has one row for all its states.
  EXPECT_EQ(span(other), (FrameSpan{1, 12}));
  EXPECT_EQ(tree().GetRowsInSight().seen, 4) << "two layers, two objects";

  // A row of the list means the part as it is seen now, also when it is chosen already.
  const PixelRect row = tree().GetRowRect(part);
  select({});
  const std::vector<document::NodeId> keyFrames = sequenceOf(drawing().version(), node(part));
  // The same row stands for different nodes: in frame 12 a click chooses the last key frame, in
  // frame 1 the part itself. The prompt for whole flights must not appear, since a single state is
  // chosen.
  for (const auto& [frameNumber, meant] : {std::pair(12, keyFrames.back()), {1, part}}) {
    drawing().SetActiveFrame(frameNumber);
    program->settle();
    test_input::click(tree(), {row.left + 40, (row.top + row.bottom) / 2});
    program->settle();
    EXPECT_EQ(drawing().selection().ids(), (std::vector{meant})) << frameNumber;
    EXPECT_NE(toolPrompt(program->view()), loadString(texts::promptKeyFrames));
  }

  // A key frame is dragged along the time, as far as its neighbours let it.
  drag(part, 12, 7);
  EXPECT_EQ(keysOf(part), (std::vector{1, 7}));
  EXPECT_EQ(drawing().GetActiveFrame(), 7);
  ASSERT_TRUE(program->command(cmd::undo));
  EXPECT_EQ(keysOf(part), (std::vector{1, 12}));

  // All of it comes back from the file, which opens with its first frame.
  const std::string file = (home->path() / "flight.plx").string();
  // The undo above has put the key frame back to 12, and this is what goes into the file. The ids
  // from before are used again after it is opened, so the file has to keep them too.
  ASSERT_TRUE(drawing().DoSave(file));
  ASSERT_TRUE(program->command(cmd::closeDrawing));
  ASSERT_TRUE(program->app().OpenFile(file));
  program->settle();
  EXPECT_EQ(drawing().GetActiveFrame(), 1);
  EXPECT_EQ(drawing().GetLastFrameUsed(), 12);
  EXPECT_EQ(keysOf(part), (std::vector{1, 12}));
  program->settle();
  // The tree now shows the newly opened drawing, whose layer must be expanded again before at can
  // find the row.
  tree().Expand(drawing().version().data().activeLayer);
  program->settle();

  // Between two key frames the whole object is meant.
  test_input::click(frames(), at(part, 5));
  program->settle();
  // Three nodes are chosen: the two key frames and the blend between them.
  EXPECT_EQ(drawing().selection().size(), 3u);
  EXPECT_EQ(toolPrompt(program->view()), loadString(texts::promptKeyFrames));
  // The new key frame is left as the selection, so the deletion that follows takes just this state
  // away and the flight from 1 to 12 remains.
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  EXPECT_EQ(keysOf(part), (std::vector{1, 5, 12}));
  ASSERT_TRUE(program->command(cmd::deleteSelection));
  EXPECT_EQ(keysOf(part), (std::vector{1, 12}));
}

TEST_F(Timeline, APartStaysWhereItHasComeUntilTheAnimationEnds) {
  const document::NodeId part = draw(), other = draw();
  // Gives this object an end of its own. The key frame at 12 then splits its time, and a third one
  // at 24 holds the state in which it ends, while the part without an end needs just 1 and 12.
  ASSERT_TRUE(LogObjectTimeLine(drawing().handle(other), {.start = 1, .end = 24}));
  drawing().SetActiveFrame(12);
  select({part, other});
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  EXPECT_EQ(keysOf(part), (std::vector{1, 12}));
  EXPECT_EQ(keysOf(other), (std::vector{1, 12, 24})) << "which has an end of its own";
}

TEST_F(Timeline, WhatIsJoinedIsSeenAsLongAsAnyOfIt) {
  const document::NodeId housing = draw();
  drawing().SetActiveFrame(12);
  const document::NodeId boss = draw({30 * mm, 0});
  // Tries both orders, as the result must not depend on which object is named first. The housing
  // is there from the start and the boss from frame 12, and the combined object has no time line
  // at all, so it is seen throughout.
  for (const auto& order : {std::vector{housing, boss}, {boss, housing}}) {
    select({order.front(), order.back()});
    ASSERT_TRUE(program->command(cmd::combine));
    EXPECT_EQ(timeLineOf(node(drawing().selection().first())), std::nullopt);
    ASSERT_TRUE(program->command(cmd::undo));
  }
  // With one that flies, all its steps would be seen at once.
  select({boss});
  drawing().SetActiveFrame(20);
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  const document::NodeId cover = draw();
  // Hides the flying object in a group, so the refusal has to look into groups. After the undo the
  // same object is named directly and must be refused as well.
  const auto group = LogGroup({drawing(), drawing().handles({boss, cover})});
  ASSERT_TRUE(group);
  IDrawShapingData weld;
  EXPECT_FALSE(LogWeld({drawing(), {drawing().handle(housing), *group}}, weld));
  ASSERT_TRUE(program->command(cmd::undo));
  EXPECT_FALSE(LogWeld({drawing(), drawing().handles({housing, boss})}, weld));
}

TEST_F(Timeline, APartThatIsCutInItsFlightComesBackInTime) {
  const document::NodeId part = draw();
  drawing().SetActiveFrame(12);
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  program->settle();
  // A click between the key frames chooses the whole flight and makes 5 the active frame. The
  // paste must still bring back frames 1 and 12 rather than start at the frame where it happens.
  test_input::click(frames(), at(part, 5));
  program->settle();
  ASSERT_TRUE(program->command(cmd::cut));
  ASSERT_TRUE(program->command(cmd::paste));
  EXPECT_EQ(keysOf(drawing().selection().first()), (std::vector{1, 12}));
}

TEST_F(Timeline, PartsThatAreDeletedWithOthersGoFromAllFrames) {
  const document::NodeId part = draw(), other = draw({0, 50 * mm});
  select({part});
  drawing().SetActiveFrame(12);
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  // Frame 12 is active, so the selection begins with the state seen there. Together with another
  // object the deletion means the whole part, and even its first state, which carries the id of
  // the part, has to be gone.
  ASSERT_TRUE(program->command(cmd::selectAllObjects));
  ASSERT_TRUE(program->command(cmd::deleteSelection));
  for (const document::NodeId each : {part, other})
    EXPECT_EQ(drawing().version().find(each), nullptr);
}

TEST_F(Timeline, ALockedPartKeepsItsPlaceInEveryFrame) {
  const User user(frame());
  const document::NodeId part = draw();
  const Rect box = drawing().version().box(node(part));
  drawing().SetActiveFrame(12);
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  ASSERT_TRUE(program->command(cmd::lock));
  // Lies on the lower edge of the part, 8 mm from its left corner, where a press would take hold
  // of it if it weren't locked.
  const PixelPoint place = program->view().zoom().toPixels({8 * mm, 0});
  // Covers both key frames and a frame between them, as the lock was set in frame 12 alone. Each
  // round tries to drag the part 90 pixels to the right.
  for (const int frame : {1, 6, 12}) {
    drawing().SetActiveFrame(frame);
    program->settle();
    test_input::press(program->view(), place);
    test_input::move(program->view(), {place.x + 90, place.y});
    test_input::release(program->view(), {place.x + 90, place.y});
    program->settle();
  }
  for (const document::NodeId key : sequenceOf(drawing().version(), node(part)))
    EXPECT_EQ(drawing().version().box(node(key)), box);
}

TEST_F(Timeline, APartOnItsWayIsMeasuredAndAlignedWhereItIsSeen) {
  const document::NodeId part = draw();
  drawing().SetActiveFrame(12);
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  ASSERT_TRUE(LogDistortMove(drawing(), {110 * mm, 0}));
  const std::vector<document::NodeId> keys = sequenceOf(drawing().version(), node(part));
  drawing().SetActiveFrame(3);
  // In frame 3 neither key frame is seen, so the selection has to name the blend. The part goes
  // 110 mm in 11 steps, so after two of them its left edge lies at 20 mm and its right edge at 60
  // mm.
  select({blendBetween(drawing().version(), keys.front(), keys.back())});
  const auto seen = [this] { return drawing().GetSelectionInfo().GetSelectionBBox(); };
  EXPECT_EQ(seen(), (Rect{20 * mm, 20 * mm, 60 * mm, 0}));
  const filters::Outgoing picture(drawing().drawing(), partOf(drawing(), ExportRange::selection));
  // The picture is as wide as the part in this frame, 40 mm, and not the 150 mm that both ends of
  // the flight cover together.
  EXPECT_NEAR(picture.seenInSmall().area().width(), 40 * mm, mm);
  // The command has to shift the flight so that the state seen in frame 3 gets to the centre.
  // Centring a key frame instead would leave this one beside it.
  ASSERT_TRUE(program->command(cmd::centreOnPage));
  EXPECT_EQ(seen().centre(),
            paperOf(drawing().version(), *drawing().version().pages().front()).centre());
}

TEST_F(Timeline, APartFliesOnAsAPicture) {
  const document::NodeId part = draw();
  drawing().SetActiveFrame(12);
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  ASSERT_TRUE(LogDistortMove(drawing(), {110 * mm, 0}));
  const auto made = LogConvertToBitmap(drawing(), {});
  ASSERT_TRUE(made) << made.reason();
  // The node of the part is replaced and not changed, so the result has to be reached through the
  // returned objects. The first of them is the state of the active frame, 110 mm to the right, and
  // the flight keeps its times.
  EXPECT_EQ(drawing().version().find(part), nullptr);
  EXPECT_EQ(keysOf(made->front().GetStaticID()), (std::vector{1, 12}));
  EXPECT_NEAR(drawing().version().box(node(made->front().GetStaticID())).left, 110 * mm, mm);
}

TEST_F(Timeline, TheCloneOfAPartThatFliesStaysAsLongAsThat) {
  const document::NodeId part = draw();
  drawing().SetActiveFrame(12);
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  // The clone is made from the first state alone, which ends before frame 12. It nevertheless has
  // to take its time from the whole flight.
  drawing().SetActiveFrame(1);
  select({part});
  ASSERT_TRUE(program->command(cmd::clone));
  EXPECT_EQ(span(drawing().selection().first()), (FrameSpan{1, 12}));
}

TEST_F(Timeline, SelectsObjectsOfOtherFramesFromThisOne) {
  const document::NodeId part = draw();
  ASSERT_TRUE(LogObjectTimeLine(drawing().handle(part), {1, 5}));
  select({});
  drawing().SetActiveFrame(12);
  program->settle();
  const PixelRect row = tree().GetRowRect(part);
  // The part is seen from 1 to 5, so nothing of it shows in frame 12. The row chooses it all the
  // same and leaves the active frame alone.
  test_input::click(tree(), {row.left + 40, (row.top + row.bottom) / 2});
  program->settle();
  EXPECT_EQ(drawing().selection().ids(), std::vector{part});
  EXPECT_EQ(drawing().GetActiveFrame(), 12);
}

TEST_F(Timeline, KeepsCalloutsOnThePartsThatFly) {
  using document::LinkRole;
  const document::NodeId part = draw();
  document::DimensionRecipe recipe;
  recipe.kind = document::DimensionRecipe::Kind::leader;
  recipe.start = recipe.end = {40 * mm, 20 * mm};
  recipe.vertex = {60 * mm, 60 * mm};
  recipe.text = {70 * mm, 60 * mm};
  document::NodeId callout = document::noNode;
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    // Must name the same corner as the start of the recipe, the upper right one at 40 and 20 mm,
    // because the checks below look for the line's end there.
    constexpr int upperRight = document::snapIndex::firstCorner - 1;
    callout = tools::addDimension(draft, recipe, "1", {{LinkRole::start, part, upperRight}},
                                  document::Spot::frontOf(draft.version().data().activeLayer));
    return Result();
  }));
  // How many lines end on the part's corner in a frame, and how many there are.
  const auto lines = [&](int frameNumber) {
    // Looks at what is drawn in the frame instead of at key frames, so the states in between are
    // checked too. The part is known by its size of 40 by 20 mm and the callout's line by its open
    // path.
    const document::Version version = drawing().version().atFrame(frameNumber);
    constexpr std::int32_t far = 1'000'000'000;
    std::pair<int, int> count;
    std::vector<Point> ends;
    Point corner;
    for (const document::Node* each :
         version.drawn(*version.pages().front(), {-far, far, far, -far})) {
      if (!each->path || each->path->isEmpty()) continue;
      const Rect box = version.box(*each);
      if (std::abs(box.width() - 40 * mm) < 5 && std::abs(box.height() - 20 * mm) < 5) {
        corner = {box.right, box.top};
      } else if (!each->path->types.back().isClosed()) {
        for (const Point point : each->path->points)
          ends.push_back(each->transformation.map(point));
        ++count.second;
      }
    }
    // Compares after the loop has ended, as a line may be drawn before the part whose corner it is
    // compared with. The expected pair of 1 and 1 means one line of which one point lies on the
    // corner.
    for (const Point end : ends)
      count.first += std::abs(end.x - corner.x) < 20 && std::abs(end.y - corner.y) < 20;
    return count;
  };
  const auto expectTied = [&](std::initializer_list<int> frames) {
    for (const int each : frames) EXPECT_EQ(lines(each), std::pair(1, 1)) << each;
  };
  expectTied({1});
  drawing().SetActiveFrame(12);
  select({part});
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  ASSERT_TRUE(LogDistortMove(drawing(), {110 * mm, 30 * mm}));
  expectTied({1, 2, 7, 11, 12});
  EXPECT_EQ(keysOf(callout), (std::vector{1, 12}));

  // They say the same in all frames.
  const std::vector<document::NodeId> callouts = sequenceOf(drawing().version(), node(callout));
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    setStory(draft, tools::textObjectOf(draft.version(), callouts.back()), text::Story::of("2"));
    return Result();
  }));
  for (const document::NodeId each : callouts)
    EXPECT_EQ(tools::wordsOf(drawing().version(), node(each)), "2");

  // They begin again with the part.
  ASSERT_TRUE(LogFramesInsert(drawing(), {.frame = 12, .count = 12}));
  select({part});
  ASSERT_TRUE(program->command(cmd::loopSequence));
  expectTied({1, 12, 14, 24});
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(program->command(cmd::undo));

  // Deleted, they leave nothing behind in other frames, nor does the part.
  const auto remove = [&](std::initializer_list<document::NodeId> objects) {
    drawing().SetActiveFrame(1);
    select(objects);
    ASSERT_TRUE(program->command(cmd::deleteSelection));
  };
  remove({callout});
  for (const int each : {1, 2, 12}) EXPECT_EQ(lines(each).second, 0) << each;
  ASSERT_TRUE(program->command(cmd::undo));
  remove({callout, part});
  for (const int each : {1, 2, 12}) EXPECT_EQ(lines(each).second, 0) << each;
  ASSERT_TRUE(program->command(cmd::undo));
  expectTied({1, 2, 12});

  // In a group that flies they keep no key frames, as the part doesn't.
  select({callout, part});
  ASSERT_TRUE(program->command(cmd::groupObjects));
  // The key frame belongs to the group now, so the callout and the part must give the same list.
  // The two undos take back the key frame and the group, and the flight from 1 to 12 is there
  // again.
  drawing().SetActiveFrame(14);
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  EXPECT_EQ(keysOf(callout), keysOf(part));
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(program->command(cmd::undo));

  // They go with the times of the part, and with its key frames.
  const document::NodeId last = sequenceOf(drawing().version(), node(part)).back();
  // Only the part's last state gets a new start, and the callout has to follow from 12 to 8
  // without being named.
  ASSERT_TRUE(LogObjectTimeLine(drawing().handle(last), {.start = 8}));
  expectTied({1, 4, 8, 9});
  // Asks for 5 to 9 but gets 8 to 9: the start of a tied callout is held by its part, while its
  // end can be chosen.
  ASSERT_TRUE(LogObjectTimeLine(drawing().handle(callouts.back()), {5, 9}));
  EXPECT_EQ(span(callouts.back()), (FrameSpan{8, 9}));
  ASSERT_TRUE(program->command(cmd::undo));
  drawing().SetActiveFrame(4);
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  ASSERT_TRUE(LogDistortMove(drawing(), {0, 50 * mm}));
  expectTied({1, 3, 4, 6, 8, 9});
  // Index 1 means another key frame in each round. First the sequence is 1, 4, 8 and the one at 4
  // goes; then it is 1, 8 and the one at 8 goes, this time with the callout selected too. After
  // that neither flies any longer.
  for (const int each : {4, 8}) {
    drawing().SetActiveFrame(each);
    // Alone, and together with its callout.
    select({sequenceOf(drawing().version(), node(part))[1]});
    if (each == 8) ASSERT_TRUE(program->command(cmd::selectAllObjects));
    ASSERT_TRUE(program->command(cmd::deleteKeyFrame));
    expectTied({1, 3, 9});
  }
  EXPECT_TRUE(keysOf(callout).empty());

  // One that is tied to nothing flies by itself.
  drawing().SetActiveFrame(4);
  select({callout});
  // A tied callout takes its key frames from its part, so one of its own is refused. Once the
  // links are emptied the same call succeeds.
  EXPECT_FALSE(LogKeyFrameInsert(drawing(), 4));
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    draft.link(callout, {});
    return Result();
  }));
  EXPECT_TRUE(LogKeyFrameInsert(drawing(), 4));
}

TEST_F(Timeline, KeepsCalloutsOnBodiesThatFlyAndChange) {
  using document::LinkRole;
  const document::NodeId part = draw();
  const auto deepen = [&](Point way) {
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack, .point = way};
    ASSERT_TRUE(LogExtrude(drawing(), Each<effects::Extrusion>::alike(body)));
  };
  deepen({20 * mm, 10 * mm});
  // The upper right corner of the part, 40 and 20 mm, shifted by the depth of 20 and 10 mm.
  const Point corner{60 * mm, 30 * mm};
  const document::NodeId side =
      partsOf(drawing().version(),
              effectFor(drawing().version(), node(part), document::PathType::extrude))
          .back();
  // Searches the number of the point that lies on this corner, as the order of the side's points
  // isn't fixed here. The loop relies on the side having such a point.
  int point = 0;
  while (rounded(objectPoint(drawing().version(), node(side), point).value()) != corner) ++point;
  document::DimensionRecipe recipe;
  recipe.kind = document::DimensionRecipe::Kind::leader;
  recipe.start = recipe.end = corner;
  recipe.vertex = recipe.text = {60 * mm, 60 * mm};
  document::NodeId callout = document::noNode;
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    callout = tools::addDimension(draft, recipe, "1", {{LinkRole::start, side, point}},
                                  document::Spot::frontOf(draft.version().data().activeLayer));
    return Result();
  }));

  // The last key frame begins as the one before, whose body shows other sides than the first.
  drawing().SetActiveFrame(11);
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  ASSERT_TRUE(LogDistortMove(drawing(), {100 * mm, 0}));
  // Changes the body of the second state alone. Its depth now goes downwards, so the side that the
  // callout is tied to has to be matched with one of a differently built body.
  deepen({20 * mm, -10 * mm});
  drawing().SetActiveFrame(21);
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  std::vector<Point> ends;
  for (const document::NodeId each : sequenceOf(drawing().version(), node(callout)))
    ends.push_back(tools::dimensionOf(node(each))->start);
  // The corner after the move and with the new depth: 40 + 100 + 20 = 160 mm across and 20 - 10 =
  // 10 mm up. It is expected twice, as the key frame at 21 starts as a copy of the one at 11.
  const Point later{160 * mm, 10 * mm};
  EXPECT_EQ(ends, (std::vector{corner, later, later}));
}

TEST_F(Timeline, ACalloutThatWasLetGoStaysAwayWhenItsPartMovesOn) {
  const document::NodeId part = draw(), callout = calloutOn(part);
  // The first round gives the callout its key frame at 12 and then ends it at 14. In the second
  // the part gets one at 36, but the callout keeps 1 and 12 and isn't seen in 36, since a chosen
  // end counts for more than following the part.
  for (const int frame : {12, 36}) {
    drawing().SetActiveFrame(frame);
    select({part});
    ASSERT_TRUE(program->command(cmd::insertKeyFrame));
    EXPECT_EQ(keysOf(callout), (std::vector{1, 12}));
    const document::NodeId last = sequenceOf(drawing().version(), node(callout)).back();
    EXPECT_EQ(isSeenIn(drawing().version(), node(last), frame), frame == 12);
    ASSERT_TRUE(LogObjectTimeLine(drawing().handle(last), {.start = 12, .end = 14}));
  }
}

TEST_F(Timeline, ACalloutOfALaterStepIsSeenFromThereAndGoesAlong) {
  const document::NodeId part = draw();
  const auto label = [&](int frame) {
    drawing().SetActiveFrame(frame);
    document::NodeId callout = document::noNode;
    EXPECT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
      document::DimensionRecipe recipe;
      recipe.kind = document::DimensionRecipe::Kind::leader;
      recipe.start = recipe.end = {40 * mm, 20 * mm};
      recipe.vertex = recipe.text = {0, 60 * mm};
      constexpr int corner = document::snapIndex::firstCorner - 1;
      callout = tools::addDimension(draft, recipe, "1", {{document::LinkRole::start, part, corner}},
                                    document::Spot::frontOf(draft.version().data().activeLayer));
      return Result();
    }));
    // The callout made without a log entry is passed on as a newly created object while the given
    // frame is active. From this it gets its start, which the first expectation on its key frames
    // shows.
    EXPECT_TRUE(LogObjectCreate({drawing(), {drawing().handle(callout)}}));
    return callout;
  };
  const document::NodeId before = label(12);
  const auto insertKeyFrame = [&](int frame) {
    drawing().SetActiveFrame(frame);
    select({part});
    ASSERT_TRUE(program->command(cmd::insertKeyFrame));
    ASSERT_TRUE(LogDistortMove(drawing(), {10 * mm, 0}));
  };
  // Each key frame moves the part 10 mm further than the one before. The second callout is made
  // between the calls, so that it meets a part already flying and still names the part's first
  // node as its tie.
  for (const int frame : {12, 24}) insertKeyFrame(frame);
  const document::NodeId after = label(24);
  insertKeyFrame(36);
  const auto expectTied = [&](document::NodeId callout, const std::vector<int>& frames) {
    const document::Version& version = drawing().version();
    std::vector<int> keys;
    for (const auto id : sequenceOf(version, node(callout))) {
      keys.push_back(span(id).first);
      // Turns the frame into the distance the part has gone by then: 12 / 12 gives 10 mm, 24 gives
      // 20 mm and 36 gives 30 mm.
      const std::int32_t way = (keys.back() / 12) * 10 * mm;
      EXPECT_EQ(tools::dimensionOf(node(id))->start, (Point{40 * mm + way, 20 * mm}))
          << keys.back();
    }
    EXPECT_EQ(keys, frames);
  };
  expectTied(before, {12, 24, 36});
  expectTied(after, {24, 36});

  // It holds on to its part also when the key frames go with which it came.
  for (const int frame : {36, 24}) {
    drawing().SetActiveFrame(frame);
    select({sequenceOf(drawing().version(), node(part)).back()});
    ASSERT_TRUE(program->command(cmd::deleteKeyFrame));
  }
  const document::NodeId last = sequenceOf(drawing().version(), node(part)).back();
  EXPECT_EQ(effects::linesTiedTo(drawing().version(), {last}).size(), 2u);
}

TEST_F(Timeline, ACalloutThatWasLetGoStaysAwayWhenItsPartTakesAnotherWayOrSpeed) {
  const document::NodeId part = draw(), callout = calloutOn(part);
  const auto insertAt = [&](int frame) {
    drawing().SetActiveFrame(frame);
    select({part});
    EXPECT_TRUE(program->command(cmd::insertKeyFrame));
  };
  const auto lastOf = [&](document::NodeId object) {
    return sequenceOf(drawing().version(), node(object)).back();
  };
  insertAt(12);
  ASSERT_TRUE(LogObjectTimeLine(drawing().handle(lastOf(callout)), {.start = 12, .end = 14}));
  // The new key frame splits the way before the callout's last state. That state keeps the chosen
  // end of 14, and the callout just gets one more key frame at 6.
  insertAt(6);
  EXPECT_EQ(keysOf(callout), (std::vector{1, 6, 12}));
  EXPECT_EQ(timeLineOf(node(lastOf(callout)))->end, 14);
  // The start moves to 18, past the chosen end of 14. As a span can't end before it begins, the
  // end is raised to 18 and the callout is seen for that one frame.
  ASSERT_TRUE(LogObjectTimeLine(drawing().handle(lastOf(part)), {.start = 18}));
  EXPECT_EQ(keysOf(callout), (std::vector{1, 6, 18}));
  EXPECT_EQ(timeLineOf(node(lastOf(callout)))->end, 18);
}

TEST_F(Timeline, KeepsConnectorsBetweenPartsThatFly) {
  const document::NodeId one = draw(), other = draw({0, 100 * mm});
  document::NodeId connector = document::noNode;
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    // One end lies on the centre, the other anywhere on its part.
    connector = tools::addConnector(draft, {{20 * mm, 10 * mm}, one, document::snapIndex::centre},
                                    {{30 * mm, 105 * mm}, other}, false,
                                    document::Spot::frontOf(draft.version().data().activeLayer));
    return Result();
  }));
  drawing().SetActiveFrame(11);
  select({one, other});
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  ASSERT_TRUE(LogDistortMove(drawing(), {100 * mm, 0}));
  EXPECT_EQ(keysOf(connector), (std::vector{1, 11}));
  for (const int each : {1, 2, 6, 11}) {
    const document::Version version = drawing().version().atFrame(each);
    // 100 mm in 10 steps make 10 mm for each frame. In frame 6 the connector has gone 50 mm and
    // its box reaches from 70 to 80 mm, while its height stays as it was.
    const std::int32_t way = (each - 1) * 10 * mm;
    const Rect expected{20 * mm + way, 105 * mm, 30 * mm + way, 10 * mm};
    const auto drawn = version.drawn(*version.pages().front(), expected);
    EXPECT_TRUE(std::ranges::any_of(drawn, [&](const document::Node* node) {
      const Rect box = version.box(*node);
      return std::abs(box.left - expected.left) < 5 && std::abs(box.right - expected.right) < 5 &&
             std::abs(box.top - expected.top) < 5 && std::abs(box.bottom - expected.bottom) < 5;
    })) << each;
  }

  // What a part has brought goes with it.
  drawing().SetActiveFrame(15);
  // A key frame on one of the two parts is enough to give the connector one. Cutting this state
  // has to take that key frame of the connector along, but not those at 1 and 11.
  select({other});
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  EXPECT_EQ(keysOf(connector), (std::vector{1, 11, 15}));
  ASSERT_TRUE(program->command(cmd::cut));
  EXPECT_EQ(keysOf(connector), (std::vector{1, 11}));
}

TEST_F(Timeline, AWireInAGroupThatFliesGoesOnLeadingToAPartOutside) {
  const document::NodeId lamp = draw(), plug = draw({0, 100 * mm});
  // The wire lies in the group with the plug, while the lamp stays outside. Moving the group alone
  // would carry both ends of the wire away from the lamp.
  ASSERT_TRUE(LogGroup({drawing(), drawing().handles({plug, connect(lamp, plug)})}));
  drawing().SetActiveFrame(11);
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  ASSERT_TRUE(LogDistortMove(drawing(), {100 * mm, 0}));
  ASSERT_TRUE(LogDistortMove({drawing(), {drawing().handle(lamp)}}, {0, -30 * mm}));
  for (const int each : {1, 6, 11}) {
    const document::Version version = drawing().version().atFrame(each);
    const document::Node& page = *version.pages().front();
    const auto drawn = version.drawn(page, version.paintedBox(page));
    EXPECT_TRUE(std::ranges::any_of(drawn, [&](const document::Node* node) {
      const Rect box = version.box(*node);
      // The lamp's middle went from 10 down to -20 mm in all frames, and the plug's middle stays
      // at 110 mm. The width grows with the flight of the group: 0 in frame 1, 50 mm in frame 6
      // and 100 mm in frame 11.
      return std::abs(box.bottom + 20 * mm) < 5 && std::abs(box.top - 110 * mm) < 5 &&
             std::abs(box.width() - (each - 1) * 10 * mm) < 5;
    })) << each;
  }
}

TEST_F(Timeline, AWireThatLightsUpStaysLitWhenItsOtherDeviceGetsAKeyFrame) {
  const document::NodeId lamp = draw(), plug = draw({0, 100 * mm}), wire = connect(lamp, plug);
  // Looks for the last state with each call, as the key frame on the plug adds a later one.
  const auto last = [&] { return sequenceOf(drawing().version(), node(wire)).back(); };
  ASSERT_TRUE(LogKeyFrameInsert({drawing(), {drawing().handle(lamp)}}, 10));
  drawing().SetActiveFrame(10);
  select({last()});
  const fills::Fill red(colour::Colour::rgb(255, 0, 0));
  ASSERT_TRUE(LogLook(drawing(), fills::alike(red)));
  // Gives the wire a state at 20, which has to be built from the red one at 10 and not from the
  // first, whose look was never changed.
  ASSERT_TRUE(LogKeyFrameInsert({drawing(), {drawing().handle(plug)}}, 20));
  EXPECT_EQ(span(last()).first, 20);
  EXPECT_EQ(fillOf(last()), red);
}

TEST_F(Timeline, SaysHowLongTheLastStateStaysBeforeTheObjectBeginsAgain) {
  const document::NodeId part = draw();
  drawing().SetActiveFrame(5);
  ASSERT_TRUE(program->command(cmd::insertKeyFrame));
  ASSERT_TRUE(LogFramesInsert(drawing(), {.frame = 5, .count = 15}));
  program->settle();
  const document::NodeId last = sequenceOf(drawing().version(), node(part)).back();
  EXPECT_EQ(span(last), (FrameSpan{5, 20}));
  // Takes hold of the end of the last state, not of a key frame, so its start stays at 5 and only
  // the time it remains is shortened.
  drag(part, 20, 8);
  EXPECT_EQ(span(last), (FrameSpan{5, 8}));
  ASSERT_TRUE(program->command(cmd::loopSequence));
  // The object now repeats every 8 frames, and its last state is seen from 5 to 8 and again from
  // 13 to 16. Frames 9, 12 and 17 fall on 1, 4 and 1 of a run, where it isn't seen.
  for (const int frame : {8, 14, 16}) EXPECT_TRUE(isSeenIn(drawing().version(), node(last), frame));
  for (const int frame : {1, 9, 12, 17})
    EXPECT_FALSE(isSeenIn(drawing().version(), node(last), frame));
}

TEST_F(Timeline, MovesKeyFramesTogetherUpToTheNextOne) {
  // Inserted out of order to show that the sequence is sorted by time and not by when a key frame
  // was made.
  const document::NodeId part = draw();
  for (const int frameNumber : {15, 5, 10})
    ASSERT_TRUE(LogKeyFrameInsert({drawing(), {drawing().handle(part)}}, frameNumber));
  const std::vector<document::NodeId> keys = sequenceOf(drawing().version(), node(part));
  ASSERT_EQ(keysOf(part), (std::vector{1, 5, 10, 15}));
  const auto dragBoth = [&](int from, int to) {
    select({keys[1], keys[2]});
    animation::TimelineDrag drag(drawing(), from, false);
    drag.moveTo(to);
    drag.finish();
  };
  // Asks for 14 frames, but the later of the two is stopped by the one at 15, so both go 4 frames.
  // Back again 8 are asked for, and as frame 1 is taken the earlier one stops at 2 after 7 frames.
  // The distance of 5 between them is kept.
  dragBoth(5, 19);
  EXPECT_EQ(keysOf(part), (std::vector{1, 9, 14, 15}));
  dragBoth(9, 1);
  EXPECT_EQ(keysOf(part), (std::vector{1, 2, 7, 15}));
}

TEST_F(Timeline, ChangesWhenObjectsAreSeen) {
  const document::NodeId part = draw();
  ASSERT_TRUE(LogFramesInsert(drawing(), {.frame = 1, .count = 19}));
  program->settle();
  // What is dragged decides what changes: the last frame moves the end, the first one moves the
  // start, and a frame in between shifts the whole span, here by 3 from 4 to 10 to 7 to 13.
  drag(part, 20, 10);
  EXPECT_EQ(span(part), (FrameSpan{1, 10}));
  drag(part, 1, 4);
  EXPECT_EQ(span(part), (FrameSpan{4, 10}));
  drag(part, 6, 9);
  EXPECT_EQ(span(part), (FrameSpan{7, 13}));
  ASSERT_TRUE(program->command(cmd::undo));
  EXPECT_EQ(span(part), (FrameSpan{4, 10}));
  // Where nothing is seen nothing is selected.
  test_input::click(frames(), at(part, 15));
  program->settle();
  EXPECT_TRUE(drawing().selection().isEmpty());
  EXPECT_EQ(drawing().GetActiveFrame(), 15);

  inDialog(cmd::deleteFrames, [](CDialog& dialog) {
    // The second choice takes the frames before the active one, 10 to 14 from frame 15. The span
    // loses its last frame and ends at 9, and 15 of the 20 frames remain.
    enter(dialog, 101, "5");
    dialog.CheckRadioButton(200, 201, 201);
  });
  EXPECT_EQ(drawing().GetLastFrameUsed(), 15);
  EXPECT_EQ(span(part), (FrameSpan{4, 9}));
}

TEST_F(Timeline, WhatAMacroDrawsOutlivesTheDragThatItEnds) {
  const document::NodeId part = draw(), other = draw();
  ASSERT_TRUE(LogFramesInsert(drawing(), {.frame = 1, .count = 19}));
  program->settle();
  const std::int32_t left = drawing().version().box(node(other)).left;
  test_input::press(frames(), at(part, 20));
  test_input::move(frames(), at(part, 10));
  // The drawing shows the new span while the button is still down, so there is something to take
  // back when the macro steps in.
  EXPECT_EQ(span(part), (FrameSpan{1, 10}));
  {
    const com::MacrosTurn macros(com::MacrosTurn::Cause::event);
    ASSERT_TRUE(LogDistortMove({drawing(), {drawing().handle(other)}}, {1000, 0}));
  }
  test_input::move(frames(), at(part, 5));
  test_input::release(frames(), at(part, 5));
  program->settle();
  EXPECT_EQ(span(part), (FrameSpan{1, 20}));
  EXPECT_EQ(drawing().version().box(node(other)).left, left + 1000);
}

TEST_F(Timeline, ShowsFaintFramesInItsOwnDrawingAlone) {
  // The reference keeps naming this drawing, whereas drawing() gives whichever is in front. The
  // faint frames go along to the one in front, and the first gets them back when the other closes;
  // closing the docker switches them off.
  WVGDoc& first = drawing();
  const auto hasSkin = [](const WVGDoc& document) {
    return document.version().data().shownFrames.hasOnionSkin();
  };
  test_input::click(*panel().GetDlgItem(ui::onionSkin), {5, 5});
  program->settle();
  EXPECT_TRUE(hasSkin(first));
  ASSERT_TRUE(program->command(cmd::newDrawing));
  program->settle();
  EXPECT_FALSE(hasSkin(first));
  EXPECT_TRUE(hasSkin(drawing()));
  ASSERT_TRUE(program->command(cmd::closeDrawing));
  program->settle();
  EXPECT_TRUE(hasSkin(first));
  ASSERT_TRUE(program->command(cmd::animationTimeline));
  EXPECT_FALSE(hasSkin(first));
}

TEST_F(Timeline, ItsMarksOfFaintFramesStayInTheAnimation) {
  draw();
  ASSERT_TRUE(LogFramesInsert(drawing(), {.frame = 1, .count = 19}));
  drawing().SetActiveFrame(2);
  test_input::click(*panel().GetDlgItem(ui::onionSkin), {5, 5});
  program->settle();
  const auto dragMarks = [this](int from, int to) {
    // The marks lie in a strip at a fixed height above the rows, so at, which needs a row, doesn't
    // serve here. The columns are reckoned in the same way.
    constexpr int columnWidth = 14, marks = 18;
    const auto middle = [&](int frame) {
      return PixelPoint{(frame - 1) * columnWidth + columnWidth / 2, marks};
    };
    test_input::press(frames(), middle(from));
    test_input::move(frames(), middle(to));
    test_input::release(frames(), middle(to));
    program->settle();
    return drawing().version().data().shownFrames;
  };
  // The numbers are the active frame and how many faint frames come before and after it. Dragging
  // a mark shifts both together: from 7 to 6 one after becomes none and one before becomes two.
  // With frame 2 active a second one before would be frame 0, so the first drag changes nothing.
  EXPECT_EQ(dragMarks(3, 1), (document::ShownFrames{2, 1, 1})) << "there is nothing before frame 1";
  EXPECT_EQ(dragMarks(2, 6), (document::ShownFrames{6, 1, 1})) << "the active frame is held";
  EXPECT_EQ(dragMarks(7, 6), (document::ShownFrames{6, 2, 0}));
}

TEST_F(Timeline, PlaysInTheWindow) {
  // With a single frame there is nothing to play. Two more frames make the command available.
  EXPECT_FALSE(state(cmd::playAnimation).isEnabled());
  draw();
  ASSERT_TRUE(LogFramesInsert(drawing(), {.frame = 1, .count = 2}));
  drawing().SetFrameRate(50);
  program->settle();
  std::vector<int> played;
  const Subscription listening = animation::framePlayed().listen([&](const auto& frame) {
    played.push_back(frame.now);
    // Stops at the fourth frame, enough to see that after frame 3 it begins again with 1. The
    // playing ends from within its own news.
    if (played.size() == 4) animation::stop(frame.document);
  });
  // Marks the present state as saved, so the check on isModified below sees only what playing
  // itself might change.
  drawing().markSaved(drawing().latest());
  ASSERT_TRUE(program->command(cmd::playAnimation));
  EXPECT_TRUE(drawing().IsAnimationPlaying());
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
  // Settling lets the player go on. The limit of ten seconds makes a player that never stops fail
  // the test instead of holding it up.
  while (drawing().IsAnimationPlaying() && std::chrono::steady_clock::now() < end)
    program->settle();
  EXPECT_EQ(played, (std::vector{1, 2, 3, 1})) << "with the frame in which it begins";
  EXPECT_FALSE(drawing().isModified());

  // A drawing can be closed while it plays.
  ASSERT_TRUE(program->command(cmd::playAnimation));
  // Without changes to save, the close has to deal with nothing but the running player.
  drawing().SetModifiedFlag(false);
  EXPECT_TRUE(program->command(cmd::closeDrawing));
  program->settle();
}

TEST_F(Timeline, FollowsTheFrameThatIsSeen) {
  const auto first = [this] { return panel().GetDlgItem<CScrollBar>(ui::columns)->GetScrollPos(); };
  // Compares with the position found at the start, so the test doesn't depend on how the scroll
  // bar counts its columns.
  const int before = first();
  drawing().SetActiveFrame(500);
  program->settle();
  EXPECT_GT(first(), before);
  drawing().SetActiveFrame(1);
  program->settle();
  EXPECT_EQ(first(), before);
}
