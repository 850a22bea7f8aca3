// The message map of a class whose commands stand in many files. No file can see what the others
// handle, so each command is claimed: a second handler would silently hide the first.
//
// The core's groups of commands are named where the map of a class is made. A feature hands its own
// to addCommands, in its install().
#pragma once

#include <utility>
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

template <class Target>
using CommandGroup = void (*)(CommandMap<Target>&);

/// Those of features, in the order in which they were added.
template <class Target>
std::vector<CommandGroup<Target>>& commandGroups() {
  static std::vector<CommandGroup<Target>> groups;
  return groups;
}

/// Target is one of WVGView, WVGDoc, CMainFrame and WVGApp: who has the commands' work to do.
template <class Target>
void addCommands(CommandGroup<Target> group) {
  commandGroups<Target>().push_back(group);
}
template <class Target>
void addFeatureCommands(CommandMap<Target>& map) {
  for (const CommandGroup<Target> group : commandGroups<Target>()) group(map);
}
