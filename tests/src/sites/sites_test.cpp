// FTP sites as folders, with the questions that the user gets.
#include <gmock/gmock.h>

#include <fstream>

#include "base/Files.h"
#include "base/Strings.h"
#include "folders/Errand.h"
#include "harness/FtpSite.h"
#include "harness/RunningProgram.h"
#include "harness/User.h"
#include "module/controls/TimeLeft.h"
#include "module/frame/CMainFrame.h"
#include "module/scrapbook/FolderCommands.h"
#include "module/scrapbook/FolderModel.h"
#include "module/sites/CBookMrkFile.h"
#include "module/sites/LinkFiles.h"
#include "module/sites/SiteFolder.h"
#include "module/sites/SitesFolder.h"
#include "names/dialogs/SiteLogin.h"
#include "names/texts/sites.h"

namespace fs = std::filesystem;
using namespace sites;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

// Treats directories on an FTP server as folders that the program lists, fetches from and puts
// files into, and checks the outcome on the disc. Tests first queue what the user will answer,
// then start the work, so the queue has to follow the order in which the questions come. Work on a
// folder runs in an errand while the main thread keeps the program going; its result comes back by
// reference once the errand is done. The frame and the home folder come from the program, so it is
// declared before the user and the paths.
class Sites : public testing::Test {
 protected:
  // The members below are already set up when this body runs. The served folder holds only
  // "parts", and the colon in the file's name matters for what a fetched copy is called.
  Sites() {
    fs::create_directories(there / "parts");
    EXPECT_TRUE(replaceFile(there / "parts" / "a:b.svg", "<svg/>"));
  }
  // A file that can't be opened gives an empty string, so a comparison with expected text fails
  // instead of throwing.
  std::string bytesOf(const fs::path& file) {
    std::ifstream in(file);
    return {std::istreambuf_iterator<char>(in), {}};
  }
  /// In a thread, as panels do it, while the user can be asked.
  Result beside(const std::function<Result(Progress&)>& work) {
    // The errand's thread writes this while the loop below waits. Both it and the work are
    // captured by reference, so nothing may return before the errand is done.
    Result result;
    Errand errand([&](Progress& progress) { result = work(progress); });
    while (!errand.isDone()) program.settle();
    return result;
  }
  std::vector<folders::Item> list(const folders::FolderPtr& folder) {
    std::vector<folders::Item> all;
    // Each call of the inner callback replaces what came before, so the last batch is what counts.
    // The result goes to a member because an empty list alone doesn't tell a refusal from an empty
    // folder.
    listed = beside([&](Progress& progress) {
      return folder->list([&](std::vector<folders::Item> some) { all = std::move(some); },
                          progress);
    });
    return all;
  }

  RunningProgram program;
  User user{program.frame()};
  fs::path there = program.home() / "there";
  Result listed;
};

}  // namespace

