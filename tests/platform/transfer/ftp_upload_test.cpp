/*
 * Uploads small files to an FTP site that serves a temporary folder, then reads that folder
 * directly to see what the upload left there. The kind of site and the name of the user together
 * decide what the server lets the upload do. The single tests each set up one situation and check
 * the old file, the new file and any leftovers. FtpUploadWalk then makes seeded random uploads, at
 * times two at once, and carries the folder from step to step. Its rule is that a file has its old
 * or its new content unless the message to the user names it.
 */
#include "transfer/FtpUpload.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cerrno>
#include <fstream>
#include <map>
#include <random>
#include <thread>

#include "base/Files.h"
#include "harness/FtpSite.h"
#include "harness/Seeds.h"

namespace {

namespace fs = std::filesystem;

// A file that can't be opened gives an empty string and no error, so a comparison with "old" or
// "new" also fails when the file is gone.
std::string contentOf(const fs::path& file) {
  std::ifstream in(file);
  return {std::istreambuf_iterator<char>(in), {}};
}

}  // namespace

TEST(FtpUpload, ReplacesFilesWhenAllHaveArrivedAndNeverTellsAPasswordInTheClear) {
  const auto folder = TemporaryFile::createFolder();
  const fs::path local = folder->path() / "local", there = folder->path() / "there";
  fs::create_directories(local);
  fs::create_directories(there / "site");
  ASSERT_TRUE(replaceFile(local / "a.htm", "new"));
  ASSERT_TRUE(replaceFile(there / "site" / "a.htm", "old"));
  const FtpSite site(there);

  // The folder is given with a backslash, yet the files are expected in "site" below the served
  // folder. mayBePlain is left out, so this first upload has to stop with notEncrypted.
  transfer::FtpServer server{
      .name = site.address, .folder = "\\site", .user = "anna", .password = "secret"};
  // The second name needs a folder that isn't on the server yet, and its space and # must arrive
  // as they are.
  std::vector<transfer::FileToSend> files{{local / "a.htm", "a.htm"},
                                          {local / "a.htm", "a b/#1.htm"}};
  Progress progress;
  EXPECT_EQ(transfer::uploadFiles(server, files, progress).systemError(), transfer::notEncrypted);

  server.mayBePlain = true;
  // This local file doesn't exist. It stands last, so the two good ones come before it and a.htm
  // must still keep its old content when the whole upload fails.
  files.push_back({local / "missing.htm", "c.htm"});
  EXPECT_FALSE(transfer::uploadFiles(server, files, progress));
  EXPECT_EQ(contentOf(there / "site" / "a.htm"), "old");
  // Counts plain files at any depth, so that one left under a temporary name is found wherever it
  // lies. Folders don't count, as an upload may have made "a b".
  const auto count = [&] {
    const fs::recursive_directory_iterator all(there);
    return std::count_if(begin(all), end(all),
                         [](const fs::directory_entry& each) { return each.is_regular_file(); });
  };
  EXPECT_EQ(count(), 1);
  files.pop_back();
  const Result sent = transfer::uploadFiles(server, files, progress);
  EXPECT_TRUE(sent) << sent.reason();
  EXPECT_EQ(contentOf(there / "site" / "a.htm"), "new");
  // One is a.htm and the other a b/#1.htm: nothing put aside or sent under another name may
  // remain.
  EXPECT_EQ(count(), 2);
  EXPECT_EQ(contentOf(there / "site" / "a b" / "#1.htm"), "new");
}

