// The menu of the right button in lists whose rows can be dragged with it.
#pragma once

#include <QAbstractItemView>
#include <QContextMenuEvent>
#include <QGuiApplication>
#include <QMouseEvent>
#include <utility>

namespace native {

/// It opens when the button comes up: until then that may drag.
class LateMenu {
 public:
  void hold(QContextMenuEvent& event, const QAbstractItemView& view) {
    const bool isDown = QGuiApplication::mouseButtons().testFlag(Qt::RightButton);
    isDue_ = view.dragEnabled() && isDown && event.reason() == QContextMenuEvent::Mouse;
    event.setAccepted(isDue_);
  }
  void forget() { isDue_ = false; }
  void open(const QMouseEvent& release, QAbstractItemView& view) {
    if (release.button() != Qt::RightButton || !std::exchange(isDue_, false)) return;
    QCoreApplication::postEvent(view.viewport(),
                                new QContextMenuEvent(QContextMenuEvent::Mouse, release.pos(),
                                                      release.globalPosition().toPoint()));
  }

 private:
  bool isDue_ = false;
};

}  // namespace native
