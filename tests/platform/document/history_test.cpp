// Steps of a document's history: what undo, redo, provisional work and failures leave behind.
#include <gmock/gmock.h>

#include "com/Turn.h"
#include "document/Answer.h"
#include "document/Interlude.h"
#include "document/LongSteps.h"
#include "document/OneStep.h"
#include "document/OpenSteps.h"
#include "document/Step.h"
#include "document/TransactionTable.h"
#include "document/Trial.h"
#include "document/UnderWay.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "harness/Unlogged.h"
#include "platform/document/Drawing.h"

using document::NodeId;
using testing::ElementsAre;

namespace {

class History : public testing::Test {
 protected:
  ZAdadTransDoc document;
  CTransactionMgr& history = *document.GetTransactionMgr();
  CTreeMgr& tree = *document.TreeMgr();

  /// Selected curves, made in a step of their own.
  std::vector<NodeId> draw(std::vector<Point> places) {
    std::vector<document::Node> nodes;
    for (const Point at : places) nodes.push_back(drawing::curve(at));
    const auto ids = drawing::add(document, std::move(nodes));
    tree.restore(document::Selection(ids));
    EXPECT_TRUE(LogObjectCreate(document));
    return ids;
  }
  bool move(std::int32_t dx, std::int32_t dy) { return LogDistortMove(document, {dx, dy}).ok(); }
  std::int32_t left(NodeId id) const { return document.handle(id).GetObjectBBox().left; }
};

TEST_F(History, UndoAndRedoBringObjectsAndSelectionBack) {
  const auto ids = draw({{0, 0}, {50000, 0}});
  ASSERT_TRUE(LogObjectDelete(document));
  EXPECT_FALSE(document.handle(ids[0]));
  EXPECT_TRUE(document.selection().isEmpty());

  ASSERT_TRUE(history.Undo());
  EXPECT_TRUE(document.handle(ids[0]));
  EXPECT_EQ(document.selection().ids(), ids);
  ASSERT_TRUE(history.Undo());
  EXPECT_FALSE(document.handle(ids[0]));
  EXPECT_FALSE(history.Undo());

  ASSERT_TRUE(history.Redo());
  EXPECT_EQ(left(ids[1]), 50000);
  ASSERT_TRUE(history.Redo());
  EXPECT_FALSE(document.handle(ids[0]));
}

TEST_F(History, ProvisionalWorkLeavesNoTraceAndKeepsWhatCanBeRedone) {
  const auto ids = draw({{0, 0}});
  ASSERT_TRUE(move(100, 0));
  ASSERT_TRUE(history.Undo());

  {
    const document::Trial trial(document);
    ASSERT_TRUE(move(7000, 0));
    ASSERT_TRUE(LogObjectDelete(document));
  }
  EXPECT_EQ(left(ids[0]), 0);
  EXPECT_EQ(document.selection().ids(), ids);
  EXPECT_EQ(history.CanRedoTransaction(), document::Operation::move);

  {
    document::Trial trial(document);
    ASSERT_TRUE(move(1000, 0));
    ASSERT_TRUE(move(1000, 0));
    trial.keep();
  }
  EXPECT_EQ(left(ids[0]), 2000);
  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(left(ids[0]), 0);
}

TEST_F(History, AGroupIsOneStepUnderItsOwnName) {
  const auto ids = draw({{0, 0}});
  document::OpenSteps::begin(document);
  history.NameStep("Two moves");
  ASSERT_TRUE(move(100, 0));
  document::OpenSteps::begin(document);
  ASSERT_TRUE(move(100, 0));
  document::OpenSteps::end(document);
  EXPECT_FALSE(history.Undo());
  document::OpenSteps::end(document);
  EXPECT_EQ(history.GetUndoName(1), "Create");
  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(left(ids[0]), 0);
  // One without a change leaves nothing, and keeps what can be redone.
  document::OpenSteps::begin(document);
  document::OpenSteps::end(document);
  EXPECT_EQ(history.CanRedoTransaction(), document::Operation::move);
}

TEST_F(History, AGroupGoesOnAfterAnInterludeInWhichNothingChanged) {
  const auto ids = draw({{0, 0}});
  document::OpenSteps::begin(document);
  history.NameStep("Parts");
  ASSERT_TRUE(move(100, 0));
  {
    const document::Interlude message(document);
    EXPECT_EQ(history.GetUndoName(), "Parts");
  }
  ASSERT_TRUE(move(100, 0));
  {
    const document::Interlude click(document);
    ASSERT_TRUE(move(0, 100));
    EXPECT_EQ(history.GetNumUndos(), 3u);
  }
  ASSERT_TRUE(move(100, 0));
  document::OpenSteps::end(document);

  EXPECT_EQ(left(ids[0]), 300);
  EXPECT_EQ(history.GetUndoName(), "Parts");
  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(left(ids[0]), 200);
  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(history.GetUndoName(), "Parts");
  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(left(ids[0]), 0);
}

TEST_F(History, WhatAGroupHasDoneCanBeUndoneInAnInterlude) {
  const auto ids = draw({{0, 0}});
  document::OpenSteps::begin(document);
  ASSERT_TRUE(move(100, 0));
  {
    const document::Interlude click(document);
    ASSERT_TRUE(history.Undo());
    EXPECT_EQ(left(ids[0]), 0);
  }
  ASSERT_TRUE(move(30, 0));
  document::OpenSteps::end(document);
  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(left(ids[0]), 0);
  EXPECT_EQ(history.GetNumUndos(), 1u);
}

TEST_F(History, MacrosEndWhatIsUnderWayOnlyWhenTheyChangeSomething) {
  const auto ids = draw({{0, 0}});
  const com::MacrosTurn macros(com::MacrosTurn::Cause::user);
  const document::UnderWay typed(document, document::Ground::version,
                                 [this] { ASSERT_TRUE(move(0, 100)); });
  document::OpenSteps::begin(document);
  document::OpenSteps::end(document);
  EXPECT_EQ(history.GetNumUndos(), 1u);
  document::OpenSteps::begin(document);
  ASSERT_TRUE(move(100, 0));
  document::OpenSteps::end(document);
  // What has been ended is a step before it.
  EXPECT_EQ(history.GetNumUndos(), 3u);
  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(document.handle(ids[0]).GetObjectBBox().bottom, 100);
}

TEST_F(History, AnAnswerToUndoBelongsToWhatThatHasShown) {
  const auto ids = draw({{0, 0}, {50000, 0}});
  ASSERT_TRUE(move(100, 0));
  ASSERT_TRUE(history.Undo());
  document.markSaved(document.latest());
  const document::Subject other(document, {document.handle(ids[1])});
  const auto answer = [&] {
    const document::Answer answering(document);
    ASSERT_TRUE(document::allOrNothing(document, [&] { return LogDistortMove(other, {0, 100}); }));
  };
  answer();
  EXPECT_TRUE(document.isModified());
  EXPECT_EQ(history.GetNumUndos(), 1u);
  ASSERT_TRUE(history.Redo());
  EXPECT_EQ(left(ids[0]), 100);
  // After a step it is undone with that.
  answer();
  EXPECT_EQ(history.GetNumUndos(), 2u);
  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(document.handle(ids[1]).GetObjectBBox().bottom, 100);
}

TEST_F(History, KeepsNoMoreStepsAndMemoryThanItMayButAlwaysTheLast) {
  draw({{0, 0}});
  for (int i = 0; i < 5; ++i) ASSERT_TRUE(move(1, 0));
  history.SetNumUndosAllowed(3);
  EXPECT_EQ(history.GetNumUndos(), 3u);
  history.SetMemoryAllowed(1);
  EXPECT_EQ(history.GetNumUndos(), 1u);
  EXPECT_TRUE(history.Undo());
}

/// Follows the changes of a document, and logs something itself.
class User : public ITransactionMgrUser {
 public:
  explicit User(ZAdadTransDoc& document) : document_(document) {}

