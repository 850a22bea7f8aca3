/*
 * Finds the title that a list in the same folder gives to a file, and the picture to show for it.
 * The list of long names goes before the folder file, which is read only if the former is missing.
 * Where the wanted file itself is not there, both lookups turn to another with the same stem.
 */
#include "medialibrary/FolderTitles.h"

#include "base/Files.h"
#include "base/Text.h"
#include "medialibrary/CatalogueNames.h"
#include "medialibrary/ImageList.h"

namespace fs = std::filesystem;

namespace medialibrary {

namespace {

constexpr std::uint64_t largestList = 16 << 20;

bool isThere(const fs::path& path) {
  std::error_code none;
  return fs::is_regular_file(path, none);
}

/// The first file with that name and any ending but that of bitmaps, which are previews.
fs::path fileNamed(const fs::path& folder, std::string_view stem) {
  // A folder that cannot be read counts as empty. The system decides the order of entries, so
  // which of several matches comes first is not fixed.
  std::error_code none;
  for (const auto& entry : fs::directory_iterator(folder, none)) {
    if (equalsIgnoringCase(entry.path().stem().string(), stem) &&
        !equalsIgnoringCase(entry.path().extension().string(), ".bmp") && isThere(entry.path())) {
      return entry.path();
    }
  }
  return {};
}

}  // namespace

std::optional<TitledFile> LookupFileTitle(const fs::path& path) {
  const CatalogueNames& names = CatalogueNames::ofThisCountry();
  const fs::path folder = path.parent_path();
  fs::path file = inAnyCase(folder, names.longNameFile);
  // Decides how lines are read: the folder file has "name=title" after a line with "[Files]", the
  // other list has "name,title" from its first line on.
  const bool isOfFolder = file.empty();
  if (isOfFolder) file = inAnyCase(folder, names.folderFile);
  if (file.empty()) return std::nullopt;
  const auto text = readFile(file, largestList);
  if (!text) return std::nullopt;

  bool isAmongFiles = !isOfFolder;
  const std::string name = path.filename().string(), stem = path.stem().string();
  std::optional<std::string> title;
  for (const std::string& line : split(fromListText(*text), '\n')) {
    if (!isAmongFiles) {
      isAmongFiles = line.find("[Files]") != std::string::npos;
      continue;
    }
    // Cut at the first sign only, so a title may contain further commas.
    const std::size_t end = line.find(isOfFolder ? '=' : ',');
    if (end == std::string::npos) continue;
    const std::string key(trimmed(std::string_view(line).substr(0, end)));
    const bool isOwn = equalsIgnoringCase(key, name);
    // The line may name the file with another ending, or with none.
    if (!isOwn && (title || !equalsIgnoringCase(fs::path(key).stem().string(), stem))) continue;
    title = trimmed(std::string_view(line).substr(end + 1));
    // The full name ends the search and replaces a title found by the stem. For song.mid,
    // "song.wav=A" followed by "song.mid=B" gives B.
    if (isOwn) break;
  }
  if (!title) return std::nullopt;
  // The path stays as asked for if it exists or if no other file has its stem.
  const fs::path other = isThere(path) ? fs::path() : fileNamed(folder, stem);
  return TitledFile{*title, other.empty() ? path : other};
}

// A bitmap with the same stem goes before the file itself. The result is empty if neither these
// nor a file with another ending exist.
fs::path LookupPreviewFile(const fs::path& path) {
  const fs::path bitmap = inAnyCase(path.parent_path(), path.stem().string() + ".bmp");
  if (!bitmap.empty()) return bitmap;
  return isThere(path) ? path : fileNamed(path.parent_path(), path.stem().string());
}

}  // namespace medialibrary
