// The slider and the field behind WOldSlider.
#pragma once

#include <QSlider>
#include <QSpinBox>

#include "windows/controls/WOldSlider.h"
#include "windows/native/Control.h"

namespace native {

// A single value in two widgets, which belong to Qt once the layout has them, so nothing here
// deletes them. Reading the slider is enough, as both are set together.
class ValueSlider : public Control<QWidget, WOldSlider> {
 public:
  ValueSlider(CWnd* object, QWidget* parent);

  void setRange(int minimum, int maximum, int pageSize, int position);
  void setValue(int value);
  int value() const { return slider_->value(); }

 private:
  class Field;

  void take(int value);

  QSlider* slider_;
  QSpinBox* field_;
};

}  // namespace native
