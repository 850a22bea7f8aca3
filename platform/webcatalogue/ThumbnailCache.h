// Previews from servers, kept for the next time. There is a limit to them: whoever would pass it
// makes the cache begin anew.
#pragma once

#include <cstdint>
#include <filesystem>
#include <mutex>

namespace webcatalogue {

/// For any thread.
class ThumbnailCache {
 public:
  static constexpr std::uint64_t capacity = 10'485'760;

  /// Everything in the folder belongs to the cache.
  explicit ThumbnailCache(std::filesystem::path folder) : folder_(std::move(folder)) {}

  /// A folder in it, which is there afterwards.
  std::filesystem::path GetCacheFolder(const std::filesystem::path& subfolder) const;
  /// For somebody who is about to put that many bytes into it.
  void ReserveCacheSpace(std::uint64_t bytes);

 private:
  std::filesystem::path folder_;
  std::mutex mutex_;
};

}  // namespace webcatalogue
