/*
 * Climbs from the widget to its top-level window and asks that for its number; winId() makes Qt
 * create the native window if there is none yet.
 */
#include "windows/ScreenNumber.h"

#include "windows/native/Window.h"

std::uint64_t screenNumberOf(const CWnd& window) {
  const QWidget* const widget = native::widgetOf(&window);
  return widget ? widget->window()->winId() : 0;
}
