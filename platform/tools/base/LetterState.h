// The state in which the letters of the selected text have nodes. The node tool calls it, and gets
// back what the letters have no use for.
#pragma once

#include "tools/base/IDrawState.h"

namespace tools {

constexpr int letterStateNumber = 17;
constexpr GUID letterState = stateClass(0xEE);

}  // namespace tools
