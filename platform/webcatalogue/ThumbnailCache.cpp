/*
 * Hands out subfolders of one cache folder, and empties that folder when a reservation would take
 * it past its capacity.
 */
#include "webcatalogue/ThumbnailCache.h"

namespace fs = std::filesystem;

namespace webcatalogue {

fs::path ThumbnailCache::GetCacheFolder(const fs::path& subfolder) const {
  std::error_code none;
  fs::create_directories(folder_ / subfolder, none);
  return folder_ / subfolder;
}

void ThumbnailCache::ReserveCacheSpace(std::uint64_t bytes) {
  const std::lock_guard lock(mutex_);
  std::error_code failed;
  std::uint64_t used = 0;
  for (fs::recursive_directory_iterator file(folder_, failed); !failed && file != end(file);
       file.increment(failed)) {
    std::error_code none;
    if (file->is_regular_file(none)) used += file->file_size(none);
  }
  // With 10,000,000 bytes in use, another 485,760 just fit; one byte more and everything goes, not
  // only the oldest files.
  if (used + bytes <= capacity) return;
  // Links are removed, and not what they lead to.
  for (const auto& entry : fs::directory_iterator(folder_, failed)) {
    std::error_code none;
    fs::remove_all(entry.path(), none);
  }
}

}  // namespace webcatalogue
