// The menus and bars around the drawings, made from a workspace.
#pragma once

#include <QMainWindow>
#include <QMenu>
#include <QToolBar>

#include "framework/Workspace.h"
#include "framework/native/Actions.h"

class QLabel;

namespace framework {

class Bars {
 public:
  Bars(CFrameWnd& frame, QMainWindow& window, const Workspace& workspace);

  /// Brings the commands that can be seen now up to date.
  void refresh();

 private:
  void addMenus(const std::vector<Item>& menus);
  void fill(QMenu& menu, const std::vector<Item>& items);
  QToolBar& addBar(const QString& name, Qt::ToolBarArea area, const std::vector<Item>& items);
  void addStatusBar(const std::vector<Item>& items);

  CFrameWnd& frame_;
  QMainWindow& window_;
  Actions actions_;
  std::vector<QToolBar*> bars_;
  std::vector<std::pair<UINT, QLabel*>> displays_;
};

}  // namespace framework
