#include "transfer/FtpFolder.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <fstream>

#include "base/Files.h"
#include "harness/FtpSite.h"
#include "harness/WebServer.h"
#include "transfer/FtpUpload.h"

namespace fs = std::filesystem;
using namespace transfer;
using namespace testing;

namespace {

std::string contentOf(const fs::path& file) {
  std::ifstream in(file);
  return {std::istreambuf_iterator<char>(in), {}};
}

struct FtpFolderTest : Test {
  void SetUp() override {
    fs::create_directories(there / "parts" / "old");
    ASSERT_TRUE(replaceFile(there / "parts" / "a b #1.svg", "<svg/>"));
  }

  TemporaryFile folder = *TemporaryFile::createFolder();
  fs::path there = folder.path() / "there";
  Progress progress;
};

std::vector<std::string> namesOf(const Outcome<std::vector<FtpEntry>>& entries) {
  std::vector<std::string> names;
  EXPECT_TRUE(entries) << entries.reason();
  if (!entries) return names;
  for (const FtpEntry& entry : *entries) names.push_back((entry.isFolder ? "/" : "") + entry.name);
  return names;
}

}  // namespace

TEST_F(FtpFolderTest, OldAndNewServersTellTheSame) {
  for (const auto kind : {FtpSite::Kind::plain, FtpSite::Kind::old}) {
    const FtpSite site(there, kind);
    FtpServer server{.name = site.address, .folder = "parts", .mayBePlain = true};
    const auto entries = listFolder(server, progress);
    EXPECT_THAT(namesOf(entries), UnorderedElementsAre("a b #1.svg", "/old"));
    const auto file = std::ranges::find(*entries, "a b #1.svg", &FtpEntry::name);
    EXPECT_EQ(file->size, 6u);
    ASSERT_TRUE(file->changed);
    const auto age = std::chrono::system_clock::now() - *file->changed;
    EXPECT_LT(std::chrono::abs(age), std::chrono::minutes(3));
    server.folder = "none";
    EXPECT_FALSE(listFolder(server, progress));
  }
}

TEST_F(FtpFolderTest, AFileIsReplacedOnlyByAWholeOne) {
  const FtpSite site(there);
  const FtpServer server{.name = site.address, .folder = "parts", .mayBePlain = true};
  const fs::path target = folder.path() / "mine.svg";
  ASSERT_TRUE(replaceFile(target, "mine"));
  EXPECT_FALSE(fetchFile(server, "none.svg", target, progress));
  EXPECT_EQ(contentOf(target), "mine");
  const Result fetched = fetchFile(server, "a b #1.svg", target, progress);
  EXPECT_TRUE(fetched) << fetched.reason();
  EXPECT_EQ(contentOf(target), "<svg/>");
}

TEST_F(FtpFolderTest, NoNameIsTakenForAnOrder) {
  const FtpSite site(there);
  const FtpServer server{
      .name = site.address, .user = "anna", .password = "secret", .mayBePlain = true};
  EXPECT_TRUE(uploadFiles(server, {}, progress, {"new", "new/inner"}));
  EXPECT_TRUE(fs::is_directory(there / "new" / "inner"));
  EXPECT_FALSE(uploadFiles(server, {}, progress, {"c\r\nDELE parts/a b #1.svg"}));
  EXPECT_EQ(contentOf(there / "parts" / "a b #1.svg"), "<svg/>");
}

TEST_F(FtpFolderTest, EncryptedFilesComeAndGoButOnlyForWhoAcceptsAServerWithoutProof) {
  const FtpSite site(there, FtpSite::Kind::encrypted);
  FtpServer server{.name = site.address, .folder = "parts", .user = "anna", .password = "secret"};
  EXPECT_EQ(listFolder(server, progress).result().systemError(), notEncrypted);
  server.mayBePlain = true;
  EXPECT_THAT(namesOf(listFolder(server, progress)), UnorderedElementsAre("a b #1.svg", "/old"));
  const fs::path mine = folder.path() / "mine.svg";
  const Result fetched = fetchFile(server, "a b #1.svg", mine, progress);
  EXPECT_TRUE(fetched) << fetched.reason();
  EXPECT_EQ(contentOf(mine), "<svg/>");
  const Result sent = uploadFiles(server, {{mine, "b.svg"}, {mine, "c.svg"}}, progress);
  EXPECT_TRUE(sent) << sent.reason();
  EXPECT_EQ(contentOf(there / "parts" / "c.svg"), "<svg/>");
}

TEST_F(FtpFolderTest, NoProxyIsToldThePassword) {
  const WebServer proxy({{"ftp://anna:secret@ftp.invalid/a.svg", "<svg/>"}});
  ::setenv("ftp_proxy", proxy.address.c_str(), 1);
  const FtpServer server{.name = "ftp.invalid", .user = "anna", .password = "secret"};
  EXPECT_FALSE(fetchFile(server, "a.svg", folder.path() / "mine.svg", progress));
  EXPECT_EQ(proxy.questions, 1) << "it is asked for the way";
  ::unsetenv("ftp_proxy");
}

TEST(FtpListing, NamesNeverLeadOutOfTheFolder) {
  const std::pair<const char*, const char*> lines[] = {{"type=file;size=12; a b.svg\r", "a b.svg"},
                                                       {"Type=dir;Modify=20209999; parts", "parts"},
                                                       {"type=cdir; .", ""},
                                                       {"type=file; ../x", ""},
                                                       {"type=file; ..", ""},
                                                       {"nonsense", ""}};
  for (const auto& [line, name] : lines)
    EXPECT_EQ(entryOf(line).value_or(FtpEntry{}).name, name) << line;
  const std::pair<const char*, const char*> names[] = {
      {"a b.svg", "a b.svg"}, {"../../x", "x"}, {"..\\x", "x"}, {"..", "_"}, {"", "_"},
      {"C:\"\n", "C___"}};
  for (const auto& [name, local] : names) EXPECT_EQ(localNameOf(name), local) << name;
}

TEST(FtpListing, OldServersWriteForPeople) {
  using namespace std::chrono;
  const auto now = sys_days(2026y / March / 3) + 10h;
  const std::pair<const char*, FtpEntry> lines[] = {
      {"-rw-r--r--   1 anna users   12 Jan 12 10:30 a  b.svg\r",
       {"a  b.svg", false, false, 12, sys_days(2026y / January / 12) + 10h + 30min}},
      {"drwxr-xr-x 2 anna 4096 Dec 31 10:30 parts",
       {"parts", true, false, {}, sys_days(2025y / December / 31) + 10h + 30min}},
      {"lrwxrwxrwx 1 anna users 3 Jan  2  2020 to -> ../x",
       {"to", false, true, 3, sys_days(2020y / January / 2)}},
      {"01-12-20  12:30AM       <DIR>          my parts",
       {"my parts", true, false, {}, sys_days(2020y / January / 12) + 30min}}};
  for (const auto& [line, entry] : lines) EXPECT_EQ(entryOfList(line, now), entry) << line;
  for (const char* const line : {"total 12", "", "-", "drwxr-xr-x 2 a b 1 Jan 1 10:30 ..",
                                 "-rw 1 a b 1 Jan 1 10:30 ../x", "-rw 1 a b 1 Jan 1 10:30"}) {
    EXPECT_FALSE(entryOfList(line, now)) << line;
  }
}
