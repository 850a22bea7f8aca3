// A widget that comes onto a bar and goes again many times. Qt's own action would take it from its
// parent each time, and work out the look of all that is in it anew.
#pragma once

#include <QPointer>
#include <QWidgetAction>

namespace framework {

class WidgetOnBar : public QWidgetAction {
 public:
  /// Owns the widget.
  WidgetOnBar(QWidget& widget, QObject* parent) : QWidgetAction(parent), widget_(&widget) {}
  ~WidgetOnBar() override { delete widget_; }

 protected:
  QWidget* createWidget(QWidget* bar) override {
    if (widget_ && widget_->parentWidget() != bar) widget_->setParent(bar);
    return widget_;
  }
  void deleteWidget(QWidget* widget) override { widget->hide(); }

 private:
  QPointer<QWidget> widget_;
};

}  // namespace framework
