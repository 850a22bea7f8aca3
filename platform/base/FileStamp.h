// Tells whether a file is still as somebody has read or written it.
#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>

struct FileStamp {
  std::uintmax_t size = 0;
  std::filesystem::file_time_type written = {};
  /// Of the disc, and of the file on it.
  std::uint64_t disc = 0, number = 0;
  /// Of its folder.
  std::uint64_t folderDisc = 0;

  /// Nothing for a file that is not there.
  static std::optional<FileStamp> of(const std::filesystem::path& file);
  /// Servers and memory cards round the time.
  bool isSameFile(const FileStamp& later) const;
  /// Whether both are of one file, by whatever names it was found.
  bool isOfOneFile(const FileStamp& other) const {
    return disc == other.disc && number == other.number;
  }
  /// Whether another disc lies in that folder now. A network folder that is taken off leaves an
  /// empty one, and what is written there vanishes when it returns.
  bool wasOnOtherDisc(const std::filesystem::path& folder) const;
};
