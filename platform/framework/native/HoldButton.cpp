#include "framework/native/HoldButton.h"

#include <QKeyEvent>
#include <QStyle>
#include <QStyleOptionToolButton>

namespace framework {

namespace {

/// In milliseconds.
constexpr int holdingTime = 300;

}  // namespace

HoldButton::HoldButton() {
  held_.setSingleShot(true);
  held_.setInterval(holdingTime);
  connect(&held_, &QTimer::timeout, this, [this] {
    // The release that still comes must not be a click.
    setDown(false);
    if (onHold) onHold();
  });
}

void HoldButton::initStyleOption(QStyleOptionToolButton* option) const {
  QToolButton::initStyleOption(option);
  option->features |= QStyleOptionToolButton::HasMenu;
}

void HoldButton::mousePressEvent(QMouseEvent* event) {
  QToolButton::mousePressEvent(event);
  if (isDown()) held_.start();
}

void HoldButton::mouseReleaseEvent(QMouseEvent* event) {
  held_.stop();
  QToolButton::mouseReleaseEvent(event);
}

void HoldButton::keyPressEvent(QKeyEvent* event) {
  if (event->key() == Qt::Key_Down) return onHold();
  QToolButton::keyPressEvent(event);
}

}  // namespace framework
