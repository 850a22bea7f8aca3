/*
 * Serves small catalogues from a local web server and browses them through the general folder
 * interface, from the settings entry to items, files and previews. Items are listed first, and
 * their addresses then lead to a file or to a folder below. The other tests keep a login out of
 * what is shown, read folder files directly and fill the preview cache up to its limit.
 */
#include "webcatalogue/WebCatalogue.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "harness/WebServer.h"
#include "webcatalogue/FolderFile.h"
#include "webcatalogue/ThumbnailCache.h"

namespace fs = std::filesystem;
using testing::ElementsAre;

namespace {

// Only three entries may be listed: the rose, the trees and BARE.SVG, which keeps its file name as
// it has no number. The second rose differs only in case, three names lead out of the folder,
// PLAIN.SVG has no equals sign and X.JPG is in another section.
constexpr auto flowers =
    "[Folder]\r\nCONTENTS=Photos\r\n[Files]\r\nROSE 1.JPG=Red rose,42\r\nrose 1.jpg=again,1\r\n"
    "TREES=Old trees,7\r\n../../out.jpg=Escape,1\r\nC:\\x.jpg=Escape,1\r\n..=Escape,1\r\n"
    "PLAIN.SVG\r\nBARE.SVG=no number\r\n[Other]\r\nX.JPG=x,1\r\n";

// The folder may hand over its items in several portions, so they are appended.
std::vector<folders::Item> listed(const folders::Folder& folder) {
  std::vector<folders::Item> items;
  Progress progress;
  const Result result = folder.list(
      [&](std::vector<folders::Item> some) { std::ranges::move(some, std::back_inserter(items)); },
      progress);
  EXPECT_TRUE(result) << result.reason();
  return items;
}

std::string contentOf(const fs::path& file) {
  std::ifstream in(file);
  return {std::istreambuf_iterator<char>(in), {}};
}

}  // namespace

TEST(WebCatalogue, IsBrowsedAndItsFilesNeverLeaveTheirFolder) {
  const WebServer server({{"/art/THNLSIZE.TXT", "20\r\n"},
                          {"/art/FOLDER.CFG", flowers},
                          {"/art/ROSE%201.JPG", "a rose"},
                          {"/art/ROSE%201X128.JPG", "a small rose"},
                          {"/art/TREES/THNLSIZE.TXT", "0"},
                          {"/art/TREES/FOLDER.CFG", "[Files]\nOAK.PNG=Oak,3\n"}});
  const auto place = TemporaryFile::createFolder();
  IniFile profile(place->path() / "settings.ini");
  // The name to show stands before the comma and the address after it.
  profile.set("Web", "Images", "Flowers," + server.address + "/art");
  webcatalogue::addToFolders();
  const auto root = folders::open(webcatalogue::MakeWebCatalogRoot(profile, "Images"));
  ASSERT_TRUE(root);
  EXPECT_EQ(root->name(), "Flowers");
  EXPECT_EQ(root->parent(), "");

  const auto items = listed(*root);
  std::vector<std::string> names;
  for (const auto& item : items) names.push_back(item.name);
  EXPECT_THAT(names, ElementsAre("Red rose", "Old trees", "BARE.SVG"));
  // The folder file gives the size in kilobytes, the item in bytes: 42 becomes 43008.
  EXPECT_EQ(items[0].size, 42 * 1024);

  Progress progress;
  const auto rose = root->fetch(items[0], progress);
  ASSERT_TRUE(rose) << rose.reason();
  EXPECT_EQ(rose->path.filename(), "ROSE 1.JPG");
  EXPECT_EQ(contentOf(rose->path), "a rose");
  // Taken after the file was fetched, so that the two previews below may add one question at most.
  const int questions = server.questions;
  for (int i = 0; i < 2; ++i) {
    const auto preview = root->fetchPreview(items[0], progress);
    ASSERT_TRUE(preview) << preview.reason();
    EXPECT_EQ(contentOf(preview->path), "a small rose");
  }
  EXPECT_LE(server.questions, questions + 1) << "previews are kept";
  EXPECT_FALSE(root->fetch(items[2], progress)) << "it is not there";
  // A good item with a changed address: the address alone must be enough to refuse it.
  folders::Item outside = items[0];
  outside.address = root->address() + "/..|x";
  EXPECT_FALSE(root->fetch(outside, progress));

  const auto trees = folders::open(items[1].address);
  ASSERT_TRUE(trees);
  EXPECT_EQ(trees->name(), "Old trees");
  EXPECT_EQ(trees->parent(), root->address());
  ASSERT_EQ(listed(*trees).size(), 1);
  EXPECT_EQ(listed(*trees)[0].name, "Oak");

  // Opening succeeds even though the server has no such folder; the failure shows when it is
  // listed. An address that isn't on the web is refused at once.
  const auto missing = folders::open("webcat:" + server.address + "/none/#None");
  EXPECT_FALSE(missing->list([](auto) {}, progress));
  EXPECT_FALSE(folders::open("webcat:file:///etc/#x"));
}

