// The file in which a folder of a web catalogue describes itself.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace webcatalogue {

struct Entry {
  /// Of the file on the server, or of a folder: that has no full stop.
  std::string key;
  std::string description = {};
  std::uint32_t kilobytes = 0;

  bool isFolder() const { return key.find('.') == std::string::npos; }
};

/// What is in a folder.
enum class Contents : std::uint8_t {
  clipArt,
  borders,
  backdrops,
  photos,
  objects,
  frames,
  phrases,
  samples,
  anything,
};

struct FolderFile {
  Contents contents = Contents::anything;
  /// Of samples: 1 calendars of a year, 2 of a month, 3 others.
  int samples = 0;
  std::vector<Entry> entries;
};

/// Entries whose names could lead anywhere else are left out. Nothing for what is no text.
std::optional<FolderFile> readFolderFile(std::string_view text);

/// Whether it can be the name of one file in one folder, and nothing more.
bool isPlainName(std::string_view name);

}  // namespace webcatalogue
