/*
 * Remembers the field in which a value is half typed, and answers a function that takes the value
 * by moving the keyboard to the drawing.
 */
#include "framework/HalfTyped.h"

#include <QApplication>
#include <QMainWindow>
#include <QPointer>

#include "framework/WCmnUI_MDIFrameWnd.h"
#include "framework/native/FocusAreas.h"
#include "windows/native/Focus.h"
#include "windows/native/Window.h"

std::function<void(bool)> framework::halfTyped(WCmnUI_MDIFrameWnd& frame) {
  const auto& window = dynamic_cast<QMainWindow&>(*native::widgetOf(&frame));
  if (!isFocusBesideDrawing(window) || !native::isFieldHalfTyped()) return {};
  return [&frame, field = QPointer(QApplication::focusWidget())](bool staysInField) {
    if (!field || field != QApplication::focusWidget() || !native::isFieldHalfTyped()) return;
    frame.focusDrawing();
    // Checked again, because the field may have been destroyed when it lost the keyboard.
    if (staysInField && field) field->setFocus(Qt::OtherFocusReason);
  };
}
