/*
 * Starts, runs and ends the program around one WVGApp, which its constructor puts into g_pVGApp.
 * InitInstance hands over to a program already running, starts quietly, or opens the main window
 * and posts the command that shows waiting troubles and begins the work. While the program runs,
 * OnIdle carries out requests of other starts and does work that was put off until the user rests.
 * ExitInstance keeps the settings first and then takes the services down.
 */
#include "module/app/WVGApp.h"

#include <cstdio>
#include <system_error>

#include "application/OtherStarts.h"
#include "application/text/OnscreenText.h"
#include "base/Folders.h"
#include "base/Log.h"
#include "base/Strings.h"
#include "com/PluginLibrary.h"
#include "framework/HelpWindow.h"
#include "module/app/AppCommands.h"
#include "module/app/HelpTopics.h"
#include "module/app/IAppHost.h"
#include "module/app/IDrawComponentManager.h"
#include "module/app/MainWindowPlacement.h"
#include "module/app/Messages.h"
#include "module/app/Moments.h"
#include "module/app/News.h"
#include "module/app/Requests.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/docview/files/OpeningBeside.h"
#include "module/docview/tasks/LastingTasks.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "module/selection/ZAdadToolbarCommands.h"
#include "module/states/ShapingPick.h"
#include "module/states/TargetPicking.h"
#include "names/commands.h"
#include "names/texts/start.h"
#include "names/texts/text.h"
#include "windows/CDocTemplate.h"
#include "windows/dialogs/DialogTurn.h"

WVGApp* g_pVGApp = nullptr;

namespace {

constexpr UINT taskProgress = 0x5300;
constexpr int aMinute = 60'000;

}  // namespace

WVGApp::WVGApp(IAppHost& host)
    : host_(host), commandLine_(CommandLine::read(host.GetCommandLine())) {
  g_pVGApp = this;
  // It reads the global and captures nothing, so it can still be called after the application is
  // gone; the answer is then true.
  DialogTurn::hasUser = [] { return !g_pVGApp || g_pVGApp->host().hasUser(); };
}

WVGApp::~WVGApp() {
  g_pVGApp = nullptr;
}

const MessageMap& WVGApp::GetMessageMap() const {
  // Built at the first call and then shared. The handlers written here get the application as an
  // argument and do not capture this.
  static const auto map = [this] {
    AppCommands map(CZozivorApp::GetMessageMap());
    map.command(cmd::startupAction, [](WVGApp& app) {
      // Behind a message or the start dialog nothing looks as if it could be used.
      if (CMainFrame* frame = app.mainFrame()) frame->OnIdleUpdateCmdUI();
      app.troubles_.tellOfStart();
      tellMoment(Moment::ready);
      // Whoever asks for help wants to read.
      if (!app.commandLine_.help) app.RunStartupAction();
    });
    map.command(cmd::help, [](WVGApp& app) {
      const int topic = helpTopicAtFocus();
      topic == 0 ? app.ShowHelpPlace(manualOnWork()) : app.HtmlHelp(topic);
    });
    map.command(cmd::helpOnWindow, [](WVGApp& app) { app.HtmlHelp(0); })
        .command(cmd::alsoHelp, [](WVGApp& app) { app.HtmlHelp(0); })
        .command(cmd::whatsThis, [](WVGApp&) { AskWhatsThis(); });
    addDefaultSettingsCommand(map);
    addLauncherCommands(map);
    addSnappingCommands(map);
    addToolCommands(map);
    addToolGroupCommands(map);
    addWindowCommands(map);
    addFeatureCommands(map);
    return map;
  }();
  return map;
}

const IVGToolbarCommands* WVGApp::GetToolbarCommands() {
  static const ZAdadToolbarCommands commands;
  return &commands;
}

std::filesystem::path WVGApp::settingsFile() const {
  return folders::settings() / GetIniFileName();
}

CMainFrame* WVGApp::mainFrame() const {
  return dynamic_cast<CMainFrame*>(m_pMainWnd);
}

bool WVGApp::IsInAnimationMode() const {
  const WVGDoc* const drawing = GetActiveVGDoc();
  const CMainFrame* const frame = mainFrame();
  return (drawing && drawing->GetLastFrameUsed() > 1) ||
         (frame && frame->dockerWindow(dockerIds::animation));
}

void WVGApp::setActiveView(WVGView* view) {
  // Must be taken before the exchange, to be compared with the drawing after it. Going from one
  // view to another of the same drawing tells only activeViewChanged; setting the same view again
  // tells nothing.
  const WVGDoc* const before = GetActiveVGDoc();
  if (std::exchange(activeView_, view) == view) return;
  if (GetActiveVGDoc() != before) news().activeDocumentChanged.tell();
  news().activeViewChanged.tell();
}

