// Folders as users browse them.
#include <QCoreApplication>
#include <QStandardPaths>
#include <fstream>
#include <thread>

#include "folders/Errand.h"
#include "folders/LocalFolder.h"
#include "folders/Places.h"
#include "folders/Walk.h"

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
