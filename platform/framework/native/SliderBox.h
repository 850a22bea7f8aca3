// The control of a SliderField: a slider with its number beside it.
#pragma once

#include <QSlider>
#include <QTimer>

#include "framework/Fields.h"

namespace native {
class NumericBox;
}

namespace framework {

class SliderBox : public QWidget {
 public:
  /// `leave` gives the focus back to the drawing.
  SliderBox(SliderField field, const std::function<void()>& leave);

  void refresh();

 protected:
  void hideEvent(QHideEvent* event) override;

 private:
  void slide(int value);
  void release();

  SliderField field_;
  QSlider* slider_;
  native::NumericBox* number_;
  /// Its own, so that it ends with it.
  QTimer rest_;
  bool isSliding_ = false;
};

}  // namespace framework