bool WVGApp::InitInstance() {
  if (!CZozivorApp::InitInstance()) return false;
  if (commandLine_.help) std::puts(loadString(texts::startUsage).c_str());
  // Without files a running program may make its offer; with files they are handed over only if
  // dde is set. When either succeeds, this process ends with code 0 and skips all steps below.
  if (commandLine_.files.empty() ? showsOfferOfRunningProgram()
                                 : commandLine_.dde && handToRunningProgram(commandLine_)) {
    m_exitCode = 0;
    return false;
  }
  m_pszAppName = GetAppName();
  IStartupStatus& status = host_.GetStartupStatus();
  status.SetText(loadString(texts::readingSettings));
  troubles_.checkStart(commandLine_, settingsFile());
  readPreferences(settingsFile());
  CWnd::EnableToolTips(GetAppPrefs().GetShowPopUpHelp());
  status.SetText(loadString(texts::gettingToolsReady));
  initializeTargetPicking();
  initializeShapingPick();

  status.SetText(loadString(texts::makingMainWindow));
  if (!CreateDocTemplates() || !CreateMainFrame() || !LoadMainFrame()) return false;
  pen_ = makeCom<WPenTablet>();
  mainFrame()->takeDroppedFiles();
  // A quiet start goes without the minute timer, the startup command, the link to other starts and
  // the restoring of the window. otherStarts_ then stays null, which OnIdle checks.
  if (startQuietly()) return true;

  // What the user has set counts also when the program comes to a bad end.
  onMoment(Moment::everyMinute, [] { g_pVGApp->keepPreferences(); });
  tellMoment(Moment::started);
  m_pMainWnd->SetTimer(1, aMinute);
  // Posted, not sent: it runs from the message loop, after the rest of this method. The help
  // command is posted behind it and so comes second.
  m_pMainWnd->PostMessage(WM_COMMAND, cmd::startupAction);
  if (commandLine_.help) m_pMainWnd->PostMessage(WM_COMMAND, cmd::helpOnWindow);
  status.Close();
  otherStarts_ = std::make_unique<OtherStarts>(
      [this](const std::string& request) { return answerAtOnce(*this, request); });
  restoreMainWindow(*m_pMainWnd, commandLine_.minimised ? SW_SHOWMINIMIZED : m_nCmdShow);
  return true;
}

int WVGApp::DoMessageBox(const std::string& prompt, UINT type, int helpId, TickBox* tick) {
  return AppMessageBox({.text = prompt, .type = type, .helpId = helpId, .tick = tick});
}

bool WVGApp::ShowTextPasteWarning(bool& notAgain, TXTFormatAmt& kept) {
  return RunImportPasteTextWarning(loadString(texts::pastedFromElsewhere), notAgain, kept);
}

bool WVGApp::HasHelp(int topic) const {
  return manualOn(topic).has_value();
}

void WVGApp::HtmlHelp(int topic) {
  // Topic 0 goes straight to the manual. Otherwise the components are asked in turn, and the first
  // that shows help ends the search.
  if (IDrawComponentManager* const manager = GetAppComponentManager(); manager && topic != 0) {
    for (INubixCmn_Component* const each : manager->GetComponents()) {
      auto* const help = interfaceOf<IComponentHelp>(*each);
      bool isShown = false;
      if (help) com::callPlugin([&] { return isShown = help->ShowHelp(topic), S_OK; });
      if (isShown) return;
    }
  }
  // The argument of value_or is evaluated even when the topic has a page, so the manual must have
  // a place for topic 0.
  ShowHelpPlace(manualOn(topic).value_or(*manualOn(0)));
}

void WVGApp::ShowHelpPlace(const PlaceInManual& place) {
  if (!ShowHelpPage(place.page, place.heading)) ShowWarningById(texts::noHelpOnThis);
}

int WVGApp::ExitInstance() {
  keepPreferences();
  otherStarts_.reset();
  StopOpening();
  FinishLastingTasks();
  tellMoment(Moment::ended);
  pen_ = {};
  return CZozivorApp::ExitInstance();
}

// Runs every minute too, so a failure goes to the log and not into a box.
void WVGApp::keepPreferences() {
  if (const Result written = writePreferences(settingsFile()); !written) {
    logWarning(written.reason());
  }
}

void WVGApp::OnEndSession() {
  tellMoment(Moment::mustEnd);
  keepPreferences();
}

LRESULT WVGApp::ProcessWndProcException(const std::exception& error, const MSG& message) {
  // The base class is asked first, even for an error that then ends in abort. File system errors
  // of the standard library derive from std::system_error and so do not abort.
  const LRESULT answer = CZozivorApp::ProcessWndProcException(error, message);
  // Memory or a disk that fails leaves the drawings whole. Everything else is a fault of the
  // program, and nobody knows what it has damaged: it is a crash, in which copies are made.
  if (!dynamic_cast<const std::bad_alloc*>(&error) &&
      !dynamic_cast<const std::system_error*>(&error)) {
    std::abort();
  }
  troubles_.tellOfFailure(error, message.message);
  return answer;
}

bool WVGApp::OnIdle(long count) {
  const WVGDoc* document = activeView_ ? activeView_->GetDocument() : nullptr;
  const OnscreenText* const text = document ? OnscreenText::of(*document) : nullptr;
  // A modal dialog disables the main window; requests of other starts then wait until it closes,
  // and so does the work put off for rest.
  if (otherStarts_ && m_pMainWnd && m_pMainWnd->IsWindowEnabled()) {
    otherStarts_->carryOut(
        [this](const std::string& request) { return carryOut(*this, *Request::read(request)); });
    if (!CWnd::GetCapture() && !(text && text->isBeingTyped())) doWhatWaitsForRest();
  }
  const bool wantsMore = CZozivorApp::OnIdle(count);
  // doIdleWork stands on the left so that it runs even when the base class wants more; the other
  // way round it would be skipped then.
  return doIdleWork() || wantsMore;
}

// A timer message leads to idle work only while something waits for rest; taskProgress never does.
bool WVGApp::IsIdleMessage(const MSG& message) const {
  // The caret of a text blinks on when the user has stopped typing.
  const bool isTick = message.message == WM_TIMER && !isAnythingWaitingForRest();
  return !isTick && message.message != taskProgress && CZozivorApp::IsIdleMessage(message);
}

bool WVGApp::OpenFile(const std::string& path) {
  return OpenBesideWork(path, {.asTemplate = true});
}
