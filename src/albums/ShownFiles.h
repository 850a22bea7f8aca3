// What contact sheets show of files.
#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <span>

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

 private:
  using Key = std::pair<std::filesystem::path, int>;

  std::mutex mutex_;
  std::map<Key, Shown> kept_;
};

}  // namespace albums
