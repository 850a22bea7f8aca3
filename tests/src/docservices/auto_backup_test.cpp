// A crash of the program takes no drawing along.
#include "module/docservices/AutoBackup.h"

#include <gmock/gmock.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "TestData.h"
#include "base/CrashHandler.h"
#include "base/Files.h"
#include "document/operations/Symbols.h"
#include "filters/BackupRecords.h"
#include "harness/Answering.h"
#include "harness/RunningProgram.h"
#include "harness/User.h"
#include "module/app/Moments.h"
#include "module/docview/files/Opening.h"
#include "module/frame/CMainFrame.h"
#include "module/macros/Automation.h"
#include "module/macros/WVBAApp.h"
#include "names/commands.h"
#include "src/docview/Walks.h"
#include "src/states/Hand.h"

namespace {

constexpr const char* homeOfOther = "PELITREX_TEST_HOME";
constexpr const char* startedAgain = "started-again";

void drawRectangle(RunningProgram& program) {
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  test_input::press(program.view(), {100, 100});
  test_input::move(program.view(), {150, 150});
  test_input::release(program.view(), {200, 150});
  program.settle();
}

std::size_t objectsIn(const document::Version& version) {
  return version.objectsIn(*version.pages().front(), {-1 << 30, 1 << 30, 1 << 30, -1 << 30}).size();
}

bool isFilled(const std::filesystem::path& file) {
  std::error_code none;
  return std::filesystem::file_size(file, none) > 0 && !none;
}

struct Failing : CWnd {
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == WM_COMMAND) throw std::logic_error("a fault");
    return CWnd::WindowProc(message, wParam, lParam);
  }
};

/// Runs a disabled test in a process of its own, and answers the signal that ended it.
int signalThatEnds(const char* test, const std::filesystem::path& home) {
  const pid_t other = ::fork();
  if (other == 0) {
    ::setenv(homeOfOther, home.c_str(), 1);
    // What that process starts is this program too.
    ::setenv("GTEST_FILTER", "AutoBackup.DISABLED_StartedAgain", 1);
    ::setenv("GTEST_ALSO_RUN_DISABLED_TESTS", "1", 1);
    const std::string filter = std::string("--gtest_filter=AutoBackup.DISABLED_") + test;
    ::execl("/proc/self/exe", "module_test", "--gtest_also_run_disabled_tests", filter.c_str(),
            nullptr);
    ::_exit(1);
  }
  int status = 0;
  ::waitpid(other, &status, 0);
  return WIFSIGNALED(status) ? WTERMSIG(status) : 0;
}

}  // namespace

// Run by the tests below, in processes of their own.
TEST(AutoBackup, DISABLED_OfAProgramThatIsKilled) {
  const char* home = std::getenv(homeOfOther);
  ASSERT_TRUE(home);
  RunningProgram program({}, home);
  drawRectangle(program);
  ASSERT_TRUE(program.document().IsModified());
  ASSERT_EQ(RunAutoBackup(), 0) << "no copy is due yet";
  ASSERT_TRUE(SaveAutoBackup(program.document()));
  ASSERT_TRUE(program.document().backup().finish({}));
  ::kill(::getpid(), SIGKILL);
}

TEST(AutoBackup, DISABLED_OfAFileThatIsBeingChanged) {
  const std::filesystem::path home = std::getenv(homeOfOther);
  RunningProgram program({}, home);
  drawRectangle(program);
  ASSERT_TRUE(program.document().DoSave(home / "plate.plx"));
  drawRectangle(program);
  ASSERT_TRUE(SaveAutoBackup(program.document()));
  ASSERT_TRUE(program.document().backup().finish({}));
  ::kill(::getpid(), SIGKILL);
}

/// Two changed drawings, of which the first cannot be copied, and one without changes.
TEST(AutoBackup, DISABLED_OfAProgramWithAFault) {
  const char* home = std::getenv(homeOfOther);
  ASSERT_TRUE(home);
  RunningProgram program({}, home);
  drawRectangle(program);
  program.document().backup().continueWith("/proc/nowhere.plx");
  for (const char* place : {"TMPDIR", "XDG_STATE_HOME"}) ::setenv(place, "/proc", 1);
  ASSERT_TRUE(program.command(cmd::newDrawing));
  // Its copy has a place beside it.
  ASSERT_TRUE(program.document().DoSave(std::filesystem::path(home) / "plate.plx"));
  drawRectangle(program);
  ASSERT_TRUE(program.command(cmd::newDrawing));
  const CrashHandler crashHandler([] { tellMoment(Moment::crashed); });
  Failing failing;
  failing.Create(&program.frame(), {0, 0, 1, 1});
  failing.SendMessage(WM_COMMAND);
}

