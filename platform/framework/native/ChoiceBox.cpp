#include "framework/native/ChoiceBox.h"

#include <QAbstractItemView>
#include <QKeyEvent>
#include <QLineEdit>
#include <QStylePainter>
#include <QToolTip>

#include "framework/native/IconView.h"
#include "windows/native/Window.h"

namespace framework {

ChoiceBox::ChoiceBox(const ChoiceField& field, std::function<void()> leave)
    : field_(field), leave_(std::move(leave)) {
  setFixedWidth(field.width);
  setSizeAdjustPolicy(AdjustToMinimumContentsLengthWithIcon);
  setMaxVisibleItems(20);
  setIconSize({16, 16});
  if (field.type) {
    setEditable(true);
    setInsertPolicy(NoInsert);
    setCompleter(nullptr);
    connect(lineEdit(), &QLineEdit::editingFinished, this, &ChoiceBox::takeTyped);
  }
  connect(this, &QComboBox::activated, this, [this](int place) {
    if (lineEdit()) lineEdit()->setModified(false);
    field_.choose(static_cast<std::size_t>(place));
    refresh();
    leave_();
  });
}

void ChoiceBox::refresh() {
  Choice now = field_.shown();
  QLineEdit* const typing = lineEdit();
  if (now == shown_ &&
      (!typing || typing->isModified() || typing->text() == native::toQt(now.text)))
    return;
  shown_ = std::move(now);
  fitIcons(shown_);
  if (typing && !typing->isModified()) typing->setText(native::toQt(shown_.text));
  update();
}

void ChoiceBox::fitIcons(const Choice& choice) {
  const PixelSize size = choice.picture.size();
  if (size.width > iconSize().width()) setIconSize({size.width, size.height});
}

void ChoiceBox::fill() {
  const QSignalBlocker quiet(this);
  const QString typed = lineEdit() ? lineEdit()->text() : QString();
  clear();
  int present = -1;
  for (const Choice& each : field_.choices()) {
    if (each == shown_ || (!each.text.empty() && each.text == shown_.text)) present = count();
    fitIcons(each);
    addItem(iconOf(each), native::toQt(each.text));
  }
  setCurrentIndex(present);
  if (lineEdit()) lineEdit()->setText(typed);
}

void ChoiceBox::showPopup() {
  fill();
  // The list is as wide as its longest line.
  view()->setMinimumWidth(view()->sizeHintForColumn(0) + 40);
  QComboBox::showPopup();
}

void ChoiceBox::takeTyped() {
  if (!lineEdit()->isModified()) return;
  lineEdit()->setModified(false);
  const Result taken = field_.type(lineEdit()->text().toStdString());
  shown_ = field_.shown();
  lineEdit()->setText(native::toQt(shown_.text));
  if (!taken) {
    QToolTip::showText(mapToGlobal(QPoint(0, height())), native::toQt(taken.reason()), this);
  }
}

void ChoiceBox::keyPressEvent(QKeyEvent* event) {
  switch (event->key()) {
    case Qt::Key_Up:
    case Qt::Key_Down:
      fill();
      return QComboBox::keyPressEvent(event);
    case Qt::Key_Return:
    case Qt::Key_Enter:
      if (lineEdit()) takeTyped();
      return leave_();
    case Qt::Key_Escape:
      if (lineEdit()) lineEdit()->setModified(false);
      refresh();
      return leave_();
    default:
      QComboBox::keyPressEvent(event);
  }
}

void ChoiceBox::wheelEvent(QWheelEvent* event) {
  // Scrolling over a bar must not change the drawing.
  event->ignore();
}

void ChoiceBox::paintEvent(QPaintEvent*) {
  QStylePainter painter(this);
  QStyleOptionComboBox option;
  initStyleOption(&option);
  option.currentText = native::toQt(shown_.text);
  option.currentIcon = iconOf(shown_);
  painter.drawComplexControl(QStyle::CC_ComboBox, option);
  if (!isEditable()) painter.drawControl(QStyle::CE_ComboBoxLabel, option);
}

}  // namespace framework
