// A file that a search has found, with what is shown of it.
#pragma once

#include <cstdint>

#include "medialibrary/Libraries.h"

namespace medialibrary {

/// As a search leaves it.
struct RelevanceItem {
  /// Which of the searched libraries.
  std::uint16_t library = 0;
  /// From 0 to 100.
  std::uint16_t relevance = 0;
  MediaGroup group = MediaGroup::clipArt;
  /// The place of its record in the library's list.
  std::uint32_t record = 0;
};

struct WSearchResult {
  std::string title;
  /// Of a file whose disc is not there, it begins with the number of that disc and a colon.
  std::filesystem::path path;
  /// Within the disc or the collection, with a separator at its end.
  std::string relativeFolder;
  /// Shows how the file looks; empty where nothing does.
  std::filesystem::path preview;
  std::string library;
  std::string libraryShortTitle;
  MediaGroup group = MediaGroup::clipArt;
  bool isAvailable = true;
  /// Of the disc, from 1 on; 0 for files on none.
  int volume = 0;
  std::uint16_t relevance = 0;

  /// The title, or else the name of the file without its ending.
  std::string label() const;
};

/// Looks the file up. Nothing when its record is damaged. Its disc may be slow: not for the user's
/// own thread.
std::optional<WSearchResult> ReadResultRecord(const MediaLibrary& library,
                                              const RelevanceItem& item);

}  // namespace medialibrary
