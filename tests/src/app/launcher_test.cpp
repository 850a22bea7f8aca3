// The list of other programs.

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <fstream>

#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"

TEST(OtherPrograms, AreThoseForGraphicsAndStartWithoutAShell) {
  RunningProgram program;
  const std::filesystem::path home = program.home(), pipe = home / "a pipe;$x";
  setenv("XDG_DATA_DIRS", (home / "system").c_str(), 1);
  const auto install = [&](const std::string& file, const std::string& lines) {
    std::filesystem::create_directories((home / file).parent_path());
    std::ofstream(home / (file + ".desktop")) << "[Desktop Entry]\n" << lines;
  };
  const std::string graphics =
      "Categories=Utility;Graphics;\nExec=cp /dev/null \"" + pipe.string() + "\" %F\n";
  install("system/applications/a", graphics + "Name=Tracer\n");
  install("data/applications/b", graphics + "Name=painter\n");
  install("system/applications/c", graphics + "Name=Removed\n");
  install("data/applications/c", graphics + "Name=Removed\nHidden=true\n");
  install("system/applications/d", "Name=Clock\nExec=true\nCategories=Utility;\n");
  install("system/applications/pelitrex", graphics + "Name=Pelitrex\n");

  std::vector<std::string> names;
  for (UINT command = cmd::firstLaunchedProgram; command < cmd::firstLaunchedProgram + 6;
       ++command) {
    CCmdUI state(command);
    state.DoUpdate(program.frame());
    if (state.isEnabled()) names.push_back(state.text());
  }
  ASSERT_EQ(names, (std::vector<std::string>{"painter", "Tracer"}));

  // Opening the pipe ends when the program that was started has opened it too.
  ASSERT_EQ(mkfifo(pipe.c_str(), S_IRUSR | S_IWUSR), 0);
  ASSERT_TRUE(program.command(cmd::firstLaunchedProgram));
  EXPECT_TRUE(std::ifstream(pipe));
  unsetenv("XDG_DATA_DIRS");
}
