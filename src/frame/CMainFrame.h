// The main window.
#pragma once

#include "framework/WCmnUI_MDIFrameWnd.h"
#include "module/frame/FileDropTarget.h"
#include "module/frame/WAppDataSource.h"

class WCuiOspManager;

class CMainFrame : public WCmnUI_MDIFrameWnd {
 public:
  CMainFrame();
  ~CMainFrame() override;

  /// The palettes at its edge, once the window is made.
  WCuiOspManager& GetOspManager() { return *palettes_; }
  WAppDataSource& GetAppFrameworkDataSource() { return dataSource_; }
  WWorkspaceManager& GetWorkspaceManager() { return workspaces_; }

  void OnIdleUpdateCmdUI() override;
  bool OnCmdMsg(UINT id, int code, CCmdUI* ui = nullptr,
                CommandHandlerInfo* info = nullptr) override;

  void takeDroppedFiles() { dropTarget_.Register(*this); }

 protected:
  const MessageMap& GetMessageMap() const override;
  bool PreTranslateMessage(MSG& message) override;
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
  bool OnCommand(WPARAM wParam, LPARAM lParam) override;
  LRESULT OnCreate(WPARAM wParam, LPARAM lParam);
  void OnClose();
  LRESULT OnQueryEndSession();
  void OnEndSession();
  void OnTimer();
  LRESULT OnActivate(WPARAM isActive);
  /// The status bar says why the window does not answer.
  LRESULT OnEnable(WPARAM isEnabled);
  void OnWindowNew();
  void OnUpdateWindowNew(CCmdUI& ui);

 private:
  void StartWorkspace();
  void keepLayout();

  FileDropTarget dropTarget_;
  WWorkspaceManager workspaces_;
  WAppDataSource dataSource_;
  std::unique_ptr<WCuiOspManager> palettes_;
  std::vector<Subscription> dockerNews_;
  /// As WM_SIZE tells it.
  std::intptr_t windowState_ = SIZE_RESTORED;
};

class WPelitrexMainFrame : public CMainFrame {};
