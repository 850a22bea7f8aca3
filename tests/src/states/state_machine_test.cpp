#include <gtest/gtest.h>

#include "harness/RunningProgram.h"
#include "module/docview/ViewInUse.h"
#include "module/states/ZAdadStateMachine.h"
#include "names/commands.h"

namespace {

constexpr GUID firstTool = stateClass(0x01);
constexpr GUID secondTool = stateClass(0x02);

/// Writes down what it is told.
class Recorder : public IDrawState {
 public:
  Recorder(const GUID& id, std::vector<UINT>& heard) : id_(id), heard_(heard) {}
  void HandleMessage(CZozivorView&, UINT message, WPARAM, LPARAM) override {
    heard_.push_back(message);
  }
  int GetStateNumber() const override { return 900; }
  GUID GetStateID() const override { return id_; }
  bool IsBaseState() const override { return true; }

 private:
  GUID id_;
  std::vector<UINT>& heard_;
};

class States : public testing::Test {
 protected:
  States() {
    for (const GUID& id : {firstTool, secondTool}) {
      RegisterStateFactory(id, [this, id] { return std::make_unique<Recorder>(id, heard[id]); });
    }
  }
  std::unordered_map<GUID, std::vector<UINT>> heard;
  RunningProgram program;
  ZAdadStateMachine& machine = *program.view().GetStateMachine();
};

}  // namespace

TEST_F(States, ANewToolEndsAllOthers) {
  ASSERT_TRUE(machine.GotoState(firstTool, SM_START, {}, {}));
  ASSERT_TRUE(machine.CallState(secondTool, document::Ground::drawing, SM_START, {}, {}));
  EXPECT_EQ(machine.GetDepth(), 1);
  ASSERT_TRUE(machine.GotoState(pickState, SM_START, {}, {}));
  EXPECT_EQ(machine.GetDepth(), 0);
  EXPECT_EQ(heard[firstTool], (std::vector<UINT>{SM_START, SM_END}));
  EXPECT_EQ(heard[secondTool], (std::vector<UINT>{SM_START, SM_END}));
}

TEST_F(States, AFailedCallReachesNobody) {
  ASSERT_TRUE(machine.GotoState(firstTool, SM_START, {}, {}));
  EXPECT_FALSE(machine.CallState(stateClass(0x7F), document::Ground::drawing, SM_START, 7, {}));
  EXPECT_EQ(heard[firstTool], (std::vector<UINT>{SM_START}));
}

TEST_F(States, AStateIsThereOnceAndGoesWithAllThatItHasCalled) {
  ASSERT_TRUE(machine.CallState(firstTool, document::Ground::drawing, SM_START, {}, {}));
  ASSERT_TRUE(machine.CallState(secondTool, document::Ground::drawing, SM_START, {}, {}));
  ASSERT_TRUE(machine.CallState(firstTool, document::Ground::drawing, SM_START, {}, {}));
  EXPECT_EQ(machine.GetDepth(), 1);
  EXPECT_EQ(heard[firstTool], (std::vector<UINT>{SM_START, SM_END, SM_START}));
  EXPECT_EQ(heard[secondTool], (std::vector<UINT>{SM_START, SM_END}));

  ASSERT_TRUE(machine.CallState(secondTool, document::Ground::drawing, SM_START, {}, {}));
  machine.DispatchMessage(SM_END, {}, {});
  EXPECT_EQ(machine.GetStateAt(0)->GetStateID(), firstTool);
  EXPECT_EQ(heard[firstTool].back(), SM_RESUME);
  ASSERT_TRUE(machine.CallState(secondTool, document::Ground::drawing, SM_START, {}, {}));
  machine.GotoPreviousState(firstTool, SM_RESUME, {}, {});
  machine.GotoPreviousState(firstTool, SM_RESUME, {}, {});
  EXPECT_EQ(machine.GetStateAt(0)->GetStateID(), pickState);
  EXPECT_EQ(machine.GetDepth(), 0);
}

TEST_F(States, OnlyANewListenerIsTold) {
  ASSERT_TRUE(machine.GotoState(firstTool, SM_START, {}, {}));
  ASSERT_TRUE(machine.RegisterState(secondTool));
  EXPECT_EQ(heard[firstTool], (std::vector<UINT>{SM_START}));
  machine.DispatchMessage(WM_TIMER, 1, {});
  EXPECT_EQ(heard[secondTool], (std::vector<UINT>{SM_START, WM_TIMER}));
  ASSERT_TRUE(machine.UnregisterState(secondTool));
  EXPECT_FALSE(machine.UnregisterState(secondTool));
}

TEST_F(States, WhileTheDrawingIsBusyOnlyTheEndGetsThrough) {
  ASSERT_TRUE(machine.GotoState(firstTool, SM_START, {}, {}));
  {
    const WVGDoc::ExclusiveOperation busy(program.document());
    machine.DispatchMessage(WM_TIMER, 1, {});
    EXPECT_FALSE(machine.GotoState(pickState, SM_START, {}, {}));
    machine.DispatchMessage(SM_END, {}, {});
  }
  EXPECT_EQ(heard[firstTool], (std::vector<UINT>{SM_START, SM_END}));
}

TEST_F(States, ADrawingKnowsThePlaneOfTheWindowInUse) {
  ASSERT_TRUE(program.command(cmd::planeXY) && program.command(cmd::newWindow));
  ASSERT_TRUE(program.command(cmd::planeXZ) && program.command(cmd::closeWindow));
  program.settle();
  EXPECT_EQ(planeInUse(program.document()), EDrawingPlane::xy);
}

TEST_F(States, TheToolBeforeIsRememberedForEachView) {
  const auto tool = [&] { return SMGetBaseStateID(program.view().GetStateMachine()); };
  ASSERT_TRUE(program.command(cmd::ellipseTool));
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  ASSERT_TRUE(program.command(cmd::previousTool));
  program.settle();
  EXPECT_EQ(tool(), 4);
  test_input::key(program.view(), VK_SPACE);
  program.settle();
  EXPECT_EQ(tool(), 1);

  ASSERT_TRUE(program.command(cmd::newWindow));
  test_input::key(program.view(), VK_SPACE);
  program.settle();
  EXPECT_EQ(tool(), 1) << "nothing was used here yet";
  ASSERT_TRUE(program.command(cmd::closeWindow));
  program.settle();
  ASSERT_EQ(SMGetActiveStateMachine(), &machine);
  test_input::key(program.view(), VK_SPACE);
  program.settle();
  EXPECT_EQ(tool(), 4);
}