  std::string heard;
  Result ownStep;

  void OnTransactionDone(document::Phase phase, document::Operation operation,
                         const document::Nodes& nodes) override {
    heard += "0123"[int(phase)] + std::to_string(int(operation));
    // What is gone can still be asked what it was.
    if (!nodes.empty() && nodes[0].GetPathType() != document::PathType::curve) heard += "?";
    heard += " ";
    if (operation == document::Operation::deleteObjects)
      ownStep = LogObjectUnlock({document_, {other}});
  }
  WNodeHandle other;

  void SetDocument(ZAdadTransDoc*) override {}
  void CheckMemory() override {}
  void CheckPresetGuidelines(document::Operation) override {}

 private:
  ZAdadTransDoc& document_;
};

TEST_F(History, WhatAListenerLogsJoinsTheStepAndIsRefusedDuringUndo) {
  const auto ids = draw({{0, 0}, {50000, 0}});
  User user(document);
  user.other = document.handle(ids[1]);
  ASSERT_TRUE(LogObjectLock({document, {user.other}}));
  history.SetUser(&user);

  ASSERT_TRUE(LogObjectDelete({document, {document.handle(ids[0])}}));
  EXPECT_TRUE(user.ownStep);
  EXPECT_EQ(user.heard, "034 0267 ");
  user.heard.clear();
  ASSERT_TRUE(history.Undo());
  EXPECT_FALSE(user.ownStep);
  EXPECT_EQ(user.heard, "1267 134 ");
  EXPECT_TRUE(user.other.GetLocked());
  EXPECT_TRUE(document.handle(ids[0]));
  EXPECT_EQ(history.CanRedoTransaction(), document::Operation::deleteObjects);
  history.SetUser(nullptr);
}

TEST_F(History, TellsOnceOfEachStepAndNotOfProvisionalWork) {
  const auto ids = draw({{0, 0}, {50000, 0}});
  std::string heard;
  const Subscription listening = document.stepDone.listen([&](const document::StepNews& step) {
    heard += "0123"[int(step.phase)];
    for (const auto& each : step.transactions)
      heard += " " + std::to_string(int(each->operation()));
    const auto place = [&](const document::Version& version) {
      return std::to_string(version.box(*version.find(ids[0])).left);
    };
    heard += " " + place(step.before) + ">" + place(step.after);
    heard +=
        " " +
        std::to_string(std::ranges::count_if(
            step.changes(),
            [&](const auto& change) { return std::ranges::count(ids, change.after->id) > 0; })) +
        "; ";
  });
  const auto taken = [&] { return std::exchange(heard, {}); };

  document::OpenSteps::begin(document);
  ASSERT_TRUE(move(100, 0));
  ASSERT_TRUE(LogDistortMove({document, {document.handle(ids[0])}}, {10, 0}));
  EXPECT_EQ(heard, "");
  document::OpenSteps::end(document);
  EXPECT_EQ(taken(), "0 48 48 0>110 2; ");

  {
    const document::Trial trial(document);
    ASSERT_TRUE(move(7000, 0));
    ASSERT_TRUE(history.Undo());
  }
  EXPECT_EQ(taken(), "");
  {
    document::Trial trial(document);
    ASSERT_TRUE(move(1000, 0));
    ASSERT_TRUE(move(1000, 0));
    trial.keep();
  }
  EXPECT_EQ(taken(), "0 48 48 110>2110 2; ");

  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(taken(), "1 48 48 2110>110 2; ");
  ASSERT_TRUE(history.Redo());
  EXPECT_EQ(taken(), "2 48 48 110>2110 2; ");

  // Also of what nobody has logged.
  {
    document::Trial trial(document);
    ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
      draft.shift(ids[0], 1000, 0);
      return Result();
    }));
    trial.keep();
  }
  EXPECT_EQ(taken(), "0 3 2110>3110 1; ");
  EXPECT_EQ(history.GetUndoName(), "Edit");
}

