// Every item that a menu or a bar can show has an identifier, by which workspaces and components
// may name it. Which command each one starts stands in resources/items.tsv.
#pragma once

#include <optional>

#include "com/Guid.h"
#include "windows/Message.h"

namespace framework {

/// None for an item that nobody knows, 0 for one that starts no command.
std::optional<UINT> commandOfItem(const GUID& item);
/// None for a command that no item starts.
std::optional<GUID> itemOfCommand(UINT command);

}  // namespace framework
