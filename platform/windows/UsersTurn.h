// The user's turn, whoever has had the word: as long as a dialog or menu is open, or a macro waits
// for him.
#pragma once

#include "com/Turn.h"
#include "windows/CWaitCursor.h"

/// No window holds the mouse, nobody has to wait, and macros have given back what they had
/// borrowed.
class UsersTurn {
 public:
  UsersTurn();
  UsersTurn(const UsersTurn&) = delete;
  UsersTurn& operator=(const UsersTurn&) = delete;

 private:
  const CWaitCursor::Pause nobodyWaits_;
  const com::MacrosTurn::Rest macrosRest_;
};
