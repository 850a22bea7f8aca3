// The media libraries that this program knows, and which of them are searched.
#pragma once

#include <memory>

#include "base/IniFile.h"
#include "medialibrary/SearchLibrary.h"

namespace medialibrary {

/// What is registered of a library.
struct LibraryPath {
  std::string id;
  /// Of its index.
  std::filesystem::path path;
  std::string title;
  std::string shortTitle = {};

  const std::string& shownTitle() const { return shortTitle.empty() ? title : shortTitle; }
};

/// A registered library that could be read.
struct MediaLibrary : LibraryPath {
  std::shared_ptr<const SearchLibrary> content;
  std::filesystem::file_time_type changed;
  bool isSelected = true;
  /// Where its discs are now, the first one first; empty for those that are not there.
  std::vector<std::filesystem::path> volumes = {};

  const std::string& name() const {
    return content->index().name().empty() ? id : content->index().name();
  }
};

using Libraries = std::vector<MediaLibrary>;

/// Those whose index is there, in the order of their files. `files` are settings: first those that
/// came with the program, then the user's.
std::vector<LibraryPath> ReadLibraryRegistry(const std::vector<std::filesystem::path>& files);
/// In the user's settings. One with the same id is replaced.
Result registerLibrary(const std::filesystem::path& settings, const LibraryPath& library);

bool isRegistered(const std::filesystem::path& settings, const std::string& id);
/// The library is no longer known; its files stay.
Result unregisterLibrary(const std::filesystem::path& settings, const std::string& id);

/// Reads what is registered. Libraries that were read before and have not changed are taken from
/// `before`, selected or not as they were there; those that are damaged are left out, which the log
/// tells. For any thread.
Libraries LoadLibraries(const std::vector<LibraryPath>& registered, const Libraries& before = {});

/// By its id or else its name, whatever the case. The last one with that name is meant.
void SelectLibrary(Libraries& libraries, std::string_view name, bool isSelected);
void DeselectAllLibraries(Libraries& libraries);
/// As the user has left it; at first as the installation wants it, or else all.
void restoreSelection(Libraries& libraries, const IniFile& profile);
void SaveSelectedLibraries(const Libraries& libraries, IniFile& profile);
/// One that is new is searched too, whatever the user has chosen before.
void selectNewLibrary(const std::string& id, IniFile& profile);
/// What occurs in those that are selected.
MediaGroups GetAvailableGroups(const Libraries& libraries);

}  // namespace medialibrary
