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
  const bool isOfFolder = file.empty();
  if (isOfFolder) file = inAnyCase(folder, names.folderFile);
  if (file.empty()) return std::nullopt;
  const auto text = readFile(file, largestList);
  if (!text) return std::nullopt;

  bool isAmongFiles = !isOfFolder;
  for (const std::string& line : split(fromListText(*text), '\n')) {
    if (!isAmongFiles) {
      isAmongFiles = line.find("[Files]") != std::string::npos;
      continue;
    }
    const std::size_t end = line.find(isOfFolder ? '=' : ',');
    if (end == std::string::npos) continue;
    const std::string_view key = trimmed(std::string_view(line).substr(0, end));
    if (!equalsIgnoringCase(key, path.filename().string()) &&
        !equalsIgnoringCase(key, path.stem().string())) {
      continue;
    }
    const fs::path other = isThere(path) ? fs::path() : fileNamed(folder, path.stem().string());
    return TitledFile{std::string(trimmed(std::string_view(line).substr(end + 1))),
                      other.empty() ? path : other};
  }
  return std::nullopt;
}

fs::path LookupPreviewFile(const fs::path& path) {
  const fs::path bitmap = inAnyCase(path.parent_path(), path.stem().string() + ".bmp");
  if (!bitmap.empty()) return bitmap;
  return isThere(path) ? path : fileNamed(path.parent_path(), path.stem().string());
}

}  // namespace medialibrary