/// The thread that writes a copy gets a signal at its 4096th byte, which no record of copies has.
TEST(AutoBackup, DISABLED_OfAProgramThatFailsWhileItCopies) {
  const char* home = std::getenv(homeOfOther);
  ASSERT_TRUE(home);
  RunningProgram program({"-print"}, home);
  drawRectangle(program);
  const CrashHandler crashHandler([] { tellMoment(Moment::crashed); });
  ::signal(SIGXFSZ, [](int) {
    const rlimit all{RLIM_INFINITY, RLIM_INFINITY};
    ::setrlimit(RLIMIT_FSIZE, &all);
    ::raise(SIGSEGV);
  });
  const rlimit little{4096, RLIM_INFINITY};
  ASSERT_EQ(::setrlimit(RLIMIT_FSIZE, &little), 0);
  ASSERT_TRUE(SaveAutoBackup(program.document()));
  ::pause();
}

/// What a crashed program starts is its own file: here, this one.
TEST(AutoBackup, DISABLED_StartedAgain) {
  std::ofstream(std::filesystem::path(std::getenv(homeOfOther)) / startedAgain)
      << std::getenv("PELITREX_CRASH_REPORT");
}

TEST(AutoBackup, OfAllChangedDrawingsIsMadeWhenAMessageHandlerFails) {
  const TemporaryFile home = *TemporaryFile::createFolder();
  ASSERT_EQ(signalThatEnds("OfAProgramWithAFault", home.path()), SIGABRT);

  const std::filesystem::path report = home.path() / startedAgain;
  for (int i = 0; i < 1000 && !isFilled(report); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
  }
  std::ifstream told(report);
  EXPECT_THAT(std::string(std::istreambuf_iterator(told), {}),
              testing::StartsWith("\nDrawing 1: "));

  RunningProgram program({std::string(testData) + "/../../../samples/bearing.plx"}, home.path());
  const Agreeing agreeing(program.frame());
  EXPECT_EQ(OfferCrashRecovery(), 1);
  program.settle();
  const auto documents = program.app().documents();
  ASSERT_EQ(documents.size(), 2u);
  EXPECT_EQ(objectsIn(static_cast<WVGDoc&>(*documents[1]).latest()), 1u);
}

TEST(AutoBackup, IsMadeAnewWhenTheThreadThatMakesItCrashes) {
  const TemporaryFile home = *TemporaryFile::createFolder();
  ASSERT_EQ(signalThatEnds("OfAProgramThatFailsWhileItCopies", home.path()), SIGSEGV);
  const auto copies = filters::Backups(home.path() / "state/pelitrex/recovery").takeOver();
  ASSERT_EQ(copies.size(), 1u);
  // Nobody is shown a window who has only asked for a print.
  EXPECT_FALSE(isFilled(home.path() / startedAgain));
}

TEST(AutoBackup, IsOfferedToWhoeverOpensTheFileAndTakesItsPlaceUnlessItIsOlder) {
  for (const bool isOlder : {false, true}) {
    const TemporaryFile home = *TemporaryFile::createFolder();
    ASSERT_EQ(signalThatEnds("OfAFileThatIsBeingChanged", home.path()), SIGKILL);
    RunningProgram program({std::string(testData) + "/../../../samples/bearing.plx"}, home.path());
    const std::filesystem::path file = home.path() / "plate.plx";
    // Somebody has left the copy for later, and gone on with the drawing.
    if (isOlder) last_write_time(file, last_write_time(file) + std::chrono::hours(1));
    User user(program.frame());
    user.answers(isOlder ? "older than the drawing" : "A backup copy", IDYES);
    ASSERT_TRUE(program.app().OpenFile(file));
    program.settle();
    const auto documents = program.app().documents();
    ASSERT_EQ(documents.size(), isOlder ? 3u : 2u);
    auto& recovered = static_cast<WVGDoc&>(*documents.back());
    EXPECT_EQ(objectsIn(recovered.latest()), 2u);
    // The program may crash again before that is saved.
    SaveAllBackupsNow();
    const auto copy = filters::backupCopyAt(recovered.backup().file());
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->origin, file);
    if (!isOlder) EXPECT_TRUE(recovered.DoSave(file));
  }
}

