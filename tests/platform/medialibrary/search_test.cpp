/*
 * Checks how media libraries are built, stored, read and searched. Most searches run on libraries
 * made in memory by libraryOf and libraryFrom, and found turns the results into one short text of
 * names and relevances. Other tests put an old index and list together byte by byte, write a
 * library from two threads while reading it, and take a folder of pictures through indexing,
 * registration, selection and removal. Those that need files use temporary folders.
 */
#include "medialibrary/RunSearch.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <fstream>
#include <thread>

#include "base/LittleEndian.h"
#include "medialibrary/Indexer.h"
#include "medialibrary/Volumes.h"

namespace fs = std::filesystem;
using medialibrary::MediaGroup;
using medialibrary::MediaGroups;
using testing::ElementsAre;

namespace {

medialibrary::MediaLibrary libraryFrom(std::string index, std::string list) {
  medialibrary::MediaLibrary made{{"ART", "/none/art.idx", "Art", {}}, nullptr, {}};
  auto read = medialibrary::SearchLibrary::from(*medialibrary::ImageIndex::from(std::move(index)),
                                                medialibrary::ImageList(std::move(list)));
  made.content = std::make_shared<const medialibrary::SearchLibrary>(*std::move(read));
  // There is one place per disc label, and LocateVolumes fills in the folder where that disc was
  // found.
  made.volumes.resize(made.content->index().volumeLabels().size());
  return made;
}

medialibrary::MediaLibrary libraryOf(const std::vector<medialibrary::MediaFile>& files) {
  medialibrary::LibraryFiles made = medialibrary::libraryOf("ART", files);
  return libraryFrom(std::move(made.index), std::move(made.list));
}

/// "cat 100, cats 86"
std::string found(const medialibrary::Libraries& libraries,
                  const medialibrary::WSearchQuery& query) {
  std::string text;
  // Results keep the order of the search, so the text checks the ranking too. At most 100 are
  // fetched, far more than these libraries hold.
  const auto results = medialibrary::RunSearch(libraries, query).GetResults(0, 100, Progress());
  for (const medialibrary::WSearchResult& each : results) {
    text += (text.empty() ? "" : ", ") + each.path.stem().string() + ' ' +
            std::to_string(each.relevance);
  }
  return text;
}

void write(const fs::path& path, std::string_view content) {
  fs::create_directories(path.parent_path());
  std::ofstream(path) << content;
}

}  // namespace

TEST(SearchLibrary, KeywordsFindAllWordsThatBeginWithThemTheNearestFirst) {
  const medialibrary::Libraries libraries = {libraryOf({
      {"/art/caterpillar.svg", MediaGroup::clipArt, "", {"caterpillar"}},
      {"/art/cats.svg", MediaGroup::photos, "", {"Cats"}},
      {"/art/cat.svg", MediaGroup::clipArt, "", {"cat"}},
      {"/art/both.svg", MediaGroup::clipArt, "", {"cat", "cats"}},
      {"/art/dog.svg", MediaGroup::clipArt, "", {"dog", "old"}},
      {"/art/old.svg", MediaGroup::clipArt, "", {"old", "cat"}},
  })};
  // By default the query covers all groups. The last field is false here, while the next test
  // leaves it at its default and finds files by their names as well.
  const auto onlyWords = [](const char* keywords, MediaGroups groups = MediaGroups().set()) {
    return medialibrary::WSearchQuery{keywords, groups, false};
  };
  // A whole word gives 100, and the more letters follow the keyword, the less a file gets: 86 for
  // "cats", 43 for "caterpillar". The file with both "cat" and "cats" stands between, at 93.
  EXPECT_EQ(found(libraries, onlyWords("cat")),
            "cat 100, old 100, both 93, cats 86, caterpillar 43");
  // Groups are bits, and 1 admits clip art only, so the photo cats.svg drops out.
  EXPECT_EQ(found(libraries, onlyWords("CAT", 1)), "cat 100, old 100, both 93, caterpillar 43");
  EXPECT_EQ(found(libraries, onlyWords("cats;")), "both 100, cats 100");
  EXPECT_EQ(found(libraries, onlyWords("caterpillars")), "");
  EXPECT_EQ(found(libraries, onlyWords(" (,) ")), "");
  // Who has one word only loses a tenth, but in groups that the other word does not reach.
  EXPECT_EQ(found(libraries, onlyWords("cat, \"old\"")),
            "old 100, cat 90, dog 90, cats 86, both 83, caterpillar 38");
  EXPECT_THAT(medialibrary::SplitKeywords("red, \"old car\""), ElementsAre("RED", "OLD", "CAR"));
}

