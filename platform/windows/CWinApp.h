// The application: one for a program. It owns the message loop, the document templates and the way
// in which messages to the user are shown.
#pragma once

#include <exception>
#include <memory>
#include <string>
#include <vector>

#include "windows/CWnd.h"

class CDocTemplate;
class CDocument;

/// Buttons, icon and default button of a message box, added up.
constexpr UINT MB_OK = 0x0;
constexpr UINT MB_OKCANCEL = 0x1;
constexpr UINT MB_ABORTRETRYIGNORE = 0x2;
constexpr UINT MB_YESNOCANCEL = 0x3;
constexpr UINT MB_YESNO = 0x4;
constexpr UINT MB_RETRYCANCEL = 0x5;
constexpr UINT MB_ICONHAND = 0x10;
constexpr UINT MB_ICONQUESTION = 0x20;
constexpr UINT MB_ICONEXCLAMATION = 0x30;
constexpr UINT MB_ICONINFORMATION = 0x40;
constexpr UINT MB_DEFBUTTON2 = 0x100;
constexpr UINT MB_DEFBUTTON3 = 0x200;

/// A box below a message, such as "Do not show this again".
struct TickBox {
  std::string text;
  bool on = false;
};

/// What a message box shows.
struct MessageToUser {
  std::string text;
  UINT type = MB_OK;
  /// Opened by a button of its own; 0 for none.
  int helpId = 0;
  /// The program's name where it is empty.
  std::string caption = {};
  /// Without one the box belongs to the dialog that is open, or to the main window.
  CWnd* owner = nullptr;
  TickBox* tick = nullptr;
};

constexpr int IDOK = 1;
constexpr int IDCANCEL = 2;
constexpr int IDABORT = 3;
constexpr int IDRETRY = 4;
constexpr int IDIGNORE = 5;
constexpr int IDYES = 6;
constexpr int IDNO = 7;
constexpr int IDCLOSE = 8;
constexpr int IDHELP = 9;
/// The button that applies and leaves the dialog open.
constexpr int ID_APPLY_NOW = 12321;

class CWinApp : public CCmdTarget {
 public:
  CWinApp();
  ~CWinApp() override;

  virtual bool InitApplication() { return true; }
  virtual bool InitInstance() { return true; }
  /// Runs the main loop; the answer is the exit code, which ExitInstance gives.
  virtual int Run();
  virtual int ExitInstance() { return m_exitCode; }

  /// A part of the main loop, for loops inside it: handles what waits, or does a piece of idle
  /// work.
  enum class Turn { busy, idle, quit };
  Turn TakeTurn();

  /// Called when no message waits: with 0 after a message, then growing. True asks for another
  /// turn.
  virtual bool OnIdle(long count);
  /// Whether a message starts idle work again.
  virtual bool IsIdleMessage(const MSG& message) const;
  virtual bool PreTranslateMessage(MSG& message);
  /// A message that was posted to no window.
  virtual void OnThreadMessage(const MSG&) {}
  /// An exception that left a message's handler.
  virtual LRESULT ProcessWndProcException(const std::exception& error, const MSG& message);

  /// Shows a text and waits for the answer.
  virtual int DoMessageBox(const std::string& prompt, UINT type, int helpId,
                           TickBox* tick = nullptr);

  /// Whether there is help on a dialog or a message, by its number; 0 for help at all. Without it
  /// there is no Help button.
  virtual bool HasHelp(int /*topic*/) const { return false; }
  /// Opens the help at the topic of a dialog, or of one of its controls.
  virtual void ShowHelp(int /*dialog*/, int /*control*/) {}

  CWnd* GetMainWnd() const { return m_pMainWnd; }

  void AddDocTemplate(std::unique_ptr<CDocTemplate> made);
  const std::vector<std::unique_ptr<CDocTemplate>>& docTemplates() const { return templates_; }
  std::vector<CDocument*> documents() const;
  int GetOpenDocumentCount() const { return static_cast<int>(documents().size()); }
  /// Asks for each changed document whether to save it; false when the user cancels.
  virtual bool SaveAllModified();
  void CloseAllDocuments();

  CWnd* m_pMainWnd = nullptr;
  std::string m_pszAppName;
  int m_nCmdShow = SW_SHOWNORMAL;
  int m_exitCode = 0;

 private:
  std::vector<std::unique_ptr<CDocTemplate>> templates_;
  long idleCount_ = 0;
  bool idleWanted_ = true;
};

/// The application, from its construction to its destruction; null outside.
CWinApp* AfxGetApp();
CWnd* AfxGetMainWnd();

int AfxMessageBox(const std::string& prompt, UINT type = MB_OK, int helpId = 0,
                  TickBox* tick = nullptr);

/// The box itself, whatever the application would make of the message.
int ShowMessageBox(const MessageToUser& message);

/// Tells by a sound that something cannot be done.
void MessageBeep();
