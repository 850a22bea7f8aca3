// Every item that a menu or a bar can show has an identifier, by which workspaces and components
// may name it. Which command each one starts stands in resources/items.tsv.
#pragma once

#include <optional>
#include <string>

#include "com/Guid.h"
#include "windows/Message.h"

namespace framework {

/// None for an item that nobody knows, 0 for one that starts no command.
std::optional<UINT> commandOfItem(const GUID& item);
/// None for a command that no item starts.
std::optional<GUID> itemOfCommand(UINT command);

/// Commands that have other numbers elsewhere, such as those of macros. Workspaces name them.
struct NamedCommands {
  UINT first = 0;
  UINT last = 0;
  /// Empty for a number that nobody has.
  std::string (*nameOf)(UINT command) = nullptr;
  /// The number of one that is not there now, too. 0 for none.
  UINT (*commandCalled)(std::string_view name) = nullptr;
};

void registerNamedCommands(const NamedCommands& commands);
/// Null for a command that has the same number everywhere.
const NamedCommands* findNamedCommands(UINT command);

}  // namespace framework
