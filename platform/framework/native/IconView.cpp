#include "framework/native/IconView.h"

#include <QPainter>

#include "windows/native/ThemeIcon.h"

namespace framework {

namespace {}  // namespace

QIcon iconOf(const Choice& choice) {
  return choice.picture ? QIcon(native::toPixmap(choice.picture)) : native::themeIcon(choice.icon);
}

IconView::IconView(const QIcon& icon) {
  setIcon(icon);
}

void IconView::setIcon(const QIcon& icon) {
  icon_ = icon;
  setFixedSize(icon.isNull() ? QSize(0, 0) : QSize(iconSize, iconSize));
  update();
}

void IconView::paintEvent(QPaintEvent*) {
  QPainter painter(this);
  icon_.paint(&painter, rect());
}

}  // namespace framework
