/*
 * Shows one number as a slider and as a field beside it and keeps them equal. When the user
 * changes either, its signal leads to take, which sets both and then tells the owner once.
 * setRange and setValue block the signals, so changes by the program are not told.
 */
#include "windows/native/ValueSlider.h"

#include <QHBoxLayout>
#include <QKeyEvent>
#include <QSignalBlocker>

#include "windows/native/NumberField.h"

namespace native {

/// Steps like the slider.
class ValueSlider::Field : public NumberField {
 protected:
  void keyPressEvent(QKeyEvent* event) override {
    switch (event->key()) {
      case Qt::Key_PageUp:
        // Two single steps of the field; its valueChanged then moves the slider.
        return stepBy(2);
      case Qt::Key_PageDown:
        return stepBy(-2);
      case Qt::Key_Home:
        return setValue(minimum());
      case Qt::Key_End:
        return setValue(maximum());
      default:
        NumberField::keyPressEvent(event);
    }
  }
  // Ignored events go on to the parent, so turning the wheel over the field does not change the
  // value.
  void wheelEvent(QWheelEvent* event) override { event->ignore(); }
};

ValueSlider::ValueSlider(CWnd* object, QWidget* parent)
    : Control(object, parent), slider_(new QSlider(Qt::Horizontal)), field_(new Field) {
  auto* const row = new QHBoxLayout(this);
  row->setContentsMargins(0, 0, 0, 0);
  row->setSpacing(6);
  row->addWidget(slider_, 1);
  row->addWidget(field_);
  slider_->setTickPosition(QSlider::TicksBelow);
  // The keyboard belongs to the field alone, which also takes the focus meant for the whole
  // control.
  slider_->setFocusPolicy(Qt::NoFocus);
  field_->setButtonSymbols(QAbstractSpinBox::NoButtons);
  field_->setAlignment(Qt::AlignRight);
  field_->setFocusPolicy(Qt::StrongFocus);
  setFocusProxy(field_);
  setRange(0, 100, 10, 50);
  connect(slider_, &QSlider::valueChanged, this, &ValueSlider::take);
  connect(field_, &QSpinBox::valueChanged, this, &ValueSlider::take);
}

void ValueSlider::setRange(int minimum, int maximum, int pageSize, int position) {
  // A narrower range can already move the value, which would send a signal. The blockers in
  // setValue put back the state they found, so these hold to the end.
  const QSignalBlocker quietSlider(slider_), quietField(field_);
  slider_->setRange(minimum, maximum);
  slider_->setPageStep(pageSize);
  // Makes four parts: 0 to 100 has a tick every 25. A range below 4 gives 0, and Qt then picks the
  // distance itself.
  slider_->setTickInterval((maximum - minimum) / 4);
  field_->setRange(minimum, maximum);
  setValue(position);
}

void ValueSlider::setValue(int value) {
  const QSignalBlocker quietSlider(slider_), quietField(field_);
  slider_->setValue(value);
  field_->setValue(value);
}

void ValueSlider::take(int value) {
  setValue(value);
  tell(0);
}

}  // namespace native
