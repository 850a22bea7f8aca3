// Messages and questions to the user.

#include <QCheckBox>
#include <QGridLayout>
#include <QMessageBox>
#include <QPushButton>

#include "windows/CWinApp.h"
#include "windows/dialogs/DialogTurn.h"
#include "windows/native/Window.h"
#include "windows/native/WindowInUse.h"

namespace {

// Added to the width of the title's text, so a title of 60 pixels asks for 200.
constexpr int aroundTitle = 140;  // pixels

/// From the left, as MB_DEFBUTTON2 and 3 count them.
std::vector<QMessageBox::StandardButton> buttonsOf(UINT type) {
  // The lowest four bits of the type choose the buttons, the next four the icon (see iconOf), so
  // each is masked before it is compared.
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
    // MB_OK, and every value without a case of its own.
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

// Turns Qt's button back into the Windows answer. Cancel has no case: it shares the default with
// any value that is not listed.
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

// Answers 0, which is none of the buttons' answers, when there is no application object to ask.
int AfxMessageBox(const std::string& prompt, UINT type, int helpId, TickBox* tick) {
  CWinApp* const app = AfxGetApp();
  return app ? app->DoMessageBox(prompt, type, helpId, tick) : 0;
}

void MessageBeep() {
  QApplication::beep();
}

// Sets neither owner nor caption, so ShowMessageBox chooses the window and takes the program's
// name as title.
int CWinApp::DoMessageBox(const std::string& prompt, UINT type, int helpId, TickBox* tick) {
  return ShowMessageBox({.text = prompt, .type = type, .helpId = helpId, .tick = tick});
}

// Builds the box from the bits of the type, waits for the answer and returns it as an ID. The
// state of the tick box goes back through message.tick, which must stay valid until then.
int ShowMessageBox(const MessageToUser& message) {
  // Stands before the box, so it ends after it: the main window waits until the box is gone.
  const DialogTurn turn;
  CWinApp* const app = AfxGetApp();
  QWidget* owner = native::widgetOf(message.owner);
  // The window in use comes before the main window, so that a question asked from an open dialog
  // lies over that dialog.
  if (!owner) owner = native::windowInUse();
  if (!owner) owner = native::widgetOf(AfxGetMainWnd());
  const std::string& caption = message.caption.empty() && app ? app->m_pszAppName : message.caption;
  const UINT type = message.type;
  TickBox* const tick = message.tick;
  QMessageBox box(iconOf(type), native::toQt(caption), native::toQt(message.text),
                  QMessageBox::NoButton, owner);
  // Names of files may look like markup.
  box.setTextFormat(Qt::PlainText);
  const auto buttons = buttonsOf(type);
  for (const auto button : buttons) box.addButton(button);
  // MB_DEFBUTTON3 is tested first. The place is then limited to the buttons there are: MB_OKCANCEL
  // with MB_DEFBUTTON3 gives 2, cut to 1, which is Cancel.
  const size_t usual = type & MB_DEFBUTTON3 ? 2 : type & MB_DEFBUTTON2 ? 1 : 0;
  box.setDefaultButton(buttons[std::min(usual, buttons.size() - 1)]);
  if (tick) {
    auto* again = new QCheckBox(native::toQt(tick->text));
    again->setChecked(tick->on);
    box.setCheckBox(again);
  }
  if (message.helpId != 0 && app && app->HasHelp(message.helpId)) {
    // The question stays while the user reads.
    auto* help = box.addButton(QMessageBox::Help);
    // Cuts Qt's own connections, by which a click on any button closes the box.
    help->disconnect();
    QObject::connect(help, &QAbstractButton::clicked, [&] { app->ShowHelp(message.helpId, 0); });
  }
  if (auto* const grid = qobject_cast<QGridLayout*>(box.layout())) {
    // A short text leaves room for the title and the buttons of the window, and without an icon it
    // begins where that would stand.
    const int width = box.fontMetrics().horizontalAdvance(box.windowTitle()) + aroundTitle;
    grid->addItem(new QSpacerItem(width, 0), grid->rowCount(), grid->columnCount() - 1);
    QLayoutItem* const gap = grid->itemAtPosition(0, 0);
    if (gap && gap->spacerItem()) gap->spacerItem()->changeSize(0, 0);
  }
  const int answer = answerOf(box.exec());
  // Written back whatever the answer was, even after a cancel. The check box belongs to the box,
  // so it is read before the box ends.
  if (tick) tick->on = box.checkBox()->isChecked();
  return answer;
}
