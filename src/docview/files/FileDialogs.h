// Where the user chooses files of the formats that the program knows.
#pragma once

#include <string>
#include <vector>

namespace file_dialogs {

/// Drawings, and files of other programs that can become drawings.
std::vector<std::string> chooseDrawings();

}  // namespace file_dialogs
