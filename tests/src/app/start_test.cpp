#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <QCoreApplication>
#include <QEventLoop>
#include <QThread>
#include <barrier>
#include <fstream>
#include <future>
#include <latch>

#include "application/OtherStarts.h"
#include "base/Folders.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "document/TransactionTable.h"
#include "harness/RunningProgram.h"
#include "harness/User.h"
#include "module/app/COpenOptionsDlg.h"
#include "module/app/CommandLine.h"
#include "module/app/Moments.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "names/texts/start.h"
#include "windows/MessageLoop.h"

TEST(CommandLine, OnlyWholeArgumentsAreSwitches) {
  const auto line = CommandLine::read(
      {"site-plan.plx", "my-house.plx", "-min", "/nosplash", "/tmp", "--", "-p", "-wrong"});
  EXPECT_EQ(line.files,
            (std::vector<std::string>{"site-plan.plx", "my-house.plx", "/tmp", "-p", "-wrong"}));
  EXPECT_TRUE(line.minimised && line.noSplash);
  EXPECT_FALSE(line.print || line.help);
  EXPECT_EQ(CommandLine::read({"-frob"}).unknown, std::vector<std::string>{"-frob"});
}

TEST(CommandLine, WhatNeedsNoWindowIsAnsweredInTheTerminal) {
  const auto answer = [](const std::vector<std::string>& arguments) {
    return answerInTerminal(CommandLine::read(arguments));
  };
  testing::internal::CaptureStdout();
  EXPECT_EQ(answer({"--help", "site.plx"}), 0);
  EXPECT_THAT(testing::internal::GetCapturedStdout(), testing::HasSubstr("--version"));
  testing::internal::CaptureStderr();
  EXPECT_EQ(answer({"--frob"}), 2);
  EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("--frob"));
  for (const char* argument : {"-h", "/?", "-frob", "site.plx"})
    EXPECT_FALSE(answer({argument})) << argument;
}

// It brings a dozen others, and belongs to the process that reads files.
TEST(Libraries, TheOneForPdfFilesIsNotLoadedWithTheProgram) {
  std::ifstream loaded("/proc/self/maps");
  const std::string all{std::istreambuf_iterator(loaded), {}};
  EXPECT_THAT(all, testing::HasSubstr("libQt6Core"));
  EXPECT_THAT(all, testing::Not(testing::HasSubstr("libqpdf")));
}

TEST(Operations, AllOfTheTableAreThereAndHaveNamesInMenus) {
  const RunningProgram program;
  for (const document::TransactionType& type : document::transactionTypes()) {
    EXPECT_TRUE(type.apply) << type.name;
    EXPECT_NE(document::operationName(type.operation), "") << type.name;
  }
}

namespace {

/// A home that several runs share, one after the other.
class Start : public testing::Test {
 protected:
  Start() {
    std::filesystem::remove_all(home);
    std::filesystem::create_directories(home);
  }
  ~Start() override { std::filesystem::remove_all(home); }

  const std::filesystem::path home =
      std::filesystem::temp_directory_path() / ("start-of-pelitrex-" + std::to_string(getpid()));
};

}  // namespace

TEST_F(Start, TheWindowComesBackWhereItWas) {
  {
    RunningProgram program({}, home);
    EXPECT_EQ(program.app().GetOpenDocumentCount(), 1);
    program.frame().ShowWindow(SW_RESTORE);
    program.frame().MoveWindow({30, 40, 630, 540});
    program.settle();
    EXPECT_EQ(program.quit(), 0);
  }
  RunningProgram program({}, home);
  EXPECT_EQ(program.frame().GetWindowRect(), (PixelRect{30, 40, 630, 540}));
}

TEST_F(Start, NewDrawingsBeginWithWhatTheUserHasSet) {
  {
    RunningProgram program({}, home);
    program.app().GetDefaultDocPrefs().SetXRulerUnits(Unit::inch);
    EXPECT_EQ(program.quit(), 0);
  }
  RunningProgram program({}, home);
  EXPECT_EQ(program.document().GetDocPrefs()->GetXRulerUnits(), Unit::inch);
}

