#include "framework/WorkspaceFile.h"

#include <algorithm>

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Log.h"
#include "framework/Commands.h"

namespace framework {

namespace {

constexpr std::uint64_t largest = 16 << 20;

Outcome<Workspace> read(const std::filesystem::path& path) {
  const auto text = readFile(path, largest);
  return text ? Workspace::read(*text) : Outcome<Workspace>(text.result());
}

/// Beside a workspace: what the program brought when that was written.
std::filesystem::path deliveredWith(std::filesystem::path file) {
  return file += ".delivered";
}

/// What the user has given a key to keeps it, also when a later version uses that for another.
void keepGivenKeys(Workspace& workspace) {
  const std::map<UINT, std::string> given = workspace.keys;
  for (const Command& command : Commands::all().list()) {
    const std::string& keys = Commands::all().factoryKeysOf(command);
    if (keys.empty() || given.contains(command.id)) continue;
    if (std::ranges::any_of(given, [&keys](const auto& each) { return each.second == keys; }))
      workspace.keys[command.id].clear();
  }
}

}  // namespace

Workspace factoryWorkspace() {
  auto workspace = read(folders::program() / workspaceFile);
  if (workspace) return std::move(*workspace);
  logError(workspace.reason());
  return {};
}

Workspace loadWorkspace(const std::filesystem::path& file, bool isOfUser) {
  std::error_code error;
  if (file.empty() || !std::filesystem::exists(file, error)) return factoryWorkspace();
  auto workspace = read(file);
  if (workspace) {
    // The program may be a later version now, with new commands.
    if (const auto delivered = read(deliveredWith(file)))
      workspace->takeNewOf(factoryWorkspace(), *delivered);
    keepGivenKeys(*workspace);
    return std::move(*workspace);
  }
  logError(workspace.reason());
  if (!isOfUser) return factoryWorkspace();
  std::filesystem::path aside = file;
  aside += ".damaged";
  std::filesystem::rename(file, aside, error);
  return factoryWorkspace();
}

Result keepWorkspace(const std::filesystem::path& file, const Workspace& workspace) {
  const Result kept = replaceFile(file, workspace.write());
  return kept ? replaceFile(deliveredWith(file), factoryWorkspace().write()) : kept;
}

}  // namespace framework
