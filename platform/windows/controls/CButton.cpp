/*
 * Passes the calls of a button on to the Qt widget behind it, which alone holds the state. The
 * widget is looked up at each call, and without one the setters do nothing and GetCheck answers
 * BST_UNCHECKED. Boxes with a third state go through QCheckBox; for the rest the check is read and
 * written as the Qt property "checked".
 */
#include "windows/controls/CButton.h"

#include <QCheckBox>
#include <QSignalBlocker>
#include <QToolButton>

#include "windows/native/Control.h"
#include "windows/native/ThemeIcon.h"

namespace {

QAbstractButton* buttonOf(const CWnd* window) {
  return qobject_cast<QAbstractButton*>(native::widgetOf(window));
}

}  // namespace

std::unique_ptr<native::Window> CButton::makeNative(const CREATESTRUCT& create) {
  return native::makeControl("QPushButton", this, native::widgetOf(create.parent));
}

void CButton::SetCheck(int check) {
  QWidget* widget = native::widgetOf(this);
  if (!widget) return;
  // Keeps the widget from emitting toggled and the like, until the function returns by either way.
  const QSignalBlocker quiet(widget);
  // Qt gives a box its third state when that is first set.
  auto* box = qobject_cast<QCheckBox*>(widget);
  // A box with only two states takes the way below, unless BST_INDETERMINATE is asked for.
  if (box && (box->isTristate() || check == BST_INDETERMINATE)) {
    box->setCheckState(static_cast<Qt::CheckState>(check == BST_CHECKED ? Qt::Checked
                                                   : check == BST_INDETERMINATE
                                                       ? Qt::PartiallyChecked
                                                       : Qt::Unchecked));
    return;
  }
  QAbstractButton* button = buttonOf(this);
  const bool exclusive = button && button->autoExclusive();
  // Of exclusive buttons Qt lets none go off, but "none of them" is an answer as well.
  if (exclusive && check == BST_UNCHECKED) button->setAutoExclusive(false);
  // Set by name, the property also reaches a QGroupBox, which can be checked but is no
  // QAbstractButton.
  widget->setProperty("checked", check != BST_UNCHECKED);
  if (exclusive) button->setAutoExclusive(true);
}

int CButton::GetCheck() const {
  const QWidget* widget = native::widgetOf(this);
  if (const auto* box = qobject_cast<const QCheckBox*>(widget)) {
    // Must come before the property: Qt calls a partially checked box checked as well, so it would
    // pass for BST_CHECKED.
    if (box->checkState() == Qt::PartiallyChecked) return BST_INDETERMINATE;
  }
  return widget && widget->property("checked").toBool() ? BST_CHECKED : BST_UNCHECKED;
}

void CButton::SetThreeState(bool on) {
  if (auto* box = qobject_cast<QCheckBox*>(native::widgetOf(this))) box->setTristate(on);
}

void CButton::Click() {
  // Unlike SetCheck this emits Qt's signals; a disabled button ignores it.
  if (QAbstractButton* button = buttonOf(this)) button->click();
}

void CButton::SetIcon(const std::string& name) {
  if (QAbstractButton* button = buttonOf(this)) button->setIcon(native::themeIcon(name));
}

void CButton::SetBitmap(const CBitmap& picture) {
  QAbstractButton* button = buttonOf(this);
  if (!button) return;
  const QPixmap pixmap = native::toPixmap(picture);
  button->setIcon(pixmap);
  // Qt would otherwise shrink a large picture to the icon size of the style. The size is in
  // device-independent units: 64 pixels at a ratio of 2 count as 32.
  button->setIconSize(pixmap.deviceIndependentSize().toSize());
}
