#include "module/app/WVGApp.h"

#include <cstdio>

#include "base/Log.h"
#include "base/Strings.h"
#include "module/app/IAppHost.h"
#include "module/app/MainWindowPlacement.h"
#include "module/frame/CMainFrame.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"
#include "tools/pick/PickTool.h"
#include "tools/rectangle/RectangleTool.h"
#include "windows/CDocTemplate.h"

WVGApp* g_pVGApp = nullptr;

namespace {

constexpr UINT commandStartupAction = 33356;
/// Each tool is chosen by a command of its own.
constexpr UINT firstTool = 37377;
constexpr UINT lastTool = 40299;

void initializeTools() {
  InitializePickTool();
  InitializeRectangleTool();
}

}  // namespace

WVGApp::WVGApp(IAppHost& host)
    : host_(host), commandLine_(CommandLine::read(host.GetCommandLine())) {
  g_pVGApp = this;
}

WVGApp::~WVGApp() {
  g_pVGApp = nullptr;
}

const MessageMap& WVGApp::GetMessageMap() const {
  static const auto map = MessageMapOf<WVGApp>(CZozivorApp::GetMessageMap())
                              .command(commandStartupAction, &WVGApp::RunStartupAction)
                              .commands(firstTool, lastTool, &WVGApp::OnTool)
                              .updates(firstTool, lastTool, &WVGApp::OnUpdateTool);
  return map;
}

CMainFrame* WVGApp::mainFrame() const {
  return dynamic_cast<CMainFrame*>(m_pMainWnd);
}

bool WVGApp::InitInstance() {
  if (!CZozivorApp::InitInstance()) return false;
  m_pszAppName = GetAppName();
  host_.GetStartupStatus().SetText(loadString(28826));
  reportUnknownSwitches();
  initializeTools();

  if (!CreateDocTemplates() || !CreateMainFrame() || !LoadMainFrame()) return false;
  if (startQuietly()) return true;

  m_pMainWnd->PostMessage(WM_COMMAND, commandStartupAction);
  host_.GetStartupStatus().Close();
  restoreMainWindow(*m_pMainWnd, commandLine_.minimised ? SW_SHOWMINIMIZED : m_nCmdShow);
  return true;
}

int WVGApp::ExitInstance() {
  return CZozivorApp::ExitInstance();
}

void WVGApp::reportUnknownSwitches() const {
  for (const std::string& unknown : commandLine_.unknown) {
    const std::string text = "unknown switch " + unknown + " is ignored";
    std::fprintf(stderr, "pelitrex: %s\n", text.c_str());
    logWarning(text);
  }
}

void WVGApp::OnTool(UINT command) {
  if (const GUID* tool = toolOfCommand(command)) {
    tools::report(SMStartAtState(*tool, SM_START, command));
  }
}

void WVGApp::OnUpdateTool(CCmdUI& ui) {
  IDrawStateMachine* machine = SMGetActiveStateMachine();
  const IDrawState* tool = machine ? machine->GetBaseState() : nullptr;
  ui.Enable(tool && toolOfCommand(ui.m_nID));
  ui.SetCheck(tool && tool->GetCommandID() == ui.m_nID);
}

void WVGApp::RunStartupAction() {
  CDocTemplate& drawings = *docTemplates().front();
  for (const std::string& file : commandLine_.files) drawings.OpenDocumentFile(file);
  if (documents().empty()) drawings.OpenDocumentFile("");
}
