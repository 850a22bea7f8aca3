// Longer names and previews that folders of media bring along for their files.
#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace medialibrary {

struct TitledFile {
  std::string title;
  /// The file that is meant: its list may have been written before it got another ending.
  std::filesystem::path path;
};

/// From the folder's list of long names, or else from the file that tells about the folder.
std::optional<TitledFile> LookupFileTitle(const std::filesystem::path& path);

/// What shows how the file looks: a bitmap of the same name, or else the file itself. Empty when
/// neither is there.
std::filesystem::path LookupPreviewFile(const std::filesystem::path& path);

}  // namespace medialibrary
