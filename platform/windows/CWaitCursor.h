// The pointer while the program works.
#pragma once

/// As long as one of these lives, the pointer asks the user to wait.
class CWaitCursor {
 public:
  CWaitCursor();
  ~CWaitCursor();
  CWaitCursor(const CWaitCursor&) = delete;
  CWaitCursor& operator=(const CWaitCursor&) = delete;

  static bool isShown();

  /// As long as one of these lives, he has something to do himself.
  class Pause {
   public:
    Pause();
    ~Pause();
    Pause(const Pause&) = delete;
    Pause& operator=(const Pause&) = delete;

   private:
    const int waiting_;
  };
};