TEST_F(History, OperationsKeepTheDocumentBeforeAndAfterThem) {
  const auto ids = draw({{0, 0}});
  document::OpenSteps::begin(document);
  ASSERT_TRUE(move(100, 0));
  ASSERT_TRUE(LogObjectDelete(document));
  document::OpenSteps::end(document);
  const auto steps = history.GetUndoableSteps();
  ASSERT_EQ(steps.size(), 2u);
  // What was drawn before it was logged belongs to its operation.
  EXPECT_FALSE(steps[0][0]->before().find(ids[0]));
  const auto leftIn = [&](const document::Version& version) {
    return version.box(*version.find(ids[0])).left;
  };
  ASSERT_EQ(steps[1].size(), 2u);
  EXPECT_EQ(leftIn(steps[1][0]->before()), 0);
  EXPECT_EQ(leftIn(steps[1][1]->before()), 100);
  EXPECT_FALSE(steps[1][1]->after().find(ids[0]));
}

TEST_F(History, OfVeryManyOperationsInAStepTheLastOneStandsForTheRest) {
  const auto ids = draw({{0, 0}});
  constexpr std::size_t apart = document::mostKeptApart, many = apart + 3;
  document::OpenSteps::begin(document);
  for (std::size_t i = 0; i < many; ++i) ASSERT_TRUE(move(100, 0));
  document::OpenSteps::end(document);
  const auto step = history.GetUndoableSteps().back();
  ASSERT_EQ(step.size(), many);
  const auto wayOf = [&](std::size_t i) {
    const document::Version &before = step[i]->before(), &after = step[i]->after();
    return after.box(*after.find(ids[0])).left - before.box(*before.find(ids[0])).left;
  };
  EXPECT_EQ(wayOf(apart - 1), 100);
  EXPECT_EQ(wayOf(apart), 0);
  EXPECT_EQ(wayOf(many - 1), 300);
  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(left(ids[0]), 0);
}

