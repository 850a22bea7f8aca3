// Messages and questions to the user.

#include <QCheckBox>
#include <QMessageBox>

#include "windows/CWaitCursor.h"
#include "windows/CWinApp.h"
#include "windows/native/Window.h"

namespace {

/// From the left, as MB_DEFBUTTON2 and 3 count them.
std::vector<QMessageBox::StandardButton> buttonsOf(UINT type) {
  switch (type & 0xF) {
    case MB_OKCANCEL:
      return {QMessageBox::Ok, QMessageBox::Cancel};
    case MB_YESNOCANCEL:
      return {QMessageBox::Yes, QMessageBox::No, QMessageBox::Cancel};
    case MB_YESNO:
      return {QMessageBox::Yes, QMessageBox::No};
    case MB_RETRYCANCEL:
      return {QMessageBox::Retry, QMessageBox::Cancel};
    case MB_ABORTRETRYIGNORE:
      return {QMessageBox::Abort, QMessageBox::Retry, QMessageBox::Ignore};
    default:
      return {QMessageBox::Ok};
  }
}

QMessageBox::Icon iconOf(UINT type) {
  switch (type & 0xF0) {
    case MB_ICONHAND:
      return QMessageBox::Critical;
    case MB_ICONQUESTION:
      return QMessageBox::Question;
    case MB_ICONEXCLAMATION:
      return QMessageBox::Warning;
    case MB_ICONINFORMATION:
      return QMessageBox::Information;
    default:
      return QMessageBox::NoIcon;
  }
}

int answerOf(int button) {
  switch (button) {
    case QMessageBox::Ok:
      return IDOK;
    case QMessageBox::Yes:
      return IDYES;
    case QMessageBox::No:
      return IDNO;
    case QMessageBox::Retry:
      return IDRETRY;
    case QMessageBox::Abort:
      return IDABORT;
    case QMessageBox::Ignore:
      return IDIGNORE;
    default:
      return IDCANCEL;
  }
}

}  // namespace

int AfxMessageBox(const std::string& prompt, UINT type, int helpId, TickBox* tick) {
  CWinApp* const app = AfxGetApp();
  return app ? app->DoMessageBox(prompt, type, helpId, tick) : 0;
}

void MessageBeep() {
  QApplication::beep();
}

int CWinApp::DoMessageBox(const std::string& prompt, UINT type, int, TickBox* tick) {
  const UsersTurn turn;
  const QWidget* open = QApplication::activeModalWidget();
  QMessageBox box(iconOf(type), native::toQt(m_pszAppName), native::toQt(prompt),
                  QMessageBox::NoButton,
                  open ? const_cast<QWidget*>(open) : native::widgetOf(m_pMainWnd));
  // Names of files may look like markup.
  box.setTextFormat(Qt::PlainText);
  const auto buttons = buttonsOf(type);
  for (const auto button : buttons) box.addButton(button);
  const size_t usual = type & MB_DEFBUTTON3 ? 2 : type & MB_DEFBUTTON2 ? 1 : 0;
  box.setDefaultButton(buttons[std::min(usual, buttons.size() - 1)]);
  if (tick) {
    auto* again = new QCheckBox(native::toQt(tick->text));
    again->setChecked(tick->on);
    box.setCheckBox(again);
  }
  const int answer = answerOf(box.exec());
  if (tick) tick->on = box.checkBox()->isChecked();
  return answer;
}
