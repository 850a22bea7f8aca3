/*
 * Shows a slider inside a menu below a place on the screen and runs a message loop until the menu
 * closes, then answers the last position.
 */
#include "windows/menus/PopUpSlider.h"

#include <QMenu>
#include <QSlider>
#include <QWidgetAction>

#include "windows/MessageLoop.h"
#include "windows/UsersTurn.h"
#include "windows/native/Window.h"

int trackPopUpSlider(CWnd& owner, const PixelRect& below, const SliderRange& range,
                     const std::function<void(int)>& follow) {
  const UsersTurn turn;
  QWidget* const widget = native::widgetOf(&owner);
  if (!widget) return range.position;
  // The owner may end meanwhile, and takes the slider along.
  const QPointer<QMenu> menu(new QMenu(widget));
  auto* const action = new QWidgetAction(menu);
  auto* const slider = new QSlider(Qt::Horizontal);
  slider->setRange(range.lowest, range.highest);
  slider->setValue(range.position);
  slider->setMinimumWidth(std::max(below.width(), 160));
  action->setDefaultWidget(slider);
  menu->addAction(action);
  int position = range.position;
  // Connected after setValue, so `follow` does not hear the starting position.
  QObject::connect(slider, &QSlider::valueChanged, [&](int now) {
    position = now;
    follow(now);
  });
  menu->popup(QPoint(below.left, below.bottom));
  slider->setFocus();
  // If the owner ends during the wait, the QPointer turns null, the loop stops and the delete
  // below does nothing.
  messageLoop::run([&] { return menu && menu->isVisible(); });
  delete menu;
  return position;
}
