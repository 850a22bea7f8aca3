// How the user has set up single folders: the last hundred stay as they were left.
#pragma once

#include <array>
#include <deque>

#include "module/scrapbook/FileList.h"

class Settings;

namespace scrapbook {

struct FolderLook {
  Look look = Look::thumbnails;
  Order order = {};
  /// Of the columns.
  std::array<int, 12> widths = {};

  friend bool operator==(const FolderLook&, const FolderLook&) = default;
};

class FolderLooks {
 public:
  void read(const Settings& settings, const std::string& key);
  void write(Settings& settings, const std::string& key) const;

  /// Null for a folder that the user has left as he found it.
  const FolderLook* of(const std::string& address) const;
  void keep(const std::string& address, const FolderLook& look);

 private:
  struct Kept {
    std::string address;
    FolderLook look;
  };
  /// The last one in front.
  std::deque<Kept> all_;
};

}  // namespace scrapbook
