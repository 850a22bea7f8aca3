#include "framework/WorkspaceFile.h"

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Log.h"

namespace framework {

namespace {

constexpr std::uint64_t largest = 16 << 20;

Outcome<Workspace> read(const std::filesystem::path& path) {
  const auto text = readFile(path, largest);
  return text ? Workspace::read(*text) : Outcome<Workspace>(text.result());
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
  if (workspace) return std::move(*workspace);
  logError(workspace.reason());
  if (!isOfUser) return factoryWorkspace();
  std::filesystem::path aside = file;
  aside += ".damaged";
  std::filesystem::rename(file, aside, error);
  return factoryWorkspace();
}

}  // namespace framework
