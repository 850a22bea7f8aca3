#include "framework/WCmnUI_MDIFrameWnd.h"

namespace {

// Lists in the Window menu: the toolbars, and the open windows.
constexpr UINT firstToolbar = 59393, lastToolbar = 59424;
constexpr UINT firstWindow = 65280, lastWindow = 65379;

}  // namespace

WCmnUI_MDIFrameWnd::WCmnUI_MDIFrameWnd() : WCmnUI_FrameWrkMgr(static_cast<CMDIFrameWnd&>(*this)) {}

const MessageMap& WCmnUI_MDIFrameWnd::GetMessageMap() const {
  using Frame = WCmnUI_MDIFrameWnd;
  static const auto map = MessageMapOf<Frame>(CMDIFrameWnd::GetMessageMap())
                              .message(WM_CREATE, &Frame::OnCreate)
                              .commands(firstToolbar, lastToolbar, &Frame::OnToolbar)
                              .updates(firstToolbar, lastToolbar, &Frame::OnUpdateToolbar)
                              .commands(firstWindow, lastWindow, &Frame::OnOpenWindow)
                              .updates(firstWindow, lastWindow, &Frame::OnUpdateOpenWindow);
  return map;
}

LRESULT WCmnUI_MDIFrameWnd::OnCreate(WPARAM wParam, LPARAM lParam) {
  if (CMDIFrameWnd::OnCreate(wParam, lParam).number() == -1) return -1;
  Load();
  return 0;
}

void WCmnUI_MDIFrameWnd::RecalcLayout(bool notify) {
  CMDIFrameWnd::RecalcLayout(notify);
  fitPanels();
}

void WCmnUI_MDIFrameWnd::OnIdleUpdateCmdUI() {
  refresh();
}

void WCmnUI_MDIFrameWnd::OnToolbar(UINT command) {
  toggleToolbar(command - firstToolbar);
}

void WCmnUI_MDIFrameWnd::OnUpdateToolbar(CCmdUI& ui) {
  const auto all = toolbars();
  const size_t place = ui.m_nID - firstToolbar;
  if (place >= all.size()) return;
  ui.SetText(all[place].name);
  ui.SetCheck(all[place].isVisible);
}

void WCmnUI_MDIFrameWnd::OnOpenWindow(UINT command) {
  const auto windows = mdiChildren();
  const size_t place = command - firstWindow;
  if (place < windows.size()) MDIActivate(*windows[place]);
}

void WCmnUI_MDIFrameWnd::OnUpdateOpenWindow(CCmdUI& ui) {
  const auto windows = mdiChildren();
  const size_t place = ui.m_nID - firstWindow;
  if (place >= windows.size()) return;
  ui.SetText(windows[place]->GetWindowText());
  ui.SetCheck(windows[place] == MDIGetActive());
}
