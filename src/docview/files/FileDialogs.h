// Where the user chooses files of the formats that the program knows.
#pragma once

#include <string>
#include <vector>

namespace file_dialogs {

struct Chosen {
  std::vector<std::string> paths = {};
  /// Of those that don't say it; 0 to find out.
  int codePage = 0;
};
/// Drawings, and files of other programs that can become drawings.
Chosen chooseDrawings();

}  // namespace file_dialogs
