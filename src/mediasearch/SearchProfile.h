// What the user has chosen for his searches, kept between runs.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "medialibrary/MediaGroup.h"

namespace mediasearch {

constexpr int fewestOnPage = 10, usualOnPage = 25, mostOnPage = 100;

struct SearchProfile {
  int itemsPerPage = usualOnPage;
  medialibrary::MediaGroups categories = medialibrary::MediaGroups().set();
  bool searchesFileNames = true;
  /// The last one first.
  std::vector<std::string> keywords = {};
  /// Where discs of media libraries are looked for, beside all that can be taken out.
  std::vector<std::filesystem::path> paths = {};

  static SearchProfile read();
  void keep() const;

  /// Puts them at the front of those that are offered again.
  void remember(const std::string& text);
};

}  // namespace mediasearch
