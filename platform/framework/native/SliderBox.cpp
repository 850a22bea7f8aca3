#include "framework/native/SliderBox.h"

#include <QHBoxLayout>
#include <QWheelEvent>

#include "windows/native/NumericBox.h"

namespace framework {

namespace {

using Step = SliderField::Step;

constexpr int highest = 100;
constexpr int sliderWidth = 96;
constexpr int numberWidth = 40;
constexpr std::chrono::milliseconds restingTime(300);

}  // namespace

namespace {

class Slider : public QSlider {
 public:
  Slider() : QSlider(Qt::Horizontal) {}

 protected:
  // Scrolling over a bar must not change the drawing.
  void wheelEvent(QWheelEvent* event) override { event->ignore(); }
};

}  // namespace

SliderBox::SliderBox(SliderField field, const std::function<void()>& leave)
    : field_(std::move(field)), slider_(new Slider), number_(new native::NumericBox) {
  slider_->setRange(0, highest);
  slider_->setFixedWidth(sliderWidth);
  slider_->setFocusPolicy(Qt::NoFocus);
  connect(slider_, &QSlider::valueChanged, this, &SliderBox::slide);
  connect(slider_, &QSlider::sliderReleased, this, &SliderBox::release);

  number_->setButtonSymbols(QAbstractSpinBox::NoButtons);
  number_->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
  number_->setFixedWidth(numberWidth);
  number_->setFormat({.range = {0, highest}, .unit = Unit::integer});
  number_->onLeave = leave;
  number_->onChange = [this](double value) { field_.follow(Step::typed, int(value)); };

  rest_.setSingleShot(true);
  rest_.setInterval(restingTime);
  connect(&rest_, &QTimer::timeout, this,
          [this] { field_.follow(Step::rested, slider_->value()); });

  auto* row = new QHBoxLayout(this);
  row->setContentsMargins(4, 0, 4, 0);
  row->setSpacing(6);
  row->addWidget(slider_);
  row->addWidget(number_);
}

void SliderBox::refresh() {
  if (isSliding_ || number_->isBeingTyped()) return;
  const int value = field_.value();
  const QSignalBlocker silence(slider_);
  slider_->setValue(value);
  if (number_->value() != value) number_->setValue(value);
}

void SliderBox::slide(int value) {
  isSliding_ = true;
  number_->setValue(value);
  field_.follow(Step::slid, value);
  // A click beside the handle is a whole drag.
  slider_->isSliderDown() ? rest_.start() : release();
}

void SliderBox::release() {
  rest_.stop();
  if (!std::exchange(isSliding_, false)) return;
  field_.follow(Step::released, slider_->value());
}

void SliderBox::hideEvent(QHideEvent*) {
  release();
}

}  // namespace framework
