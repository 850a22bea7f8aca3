// Files with the data of print merges: texts in a form of their own, also within RTF, and tables
// parted by commas or tabs as other programs write them.
#pragma once

#include <filesystem>

#include "base/Threads.h"
#include "module/merge/CMergeData.h"

namespace merge {

/// Takes the place of what the data holds, but only when the whole file could be read. Its ending
/// tells what it is.
Result LoadFromFile(CMergeData& data, const std::filesystem::path& path, Progress& progress);
/// What the file would hold.
Result loadFromText(CMergeData& data, std::string_view text);

/// Into the file and the form that the data names.
Result save(const CMergeData& data);
std::string toText(const CMergeData& data);

}  // namespace merge
