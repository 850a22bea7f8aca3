// How a tool calls the state in which the user says where the text of a frame goes on.
#pragma once

#include "document/WNodeHandle.h"
#include "tools/base/IDrawState.h"

constexpr GUID linkFramesState = stateClass(0xED);

/// Lent as the first parameter of SM_START.
struct TextOutlet {
  WNodeHandle frame;
  /// Else the frame that the user chooses comes before it.
  bool onwards = true;
};
