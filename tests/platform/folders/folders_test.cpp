// Folders as users browse them.
#include <sys/resource.h>
#include <sys/stat.h>

#include <QCoreApplication>
#include <QStandardPaths>
#include <csignal>
#include <fstream>
#include <map>
#include <random>
#include <set>
#include <thread>

#include "folders/Errand.h"
#include "folders/LocalFolder.h"
#include "folders/Places.h"
#include "folders/Walk.h"
#include "harness/Seeds.h"

namespace {

namespace fs = std::filesystem;
using folders::Item;
using folders::LocalFolder;
using testing::ElementsAre;

struct Folders : testing::Test {
  Folders() {
    // A trash of the test's own.
    ::setenv("XDG_DATA_HOME", (top / ".share").c_str(), 1);
    ::setenv("HOME", top.c_str(), 1);
  }

  void write(const fs::path& path, const std::string& text = "x") {
    fs::create_directories((top / path).parent_path());
    std::ofstream(top / path) << text;
  }
  std::vector<Item> list(const fs::path& path = {}) {
    std::vector<Item> items;
    const Result listed =
        folders::open((top / path).string())
            ->list(
                [&](std::vector<Item> some) { std::ranges::move(some, std::back_inserter(items)); },
                progress);
    EXPECT_TRUE(listed) << listed.reason();
    std::ranges::sort(items, {}, &Item::name);
    return items;
  }
  std::vector<std::string> names(const fs::path& path = {}) {
    std::vector<std::string> all;
    for (const Item& item : list(path)) {
      if (!item.isHidden) all.push_back(item.name);
    }
    return all;
  }

  const TemporaryFile folder = *TemporaryFile::createFolder();
  const fs::path top = folder.path();
  Progress progress;
};

}  // namespace

TEST_F(Folders, NothingIsReplacedByNewNames) {
  write("a.svg", "first");
  write("b.svg", "second");
  const LocalFolder here(top);
  const Item b = list().back();
  for (const char* name : {"a.svg", "", ".", "..", "../b.svg", "sub/b.svg"}) {
    EXPECT_FALSE(here.rename(b, name)) << name;
  }
  EXPECT_EQ(here.rename(b, "c.svg")->address, top / "c.svg");
  write("from/a.svg", "third");
  ASSERT_TRUE(here.put({top / "from/a.svg", top / "from"}, false, progress));
  EXPECT_THAT(names(), ElementsAre("a (2).svg", "a.svg", "c.svg", "from", "from (2)"));
  ASSERT_TRUE(here.put({top / "from (2)/a.svg"}, true, progress));
  EXPECT_THAT(names("from (2)"), ElementsAre());
  EXPECT_EQ(*readFile(top / "a.svg", 10), "first");
  EXPECT_EQ(*readFile(top / "a (3).svg", 10), "third");
  EXPECT_FALSE(LocalFolder(top / "from").put({top}, true, progress));
  fs::create_directory_symlink(top / "from", top / "link");
  EXPECT_FALSE(LocalFolder(top / "link").put({top / "from"}, false, progress));
  EXPECT_THAT(names("from"), ElementsAre("a.svg"));
}

TEST_F(Folders, WalksAndDeletingLeaveAloneWhatLinksLeadTo) {
  write("parts/screw.svg");
  write("parts/deep/nut.svg");
  write("parts/.hidden.svg");
  write("mine/own.svg");
  fs::create_directory_symlink(top / "parts", top / "parts/deep/round");
  fs::create_directory_symlink(top / "parts", top / "mine/link");
  std::vector<std::string> seen;
  const auto see = [&](const folders::FolderPtr&, const Item& item) {
    seen.push_back(item.name);
    return true;
  };
  ASSERT_TRUE(folders::walk(folders::open((top / "parts").string()), see, progress));
  EXPECT_THAT(seen, ElementsAre("nut.svg", "screw.svg"));

  fs::create_symlink("nowhere", top / "mine/dead");
  ASSERT_TRUE(LocalFolder(top / "mine").remove(list("mine"), progress));
  EXPECT_THAT(names("mine"), ElementsAre());
  EXPECT_THAT(names("parts"), ElementsAre("deep", "screw.svg"));
  fs::create_directory_symlink(top / ".share", top / "parts/deep/share");
  ASSERT_TRUE(LocalFolder(top / "parts").removeForGood(list("parts"), progress));
  EXPECT_TRUE(fs::is_empty(top / "parts"));
  EXPECT_TRUE(fs::exists(top / ".share/Trash/files/own.svg"));
}

