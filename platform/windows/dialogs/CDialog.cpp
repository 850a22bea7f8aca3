/*
 * Opens dialogs from template files, runs them and passes their values and commands on. Both
 * DoModal and Create go through open, which creates the window and sends WM_INITDIALOG before
 * anything is shown. DoModal then runs a message loop until EndDialog clears isRunning_, while
 * Create returns at once. OK first commits typed numbers, then takes the members by UpdateData,
 * and ends the dialog only if both succeed.
 */
#include "windows/dialogs/CDialog.h"

#include <QApplication>
#include <QPushButton>

#include "base/Folders.h"
#include "names/dialogs.h"
#include "windows/HelpHitTest.h"
#include "windows/MessageLoop.h"
#include "windows/controls/CButton.h"
#include "windows/dialogs/DialogTurn.h"
#include "windows/native/Dialog.h"
#include "windows/native/NumericBox.h"
#include "windows/native/WindowInUse.h"

namespace {

/// The window that a dialog without a parent belongs to.
CWnd* usualParent() {
  const native::Window* open = native::Window::around(native::windowInUse());
  return open ? CWnd::FromHandle(open->handle()) : AfxGetMainWnd();
}

/// Ids of commands that menus and bars share. Below them are those of controls, above them those of
/// the window menu.
bool isSharedCommand(UINT id) {
  return id >= 0x8000 && id < 0xF000;
}

native::Dialog* widgetOf(const CDialog* dialog) {
  return dynamic_cast<native::Dialog*>(native::widgetOf(dialog));
}

}  // namespace

CDialog::~CDialog() {
  // Now, while the messages of its end still reach this class.
  if (nativeWindow()) CWnd::DestroyWindow();
}

int CDialog::DoModal() {
  const DialogTurn turn;
  result_ = -1;
  // Set before open, because a WM_INITDIALOG handler may already call EndDialog. That call then
  // just clears the flag and hides the window instead of destroying it in the middle of its
  // creation, and the dialog is never shown.
  isRunning_ = true;
  if (!open(parent_ ? parent_ : usualParent())) {
    isRunning_ = false;
    return -1;
  }
  // Without a user the loop below could wait for ever, so the dialog is cancelled unless
  // WM_NOBODYANSWERS brings a nonzero answer.
  if (isRunning_ && !DialogTurn::hasUser() && !SendMessage(WM_NOBODYANSWERS)) EndDialog(IDCANCEL);
  if (native::Dialog* dialog = widgetOf(this); dialog && isRunning_) {
    dialog->setWindowFlag(Qt::Dialog);
    dialog->setModal(true);
    dialog->show();
    // The window is tested as well: if it is destroyed without EndDialog, the loop still ends and
    // the result stays -1.
    messageLoop::run([this] { return isRunning_ && bool(*this); });
  }
  isRunning_ = false;
  // EndDialog has only hidden the window, so that the handler that called it could finish. It is
  // destroyed here, after the loop.
  if (*this) DestroyWindow();
  return result_;
}

bool CDialog::Create(int templateId, CWnd* parent) {
  templateId_ = templateId;
  if (!open(parent ? parent : usualParent())) return false;
  ShowWindow(SW_SHOW);
  return true;
}

bool CDialog::open(CWnd* parent) {
  CREATESTRUCT create;
  create.parent = parent;
  create.style = 0;
  if (!CreateEx(std::move(create))) return false;
  const bool focusToFirst = SendMessage(WM_INITDIALOG) != 0;
  // Looked up after WM_INITDIALOG, whose handler may have ended the dialog: without a native
  // dialog open answers false. A page does not take the focus.
  native::Dialog* const dialog = widgetOf(this);
  if (dialog && focusToFirst && !dialog->isPage()) dialog->focusFirst();
  return dialog;
}

std::unique_ptr<native::Window> CDialog::makeNative(const CREATESTRUCT& create) {
  // Right in a panel, the loader would put a page in the place of all that the panel has.
  native::Window* const parent = create.parent ? create.parent->nativeWindow() : nullptr;
  auto dialog = std::make_unique<native::Dialog>(this, parent ? &parent->client() : nullptr);
  if (!native::loadDialog(templateFile(), *dialog, helpTopic())) return nullptr;
  return dialog;
}

std::filesystem::path CDialog::templateFile() const {
  return folders::program() / "dialogs" / dialogs::fileOf(templateId_);
}

void CDialog::EndDialog(int result) {
  result_ = result;
  // A modal dialog is left for DoModal to destroy; one made by Create has no loop behind it and
  // goes at once.
  if (isRunning_) {
    isRunning_ = false;
    ShowWindow(SW_HIDE);
  } else {
    DestroyWindow();
  }
}

bool CDialog::UpdateData(bool save) {
  CDataExchange dx(*this, save);
  DoDataExchange(dx);
  return !dx.hasFailed();
}

