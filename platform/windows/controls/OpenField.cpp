/*
 * Tells whether the focused widget lies inside the control's widget without being that widget
 * itself.
 */
#include "windows/controls/OpenField.h"

#include <QApplication>

#include "windows/native/Window.h"

bool hasOpenField(const CWnd& list) {
  const QWidget* const focus = QApplication::focusWidget();
  const QWidget* const widget = native::widgetOf(&list);
  return focus && widget && focus != widget && widget->isAncestorOf(focus);
}
