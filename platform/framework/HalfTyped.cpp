#include "framework/HalfTyped.h"

#include <QApplication>
#include <QMainWindow>
#include <QPointer>

#include "framework/WCmnUI_MDIFrameWnd.h"
#include "framework/native/FocusAreas.h"
#include "windows/native/Window.h"

std::function<void()> framework::halfTyped(WCmnUI_MDIFrameWnd& frame) {
  const auto& window = dynamic_cast<QMainWindow&>(*native::widgetOf(&frame));
  if (!isFocusBesideDrawing(window) || !isFieldHalfTyped()) return {};
  return [&frame, field = QPointer(QApplication::focusWidget())] {
    if (field && field == QApplication::focusWidget() && isFieldHalfTyped()) frame.focusDrawing();
  };
}