TEST(AutoBackup, KeepsNothingThatTheUserHasGivenUp) {
  RunningProgram program;
  User user(program.frame());
  drawRectangle(program);
  const std::filesystem::path& copy = program.document().backup().file();
  user.answers("Save the changes", IDNO);
  ASSERT_TRUE(program.document().SaveModified());
  SaveAllBackupsNow();
  EXPECT_EQ(copy, "");
  drawRectangle(program);
  SaveAllBackupsNow();
  EXPECT_TRUE(isFilled(copy));

  // Of several drawings he has thought better of it at the last one.
  ASSERT_TRUE(program.command(cmd::newDrawing));
  drawRectangle(program);
  user.answers("Save the changes", IDNO).answers("Save the changes", IDCANCEL);
  EXPECT_FALSE(program.app().QueryCloseApplication());
  SaveAllBackupsNow();
  EXPECT_TRUE(isFilled(copy));
}

TEST(AutoBackup, StaysWhenOnlyAMacroCallsTheDrawingSaved) {
  RunningProgram program;
  drawRectangle(program);
  SaveAllBackupsNow();
  ASSERT_TRUE(isFilled(program.document().backup().file()));
  com::put(*macros::automation().documentOf(program.document()), "Modified", false);
  EXPECT_FALSE(program.document().IsModified());
  EXPECT_TRUE(isFilled(program.document().backup().file()));
}

TEST(AutoBackup, IsMadeOfALibraryThatHoldsSymbolsAlone) {
  RunningProgram program;
  program.app().GetAppPrefs().SetAutoBackupMins(0);
  drawRectangle(program);
  ASSERT_TRUE(LogSymbolCreate(program.document(), "Bolt"));
  ASSERT_TRUE(program.command(cmd::deleteSelection));
  ASSERT_EQ(objectsIn(program.document().latest()), 0u);
  EXPECT_EQ(RunAutoBackup(), 1);
}

TEST(AutoBackup, LeavesOutACalloutThatWaitsForItsFirstLetter) {
  RunningProgram program;
  Hand hand(program);
  drawRectangle(program);
  const auto objectsInCopy = [&] {
    filters::DocumentBackup& backup = program.document().backup();
    EXPECT_TRUE(SaveAutoBackup(program.document()) && backup.finish({}));
    const auto copy = LoadDocumentFile(backup.file());
    return copy ? objectsIn(copy->content.version) : 0;
  };
  ASSERT_TRUE(program.command(cmd::calloutTool));
  hand.click(at(0, 30));
  hand.doubleClick(at(40, 30));
  EXPECT_EQ(objectsInCopy(), 1u);
  hand.key('R');
  EXPECT_EQ(objectsInCopy(), 3u) << "its line and its words";
}

TEST(AutoBackup, IsOfferedAfterACrashAndDeletedAtTheEnd) {
  const TemporaryFile home = *TemporaryFile::createFolder();
  ASSERT_EQ(signalThatEnds("OfAProgramThatIsKilled", home.path()), SIGKILL);

  // Whoever opens a file is not kept from it by questions.
  const std::filesystem::path file = home.path() / "other.plx";
  {
    RunningProgram program({}, home.path() / "elsewhere");
    ASSERT_TRUE(program.document().DoSave(file));
  }
  RunningProgram program({file}, home.path());
  EXPECT_EQ(program.document().GetPathName(), file);

  const Answering answering(program.frame());
  ASSERT_TRUE(WVBAApp::instance().InitVBA(true));
  const std::size_t projects = WVBAApp::instance().projects().size();
  EXPECT_EQ(OfferCrashRecovery(), 1);
  program.settle();
  EXPECT_EQ(WVBAApp::instance().projects().size(), projects + 1) << "macros know it";
  const WVGDoc& recovered = program.document();
  EXPECT_TRUE(recovered.IsModified());
  EXPECT_FALSE(recovered.HasPathName());
  EXPECT_EQ(objectsIn(recovered.latest()), 1u);
  EXPECT_EQ(CleanUpAutoBackups(), 1);
  EXPECT_EQ(OfferCrashRecovery(), 0);
}
