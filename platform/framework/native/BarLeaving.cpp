#include "framework/native/BarLeaving.h"

#include <QApplication>
#include <QDockWidget>
#include <QKeyEvent>
#include <QToolBar>

namespace framework {

namespace {

/// Or the panel. An open list belongs to the bar of its box.
const QWidget* barOf(const QWidget* widget) {
  const auto isBar = [](const QWidget* each) {
    return qobject_cast<const QToolBar*>(each) || qobject_cast<const QDockWidget*>(each);
  };
  while (widget && !isBar(widget)) widget = widget->parentWidget();
  return widget;
}

}  // namespace

BarLeaving::BarLeaving(QWidget& field, std::function<void(bool)> left)
    : field_(field), left_(std::move(left)) {}

void BarLeaving::watch() {
  if (!watching_) {
    qApp->installEventFilter(this);
    watching_ = connect(qApp, &QApplication::focusChanged, this,
                        [this](QWidget*, QWidget* now) { follow(now); });
  }
  // What was typed is taken when the focus has gone already.
  follow(QApplication::focusWidget());
}

void BarLeaving::follow(const QWidget* focus) {
  if (focus && barOf(focus) != barOf(&field_)) tell(true);
}

bool BarLeaving::eventFilter(QObject*, QEvent* event) {
  if (event->type() == QEvent::KeyPress && !QApplication::activePopupWidget() &&
      static_cast<QKeyEvent*>(event)->key() == Qt::Key_Escape) {
    tell(false);
  }
  return false;
}

void BarLeaving::tell(bool isTaken) {
  qApp->removeEventFilter(this);
  disconnect(std::exchange(watching_, {}));
  left_(isTaken);
}

}  // namespace framework
