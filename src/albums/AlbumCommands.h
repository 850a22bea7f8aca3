// What can be done with whole folders of pictures, for menus and macros.
#pragma once

#include <filesystem>
#include <vector>

#include "base/Result.h"

namespace albums {

enum class Caller { goesOn, waits };

/// Of files and folders. The user says how, and works on meanwhile unless the caller waits. What he
/// does not want is no failure.
Result exportFiles(const std::vector<std::filesystem::path>& chosen, Caller caller);
/// On paper, as contact sheets.
Result printFiles(const std::vector<std::filesystem::path>& chosen, Caller caller);

}  // namespace albums
