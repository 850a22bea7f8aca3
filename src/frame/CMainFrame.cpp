#include "module/frame/CMainFrame.h"
#include "module/docview/WVGDoc.h"

#include "application/DefaultStyles.h"
#include "application/Status.h"
#include "base/Folders.h"
#include "base/Log.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "document/UnderWay.h"
#include "framework/Commands.h"
#include "framework/WDrawDockPPage.h"
#include "module/app/IDrawComponentManager.h"
#include "module/app/MainWindowPlacement.h"
#include "module/app/Moments.h"
#include "module/app/News.h"
#include "module/app/WPelitrexApp.h"
#include "module/docview/tasks/LastingTasks.h"
#include "module/frame/CommandGates.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/FrameCommands.h"
#include "module/frame/Palettes.h"
#include "module/frame/PropertyFields.h"
#include "module/frame/SoundEvents.h"
#include "module/frame/TryOut.h"
#include "module/frame/TypedValue.h"
#include "module/frame/WSUToolboxOptionsPage.h"
#include "module/frame/WStyleCategory.h"
#include "names/commands.h"
#include "names/texts/frame.h"
#include "panels/UserLibrary.h"
#include "panels/WCuiOspManager.h"
#include "tools/base/StandardResponse.h"
#include "tools/base/StateMachine.h"
#include "windows/CDocTemplate.h"
#include "windows/ClassicCursors.h"
#include "windows/FrameTitle.h"
#include "windows/HeldKeys.h"
#include "windows/Keys.h"
#include "windows/transfer/COleDataSource.h"

namespace {

/// F8, held at the start, brings back the workspace as it was delivered.
constexpr int resetKey = VK_F1 + 7;

}  // namespace

CMainFrame::CMainFrame() {
  title_ = g_pVGApp->GetAppName();
  registerArrangeFields(*this);
  registerColourFields(*this);
  registerDrawingFields(*this);
  registerLauncherButton(*this);
  registerOutlineFields(*this);
  registerPageFields(*this);
  registerShapeFields(*this);
  registerFormFields(*this);
  registerToolFields(*this);
  registerSmoothingFields(*this);
  registerStatusFields(*this);
  registerZoomField(*this);
  registerPaletteDocker(*this);
  registerWorkspacePage(*this);
  registerCustomisePages(*this);
  registerToolboxPage(*this);
  for (const auto add : featureFields()) add(*this);
  choosePropertyBar = &::choosePropertyBar;
  describeCommand = [](UINT command) {
    const std::string style = WStyleCategory::itemOf(command);
    return style.empty() ? style : WStyleCategory::GetDescription(style);
  };
  tryOut = &tryWhileHeld;
  panels::loadUserLibrary();
  useClassicCursors(g_pVGApp->GetAppPrefs().GetUseTraditionalCursor());
  RegisterSoundEvents();
  StartWorkspace();
}

CMainFrame::~CMainFrame() {
  typed_value::release();
}

void CMainFrame::StartWorkspace() {
  const bool resets = isFunctionKeyHeld(resetKey) || g_pVGApp->commandLine().factoryWorkspace;
  const Settings settings(g_pVGApp->settingsFile());
  workspaces_.Initialize({.userFolder = folders::userData() / "workspaces",
                          .factoryReset = resets,
                          .networkFolder = settings.text("Workspaces", "Network").value_or(""),
                          .bootFolder = folders::program() / "workspaces"});
  if (resets) resetDefaultStyles();
  useWorkspaces(workspaces_);
}

const MessageMap& CMainFrame::GetMessageMap() const {
  static const auto map = [this] {
    FrameCommands map(WCmnUI_MDIFrameWnd::GetMessageMap());
    addBarCommands(map);
    addFillCommands(map);
    addOutlineCommands(map);
    addPaletteCommands(map);
    addStyleListCommands(map);
    addFeatureCommands(map);
    map.message(WM_CREATE, &CMainFrame::OnCreate)
        .message(WM_CLOSE, &CMainFrame::OnClose)
        .message(WM_QUERYENDSESSION, &CMainFrame::OnQueryEndSession)
        .message(WM_ENDSESSION, &CMainFrame::OnEndSession)
        .message(WM_ACTIVATE, &CMainFrame::OnActivate)
        .message(WM_ENABLE, &CMainFrame::OnEnable)
        .message(WM_TIMER, &CMainFrame::OnTimer);
    map.command(cmd::newWindow, &CMainFrame::OnWindowNew)
        .update(cmd::newWindow, &CMainFrame::OnUpdateWindowNew);
    return map;
  }();
  return map;
}

