#include "base/FileStamp.h"

#include <chrono>

std::optional<FileStamp> FileStamp::of(const std::filesystem::path& file) {
  std::error_code failed;
  FileStamp stamp;
  stamp.size = std::filesystem::file_size(file, failed);
  if (failed) return std::nullopt;
  stamp.written = std::filesystem::last_write_time(file, failed);
  return failed ? std::nullopt : std::optional(stamp);
}

bool FileStamp::isSameFile(const FileStamp& later) const {
  return size == later.size && std::chrono::abs(later.written - written) <= std::chrono::seconds(2);
}
