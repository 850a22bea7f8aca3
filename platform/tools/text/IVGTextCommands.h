// What the text tool needs of the program that it works in.
#pragma once

#include "document/WNodeHandle.h"

class IVGTextCommands {
 public:
  virtual ~IVGTextCommands() = default;

  /// Lets the user change the words in a window of their own. A new text is no step of the history
  /// yet: it becomes one, or goes without a trace when it is left empty or given up.
  /// False when the window did not open.
  virtual bool EditTextInDialog(WNodeHandle text, bool isNew) = 0;
};
