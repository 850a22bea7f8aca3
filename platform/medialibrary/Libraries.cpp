/*
 * Keeps the registered libraries in settings files and their selection in a profile.
 * ReadLibraryRegistry() gives the entries whose index exists, LoadLibraries() opens them or reuses
 * what was read before, and restoreSelection() then applies the stored choice. That order matters,
 * since the selection is set on loaded libraries and ids that are not among them are ignored.
 * Registering and removing change the settings alone; lists that are already loaded stay as they
 * are.
 */
#include "medialibrary/Libraries.h"

#include <QLocale>
#include <algorithm>

#include "base/Log.h"
#include "base/Settings.h"
#include "base/Text.h"

namespace fs = std::filesystem;

namespace medialibrary {

namespace {

constexpr auto registry = "NubixSearch";
constexpr auto selectionSection = "Search", selectionKey = "Selected IDs";

/// A path may leave the language open: then six characters from "<" on stand for it.
fs::path inLanguageOfUser(const std::string& path) {
  constexpr std::size_t placeholderSize = 6;
  const std::size_t place = path.find('<');
  std::error_code none;
  // A file whose real name has a "<" is taken as it is.
  if (place == std::string::npos || fs::exists(path, none)) return path;
  std::string changed = path;
  // With the locale "de_DE", "cats<lang>.idx" becomes "catsde.idx".
  changed.replace(place, placeholderSize, QLocale().name().section('_', 0, 0).toStdString());
  return changed;
}

}  // namespace

std::vector<LibraryPath> ReadLibraryRegistry(const std::vector<fs::path>& files) {
  std::vector<LibraryPath> registered;
  for (const fs::path& file : files) {
    const Settings settings(file);
    for (const std::string& id : settings.keysBelow(registry)) {
      const std::string key = std::string(registry) + '/' + id;
      const auto value = [&](const char* name) { return settings.text(key, name).value_or(""); };
      LibraryPath library{id, inLanguageOfUser(value("Path")), value("Title"),
                          value("Short Title")};
      std::error_code none;
      // Checked before the erasing below, so an entry whose index is missing does not push out a
      // usable one with the same id.
      if (!fs::is_regular_file(library.path, none)) continue;
      // The later file wins, and the library moves to the end of the list, which SelectLibrary()
      // searches first.
      std::erase_if(registered, [&](const LibraryPath& each) { return each.id == id; });
      registered.push_back(std::move(library));
    }
  }
  return registered;
}

Result registerLibrary(const fs::path& file, const LibraryPath& library) {
  Settings settings(file);
  const std::string key = std::string(registry) + '/' + library.id;
  settings.set(key, "Path", library.path.string());
  settings.set(key, "Title", library.title);
  settings.set(key, "Short Title", library.shortTitle);
  return settings.save();
}

// Looks at the entry alone: it is true even when the index is gone and ReadLibraryRegistry() would
// pass over it.
bool isRegistered(const fs::path& settings, const std::string& id) {
  return Settings(settings).text(std::string(registry) + '/' + id, "Path").has_value();
}

Result unregisterLibrary(const fs::path& file, const std::string& id) {
  Settings settings(file);
  settings.removeKey(std::string(registry) + '/' + id);
  return settings.save();
}

Libraries LoadLibraries(const std::vector<LibraryPath>& registered, const Libraries& before) {
  Libraries libraries;
  for (const LibraryPath& each : registered) {
    std::error_code none;
    const auto changed = fs::last_write_time(each.path, none);
    const auto known = std::ranges::find(before, each.id, &MediaLibrary::id);
    MediaLibrary library{each, nullptr, changed};
    // The choice is kept even when the index has changed and is read again. Libraries that were
    // not there before start selected.
    if (known != before.end()) library.isSelected = known->isSelected;
    // The content is shared with the earlier list, not read again. Another path or another time of
    // writing makes it stale.
    if (known != before.end() && known->path == each.path && known->changed == changed) {
      library.content = known->content;
    } else if (auto read = SearchLibrary::OpenLibrary(each.path)) {
      library.content = std::make_shared<const SearchLibrary>(*std::move(read));
    } else {
      logWarning(read.reason());
      continue;
    }
    // One empty path for each disc. Places found earlier are not taken over from `before`, so they
    // have to be set again after loading.
    library.volumes.resize(library.content->index().volumeLabels().size());
    libraries.push_back(std::move(library));
  }
  return libraries;
}

void SelectLibrary(Libraries& libraries, std::string_view name, bool isSelected) {
  const auto last = [&](auto nameOf) {
    return std::find_if(libraries.rbegin(), libraries.rend(), [&](const MediaLibrary& each) {
      // Lists of names keep no blanks at their ends.
      return equalsIgnoringCase(trimmed(std::invoke(nameOf, each)), trimmed(name));
    });
  };
  // All ids are tried before any name, so a library with this id wins over a later one that has it
  // as its name.
  auto found = last(&MediaLibrary::id);
  if (found == libraries.rend()) found = last(&MediaLibrary::name);
  if (found != libraries.rend()) found->isSelected = isSelected;
}

void DeselectAllLibraries(Libraries& libraries) {
  for (MediaLibrary& each : libraries) each.isSelected = false;
}

void restoreSelection(Libraries& libraries, const IniFile& profile) {
  std::string names = profile.value(selectionSection, selectionKey, "");
  if (names.empty()) names = profile.value("Install", "SearchID", "");
  // Without a stored choice, the libraries stay selected as they were loaded.
  if (names.empty()) return;
  // The list names the selected ones, so the others have to be cleared first.
  DeselectAllLibraries(libraries);
  for (const std::string& name : split(names, ',')) SelectLibrary(libraries, name, true);
}

void SaveSelectedLibraries(const Libraries& libraries, IniFile& profile) {
  std::string ids;
  // From the last to the first: of a, b and c with b left out comes "c,a".
  for (auto each = libraries.rbegin(); each != libraries.rend(); ++each) {
    if (each->isSelected) ids.append(ids.empty() ? "" : ",").append(each->id);
  }
  profile.set(selectionSection, selectionKey, ids);
}

void selectNewLibrary(const std::string& id, IniFile& profile) {
  const std::string ids = profile.value(selectionSection, selectionKey, "");
  // Nothing is written where no choice is stored, since a single id would deselect all others at
  // the next restoring. Otherwise "a,b" becomes "a,b,c"; an id that is there twice is just
  // selected twice.
  if (!ids.empty()) profile.set(selectionSection, selectionKey, ids + ',' + id);
}

MediaGroups GetAvailableGroups(const Libraries& libraries) {
  MediaGroups groups;
  for (const MediaLibrary& each : libraries) {
    // LoadLibraries() leaves out what it cannot read, so its libraries have content here.
    if (each.isSelected) groups |= each.content->GetLibraryGroups();
  }
  return groups;
}

}  // namespace medialibrary
