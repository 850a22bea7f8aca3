/*
 * Keeps two places for a window in an MDI area: the last geometry seen while it was normal and
 * visible, and one asked for while it was maximised or minimised, which is applied once it is
 * normal again.
 */
#include "windows/native/DocumentWindow.h"

#include <utility>

namespace native {

QRect DocumentWindow::normalPlace() const {
  if (isNormal() || (!wanted_ && place_.isEmpty())) return geometry();
  // A place still waiting to be applied goes before the remembered one.
  return wanted_.value_or(place_);
}

void DocumentWindow::setNormalPlace(const QRect& place) {
  if (isNormal())
    setGeometry(place);
  else
    wanted_ = place;
}

void DocumentWindow::changeEvent(QEvent* event) {
  // One change may bring others with it, before the window has its old place again.
  ++changes_;
  QMdiSubWindow::changeEvent(event);
  --changes_;
  // A nested change still counts above 0 here, so only the outermost applies the place.
  if (event->type() != QEvent::WindowStateChange || changes_ > 0 || !isNormal()) return;
  if (const auto wanted = std::exchange(wanted_, {})) setGeometry(*wanted);
}

void DocumentWindow::moveEvent(QMoveEvent* event) {
  QMdiSubWindow::moveEvent(event);
  notePlace();
}
void DocumentWindow::resizeEvent(QResizeEvent* event) {
  QMdiSubWindow::resizeEvent(event);
  notePlace();
}
void DocumentWindow::notePlace() {
  if (isNormal() && isVisible()) place_ = geometry();
}

}  // namespace native