TEST(WebCatalogue, ALoginIsNeitherShownNorStored) {
  const WebServer server({{"/locked/THNLSIZE.TXT", "0"}, {"/locked/FOLDER.CFG", flowers}});
  std::string typed = server.address + "/locked";
  typed.insert(typed.find("//") + 2, "anna:secret@");
  webcatalogue::addToFolders();
  // One for a safe connection is for that alone.
  ASSERT_TRUE(folders::open("https" + typed.substr(4)));
  Progress progress;
  // Has to be tried before the typed address is opened, or a login remembered from there could let
  // it in.
  EXPECT_FALSE(folders::open(server.address + "/locked")->list([](auto) {}, progress));
  const auto root = folders::open(typed);
  ASSERT_TRUE(root);
  const auto items = listed(*root);
  ASSERT_EQ(items.size(), 3);
  // The server has only the two folder texts, so this fails and gives a message in which the login
  // could show.
  const auto reason = root->fetch(items[0], progress).result().reason();
  EXPECT_THAT(reason, testing::HasSubstr("ROSE"));
  for (const std::string& told : {root->name(), root->address(), items[0].address, reason})
    EXPECT_THAT(told, testing::Not(testing::HasSubstr("secret")));
}

TEST(WebCatalogue, KindsAndSizesOfFoldersAreRead) {
  using webcatalogue::Contents;
  // Neither the key nor the value depends on case, and an unknown or absent value means anything.
  const std::pair<const char*, Contents> cases[] = {{"[Folder]\ncontents=PHOTOS", Contents::photos},
                                                    {"[Folder]\nCONTENTS=else", Contents::anything},
                                                    {"", Contents::anything}};
  for (const auto& [text, contents] : cases)
    EXPECT_EQ(webcatalogue::readFolderFile(text)->contents, contents) << text;
  EXPECT_EQ(
      webcatalogue::readFolderFile("[Folder]\nCONTENTS=samples\nSAMPLE=MonthlyCalender")->samples,
      2);
  // The length is given because the text begins with a zero byte and would otherwise count as
  // empty, which is valid.
  EXPECT_FALSE(webcatalogue::readFolderFile(std::string_view("\0\1", 2)));
}

TEST(ThumbnailCache, BeginsAnewWhenItIsFullAndTouchesNothingElse) {
  const auto place = TemporaryFile::createFolder();
  const fs::path outside = place->path() / "outside";
  fs::create_directory(outside);
  std::ofstream(outside / "mine") << "mine";
  webcatalogue::ThumbnailCache cache(place->path() / "cache");
  const fs::path folder = cache.GetCacheFolder("a");
  std::ofstream(folder / "x") << std::string(1000, 'x');
  // Emptying the cache must remove the link itself and not follow it to the file of the user.
  fs::create_directory_symlink(outside, folder / "link");
  // The 1000 bytes of x and this request fill the capacity exactly, which is still allowed. The
  // next request is one byte larger and clears the folder.
  cache.ReserveCacheSpace(webcatalogue::ThumbnailCache::capacity - 1000);
  EXPECT_TRUE(fs::exists(folder / "x"));
  cache.ReserveCacheSpace(webcatalogue::ThumbnailCache::capacity - 999);
  EXPECT_FALSE(fs::exists(folder));
  EXPECT_EQ(contentOf(outside / "mine"), "mine");
}
