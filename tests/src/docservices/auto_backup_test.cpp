// A crash of the program takes no drawing along.
#include "module/docservices/AutoBackup.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include "base/Files.h"
#include "harness/Answering.h"
#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"

namespace {

constexpr const char* homeOfOther = "PELITREX_TEST_HOME";

void drawRectangle(RunningProgram& program) {
  ASSERT_TRUE(program.command(37781));
  test_input::press(program.view(), {100, 100});
  test_input::move(program.view(), {150, 150});
  test_input::release(program.view(), {200, 150});
  program.settle();
}

}  // namespace

// Run by the test below, in a process of its own.
TEST(AutoBackup, DISABLED_OfAProgramThatCrashes) {
  const char* home = std::getenv(homeOfOther);
  ASSERT_TRUE(home);
  RunningProgram program({}, home);
  EXPECT_FALSE(SaveAutoBackup(program.document())) << "an empty drawing";
  drawRectangle(program);
  ASSERT_TRUE(program.document().IsModified());
  ASSERT_EQ(RunAutoBackup(), 0) << "no copy is due yet";
  ASSERT_TRUE(SaveAutoBackup(program.document()));
  ASSERT_TRUE(program.document().backup().finish({}));
  ::kill(::getpid(), SIGKILL);
}

TEST(AutoBackup, IsOfferedAfterACrashAndDeletedAtTheEnd) {
  const TemporaryFile home = *TemporaryFile::createFolder();
  const pid_t other = ::fork();
  if (other == 0) {
    ::setenv(homeOfOther, home.path().c_str(), 1);
    ::execl("/proc/self/exe", "module_test", "--gtest_also_run_disabled_tests",
            "--gtest_filter=AutoBackup.DISABLED_OfAProgramThatCrashes", nullptr);
    ::_exit(1);
  }
  int status = 0;
  ::waitpid(other, &status, 0);
  ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL);

  // Whoever opens a file is not kept from it by questions.
  const std::filesystem::path file = home.path() / "other.plx";
  {
    RunningProgram program({}, home.path() / "elsewhere");
    ASSERT_TRUE(program.document().DoSave(file));
  }
  RunningProgram program({file}, home.path());
  EXPECT_EQ(program.document().GetPathName(), file);

  const Answering answering(program.frame());
  EXPECT_EQ(OfferCrashRecovery(), 1);
  program.settle();
  const WVGDoc& recovered = program.document();
  EXPECT_TRUE(recovered.IsModified());
  EXPECT_FALSE(recovered.HasPathName());
  const auto version = recovered.latest();
  EXPECT_EQ(
      version.objectsIn(*version.pages().front(), {-1 << 30, 1 << 30, 1 << 30, -1 << 30}).size(),
      1u);
  EXPECT_EQ(CleanUpAutoBackups(), 1);
  EXPECT_EQ(OfferCrashRecovery(), 0);
}
