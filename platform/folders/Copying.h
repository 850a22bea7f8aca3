// Copies of files and folders, and names that nothing else has.
#pragma once

#include <filesystem>
#include <functional>

#include "base/Result.h"
#include "base/TextId.h"
#include "base/Threads.h"

namespace folders {

/// Calls `take` with "Part.svg", "Part (2).svg", "Part (3).svg"… until it can have one. It answers
/// 0 or the reason.
int takeFreeName(std::filesystem::path& path, bool isFolder,
                 const std::function<int(const std::filesystem::path&)>& take);

/// Answers 0 or the reason, which is EEXIST when the name is taken.
int renameWithoutReplacing(const std::filesystem::path& from, const std::filesystem::path& to);

/// With all that is in a folder. The copy gets its name when all of it is there, and a number if
/// that is taken: answers where it is. On failure nothing is left of it. With `moves` all that was
/// copied then goes from where it was; what has come there meanwhile stays, and is told.
Outcome<std::filesystem::path> copyWhole(const std::filesystem::path& from,
                                         const std::filesystem::path& to, bool moves,
                                         Progress& progress);

/// `text` names a sentence with a name in the place of %1 and the system's reason for %2.
Result failure(TextId text, const std::string& name, int error);

}  // namespace folders
