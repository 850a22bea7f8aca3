// Where the program and its user keep their files. The user's folders exist when they are answered.
#pragma once

#include <filesystem>
#include <string_view>

namespace folders {

/// The program's own read-only files: palettes, presets, templates, help.
std::filesystem::path program();

/// Settings of the user.
std::filesystem::path settings();
/// What the user adds to the program: palettes, presets, styles, macros, workspaces.
std::filesystem::path userData();
/// What may be deleted at any time and is then made again.
std::filesystem::path cache();
/// Logs, backup copies and what else tells of the program's last runs.
std::filesystem::path state();
std::filesystem::path documents();
/// Files for this run only; nobody else can read them.
std::filesystem::path temporary();

/// A file that the user's own data or else the program brings; empty where neither has it.
std::filesystem::path find(std::string_view name);

}  // namespace folders