TEST(SearchLibrary, FilesWithTheNameItselfComeFirstWhereTheirFolderTellsTheirGroup) {
  const medialibrary::Libraries libraries = {libraryOf({
      {"/m/ClipArt/animals/cat.svg", MediaGroup::clipArt, "Tom", {"tom", "cat"}},
      {"/m/ClipArt/animals/cats.svg", MediaGroup::clipArt, "", {}},
      {"/m/photos/Cat.png", MediaGroup::photos, "", {}},
      {"/m/other/cat.png", MediaGroup::photos, "", {"cat"}},
  })};
  // The first two bear the name itself and lie below folders called ClipArt and photos. The file
  // in /m/other matches as well, but its folder tells no group, and it gets 90. The file cats.svg
  // has no keywords and a different name, so it is missing.
  EXPECT_EQ(found(libraries, {"cat"}), "cat 100, Cat 100, cat 90");
  EXPECT_EQ(found(libraries, {"cat", 1}), "cat 100");
  const auto results = medialibrary::RunSearch(libraries, {"cat"}).GetResults(0, 2, Progress());
  ASSERT_EQ(results.size(), 2);
  EXPECT_EQ(results[0].label(), "Tom");
  EXPECT_EQ(results[0].path, "/m/ClipArt/animals/cat.svg");
  // Without a title, the label is the file name without its ending.
  EXPECT_EQ(results[1].label(), "Cat");
}

TEST(SearchLibrary, ReadsOldListsAndDiscsWhereverTheyAre) {
  const auto folder = TemporaryFile::createFolder();
  // The resize calls pad with zeros so that the next field starts at a fixed position. An append
  // that runs past the next size would be cut off, so the order and lengths matter.
  std::string index = "Nubix Image Index Version 2.0";
  index.resize(34, '\0');
  index += "ARTLIB";
  index.resize(64, '\0');
  index += '\2';
  index.resize(66, '\0');
  appendNumber(index, std::uint16_t(1));
  index.resize(70, '\0');
  appendNumber(index, std::uint32_t(78 + 60));
  appendNumber(index, std::uint32_t(1));
  index.resize(78 + 60, '\0');
  index += "\3CAT";
  // The word's entry begins at 78 + 60 = 138 and takes 8 bytes, 4 for the length and "CAT" and 4
  // for this number, which thus points right behind itself.
  appendNumber(index, std::uint32_t(78 + 60 + 8));
  index += '\1';
  index += '\0';
  appendNumber(index, std::uint32_t(1));
  // This is the position in the list where the record of cat.kvt begins, right after the padded
  // head.
  appendNumber(index, std::uint32_t(36));
  std::string list = "Nubix Image List Version 3.0";
  list.resize(36, '\0');
  appendNumber(list, std::uint16_t(11));
  list += "cat.kvt|a\\B";
  // The record holds a length of 2 bytes, 11 bytes of text and this number of 4 bytes, so the
  // folder entry it points to begins at 36 + 17 = 53.
  appendNumber(list, std::uint32_t(36 + 2 + 11 + 4));
  appendNumber(list, std::uint16_t(6));
  list += "\\pets\\\2";

  medialibrary::Libraries libraries = {libraryFrom(index, list)};
  const auto result = [&] {
    return medialibrary::RunSearch(libraries, {"cat"}).GetResults(0, 1, Progress()).at(0);
  };
  EXPECT_FALSE(result().isAvailable);
  // As long as the disc isn't located, its number stands in place of a folder.
  EXPECT_EQ(result().path, "2:/pets/cat.kvt");
  EXPECT_EQ(result().title, "B");
  EXPECT_EQ(result().relativeFolder, "a/");

  write(folder->path() / "VOLINFO.TXT", "Disc\r\nSearch Id:  artlib_2 \r\n");
  write(folder->path() / "folder.cfg", "[Folder]\nROOT=ART\n");
  // The label matches in spite of its case, the blanks around it and the line ends. ROOT in
  // folder.cfg is put between the disc's folder and the path from the list.
  LocateVolumes(libraries, {folder->path()});
  EXPECT_TRUE(result().isAvailable);
  EXPECT_EQ(result().path, folder->path() / "ART/pets/cat.kvt");
  // A number that the library doesn't have, and a folder outside of the disc.
  write(folder->path() / "VOLINFO.TXT", "SEARCH ID: ARTLIB_3");
  // Locating starts anew, so the disc found before is no longer available.
  LocateVolumes(libraries, {folder->path()});
  EXPECT_FALSE(result().isAvailable);
  write(folder->path() / "VOLINFO.TXT", "SEARCH ID: ARTLIB_1");
  write(folder->path() / "folder.cfg", "[Folder]\nROOT=..\\..\n");
  LocateVolumes(libraries, {folder->path()});
  EXPECT_EQ(libraries[0].volumes[0], folder->path());
}

