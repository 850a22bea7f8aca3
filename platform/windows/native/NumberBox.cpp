/*
 * Keeps a measured value beside the text that shows it. Typing only marks the text as modified;
 * commit reads it when the user presses Enter, steps or leaves, and change stores, shows and
 * reports the result. While the text is modified, values set by the program are stored but not
 * shown.
 */
#include "windows/native/NumberBox.h"

#include <QKeyEvent>
#include <QToolTip>

#include "windows/native/Window.h"

namespace native {

NumberBox::NumberBox(QWidget* parent) : QLineEdit(parent) {
  setAlignment(Qt::AlignRight | Qt::AlignVCenter);
}

void NumberBox::setMeasure(const Measure& measure) {
  measure_ = measure;
  if (!isModified()) showValue();
}

void NumberBox::setValue(std::optional<double> value) {
  value_ = value;
  if (!isModified()) showValue();
}

void NumberBox::showValue() {
  const QString shown =
      value_ ? toQt(units::format(*value_, measure_.unit, measure_.format, measure_.resolution))
             : QString();
  // Setting the same text again would move the cursor and lose the selection. The mark is cleared
  // in either case, so that Escape drops what was typed.
  if (shown != text()) setText(shown);
  setModified(false);
}

void NumberBox::commit() {
  if (!isModified()) return;
  const std::string typed = text().trimmed().toStdString();
  setModified(false);
  // An emptied field is no new value: the old one comes back.
  if (typed.empty()) return showValue();
  const auto read = units::parse(typed, measure_.unit, measure_.resolution, measure_.range);
  if (read) return change(*read);
  showValue();
  QToolTip::showText(mapToGlobal(QPoint(0, height())), toQt(read.reason()), this);
}

void NumberBox::change(double value) {
  const bool isNew = value_ != value;
  value_ = value;
  // Shown even if the value is the same, since it may have been typed in another way.
  showValue();
  if (isNew && onChange) onChange(value);
}

// What is typed counts first, as the step starts from it. With a step of 5 and a highest value of
// 100, one step from 98 ends at 100.
void NumberBox::stepBy(double steps) {
  commit();
  if (!value_) return;
  const double step = measure_.step != 0 ? measure_.step
                                         : units::toBase(units::step(measure_.unit), measure_.unit,
                                                         measure_.resolution);
  change(std::clamp(*value_ + steps * step, measure_.range.lowest, measure_.range.highest));
  selectAll();
}

void NumberBox::keyPressEvent(QKeyEvent* event) {
  const double size = event->modifiers() & Qt::ShiftModifier ? 10 : 1;
  switch (event->key()) {
    case Qt::Key_Up:
      return stepBy(size);
    case Qt::Key_Down:
      return stepBy(-size);
    case Qt::Key_Return:
    case Qt::Key_Enter:
      commit();
      selectAll();
      break;
    case Qt::Key_Escape:
      showValue();
      break;
    default:
      return QLineEdit::keyPressEvent(event);
  }
  // Dialogs take these keys too, for their buttons; a bar gives the focus back to the drawing.
  onLeave ? onLeave() : event->ignore();
}

void NumberBox::wheelEvent(QWheelEvent* event) {
  if (!hasFocus()) return event->ignore();
  // A usual notch of the wheel is 120; finer wheels give parts of a step, such as 0.5 for 60.
  stepBy(event->angleDelta().y() / 120.0);
}

void NumberBox::focusInEvent(QFocusEvent* event) {
  QLineEdit::focusInEvent(event);
  if (event->reason() != Qt::PopupFocusReason) selectAll();
  wasJustEntered_ = event->reason() == Qt::MouseFocusReason;
}

void NumberBox::mouseReleaseEvent(QMouseEvent* event) {
  QLineEdit::mouseReleaseEvent(event);
  // The press has put the cursor between the digits, but a first click means the whole value.
  if (std::exchange(wasJustEntered_, false) && !hasSelectedText()) selectAll();
}

void NumberBox::focusOutEvent(QFocusEvent* event) {
  QLineEdit::focusOutEvent(event);
  // A menu that opens over the field does not end the typing.
  if (event->reason() != Qt::PopupFocusReason) commit();
}

}  // namespace native
