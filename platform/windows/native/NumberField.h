// A field for whole numbers. One beyond its range is not cut while the user types it: it becomes
// the nearest that the field takes.
#pragma once

#include <QSpinBox>
#include <optional>

namespace native {

class NumberField : public QSpinBox {
 public:
  using QSpinBox::QSpinBox;

  /// What the field will hold when the user leaves it.
  int meant() const { return nearestTo(text()).value_or(value()); }

 protected:
  QValidator::State validate(QString& text, int& position) const override {
    const QValidator::State state = QSpinBox::validate(text, position);
    return state == QValidator::Invalid && nearestTo(text) ? QValidator::Intermediate : state;
  }
  void fixup(QString& text) const override {
    if (const auto nearest = nearestTo(text)) text = prefix() + textFromValue(*nearest) + suffix();
  }

 private:
  std::optional<int> nearestTo(QString text) const {
    if (text.startsWith(prefix())) text.remove(0, prefix().size());
    if (text.endsWith(suffix())) text.chop(suffix().size());
    bool isNumber = false;
    const qlonglong number = locale().toLongLong(text.trimmed(), &isNumber);
    if (!isNumber) return std::nullopt;
    return int(std::clamp<qlonglong>(number, minimum(), maximum()));
  }
};

}  // namespace native