TEST_F(Start, NewDrawingsKnowTheUnitThatHasComeWithATemplate) {
  {
    RunningProgram program({}, home);
    const Outcome<Unit> brick =
        units::define({.name = "bricks", .abbreviation = "br", .amount = 240});
    ASSERT_TRUE(brick);
    program.document().GetDocPrefs()->SetXRulerUnits(*brick);
    ASSERT_TRUE(program.command(cmd::saveSettingsAsDefault));
    program.document().SetModifiedFlag(false);
    EXPECT_EQ(program.quit(), 0);
  }
  RunningProgram program({}, home);
  EXPECT_EQ(units::name(program.document().GetDocPrefs()->GetXRulerUnits()), "br");
}

TEST_F(Start, ASettingThatIsChangedBackStaysAsItIs) {
  {
    RunningProgram program({}, home);
    WPrefsApp& preferences = program.app().GetAppPrefs();
    for (const bool on : {false, true}) {
      preferences.SetAutoPan(on);
      tellMoment(Moment::everyMinute);
    }
    EXPECT_EQ(program.quit(), 0);
  }
  RunningProgram program({}, home);
  EXPECT_TRUE(program.app().GetAppPrefs().GetAutoPan());
}

TEST_F(Start, DamagedSettingsAreSetAside) {
  std::filesystem::path settings;
  {
    RunningProgram program({}, home);
    settings = folders::settings() / program.app().GetIniFileName();
    EXPECT_EQ(program.quit(), 0);
  }
  // What can be set stands there from the first start on.
  EXPECT_TRUE(Settings(settings).text("Preferences", "AutoBackupMins"));
  std::ofstream(settings, std::ios::binary) << std::string(100, '\0') << "[Main Window\nWidth=-7";
  RunningProgram program({}, home, VK_RETURN);
  EXPECT_EQ(program.app().GetOpenDocumentCount(), 1);
  EXPECT_TRUE(std::filesystem::exists(settings.string() + ".damaged"));
}

TEST_F(Start, WhatIsWrongWithTheCommandLineIsSaidAndTheProgramStarts) {
  for (const char* argument : {"-frob", "not-there.plx"}) {
    RunningProgram program({argument}, home, VK_RETURN);
    EXPECT_EQ(program.app().GetOpenDocumentCount(), 1) << argument;
  }
}

/// As one that crashed leaves its place behind.
static void leavePlaceIn(const std::filesystem::path& run) {
  std::filesystem::create_directory(run);
  std::filesystem::permissions(run, std::filesystem::perms::owner_all);
  sockaddr_un left{.sun_family = AF_UNIX, .sun_path = {}};
  (run / ("pelitrex-" + std::to_string(getpid()))).string().copy(left.sun_path, 100);
  const int socket = ::socket(AF_UNIX, SOCK_STREAM, 0);
  ASSERT_EQ(::bind(socket, reinterpret_cast<const sockaddr*>(&left), sizeof left), 0);
  ::close(socket);
}

TEST_F(Start, OfThoseThatBeginAtOnceOneIsReachedUntilItEnds) {
  setenv("XDG_RUNTIME_DIR", (home / "run").c_str(), 1);
  int argc = 0;
  std::optional<QCoreApplication> application;
  if (!QCoreApplication::instance()) application.emplace(argc, nullptr);
  constexpr int rounds = 20, programs = 6;
  for (int round = 0; round < rounds; ++round) {
    leavePlaceIn(home / "run");
    std::barrier together(programs);
    std::latch begun(programs);
    std::vector<std::unique_ptr<QThread>> all;
    for (int i = 0; i < programs; ++i) {
      all.emplace_back(QThread::create([&, i] {
        together.arrive_and_wait();
        const OtherStarts others([i](const auto&) { return Result::failure(std::to_string(i)); });
        begun.count_down();
        QEventLoop().exec();
      }));
      all.back()->start();
    }
    begun.wait();
    const auto reached = sendToRunningProgram("who");
    ASSERT_TRUE(reached);
    const auto end = [](QThread& program) {
      while (!program.wait(1)) program.quit();
    };
    const std::size_t one = std::stoul(reached->reason());
    for (std::size_t i = 0; i < all.size(); ++i)
      if (i != one) end(*all[i]);
    const auto again = sendToRunningProgram("who");
    end(*all[one]);
    ASSERT_TRUE(again);
    EXPECT_EQ(again->reason(), reached->reason());
  }
}

