#include "module/albums/AlbumFiles.h"

#include <algorithm>
#include <cerrno>

#include "filters/WFilterManager.h"
#include "folders/Walk.h"
#include "module/albums/Shortcuts.h"

namespace albums {

namespace fs = std::filesystem;

namespace {

/// A drawing as it was before it was last saved, which stays beside it.
bool isFormerState(fs::path file) {
  std::error_code none;
  return file.extension() == ".bak" && fs::exists(file.replace_extension(), none);
}

}  // namespace

Content contentOf(const fs::path& file) {
  const filters::Filter* const filter = WFilterManager::instance().AutosenseFile(file);
  // A text has no look of its own.
  if (!filter || !filter->format().canRead || filter->format().isText) return Content::other;
  return filter->format().nature == filters::Format::Nature::picture ? Content::picture
                                                                     : Content::drawing;
}

Outcome<std::vector<AlbumFile>> filesOf(const std::vector<fs::path>& chosen, Progress& progress,
                                        bool goesDeeper) {
  std::vector<AlbumFile> files;
  if (chosen.empty()) return files;
  std::error_code error;
  const fs::path root = chosen.front().parent_path();
  const auto add = [&](const fs::path& chosenFile) {
    const fs::path path = behindShortcut(chosenFile);
    const fs::path place = chosenFile.lexically_relative(root).replace_filename(path.filename());
    const bool isBelow = !place.empty() && *place.begin() != "..";
    files.push_back({path, isBelow ? place : path.filename(), contentOf(path)});
  };
  for (const fs::path& each : chosen) {
    if (!fs::is_directory(each, error)) {
      add(each);
      continue;
    }
    const folders::FolderPtr top = folders::open(each.string());
    const auto see = [&](const folders::FolderPtr& folder, const folders::Item& item) {
      if (const fs::path file = folder->pathOf(item); !isFormerState(file)) add(file);
      return true;
    };
    const Result walked = folders::walk(top, see, progress, {.goesDeeper = goesDeeper});
    if (progress.isCancelled()) return Result::cancelled();
    if (!walked) files.push_back({.path = each, .place = each, .problem = walked.reason()});
  }
  return files;
}

bool haveSubfolders(const std::vector<fs::path>& chosen) {
  return std::ranges::any_of(chosen, [](const fs::path& each) {
    std::error_code none;
    const fs::directory_iterator inside(each, none);
    return std::any_of(begin(inside), end(inside), [](const fs::directory_entry& entry) {
      std::error_code error;
      return entry.is_directory(error) && !entry.is_symlink(error);
    });
  });
}

fs::path numbered(const fs::path& file, int number) {
  if (number < 2) return file;
  return file.parent_path() /
         (file.stem().string() + " (" + std::to_string(number) + ")" + file.extension().string());
}

fs::path renamedFor(const filters::Filter& filter, fs::path file) {
  if (WFilterManager::instance().ofName(file)) file.replace_extension();
  return file += filter.format().endings.front();
}

}  // namespace albums
