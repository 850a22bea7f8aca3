#include "transfer/FtpUpload.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>

#include "base/Files.h"
#include "harness/FtpSite.h"

namespace {

namespace fs = std::filesystem;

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

  transfer::FtpServer server{
      .name = site.address, .folder = "\\site", .user = "anna", .password = "secret"};
  std::vector<transfer::FileToSend> files{{local / "a.htm", "a.htm"},
                                          {local / "a.htm", "a b/#1.htm"}};
  Progress progress;
  EXPECT_EQ(transfer::uploadFiles(server, files, progress).systemError(), transfer::notEncrypted);

  server.mayBePlain = true;
  files.push_back({local / "missing.htm", "c.htm"});
  EXPECT_FALSE(transfer::uploadFiles(server, files, progress));
  EXPECT_EQ(contentOf(there / "site" / "a.htm"), "old");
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
  EXPECT_EQ(count(), 2);
  EXPECT_EQ(contentOf(there / "site" / "a b" / "#1.htm"), "new");
}
