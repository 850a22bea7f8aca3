/*
 * Drives sliders and scroll bars through the QAbstractSlider that both have in common. Changes by
 * the program go through one helper that holds back Qt's signals, while the getters read the
 * widget directly and answer 0 where there is none.
 */
#include "windows/controls/CSliderCtrl.h"

#include <QScrollBar>
#include <QSignalBlocker>
#include <QSlider>

#include "windows/native/Control.h"

namespace {

/// Runs `change` on the slider or scroll bar behind a window, without telling the dialog.
template <class Change>
void quietly(const CWnd* window, Change change) {
  auto* slider = qobject_cast<QAbstractSlider*>(native::widgetOf(window));
  if (!slider) return;
  // Holds until the function ends, so signals that follow from a change are kept back too, as when
  // a narrower range moves the value.
  const QSignalBlocker quiet(slider);
  change(*slider);
  // Qt's own painting hears of new values by the signals that were held back.
  slider->update();
}

const QAbstractSlider* sliderOf(const CWnd* window) {
  return qobject_cast<QAbstractSlider*>(native::widgetOf(window));
}

}  // namespace

std::unique_ptr<native::Window> CSliderCtrl::makeNative(const CREATESTRUCT& create) {
  return native::makeControl("QSlider", this, native::widgetOf(create.parent));
}

void CSliderCtrl::SetRange(int lowest, int highest) {
  quietly(this, [&](QAbstractSlider& slider) { slider.setRange(lowest, highest); });
}

int CSliderCtrl::GetRangeMin() const {
  return sliderOf(this) ? sliderOf(this)->minimum() : 0;
}
int CSliderCtrl::GetRangeMax() const {
  return sliderOf(this) ? sliderOf(this)->maximum() : 0;
}

void CSliderCtrl::SetPos(int position) {
  quietly(this, [&](QAbstractSlider& slider) { slider.setValue(position); });
}

int CSliderCtrl::GetPos() const {
  // The place of the thumb, which can be ahead of value() while the user drags it. GetScrollPos
  // reads value() instead.
  return sliderOf(this) ? sliderOf(this)->sliderPosition() : 0;
}

std::unique_ptr<native::Window> CScrollBar::makeNative(const CREATESTRUCT& create) {
  auto made = native::makeControl("QScrollBar", this, native::widgetOf(create.parent));
  const bool upright = create.style & SBS_VERT;
  // The cast is not checked: it relies on makeControl giving a QScrollBar for this name.
  static_cast<QScrollBar&>(made->widget()).setOrientation(upright ? Qt::Vertical : Qt::Horizontal);
  return made;
}

void CScrollBar::SetScrollRange(int lowest, int highest, int page) {
  quietly(this, [&](QAbstractSlider& bar) {
    // A range of 0 to 100 with a page of 20 ends at 80. With a page of 150 the end would be -50,
    // so it is held at 0 and the bar has a single place.
    bar.setRange(lowest, std::max(lowest, highest - page));
    // Without a page the step set before stays.
    if (page > 0) bar.setPageStep(page);
  });
}

void CScrollBar::SetScrollPos(int position) {
  quietly(this, [&](QAbstractSlider& bar) { bar.setValue(position); });
}

int CScrollBar::GetScrollPos() const {
  return sliderOf(this) ? sliderOf(this)->value() : 0;
}
