/*
 * Turns an item of a search into what is shown of a file. ReadResultRecord() reads the record from
 * the list, works out the folder from the kind of list and the disc, and then settles title, path
 * and preview. The disc is looked at only if it is there.
 */
#include "medialibrary/WSearchResult.h"

#include <algorithm>

#include "base/Text.h"
#include "medialibrary/CatalogueNames.h"
#include "medialibrary/FolderTitles.h"

namespace fs = std::filesystem;

namespace medialibrary {

namespace {

/// Up to its first full stop, with a capital at its start alone.
std::string titleFrom(std::string_view fileName) {
  const std::string name(fileName.substr(0, fileName.find('.')));
  // Split by characters, not bytes, so that the first letter stays whole. It is kept as it is:
  // "SUNSET.WMF" gives "Sunset", but "sunset.wmf" gives "sunset".
  const std::u32string letters = toUtf32(name);
  if (letters.empty()) return {};
  return toUtf8(std::u32string_view(letters).substr(0, 1)) +
         toLower(toUtf8(std::u32string_view(letters).substr(1)));
}

std::string withSlashes(std::string path) {
  std::ranges::replace(path, '\\', '/');
  return path;
}

}  // namespace

std::string WSearchResult::label() const {
  return title.empty() ? titleFrom(path.filename().string()) : title;
}

std::optional<WSearchResult> ReadResultRecord(const MediaLibrary& library,
                                              const RelevanceItem& item) {
  const auto entry = library.content->list().ReadFileRecord(item.record);
  if (!entry) return std::nullopt;
  WSearchResult result{.library = library.name(),
                       .libraryShortTitle = library.shownTitle(),
                       .group = item.group,
                       .volume = entry->folder.volume,
                       .relevance = item.relevance};

  // Without a bar this is npos, and the whole text is the name.
  const std::size_t bar = entry->name.find('|');
  const std::string name = entry->name.substr(0, bar);
  std::string folder = withSlashes(entry->folder.path);
  result.relativeFolder = folder;
  // In such a list the folders continue the folder that the library's own path lies in.
  if (library.content->list().version() == 1000) {
    folder.insert(0, library.path.parent_path().string());
  } else if (result.volume == 0) {
    // The first separator was only put in front of what is complete without it.
    folder.erase(0, 1);
    result.relativeFolder = folder;
  } else {
    // Discs count from 1, but places in the vector from 0. A number beyond the known discs is
    // treated like a disc that isn't there: the path then starts with, say, "2:".
    const auto volume = std::size_t(result.volume) - 1;
    const fs::path disc = volume < library.volumes.size() ? library.volumes[volume] : fs::path();
    result.isAvailable = !disc.empty();
    folder.insert(0, disc.empty() ? std::to_string(result.volume) + ":" : disc.string());
  }
  result.path = folder + name;
  // Old discs show their names here in small letters.
  if (result.isAvailable) result.path = placeInAnyCase(result.path);

  if (bar != std::string::npos) {
    const std::string title = entry->name.substr(bar + 1);
    // The title may bring its own folder: "Sea\Birds\Gull" gives the title "Gull" and the folder
    // "Sea/Birds/". Without a backslash, npos + 1 is 0 and the whole text is the title.
    const std::size_t start = title.rfind('\\') + 1;
    result.title = title.substr(start);
    if (start > 0) result.relativeFolder = withSlashes(title.substr(0, start));
  } else if (!result.isAvailable) {
    // Capitals first, as titleFrom() leaves the first letter alone: "gull.wmf" becomes "Gull".
    result.title = titleFrom(toUpper(name));
  } else if (auto titled = LookupFileTitle(result.path)) {
    result.title = std::move(titled->title);
    result.path = std::move(titled->path);
  }
  // Comes last because the title lookup may have put another path in place.
  if (result.isAvailable) result.preview = LookupPreviewFile(result.path);
  return result;
}

}  // namespace medialibrary
