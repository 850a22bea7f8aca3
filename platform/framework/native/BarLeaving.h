// Waits for the keyboard to leave the bar that a field stands in.
#pragma once

#include <QObject>
#include <functional>

class QWidget;

namespace framework {

class BarLeaving : public QObject {
 public:
  /// `left` is told false when the user has pressed Escape in any field of the bar.
  BarLeaving(QWidget& field, std::function<void(bool isTaken)> left);

  /// Until the next time that it tells.
  void watch();

 protected:
  bool eventFilter(QObject* receiver, QEvent* event) override;

 private:
  void follow(const QWidget* focus);
  void tell(bool isTaken);

  QWidget& field_;
  std::function<void(bool)> left_;
  QMetaObject::Connection watching_;
};

}  // namespace framework
