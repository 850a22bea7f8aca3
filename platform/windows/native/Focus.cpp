#include "windows/native/Focus.h"

#include <QApplication>
#include <QWidget>

bool native::isTextBeingTyped() {
  const QWidget* focus = QApplication::focusWidget();
  return focus && focus->testAttribute(Qt::WA_InputMethodEnabled);
}
