#include "base/FileStamp.h"

#include <sys/stat.h>

#include <chrono>

namespace {

std::uint64_t discOf(const std::filesystem::path& folder) {
  struct stat state = {};
  return ::stat(folder.empty() ? "." : folder.c_str(), &state) == 0 ? state.st_dev : 0;
}

}  // namespace

std::optional<FileStamp> FileStamp::of(const std::filesystem::path& file) {
  std::error_code failed;
  FileStamp stamp;
  stamp.written = std::filesystem::last_write_time(file, failed);
  struct stat state = {};
  if (failed || ::stat(file.c_str(), &state) != 0 || !S_ISREG(state.st_mode)) return std::nullopt;
  stamp.size = std::uintmax_t(state.st_size);
  stamp.disc = state.st_dev;
  stamp.number = state.st_ino;
  stamp.folderDisc = discOf(file.parent_path());
  return stamp;
}

bool FileStamp::isSameFile(const FileStamp& later) const {
  return size == later.size && std::chrono::abs(later.written - written) <= std::chrono::seconds(2);
}

bool FileStamp::wasOnOtherDisc(const std::filesystem::path& folder) const {
  const std::uint64_t now = discOf(folder);
  return folderDisc != 0 && now != 0 && now != folderDisc;
}
