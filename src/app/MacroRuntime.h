// What the main loop has to do with whatever runs macros. Macros show forms and an editor of their
// own, in loops inside the program's loop: they take messages and idle time, and may put off its
// end.
#pragma once

#include "windows/Message.h"

class IMacroRuntime {
 public:
  enum class Idle { periodic = 1, rare = 2, urgent = 4 };

  virtual ~IMacroRuntime() = default;

  /// Asked before each turn of every loop; false ends that loop.
  virtual bool MayContinue(bool isMainLoop) = 0;
  /// True asks for another turn.
  virtual bool DoIdle(Idle kind) = 0;
  virtual void OnAboutToWait() = 0;
  /// True when it has handled the message.
  virtual bool PreTranslateMessage(MSG& message) = 0;
  /// False while a macro needs the program.
  virtual bool MayTerminate() = 0;
};
