// Which files are backup copies, of whichever program: for whoever opens one by hand.
#pragma once

#include <optional>

#include "filters/Backups.h"

namespace filters {

/// Nothing for a file that is none.
std::optional<BackupCopy> backupCopyAt(const std::filesystem::path& file,
                                       const std::filesystem::path& records = folders::state() /
                                                                              "recovery");

}  // namespace filters