TEST_F(Folders, OneFileThatCannotBeMovedKeepsNoOtherBack) {
  write("from/a.svg");
  write("from/c.svg");
  fs::create_directories(top / "to");
  const Result put =
      LocalFolder(top / "to")
          .put({top / "from/a.svg", top / "from/b.svg", top / "from/c.svg"}, true, progress);
  EXPECT_FALSE(put);
  EXPECT_THAT(names("to"), ElementsAre("a.svg", "c.svg"));
  // What a crash has left of a copy goes with the next one.
  write("to/.pelitrex-half.part/a.svg");
  // Addresses of folders may end with a slash.
  ASSERT_TRUE(LocalFolder(top / "to").put({(top / "from").string() + "/"}, false, progress));
  EXPECT_THAT(names("to"), ElementsAre("a.svg", "c.svg", "from"));
  EXPECT_FALSE(fs::exists(top / "to/.pelitrex-half.part"));
}

TEST_F(Folders, WhatComesIntoAFolderWhileItMovesToAnotherDiscIsNotLost) {
  const fs::path disc = "/dev/shm/moved-folder-" + std::to_string(::getpid());
  std::error_code error;
  if (!fs::create_directory(disc, error)) GTEST_SKIP() << "there is no other disc";
  for (int i = 0; i < 100; ++i) write("parts/" + std::to_string(i));
  std::atomic<bool> isDone = false;
  std::atomic<int> count = 0;
  std::thread other([&] {
    for (; !isDone; ++count) {
      std::ofstream file(top / "parts" / ("late " + std::to_string(count)));
      if (!file) return;
    }
  });
  while (count == 0) std::this_thread::yield();
  (void)LocalFolder(disc).put({top / "parts"}, true, progress);
  isDone = true;
  other.join();
  for (int i = 0; i < count; ++i) {
    const fs::path late = "parts/late " + std::to_string(i);
    EXPECT_TRUE(fs::exists(top / late) || fs::exists(disc / late)) << late;
  }
  EXPECT_FALSE(fs::exists(top / "parts/7"));
  fs::remove_all(disc);
}

namespace {

/// By their paths; folders have nothing.
using Tree = std::map<std::string, std::string>;

Tree treeAt(const fs::path& path) {
  Tree tree;
  if (!fs::is_directory(path))
    return {{"", readFile(path, 1 << 20).ok() ? *readFile(path, 1 << 20) : "-"}};
  for (const auto& entry : fs::recursive_directory_iterator(path)) {
    const std::string name = entry.path().lexically_relative(path);
    const auto text = entry.is_regular_file() ? readFile(entry.path(), 1 << 20)
                                              : Outcome<std::string>(std::string());
    tree[name] = text ? *text : "-";
  }
  return tree;
}

struct FolderWalk : Folders, testing::WithParamInterface<int> {
  std::size_t number(std::size_t below) { return random() % below; }

  std::mt19937 random{std::uint32_t(GetParam())};
};

}  // namespace

