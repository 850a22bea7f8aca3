/*
 * Finds out which of the searched folders are discs of the libraries, and where their media lie.
 * LocateVolumes() forgets the earlier places, reads the name and number from each folder's small
 * text file, and enters the media folder with the library of that name.
 */
#include "medialibrary/Volumes.h"

#include <algorithm>
#include <charconv>

#include "base/Text.h"
#include "medialibrary/CatalogueNames.h"

namespace fs = std::filesystem;

namespace medialibrary {

namespace {

constexpr std::uint64_t largestInfo = 1 << 20;

/// As small letters, one for each byte.
std::string inSmall(std::string text) {
  // No byte is added or removed, so a position found in the result also holds in the original
  // line.
  for (char& c : text) {
    if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
  }
  return text;
}

/// The media may lie in a folder of the disc.
fs::path mediaOf(const fs::path& disc) {
  const fs::path file = inAnyCase(disc, CatalogueNames::ofThisCountry().folderFile);
  // Without the file or the entry the root stays empty, and the disc itself is the answer.
  std::string root = file.empty() ? "" : IniFile(file).value("Folder", "ROOT", "");
  std::ranges::replace(root, '\\', '/');
  // A leading slash has to go, as joining an absolute path would replace the disc. Normalizing
  // leaves ".." at the front where the path leads out: "\ART\..\.." becomes "..", and the disc is
  // taken instead.
  const fs::path inner = fs::path(root).relative_path().lexically_normal();
  if (inner.empty() || *inner.begin() == "..") return disc;
  return placeInAnyCase(disc / inner);
}

}  // namespace

std::optional<VolumeInfo> ReadVolumeInfo(const fs::path& folder) {
  constexpr std::string_view marker = "search id:";
  const auto text = readFile(inAnyCase(folder, "Volinfo.txt"), largestInfo);
  if (!text) return std::nullopt;
  for (const std::string& line : split(fromListText(*text), '\n')) {
    const std::size_t place = inSmall(line).find(marker);
    if (place == std::string::npos) continue;
    const std::string_view id = trimmed(std::string_view(line).substr(place + marker.size()));
    // In "ARTLIB_2" the last '_' is at 6, so the name is "ARTLIB" and the number 2. Without a '_'
    // the whole id is the name; if it doesn't start with a number either, the number stays 0, and
    // LocateVolumes() passes over it.
    const std::size_t end = std::min(id.rfind('_'), id.size());
    const std::string_view digits = end == id.size() ? id : id.substr(end + 1);
    VolumeInfo info{std::string(id.substr(0, end))};
    std::from_chars(digits.data(), digits.data() + digits.size(), info.number);
    return info;
  }
  return std::nullopt;
}

void LocateVolumes(Libraries& libraries, const std::vector<fs::path>& searchPaths) {
  // The number of discs stays, but their places are emptied, so a disc that is gone isn't kept.
  for (MediaLibrary& library : libraries) library.volumes.assign(library.volumes.size(), {});
  for (const fs::path& path : searchPaths) {
    const auto info = ReadVolumeInfo(path);
    if (!info) continue;
    // Searched from the back: of libraries with the same name the last one gets the disc.
    const auto library = std::find_if(
        libraries.rbegin(), libraries.rend(),
        [&](const MediaLibrary& each) { return equalsIgnoringCase(each.name(), info->name); });
    if (library == libraries.rend()) continue;
    if (info->number < 1 || std::size_t(info->number) > library->volumes.size()) continue;
    library->volumes[std::size_t(info->number) - 1] = mediaOf(path);
  }
}

}  // namespace medialibrary
