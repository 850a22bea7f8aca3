/*
 * Builds the bars and panels of the main window from the current workspace and keeps their layout
 * in a file of that workspace. Fields, panels and callbacks are registered first; Load then reads
 * the workspace, makes the bars and after them the panels. Whenever the workspace, its keys or the
 * tool flyouts change, the bars are destroyed and made anew by makeBars, and the layout is put
 * back afterwards. Many methods can be called before Load and then do nothing or answer that there
 * is nothing.
 */
#include "framework/WCmnUI_FrameWrkMgr.h"

#include "base/Folders.h"
#include "base/Log.h"
#include "base/Settings.h"
#include "framework/Commands.h"
#include "framework/native/Bars.h"
#include "framework/native/Dockers.h"
#include "windows/MDIArrangement.h"
#include "windows/menus/CMenu.h"
#include "windows/native/Window.h"

using framework::Docker;
using framework::Field;

namespace {

constexpr auto layoutFile = "layout.ini";
constexpr auto layoutKey = "Main window";
constexpr auto layoutName = "Layout";

/// A menu without the commands that are disabled, and without gaps that part nothing.
CMenu whatMakesSense(const std::vector<framework::Item>& items, CWnd& owner) {
  CMenu menu;
  bool needsGap = false;
  const auto beforeEntry = [&] {
    // A gap is only remembered until an entry follows, so one at the end disappears and several
    // become one. exchange forgets it even while the menu is empty, which drops a gap at the
    // start.
    if (std::exchange(needsGap, false) && !menu.items.empty()) menu.AppendSeparator();
  };
  for (const framework::Item& item : items) {
    if (item.isGap()) {
      needsGap = true;
    } else if (item.command == 0) {
      CMenu inner = whatMakesSense(item.items, owner);
      // Skipped before beforeEntry is called, so that a gap still waits for the next entry that is
      // really added.
      if (inner.items.empty()) continue;
      beforeEntry();
      menu.AppendPopup(item.name, std::move(inner));
    } else {
      // A single command has last 0, so max gives the command itself and the loop runs once. With
      // command 100 and last 102 it runs for 100, 101 and 102.
      for (UINT id = item.command; id <= std::max(item.command, item.last); ++id) {
        CCmdUI state(id);
        state.DoUpdate(owner);
        // In a range, an entry without text is a place that nothing fills, such as a toolbar
        // number beyond the last toolbar.
        if (!state.isEnabled() || (item.last > 0 && state.text().empty())) continue;
        beforeEntry();
        menu.AppendMenu(id);
      }
    }
  }
  return menu;
}

Result keepLayout(framework::Dockers& dockers, const std::filesystem::path& file) {
  Settings settings(file);
  // The layout is raw bytes; Base64 makes it text that fits into a settings file.
  settings.set(layoutKey, layoutName, dockers.layout().toBase64().toStdString());
  return settings.save();
}

}  // namespace

WCmnUI_FrameWrkMgr::WCmnUI_FrameWrkMgr(CMDIFrameWnd& frame) : frame_(frame) {}
WCmnUI_FrameWrkMgr::~WCmnUI_FrameWrkMgr() = default;

void WCmnUI_FrameWrkMgr::registerFields(UINT command, std::vector<Field> fields) {
  fields_[command] = std::move(fields);
}

void WCmnUI_FrameWrkMgr::registerDocker(Docker docker) {
  const framework::Command* const command = framework::Commands::all().find(docker.command);
  // The command must already be in the table here, or the panel stays without a caption.
  if (docker.caption.empty() && command) docker.caption = command->caption;
  registeredDockers_.push_back(std::move(docker));
}

void WCmnUI_FrameWrkMgr::addColumn(CWnd& window, int width) {
  framework::addColumn(framework::mainWindowOf(frame_), width, *native::widgetOf(&window));
}

// The span looks into fields_ and is good only until fields are registered for the same command
// again.
std::span<const Field> WCmnUI_FrameWrkMgr::fieldsOf(UINT command) const {
  const auto found = fields_.find(command);
  return found == fields_.end() ? std::span<const Field>() : found->second;
}

void WCmnUI_FrameWrkMgr::focusDrawing() {
  if (bars_) bars_->leaveField();
}

