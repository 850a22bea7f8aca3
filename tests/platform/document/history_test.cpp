// Steps of a document's history: what undo, redo, provisional work and failures leave behind.
#include <gmock/gmock.h>

#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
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

  history.BeginTempTrans();
  ASSERT_TRUE(move(7000, 0));
  ASSERT_TRUE(LogObjectDelete(document));
  history.EndTempTrans(false);
  EXPECT_EQ(left(ids[0]), 0);
  EXPECT_EQ(document.selection().ids(), ids);
  EXPECT_EQ(history.CanRedoTransaction(), 48);

  history.BeginTempTrans();
  ASSERT_TRUE(move(1000, 0));
  ASSERT_TRUE(move(1000, 0));
  history.EndTempTrans(true);
  EXPECT_EQ(left(ids[0]), 2000);
  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(left(ids[0]), 0);
}

TEST_F(History, AGroupIsOneStepUnderItsOwnName) {
  const auto ids = draw({{0, 0}});
  history.StartGroup();
  LogUndoRedoString(document, 31315);
  ASSERT_TRUE(move(100, 0));
  history.StartGroup();
  ASSERT_TRUE(move(100, 0));
  history.EndGroup();
  EXPECT_FALSE(history.Undo());
  history.EndGroup();
  EXPECT_EQ(history.GetUndoName(1), "Create");
  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(left(ids[0]), 0);
  // One without a change leaves nothing, and keeps what can be redone.
  history.StartGroup();
  history.EndGroup();
  EXPECT_EQ(history.CanRedoTransaction(), 48);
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

TEST_F(History, AFailedOperationChangesNothing) {
  const auto ids = draw({{0, 0}, {2'000'000'000, 0}});
  const document::Version before = document.latest();
  EXPECT_FALSE(move(500'000'000, 0));
  EXPECT_TRUE(document.latest().isSameAs(before));
  EXPECT_EQ(history.CanUndoTransaction(), 20);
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
