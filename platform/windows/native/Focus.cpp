/*
 * Answers from the widget that has the focus whether a key belongs to it or may serve as a
 * command. Each function asks for that widget anew and keeps nothing between calls.
 */
#include "windows/native/Focus.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QWidget>
#include <string_view>

#include "windows/native/Canvas.h"
#include "windows/native/Grid.h"
#include "windows/native/Rows.h"

namespace {

/// Null when none has the focus.
QLineEdit* lineWithFocus() {
  QWidget* const focus = QApplication::focusWidget();
  auto* const line = qobject_cast<QLineEdit*>(focus);
  // A compound widget such as an editable combo box can have the focus itself, so its inner line
  // is searched for.
  return line || !focus ? line : focus->findChild<QLineEdit*>();
}

}  // namespace

bool native::isTextBeingTyped() {
  const QWidget* focus = QApplication::focusWidget();
  return focus && focus->testAttribute(Qt::WA_InputMethodEnabled);
}

bool native::areLettersTaken() {
  const auto* const list = qobject_cast<const QAbstractItemView*>(QApplication::focusWidget());
  // Without a list in focus both casts get null and give null, which leaves only the test for
  // typing.
  const auto* const rows = list ? dynamic_cast<const native::Rows*>(list->model()) : nullptr;
  const auto* const grid = dynamic_cast<const native::Grid*>(list);
  return isTextBeingTyped() || (rows && (rows->isSearchable() || rows->typedColumn())) ||
         (grid && grid->takesLetters());
}

bool native::isFieldHalfTyped() {
  if (!isTextBeingTyped()) return false;
  // Text of several lines has no QLineEdit inside; its document keeps the modified flag instead.
  if (const auto* const words = qobject_cast<const QPlainTextEdit*>(QApplication::focusWidget()))
    return words->document()->isModified();
  const QLineEdit* const line = lineWithFocus();
  return line && line->isModified();
}

void native::forgetHalfTyped() {
  // Clears only the flag that isFieldHalfTyped() reads; the text stays.
  if (QLineEdit* const line = lineWithFocus()) line->setModified(false);
}

bool native::isKeyOfField(int key) {
  // Windows that paint themselves take these as commands.
  const bool isTyping =
      isTextBeingTyped() && !dynamic_cast<const Canvas*>(QApplication::focusWidget());
  // Without anything typed it is the drawing that has something to undo.
  if (key == 'Y' || key == 'Z') return isTyping && isFieldHalfTyped();
  return isTyping && std::string_view("ACVX").find(char(key)) != std::string_view::npos;
}
