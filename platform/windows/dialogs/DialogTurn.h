// As long as a dialog is open that has to be answered first. The main window hears by WM_ENABLE
// that it waits.
#pragma once

#include <functional>

#include "windows/Message.h"
#include "windows/UsersTurn.h"

/// To a dialog that nobody can answer, before it ends as if it was cancelled. One that shows how
/// some work goes on answers true, and ends by itself.
constexpr UINT WM_NOBODYANSWERS = 0x0367;

class DialogTurn {
 public:
  DialogTurn();
  ~DialogTurn();
  DialogTurn(const DialogTurn&) = delete;
  DialogTurn& operator=(const DialogTurn&) = delete;

  static bool isAny();
  /// Whether somebody is there who can answer dialogs. The program knows.
  static inline std::function<bool()> hasUser = [] { return true; };

 private:
  const UsersTurn turn_;
};
