#include <gtest/gtest.h>

#include <fstream>

#include "harness/RunningProgram.h"
#include "module/app/CommandLine.h"
#include "module/frame/CMainFrame.h"

TEST(CommandLine, OnlyWholeArgumentsAreSwitches) {
  const auto line = CommandLine::read(
      {"site-plan.plx", "my-house.plx", "-min", "/nosplash", "/tmp", "--", "-p", "-wrong"});
  EXPECT_EQ(line.files,
            (std::vector<std::string>{"site-plan.plx", "my-house.plx", "/tmp", "-p", "-wrong"}));
  EXPECT_TRUE(line.minimised && line.noSplash);
  EXPECT_FALSE(line.print || line.help);
  EXPECT_EQ(CommandLine::read({"-frob"}).unknown, std::vector<std::string>{"-frob"});
}

TEST(Start, AnEmptyDrawingIsShownAndTheWindowComesBackWhereItWas) {
  std::filesystem::path home;
  {
    RunningProgram program;
    home = program.home().string() + "-kept";
    std::filesystem::remove_all(home);
    std::filesystem::create_directories(home);
  }
  {
    RunningProgram program({}, home);
    EXPECT_EQ(program.app().GetOpenDocumentCount(), 1);
    program.frame().ShowWindow(SW_RESTORE);
    program.frame().MoveWindow({30, 40, 630, 540});
    program.settle();
    EXPECT_EQ(program.quit(), 0);
  }
  {
    RunningProgram program({}, home);
    EXPECT_EQ(program.frame().GetWindowRect(), (PixelRect{30, 40, 630, 540}));
  }
  std::filesystem::remove_all(home);
}