void WCmnUI_FrameWrkMgr::Load() {
  QMainWindow& window = framework::mainWindowOf(frame_);
  if (!workspaces_) {
    // Only without a manager from useWorkspaces, which therefore has to be called before Load.
    workspaces_ = &ownWorkspaces_;
    ownWorkspaces_.Initialize({folders::userData() / "workspaces"});
  }
  // "shown" remembers the layout file of the workspace on screen. When the change is told,
  // MakeProfilePath is asked for the new one, so the old layout has to go to the remembered path
  // first, and only then is the path replaced.
  workspaceChange_ = workspaces_->changed().listen(
      [this, shown = workspaces_->MakeProfilePath(layoutFile)]() mutable {
        // The user finds his panels there when he comes back to it.
        if (const Result kept = keepLayout(*dockers_, shown); !kept) logError(kept.reason());
        shown = workspaces_->MakeProfilePath(layoutFile);
        showWorkspace();
      });
  // makeBars takes bars and keys from workspace_, so it must be read before.
  workspace_ = workspaces_->read();
  makeBars();
  dockers_ = std::make_unique<framework::Dockers>(frame_, window, registeredDockers_);
  setCommandLooks([](UINT id) {
    const framework::Command* command = framework::Commands::all().find(id);
    return command ? CommandLook{command->caption, command->icon, command->keys} : CommandLook();
  });

  // Comes last, as the layout can only be applied to bars and panels that exist.
  restoreLayout();
}

void WCmnUI_FrameWrkMgr::restoreLayout() {
  const std::filesystem::path file = workspaces_->MakeProfilePath(layoutFile);
  // Where he has none he begins with that of others.
  std::error_code none;
  // copy_file doesn't overwrite, so a layout the user already has stays as it is. That case and a
  // missing source both end as an error code that is ignored.
  std::filesystem::copy_file(workspaces_->find(layoutFile), file, none);
  const Settings settings(file);
  const auto layout = settings.text(layoutKey, layoutName);
  // Without a stored layout everything stays where it was made.
  if (layout) dockers_->restore(QByteArray::fromBase64(QByteArray::fromStdString(*layout)));
}

void WCmnUI_FrameWrkMgr::showWorkspace() {
  workspace_ = workspaces_->read();
  makeBars();
  restoreLayout();
}

void WCmnUI_FrameWrkMgr::makeBars() {
  // Asked before the old bars go, because the new status bar must take over whether the user had
  // hidden it. The first time there are no bars and it is shown.
  const bool hadStatusBar = !bars_ || isBarVisible(framework::statusBar);
  // Assigning the new bars alone would make them while the old ones still exist.
  bars_.reset();
  // Must come before accelerators() is asked for, or the frame would go on with the earlier keys.
  framework::Commands::changeKeys(workspace_.keys);
  frame_.setAccelerators(framework::Commands::all().accelerators());
  bars_ = std::make_unique<framework::Bars>(frame_, framework::mainWindowOf(frame_), workspace_,
                                            fields_, describeCommand, hasToolFlyouts_);
  showBar(framework::statusBar, hadStatusBar);
}

void WCmnUI_FrameWrkMgr::setToolFlyouts(bool on) {
  // Before Load only the wish is noted, and makeBars uses it later.
  if (std::exchange(hasToolFlyouts_, on) == on || !bars_) return;
  // Taken while the old bars still stand; restoring it after makeBars keeps everything in its
  // place.
  const QByteArray layout = dockers_->layout();
  makeBars();
  dockers_->restore(layout);
}

// The workspace is written before anything is shown: when writing fails, workspace_ and the bars
// remain as they were and the caller gets the reason.
Result WCmnUI_FrameWrkMgr::setWorkspace(framework::Workspace workspace) {
  // The program may run twice.
  workspace.takeNewOf(workspaces_->read(), workspace_);
  const Result written = workspaces_->write(workspace);
  if (!written) return written;
  const QByteArray layout = dockers_->layout();
  // The former workspace is kept to tell below which toolbars are new.
  const framework::Workspace before = std::exchange(workspace_, std::move(workspace));
  makeBars();
  dockers_->restore(layout);
  // Whoever makes a toolbar wants to see it.
  for (size_t i = 0; i < workspace_.toolbars.size(); ++i) {
    // The same number is used for the workspace's toolbars and for those of bars_, so Bars has to
    // keep them in the same order.
    if (!framework::findItem(before.toolbars, workspace_.toolbars[i].name)) {
      bars_->showNew(*bars_->toolbars()[i]);
    }
  }
  return written;
}

Result WCmnUI_FrameWrkMgr::Save() {
  return keepLayout(*dockers_, workspaces_->MakeProfilePath(layoutFile));
}

void WCmnUI_FrameWrkMgr::refresh() {
  if (!bars_) return;
  // Without a chooser the bars get a property bar with no name.
  bars_->refresh(choosePropertyBar ? choosePropertyBar() : framework::PropertyBar());
  dockers_->refresh();
  returnToTabsIfDue(frame_);
}

void WCmnUI_FrameWrkMgr::paintStatusBar() {
  if (bars_) bars_->paintStatusBar();
}

void WCmnUI_FrameWrkMgr::fitPanels() {
  // The window can be laid out before Load has made the bars or panels, so each is checked by
  // itself.
  if (bars_) bars_->breakRows();
  if (dockers_) dockers_->fitWidth();
}

