#include "windows/dialogs/PopUp.h"

#include <QApplication>
#include <QPointer>
#include <QWidget>
#include <algorithm>

#include "windows/MessageLoop.h"
#include "windows/UsersTurn.h"
#include "windows/dialogs/CDialog.h"
#include "windows/native/Dialog.h"

void trackPopUp(CDialog& page, const PixelRect& below, const std::function<bool()>& isDone) {
  const UsersTurn turn;
  // The owner may end meanwhile, and takes the page along.
  const QPointer widget(dynamic_cast<native::Dialog*>(native::widgetOf(&page)));
  if (!widget) return;
  // One is open already when two quick clicks have waited for a busy program.
  while (QWidget* const open = QApplication::activePopupWidget()) {
    if (!open->close()) break;
  }
  widget->setWindowFlags(Qt::Popup);
  // The click on the button that closes it must not open it again.
  widget->setAttribute(Qt::WA_NoMouseReplay);
  widget->setStyleSheet("QDialog { border: 1px solid palette(dark); }");
  widget->adjustSize();
  const PixelRect room = CWnd::GetWorkArea({below.left, below.top});
  const bool fits = below.bottom + widget->height() <= room.bottom;
  const int left = below.left - (below.width() == 0 ? widget->width() / 2 : 0);
  widget->move(std::max(std::min(left, room.right - widget->width()), room.left),
               fits ? below.bottom : below.top - widget->height());
  widget->show();
  widget->focusFirst();
  messageLoop::run([&] { return widget && widget->isVisible() && !isDone(); });
  if (widget) widget->hide();
}
