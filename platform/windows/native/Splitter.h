// Two parts with a border that the user can move: side by side where there is room for that, else
// one above the other.
#pragma once

#include <QSplitter>

#include "windows/native/Control.h"

namespace native {

class Splitter : public Control<QSplitter, CWnd> {
 public:
  Splitter(CWnd* object, QWidget* parent) : Control(object, parent) {
    isGroup = true;
    setChildrenCollapsible(false);
    setOrientation(Qt::Vertical);
  }

 protected:
  void resizeEvent(QResizeEvent* event) override {
    constexpr int wide = 420;
    const auto wanted = width() < wide ? Qt::Vertical : Qt::Horizontal;
    if (orientation() != wanted) setOrientation(wanted);
    Control::resizeEvent(event);
  }
};

}  // namespace native
