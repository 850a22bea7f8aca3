/*
 * Lays out the document windows of a frame as tabs, tiles or a cascade, by driving the QMdiArea
 * directly below the frame's widget. Tiles and cascade first line up the minimised windows at the
 * bottom, then use the room left above them. Nothing is stored here: questions about tabs and
 * minimised windows read Qt's own state.
 */
#include "windows/MDIArrangement.h"

#include <QMdiArea>
#include <QMdiSubWindow>
#include <QTabBar>

#include "windows/native/Window.h"

namespace {

constexpr int cascadeStep = 28;

QMdiArea& areaOf(const CMDIFrameWnd& frame) {
  return *native::widgetOf(&frame)->findChild<QMdiArea*>({}, Qt::FindDirectChildrenOnly);
}

/// Null while the windows are no tabs. Qt makes them anew each time.
QTabBar* tabsOf(const QMdiArea& area) {
  return area.findChild<QTabBar*>({}, Qt::FindDirectChildrenOnly);
}

QList<QMdiSubWindow*> windowsOf(const QMdiArea& area, bool minimised) {
  QList<QMdiSubWindow*> windows = area.subWindowList();
  windows.removeIf([=](const QMdiSubWindow* each) { return each->isMinimized() != minimised; });
  return windows;
}

/// Answers what is left above them.
QRect lineUpMinimised(QMdiArea& area) {
  QRect room = area.viewport()->rect();
  int x = room.width();
  for (QMdiSubWindow* window : windowsOf(area, true)) {
    if (x + window->width() > room.width()) {
      x = 0;
      room.setBottom(room.bottom() - window->height());
    }
    // A QRect's bottom is its last row of pixels: in a height of 600, a window 30 high takes it
    // from 599 to 569 and goes to 570.
    window->move(x, room.bottom() + 1);
    x += window->width();
  }
  return room;
}

QRect placeOf(int number, int count, QSize room, MDIArrangement how) {
  const auto share = [=](int length, int part) { return length * part / count; };
  if (how == MDIArrangement::sideBySide) {
    const int left = share(room.width(), number);
    // The difference of two shares loses no pixel to rounding: 1000 among 3 gives widths of 333,
    // 333 and 334.
    return {left, 0, share(room.width(), number + 1) - left, room.height()};
  }
  if (how == MDIArrangement::aboveEachOther) {
    const int top = share(room.height(), number);
    return {0, top, room.width(), share(room.height(), number + 1) - top};
  }
  const int steps = std::max(1, room.height() / 3 / cascadeStep);
  const int inset = number % steps * cascadeStep;
  const int all = std::min(count, steps) * cascadeStep;
  // A room 600 high has 7 steps, so the eighth window starts at the corner again. Ten windows are
  // each 196 smaller than the room, and the largest inset of 168 keeps them inside it.
  return {inset, inset, room.width() - all, room.height() - all};
}

}  // namespace

void arrangeMDIChildren(CMDIFrameWnd& frame, MDIArrangement how) {
  QMdiArea& area = areaOf(frame);
  // Showing and raising windows can change which one is active, so it is remembered here and
  // restored at the end.
  QMdiSubWindow* const active = area.currentSubWindow();
  if (how == MDIArrangement::tabs) {
    for (QMdiSubWindow* window : windowsOf(area, true)) window->showNormal();
    area.setViewMode(QMdiArea::TabbedView);
    // The bar exists only after the change of view, and is a new one each time, so this must be
    // set again.
    tabsOf(area)->setExpanding(false);
  } else if (how == MDIArrangement::minimised) {
    lineUpMinimised(area);
  } else {
    area.setViewMode(QMdiArea::SubWindowView);
    const QSize room = lineUpMinimised(area).size();
    const QList<QMdiSubWindow*> windows = windowsOf(area, false);
    for (int i = 0; i < windows.size(); ++i) {
      windows[i]->showNormal();
      windows[i]->setGeometry(placeOf(i, int(windows.size()), room, how));
      windows[i]->raise();
    }
  }
  area.setActiveSubWindow(active);
}

void openMDITabAt(const CMDIFrameWnd& frame, PixelPoint at) {
  QTabBar* const tabs = tabsOf(areaOf(frame));
  if (!tabs || !tabs->isVisible()) return;
  const int tab = tabs->tabAt(tabs->mapFrom(native::widgetOf(&frame), native::toQt(at)));
  if (tab >= 0) tabs->setCurrentIndex(tab);
}

bool areMDIChildrenTabs(const CMDIFrameWnd& frame) {
  return areaOf(frame).viewMode() == QMdiArea::TabbedView;
}

PixelRect GetMDIClientRect(const CMDIFrameWnd& frame) {
  const QSize size = areaOf(frame).viewport()->size();
  return {0, 0, size.width(), size.height()};
}

bool HasMDIChildWithIconicState(const CMDIFrameWnd& frame, bool iconic) {
  return !windowsOf(areaOf(frame), iconic).isEmpty();
}

void returnToTabsIfDue(CMDIFrameWnd& frame) {
  if (areMDIChildrenTabs(frame)) return;
  const QList<QMdiSubWindow*> windows = areaOf(frame).subWindowList();
  if (windows.size() < 2 || std::ranges::any_of(windows, &QWidget::isMaximized)) {
    arrangeMDIChildren(frame, MDIArrangement::tabs);
  }
}
