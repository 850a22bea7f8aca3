/*
 * Looks up the active modal widget anew on each call, casts it to the kind of Qt dialog that is
 * expected, and reads it or acts on it. With another dialog or none open, the readers answer null,
 * false or an empty string and the others do nothing, so a test has to have the dialog open first.
 */
#include "windows/native/TestDialogs.h"

#include <QAbstractButton>
#include <QFileDialog>
#include <QLabel>
#include <QLineEdit>
#include <QListView>
#include <QMessageBox>

#include "windows/CWinApp.h"
#include "windows/native/Window.h"

namespace test_input {
namespace {

template <class Dialog>
Dialog* open() {
  return qobject_cast<Dialog*>(QApplication::activeModalWidget());
}

}  // namespace

CWnd* openDialog() {
  const native::Window* window = native::Window::of(QApplication::activeModalWidget());
  return window ? window->object() : nullptr;
}

std::optional<std::string> openMessage() {
  const auto* box = open<QMessageBox>();
  return box ? std::optional(box->text().toStdString()) : std::nullopt;
}

bool isMessageWhole() {
  const auto* box = open<QMessageBox>();
  const auto* label = box ? box->findChild<QLabel*>("qt_msgbox_label") : nullptr;
  if (!label) return false;
  // Wrapped text needs the height that goes with its present width, other text its size hint in
  // both directions.
  const QSize needed = label->wordWrap()
                           ? QSize(label->width(), label->heightForWidth(label->width()))
                           : label->sizeHint();
  return label->width() >= needed.width() && label->height() >= needed.height();
}

void answerMessage(int button) {
  const auto* box = open<QMessageBox>();
  const auto standard = button == IDYES  ? QMessageBox::Yes
                        : button == IDNO ? QMessageBox::No
                        : button == IDOK ? QMessageBox::Ok
                                         : QMessageBox::Cancel;
  // A box that has no such button stays open.
  if (QAbstractButton* found = box ? box->button(standard) : nullptr) found->click();
}

std::string offeredFile() {
  const auto* dialog = open<QFileDialog>();
  return dialog ? dialog->selectedFiles().value(0).toStdString() : std::string();
}

void chooseFileType(int place) {
  auto* dialog = open<QFileDialog>();
  if (!dialog) return;
  const QString filter = dialog->nameFilters().value(place);
  dialog->selectNameFilter(filter);
  // Selecting a filter from code does not send this signal, as a user's choice would.
  Q_EMIT dialog->filterSelected(filter);
}

void showFile(const std::string& path) {
  if (auto* dialog = open<QFileDialog>()) Q_EMIT dialog->currentChanged(native::toQt(path));
}

void chooseFile(const std::string& path) {
  auto* dialog = open<QFileDialog>();
  auto* field = dialog ? dialog->findChild<QLineEdit*>("fileNameEdit") : nullptr;
  if (!field) return;
  // As typing would: what is chosen in the list counts more than the field.
  dialog->findChild<QListView*>("listView")->clearSelection();
  field->setText(native::toQt(path));
  // QFileDialog hides accept() as protected, QDialog has it public. The call is virtual, so the
  // file dialog's own version still runs.
  static_cast<QDialog*>(dialog)->accept();
}

}  // namespace test_input
