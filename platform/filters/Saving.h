// A whole save as the user means it: the drawing with its thumbnail, less what he leaves out.
#pragma once

#include <filesystem>
#include <vector>

#include "base/Threads.h"
#include "colour/Profile.h"
#include "filters/Drawing.h"

namespace filters {

struct SaveOptions {
  /// The longer side; 0 for no thumbnail.
  int thumbnailPixels = 256;
  /// Empty for all.
  std::vector<document::NodeId> objects = {};
  bool keepsMacros = true;
  bool keepsProfile = true;
  /// For a drawing that keeps one and has none of its own.
  colour::ProfilePtr profile = {};
};

bool hasMacros(const Drawing& drawing);

/// For any thread. Also removes what saves that were killed have left in the folder.
Result save(Drawing drawing, const SaveOptions& options, const std::filesystem::path& path,
            Progress& progress);

}  // namespace filters