TEST(FtpUpload, GoesStraightToItsPlaceWhereNobodyMayRenameFiles) {
  const auto folder = TemporaryFile::createFolder();
  const fs::path mine = folder->path() / "mine.htm", there = folder->path() / "there";
  fs::create_directories(there);
  ASSERT_TRUE(replaceFile(mine, "new"));
  ASSERT_TRUE(replaceFile(there / "a.htm", "old"));
  const FtpSite site(there);
  const transfer::FtpServer server{
      .name = site.address, .user = "guest", .password = "secret", .mayBePlain = true};
  Progress progress;
  const Result sent = transfer::uploadFiles(server, {{mine, "a.htm"}, {mine, "b.htm"}}, progress);
  EXPECT_TRUE(sent) << sent.reason();
  // Both contents are joined so that one comparison covers them: if either file were old, empty or
  // absent, the text would not be "newnew".
  EXPECT_EQ(contentOf(there / "a.htm") + contentOf(there / "b.htm"), "newnew");
  const fs::directory_iterator all(there);
  // Here the new files are written under their own names, so a third entry would be a leftover.
  EXPECT_EQ(std::distance(begin(all), end(all)), 2);
}

TEST(FtpUpload, ThatEndsBeforeAFileIsSentLeavesTheOldOne) {
  const auto folder = TemporaryFile::createFolder();
  const fs::path mine = folder->path() / "mine.htm", there = folder->path() / "there";
  fs::create_directories(there);
  ASSERT_TRUE(replaceFile(mine, "new"));
  ASSERT_TRUE(replaceFile(there / "a.htm", "old"));
  const FtpSite site(there, FtpSite::Kind::cut);
  const transfer::FtpServer server{
      .name = site.address, .user = "guest", .password = "secret", .mayBePlain = true};
  Progress progress;
  const Result sent = transfer::uploadFiles(server, {{mine, "a.htm"}}, progress);
  EXPECT_FALSE(sent);
  // A file named in the reason is one the user has to look at. This one is still whole, so naming
  // it would be a false alarm.
  EXPECT_EQ(sent.reason().find("a.htm"), std::string::npos) << sent.reason();
  EXPECT_EQ(contentOf(there / "a.htm"), "old");
}

TEST(FtpUpload, GivesEachFileItsOwnNameBackWhenOneIsRefused) {
  const auto folder = TemporaryFile::createFolder();
  const fs::path mine = folder->path() / "mine.htm", there = folder->path() / "there";
  fs::create_directories(there);
  ASSERT_TRUE(replaceFile(mine, "new"));
  ASSERT_TRUE(replaceFile(there / "a.htm", "old"));
  // Both files belong to one upload: when it fails, a.htm must have its old content again and
  // b.htm, which was not there before, must not exist.
  const FtpSite site(there, FtpSite::Kind::stubborn);
  const transfer::FtpServer server{
      .name = site.address, .user = "anna", .password = "secret", .mayBePlain = true};
  Progress progress;
  EXPECT_FALSE(transfer::uploadFiles(server, {{mine, "a.htm"}, {mine, "b.htm"}}, progress));
  EXPECT_EQ(contentOf(there / "a.htm"), "old");
  EXPECT_FALSE(fs::exists(there / "b.htm"));
}

TEST(FtpUpload, NeverReplacesAFolderByAFile) {
  const auto folder = TemporaryFile::createFolder();
  const fs::path mine = folder->path() / "mine.htm", there = folder->path() / "there";
  fs::create_directories(there / "parts");
  ASSERT_TRUE(replaceFile(mine, "new"));
  ASSERT_TRUE(replaceFile(there / "parts" / "a.htm", "old"));
  const FtpSite site(there);
  const transfer::FtpServer server{
      .name = site.address, .user = "anna", .password = "secret", .mayBePlain = true};
  Progress progress;
  const Result sent = transfer::uploadFiles(server, {{mine, "parts"}}, progress);
  // The target name is that of a folder with a file in it. The upload has to report EISDIR and
  // leave the content of the folder alone.
  EXPECT_EQ(sent.systemError(), EISDIR) << sent.reason();
  EXPECT_EQ(contentOf(there / "parts" / "a.htm"), "old");

  // Without user and password the server refuses, and the reason must pass on the server's own
  // words, since those tell the user what to change.
  const transfer::FtpServer forGuests{.name = site.address, .mayBePlain = true};
  const std::string why = transfer::uploadFiles(forGuests, {{mine, "a.htm"}}, progress).reason();
  EXPECT_NE(why.find("refuses this: Not enough privileges."), why.npos) << why;
}

