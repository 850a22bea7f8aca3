#include "module/frame/CMainFrame.h"

#include "base/Log.h"
#include "module/app/MainWindowPlacement.h"
#include "module/app/WVGApp.h"
#include "module/docservices/AutoBackup.h"
#include "module/frame/ColourColumn.h"
#include "module/frame/PropertyFields.h"

CMainFrame::CMainFrame() {
  title_ = g_pVGApp->GetAppName();
  registerArrangeFields(*this);
  registerOutlineFields(*this);
  registerPageFields(*this);
  registerShapeFields(*this);
  registerStatusFields(*this);
  registerTextFields(*this);
  registerZoomField(*this);
  registerColumn(ColourColumn::width, [](CWnd& parent) {
    auto column = std::make_unique<ColourColumn>();
    column->Create(&parent, {0, 0, ColourColumn::width, 100});
    return column;
  });
  choosePropertyBar = &::choosePropertyBar;
}

const MessageMap& CMainFrame::GetMessageMap() const {
  static const auto map = MessageMapOf<CMainFrame>(WCmnUI_MDIFrameWnd::GetMessageMap())
                              .message(WM_CLOSE, &CMainFrame::OnClose)
                              .message(WM_TIMER, &CMainFrame::OnTimer);
  return map;
}

void CMainFrame::OnClose() {
  if (!g_pVGApp->SaveAllModified()) return;
  if (IsWindowVisible()) {
    rememberMainWindow(*this);
    if (const Result kept = Save(); !kept) logError(kept.reason());
  }
  WCmnUI_MDIFrameWnd::OnClose();
}

// The window has one timer.
void CMainFrame::OnTimer() {
  AutoBackupTimerProc();
}