TEST_F(Sites, AUserSaysWhoHeIsOnceAndFetchesAFile) {
  const FtpSite site(there);
  ASSERT_TRUE(WriteLinkFile(linkPathOf(site.address), {site.address, false, false}));
  const auto root = folders::open("ftp://" + site.address);
  const auto logsIn = [](const char* password) {
    return [password](CDialog& dialog) {
      dialog.SetDlgItemText(dialogs::SiteLogin::user, "anna");
      dialog.SetDlgItemText(dialogs::SiteLogin::password, password);
      dialog.SendMessage(WM_COMMAND, IDOK);
    };
  };
  // The wrong password leads to a second login, but the question about encryption is queued once,
  // between the two. Nothing more is queued for the rest of the test, so all later work has to
  // manage with this login.
  user.inDialog(logsIn("wrong")).answers("no encryption", IDYES).inDialog(logsIn("secret"));
  ASSERT_EQ(list(root).size(), 1u) << listed.reason();

  const auto parts = folders::open(root->address() + "/parts");
  const std::vector<folders::Item> items = list(parts);
  ASSERT_EQ(items.size(), 1u);
  EXPECT_EQ(items.front().name, "a:b.svg");
  EXPECT_TRUE(beside([&](Progress& progress) {
    const auto file = parts->fetch(items.front(), progress);
    // The item keeps the server's name, while the local copy gets an underscore for the colon.
    EXPECT_EQ(file->path.filename(), "a_b.svg");
    EXPECT_EQ(bytesOf(file->path), "<svg/>");
    return file.result();
  }));

  const fs::path mine = program.home() / "a:b.svg";
  ASSERT_TRUE(replaceFile(mine, "mine"));
  // The name is taken on the server. Without a question the new file has to land beside the old
  // one as "a:b (2).svg", which is checked further down.
  EXPECT_TRUE(beside([&](Progress& progress) { return parts->put({mine}, false, progress); }));
  // A folder arrives whole, or not at all.
  const fs::path folder = program.home() / "folder";
  fs::create_directories(folder / "empty");
  EXPECT_TRUE(beside([&](Progress& progress) { return parts->put({folder}, false, progress); }));
  EXPECT_TRUE(fs::is_directory(there / "parts" / "folder" / "empty"));
  // The link leads to the home folder, which holds this very folder, so following it would go
  // round without end. The put has to fail, and the local source must still be there afterwards.
  fs::create_directory_symlink(program.home(), folder / "link");
  EXPECT_FALSE(beside([&](Progress& progress) { return parts->put({folder}, true, progress); }));
  EXPECT_TRUE(fs::exists(folder / "empty"));
  EXPECT_EQ(bytesOf(there / "parts" / "a:b.svg"), "<svg/>");
  EXPECT_EQ(bytesOf(there / "parts" / "a:b (2).svg"), "mine");
  // Renaming to a name that is taken has to fail and leave the file of that name as it was.
  const auto renamed = parts->rename(items.front(), "a:b (2).svg");
  EXPECT_FALSE(renamed);
  EXPECT_EQ(bytesOf(there / "parts" / "a:b (2).svg"), "mine");
}

TEST_F(Sites, NothingIsReplacedOnAServerWithoutAQuestion) {
  const FtpSite site(there);
  ASSERT_TRUE(WriteLinkFile(linkPathOf(site.address), {site.address, false, false}));
  const auto parts = folders::open("ftp://" + site.address + "/parts");
  // Finds a command by its shown text, and only where it is offered for this choice. The assertion
  // leaves just this lambda: it keeps the end of the list from being called, but the test goes on.
  const auto run = [&](TextId caption, std::vector<folders::Item> items) {
    const auto& all = scrapbook::folderCommands();
    const scrapbook::FolderChoice choice{parts, std::move(items)};
    const auto command = std::ranges::find_if(all, [&](const scrapbook::FolderCommand& each) {
      return loadString(each.caption) == loadString(caption) && each.isOffered(choice);
    });
    ASSERT_TRUE(command != all.end());
    command->run(program.frame(), choice);
  };
  const fs::path mine = program.home() / "a:b.svg";
  ASSERT_TRUE(replaceFile(mine, "mine"));
  // Queued in the order of one upload: file, login, encryption, and last the name that is taken.
  // The second upload queues only the file and the last question, since the login still holds.
  user.choosesFile(mine)
      .inDialog([](CDialog& dialog) {
        dialog.SetDlgItemText(dialogs::SiteLogin::user, "anna");
        dialog.SetDlgItemText(dialogs::SiteLogin::password, "secret");
        dialog.SendMessage(WM_COMMAND, IDOK);
      })
      .answers("no encryption", IDYES)
      .answers("already has a:b.svg", IDNO);
  run(texts::siteUpload, {});
  EXPECT_EQ(bytesOf(there / "parts" / "a:b.svg"), "<svg/>");
  user.choosesFile(mine).answers("already has a:b.svg", IDYES);
  run(texts::siteUpload, {});
  EXPECT_EQ(bytesOf(there / "parts" / "a:b.svg"), "mine");

  const std::vector<folders::Item> items = list(parts);
  const fs::path copy = program.home() / "copy.svg";
  user.choosesFile(copy);
  run(texts::siteSaveAs, items);
  EXPECT_EQ(bytesOf(copy), "mine");
}

