// Objects are seen from one frame to another, and showing another frame is no change.
#include <gtest/gtest.h>

#include "document/Step.h"
#include "document/operations/Arranging.h"
#include "document/operations/Behaviours.h"
#include "document/operations/Containers.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/Symbols.h"
#include "document/operations/TimeLines.h"
#include "platform/document/Drawing.h"

using document::FrameSpan;
using document::TimeLine;

namespace {

class TimeLines : public testing::Test {
 protected:
  ZAdadTransDoc document;

  WNodeHandle add(std::optional<TimeLine> timeLine = {}) {
    const WNodeHandle made = document.handle(drawing::add(document, {drawing::curve({0, 0})})[0]);
    if (timeLine) EXPECT_TRUE(LogObjectTimeLine(made, *timeLine));
    return made;
  }
  const document::Node& node(WNodeHandle handle) const {
    return *document.version().find(handle.GetStaticID());
  }
  FrameSpan frames(WNodeHandle handle) const { return spanOf(document.version(), node(handle)); }
  std::size_t seenIn(int frame) const {
    const document::Version version = document.version().atFrame(frame);
    return version.drawn(*version.pages().front(), {-1000, 20'000, 20'000, -1000}).size();
  }
};

}  // namespace

TEST_F(TimeLines, SayWhenObjectsAreSeen) {
  const WNodeHandle always = add();
  EXPECT_EQ(lastFrame(document.version()), 1);
  const WNodeHandle some = add(TimeLine{3, 6});
  EXPECT_EQ(lastFrame(document.version()), 6);
  EXPECT_EQ(frames(always), (FrameSpan{1, 6}));
  EXPECT_EQ(seenIn(2), 1u);
  EXPECT_EQ(seenIn(3), 2u);
  EXPECT_EQ(seenIn(7), 1u);

  // Another frame is no change, and undo goes back to the frame where a step was made.
  document.markSaved(document.latest());
  document.SetShownFrames({5});
  EXPECT_FALSE(document.isModified());
  const WNodeHandle late = add();
  ASSERT_TRUE(LogObjectCreate({document, {late}}));
  EXPECT_EQ(frames(late), (FrameSpan{5, 6}));
  document.SetShownFrames({1});
  EXPECT_FALSE(document.version().isVisible(node(late)));
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  EXPECT_EQ(document.version().data().shownFrames.active, 5);

  ASSERT_TRUE(LogObjectTimeLineLoop({document, {some}}, true));
  ASSERT_TRUE(LogObjectTimeLine(add(), {1, 12}));
  EXPECT_EQ(appearancesOf(document.version(), node(some)),
            (std::vector<FrameSpan>{{3, 6}, {7, 10}, {11, 12}}));
  EXPECT_EQ(seenIn(8), 3u);
  ASSERT_TRUE(LogObjectDelete({document, {always}}));
  EXPECT_EQ(lastFrame(document.version()), 12);
}

TEST_F(TimeLines, BeginWhereTheUserMakesAnObjectOfWhateverKind) {
  document.SetShownFrames({5});
  using document::Operation;
  for (const Operation operation :
       {Operation::createObject, Operation::createDimension, Operation::paste}) {
    const auto add = [](document::Draft& draft) -> Outcome<std::vector<document::NodeId>> {
      const auto front = document::Spot::frontOf(draft.version().data().activeLayer);
      return std::vector{draft.add(drawing::curve({0, 0}), front)};
    };
    const auto made = addObjects(document, operation, document::Selects::nothing, add);
    ASSERT_TRUE(made);
    EXPECT_EQ(timeLineOf(node(made->front())), TimeLine{.start = 5}) << int(operation);
  }
}

TEST_F(TimeLines, OfPlainPagesBesideAnAnimatedOneAreEmpty) {
  document.SetShownFrames({20});
  const auto startOf = [this](WNodeHandle made) {
    EXPECT_TRUE(LogObjectCreate({document, {made}}));
    return timeLineOf(node(made)).value_or(TimeLine()).start;
  };
  EXPECT_EQ(startOf(add()), 20);
  const WNodeHandle moving = document.handle(document.version().data().activePage);
  ASSERT_TRUE(LogPageCreate(document, {}));
  EXPECT_EQ(startOf(add()), 1) << "the frame was chosen for the other page";
  EXPECT_EQ(startOf(add(TimeLine{20, 30})), 1) << "a copy from there";
  document.SetShownFrames({5});
  EXPECT_EQ(startOf(add()), 5) << "this one is to move, too";
  ASSERT_TRUE(LogPageCreate(document, {}));
  EXPECT_EQ(startOf(add()), 1);
  ASSERT_TRUE(LogPageCleanupDesktop(document, moving));
  EXPECT_EQ(startOf(add()), 5);
  // What was begun there goes on when it has been taken back.
  while (document.version().pages().size() > 1) ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  EXPECT_EQ(startOf(add()), 20);
}