TEST(FtpUpload, ReplacesWhatNobodySeesOnlyWhenItMay) {
  const auto folder = TemporaryFile::createFolder();
  const fs::path mine = folder->path() / "mine.htm", there = folder->path() / "there";
  fs::create_directories(there);
  ASSERT_TRUE(replaceFile(mine, "new"));
  // Two ways for a file to be there without being listed: through the user on a plain site, and
  // through the site itself for a user who is otherwise allowed to replace files.
  for (const auto& [kind, user] :
       {std::pair(FtpSite::Kind::plain, "sender"), std::pair(FtpSite::Kind::secretive, "anna")}) {
    // Put back in each round, because the round before has ended with "new" in this place.
    ASSERT_TRUE(replaceFile(there / "a.htm", "old"));
    const FtpSite site(there, kind);
    const transfer::FtpServer server{
        .name = site.address, .user = user, .password = "secret", .mayBePlain = true};
    Progress progress;
    // Only the last argument differs between the two calls: with stays the upload must stop with
    // notListed and touch nothing, with isReplaced it must go through.
    const auto send = [&](transfer::Unseen unseen) {
      return transfer::uploadFiles(server, {{mine, "a.htm"}}, progress, {}, unseen);
    };
    EXPECT_EQ(send(transfer::Unseen::stays).systemError(), transfer::notListed) << user;
    EXPECT_EQ(contentOf(there / "a.htm"), "old") << user;
    const Result sent = send(transfer::Unseen::isReplaced);
    EXPECT_TRUE(sent) << user << ": " << sent.reason();
    EXPECT_EQ(contentOf(there / "a.htm"), "new") << user;
  }
}

TEST(FtpUpload, OfAFileThatEndsEarlyReplacesNothing) {
  const auto folder = TemporaryFile::createFolder();
  const fs::path there = folder->path() / "there";
  fs::create_directories(there);
  ASSERT_TRUE(replaceFile(there / "a.htm", "old"));
  const FtpSite site(there);
  const transfer::FtpServer server{
      .name = site.address, .user = "anna", .password = "secret", .mayBePlain = true};
  Progress progress;
  // It says that it has more than can be read, as one on a share that goes.
  const fs::path cut = "/sys/kernel/mm/transparent_hugepage/enabled";
  // The test rests on a size larger than what can be read. If the system gave a size that fits,
  // the upload would be complete and prove nothing, so it stops here.
  ASSERT_GT(fs::file_size(cut), contentOf(cut).size());
  const Result sent = transfer::uploadFiles(server, {{cut, "a.htm"}}, progress);
  EXPECT_FALSE(sent);
  EXPECT_EQ(contentOf(there / "a.htm"), "old");
}

namespace {

using Contents = std::map<std::string, std::string>;

// Looks at one level only, which is enough because the walk sends names without folders.
Contents contentsIn(const fs::path& folder) {
  Contents contents;
  for (const auto& entry : fs::directory_iterator(folder))
    contents[entry.path().filename()] = contentOf(entry.path());
  return contents;
}

// The test parameter is the seed, both for the choices made here and for the failures of the
// server, so a failing walk can be tried again with the same number.
struct FtpUploadWalk : testing::TestWithParam<int> {
  // Gives 0 to below - 1. below must not be 0, as the remainder would then be undefined.
  std::size_t number(std::size_t below) { return random() % below; }

