// Writes the index and the list of a media library.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "base/Result.h"
#include "medialibrary/MediaGroup.h"

namespace medialibrary {

struct MediaFile {
  /// From the root of the file system.
  std::filesystem::path path;
  MediaGroup group = MediaGroup::clipArt;
  /// Without one the file is called by its name.
  std::string title = {};
  /// In any case, any number of times.
  std::vector<std::string> words = {};
};

struct LibraryFiles {
  std::string index;
  std::string list;
  /// How many of the files are in it. Names that are too long, or have a '|' or '\', can't be.
  std::size_t count = 0;
};

/// `name` tells the library apart from others; of long ones the start counts.
LibraryFiles libraryOf(std::string_view name, const std::vector<MediaFile>& files);

/// The list goes beside the index, with the ending ".lst".
Result writeLibrary(const std::filesystem::path& index, const LibraryFiles& files);

/// What of a name fits into an index when some bytes are to follow it.
std::string_view fittingName(std::string_view name, std::size_t further);

}  // namespace medialibrary
