#include "framework/WDrawDockPPage.h"

#include <QDockWidget>
#include <QMainWindow>

#include "windows/native/Window.h"

namespace {

const QDockWidget* panelAround(const CWnd& page) {
  const QWidget* each = native::widgetOf(&page);
  while (each && !qobject_cast<const QDockWidget*>(each)) each = each->parentWidget();
  return static_cast<const QDockWidget*>(each);
}

}  // namespace

WDrawDockPPage::DockPos WDrawDockPPage::GetDockPos() const {
  const QDockWidget* const panel = panelAround(*this);
  const auto* const window = panel ? qobject_cast<QMainWindow*>(panel->parentWidget()) : nullptr;
  if (!window || panel->isFloating()) return DockPos::floating;
  switch (window->dockWidgetArea(const_cast<QDockWidget*>(panel))) {
    case Qt::TopDockWidgetArea:
      return DockPos::top;
    case Qt::BottomDockWidgetArea:
      return DockPos::bottom;
    case Qt::LeftDockWidgetArea:
      return DockPos::left;
    default:
      return DockPos::right;
  }
}

LRESULT WDrawDockPPage::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  const MSG whole{GetSafeHwnd(), message, wParam, lParam};
  if (procedure_) {
    if (const auto answer = procedure_(*this, whole)) return *answer;
  }
  return runPlugIns(*this, whole, [&] { return handle(message, wParam, lParam); });
}

LRESULT WDrawDockPPage::handle(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_DOCKEREVENT:
      if (!IsWindowVisible() || !OnDockerEvent(wParam.low(), lParam)) isOutdated_ = true;
      return 1;
    case WM_DOCKERSETTINGS:
      isOutdated_ = true;
      return 1;
    case WM_IDLEUPDATECMDUI:
      if (std::exchange(isOutdated_, false)) Refresh();
      UpdateDialogControls();
      break;
  }
  return CDialog::WindowProc(message, wParam, lParam);
}
