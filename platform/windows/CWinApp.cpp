/*
 * Runs the main loop and gathers the documents of all templates. Run repeats TakeTurn, which
 * handles waiting messages first and does a piece of idle work only when there were none; the loop
 * blocks in messageLoop::wait() once idle work asks for no further turn.
 */
#include "windows/CWinApp.h"

#include "base/Log.h"
#include "windows/CDocTemplate.h"
#include "windows/CDocument.h"
#include "windows/CFrameWnd.h"
#include "windows/MessageLoop.h"
#include "windows/OpenDocuments.h"
#include "windows/native/Window.h"

namespace {

CWinApp* application = nullptr;

}  // namespace

CWinApp::CWinApp() {
  application = this;
}

CWinApp::~CWinApp() {
  // Another application object may have registered itself since; its entry must stay.
  if (application == this) application = nullptr;
}

CWinApp* AfxGetApp() {
  return application;
}

CWnd* AfxGetMainWnd() {
  return application ? application->GetMainWnd() : nullptr;
}

int CWinApp::Run() {
  for (;;) {
    switch (TakeTurn()) {
      case Turn::busy:
        break;
      case Turn::idle:
        messageLoop::wait();
        break;
      case Turn::quit:
        return ExitInstance();
    }
  }
}

CWinApp::Turn CWinApp::TakeTurn() {
  const auto pumped = messageLoop::pump();
  if (pumped == messageLoop::Pumped::quit) return Turn::quit;
  // Asked before the return for messages, so that a request which came with them is kept: the next
  // quiet turn calls OnIdle with 0 again.
  if (messageLoop::takeIdleRequest()) {
    idleCount_ = 0;
    idleWanted_ = true;
  }
  if (pumped == messageLoop::Pumped::messages) return Turn::busy;
  try {
    if (idleWanted_) idleWanted_ = OnIdle(idleCount_++);
  } catch (const std::exception& error) {
    // The flag is still true when OnIdle throws. Left so, the loop would run into the same failure
    // turn after turn instead of waiting.
    idleWanted_ = false;
    ProcessWndProcException(error, {});
  }
  return idleWanted_ ? Turn::busy : Turn::idle;
}

bool CWinApp::OnIdle(long count) {
  if (count == 0) {
    if (auto* frame = dynamic_cast<CFrameWnd*>(m_pMainWnd)) frame->OnIdleUpdateCmdUI();
  }
  return false;
}

bool CWinApp::IsIdleMessage(const MSG& message) const {
  return message.message != WM_PAINT;
}

bool CWinApp::PreTranslateMessage(MSG& message) {
  // From the window that gets the message up to its top: each may take it.
  for (CWnd* window = CWnd::FromHandle(message.hwnd); window; window = window->GetParent()) {
    if (window->PreTranslateMessage(message)) return true;
    // The keys of the main window's commands are not for those who answer a dialog, or work in a
    // window with commands of its own.
    const QWidget* const widget = native::widgetOf(window);
    const bool isFrame = dynamic_cast<const CFrameWnd*>(window) != nullptr;
    // Tested after the window had its own chance, so a dialog still gets its keys. A document's
    // frame inside the main window is no window of its own to Qt, and the walk goes on from it to
    // the main frame.
    if (widget && (widget->isModal() || (isFrame && widget->isWindow()))) break;
  }
  return false;
}

LRESULT CWinApp::ProcessWndProcException(const std::exception& error, const MSG& message) {
  logError("A message handler failed (" + std::to_string(message.message) + "): " + error.what());
  return 0;
}

void CWinApp::AddDocTemplate(std::unique_ptr<CDocTemplate> made) {
  templates_.push_back(std::move(made));
}

std::vector<CDocument*> CWinApp::documents() const {
  std::vector<CDocument*> all;
  for (const auto& each : templates_) {
    all.insert(all.end(), each->documents().begin(), each->documents().end());
  }
  return all;
}

bool CWinApp::SaveAllModified() {
  return forEachDocument(*this, [](CDocument& document) { return document.SaveModified(); });
}

void CWinApp::CloseAllDocuments() {
  // The comma gives true for each document, whereas SaveAllModified passes on the answer of
  // SaveModified.
  forEachDocument(*this, [](CDocument& document) { return document.OnCloseDocument(), true; });
}
