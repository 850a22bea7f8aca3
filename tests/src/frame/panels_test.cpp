// What a panel says about its own place.
#include <gtest/gtest.h>

#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"

TEST(Panels, NameTheirTabAndTakeTheirUsualSizeWhenTheWindowCloses) {
  RunningProgram program;
  CMainFrame& frame = program.frame();
  ASSERT_TRUE(frame.showDocker(dockerIds::transformations, true));
  program.settle();
  auto& panel = dynamic_cast<WDrawDockPPage&>(*frame.dockerWindow(dockerIds::transformations));
  EXPECT_EQ(panel.GetDockPos(), WDrawDockPPage::DockPos::right);
  EXPECT_FALSE(panel.IsWindowMinimized());
  panel.SetTabTextString("Turn");
  CWnd& place = *panel.GetParent();
  EXPECT_EQ(place.GetWindowText(), "Turn");

  frame.floatDocker(dockerIds::transformations, true);
  program.settle();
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
