// The list of a media library: a record for each of its files, and one for each of their folders.
// It lies beside the library's index, which names files by the place of their record.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "base/Files.h"

namespace medialibrary {

/// 1000, 2000, 3000 or 4000; 0 for a list of no known version.
int GetImageListVersion(std::string_view header);

class ImageList {
 public:
  static Outcome<ImageList> open(const std::filesystem::path& path);
  explicit ImageList(std::string bytes)
      : bytes_(std::move(bytes)), version_(GetImageListVersion(bytes_)) {}

  int version() const { return version_; }

  struct FileRecord {
    /// With "|" and a title behind it where the file has one.
    std::string_view name;
    std::uint32_t place = 0;
    std::uint32_t folder = 0;

    /// Without its ending.
    std::string_view baseName(int version) const;
  };
  /// In the order of the file, up to its end or the first damage. Lists of the oldest version have
  /// no such records.
  void WalkFileRecords(const std::function<void(const FileRecord&)>& visit) const;

  struct Folder {
    /// Parted by '\', with one at its start.
    std::string path;
    /// The library's disc that it lies on; 0 for a path that is complete.
    int volume = 0;
  };
  std::optional<Folder> ReadFolderRecord(std::uint32_t place) const;

  struct Entry {
    Folder folder;
    /// With its title, as in FileRecord.
    std::string name;
  };
  /// What stands at the place of a file's record; nothing where that is damaged.
  std::optional<Entry> ReadFileRecord(std::uint32_t place) const;

 private:
  std::string bytes_;
  int version_;
};

/// Old lists and indexes are in 8-bit characters.
std::string fromListText(std::string_view bytes);

}  // namespace medialibrary
