// What contact sheets show of files.
#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <span>

#include "base/Files.h"
#include "document/Draft.h"
#include "module/albums/AlbumFiles.h"

namespace albums {

class ShownFiles {
 public:
  /// Nothing where a file can't be shown.
  using Shown = std::optional<document::Drawing>;
  static constexpr int whole = 0;

  /// With so many pixels on the longer side, or `whole`. What was read last is kept: who changes
  /// only the words around it need not wait again. Each file is a step. For any thread.
  std::vector<Shown> read(std::span<const AlbumFile> files, int pixels, Progress& progress);

  /// These are read as they are now, also when they are moved, replaced or deleted later. Of very
  /// many only the first: a process may have just so many files open.
  void hold(std::span<const AlbumFile> files);

 private:
  struct Held {
    InputFile file;
    /// Leads to it, under the same name.
    std::filesystem::path link;
  };
  std::filesystem::path placeOf(const std::filesystem::path& file);

  using Key = std::pair<std::filesystem::path, int>;

  std::mutex mutex_;
  std::map<Key, Shown> kept_;
  std::optional<TemporaryFile> links_;
  std::map<std::filesystem::path, Held> held_;
};

}  // namespace albums
