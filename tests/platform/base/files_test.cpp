#include "base/Files.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <fstream>

#include "base/Folders.h"

namespace fs = std::filesystem;

namespace {

constexpr std::uint64_t enough = 1 << 30;

class Files : public testing::Test {
 protected:
  TemporaryFile folder_ = *TemporaryFile::createFolder();
  fs::path path_ = folder_.path() / "drawing.plx";

  std::size_t entries() const {
    return static_cast<std::size_t>(std::distance(fs::directory_iterator(folder_.path()), {}));
  }
};

}  // namespace

TEST_F(Files, AReplacedFileKeepsItsLinkAndItsPermissions) {
  ASSERT_TRUE(replaceFile(path_, "old"));
  fs::permissions(path_, fs::perms(0640));
  const fs::path link = folder_.path() / "link";
  fs::create_symlink("drawing.plx", link);

  ASSERT_TRUE(replaceFile(link, "new"));
  EXPECT_TRUE(fs::is_symlink(link));
  EXPECT_EQ(*readFile(path_, enough), "new");
  EXPECT_EQ(fs::status(path_).permissions(), fs::perms(0640));
  EXPECT_EQ(entries(), 2u);
}

TEST_F(Files, AFailureAtAnyStepLeavesTheOldFileAndNothingBeside) {
  ASSERT_TRUE(replaceFile(path_, "old"));

  const Result given = replaceFile(path_, 100, [](const Sink& sink) {
    EXPECT_TRUE(sink("half"));
    return Result::failure("no more");
  });
  EXPECT_EQ(given.reason(), "no more");

  const Result tooLarge = replaceFile(path_, std::uint64_t(1) << 60, [](const Sink&) {
    ADD_FAILURE() << "there is no room to write into";
    return Result();
  });
  EXPECT_FALSE(tooLarge);

  EXPECT_EQ(*readFile(path_, enough), "old");
  EXPECT_EQ(entries(), 1u);
  EXPECT_EQ(replaceFile(folder_.path(), "x").systemError(), EISDIR);
  EXPECT_EQ(replaceFile(folder_.path() / "none" / "x", "x").systemError(), ENOENT);
}

TEST_F(Files, AKilledWriterLeavesAWholeFileAndTheNextStartCleansUp) {
  const std::string old(300'000, 'o');
  const std::string next(300'000, 'n');
  ASSERT_TRUE(replaceFile(path_, old));
  bool wasCut = false;
  for (int round = 0; round < 60; ++round) {
    const pid_t writer = ::fork();
    if (writer == 0) {
      for (;;) (void)replaceFile(path_, round % 2 ? old : next);
    }
    ::usleep(static_cast<useconds_t>(1000 + round * 137));
    ::kill(writer, SIGKILL);
    ::waitpid(writer, nullptr, 0);
    const std::string content = *readFile(path_, enough);
    ASSERT_TRUE(content == old || content == next) << "round " << round;
    wasCut = wasCut || entries() > 1;
  }
  EXPECT_TRUE(wasCut) << "no writer was killed at work";

  removeLeftovers(folder_.path());
  EXPECT_EQ(entries(), 1u);
}

TEST_F(Files, CleaningUpSparesAWriterAtWork) {
  const Result result = replaceFile(path_, 0, [&](const Sink& sink) {
    removeLeftovers(folder_.path());
    return sink("whole");
  });
  ASSERT_TRUE(result) << result.reason();
  EXPECT_EQ(*readFile(path_, enough), "whole");
}

TEST_F(Files, CleaningUpLeavesWhatOtherMachinesMayBeWriting) {
  ASSERT_TRUE(replaceFile(folder_.path() / ".pelitrex-00000000deadbeef-0123456789abcdef.part", ""));
  removeLeftovers(folder_.path());
  EXPECT_EQ(entries(), 1u);
}

TEST_F(Files, ReadingStaysInsideTheFileAndTheLimit) {
  ASSERT_TRUE(replaceFile(path_, "0123456789"));
  const auto file = InputFile::open(path_);
  ASSERT_TRUE(file);
  EXPECT_EQ(*file->read(3, 4), "3456");
  EXPECT_FALSE(file->read(8, 3));
  EXPECT_FALSE(file->read(~std::uint64_t(0), 2));
  EXPECT_EQ(readFile(path_, 9).result().systemError(), EFBIG);
  EXPECT_FALSE(InputFile::open(folder_.path()));
}

TEST(Folders, ANameFromAFileCannotLeadOut) {
  for (const char* name : {"../pelitrex", "/etc/passwd", "a/../../x", ""}) {
    EXPECT_EQ(folders::find(name), "") << name;
  }
  EXPECT_EQ(folders::find("texts/en"), folders::program() / "texts/en");
}

TEST(Folders, TemporaryFilesOfADeadRunAreRemovedAndThoseOfARunningOneAreNot) {
  const fs::path parent = folders::temporary().parent_path();
  const fs::path dead = parent / "pelitrex-run-dead00";
  const fs::path alive = parent / "pelitrex-run-alive0";
  fs::create_directories(dead);
  std::ofstream(dead / "picture.png") << "left";
  // Other tests that start now would remove it before it is locked.
  const fs::path unnamed = parent / "test-of-a-run";
  fs::create_directories(unnamed);
  const int lock = ::open(unnamed.c_str(), O_RDONLY | O_CLOEXEC);
  ASSERT_EQ(::flock(lock, LOCK_EX), 0);
  fs::rename(unnamed, alive);

  // Another start of the program.
  const pid_t other = ::fork();
  if (other == 0) {
    ::execl("/proc/self/exe", "base_test", "--gtest_filter=Files.ReadingStays*", nullptr);
    ::_exit(1);
  }
  int status = 1;
  ::waitpid(other, &status, 0);
  EXPECT_EQ(status, 0);
  EXPECT_TRUE(fs::exists(alive));
  ::close(lock);
  fs::remove(alive);
  EXPECT_FALSE(fs::exists(dead));
}
