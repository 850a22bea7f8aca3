// Which files are backup copies, of whichever program, and where they lie when nothing else can
// take them.
#pragma once

#include <optional>

#include "filters/Backups.h"

namespace filters {

/// Nothing for a file that is none.
std::optional<BackupCopy> backupCopyAt(const std::filesystem::path& file,
                                       const std::filesystem::path& records = folders::state() /
                                                                              "recovery");

/// Where copies go unless the user has chosen a folder, or when that can't take them.
std::filesystem::path createOwnForBackups();

/// Where copies and their records go when the user's own folders are full or write-protected.
/// Nobody else can look into it. Empty while it is not there, or when somebody else has taken its
/// name.
std::filesystem::path reserveForBackups();
std::filesystem::path createReserveForBackups();

}  // namespace filters
