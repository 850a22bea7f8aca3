// The desktop ends, or somebody asks the process to: the main window hears of it first.
#pragma once

#include <memory>

/// While it lives, the main window gets WM_QUERYENDSESSION when the user logs out, and may answer 0
/// to stop that. Before a signal ends the process it gets WM_ENDSESSION, with nobody there to ask;
/// a second signal does not wait.
class SessionEnd {
 public:
  SessionEnd();
  ~SessionEnd();

 private:
  class Inside;
  std::unique_ptr<Inside> inside_;
};