TEST_F(History, AnObjectThatIsListedTwiceIsMeantOnce) {
  const NodeId id = draw({{0, 0}}).front();
  const WNodeHandle object = document.handle(id);
  ASSERT_TRUE(LogDistortMove({document, {object, object}}, {100, 0}));
  EXPECT_EQ(left(id), 100);
  const auto copies = LogObjectDuplicate({document, {object, object}});
  ASSERT_TRUE(copies);
  EXPECT_EQ(copies->size(), 1u);
}

TEST_F(History, WhatIsDrawnApartKeepsItsNumbersWhereMoreIsDrawnApartFromThat) {
  const NodeId curve = draw({{0, 0}}).front();
  document::Draft first(document.version());
  const NodeId copy = first.copy(curve, document::Spot::directlyInFrontOf(*first.find(curve)));
  document::Draft second(first.version());
  EXPECT_NE(second.copy(copy, document::Spot::directlyInFrontOf(*second.find(copy))), copy);
}

TEST_F(History, AFailedOperationChangesNothing) {
  const auto ids = draw({{0, 0}, {2'000'000'000, 0}});
  const document::Version before = document.latest();
  EXPECT_FALSE(move(500'000'000, 0));
  EXPECT_TRUE(document.latest().isSameAs(before));
  EXPECT_EQ(history.CanUndoTransaction(), document::Operation::createObject);
  EXPECT_EQ(left(ids[0]), 0);
}

TEST_F(History, WorkThatRunsOutOfMemoryLeavesTheDrawingAndUndoAsTheyWere) {
  const auto ids = draw({{0, 0}});
  const document::Version before = document.latest();
  const auto runOut = [&] {
    return changeDrawing(document, document::Operation::changeObject,
                         [&](document::Draft& draft) -> Result {
                           draft.remove(ids[0]);
                           throw std::bad_alloc();
                         });
  };
  const auto runOutLater = [&] { return move(10, 0) ? runOut() : Result(); };
  EXPECT_THROW((void)runOut(), std::bad_alloc);
  EXPECT_TRUE(document.latest().isSameAs(before));
  EXPECT_THROW((void)document::allOrNothing(document, runOutLater), std::bad_alloc);
  EXPECT_TRUE(document.latest().isSameAs(before));
  EXPECT_TRUE(move(10, 0));
  EXPECT_TRUE(history.Undo());
  EXPECT_EQ(left(ids[0]), 0);
}

TEST(Handles, AnswerForDeletedNodesAndClosedDocuments) {
  WNodeHandle object;
  {
    ZAdadTransDoc document;
    object = document.handle(drawing::add(document, {drawing::curve({5, 5})}).front());
    EXPECT_TRUE(object);
    EXPECT_TRUE(object.GetAbove().IsLayer());
  }
  EXPECT_FALSE(object);
  EXPECT_EQ(object.GetDocument(), nullptr);
  EXPECT_TRUE(object.GetObjectBBox().isEmpty());
  EXPECT_FALSE(object.GetAbove());
}

}  // namespace