TEST_F(Sites, WhatNobodySeesOnAServerIsReplacedOnlyByWhoSaysSo) {
  const FtpSite site(there, FtpSite::Kind::secretive);
  ASSERT_TRUE(WriteLinkFile(linkPathOf(site.address), {site.address, false, false}));
  const auto parts = folders::open("ftp://" + site.address + "/parts");
  const fs::path mine = program.home() / "a:b.svg";
  ASSERT_TRUE(replaceFile(mine, "mine"));
  const auto put = [&](Progress& progress) { return parts->put({mine}, false, progress); };
  // Asks which names are taken before replacing. If that fails or is cancelled, its result is
  // handed on and nothing is sent.
  const auto replace = [&](Progress& progress) {
    const auto& folder = dynamic_cast<const SiteFolder&>(*parts);
    const auto taken = folder.taken({"a:b.svg"}, progress);
    return taken ? folder.replace({mine}, progress) : taken.result();
  };
  user.inDialog([](CDialog& dialog) {
        dialog.SetDlgItemText(dialogs::SiteLogin::user, "anna");
        dialog.SetDlgItemText(dialogs::SiteLogin::password, "secret");
        dialog.SendMessage(WM_COMMAND, IDOK);
      })
      .answers("no encryption", IDYES);
  // Both ways go through the same round: No cancels and leaves the file, Yes overwrites it. Here
  // even a plain put replaces, where a server that lists its files gets a second name.
  for (const std::function<Result(Progress&)>& work :
       {std::function<Result(Progress&)>(put), std::function<Result(Progress&)>(replace)}) {
    // Written anew in each round, because the round before left "mine" there and a refusal could
    // not be told from a replacement.
    ASSERT_TRUE(replaceFile(there / "parts" / "a:b.svg", "theirs"));
    user.answers("does not show what is in this folder", IDNO);
    EXPECT_TRUE(beside(work).isCancelled());
    EXPECT_EQ(bytesOf(there / "parts" / "a:b.svg"), "theirs");
    user.answers("does not show what is in this folder", IDYES);
    const Result sent = beside(work);
    EXPECT_TRUE(sent) << sent.reason();
    EXPECT_EQ(bytesOf(there / "parts" / "a:b.svg"), "mine");
  }
}

TEST_F(Sites, NothingIsSentInTheClearAgainstTheUsersWill) {
  const FtpSite site(there);
  // No login is queued: the refusal alone has to end the listing as cancelled, and no link to the
  // site may be left behind.
  user.answers("no encryption", IDNO);
  EXPECT_TRUE(list(folders::open("ftp://" + site.address)).empty());
  EXPECT_EQ(listed.systemError(), ECANCELED);
  EXPECT_FALSE(ReadLinkFile(linkPathOf(site.address)));
}

TEST_F(Sites, WhoLetsOthersReadHisFilesHasNotSaidSoOfHisPassword) {
  const FtpSite site(there, FtpSite::Kind::members);
  // Consent to readable files comes first, then the login, then a separate question about the
  // password. Refusing that one cancels everything.
  user.answers("All files can be read", IDYES)
      .inDialog([](CDialog& dialog) {
        dialog.SetDlgItemText(dialogs::SiteLogin::user, "anna");
        dialog.SetDlgItemText(dialogs::SiteLogin::password, "secret");
        dialog.SendMessage(WM_COMMAND, IDOK);
      })
      .answers("Your name, your password", IDNO);
  const folders::FolderPtr root = folders::open("ftp://" + site.address);
  // The tree and the list ask at once, and he answers once.
  Errand beside([&](Progress& progress) { (void)root->list([](auto) {}, progress); });
  // The errand above hides the fixture's method of the same name only in this body; the listing
  // here still uses the method. Both listings have to end with the one set of answers.
  EXPECT_TRUE(list(root).empty());
  EXPECT_EQ(listed.systemError(), ECANCELED);
  while (!beside.isDone()) program.settle();
}

