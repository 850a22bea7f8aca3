// As long as a dialog is open that has to be answered first. The main window hears by WM_ENABLE
// that it waits.
#pragma once

#include "windows/UsersTurn.h"

class DialogTurn {
 public:
  DialogTurn();
  ~DialogTurn();
  DialogTurn(const DialogTurn&) = delete;
  DialogTurn& operator=(const DialogTurn&) = delete;

  static bool isAny();

 private:
  const UsersTurn turn_;
};
