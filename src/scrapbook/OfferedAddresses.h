// What the field with the address of a folder offers: the places where one can begin, below the
// nearest of them the way to the folder, and what lies in that.
#pragma once

#include "folders/Folder.h"

namespace scrapbook {

struct OfferedAddress {
  std::string name;
  std::string icon;
  std::string address;
  /// How many of those above it lies in.
  int depth = 0;
};

/// `inside` are the folders in it.
std::vector<OfferedAddress> addressesAround(const folders::FolderPtr& folder,
                                            const std::vector<folders::Item>& inside);

}  // namespace scrapbook