LRESULT CMainFrame::OnCreate(WPARAM wParam, LPARAM lParam) {
  // Their panel may be among those that come back.
  palettes_ = std::make_unique<WCuiOspManager>(*this, makeColourUser());
  if (WCmnUI_MDIFrameWnd::OnCreate(wParam, lParam).number() == -1) return -1;
  showBar(framework::statusBar, g_pVGApp->GetAppPrefs().GetShowStatusLine());
  dockerNews_ = followNewsInDockers();
  return 0;
}

bool CMainFrame::PreTranslateMessage(MSG& message) {
  if (message.message == WM_KEYDOWN) typed_value::release();
  const bool isEscape = message.message == WM_KEYDOWN && message.wParam.number() == VK_ESCAPE;
  // What is being dragged out of a panel stays there.
  if (isEscape && dynamic_cast<const WDrawDockPPage*>(GetCapture())) {
    ReleaseCapture();
    return true;
  }
  if (WCmnUI_MDIFrameWnd::PreTranslateMessage(message)) return true;
  return isEscape && !GetCapture() && takeEscape();
}

LRESULT CMainFrame::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  const LRESULT answer = WCmnUI_MDIFrameWnd::WindowProc(message, wParam, lParam);
  if (message == WM_SIZE && std::exchange(windowState_, wParam.number()) != wParam.number())
    news().windowStateChanged.tell();
  return answer;
}

bool CMainFrame::OnCommand(WPARAM wParam, LPARAM lParam) {
  playSoundOfCommand(wParam.low());
  // Controls that still show what they would change tell a code.
  if (wParam.high() == 0) {
    if (WVGDoc* const document = GetActiveVGDoc();
        document && !tools::leavesHandAlone(wParam.low()))
      document::leave(*document, document::Ground::attention);
    news().commandChosen.tell(wParam.low());
  }
  return WCmnUI_MDIFrameWnd::OnCommand(wParam, lParam);
}

bool CMainFrame::OnCmdMsg(UINT id, int code, CCmdUI* ui, CommandHandlerInfo* info) {
  if (info || !isCommandBlocked(id)) {
    if (WCmnUI_MDIFrameWnd::OnCmdMsg(id, code, ui, info)) return true;
    IDrawComponentManager* const components = GetAppComponentManager();
    if (!components || !GetActiveVGDoc() || !components->RouteCommand(id, code, ui, info)) {
      return false;
    }
    if (info) info->target = this;
    return true;
  }
  if (code == CN_UPDATE_COMMAND_UI && ui) {
    // It keeps its mark and its text.
    WCmnUI_MDIFrameWnd::OnCmdMsg(id, code, ui, info);
    ui->Enable(false);
  }
  return true;
}

void CMainFrame::OnIdleUpdateCmdUI() {
  dataSource_.SynchroniseActiveTool();
  updateFrameTitles(*this);
  WCmnUI_MDIFrameWnd::OnIdleUpdateCmdUI();
  typed_value::hold(*this);
}

void CMainFrame::keepLayout() {
  if (!IsWindowVisible()) return;
  rememberMainWindow(*this);
  if (const Result kept = Save(); !kept) logError(kept.reason());
}

void CMainFrame::OnClose() {
  if (!g_pVGApp->QueryCloseApplication()) return;
  askQuestionsOfEnd();
  WaitForLastingTasks();
  NotifyDockersAppClosing();
  keepLayout();
  WCmnUI_MDIFrameWnd::OnClose();
}

LRESULT CMainFrame::OnQueryEndSession() {
  if (!static_cast<WPelitrexApp*>(g_pVGApp)->agreesToEnd()) return false;
  // Nobody may be left to wait for them when the session ends.
  WaitForLastingTasks();
  return true;
}

void CMainFrame::OnEndSession() {
  g_pVGApp->OnEndSession();
  COleDataSource::FlushClipboard();
  keepLayout();
}

LRESULT CMainFrame::OnActivate(WPARAM isActive) {
  if (isActive.number()) tellMoment(Moment::activated);
  return Default();
}

LRESULT CMainFrame::OnEnable(WPARAM isEnabled) {
  const std::string waits = loadString(texts::dialogIsOpen);
  if (!isEnabled.number()) {
    StatusSetMessageText(waits);
  } else if (StatusGetMessageText() == waits) {
    StatusClearMessageText();
  }
  return Default();
}

void CMainFrame::OnTimer() {
  tellMoment(Moment::everyMinute);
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
