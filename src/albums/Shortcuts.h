// Shortcuts of other systems, as they lie in folders that come from there.
#pragma once

#include <filesystem>

namespace albums {

/// The file that a shortcut leads to by way of the folders around it; any other file is itself, and
/// so is a shortcut that leads to a disc of its own machine.
std::filesystem::path behindShortcut(const std::filesystem::path& file);

}  // namespace albums