TEST_F(Start, LaterStartsReachTheRunningProgram) {
  leavePlaceIn(home / "run");

  RunningProgram program({}, home);
  const auto answerTo = [&program](const std::string& request) {
    auto sent = std::async(std::launch::async, [&] { return sendToRunningProgram(request); });
    while (sent.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready) {
      program.settle();
    }
    return sent.get();
  };
  const auto unknown = answerTo("frob /tmp/drawing.plx");
  ASSERT_TRUE(unknown);
  EXPECT_EQ(unknown->reason(), loadString(texts::startUnknownRequest));
  const std::filesystem::path part = home / "part.svg";
  std::ofstream(part) << R"(<svg xmlns="http://www.w3.org/2000/svg"><path d="M0 0h9v9z"/></svg>)";
  EXPECT_TRUE(*answerTo("import " + part.string()));
  EXPECT_TRUE(program.document().IsModified());
  // There is no printer, and the answer says so.
  EXPECT_FALSE(*answerTo("print " + part.string()));
  EXPECT_EQ(program.app().GetOpenDocumentCount(), 1);
  EXPECT_FALSE(*answerTo(std::string(longestRequest + 1, 'x')));
}

TEST_F(Start, LaterStartsWaitUntilTheUserHasAnsweredWhatHeIsAsked) {
  RunningProgram program({}, home);
  const std::filesystem::path part = home / "part.svg";
  std::ofstream(part) << R"(<svg xmlns="http://www.w3.org/2000/svg"><path d="M0 0h9v9z"/></svg>)";
  std::future<std::optional<Result>> sent;
  const auto isAnsweredWithin = [&](std::chrono::milliseconds time) {
    const auto end = std::chrono::steady_clock::now() + time;
    while (sent.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready) {
      if (std::chrono::steady_clock::now() > end) return false;
      messageLoop::pump();
    }
    return true;
  };
  // Files are read beside the user's work.
  const auto drawingsAfterReading = [&](int expected) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (program.app().GetOpenDocumentCount() < expected &&
           std::chrono::steady_clock::now() < end) {
      program.settle();
    }
    return program.app().GetOpenDocumentCount();
  };
  User user(program.frame());
  user.does([&] {
    sent = std::async(std::launch::async,
                      [&] { return sendToRunningProgram("open " + part.string()); });
    EXPECT_FALSE(isAnsweredWithin(std::chrono::milliseconds(300)));
    EXPECT_EQ(program.app().GetOpenDocumentCount(), 1);
    test_input::keyInDialog(VK_RETURN);
  });
  AfxMessageBox("?");
  while (sent.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready) program.settle();
  EXPECT_TRUE(*sent.get());
  EXPECT_EQ(drawingsAfterReading(2), 2);

  // Who opens a file needs no offer of ways to begin.
  std::filesystem::copy(part, home / "other.svg");
  COpenOptionsDlg offer(program.app().recentFiles());
  user.does([&] {
    sent = std::async(std::launch::async, [&] {
      return sendToRunningProgram("open " + (home / "other.svg").string());
    });
    EXPECT_FALSE(isAnsweredWithin(std::chrono::milliseconds(300)));
  });
  offer.DoModal();
  while (sent.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready) program.settle();
  EXPECT_TRUE(*sent.get());
  EXPECT_EQ(drawingsAfterReading(3), 3);
}