  /// With a content that no other has.
  Contents newFiles() {
    Contents files;
    // count is drawn once, from 1 to 3. A name drawn twice replaces its content and doesn't make
    // the map larger, so the loop goes on; with four possible names it can always reach count.
    for (std::size_t count = 1 + number(3); files.size() < count;) {
      const std::string name(1, char('a' + number(4)));
      // The running number at the end makes the content unique in the whole walk: five x and the
      // seventh file give "xxxxx7". Without it, an old file could pass for a new one.
      const std::string letter = std::to_string(++written);
      files[name + ".htm"] = std::string(number(200'000), 'x') + letter;
    }
    return files;
  }

  // May run in two threads at once. Each call therefore has its own folder and its own Progress,
  // and nothing here draws from random or changes written.
  Result send(const FtpSite& site, const Contents& files, const char* user) {
    const auto folder = TemporaryFile::createFolder();
    std::vector<transfer::FileToSend> all;
    for (const auto& [name, content] : files) {
      EXPECT_TRUE(replaceFile(folder->path() / name, content));
      all.push_back({folder->path() / name, name});
    }
    Progress progress;
    return transfer::uploadFiles(
        {.name = site.address, .user = user, .password = "secret", .mayBePlain = true}, all,
        progress);
  }

  std::mt19937 random{std::uint32_t(GetParam())};
  int written = 0;
};

}  // namespace

/// On a server that fails by chance, for one program or two.
TEST_P(FtpUploadWalk, EveryFileIsTheOldOneOrTheNewOneUnlessTheUserIsTold) {
  const auto top = TemporaryFile::createFolder();
  const fs::path& there = top->path();
  const FtpSite site(there, FtpSite::Kind::moody, GetParam());
  for (int step = 0; step < 12; ++step) {
    const Contents before = contentsIn(there);
    // About one step in three is done as guest, who may not rename, so that both ways of replacing
    // a file are mixed in one walk.
    const char* const user = number(3) == 0 ? "guest" : "anna";
    const Contents mine = newFiles();
    // Drawn before the thread starts, because random and written are not guarded. The names may be
    // the same as in mine, but the contents never are.
    const Contents others = number(3) == 0 ? newFiles() : Contents();
    Result isSent, areOthersSent;
    {
      std::thread other;
      if (!others.empty()) other = std::thread([&] { areOthersSent = send(site, others, user); });
      isSent = send(site, mine, user);
      // The results and the folder are read only after this, when the second upload has stopped
      // writing to areOthersSent.
      if (other.joinable()) other.join();
    }
    const std::string told = isSent.reason() + areOthersSent.reason();
    const Contents now = contentsIn(there);
    // Only the names matter here: insert keeps the content that is already there, and the checks
    // below look up contents in before, mine and others themselves.
    Contents names = before;
    names.insert(mine.begin(), mine.end());
    names.insert(others.begin(), others.end());
    for (const auto& [name, any] : names) {
      // True also when the file is in neither place: a name that did not exist before and doesn't
      // exist now is as it was.
      const auto isAs = [&, name = name](const Contents& some) {
        const auto here = now.find(name), wanted = some.find(name);
        return here == now.end() ? wanted == some.end()
                                 : wanted != some.end() && here->second == wanted->second;
      };
      // contains has to come first, since isAs alone would call a file new that is neither there
      // nor among those sent.
      const bool isNew =
          (mine.contains(name) && isAs(mine)) || (others.contains(name) && isAs(others));
      // Old content is ruled out only when this upload succeeded, had the file in it and ran
      // alone. With a second program, one may put back what the other has just replaced.
      const bool mayBeOld = !(isSent && mine.contains(name)) || !others.empty();
      EXPECT_TRUE(isNew || (mayBeOld && isAs(before)) || told.find(name) != told.npos)
          << "step " << step << ": " << name << " as " << user
          << (others.empty() ? ": " : " with another: ") << told << " It "
          << (now.contains(name) ? "has " + std::to_string(now.at(name).size()) : "is gone");
      // The server may still be writing it.
      if (!isNew && !isAs(before)) fs::remove(there / name);
    }
    for (const auto& [name, any] : now) {
      if (names.contains(name)) continue;
      // What was there before may stay aside where it can't be deleted.
      EXPECT_TRUE(name.ends_with(".old") || told.find("left there") != told.npos)
          << "step " << step << ": " << name << ": " << told;
      // Taken away so that the next step doesn't count it among the files that were there before.
      fs::remove(there / name);
    }
    // Later steps would start from a folder that is already wrong and report the same fault again.
    if (HasFailure()) return;
  }
}
// With an empty prefix the tests are called FtpUploadWalk and not by a prefix and a slash before
// it.
INSTANTIATE_TEST_SUITE_P(, FtpUploadWalk, seeds(3));
