// A restless hand with every tool, on every plane: each drag is one step or none, and all of them
// can be undone and redone.

#include <limits>

#include "application/text/OnscreenText.h"
#include "document/BegunText.h"
#include "harness/Laws.h"
#include "harness/Seeds.h"
#include "module/frame/CMainFrame.h"
#include "platform/filters/Roads.h"
#include "src/docview/OneSize.h"
#include "src/docview/Walks.h"
#include "src/states/RestlessTools.h"

namespace {

class ToolWalk : public testing::TestWithParam<int> {
 protected:
  /// While the button is held, what leaves is what was there before it went down.
  void compareRoads(bool isHeld) {
    constexpr int dragsToNext = 120;
    if (isHeld ? before_.empty() : ++drags_ % dragsToNext != 0) return;
    if (!isHeld) {
      // A callout without words is no step yet: it goes before anything leaves.
      if (document::BegunText::isIn(drawing)) return;
      chosen_.clear();
      for (const document::Node* object : hand.objects()) chosen_.push_back(object->id);
      page_ = drawing.version().data().activePage;
      if (chosen_.empty()) return;
    }
    Roads::Bytes now = roads_.take(drawing.drawing(), chosen_, {page_});
    if (!isHeld) return void(before_ = std::move(now));
    for (const auto& [road, bytes] : std::exchange(before_, {}))
      known.judge(laws::leavesAlike, nameOf(RestlessTools::toolInUse()),
                  bytes == now[road] ? "" : road);
  }

  RunningProgram program;
  Hand hand{program};
  WVGDoc& drawing = program.document();
  RestlessTools tools{program, hand, GetParam()};
  KnownBreakers known{};

 private:
  Roads roads_;
  Roads::Bytes before_;
  std::vector<document::NodeId> chosen_;
  document::NodeId page_ = document::noNode;
  int drags_ = 0;
};

}  // namespace

TEST_P(ToolWalk, IsUndoneAndRedoneToTheSameBytes) {
  const Agreeing agreeing(program.frame());
  CTransactionMgr& history = *drawing.GetTransactionMgr();
  // Formats without meshes get pictures of them, one for each step of a blend.
  constexpr double dotsPerInch = 20;
  drawing.GetDocPrefs()->SetSMHPixelResolution(Resolution::perInch(dotsPerInch).perKilometre());
  // No step may give way to large pictures.
  history.SetMemoryAllowed(std::numeric_limits<std::size_t>::max() / 2);
  Laws laws(drawing, known);
  tools.duringDrag = [this](bool isHeld) { compareRoads(isHeld); };
  for (int action = 0; action < 800 && !HasFailure(); ++action) {
    const std::string tool = nameOf(RestlessTools::toolInUse());
    SCOPED_TRACE(std::to_string(action) + " with " + tool);
    tools.act();
    // A line may be half drawn, and a new text waits for its first letter.
    const OnscreenText* const text = OnscreenText::of(drawing);
    if (!history.IsDoingTempTrans() && !(text && text->isUnlogged())) {
      laws.ask(tool);
      if (!text) known.judge(laws::hasOneSize, tool, sizesApart(program));
    }
    // Blends of blends soon make up drawings that take minutes.
    constexpr std::size_t mostNodes = 500;
    if (drawing.version().nodeCount() > mostNodes) program.command(cmd::undo);
  }
  ASSERT_FALSE(HasFailure());
  ASSERT_TRUE(program.command(cmd::pickTool));
  const std::size_t steps = hand.steps();
  EXPECT_GT(steps, 20u);
  const document::NodeId lastId = drawing.snapshot().lastId;
  const std::string drawn = bytesOf(drawing.version(), lastId);

  while (history.CanUndoTransaction()) ASSERT_TRUE(history.Undo());
  EXPECT_TRUE(hand.objects().empty());
  while (hand.steps() < steps) ASSERT_TRUE(history.Redo());
  EXPECT_TRUE(bytesOf(drawing.version(), lastId) == drawn);
}

INSTANTIATE_TEST_SUITE_P(Seeds, ToolWalk, seeds(1));
