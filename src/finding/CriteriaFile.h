// Searches in files, to be used again: numbers and texts at fixed places, as programs of the family
// have always written them. Those of their older versions can be read too.
#pragma once

#include <filesystem>

#include "base/Result.h"
#include "module/finding/CFindInfo.h"

namespace finding {

struct StoredSearch {
  CFindInfo info;
  /// An old file holds fills and outlines in a form that nobody can read any more: what it says of
  /// their colours, widths and samples is left out. So are conditions for what the program has not.
  bool isPartial = false;
};

std::string toBytes(const CFindInfo& info);
/// A damaged file gives a failure, and so does one of another kind.
Outcome<StoredSearch> searchFrom(std::string_view bytes, const std::string& fileName);

Result saveSearch(const std::filesystem::path& path, const CFindInfo& info);
Outcome<StoredSearch> openSearch(const std::filesystem::path& path);

}  // namespace finding
