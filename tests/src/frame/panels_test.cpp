// What a panel says about its own place.
#include <gtest/gtest.h>

#include "framework/Commands.h"
#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "names/commands.h"

// Opens, floats and closes panels through the main frame and asks the frame, the windows and the
// menus what became of them. Showing or floating a panel is followed by settling where its window
// or visibility is looked at next. A panel that is closed has no window, which is how the tests
// tell open from closed; one that lies behind another is open but not visible.
TEST(Panels, NameTheirTabAndTakeTheirUsualSizeWhenTheWindowCloses) {
  RunningProgram program;
  CMainFrame& frame = program.frame();
  ASSERT_TRUE(frame.showDocker(dockerIds::transformations, true));
  program.settle();
  // Cast to a reference, so a panel of another class throws here instead of giving null.
  auto& panel = dynamic_cast<WDrawDockPPage&>(*frame.dockerWindow(dockerIds::transformations));
  EXPECT_EQ(panel.GetDockPos(), WDrawDockPPage::DockPos::right);
  EXPECT_FALSE(panel.IsWindowMinimized());
  panel.SetTabTextString("Turn");
  // Taken while the panel is docked and still used after it floats, so the same window has to hold
  // it in both states.
  CWnd& place = *panel.GetParent();
  EXPECT_EQ(place.GetWindowText(), "Turn");

  frame.floatDocker(dockerIds::transformations, true);
  program.settle();
  // Measured after floating. The window is then made 700 by 900, and closing has to bring it below
  // both.
  const PixelRect usual = place.GetWindowRect();
  place.MoveWindow({usual.left, usual.top, usual.left + 700, usual.top + 900});
  program.settle();
  ASSERT_EQ(place.GetWindowRect().width(), 700);
  NotifyDockersAppClosing();
  EXPECT_LT(place.GetWindowRect().width(), 700);
  EXPECT_LT(place.GetWindowRect().height(), 900);

  frame.showDocker(dockerIds::transformations, false);
  EXPECT_FALSE(frame.dockerWindow(dockerIds::transformations));
}

TEST(Panels, StandInEachWorkspaceAsTheyWereLeftThere) {
  RunningProgram program;
  CMainFrame& frame = program.frame();
  WWorkspaceManager& workspaces = frame.GetWorkspaceManager();
  const std::string first = workspaces._GetCurrentWorkspaceName();
  ASSERT_TRUE(frame.showDocker(dockerIds::transformations, true));
  // A name that isn't known yet makes a new workspace, which starts with the panels as they stand.
  ASSERT_TRUE(workspaces._SetCurrentWorkspace("Leaflets"));
  EXPECT_TRUE(frame.dockerWindow(dockerIds::transformations)) << "a new one changes nothing";
  frame.showDocker(dockerIds::transformations, false);
  // The panel was closed in the other workspace, so seeing it here shows that each keeps its own
  // state.
  ASSERT_TRUE(workspaces._SetCurrentWorkspace(first));
  EXPECT_TRUE(frame.dockerWindow(dockerIds::transformations));
  ASSERT_TRUE(workspaces._SetCurrentWorkspace("Leaflets"));
  EXPECT_FALSE(frame.dockerWindow(dockerIds::transformations));
}

namespace {

/// Also in the menus below.
std::ptrdiff_t countIn(const std::vector<framework::Item>& items, UINT command) {
  // Counts this level first and then adds what the menus below hold, down to entries without a
  // menu, where the sum is zero.
  std::ptrdiff_t count = std::ranges::count(items, command, &framework::Item::command);
  for (const framework::Item& each : items) count += countIn(each.items, command);
  return count;
}

}  // namespace

TEST(Panels, StandInOneMenuWithATickWhileTheyAreOpen) {
  RunningProgram program;
  CMainFrame& frame = program.frame();
  const auto* const menu = framework::findItem(frame.workspace().menus, "Window");
  ASSERT_TRUE(menu);
  const auto* const panels = framework::findItem(menu->items, "Panels");
  ASSERT_TRUE(panels);
  for (const framework::Command& each : framework::Commands::all().list()) {
    if (!frame.dockerOfCommand(each.id)) continue;
    // Neither 0 nor 2 will do: a panel may be neither missing nor listed twice. Commands without a
    // panel are skipped above.
    EXPECT_EQ(countIn(panels->items, each.id), 1) << each.caption;
  }
  const auto isTicked = [&frame](UINT command) {
    CCmdUI state(command);
    // Asks the frame for the state just as a menu does before it opens.
    state.DoUpdate(frame);
    return state.check() != 0;
  };
  ASSERT_TRUE(frame.showDocker(dockerIds::transformations, true));
  ASSERT_TRUE(frame.showDocker(dockerIds::properties, true));
  program.settle();
  // It lies behind the properties.
  EXPECT_FALSE(frame.isDockerVisible(dockerIds::transformations));
  // Being open decides about the tick, not being visible. The panel that was never opened shows
  // that ticks aren't simply everywhere.
  EXPECT_TRUE(isTicked(cmd::technicalTransformation));
  EXPECT_FALSE(isTicked(cmd::undoHistory));
}
