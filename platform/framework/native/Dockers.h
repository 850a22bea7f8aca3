// The panels of a main window and their places.
#pragma once

#include <QElapsedTimer>
#include <QMainWindow>
#include <memory>

#include "framework/Docker.h"

namespace framework {

class Dockers {
 public:
  /// All panels have their place from the start, but only those that are seen have a content.
  Dockers(CWnd& frame, QMainWindow& window, const std::vector<Docker>& dockers);
  ~Dockers();

  /// Whether the user can see it: not when it is closed or behind another.
  bool isVisible(const GUID& id) const;
  /// Behind others too.
  bool isOpen(const GUID& id) const;
  bool show(const GUID& id, bool on);
  bool isFloating(const GUID& id) const;
  void setFloating(const GUID& id, bool on);
  /// The window that the program made; null while the panel is closed.
  CWnd* window(const GUID& id) const;

  void refresh();
  /// Narrow windows have no room for panels: they go, and come back with the room.
  void fitWidth();

  /// Where everything stands, with the panels that are only away for want of room.
  QByteArray layout();
  void restore(const QByteArray& layout);

 private:
  class Panel;

  Panel* find(const GUID& id) const;
  void arrange();
  /// Null for a tab that is no panel's.
  Panel* panelOfTab(const QString& name) const;
  /// Where there is no room for all names, only the panel in front keeps its own.
  void fitNames(QTabBar& tabs) const;
  void showMenuOf(const QString& name, QPoint at);
  /// Between the two stacks, as long as the user has not parted it himself.
  void shareHeight();
  /// The window gets its size only after the layout: until then that is laid out anew.
  void restoreInSize();
  void adjustTitles();

  QMainWindow& window_;
  std::vector<std::unique_ptr<Panel>> panels_;
  std::vector<Panel*> awayForRoom_;
  int fittedWidth_ = 0;
  /// Whether the user's own widths hold.
  bool wasRestored_ = false;
  QByteArray restored_;
  QSize restoredFor_;
  QElapsedTimer sinceShown_;
};

}  // namespace framework
