// The styles of the active drawing as commands, for menus: each gives its style to what is
// selected.
#pragma once

#include <string>

#include "names/commands.h"
#include "windows/Message.h"

class WStyleCategory {
 public:
  static constexpr UINT firstCommand = cmd::firstStyleCommand, lastCommand = cmd::lastStyleCommand;

  /// Empty for a command that stands for no style.
  static std::string itemOf(UINT command);
  static std::string GetDescription(const std::string& item);
  /// The user is told when there is no such style.
  static void ExecuteItem(const std::string& item);
};
