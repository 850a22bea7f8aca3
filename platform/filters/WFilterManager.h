// All file formats of the program.
#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "filters/Filter.h"

class WFilterManager {
 public:
  static constexpr int nativeId = 1805;

  /// The one of the program. It never changes, so any thread may use it.
  static const WFilterManager& instance();

  const std::vector<std::unique_ptr<const filters::Filter>>& filters() const { return filters_; }
  /// Null for a number that names none.
  const filters::Filter* find(int id) const;
  /// Known by its content, and an empty one by its name; null for files that no filter reads.
  const filters::Filter* AutosenseFile(const std::filesystem::path& path) const;
  const filters::Filter* ofName(const std::filesystem::path& path) const;
  /// An empty file that somebody has made to draw or write in. Of another program's format it is
  /// broken.
  bool isBlank(const std::filesystem::path& path) const;

 private:
  WFilterManager();

  std::vector<std::unique_ptr<const filters::Filter>> filters_;
};
