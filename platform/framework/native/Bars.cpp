#include "framework/native/Bars.h"

#include <QLabel>
#include <QLayout>
#include <QMenuBar>
#include <QStatusBar>

#include "framework/native/FlyoutButton.h"
#include "windows/native/Window.h"

namespace framework {

namespace {

constexpr int menuHeight = 24;
constexpr int barSize = 32;
constexpr int toolboxWidth = 36;
constexpr int buttonSize = 28;
constexpr int iconSize = 16;
constexpr int statusHeight = 24;

}  // namespace

Bars::Bars(CFrameWnd& frame, QMainWindow& window, const Workspace& workspace)
    : frame_(frame), window_(window), actions_(frame) {
  window.setIconSize({iconSize, iconSize});
  window.setContextMenuPolicy(Qt::NoContextMenu);
  addMenus(workspace.menus);
  if (const Item* standard = findItem(workspace.toolbars, "Standard")) {
    addBar(native::toQt(standard->name), Qt::TopToolBarArea, standard->items)
        .setFixedHeight(barSize);
  }
  addBar("Toolbox", Qt::LeftToolBarArea, workspace.toolbox).setFixedWidth(toolboxWidth);
  addStatusBar(workspace.statusBar);
}

void Bars::addMenus(const std::vector<Item>& menus) {
  window_.menuBar()->setFixedHeight(menuHeight);
  for (const Item& each : menus) {
    fill(*window_.menuBar()->addMenu(native::toQt(each.name)), each.items);
  }
}

void Bars::fill(QMenu& menu, const std::vector<Item>& items) {
  for (const Item& item : items) {
    if (item.isGap()) {
      menu.addSeparator();
    } else if (item.command == 0) {
      fill(*menu.addMenu(native::toQt(item.name)), item.items);
    } else {
      for (UINT id = item.command; id <= std::max(item.command, item.last); ++id) {
        menu.addAction(&actions_.of(id));
      }
    }
  }
  QObject::connect(&menu, &QMenu::aboutToShow, &menu, [this, &menu] {
    for (QAction* action : menu.actions()) actions_.refresh(*action);
  });
}

QToolBar& Bars::addBar(const QString& name, Qt::ToolBarArea area, const std::vector<Item>& items) {
  auto* bar = new QToolBar(name);
  bar->setObjectName(name);
  bar->setMovable(false);
  window_.addToolBar(area, bar);
  for (const Item& item : items) {
    if (item.isGap()) {
      bar->addSeparator();
      continue;
    }
    if (item.items.empty()) {
      QAction& action = actions_.of(item.command);
      if (action.icon().isNull()) continue;
      bar->addAction(&action);
      bar->widgetForAction(&action)->setFixedSize(buttonSize, buttonSize);
      continue;
    }
    QList<QAction*> choices;
    for (const Item& each : item.items) choices.append(&actions_.of(each.command));
    auto* flyout = new FlyoutButton(choices);
    flyout->setFixedSize(buttonSize, buttonSize);
    bar->addWidget(flyout);
  }
  // Margins of the style sheet alone leave bars too high.
  bar->layout()->setContentsMargins(4, area == Qt::LeftToolBarArea ? 4 : 2, 4, 2);
  bar->layout()->setSpacing(0);
  bars_.push_back(bar);
  return *bar;
}

void Bars::addStatusBar(const std::vector<Item>& items) {
  QStatusBar* bar = window_.statusBar();
  bar->setFixedHeight(statusHeight);
  bar->setSizeGripEnabled(false);
  for (const Item& item : items) {
    if (item.command == 0) continue;
    auto* display = new QLabel;
    display->setMargin(4);
    bar->addWidget(display, displays_.empty() ? 1 : 0);
    displays_.emplace_back(item.command, display);
  }
}

void Bars::refresh() {
  for (const QToolBar* bar : bars_) {
    if (!bar->isVisible()) continue;
    for (QAction* action : bar->actions()) {
      actions_.refresh(*action);
      auto* flyout = dynamic_cast<FlyoutButton*>(bar->widgetForAction(action));
      if (!flyout) continue;
      for (QAction* choice : flyout->choices()) actions_.refresh(*choice);
      flyout->followActiveTool();
    }
  }
  for (const auto& [command, display] : displays_) {
    CCmdUI state(command);
    state.DoUpdate(frame_, false);
    const QString text = native::toQt(state.text());
    if (text != display->text()) display->setText(text);
  }
}

}  // namespace framework
