// Makes a folder of pictures and drawings a media library.
#pragma once

#include <functional>

#include "base/Threads.h"
#include "medialibrary/FileWords.h"
#include "medialibrary/Libraries.h"
#include "medialibrary/LibraryWriter.h"

namespace medialibrary {

struct MediaDescription {
  /// For folders whose names tell nothing else.
  MediaGroup group = MediaGroup::clipArt;
  FileWords words;
};

/// Nothing for files that don't belong into a library. Asked by several threads at once.
using Describe = std::function<std::optional<MediaDescription>(const std::filesystem::path&)>;

/// All media in a folder and those below it, with words from their names, their titles, their
/// keywords and the folders between. Hidden ones are left out, and links to folders are not
/// entered.
std::vector<MediaFile> mediaIn(const std::filesystem::path& folder, const Describe& describe,
                               Progress& progress);

/// By which the library of a folder is registered. Folders of the same name have different ones.
/// The disc is not asked.
std::string libraryIdOf(const std::filesystem::path& folder);

struct MadeLibrary : LibraryPath {
  /// How many files could not be in it, because of their names.
  std::size_t leftOut = 0;
};

/// Writes the library of a folder below `home` and registers it. Made again, it takes the place of
/// the one before.
Outcome<MadeLibrary> makeLibrary(const std::filesystem::path& folder, const std::string& title,
                                 const Describe& describe, const std::filesystem::path& home,
                                 const std::filesystem::path& settings, Progress& progress);

/// Forgets a library that makeLibrary() has made, and removes its files. The folder, if it is still
/// there, stays as it is.
Result removeLibrary(const std::string& id, const std::filesystem::path& home,
                     const std::filesystem::path& settings);

/// The single words of a text, and the whole where it has no blanks.
std::vector<std::string> wordsOf(std::string_view text);

}  // namespace medialibrary
