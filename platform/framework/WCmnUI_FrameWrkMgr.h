// The menus, bars and panels of the main window, as the program sees them. It says what there is
// before the window is made; from then on it shows, hides and finds.
#pragma once

#include <map>
#include <memory>
#include <span>
#include <unordered_map>

#include "framework/Docker.h"
#include "framework/Fields.h"
#include "framework/WWorkspaceManager.h"
#include "windows/CFrameWnd.h"

namespace framework {

class Bars;
class Dockers;

constexpr GUID toolbox = "7c905e2a-cb64-4ba1-aff0-c306f392680c"_guid;
constexpr GUID propertyBar = "74e03d83-404c-49f5-824a-fe0fd02ab29a"_guid;
constexpr GUID statusBar = "0a6f4a37-3c5e-4d0b-8b52-6f1d9c7e2a41"_guid;

/// The property bar for what the user works on.
struct PropertyBar {
  /// As in the workspace.
  std::string name;
  /// Stands at its start: "Group".
  Choice kind;
};

}  // namespace framework

class WCmnUI_FrameWrkMgr {
 public:
  explicit WCmnUI_FrameWrkMgr(CMDIFrameWnd& frame);
  ~WCmnUI_FrameWrkMgr();

  // Before the window is made.
  /// What bars show for a command, instead of a button.
  void registerFields(UINT command, std::vector<framework::Field> fields);
  void registerDocker(framework::Docker docker);
  /// Where the workspaces are kept, when the program has its own manager for them.
  void useWorkspaces(WWorkspaceManager& workspaces) { workspaces_ = &workspaces; }
  /// Asked whenever the bars are brought up to date.
  std::function<framework::PropertyBar()> choosePropertyBar;
  /// The sentence for the status bar about an entry of a list, which no table knows.
  std::function<std::string(UINT command)> describeCommand;

  /// Shows what a change would give, in the place of the last one that was shown; null ends it.
  /// For values that the user holds and moves.
  std::function<void(const std::function<void()>& change)> tryOut;

  /// Empty for a command that bars show as a button.
  std::span<const framework::Field> fieldsOf(UINT command) const;

  /// Makes everything from the user's workspace, and puts it where the user last left it.
  void Load();
  /// Keeps where everything stands.
  Result Save();
  /// Brings what can be seen up to date.
  void refresh();
  /// The status bar alone, and at once: also in the middle of a command.
  void paintStatusBar();
  /// After the window has got another size.
  void fitPanels();

  // Bars go by the identifiers in the workspace.
  bool isBarVisible(const GUID& bar) const;
  void showBar(const GUID& bar, bool on);
  /// Puts a narrow window, such as a colour palette, at the right edge for as long as it lives.
  void addColumn(CWnd& window, int width);
  /// Gives the keyboard to the drawing. What was being typed in a bar is taken.
  void focusDrawing();
  struct Toolbar {
    std::string name;
    bool isVisible;
  };
  std::vector<Toolbar> toolbars() const;
  void toggleToolbar(size_t place);
  /// Returns when the user has chosen or closed it. False for a menu that has nothing to offer.
  bool showContextMenu(const GUID& menu, PixelPoint at);
  /// The same for the menu of a panel, by its name in the workspace. `page` has commands of its
  /// own.
  bool showPanelMenu(std::string_view panel, PixelPoint at, CWnd* page = nullptr);

  /// What stands where. A change is kept for the next start.
  /// Without them every tool of the toolbox has a button of its own.
  void setToolFlyouts(bool on);

  const framework::Workspace& workspace() const { return workspace_; }
  Result setWorkspace(framework::Workspace workspace);

  /// Whether the user can see the panel: not one that is closed or behind another.
  bool isDockerVisible(const GUID& docker) const;
  /// Behind others too.
  bool isDockerOpen(const GUID& docker) const;
  bool showDocker(const GUID& docker, bool on);
  /// False when there is no such panel, or its window cannot be made.
  bool ToggleDocker(const GUID& docker);
  bool isDockerFloating(const GUID& docker) const;
  /// A panel that docks again returns to its last place.
  void floatDocker(const GUID& docker, bool on);
  /// A panel that is closed gets nothing, and answers 0.
  LRESULT SendMessageToDocker(const GUID& docker, UINT message, WPARAM wParam = {},
                              LPARAM lParam = {});
  void PostMessageToDocker(const GUID& docker, UINT message, WPARAM wParam = {},
                           LPARAM lParam = {});
  /// Null while it is closed.
  CWnd* dockerWindow(const GUID& docker) const;
  /// Null for a command that is not a panel's.
  const GUID* dockerOfCommand(UINT command) const;
  /// Those that have a window, behind others too.
  std::vector<GUID> openDockers() const;

 private:
  void makeBars();
  void showWorkspace();
  void restoreLayout();
  bool showMenu(const framework::Item* menu, PixelPoint at, CWnd& owner);

  CMDIFrameWnd& frame_;
  WWorkspaceManager ownWorkspaces_;
  WWorkspaceManager* workspaces_ = nullptr;
  Subscription workspaceChange_;
  framework::Workspace workspace_;
  bool hasToolFlyouts_ = true;
  std::unordered_map<UINT, std::vector<framework::Field>> fields_;
  std::vector<framework::Docker> registeredDockers_;
  std::unique_ptr<framework::Bars> bars_;
  std::unique_ptr<framework::Dockers> dockers_;
};
