// Room for handlers of signals in threads whose own stack may be full.
#pragma once

#include <memory>

/// While it lives, signals that reach the thread which made it have a stack to be handled on.
/// Without one, recursion without end stops the process before the crash handler can rescue
/// anything.
class SignalStack {
 public:
  SignalStack();
  ~SignalStack();
  SignalStack(const SignalStack&) = delete;

 private:
  std::unique_ptr<char[]> room_;
};
