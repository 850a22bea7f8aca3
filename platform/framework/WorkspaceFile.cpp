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
  auto workspace = read(folders::program() / "workspace.txt");
  if (workspace) return std::move(*workspace);
  logError(workspace.reason());
  return {};
}

Workspace loadWorkspace(const std::filesystem::path& ofUser) {
  std::error_code error;
  if (ofUser.empty() || !std::filesystem::exists(ofUser, error)) return factoryWorkspace();
  auto workspace = read(ofUser);
  if (workspace) return std::move(*workspace);
  logError(workspace.reason());
  std::filesystem::path aside = ofUser;
  aside += ".damaged";
  std::filesystem::rename(ofUser, aside, error);
  return factoryWorkspace();
}

}  // namespace framework
