#include "framework/WCmnUI_FrameWrkMgr.h"

#include "base/Folders.h"
#include "base/Settings.h"
#include "framework/WorkspaceFile.h"
#include "framework/native/Bars.h"
#include "framework/native/Dockers.h"
#include "windows/native/Window.h"

using framework::Docker;
using framework::Field;

namespace {

constexpr auto layoutKey = "Main window";
constexpr auto layoutName = "Layout";

/// Qt refuses a layout that comes from windows with other bars.
constexpr int layoutVersion = 1;

Settings workspaceSettings() {
  return Settings(folders::settings() / "workspace.ini");
}

QMainWindow& mainWindowOf(const CWnd& frame) {
  return dynamic_cast<QMainWindow&>(*native::widgetOf(&frame));
}

}  // namespace

WCmnUI_FrameWrkMgr::WCmnUI_FrameWrkMgr(CMDIFrameWnd& frame) : frame_(frame) {}
WCmnUI_FrameWrkMgr::~WCmnUI_FrameWrkMgr() = default;

void WCmnUI_FrameWrkMgr::registerCommandIds(std::span<const ItemCommand> rows) {
  for (const auto& [item, command] : rows) commands_.emplace(item, command);
}

void WCmnUI_FrameWrkMgr::registerFields(UINT command, std::vector<Field> fields) {
  fields_[command] = std::move(fields);
}

void WCmnUI_FrameWrkMgr::registerDocker(Docker docker) {
  registeredDockers_.push_back(std::move(docker));
}

void WCmnUI_FrameWrkMgr::registerColumn(int width, std::function<CWnd*(CWnd&)> make) {
  columns_.push_back({width, std::move(make)});
}

UINT WCmnUI_FrameWrkMgr::commandOf(const GUID& item) const {
  const auto found = commands_.find(item);
  return found == commands_.end() ? 0 : found->second;
}

void WCmnUI_FrameWrkMgr::Load() {
  QMainWindow& window = mainWindowOf(frame_);
  bars_ = std::make_unique<framework::Bars>(
      frame_, window, framework::loadWorkspace(folders::settings() / "workspace.txt"), fields_);
  for (const auto& [width, make] : columns_) {
    if (const CWnd* content = make(frame_)) bars_->addColumn(width, *native::widgetOf(content));
  }
  dockers_ = std::make_unique<framework::Dockers>(frame_, window, registeredDockers_);
  frame_.setAccelerators(framework::Commands::all().accelerators());

  const auto layout = workspaceSettings().text(layoutKey, layoutName);
  if (layout) {
    window.restoreState(QByteArray::fromBase64(QByteArray::fromStdString(*layout)), layoutVersion);
  }
}

Result WCmnUI_FrameWrkMgr::Save() {
  Settings settings = workspaceSettings();
  settings.set(layoutKey, layoutName,
               mainWindowOf(frame_).saveState(layoutVersion).toBase64().toStdString());
  return settings.save();
}

void WCmnUI_FrameWrkMgr::refresh() {
  if (!bars_) return;
  bars_->refresh(choosePropertyBar ? choosePropertyBar() : framework::PropertyBar());
  dockers_->refresh();
}

bool WCmnUI_FrameWrkMgr::isBarVisible(const GUID& id) const {
  const QToolBar* bar = bars_ ? bars_->find(id) : nullptr;
  return bar && !bar->isHidden();
}

void WCmnUI_FrameWrkMgr::showBar(const GUID& id, bool on) {
  QToolBar* bar = bars_ ? bars_->find(id) : nullptr;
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
  return bars_ && bars_->showContextMenu(menu, native::toQt(at));
}

bool WCmnUI_FrameWrkMgr::isDockerVisible(const GUID& docker) const {
  return dockers_ && dockers_->isVisible(docker);
}

bool WCmnUI_FrameWrkMgr::showDocker(const GUID& docker, bool on) {
  return dockers_ && dockers_->show(docker, on);
}

CWnd* WCmnUI_FrameWrkMgr::dockerWindow(const GUID& docker) const {
  return dockers_ ? dockers_->window(docker) : nullptr;
}
