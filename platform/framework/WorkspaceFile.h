// The workspace on the disk: the user's own, or else the one that the program brings.
#pragma once

#include <filesystem>

#include "framework/Workspace.h"

namespace framework {

/// Reads the user's workspace. Without one, or when it is damaged, the answer is the factory's; a
/// damaged file is then kept beside, with ".damaged" behind its name.
Workspace loadWorkspace(const std::filesystem::path& ofUser);
Workspace factoryWorkspace();

}  // namespace framework
