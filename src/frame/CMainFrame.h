// The main window.
#pragma once

#include "framework/WCmnUI_MDIFrameWnd.h"
#include "module/frame/FileDropTarget.h"

class CMainFrame : public WCmnUI_MDIFrameWnd {
 public:
  CMainFrame();

  void takeDroppedFiles() { dropTarget_.Register(*this); }

 protected:
  const MessageMap& GetMessageMap() const override;
  void OnClose();
  LRESULT OnQueryEndSession();
  void OnEndSession();
  void OnTimer();
  void OnWindowNew();
  void OnUpdateWindowNew(CCmdUI& ui);

 private:
  void keepLayout();

  FileDropTarget dropTarget_;
};

class WPelitrexMainFrame : public CMainFrame {};
