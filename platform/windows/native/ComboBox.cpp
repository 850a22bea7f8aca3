#include "windows/native/ComboBox.h"

#include <QAbstractItemView>
#include <QKeyEvent>
#include <QLineEdit>
#include <QWheelEvent>

namespace native {

void shortenText(QStyleOptionComboBox& option, const QComboBox& box) {
  constexpr int besideIcon = 6;
  const QRect field =
      box.style()->subControlRect(QStyle::CC_ComboBox, &option, QStyle::SC_ComboBoxEditField, &box);
  const int icon = option.currentIcon.isNull() ? 0 : option.iconSize.width() + besideIcon;
  option.currentText =
      option.fontMetrics.elidedText(option.currentText, Qt::ElideRight, field.width() - icon);
}

ComboBox::ComboBox(CWnd* object, QWidget* parent)
    : Control(object, parent, {CBN_SETFOCUS, CBN_KILLFOCUS}) {
  setSizeAdjustPolicy(AdjustToContents);
  setInsertPolicy(NoInsert);
  setFocusPolicy(Qt::StrongFocus);
  connect(this, &QComboBox::currentIndexChanged, this, [this] { otherChosen_ = true; });
  connect(this, &QComboBox::activated, this, [this] {
    if (std::exchange(otherChosen_, false)) tell(CBN_SELCHANGE);
    tell(CBN_SELENDOK);
  });
  connect(this, &QComboBox::editTextChanged, this, [this] {
    // Only typing marks the field as modified.
    if (lineEdit()->isModified()) tell(CBN_EDITCHANGE);
  });
}

void ComboBox::showPopup() {
  if (!hasList) {
    // Not from within the click: the owner waits for the user.
    QMetaObject::invokeMethod(
        this, [this] { hidePopup(), tell(CBN_DROPDOWN); }, Qt::QueuedConnection);
    return;
  }
  isOpen_ = true;
  tell(CBN_DROPDOWN);
  // Each entry can be read, however narrow the box is.
  view()->setMinimumWidth(view()->sizeHintForColumn(modelColumn()) +
                          style()->pixelMetric(QStyle::PM_ScrollBarExtent));
  Control::showPopup();
}

void ComboBox::focusInEvent(QFocusEvent* event) {
  // Otherwise "15" would become "150 pt", and Tab would take that.
  if (isEditable() && !property("completes").toBool()) setCompleter(nullptr);
  Control::focusInEvent(event);
}

void ComboBox::keyPressEvent(QKeyEvent* event) {
  // Enter closes the dialog, which takes typed values when the keyboard leaves their fields.
  const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
  if (isEnter && isEditable()) tell(CBN_KILLFOCUS);
  Control::keyPressEvent(event);
}

/// Turning over a panel scrolls it and must not choose something else in passing.
void ComboBox::wheelEvent(QWheelEvent* event) {
  hasFocus() ? Control::wheelEvent(event) : event->ignore();
}

void ComboBox::initStyleOption(QStyleOptionComboBox* option) const {
  Control::initStyleOption(option);
  shortenText(*option, *this);
}

void ComboBox::hidePopup() {
  Control::hidePopup();
  // Qt also hides lists that are not shown.
  if (std::exchange(isOpen_, false)) tell(CBN_CLOSEUP);
}

}  // namespace native
