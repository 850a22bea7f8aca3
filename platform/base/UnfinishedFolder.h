// Where something is made that is to be there whole or not at all, such as the copy of a folder.
#pragma once

#include <filesystem>
#include <memory>

#include "base/Result.h"

/// A hidden folder beside the place that its content will take. It vanishes with this object, and
/// after a crash by removeLeftovers().
class UnfinishedFolder {
 public:
  static Outcome<UnfinishedFolder> in(const std::filesystem::path& folder);

  const std::filesystem::path& path() const { return *path_; }

 private:
  explicit UnfinishedFolder(std::shared_ptr<const std::filesystem::path> path)
      : path_(std::move(path)) {}

  std::shared_ptr<const std::filesystem::path> path_;
};