TEST(LibraryWriter, NobodyFindsTheIndexOfOneProgramWithTheListOfAnother) {
  const auto folder = TemporaryFile::createFolder();
  const fs::path index = folder->path() / "art.idx";
  const medialibrary::MediaFile cat{"/art/cat.svg", MediaGroup::clipArt, "", {"cat"}},
      dog{"/further/dog.svg", MediaGroup::clipArt, "", {"dog"}};
  const auto writeOften = [&](const std::vector<medialibrary::MediaFile>& files) {
    const medialibrary::LibraryFiles made = medialibrary::libraryOf("ART", files);
    for (int i = 0; i < 20; ++i) EXPECT_TRUE(writeLibrary(index, made));
  };
  // The library has to exist before the reading loop begins, as its first round may come before
  // either thread has written.
  writeOften({cat});
  std::atomic<int> writing = 2;
  const auto beside = [&](std::vector<medialibrary::MediaFile> files) {
    // The files are captured by value, because the parameter is gone when beside returns, while
    // the thread still needs them.
    return std::thread([&, files] {
      writeOften(files);
      --writing;
    });
  };
  // The two libraries differ in their files, so an index read with the other's list could lead to
  // something else than the cat.
  std::thread one = beside({cat}), other = beside({dog, cat});
  for (bool isLast = false; !isLast;) {
    // This is read before the library is opened, so the last round is sure to see the files after
    // both writers have finished.
    isLast = writing == 0;
    auto library = medialibrary::SearchLibrary::OpenLibrary(index);
    ASSERT_TRUE(library) << library.reason();
    medialibrary::MediaLibrary read{{"ART", index, "Art", {}}, nullptr, {}};
    read.content = std::make_shared<const medialibrary::SearchLibrary>(*std::move(library));
    EXPECT_TRUE(found({read}, {"cat"}).starts_with("cat "));
  }
  one.join();
  other.join();
}

