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
};

/// As long as a dialog or menu is open: no window holds the mouse, and nobody has to wait.
class UsersTurn {
 public:
  UsersTurn();
  ~UsersTurn();
  UsersTurn(const UsersTurn&) = delete;
  UsersTurn& operator=(const UsersTurn&) = delete;

 private:
  int waiting_ = 0;
};
