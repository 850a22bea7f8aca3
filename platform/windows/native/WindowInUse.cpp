/*
 * Asks Qt for the active modal dialog first, then for a main window.
 */
#include "windows/native/WindowInUse.h"

#include <QApplication>
#include <QMainWindow>

QWidget* native::windowInUse() {
  QWidget* const dialog = QApplication::activeModalWidget();
  return dialog ? dialog : qobject_cast<QMainWindow*>(QApplication::activeWindow());
}
