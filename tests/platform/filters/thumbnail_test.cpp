// What is kept of how files look.
#include "filters/Thumbnail.h"

#include <gmock/gmock.h>

#include <fstream>

#include "base/Files.h"

namespace filters {

namespace fs = std::filesystem;

namespace {

raster::Picture pattern(int width, int height) {
  raster::Picture picture{width, height, {}};
  for (int i = 0; i < width * height; ++i) picture.pixels.push_back(0xFF000000u + std::uint32_t(i));
  return picture;
}

std::vector<fs::path> filesIn(const fs::path& folder) {
  std::vector<fs::path> files;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.is_regular_file()) files.push_back(entry.path());
  }
  return files;
}

}  // namespace

TEST(ThumbnailStore, GivesBackOnlyWhatBelongsToTheFileAsItIs) {
  const auto folder = *TemporaryFile::createFolder();
  const ThumbnailStore store(folder.path() / "own");
  const ThumbnailStore::Key key{"/parts/a.svg", std::chrono::system_clock::now(), 100, 64};
  store.keep(key, pattern(6, 4));
  ASSERT_TRUE(store.find(key));
  EXPECT_EQ(store.find(key)->pixels, pattern(6, 4).pixels);
  auto changed = key;
  changed.changed += std::chrono::nanoseconds(1);
  EXPECT_FALSE(store.find(changed));

  const fs::path file = filesIn(folder.path()).front();
  const std::string whole = *readFile(file, 1 << 20);
  for (std::size_t i = 0; i < whole.size(); ++i) {
    std::string damaged = whole;
    damaged[i] = char(~damaged[i]);
    std::ofstream(file) << damaged;
    if (const auto found = store.find(key)) {
      EXPECT_EQ(found->pixels.size(), std::size_t(found->width) * std::size_t(found->height));
    }
    std::ofstream(file) << whole.substr(0, i);
    EXPECT_FALSE(store.find(key));
  }
}

TEST(ThumbnailStore, DeletesItsOldestFilesAndNoOthers) {
  const auto folder = *TemporaryFile::createFolder();
  const ThumbnailStore store(folder.path() / "own");
  std::ofstream(folder.path() / "mine.thumb") << "kept";
  fs::create_directories(folder.path() / "own");
  std::ofstream(folder.path() / "own/letter.txt") << "kept";
  fs::create_directory_symlink(folder.path(), folder.path() / "own/link");
  for (int i = 0; i < 20; ++i) store.keep({std::to_string(i), {}, 0, 64}, pattern(64, 64));
  store.shrinkTo(0);
  EXPECT_THAT(filesIn(folder.path()),
              testing::UnorderedElementsAre(folder.path() / "mine.thumb",
                                            folder.path() / "own/letter.txt"));
}

}  // namespace filters