TEST_F(Sites, LinksGoWhenTheyAreNotKept) {
  ASSERT_TRUE(WriteLinkFile(linkPathOf("kept.org"), {"kept.org", false, false}));
  ASSERT_TRUE(WriteLinkFile(linkPathOf("other.org"), {"other.org", true, true}));
  // This address is no host, so the file must not show up: three files give two links.
  ASSERT_TRUE(replaceFile(linksFolder() / "bad.ulk", "[InternetShortcut]\nURL=../x\n"));
  EXPECT_EQ(ReadLinkFile(linkPathOf("kept.org")), (SiteLink{"kept.org", false, false}));
  const std::vector<folders::Item> links = list(folders::open(SitesFolder::place));
  ASSERT_EQ(links.size(), 2u);
  EXPECT_EQ(scrapbook::kindOfFile(links.front()).name, "FTP Link");
  // Another program has been there, too, and still runs.
  ASSERT_TRUE(replaceFile(linksFolder() / "shared.org.ulk",
                          "[InternetShortcut]\nURL=shared.org\nUSAGE=0\nPROCESSES=1\n"));
  PurgeTemporaryLinks();
  EXPECT_TRUE(ReadLinkFile(linksFolder() / "shared.org.ulk"));
  // Surviving the purge was the point of this link. It is removed so that the list below shows
  // what became of the first two.
  fs::remove(linksFolder() / "shared.org.ulk");
  const auto left = list(folders::open(SitesFolder::place));
  ASSERT_EQ(left.size(), 1u);
  EXPECT_EQ(left.front().address, "ftp://kept.org");
  const SitesFolder sites;
  // A bare host gets the scheme and small letters, the folder's own prefix is exchanged for it,
  // and a local path stays as it is. The link to this host is already purged, so none is needed
  // for that.
  EXPECT_EQ(sites.addressFor("Other.org"), "ftp://other.org");
  EXPECT_EQ(sites.addressFor("sites:/other.org/parts"), "ftp://other.org/parts");
  EXPECT_EQ(sites.addressFor("/home"), "/home");
}

TEST_F(Sites, TheNinthAddressTakesThePlaceOfTheFirst) {
  CBookMrkFile file;
  for (int i = 1; i <= 9; ++i) EXPECT_TRUE(file.Add("site" + std::to_string(i)));
  // New objects are asked, so the answers come from what was stored. Nine additions leave site9 at
  // the front and site2 to site9 in all; case makes no difference to the search.
  EXPECT_EQ(CBookMrkFile().entries().front(), "site9");
  EXPECT_EQ(CBookMrkFile().last(), 0);
  EXPECT_TRUE(CBookMrkFile().Contains("SITE2"));
  EXPECT_FALSE(CBookMrkFile().Contains("site1"));
}

TEST(SiteAddress, IsWhatComesAfterTheUserAndBeforeThePath) {
  // From the second address the scheme, "anna@" and "/parts" go, the port stays and the letters
  // become small. Another scheme, dots, a blank or nothing at all give an empty host.
  const std::pair<const char*, const char*> addresses[] = {
      {"ftp.example.org", "ftp.example.org"},
      {"ftp://anna@Example.org:21/parts", "example.org:21"},
      {"http://example.org", ""},
      {"..", ""},
      {"a b", ""},
      {"", ""}};
  for (const auto& [address, host] : addresses) EXPECT_EQ(hostOf(address), host) << address;
  // A path with ".." opens no folder, while doubled and trailing slashes are dropped from the
  // address.
  EXPECT_EQ(SiteFolder::open("ftp://a.org/x/../y"), nullptr);
  EXPECT_EQ(SiteFolder::open("ftp://a.org//x/")->address(), "ftp://a.org/x");
  EXPECT_EQ(SiteFolder::open("ftp://a.org/x")->parent(), "ftp://a.org");
}

TEST(TimeLeft, LeavesOutWhatIsNothingAtItsBeginning) {
  using namespace std::chrono_literals;
  const RunningProgram program;
  EXPECT_EQ(timeLeftText(59s), "59 sec left");
  // 3725 is 3600 + 2 · 60 + 5. Days are zero and left out; 90061 is 86400 + 3600 + 60 + 1 and
  // shows all four units.
  EXPECT_EQ(timeLeftText(3725s), "01 h, 02 min, 05 sec left");
  EXPECT_EQ(timeLeftText(90061s), "1 days, 01 h, 01 min, 01 sec left");
}