bool WCmnUI_FrameWrkMgr::isBarVisible(const GUID& id) const {
  const QWidget* bar = bars_ ? bars_->find(id) : nullptr;
  // isHidden tells what was asked of the bar itself. isVisible would also be false while the main
  // window is not shown.
  return bar && !bar->isHidden();
}

void WCmnUI_FrameWrkMgr::showBar(const GUID& id, bool on) {
  QWidget* bar = bars_ ? bars_->find(id) : nullptr;
  if (bar) bar->setVisible(on);
}

std::vector<WCmnUI_FrameWrkMgr::Toolbar> WCmnUI_FrameWrkMgr::toolbars() const {
  std::vector<Toolbar> result;
  if (!bars_) return result;
  for (const QToolBar* bar : bars_->toolbars()) {
    result.push_back({bar->windowTitle().toStdString(), !bar->isHidden()});
  }
  return result;
}

void WCmnUI_FrameWrkMgr::toggleToolbar(size_t place) {
  if (!bars_ || place >= bars_->toolbars().size()) return;
  QToolBar* bar = bars_->toolbars()[place];
  bar->setVisible(bar->isHidden());
}

bool WCmnUI_FrameWrkMgr::showContextMenu(const GUID& menu, PixelPoint at) {
  return showMenu(framework::findItem(workspace_.contextMenus, menu), at, frame_);
}

bool WCmnUI_FrameWrkMgr::showPanelMenu(std::string_view panel, PixelPoint at, CWnd* page) {
  return showMenu(framework::findItem(workspace_.panels, panel), at, page ? *page : frame_);
}

bool WCmnUI_FrameWrkMgr::showMenu(const framework::Item* menu, PixelPoint at, CWnd& owner) {
  if (!menu) return false;
  CMenu offered = whatMakesSense(menu->items, owner);
  // Decided before the common entries are added, so those alone never open a menu.
  if (offered.items.empty()) return false;
  const auto* last = framework::findItem(workspace_.contextMenus, "Everywhere, last");
  // Only for menus that the frame answers; a panel page with commands of its own doesn't get the
  // common entries.
  const CMenu everywhere =
      last && &owner == &frame_ ? whatMakesSense(last->items, frame_) : CMenu();
  if (!everywhere.items.empty()) offered.AppendSeparator();
  offered.items.insert(offered.items.end(), everywhere.items.begin(), everywhere.items.end());
  offered.TrackPopupMenu(owner, at);
  return true;
}

bool WCmnUI_FrameWrkMgr::isDockerVisible(const GUID& docker) const {
  return dockers_ && dockers_->isVisible(docker);
}

bool WCmnUI_FrameWrkMgr::isDockerOpen(const GUID& docker) const {
  return dockers_ && dockers_->isOpen(docker);
}

bool WCmnUI_FrameWrkMgr::showDocker(const GUID& docker, bool on) {
  return dockers_ && dockers_->show(docker, on);
}

bool WCmnUI_FrameWrkMgr::ToggleDocker(const GUID& docker) {
  // Asks for visible and not for open: a panel behind another is brought to the front by the first
  // call and closed by the next.
  const bool isDone = showDocker(docker, !isDockerVisible(docker));
  focusDrawing();
  return isDone;
}

bool WCmnUI_FrameWrkMgr::isDockerFloating(const GUID& docker) const {
  return dockers_ && dockers_->isFloating(docker);
}

void WCmnUI_FrameWrkMgr::floatDocker(const GUID& docker, bool on) {
  if (dockers_) dockers_->setFloating(docker, on);
}

LRESULT WCmnUI_FrameWrkMgr::SendMessageToDocker(const GUID& docker, UINT message, WPARAM wParam,
                                                LPARAM lParam) {
  CWnd* window = dockerWindow(docker);
  return window ? window->SendMessage(message, wParam, lParam) : LRESULT();
}

void WCmnUI_FrameWrkMgr::PostMessageToDocker(const GUID& docker, UINT message, WPARAM wParam,
                                             LPARAM lParam) {
  if (CWnd* window = dockerWindow(docker)) window->PostMessage(message, wParam, lParam);
}

// Command 0 finds nothing, even if a panel was registered with it. The pointer goes into
// registeredDockers_, so registering another panel may make it invalid.
const GUID* WCmnUI_FrameWrkMgr::dockerOfCommand(UINT command) const {
  const auto found = std::ranges::find(registeredDockers_, command, &Docker::command);
  return command == 0 || found == registeredDockers_.end() ? nullptr : &found->id;
}

std::vector<GUID> WCmnUI_FrameWrkMgr::openDockers() const {
  std::vector<GUID> open;
  for (const Docker& each : registeredDockers_) {
    if (dockerWindow(each.id)) open.push_back(each.id);
  }
  return open;
}

CWnd* WCmnUI_FrameWrkMgr::dockerWindow(const GUID& docker) const {
  return dockers_ ? dockers_->window(docker) : nullptr;
}
