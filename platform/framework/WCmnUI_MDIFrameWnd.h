// The main window with its menus, bars and panels, made from the user's workspace. Everything in
// them sends WM_COMMAND and is enabled, checked and named by update handlers.
#pragma once

#include "framework/WCmnUI_FrameWrkMgr.h"

class WCmnUI_MDIFrameWnd : public CMDIFrameWnd, public WCmnUI_FrameWrkMgr {
 public:
  WCmnUI_MDIFrameWnd();

  void RecalcLayout(bool notify = true) override;
  void OnIdleUpdateCmdUI() override;
  /// The commands of panels are handled here.
  bool OnCmdMsg(UINT id, int code, CCmdUI* ui = nullptr,
                CommandHandlerInfo* info = nullptr) override;
  /// Fields and lists beside the drawing keep the keys that they need.
  bool PreTranslateMessage(MSG& message) override;

 protected:
  const MessageMap& GetMessageMap() const override;
  LRESULT OnCreate(WPARAM wParam, LPARAM lParam);

 private:
  void OnBarMenu();
  void OnNextArea(UINT command);
  void OnArrange(UINT command);
  void OnUpdateArrange(CCmdUI& ui);
  void OnToolbar(UINT command);
  void OnUpdateToolbar(CCmdUI& ui);
  void OnOpenWindow(UINT command);
  void OnUpdateOpenWindow(CCmdUI& ui);
};
