// Making and deleting workspaces of the user. Each is a folder.
#pragma once

#include <functional>

#include "framework/WWorkspaceManager.h"

namespace framework {

/// Makes one that begins as the one in use is now.
Result addWorkspace(const WWorkspaceManager& all, const std::string& name);
/// Not the one in use, nor those that others have made.
bool mayRemoveWorkspace(const WWorkspaceManager& all, const std::string& name);
Result removeWorkspace(const WWorkspaceManager& all, const std::string& name);
/// Workspaces name some commands: the user's own go on holding them when `change` gives them
/// others.
void changeNamesOfCommands(const WWorkspaceManager& all, const std::function<void()>& change);

}  // namespace framework
