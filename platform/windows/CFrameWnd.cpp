/*
 * Runs the frame window around a view. LoadFrame creates the window, and OnCreate makes the view
 * while that is going on. Commands go to the active view, then to the frame and last to the
 * application; keys that match an accelerator become commands on the same way. Closing asks the
 * document first, and the end of the main window ends the program's message loop.
 */
#include "windows/CFrameWnd.h"

#include <QMainWindow>

#include "windows/CDocument.h"
#include "windows/CView.h"
#include "windows/CWinApp.h"
#include "windows/FrameTitle.h"
#include "windows/Keys.h"
#include "windows/MessageLoop.h"
#include "windows/native/Focus.h"
#include "windows/native/Window.h"

CFrameWnd::CFrameWnd() = default;

bool CFrameWnd::LoadFrame(int resourceId, std::uint32_t style, CWnd* parent,
                          CCreateContext* context) {
  resourceId_ = resourceId;
  // OnCreate reads the context while CreateEx runs. It is cleared afterwards because it belongs to
  // the caller and may be a local variable there.
  context_ = context;
  CREATESTRUCT create;
  create.style = style;
  create.parent = parent;
  create.title = title_;
  const bool made = CreateEx(std::move(create));
  context_ = nullptr;
  return made;
}

std::unique_ptr<native::Window> CFrameWnd::makeNative(const CREATESTRUCT& create) {
  return std::make_unique<native::Native<QMainWindow>>(this, native::widgetOf(create.parent));
}

const MessageMap& CFrameWnd::GetMessageMap() const {
  // Built at the first call and shared by all frames.
  static const auto map = MessageMapOf<CFrameWnd>(CWnd::GetMessageMap())
                              .message(WM_CREATE, &CFrameWnd::OnCreate)
                              .message(WM_CLOSE, &CFrameWnd::OnClose)
                              .message(WM_DESTROY, &CFrameWnd::OnDestroy)
                              .message(WM_SIZE, &CFrameWnd::OnSize)
                              .message(WM_SYSCOMMAND, &CFrameWnd::OnSysCommand);
  return map;
}

LRESULT CFrameWnd::OnCreate(WPARAM, LPARAM lParam) {
  auto* create = lParam.record<CREATESTRUCT>();
  // An answer of -1 to WM_CREATE makes the creation fail, and LoadFrame then reports false.
  if (!create || !OnCreateClient(*create, context_)) return -1;
  RecalcLayout();
  return 0;
}

bool CFrameWnd::OnCreateClient(CREATESTRUCT&, CCreateContext* context) {
  // A frame without a context is complete without a view.
  if (!context || !context->makeView) return true;
  CView* view = context->makeView();
  if (!view->Create(this, {}, AFX_IDW_PANE_FIRST)) return false;
  if (context->document) context->document->AddView(*view);
  // The view becomes the active one here without being told through OnActivateView.
  SetActiveView(view, false);
  return true;
}

void CFrameWnd::SetActiveView(CView* view, bool notify) {
  // Exchanged before anybody is told, so that the handlers already find the new view.
  CView* const old = std::exchange(activeView_, view);
  if (!notify || old == view) return;
  if (old) old->OnActivateView(false, view, old);
  // The old view's handler may have chosen yet another view; then this one must not be told that
  // it is active.
  if (view && activeView_ == view) view->OnActivateView(true, view, old);
}

CDocument* CFrameWnd::GetActiveDocument() const {
  return activeView_ ? activeView_->GetDocument() : nullptr;
}

void CFrameWnd::ActivateFrame(int showCommand) {
  ShowWindow(showCommand == -1 ? SW_SHOW : showCommand);
  BringWindowToTop();
}

void CFrameWnd::RecalcLayout(bool) {
  const QWidget* widget = native::widgetOf(this);
  // A QMainWindow has a layout of its own. In other widgets the pane is made to fill the client
  // area here.
  if (!widget || dynamic_cast<const QMainWindow*>(widget)) return;
  if (CWnd* pane = GetDlgItem(AFX_IDW_PANE_FIRST)) pane->MoveWindow(GetClientRect());
}

