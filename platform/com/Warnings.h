// What the program would have told the user of the last file that a macro has read. Nobody reads it
// while macros have their turn, so they find it in Err.Description, without an error.
#pragma once

#include <string>

namespace com {

inline std::string& lastWarning() {
  static std::string words;
  return words;
}

}  // namespace com
