// The workspace on the disk: the user's own, or else the one that the program brings.
#pragma once

#include <filesystem>

#include "framework/Workspace.h"

namespace framework {

/// As it is called in the folder of each workspace, and in that of the program.
constexpr auto workspaceFile = "workspace.txt";

/// Reads a workspace, with what is new in the program since it was kept. Without one, or when it is
/// damaged, the answer is the factory's; a damaged file of the user is then kept beside, with
/// ".damaged" behind its name.
Workspace loadWorkspace(const std::filesystem::path& file, bool isOfUser = true);
Workspace factoryWorkspace();
Result keepWorkspace(const std::filesystem::path& file, const Workspace& workspace);

}  // namespace framework
