#pragma once

#include <filesystem>

namespace links {

/// Whether a program shows that it has the file open: it was started with it, or keeps a lock
/// beside it, as office programs do. Others don't tell.
bool isHeldByProgram(const std::filesystem::path& file);

}  // namespace links
