// The main window with its menus, toolbars, toolbox and status bar, made from the user's workspace.
// Everything in them sends WM_COMMAND and is enabled, checked and named by update handlers.
#pragma once

#include "windows/CFrameWnd.h"

namespace framework {
class Bars;
}

class WCmnUI_MDIFrameWnd : public CMDIFrameWnd {
 public:
  WCmnUI_MDIFrameWnd();
  ~WCmnUI_MDIFrameWnd() override;

  void OnIdleUpdateCmdUI() override;

 protected:
  const MessageMap& GetMessageMap() const override;
  LRESULT OnCreate(WPARAM wParam, LPARAM lParam);
  void OnDestroy();

 private:
  std::unique_ptr<framework::Bars> bars_;
};
