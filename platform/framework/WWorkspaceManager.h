// The user's workspaces: what menus and bars hold, and where bars and panels stand. Each has a name
// and a folder; one of them is in use.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "base/Event.h"
#include "framework/Workspace.h"

struct WSM_INIT {
  /// Where the user's workspaces lie.
  std::filesystem::path userFolder;
  /// Puts the one in use back to how it was delivered. The user's changes are kept beside it.
  bool factoryReset = false;
  /// Workspaces that the user begins with, where he has none of that name: of a network that many
  /// share, and of the installation. Nothing is ever written there.
  std::filesystem::path networkFolder = {};
  std::filesystem::path bootFolder = {};
};

class WWorkspaceManager {
 public:
  virtual ~WWorkspaceManager() = default;

  void Initialize(const WSM_INIT& init);

  std::vector<std::string> names() const;
  const std::string& _GetCurrentWorkspaceName() const { return current_; }
  /// A name that is new makes a workspace as delivered.
  Result _SetCurrentWorkspace(const std::string& name);
  /// Tells the main window, which shows the other workspace.
  Event<>& changed() { return changed_; }

  /// A file of the workspace in use.
  std::filesystem::path MakeProfilePath(std::string_view file) const;
  /// The same, or else the one of others with which the user begins. It may not be there.
  std::filesystem::path find(std::string_view file) const;

  /// What menus and bars hold: by the user, or else as delivered.
  framework::Workspace read() const;
  Result write(const framework::Workspace& workspace) const;

 private:
  /// Of workspaces that others have made, the first that counts.
  std::vector<std::filesystem::path> shared_;
  std::filesystem::path folder_;
  std::string current_;
  Event<> changed_;
};
