/*
 * Finds and switches the folders that hold the user's workspaces. Initialize has to run first, as
 * it sets the folders and the current name from which the other methods build their paths. Reading
 * falls back from the user's folder to the shared ones, while writing goes to the user's folder
 * alone. A switch is saved before listeners are told.
 */
#include "framework/WWorkspaceManager.h"

#include <set>

#include "base/Answering.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "framework/WorkspaceFile.h"
#include "names/texts/customise.h"

namespace fs = std::filesystem;

namespace {

Settings settingsIn(const fs::path& folder) {
  return Settings(folder / "workspaces.ini");
}

/// Names become folders: none may lead out of the place of all.
bool isName(const std::string& name) {
  // The ban on a leading dot also keeps folders put aside by a reset, such as ".Mine.old", out of
  // the list of names.
  return !name.empty() && name.front() != '.' && name.find_first_of("/\\") == name.npos &&
         name.size() < 200;
}

}  // namespace

void WWorkspaceManager::Initialize(const WSM_INIT& init) {
  folder_ = init.userFolder;
  shared_.clear();
  // This order is the rank in find: the network comes before the installation.
  for (const fs::path& folder : {init.networkFolder, init.bootFolder}) {
    if (!folder.empty()) shared_.push_back(folder);
  }
  current_ = settingsIn(folder_).text("", "Current").value_or("");
  if (!isName(current_)) current_ = loadString(texts::workspaceStandard);
  if (!init.factoryReset) return;

  std::error_code error;
  const fs::path mine = folder_ / current_;
  fs::path aside = folder_ / ("." + current_ + ".old");
  // Who resets it twice still has what he had made.
  const bool isOfWorth = fs::exists(mine / framework::workspaceFile, error);
  // A folder with a workspace file replaces the older copy. One without it is deleted if a copy
  // exists, so that the copy survives.
  if (isOfWorth) fs::remove_all(aside, error);
  if (!isOfWorth && fs::exists(aside, error)) fs::remove_all(mine, error);
  if (fs::exists(mine, error)) fs::rename(mine, aside, error);
  if (error) logError("The workspace could not be reset: " + error.message());
}

std::vector<std::string> WWorkspaceManager::names() const {
  // These two are listed even if they have no folder yet. The set removes names found in several
  // places and sorts the rest.
  std::set<std::string> found{current_, loadString(texts::workspaceStandard)};
  std::vector<fs::path> folders = shared_;
  folders.push_back(folder_);
  for (const fs::path& folder : folders) {
    if (!isAnswering(folder)) continue;
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(folder, error)) {
      const std::string name = entry.path().filename().string();
      if (entry.is_directory(error) && isName(name)) found.insert(name);
    }
  }
  return {found.begin(), found.end()};
}

Result WWorkspaceManager::_SetCurrentWorkspace(const std::string& name) {
  if (!isName(name)) {
    return Result::failure(filled(loadString(texts::workspaceNoName), {name}));
  }
  if (name == current_) return {};
  Settings settings = settingsIn(folder_);
  settings.set("", "Current", name);
  // If saving fails, current_ stays and nobody is told, so the program and its settings still
  // agree.
  const Result kept = settings.save();
  if (!kept) return kept;
  current_ = name;
  changed_.tell();
  return kept;
}

fs::path WWorkspaceManager::MakeProfilePath(std::string_view file) const {
  std::error_code none;
  // Asking for a path already makes the folder. A failure here is passed over and shows only when
  // the file is used.
  fs::create_directories(folder_ / current_, none);
  return folder_ / current_ / file;
}

fs::path WWorkspaceManager::find(std::string_view file) const {
  fs::path found = MakeProfilePath(file);
  std::error_code none;
  for (const fs::path& folder : shared_) {
    // Each turn tests the path of the turn before, so the last candidate is returned untested.
    // Folders that do not answer leave the path as it was.
    if (fs::exists(found, none)) break;
    if (isAnswering(folder)) found = folder / current_ / file;
  }
  return found;
}

framework::Workspace WWorkspaceManager::read() const {
  const fs::path file = find(framework::workspaceFile);
  // The second argument is true when the search ended in the user's own folder.
  return framework::loadWorkspace(file, file == MakeProfilePath(framework::workspaceFile));
}

Result WWorkspaceManager::write(const framework::Workspace& workspace) const {
  // Checked first, so that an unusable workspace does not replace the one on disk.
  if (Result usable = workspace.check(); !usable) return usable;
  return framework::keepWorkspace(MakeProfilePath(framework::workspaceFile), workspace);
}