TEST(Indexer, MakesAFolderALibraryThatIsFoundAgain) {
  const auto made = TemporaryFile::createFolder();
  const fs::path folder = made->path() / "Icons, new", home = made->path() / "home";
  const fs::path settings = made->path() / "settings.ini";
  write(folder / "Screws/hex-bolt.svg",
        "<svg xmlns='http://www.w3.org/2000/svg' xmlns:dc='http://purl.org/dc/elements/1.1/'>"
        "<title>Fastener &amp; more</title><metadata><dc:subject><b><i>M8</i><i>steel</i></b>"
        "</dc:subject></metadata><path/></svg>");
  write(folder / "Screws/notes.txt", "no picture");
  // A search for "bolt" must find one picture, so files in hidden folders may not be indexed.
  write(folder / ".hidden/bolt.svg", "<svg/>");
  // The link leads back to the top folder. Following it would never end, or would list the
  // pictures twice.
  fs::create_directory_symlink(folder, folder / "Screws/circle");
  write(folder / "longname.cfg", "hex,Wrong\nhex-nut,Nut of steel\n");
  write(folder / "hex-nut.svg", "<svg/>");

  // Indexing leaves it to this function to say what a picture is: an empty answer skips the file,
  // as with notes.txt.
  const medialibrary::Describe describe =
      [](const fs::path& path) -> std::optional<medialibrary::MediaDescription> {
    if (path.extension() != ".svg") return std::nullopt;
    return medialibrary::MediaDescription{MediaGroup::clipArt,
                                          medialibrary::wordsIn(*readFile(path, 1 << 16))};
  };
  Progress progress;
  const auto path = makeLibrary(folder, "Icons, new", describe, home, settings, progress);
  ASSERT_TRUE(path) << path.reason();
  // Making the same folder's library again replaces the first one, so a single library is loaded
  // below.
  ASSERT_TRUE(makeLibrary(folder, "Icons, new", describe, home, settings, progress));
  EXPECT_FALSE(makeLibrary(home, "", describe, home, settings, progress)) << "it has no pictures";

  medialibrary::Libraries libraries =
      medialibrary::LoadLibraries(medialibrary::ReadLibraryRegistry({settings}));
  ASSERT_EQ(libraries.size(), 1);
  EXPECT_EQ(libraries[0].title, "Icons, new");
  // The words come from the file name, the title, the nested subject entries and the folder's
  // name. As "fasten" shows, the beginning of a word is enough.
  for (const char* word : {"bolt", "hex-bolt", "fasten", "m8", "steel", "screws"}) {
    EXPECT_EQ(medialibrary::RunSearch(libraries, {word}).GetResultCount(), 1) << word;
  }
  const auto nut = medialibrary::RunSearch(libraries, {"nut"}).GetResults(0, 9, progress);
  ASSERT_EQ(nut.size(), 1);
  // The line "hex,Wrong" must not serve hex-nut, although the name begins with it.
  EXPECT_EQ(nut[0].label(), "Nut of steel");
  EXPECT_EQ(nut[0].preview, folder / "hex-nut.svg");

  // A path with a separator at its end has to give the same id as the one without.
  EXPECT_TRUE(medialibrary::isRegistered(settings, medialibrary::libraryIdOf(folder / "")));

  // Who is not wanted now is not searched, also in the next run.
  IniFile profile(settings);
  SelectLibrary(libraries, libraries[0].name(), false);
  EXPECT_EQ(medialibrary::RunSearch(libraries, {"nut"}).GetResultCount(), 0);
  EXPECT_TRUE(GetAvailableGroups(libraries).none());
  libraries.push_back(libraries[0]);
  // The blank at the start must survive in the settings, or this selection would not be found
  // again.
  libraries[1].id = " other";
  libraries[1].isSelected = true;
  SaveSelectedLibraries(libraries, profile);
  // The selection is changed in memory after saving, so that restoreSelection has something to
  // undo.
  libraries[0].isSelected = true;
  restoreSelection(libraries, profile);
  EXPECT_FALSE(libraries[0].isSelected);
  EXPECT_TRUE(libraries[1].isSelected);
  medialibrary::selectNewLibrary(libraries[0].id, profile);
  restoreSelection(libraries, profile);
  EXPECT_TRUE(libraries[0].isSelected && libraries[1].isSelected);

  ASSERT_TRUE(medialibrary::removeLibrary(libraries[0].id, home, settings));
  EXPECT_TRUE(medialibrary::ReadLibraryRegistry({settings}).empty());
  // Removing a library deletes what was made for it in home, but leaves the pictures themselves
  // alone.
  EXPECT_TRUE(fs::is_empty(home));
  EXPECT_TRUE(fs::exists(folder / "hex-nut.svg"));
}
