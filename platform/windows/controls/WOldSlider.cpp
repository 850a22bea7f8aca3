/*
 * Hands range and position to a native slider in one call and reads the position back from it.
 * Without such a slider, SetRange does nothing and GetPos answers 0.
 */
#include "windows/controls/WOldSlider.h"

#include "windows/native/ValueSlider.h"

using native::ValueSlider;

namespace {

ValueSlider* sliderOf(const CWnd* window) {
  return dynamic_cast<ValueSlider*>(native::widgetOf(window));
}

}  // namespace

std::unique_ptr<native::Window> WOldSlider::makeNative(const CREATESTRUCT& create) {
  return std::make_unique<ValueSlider>(this, native::widgetOf(create.parent));
}

void WOldSlider::SetRange(int minimum, int maximum, int pageSize, int position) {
  if (ValueSlider* slider = sliderOf(this)) slider->setRange(minimum, maximum, pageSize, position);
}

int WOldSlider::GetPos() const {
  const ValueSlider* slider = sliderOf(this);
  return slider ? slider->value() : 0;
}
