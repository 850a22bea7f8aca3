// A restless hand with every tool, on every plane: each drag is one step or none, and all of them
// can be undone and redone.

#include <limits>
#include <random>

#include "harness/Seeds.h"
#include "module/docview/tasks/DocThreadHost.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "src/docview/Walks.h"
#include "src/states/Hand.h"
#include "tools/base/StateRegistry.h"

namespace {

/// Undo, redo, group, convert to curves, combine, duplicate, the whole page.
constexpr UINT between[] = {cmd::undo,    cmd::redo,      cmd::groupObjects, cmd::convertToCurves,
                            cmd::combine, cmd::duplicate, cmd::zoomToPage};
constexpr int keys[] = {VK_ESCAPE, VK_RETURN, VK_TAB, VK_DELETE, VK_BACK, VK_LEFT, VK_UP};

class ToolWalk : public testing::TestWithParam<int> {
 protected:
  template <class Range>
  auto oneOf(const Range& range) {
    return range[random() % std::size(range)];
  }

  static UINT toolInUse() { return SMGetActiveStateMachine()->GetBaseState()->GetCommandID(); }

  /// Mostly on a node or a handle of what is there.
  Point somewhere() {
    const auto there = hand.objects();
    const auto selected = drawing.selection().first();
    const PixelRect view = program.view().GetClientRect().grown(-2);
    const Point anywhere = program.view().zoom().toDrawing(
        PixelPoint{2 + int(random() % view.width()), 2 + int(random() % view.height())});
    if (there.empty() || random() % 4 == 0) return anywhere;
    const document::Node* node = random() % 2 ? drawing.version().find(selected) : nullptr;
    if (!node) node = oneOf(there);
    const Rect box = drawing.version().box(*node);
    const Point place = node->path && !node->path->isEmpty() && random() % 3
                            ? node->transformation.map(oneOf(node->path->points))
                            : hand.beside({box.right, box.top}, 6, 6);
    return view.contains(hand.pixelOf(place)) ? place : anywhere;
  }

  void drag() {
    const test_input::Modifiers held{random() % 5 == 0, random() % 5 == 0, random() % 9 == 0};
    const Point from = somewhere(), to = somewhere();
    hand.move(from, held);
    hand.press(from, held);
    const std::size_t steps = hand.steps();
    const document::Version before = drawing.version();
    const UINT tool = toolInUse();
    hand.move(somewhere(), held);
    hand.move(to, held);
    bool isGivenUp = random() % 6 == 0;
    if (isGivenUp && random() % 2) {
      hand.key(VK_ESCAPE);
    } else if (isGivenUp) {
      // Some want objects of a certain kind; the drag goes on when there are none.
      isGivenUp = program.command(oneOf(tools));
    }
    // Giving up a line may keep what was clicked before the drag.
    const std::size_t kept = hand.steps();
    hand.release(to, held);
    // A chart comes when its picture is ready.
    while (drawing.operations().IsDocThreadHostBusy()) program.settle();
    // Typing becomes a step when a drag begins, and a new text waits for its first letter.
    if (tool == cmd::textTool || tool == cmd::calloutTool) return;
    EXPECT_LE(hand.steps(), isGivenUp ? kept : steps + 1) << tool << " then " << toolInUse();
    if (hand.steps() == steps) {
      EXPECT_TRUE(document::diff(before, drawing.version()).empty()) << tool;
    }
  }

  void act() {
    switch (random() % 16) {
      case 0:
      case 1:
        program.command(oneOf(tools));
        return drag();
      case 2:
        return void(program.command(random() % 2 ? cmd::pickTool : cmd::nodeTool));
      case 3:
        return void(program.command(
            random() % 3 ? oneOf(between)
                         : cmd::flatPlane + random() % (cmd::lastPlane - cmd::flatPlane + 1)));
      case 4:
        return void(program.command(cmd::firstNodeCommand +
                                    random() % (cmd::lastNodeCommand - cmd::firstNodeCommand + 1)));
      case 5:
        if (toolInUse() == cmd::textTool) test_input::type(program.view(), "M8");
        return hand.key(oneOf(keys));
      case 6:
        return hand.doubleClick(somewhere());
      case 7:
      case 8:
      case 9:
        return hand.click(somewhere());
      default:
        return drag();
    }
  }

  RunningProgram program;
  Hand hand{program};
  WVGDoc& drawing = program.document();
  std::vector<UINT> tools = [] {
    std::vector<UINT> commands;
    for (const tools::ToolId& tool : tools::allTools()) commands.push_back(tool.command);
    return commands;
  }();
  std::mt19937 random{unsigned(GetParam())};
};

}  // namespace

TEST_P(ToolWalk, IsUndoneAndRedoneToTheSameBytes) {
  std::ranges::sort(tools);
  const Agreeing agreeing(program.frame());
  CTransactionMgr& history = *drawing.GetTransactionMgr();
  // No step may give way to large pictures.
  history.SetMemoryAllowed(std::numeric_limits<std::size_t>::max() / 2);
  for (int action = 0; action < 800 && !HasFailure(); ++action) {
    SCOPED_TRACE(std::to_string(action) + " with " + std::to_string(toolInUse()));
    act();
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