TEST_F(TimeLines, OfGroupsHoldThoseOfTheirMembers) {
  const WNodeHandle early = add(TimeLine{10, 14}), late = add(TimeLine{15, 20});
  const auto group = LogGroup({document, {early, late}});
  ASSERT_TRUE(group);
  ASSERT_TRUE(LogObjectTimeLine(*group, {10, 20}));
  ASSERT_TRUE(LogObjectTimeLineTranslate({document, {*group}}, -20));
  EXPECT_EQ(frames(*group), (FrameSpan{1, 11}));
  EXPECT_EQ(frames(late), (FrameSpan{6, 11}));
  ASSERT_TRUE(LogObjectTimeLineUpdate(*group, {1, 21}, 10, false, true));
  EXPECT_EQ(frames(early), (FrameSpan{1, 9}));
  EXPECT_EQ(frames(late), (FrameSpan{11, 21}));
  ASSERT_TRUE(LogObjectTimeLine(late, {11, 30}));
  EXPECT_EQ(frames(*group), (FrameSpan{1, 30}));
}

TEST_F(TimeLines, OfGroupsHoldForMembersInEveryRound) {
  const WNodeHandle always = add(), early = add(TimeLine{3, 4});
  const auto group = LogGroup({document, {always, early}});
  ASSERT_TRUE(group);
  ASSERT_TRUE(LogObjectTimeLine(*group, {3, 6}));
  EXPECT_EQ(frames(always), (FrameSpan{3, 6}));
  ASSERT_TRUE(LogObjectTimeLineLoop({document, {*group}}, true));
  ASSERT_TRUE(LogObjectTimeLine(add(), {1, 20}));
  for (int frame = 3; frame <= 12; ++frame) {
    const bool isSeen = (frame - 3) % 4 < 2;
    EXPECT_EQ(document.version().atFrame(frame).isVisible(node(early)), isSeen) << frame;
    EXPECT_EQ(isSeenIn(document.version(), node(early), frame), isSeen) << frame;
  }
  // One that is moved within its group begins with the time that it was seen in.
  ASSERT_TRUE(LogObjectTimeLineTranslate({document, {always}}, 1));
  EXPECT_EQ(frames(always), (FrameSpan{4, 7}));
}

TEST_F(TimeLines, AreTakenAlongByWhatLeavesAGroupOrContainer) {
  const WNodeHandle always = add(), late = add(TimeLine{.start = 3});
  const WNodeHandle container = add(TimeLine{1, 20});
  const auto group = LogGroup({document, {always, late}});
  ASSERT_TRUE(group);
  ASSERT_TRUE(LogObjectTimeLine(*group, {2, 10}));
  ASSERT_TRUE(LogUngroup({document, {*group}}));
  EXPECT_EQ(frames(always), (FrameSpan{2, 10}));
  EXPECT_EQ(frames(late), (FrameSpan{3, 10}));

  ASSERT_TRUE(LogInsetraPlaceInside({document, {always}}, container, false));
  ASSERT_TRUE(LogObjectTimeLine(container, {4, 6}));
  ASSERT_TRUE(LogInsetraExtract(document, container));
  EXPECT_EQ(frames(always), (FrameSpan{4, 6}));
}

TEST_F(TimeLines, AreTakenToOtherLayers) {
  const WNodeHandle member = add();
  const auto group = LogGroup({document, {member, add()}});
  ASSERT_TRUE(group);
  ASSERT_TRUE(LogObjectTimeLine(*group, {5, 10}));
  const auto layer = LogLayerCreate(document, {.name = "Parts"});
  ASSERT_TRUE(layer);
  ASSERT_TRUE(LogLayerMoveTo({document, {member}}, *layer));
  EXPECT_EQ(frames(member), (FrameSpan{5, 10}));
}

TEST_F(TimeLines, OfSymbolsAndGroupsBeginWhereTheseArePlaced) {
  const WNodeHandle still = add(), part = add(TimeLine{10, 12});
  ASSERT_TRUE(LogObjectDelete({document, {still}}));
  const auto symbol = LogSymbolCreate({document, {part}}, "Lamp");
  ASSERT_TRUE(symbol);
  EXPECT_EQ(seenIn(10), 1u);
  const WNodeHandle definition = SymbolHelper::GetSymbolDefinitionFromSymbolInstance(*symbol);
  for (const int frame : {1, 20}) {
    document.SetShownFrames({frame});
    const auto placed = LogSymbolPlace(document, definition, {5000, 5000});
    ASSERT_TRUE(placed);
    EXPECT_EQ(seenIn(frame), 1u);
    EXPECT_EQ(seenIn(frame + 3), 0u);
  }
  // So does what is pasted, whose members alone have times.
  const auto group = LogGroup({document, {add(TimeLine{30, 32}), add(TimeLine{31, 32})}});
  ASSERT_TRUE(group);
  document.SetShownFrames({40});
  ASSERT_TRUE(LogObjectCreate({document, {*group}}));
  EXPECT_EQ(seenIn(40), 1u);
  EXPECT_EQ(seenIn(41), 2u);
}

