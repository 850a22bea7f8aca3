// A field for a measured value. It is typed in any unit and as a sum ("3 1/2 in + 10 mm"), or
// stepped with the arrow keys and the wheel.
#pragma once

#include <QLineEdit>
#include <functional>
#include <optional>

#include "base/Units.h"

namespace native {

class NumberBox : public QLineEdit {
 public:
  explicit NumberBox(QWidget* parent = nullptr);

  struct Measure {
    Unit unit = Unit::millimetre;
    Resolution resolution{};
    units::Format format{};
    /// In document units, as the step.
    units::Range range{};
    /// 0 for the usual one of the unit.
    double step = 0;
  };
  void setMeasure(const Measure& measure);

  /// In document units; none where several objects have different ones. What the user is typing is
  /// left alone.
  void setValue(std::optional<double> value);
  std::optional<double> value() const { return value_; }

  /// Hears each new value that the user gives.
  std::function<void(double)> onChange;
  /// The user is done here: Enter or Escape was pressed.
  std::function<void()> onLeave;

 protected:
  void keyPressEvent(QKeyEvent* event) override;
  void wheelEvent(QWheelEvent* event) override;
  void focusInEvent(QFocusEvent* event) override;
  void focusOutEvent(QFocusEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;

 private:
  void showValue();
  /// Takes what was typed. What is no value is told, and the old one comes back.
  void commit();
  void change(double value);
  void stepBy(double steps);

  Measure measure_;
  std::optional<double> value_;
  bool wasJustEntered_ = false;
};

}  // namespace native
