/*
 * Collects widths while a mouse button is down on the header and reports them on release, so that
 * resizing by code goes unreported.
 */
#include "windows/native/HeaderWidths.h"

#include <QEvent>

namespace native {

HeaderWidths::HeaderWidths(QHeaderView& header, std::function<void(int, int)> changed)
    : QObject(&header), changed_(std::move(changed)) {
  header.viewport()->installEventFilter(this);
  connect(&header, &QHeaderView::sectionResized, this, [this](int column, int, int to) {
    // Later widths replace earlier ones: a drag from 100 over 120 to 140 reports 140 once.
    if (isPressed_) widths_[column] = to;
  });
}

bool HeaderWidths::eventFilter(QObject* watched, QEvent* event) {
  const QEvent::Type type = event->type();
  if (type == QEvent::MouseButtonPress || type == QEvent::MouseButtonDblClick) {
    isPressed_ = true;
  } else if (type == QEvent::MouseButtonRelease) {
    isPressed_ = false;
    for (const auto& [column, width] : std::exchange(widths_, {})) changed_(column, width);
  }
  return QObject::eventFilter(watched, event);
}

}  // namespace native
