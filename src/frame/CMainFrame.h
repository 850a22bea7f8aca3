// The main window.
#pragma once

#include "framework/WCmnUI_MDIFrameWnd.h"

class CMainFrame : public WCmnUI_MDIFrameWnd {
 public:
  CMainFrame();

 protected:
  const MessageMap& GetMessageMap() const override;
  void OnClose();
  void OnTimer();
};

class WPelitrexMainFrame : public CMainFrame {};
