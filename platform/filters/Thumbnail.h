// How files look in small, whatever their format: for lists of them. What was made once is kept on
// the disc for as long as the file stays as it is.
#pragma once

#include <chrono>
#include <filesystem>
#include <optional>
#include <string>

#include "base/Result.h"
#include "base/Threads.h"
#include "raster/Image.h"

namespace filters {

/// By the name alone: whether such a file is of a format that shows more than text.
bool showsPicture(const std::filesystem::path& name);

/// No side has more than `side` pixels. Drawings have as many as that; pictures that are smaller
/// stay as they are. For any thread; the file is read in a process of its own.
Outcome<raster::Picture> thumbnailOfFile(const std::filesystem::path& path, int side,
                                         Progress& progress);

/// For any number of threads, and programs.
class ThumbnailStore {
 public:
  /// All files in the folder are its own.
  explicit ThumbnailStore(std::filesystem::path folder) : folder_(std::move(folder)) {}

  struct Key {
    std::string address;
    /// Together they tell when a file has changed.
    std::chrono::system_clock::time_point changed;
    std::uint64_t size = 0;
    int side = 0;
  };
  /// None when it has to be made. One without pixels says that the file shows nothing.
  std::optional<raster::Picture> find(const Key& key) const;
  void keep(const Key& key, const raster::Picture& picture) const;

  /// Deletes those that nobody has looked at for longest, until all take no more than that.
  void shrinkTo(std::uint64_t bytes) const;

 private:
  std::filesystem::path fileOf(const Key& key) const;

  std::filesystem::path folder_;
};

}  // namespace filters
