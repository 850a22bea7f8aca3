#include "module/frame/CMainFrame.h"

#include "base/Log.h"
#include "module/app/MainWindowPlacement.h"
#include "module/app/WVGApp.h"
#include "module/docservices/AutoBackup.h"
#include "module/frame/ColourColumn.h"
#include "module/frame/PropertyFields.h"
#include "windows/CDocTemplate.h"

CMainFrame::CMainFrame() {
  title_ = g_pVGApp->GetAppName();
  registerArrangeFields(*this);
  registerDrawingFields(*this);
  registerLayerField(*this);
  registerOutlineFields(*this);
  registerPageFields(*this);
  registerShapeFields(*this);
  registerToolFields(*this);
  registerSmoothingFields(*this);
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
                              .message(WM_QUERYENDSESSION, &CMainFrame::OnQueryEndSession)
                              .message(WM_ENDSESSION, &CMainFrame::OnEndSession)
                              .message(WM_TIMER, &CMainFrame::OnTimer)
                              .command(57648, &CMainFrame::OnWindowNew)
                              .update(57648, &CMainFrame::OnUpdateWindowNew);
  return map;
}

void CMainFrame::keepLayout() {
  if (!IsWindowVisible()) return;
  rememberMainWindow(*this);
  if (const Result kept = Save(); !kept) logError(kept.reason());
}

void CMainFrame::OnClose() {
  if (!g_pVGApp->QueryCloseApplication()) return;
  keepLayout();
  WCmnUI_MDIFrameWnd::OnClose();
}

LRESULT CMainFrame::OnQueryEndSession() {
  return g_pVGApp->QueryCloseApplication();
}

void CMainFrame::OnEndSession() {
  g_pVGApp->OnEndSession();
  keepLayout();
}

// The window has one timer.
void CMainFrame::OnTimer() {
  AutoBackupTimerProc();
  g_pVGApp->CheckLowMemory();
}

void CMainFrame::OnWindowNew() {
  CDocument* document = GetActiveDocument();
  if (!document) return;
  CDocTemplate& drawings = *g_pVGApp->docTemplates().front();
  if (CFrameWnd* frame = drawings.CreateNewFrame(*document, MDIGetActive())) {
    drawings.InitialUpdateFrame(*frame, *document);
  }
}

void CMainFrame::OnUpdateWindowNew(CCmdUI& ui) {
  ui.Enable(GetActiveDocument() != nullptr);
}
