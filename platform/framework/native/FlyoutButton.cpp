#include "framework/native/FlyoutButton.h"

#include <QMenu>

namespace framework {

FlyoutButton::FlyoutButton(const QList<QAction*>& actions) {
  auto* tools = new QMenu(this);
  tools->addActions(actions);
  setMenu(tools);
  setPopupMode(DelayedPopup);
  if (!actions.isEmpty()) setDefaultAction(actions.first());
  connect(tools, &QMenu::triggered, this, &QToolButton::setDefaultAction);
}

QList<QAction*> FlyoutButton::choices() const {
  return menu()->actions();
}

void FlyoutButton::followActiveTool() {
  for (QAction* each : choices()) {
    if (each->isChecked() && each != defaultAction()) return setDefaultAction(each);
  }
}

}  // namespace framework