/// On discs that get full, among files that can't be copied, by two programs, and stopped at any
/// moment.
TEST_P(FolderWalk, WhatIsCopiedOrMovedIsThereWholeOrNotAtAll) {
  ::signal(SIGXFSZ, SIG_IGN);
  // Another disc, where there is one.
  const fs::path shared = "/dev/shm";
  const fs::path other = fs::is_directory(shared)
                             ? shared / ("folder-walk-" + std::to_string(::getpid()))
                             : top / "other";
  for (int step = 0; step < 25; ++step) {
    fs::remove_all(top / "from");
    fs::remove_all(other);
    const fs::path to = number(2) == 0 ? other : top / "to";
    fs::create_directories(to);
    for (std::size_t file = 0, count = 1 + number(6); file < count; ++file) {
      const std::string folder = number(2) == 0 ? "parts/" : "parts/inner/";
      write("from/" + folder + std::to_string(file), std::string(number(100'000), 'x'));
    }
    write("from/screw.svg", std::string(number(100'000), 'y'));
    if (number(4) == 0) ::mkfifo((top / "from/parts/pipe").c_str(), 0600);
    const std::vector<fs::path> chosen{top / "from/parts", top / "from/screw.svg"};
    const std::map<std::string, Tree> before{{"parts", treeAt(chosen[0])},
                                             {"screw.svg", treeAt(chosen[1])}};

    const bool moves = number(2) == 0;
    const rlimit usual = [] {
      rlimit limit{};
      ::getrlimit(RLIMIT_FSIZE, &limit);
      return limit;
    }();
    rlimit small = usual;
    if (number(3) == 0) small.rlim_cur = number(100'000);
    ::setrlimit(RLIMIT_FSIZE, &small);
    Progress stopped;
    const auto patience = std::chrono::microseconds(number(2) == 0 ? number(3000) : 1'000'000);
    std::atomic<bool> isDone = false;
    std::thread user([&] {
      const auto end = std::chrono::steady_clock::now() + patience;
      while (!isDone && std::chrono::steady_clock::now() < end) std::this_thread::yield();
      if (!isDone) stopped.cancel();
    });
    Progress goesOn;
    std::thread second;
    if (number(4) == 0)
      second = std::thread([&] { (void)LocalFolder(to).put(chosen, false, goesOn); });
    const Result put = LocalFolder(to).put(chosen, moves, stopped);
    isDone = true;
    user.join();
    const bool areTwo = second.joinable();
    if (areTwo) second.join();
    ::setrlimit(RLIMIT_FSIZE, &usual);

    std::set<std::string> whole;
    for (const auto& entry : fs::directory_iterator(to)) {
      const std::string name = entry.path().filename();
      const std::string source = name.starts_with("parts") ? "parts" : "screw.svg";
      // Who moves what another program copies takes it away from that one.
      if (!(areTwo && moves)) EXPECT_EQ(treeAt(entry.path()), before.at(source)) << name;
      EXPECT_FALSE(name.starts_with(".")) << name;
      whole.insert(source);
    }
    for (const auto& [name, tree] : before) {
      const bool isHere = fs::exists(top / "from" / name) && treeAt(top / "from" / name) == tree;
      EXPECT_TRUE(isHere || whole.contains(name)) << "step " << step << ": " << name << " is lost";
      if (put) EXPECT_TRUE(whole.contains(name)) << "step " << step << ": " << name;
    }
    fs::remove_all(top / "to");
    if (HasFailure()) break;
  }
  fs::remove_all(other);
}
INSTANTIATE_TEST_SUITE_P(, FolderWalk, seeds(3));

TEST_F(Folders, FindsADiscByItsNameInAnyDrive) {
  write("mounts", "/dev/sdb1 /media/anna/CLIP\\040ART vfat ro 0 0\n/dev/sda1 / ext4 rw 0 0\n");
  EXPECT_THAT(folders::volumes(top / "mounts"),
              ElementsAre(folders::Volume{"CLIP ART", "/media/anna/CLIP ART", true}));
  EXPECT_EQ(folders::lastingAddress("/usr/share"), "/usr/share");
  EXPECT_FALSE(folders::open("volume:not here/animals"));
  EXPECT_FALSE(folders::open("nobody:knows"));
}

TEST_F(Folders, TellsOnceOfManyChanges) {
  int argc = 0;
  const QCoreApplication app(argc, nullptr);
  int told = 0;
  const Subscription watch = folders::watchFolder(top, [&] { ++told; });
  ASSERT_TRUE(watch);
  for (int i = 0; i < 20; ++i) write("part " + std::to_string(i));
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
  while (told == 0 && std::chrono::steady_clock::now() < end) QCoreApplication::processEvents();
  EXPECT_EQ(told, 1);
}

TEST_F(Folders, WatchesAFolderThatAnotherProgramMakesAnew) {
  int argc = 0;
  const QCoreApplication app(argc, nullptr);
  const fs::path out = top / "out";
  int told = 0;
  const auto isTold = [&] {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (told == 0 && std::chrono::steady_clock::now() < end) QCoreApplication::processEvents();
    return std::exchange(told, 0) > 0;
  };
  fs::create_directory(out);
  const Subscription watch = folders::watchFolder(out, [&] { ++told; });
  for (const bool isMadeAtOnce : {true, false}) {
    fs::remove_all(out);
    if (!isMadeAtOnce) EXPECT_TRUE(isTold());
    fs::create_directory(out);
    EXPECT_TRUE(isTold());
    write("out/part");
    EXPECT_TRUE(isTold()) << isMadeAtOnce;
  }
}

TEST(Errand, IsLeftToItselfByWhoeverSentIt) {
  std::atomic<bool> mayEnd = false, wasStopped = false;
  {
    const Errand errand([&](Progress& progress) {
      while (!mayEnd) std::this_thread::yield();
      wasStopped = progress.isCancelled();
    });
    EXPECT_FALSE(errand.isDone());
  }
  EXPECT_FALSE(Errand::waitForAll(std::chrono::milliseconds(1)));
  mayEnd = true;
  EXPECT_TRUE(Errand::waitForAll(std::chrono::seconds(10)));
  EXPECT_TRUE(wasStopped);
}

TEST(Errand, ThatNeverEndsKeepsNoProgramFromEnding) {
  const auto run = [] {
    static std::string used = "something that goes at the end";
    const Errand errand([](Progress&) {
      while (!used.empty()) std::this_thread::yield();
    });
    Errand::endAll(std::chrono::milliseconds(1));
    std::exit(3);
  };
  EXPECT_EXIT(run(), testing::ExitedWithCode(3), "");
}
