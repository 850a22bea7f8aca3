#include "framework/WorkspaceFolders.h"

#include <algorithm>

#include "base/Files.h"
#include "base/Log.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "framework/WorkspaceFile.h"
#include "names/texts/customise.h"

namespace fs = std::filesystem;

namespace framework {

namespace {

fs::path folderOf(const WWorkspaceManager& all, const std::string& name) {
  return all.MakeProfilePath("").parent_path().parent_path() / name;
}

/// None may lead out of the folder of all.
bool isName(const std::string& name) {
  return !name.empty() && name.front() != '.' && name.find_first_of("/\\") == name.npos &&
         name.size() < 200;
}

}  // namespace

Result addWorkspace(const WWorkspaceManager& all, const std::string& name) {
  if (!isName(name)) {
    return Result::failure(filled(loadString(texts::workspaceNoName), {name}));
  }
  if (std::ranges::count(all.names(), name) > 0) {
    return Result::failure(filled(loadString(texts::workspaceIsThere), {name}));
  }
  std::error_code error;
  fs::copy(folderOf(all, all._GetCurrentWorkspaceName()), folderOf(all, name),
           fs::copy_options::recursive, error);
  if (error) return Result::failure(error.message(), error.value());
  // What others have made lies in their folder.
  const Workspace seen = all.read();
  if (seen == factoryWorkspace()) return {};
  return keepWorkspace(folderOf(all, name) / workspaceFile, seen);
}

bool mayRemoveWorkspace(const WWorkspaceManager& all, const std::string& name) {
  std::error_code none;
  return isName(name) && name != all._GetCurrentWorkspaceName() &&
         fs::exists(folderOf(all, name), none);
}

Result removeWorkspace(const WWorkspaceManager& all, const std::string& name) {
  if (!mayRemoveWorkspace(all, name)) return {};
  std::error_code error;
  fs::remove_all(folderOf(all, name), error);
  return error ? Result::failure(error.message(), error.value()) : Result();
}

void changeNamesOfCommands(const WWorkspaceManager& all, const std::function<void()>& change) {
  std::vector<std::pair<fs::path, Workspace>> own;
  for (const std::string& name : all.names()) {
    const fs::path file = folderOf(all, name) / workspaceFile;
    std::error_code none;
    if (fs::exists(file, none)) own.emplace_back(file, loadWorkspace(file));
  }
  change();
  for (const auto& [file, workspace] : own) {
    if (const Result written = keepWorkspace(file, workspace); !written)
      logWarning(written.reason());
  }
}

}  // namespace framework
