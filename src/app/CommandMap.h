// The message map of a class whose commands stand in many files. No file can see what the others
// handle, so each command is claimed: a second handler would silently hide the first.
#pragma once

#include <vector>

#include "windows/MessageMap.h"

enum class CommandRole { work, state };

void claimCommands(UINT first, UINT last, CommandRole role);
/// Among the maps of view, drawing, main window and application that have been made so far.
const std::vector<UINT>& commandsClaimedTwice();

template <class Target>
class CommandMap : public MessageMapOf<Target> {
  using Base = MessageMapOf<Target>;

 public:
  using Base::Base;

  template <class Handler>
  CommandMap& command(UINT id, Handler handler) {
    claimCommands(id, id, CommandRole::work);
    Base::command(id, handler);
    return *this;
  }
  template <class Handler>
  CommandMap& commands(UINT first, UINT last, Handler handler) {
    claimCommands(first, last, CommandRole::work);
    Base::commands(first, last, handler);
    return *this;
  }
  template <class Handler>
  CommandMap& update(UINT id, Handler handler) {
    claimCommands(id, id, CommandRole::state);
    Base::update(id, handler);
    return *this;
  }
  template <class Handler>
  CommandMap& updates(UINT first, UINT last, Handler handler) {
    claimCommands(first, last, CommandRole::state);
    Base::updates(first, last, handler);
    return *this;
  }

  /// For a handler that asks the one before it, or lets the next target answer too.
  template <class Handler>
  CommandMap& wrapUpdate(UINT id, Handler handler) {
    Base::update(id, handler);
    return *this;
  }
};
