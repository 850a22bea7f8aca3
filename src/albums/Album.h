// The files and folders from which pictures are exported or printed.
#pragma once

#include <map>

#include "module/albums/AlbumFiles.h"

namespace albums {

class Album {
 public:
  explicit Album(std::vector<std::filesystem::path> chosen) : chosen_(std::move(chosen)) {}

  /// With or without those in subfolders. They are looked at when they are first asked for, while
  /// the user waits: cancelled when he stops that.
  Outcome<std::vector<AlbumFile>> files(bool goesDeeper);
  /// Where the user doesn't want to wait for those in subfolders, only the others: then it goes no
  /// deeper.
  std::vector<AlbumFile> filesOrFewer(bool& goesDeeper);
  /// After the first look.
  bool hasSubfolders() const { return hasSubfolders_; }

  /// The first of them; what is made of all keeps its place beside that.
  const std::filesystem::path& first() const { return chosen_.front(); }

 private:
  std::vector<std::filesystem::path> chosen_;
  std::map<bool, std::vector<AlbumFile>> files_;
  bool hasSubfolders_ = false;
};

}  // namespace albums
