// Before a crash ends the process, a thread that has waited for it saves what can be saved.
#pragma once

#include <functional>
#include <thread>

#include "base/SignalStack.h"

/// While it lives, a fatal signal, also that of an exception which nobody has caught, runs `rescue`
/// first. The thread that failed and the one that made this object stand still meanwhile; then the
/// signal ends the process as it would have without this. One at a time. Other threads whose stack
/// may run full have a SignalStack too.
class CrashHandler {
 public:
  explicit CrashHandler(std::function<void()> rescue);
  ~CrashHandler();
  CrashHandler(const CrashHandler&) = delete;
  CrashHandler& operator=(const CrashHandler&) = delete;

  /// For the rescue, which finds the program as the crash has left it: tries one thing, in a thread
  /// of its own. False when that fails too, or does not come to an end; the rescue can go on.
  static bool attempt(std::function<void()> work);

 private:
  SignalStack signalStack_;
  std::thread rescuer_;
};
