// The discs of media libraries, found by a small file at their root.
#pragma once

#include "medialibrary/Libraries.h"

namespace medialibrary {

struct VolumeInfo {
  /// Of its library.
  std::string name;
  /// From 1 on.
  int number = 0;
};

/// What "Volinfo.txt" tells, as in "SEARCH ID: ARTLIB_2"; nothing without such a line.
std::optional<VolumeInfo> ReadVolumeInfo(const std::filesystem::path& folder);

/// Looks in each of the folders whether it is a disc of one of the libraries. Of two with the same
/// disc the later one counts.
void LocateVolumes(Libraries& libraries, const std::vector<std::filesystem::path>& searchPaths);

}  // namespace medialibrary