const MessageMap& CDialog::GetMessageMap() const {
  static const auto map =
      MessageMapOf<CDialog>(CWnd::GetMessageMap())
          .message(WM_INITDIALOG, [](CDialog& self) { return self.OnInitDialog(); })
          .command(IDOK,
                   [](CDialog& self) {
                     // Done here and not in OnOK, so that a class that overrides OnOK also finds
                     // the typed numbers committed.
                     if (self.takeTyped()) self.OnOK();
                   })
          .command(IDCANCEL, [](CDialog& self) { self.OnCancel(); })
          .command(IDCLOSE, [](CDialog& self) { self.OnCancel(); })
          .command(IDHELP, [](CDialog& self) { self.SendMessage(WM_HELP); })
          .message(WM_HELP, [](CDialog& self, WPARAM control) { self.OnHelp(control.low()); })
          .message(WM_HELPHITTEST, [](const CDialog& self) {
            const CWinApp* const app = AfxGetApp();
            return app && app->HasHelp(self.helpTopic()) ? self.helpTopic() : 0;
          });
  return map;
}

LRESULT CDialog::DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  if (message != WM_CLOSE) return CWnd::DefWindowProc(message, wParam, lParam);
  // Closing the window takes the path of the Cancel button, so a derived class that handles
  // IDCANCEL or overrides OnCancel sees both.
  SendMessage(WM_COMMAND, IDCANCEL);
  return 0;
}

bool CDialog::OnInitDialog() {
  UpdateData(false);
  return true;
}

void CDialog::OnHelp(int control) {
  if (CWinApp* app = AfxGetApp()) app->ShowHelp(helpTopic(), control);
}

bool CDialog::takeTyped() {
  const QWidget* widget = native::widgetOf(this);
  if (!widget) return true;
  for (QAbstractSpinBox* each : widget->findChildren<QAbstractSpinBox*>()) {
    auto* const box = dynamic_cast<native::NumericBox*>(each);
    if (!box) continue;
    // The click that has led here may have taken it before.
    const bool isJustTaken = !box->commit() || !box->hasFocus();
    const std::string reason = box->refusal();
    // A box holds the OK back only if commit() answered true, it has the focus and there is a
    // reason to show. The first such box ends the search.
    if (!isJustTaken || reason.empty()) continue;
    AfxMessageBox(reason, MB_OK | MB_ICONEXCLAMATION);
    box->setFocus();
    return false;
  }
  return true;
}

void CDialog::OnOK() {
  if (UpdateData()) EndDialog(IDOK);
}

void CDialog::OnCancel() {
  EndDialog(IDCANCEL);
}

bool CDialog::OnCmdMsg(UINT id, int code, CCmdUI* ui, CommandHandlerInfo* info) {
  // The dialog's own handlers come first, then the parent, then the application. Only ids from
  // 0x8000 to 0xEFFF travel on: IDOK, for instance, stays here, since the parent may have an OK of
  // its own.
  if (CWnd::OnCmdMsg(id, code, ui, info)) return true;
  const bool isCommand = code == CN_COMMAND || code == CN_UPDATE_COMMAND_UI;
  if (!isCommand || !isSharedCommand(id)) return false;
  CWnd* const owner = GetParent();
  if (owner && owner->OnCmdMsg(id, code, ui, info)) return true;
  CWinApp* const app = AfxGetApp();
  return app && app->OnCmdMsg(id, code, ui, info);
}

void CDialog::SetDlgItemText(int id, const std::string& text) {
  // An id without a control is passed over silently, here and in the other functions that work by
  // id; the reading ones then give an empty text or BST_UNCHECKED.
  if (CWnd* item = GetDlgItem(id)) item->SetWindowText(text);
}

std::string CDialog::GetDlgItemText(int id) const {
  const CWnd* item = GetDlgItem(id);
  return item ? item->GetWindowText() : std::string();
}

void CDialog::CheckDlgButton(int id, int check) {
  if (auto* button = GetDlgItem<CButton>(id)) button->SetCheck(check);
}

int CDialog::IsDlgButtonChecked(int id) const {
  const auto* button = GetDlgItem<CButton>(id);
  return button ? button->GetCheck() : BST_UNCHECKED;
}

void CDialog::CheckRadioButton(int first, int last, int checked) {
  // The ids of a row must be consecutive, and last is included. The comparison gives 1 or 0, so
  // the rest of the row is unchecked in the same pass.
  for (int id = first; id <= last; ++id) CheckDlgButton(id, id == checked);
}

int CDialog::GetCheckedRadioButton(int first, int last) const {
  for (int id = first; id <= last; ++id) {
    if (IsDlgButtonChecked(id)) return id;
  }
  return 0;
}

void CDialog::enableItem(int id, bool on) {
  if (CWnd* item = GetDlgItem(id)) item->EnableWindow(on);
}

void CDialog::showItem(int id, bool on) {
  if (CWnd* item = GetDlgItem(id)) item->ShowWindow(on ? SW_SHOW : SW_HIDE);
}

void CDialog::SetDefID(int id) {
  if (auto* button = qobject_cast<QPushButton*>(native::widgetOf(GetDlgItem(id)))) {
    button->setDefault(true);
  }
}

void CDialog::UpdateDialogControls() {
  const QWidget* widget = native::widgetOf(this);
  if (!widget) return;
  for (const QAbstractButton* button : widget->findChildren<QAbstractButton*>()) {
    const auto id = button->property("controlId").toUInt();
    // A button without the property yields 0 and is skipped here, as are ordinary controls, whose
    // state the dialog itself manages.
    if (!isSharedCommand(id)) continue;
    CCmdUI state(id);
    // The command's handlers set the state through OnCmdMsg, which is how a button can follow a
    // command of the parent or the application.
    state.DoUpdate(*this);
    enableItem(int(id), state.isEnabled());
    CheckDlgButton(int(id), state.check());
  }
}
