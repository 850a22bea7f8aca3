/*
 * Ties a page to the dock widget around it and decides when the page looks at its data anew.
 * Position, allowed areas and title are not stored here: each call climbs the widget parents to
 * the panel and asks or sets it there. Events that the page does not follow at once only set
 * isOutdated_, and the next idle message turns any number of them into one Refresh.
 */
#include "framework/WDrawDockPPage.h"

#include <QDockWidget>
#include <QMainWindow>

#include "windows/native/ThemeIcon.h"
#include "windows/native/Window.h"

namespace {

QDockWidget* panelAround(const CWnd& page) {
  // The loop ends at a dock widget or at null, which makes the static cast right. Null means that
  // no panel is around the page.
  QWidget* each = native::widgetOf(&page);
  while (each && !qobject_cast<QDockWidget*>(each)) each = each->parentWidget();
  return static_cast<QDockWidget*>(each);
}

}  // namespace

WDrawDockPPage::DockPos WDrawDockPPage::GetDockPos() const {
  QDockWidget* const panel = panelAround(*this);
  const auto* const window = panel ? qobject_cast<QMainWindow*>(panel->parentWidget()) : nullptr;
  // Also the answer for a page that stands in no panel or whose panel has no main window.
  if (!window || panel->isFloating()) return DockPos::floating;
  switch (window->dockWidgetArea(panel)) {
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

void WDrawDockPPage::SetDockType(DockType type) {
  const bool isForSides = type == DockType::sides;
  if (QDockWidget* panel = panelAround(*this)) {
    panel->setAllowedAreas(isForSides ? Qt::LeftDockWidgetArea | Qt::RightDockWidgetArea
                                      : Qt::AllDockWidgetAreas);
  }
}

void WDrawDockPPage::SetTabTextString(const std::string& text) {
  if (QDockWidget* panel = panelAround(*this)) panel->setWindowTitle(native::toQt(text));
}

LRESULT WDrawDockPPage::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  if (procedure_) {
    const MSG whole{GetSafeHwnd(), message, wParam, lParam};
    if (const auto answer = procedure_(*this, whole)) return *answer;
  }
  switch (message) {
    case WM_DOCKEREVENT:
      // Out of sight OnDockerEvent is not even called; the event just counts as a change.
      if (IsWindowMinimized() || !OnDockerEvent(wParam.low(), lParam)) isOutdated_ = true;
      return 1;
    case WM_DOCKERRELOAD:
    case WM_DOCKERSETTINGS:
      isOutdated_ = true;
      return 1;
    case WM_DOCKERSIZE:
      if (QDockWidget* panel = panelAround(*this); panel && panel->isFloating()) {
        panel->resize(panel->sizeHint());
      }
      return 0;
    case WM_IDLEUPDATECMDUI:
      // The flag falls before Refresh runs, so a change reported meanwhile leads to another
      // Refresh.
      if (std::exchange(isOutdated_, false)) Refresh();
      UpdateDialogControls();
      break;
  }
  return CDialog::WindowProc(message, wParam, lParam);
}