TEST_F(TimeLines, AreFollowedByWhatLeadsToTheirFrames) {
  using Item = BEHAVIORITEM;
  ASSERT_TRUE(LogObjectTimeLine(add(), {1, 40}));
  const Item byNumber{.kind = Item::goTo, .mode = goingTo::frame, .number = 20},
      bySteps{.kind = Item::goTo, .mode = goingTo::step, .number = 10},
      byLabel{.kind = Item::goTo, .text = "Turn"};
  const WNodeHandle button = add();
  ASSERT_TRUE(
      LogBehaviors(button, Each<BEHAVIOR_LIST_PROP>::alike({.records = {byNumber, byLabel}})));
  ASSERT_TRUE(LogFrameBehaviors(document, 12, {.records = {bySteps}}));
  ASSERT_TRUE(LogFrameBehaviors(document, 20, {.label = "Turn"}));
  const auto places = [&](int from) {
    std::vector<int> all;
    for (const Item& item : behavioursOf(node(button)).records)
      all.push_back(frameLedTo(document.version(), 1, item));
    const auto own = behavioursOfFrame(document.version(), from).records;
    all.push_back(own.empty() ? 0 : frameLedTo(document.version(), from, own.front()));
    return all;
  };
  EXPECT_EQ(places(12), (std::vector{20, 20, 22}));
  ASSERT_TRUE(LogFrameNote(document, 20, {.label = "Turns"}));
  ASSERT_TRUE(LogFramesInsert(document, {.frame = 15, .count = 5}));
  EXPECT_EQ(places(12), (std::vector{25, 25, 27}));
  ASSERT_TRUE(LogPageCreate(document, {}));
  ASSERT_TRUE(LogFramesInsert(document, {.frame = 15, .count = 5}));
  EXPECT_EQ(places(12), (std::vector{25, 25, 27})) << "the scenes of its page have not moved";
  ASSERT_TRUE(LogObjectTimeLine(add(), {1, 40}));
  ASSERT_TRUE(LogFramesInsert(document, {.frame = 15, .count = 5}));
  EXPECT_EQ(noteOf(document.version(), 30).label, "Turns");
  EXPECT_EQ(places(12), (std::vector{25, 25, 32})) << "nor have they now, though the label has";
}

TEST_F(TimeLines, MakeRoomForNewFrames) {
  const WNodeHandle around = add(TimeLine{5, 20}), later = add(TimeLine{12, 15}),
                    before = add(TimeLine{3, 10});
  ASSERT_TRUE(LogFrameNote(document, 12, {.label = "Turn"}));
  ASSERT_TRUE(LogFramesInsert(document, {.frame = 10, .count = 3}));
  EXPECT_EQ(frames(around), (FrameSpan{5, 23}));
  EXPECT_EQ(frames(later), (FrameSpan{15, 18}));
  EXPECT_EQ(frames(before), (FrameSpan{3, 10}));
  EXPECT_EQ(noteOf(document.version(), 15).label, "Turn");
  // Also where nothing is seen: a drawing can begin with empty frames.
  ASSERT_TRUE(LogFramesInsert(document, {.frame = 23, .count = 27}));
  EXPECT_EQ(lastFrame(document.version()), 50);
  document.SetShownFrames({10});
  ASSERT_TRUE(LogFramesInsert(document, {.frame = 10, .count = 2, .isBefore = true}));
  EXPECT_EQ(document.version().data().shownFrames.active, 12);
  EXPECT_EQ(frames(before), (FrameSpan{3, 12}));
}

TEST_F(TimeLines, AreNotNeededByWhatIsAlwaysSeen) {
  const WNodeHandle always = add();
  ASSERT_TRUE(LogFramesInsert(document, {.frame = 1, .count = 19}));
  document.SetShownFrames({5});
  ASSERT_TRUE(LogFramesInsert(document, {.frame = 5, .count = 3, .isBefore = true}));
  EXPECT_EQ(document.version().data().shownFrames.active, 8);

  // It stays so in a container.
  const WNodeHandle container = add(TimeLine{10, 12});
  ASSERT_TRUE(LogInsetraPlaceInside({document, {always}}, container, false));
  EXPECT_EQ(frames(container), (FrameSpan{1, 23}));
}
