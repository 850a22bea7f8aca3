#include "com/PluginStarts.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "base/Files.h"

namespace fs = std::filesystem;

TEST(PluginStarts, LeaveOutWhatHasEndedTheProgramUntilItChanges) {
  const auto home = TemporaryFile::createFolder();
  ASSERT_TRUE(home);
  ASSERT_EQ(::setenv("XDG_STATE_HOME", home->path().c_str(), 1), 0);
  const fs::path good = home->path() / "good.so", bad = home->path() / "bad.so";
  for (const fs::path& each : {good, bad}) std::ofstream(each) << "library";

  const auto start = [&] {
    com::PluginStarts starts;
    return starts.begin(good) && starts.begin(bad);
  };
  EXPECT_TRUE(start());
  if (const pid_t process = ::fork(); process == 0) {
    com::PluginStarts starts;
    starts.begin(good);
    starts.begin(bad);
    ::_exit(1);
  } else {
    ASSERT_EQ(::waitpid(process, nullptr, 0), process);
  }
  for (int i = 0; i < 2; ++i) {
    com::PluginStarts starts;
    EXPECT_TRUE(starts.begin(good));
    EXPECT_FALSE(starts.begin(bad));
  }
  fs::last_write_time(bad, fs::last_write_time(bad) + std::chrono::seconds(1));
  EXPECT_TRUE(start());
  EXPECT_TRUE(start());
}
