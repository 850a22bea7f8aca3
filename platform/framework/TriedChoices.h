// Lists whose lines the drawing shows while the pointer rests on them: choosing one must do nothing
// else than change the drawing.
#pragma once

#include <set>

#include "windows/Message.h"

namespace framework {

/// The commands whose fields are such lists.
inline std::set<UINT>& triedChoices() {
  static std::set<UINT> commands;
  return commands;
}

}  // namespace framework
