/*
 * Moves the keyboard focus through the tool bars and panels around the drawing, and tells which
 * keys belong to the focused control. focusNextArea takes the areas in reading order from areasOf
 * and enters the next at its first control. The key tests read the modifiers and the focus at the
 * time of the call.
 */
#include "framework/native/FocusAreas.h"

#include <QApplication>
#include <QDialog>
#include <QDockWidget>
#include <QMainWindow>
#include <QToolBar>

#include "windows/Keys.h"
#include "windows/native/Focus.h"

namespace framework {

namespace {

// The focus chain is a ring through the whole window, so the walk ends when it is back at the
// area, and controls outside it are passed over.
QWidget* firstControlIn(const QWidget& area) {
  for (QWidget* each = area.nextInFocusChain(); each != &area; each = each->nextInFocusChain()) {
    const bool canTake = each->focusPolicy() & Qt::TabFocus && each->isEnabled();
    if (canTake && each->isVisible() && area.isAncestorOf(each)) return each;
  }
  return nullptr;
}

/// Bars across the window from the top down, then the columns below them from left to right.
QList<QWidget*> areasOf(const QMainWindow& window) {
  QList<QWidget*> areas;
  for (QWidget* each : window.findChildren<QWidget*>()) {
    const bool isArea = qobject_cast<QToolBar*>(each) || qobject_cast<QDockWidget*>(each);
    // Panels behind others are moved out of the window.
    const bool isSeen = each->isWindow() || each->geometry().right() >= 0;
    // A floating panel counts even at a negative x, since its geometry is in screen coordinates.
    if (isArea && isSeen && firstControlIn(*each)) areas.append(each);
  }
  // A horizontal bar at (300, 40) gives (0, 40, 300) and so precedes a column at (0, 70), which
  // gives (1, 0, 70).
  std::ranges::sort(areas, {}, [](const QWidget* each) {
    const QPoint corner = each->mapToGlobal(QPoint());
    const auto* const bar = qobject_cast<const QToolBar*>(each);
    return bar && bar->orientation() == Qt::Horizontal ? std::tuple(0, corner.y(), corner.x())
                                                       : std::tuple(1, corner.x(), corner.y());
  });
  return areas;
}

bool isOneOf(int key, std::initializer_list<int> keys) {
  return std::ranges::find(keys, key) != keys.end();
}

}  // namespace

bool focusNextArea(QMainWindow& window, bool backwards) {
  QList<QWidget*> areas = areasOf(window);
  if (backwards) std::ranges::reverse(areas);
  auto next = std::ranges::find_if(
      areas, [](const QWidget* area) { return area->isAncestorOf(QApplication::focusWidget()); });
  // With the focus in no area, the first is entered, or the last when going backwards. Past the
  // end nothing changes, and false tells the caller so.
  next = next == areas.end() ? areas.begin() : next + 1;
  if (next == areas.end()) return false;
  (*next)->activateWindow();
  // Never null here, as areasOf keeps only areas that have such a control.
  firstControlIn(**next)->setFocus(Qt::TabFocusReason);
  return true;
}

bool isFocusBesideDrawing(const QMainWindow& window) {
  for (const QWidget* each = QApplication::focusWidget(); each; each = each->parentWidget()) {
    if (each == window.centralWidget()) return false;
    if (qobject_cast<const QToolBar*>(each) || qobject_cast<const QDockWidget*>(each)) return true;
  }
  return false;
}

bool isKeyOfFocus(int key) {
  if (isKeyDown(VK_MENU)) return isOneOf(key, {VK_UP, VK_DOWN});
  const bool moves = isOneOf(key, {VK_LEFT, VK_RIGHT, VK_UP, VK_DOWN, VK_HOME, VK_END, VK_PRIOR,
                                   VK_NEXT, VK_DELETE, VK_BACK});
  // Plain letters are not among these keys, so they are not the control's. With Ctrl, only a text
  // field keeps any: Ctrl+C on a focused button gives false.
  if (!isKeyDown(VK_CONTROL))
    return moves || isOneOf(key, {VK_TAB, VK_SPACE, VK_RETURN, VK_ESCAPE});
  if (!native::isTextBeingTyped()) return false;
  // Without anything typed it is the drawing that has something to undo.
  if (key == 'Z') return native::isFieldHalfTyped();
  return moves || isOneOf(key, {'A', 'C', 'V', 'X'});
}

bool isKeyOfDialog(int key) {
  const QWidget* const focus = QApplication::focusWidget();
  if (!focus || !qobject_cast<const QDialog*>(focus->window())) return false;
  const bool isPlain = !isKeyDown(VK_CONTROL) && !isKeyDown(VK_MENU);
  // A dialog keeps plain letters too, but F5 gives false in both tests.
  return (isPlain && (key < VK_F1 || key > VK_F12)) || isKeyOfFocus(key);
}

}  // namespace framework
