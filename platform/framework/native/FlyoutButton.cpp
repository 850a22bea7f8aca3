#include "framework/native/FlyoutButton.h"

#include <QCoreApplication>
#include <QMouseEvent>
#include <QStatusTipEvent>
#include <QToolBar>

namespace framework {

namespace {

/// The size of the corner in which a click opens the list at once.
constexpr int corner = 9;

}  // namespace

FlyoutButton::FlyoutButton(const QList<QAction*>& actions) : last_(actions.value(0)) {
  menu_.addActions(actions);
  stand(last_);
  onHold = [this] { open(); };
  connect(&menu_, &QMenu::triggered, this, [this](QAction* chosen) { stand(last_ = chosen); });
  // The list has no window to tell, and the button isn't told that the pointer has left it for one.
  const auto tell = [this](const QString& tip) {
    QStatusTipEvent event(tip);
    QCoreApplication::sendEvent(this, &event);
  };
  connect(&menu_, &QMenu::hovered, this, [tell](QAction* each) { tell(each->statusTip()); });
  connect(&menu_, &QMenu::aboutToHide, this, [tell] { tell({}); });
}

void FlyoutButton::stand(QAction* action) {
  QAction* const before = defaultAction();
  if (action == before) return;
  setDefaultAction(action);
  // A button with several actions makes a menu of its own from them.
  removeAction(before);
}

void FlyoutButton::prefer(QAction& choice) {
  if (choices().contains(&choice)) last_ = &choice;
}

void FlyoutButton::followActiveTool() {
  const QList<QAction*> all = choices();
  const auto active = std::ranges::find_if(all, &QAction::isChecked);
  if (active != all.end() && !last_->isChecked()) last_ = *active;
  const auto usable = std::ranges::find_if(
      all, [](const QAction* each) { return each->isEnabled() && !each->isSeparator(); });
  stand(last_->isEnabled() || usable == all.end() ? last_ : *usable);
}

bool FlyoutButton::standsUpright() const {
  const auto* bar = qobject_cast<QToolBar*>(parentWidget());
  return bar && bar->orientation() == Qt::Vertical;
}

void FlyoutButton::open() {
  menu_.popup(mapToGlobal(standsUpright() ? QPoint(width(), 0) : QPoint(0, height())));
  if (hasFocus()) menu_.setActiveAction(defaultAction());
}

void FlyoutButton::mousePressEvent(QMouseEvent* event) {
  const QPoint fromCorner = rect().bottomRight() - event->pos();
  if (event->button() == Qt::LeftButton && fromCorner.x() < corner && fromCorner.y() < corner) {
    return open();
  }
  HoldButton::mousePressEvent(event);
}

void FlyoutButton::keyPressEvent(QKeyEvent* event) {
  if (event->key() == (standsUpright() ? Qt::Key_Right : Qt::Key_Down)) return open();
  QToolButton::keyPressEvent(event);
}

void FlyoutButton::contextMenuEvent(QContextMenuEvent*) {
  open();
}

}  // namespace framework
