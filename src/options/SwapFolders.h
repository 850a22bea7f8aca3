// Where on this machine pixels can lie that find no room in memory.
#pragma once

#include <filesystem>
#include <vector>

namespace options {

/// One for each fixed disk on which the user may write, that of his own files first; and the folder
/// for temporary files, unless that lies in memory itself.
std::vector<std::filesystem::path> swapFolders();

}  // namespace options