void CFrameWnd::OnUpdateFrameTitle(bool addToTitle) {
  std::string title = title_;
  const CDocument* document = GetActiveDocument();
  if (addToTitle && document) title = frameTitle(*document) + " – " + title_;
  // The text is set only when it differs, as this runs each time the document's views change.
  if (title != GetWindowText()) SetWindowText(title);
}

void CFrameWnd::setAccelerators(std::vector<Accelerator> accelerators) {
  accelerators_ = std::move(accelerators);
}

bool CFrameWnd::PreTranslateMessage(MSG& message) {
  if (message.message != WM_KEYDOWN && message.message != WM_SYSKEYDOWN) return false;
  const auto key = static_cast<int>(message.wParam.number());
  for (const Accelerator& each : accelerators_) {
    // The modifiers must match exactly: with Shift held as well, an accelerator for Ctrl+S does
    // not apply.
    if (each.key != key || each.control != isKeyDown(VK_CONTROL) ||
        each.shift != isKeyDown(VK_SHIFT) || each.alt != isKeyDown(VK_MENU)) {
      continue;
    }
    // False leaves the key to the field that has the focus, and later accelerators for the same
    // key are not tried.
    if (each.onlyOutsideText && native::areLettersTaken()) return false;
    if (each.control && !each.shift && !each.alt && native::isKeyOfField(key)) return false;
    CCmdUI state(each.command);
    // The state is asked at the moment of the key press. A disabled command does not run, but its
    // key still counts as used.
    state.DoUpdate(*this);
    if (state.isEnabled()) SendMessage(WM_COMMAND, each.command);
    return true;
  }
  return false;
}

bool CFrameWnd::OnCmdMsg(UINT id, int code, CCmdUI* ui, CommandHandlerInfo* info) {
  if (activeView_ && activeView_->OnCmdMsg(id, code, ui, info)) return true;
  if (CWnd::OnCmdMsg(id, code, ui, info)) return true;
  CWinApp* app = AfxGetApp();
  return app && app->OnCmdMsg(id, code, ui, info);
}

void CFrameWnd::OnClose() {
  CDocument* document = GetActiveDocument();
  // When the document refuses, the window simply stays open.
  if (document && !document->CanCloseFrame(this)) return;
  CWinApp* app = AfxGetApp();
  if (app && app->m_pMainWnd == this) {
    if (!document && !app->SaveAllModified()) return;
    ShowWindow(SW_HIDE);
    app->CloseAllDocuments();
  }
  DestroyWindow();
}

void CFrameWnd::OnDestroy() {
  CWinApp* app = AfxGetApp();
  if (app && app->m_pMainWnd == this) {
    // Cleared so that nobody finds a destroyed window through the application. Only the main
    // window posts the quit message; other frames can go while the program runs on.
    app->m_pMainWnd = nullptr;
    PostQuitMessage(app->m_exitCode);
  }
  Default();
}

LRESULT CFrameWnd::OnSize() {
  const LRESULT answer = Default();
  // After the default handling, because the layout reads the client area.
  RecalcLayout();
  return answer;
}

void CFrameWnd::OnSysCommand(WPARAM command) {
  // Windows uses the low four bits of a system command itself, so they are masked out: 0xF012 is
  // compared as 0xF010.
  switch (command.number() & 0xFFF0) {
    case SC_MINIMIZE:
      ShowWindow(SW_SHOWMINIMIZED);
      break;
    case SC_MAXIMIZE:
      ShowWindow(SW_SHOWMAXIMIZED);
      break;
    case SC_RESTORE:
      ShowWindow(SW_RESTORE);
      break;
    case SC_CLOSE:
      // Goes through OnClose, so that the document can still refuse.
      SendMessage(WM_CLOSE);
      break;
    default:
      Default();
  }
}
