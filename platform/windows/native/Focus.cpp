#include "windows/native/Focus.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QWidget>
#include <string_view>

#include "windows/native/Canvas.h"
#include "windows/native/Grid.h"
#include "windows/native/Rows.h"

bool native::isTextBeingTyped() {
  const QWidget* focus = QApplication::focusWidget();
  return focus && focus->testAttribute(Qt::WA_InputMethodEnabled);
}

bool native::areLettersTaken() {
  const auto* const list = qobject_cast<const QAbstractItemView*>(QApplication::focusWidget());
  const auto* const rows = list ? dynamic_cast<const native::Rows*>(list->model()) : nullptr;
  const auto* const grid = dynamic_cast<const native::Grid*>(list);
  return isTextBeingTyped() || (rows && (rows->isSearchable() || rows->typedColumn())) ||
         (grid && grid->takesLetters());
}

bool native::isKeyOfField(int key) {
  // Windows that paint themselves take these as commands.
  return std::string_view("ACVXYZ").find(char(key)) != std::string_view::npos &&
         isTextBeingTyped() && !dynamic_cast<const Canvas*>(QApplication::focusWidget());
}
