#include "module/macros/WVBAApp.h"

#include "application/Status.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Folders.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "com/CallSite.h"
#include "com/Events.h"
#include "document/DocumentData.h"
#include "macros/editor/MacroEditor.h"
#include "module/app/Messages.h"
#include "module/app/WPelitrexApp.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/docview/files/Opening.h"
#include "module/frame/CMainFrame.h"
#include "module/macros/Automation.h"
#include "module/macros/DocumentEvents.h"
#include "module/macros/InputBox.h"
#include "module/macros/MacroBench.h"
#include "module/macros/MacroCommands.h"
#include "module/macros/Plugins.h"
#include "module/macros/ProgramEvents.h"
#include "names/texts/macros.h"
#include "windows/HeldKeys.h"
#include "windows/Keys.h"
#include "windows/MessageLoop.h"

using macros::HostedProject;

namespace macros {

Automation& automation() {
  static Automation offered;
  return offered;
}

}  // namespace macros

namespace {

/// F9, held at the start, leaves macros out.
constexpr int skipKey = VK_F1 + 8;

WPelitrexApp& app() {
  return static_cast<WPelitrexApp&>(*g_pVGApp);
}

/// While the user is asked he sees what the macro has done so far.
void showWhatIsDone() {
  if (CMainFrame* frame = g_pVGApp->mainFrame()) frame->OnIdleUpdateCmdUI();
}

int showBox(const std::string& text, int buttons, const std::string& title) {
  const com::WaitingForUser waiting;
  showWhatIsDone();
  return ShowMessageBox({.text = text, .type = UINT(buttons), .caption = title});
}

/// While one of the program's events is told, no other is.
struct Raising {
  int& count;
  explicit Raising(int& count) : count(++count) {}
  ~Raising() { --count; }
};

struct Telling {
  const KeepsOpen keepsOpen;
  std::vector<const WVGDoc*>& all;
  Telling(std::vector<const WVGDoc*>& all, const WVGDoc* document) : keepsOpen(document), all(all) {
    all.push_back(document);
  }
  ~Telling() { all.pop_back(); }
};

std::pair<document::NodeId, document::NodeId> placeIn(const WVGDoc& document) {
  const document::DocumentData& data = document.version().data();
  return {data.activePage, data.activeLayer};
}

std::optional<std::string> askForText(const std::string& text, const std::string& title,
                                      const std::string& preset) {
  const com::WaitingForUser waiting;
  showWhatIsDone();
  InputBox box(text, title, preset);
  return box.DoModal() == IDOK ? std::optional(box.value) : std::nullopt;
}

/// GetObject: null when it is no drawing that can be opened.
ComPtr<IDispatch> openForMacro(const std::string& file) {
  const auto& objectOf = macros::automation().documentOf;
  WVGDoc* document = FindDocumentByPathName(file);
  if (!document) document = OpenFileByType(file);
  return document && objectOf ? objectOf(*document) : nullptr;
}

}  // namespace

WVBAApp& WVBAApp::instance() {
  static WVBAApp host;
  return host;
}

// ---- Start and end

bool WVBAApp::InitVBA(bool force) {
  if (state_ != State::notStarted) return state_ == State::running;
  const bool isWanted = !g_pVGApp->commandLine().noMacros && !isFunctionKeyHeld(skipKey);
  if (isWanted && !force && g_pVGApp->GetAppPrefs().GetDelayLoadVBA()) return false;
  state_ = State::unavailable;
  if (isWanted) start();
  return state_ == State::running;
}

bool WVBAApp::needVBA() {
  if (InitVBA(true)) return true;
  ShowWarningText(loadString(texts::macrosUnavailable));
  return false;
}

void WVBAApp::start() {
  bench_ = std::make_unique<MacroBench>(*this);
  runtime_ = makeRuntime();
  app().setMacroRuntime(this);
  state_ = State::running;
  globals_ = std::make_unique<GlobalDocumentList>(*this);
  globals_->LoadGlobalMacroFiles();
  heard_ = {
      news().documentClosed.listen([this](WVGDoc& document) {
        std::erase(changed_, &document);
        places_.erase(&document);
        std::erase_if(documents_, [&](const auto& each) { return &each->document() == &document; });
        bench_->refresh();
      }),
      news().selectionChanged.listen([this](WVGDoc& document) { RequestDeferredEvent(document); }),
      news().placeChanged.listen([this](WVGDoc& document) { tellPlace(document); }),
      news().stepDone.listen([this](WVGDoc& document, const document::StepNews& step) {
        RequestDeferredEvent(document);
        tellStep(document, step);
      })};
  for (CDocument* document : g_pVGApp->documents())
    addDocument(static_cast<WVGDoc&>(*document), false);
  for (const auto& document : globals_->all()) globalOpened(*document);
  offerMacros(*this);
}

std::unique_ptr<macros::Runtime> WVBAApp::makeRuntime() {
  auto runtime = std::make_unique<macros::Runtime>(macros::Host{
      .print = [this](const std::string& text) { print(text); },
      .messageBox = &showBox,
      .inputBox = &askForText,
      .poll = [this] { return poll(); },
      .doEvents = [this] { handleInput(); },
      .beep = &MessageBeep,
      .openFile = &openForMacro,
      .title = g_pVGApp->GetAppName(),
      .settingsFile = folders::userData() / "MacroSettings.ini",
  });
  if (macros::automation().application)
    runtime->surroundings().addGlobal(macros::automation().application());
  for (const auto& record : macros::automation().records) runtime->surroundings().addRecord(record);
  for (const auto& each : macros::automation().classes)
    runtime->surroundings().addClass(each.type(), each.make);
  return runtime;
}

bool WVBAApp::poll() {
  constexpr std::chrono::seconds shortEnough(1);
  if (!isRunTold_ && std::chrono::steady_clock::now() - runBegan_ > shortEnough) {
    isRunTold_ = true;
    StatusSetMessageText(loadString(texts::macrosRunning));
  }
  return messageLoop::dropInput(bench_ ? bench_->window() : nullptr);
}

void WVBAApp::letUserWork(std::function<bool()> goesOn) {
  const com::WaitingForUser waiting;
  // One wait may begin inside another.
  const auto before = std::exchange(isWaiting_, std::move(goesOn));
  const auto end = app().RunMessageLoop(false);
  isWaiting_ = before;
  // The loops around this one have to end too.
  if (end == WPelitrexApp::LoopEnd::quit) PostQuitMessage(app().m_exitCode);
}

void WVBAApp::stop() {
  if (script) script->stop();
  if (runtime_) runtime_->stop();
}

void WVBAApp::handleInput() {
  const auto watchBefore = std::exchange(watch, [this](MSG& message) {
    const bool isEscape = message.message == WM_KEYDOWN && message.wParam.number() == VK_ESCAPE;
    if (isEscape) stop();
    return false;
  });
  // So that the loop has something to do and does not wait.
  PostMessage({}, WM_USER);
  bool isFirst = true;
  letUserWork([&isFirst] { return std::exchange(isFirst, false); });
  watch = watchBefore;
}

void WVBAApp::ExitVBAHost() {
  heard_.clear();
  documents_.clear();
  globals_.reset();
  bench_.reset();
  runtime_.reset();
  app().setMacroRuntime(nullptr);
  state_ = State::notStarted;
  changed_.clear();
  later_.clear();
  areMacrosNew_ = false;
  areEventsEnabled_ = true;
  isSelectionNewsWaiting_ = false;
  isStartTold_ = false;
  watch = {};
  isWaiting_ = {};
}

// ---- Projects

std::vector<HostedProject*> WVBAApp::projects() const {
  std::vector<HostedProject*> all;
  if (!globals_) return all;
  for (const auto& each : globals_->all()) all.push_back(each.get());
  for (const auto& each : documents_) all.push_back(each.get());
  return all;
}

void WVBAApp::addDocument(WVGDoc& document, bool isOpened) {
  const auto known = [&](const auto& each) { return &each->document() == &document; };
  if (std::ranges::any_of(documents_, known)) return;
  documents_.push_back(std::make_unique<macros::DocumentProject>(*this, document));
  places_[&document] = placeIn(document);
  macros::DocumentProject& project = *documents_.back();
  // What comes from elsewhere is asked about now, before anything of it is looked at.
  if (!project.isOn() && macros::securityLevel() == macros::Level::askForOthers &&
      !isOpeningForMacro()) {
    project.needPermission();
  }
  if (isOpened && !project.isOn()) {
    // Seen when the drawing has appeared.
    doLater([title = project.title()] {
      StatusSetMessageText(filled(loadString(texts::macrosOpenedOff), {title}));
    });
  }
  project.listen();
  if (isOpened && project.isOn() && macros::automation().documentOf)
    fireFor(document, macros::documentOpen, {});
  bench_->refresh();
}

void WVBAApp::projectsChanged() {
  bench_->refresh();
}

void WVBAApp::globalOpened(coVGGlobalDocument& document) {
  document.listen();
  const ComPtr<IDispatch> source(&document.source());
  if (!isStartTold_ || !CanRaiseVBAEvents()) return;
  const Raising raising(raising_);
  fire(source.get(), macros::applicationStart, {}, false);
}

void WVBAApp::globalCloses(coVGGlobalDocument& document) {
  keepTyped();
  const ComPtr<IDispatch> source(&document.source());
  if (!isStartTold_ || !CanRaiseVBAEvents()) return;
  const Raising raising(raising_);
  fire(source.get(), macros::applicationEnd, {}, false);
}

void WVBAApp::listenAnew() {
  if (!areMacrosNew_ || isRunning()) return;
  for (HostedProject* const project : projects()) project->listen();
}

macros::DocumentProject& WVBAApp::projectOf(WVGDoc& document) {
  addDocument(document, false);
  return **std::ranges::find_if(documents_,
                                [&](const auto& each) { return &each->document() == &document; });
}

bool WVBAApp::isOpeningForMacro() const {
  return com::VBAMethodScope::isMethodRunning();
}

// ---- Running

WVBAApp::Running::Running() {
  if (!instance().isRunning()) {
    instance().runBegan_ = std::chrono::steady_clock::now();
    instance().isRunTold_ = false;
  }
  for (CDocument* document : g_pVGApp->documents()) {
    openGroups_.emplace_back(document,
                             static_cast<WVGDoc*>(document)->GetTransactionMgr()->GetOpenGroups());
  }
}

WVBAApp::Running::~Running() {
  if (!instance().isRunning()) {
    instance().SetOptimization(false);
    if (std::exchange(instance().isRunTold_, false)) StatusSetMessageText({});
  }
  // A macro that was stopped may have left some open.
  for (CDocument* document : g_pVGApp->documents()) {
    const auto before =
        std::ranges::find(openGroups_, document, &std::pair<CDocument*, int>::first);
    const int open = before == openGroups_.end() ? 0 : before->second;
    CTransactionMgr& history = *static_cast<WVGDoc*>(document)->GetTransactionMgr();
    while (history.GetOpenGroups() > open) history.EndGroup();
  }
}

void WVBAApp::SetOptimization(bool on) {
  if (std::exchange(CZozivorDoc::s_bVBAOptimization, on) == on) return;
  if (on) {
    for (const CDocument* document : g_pVGApp->documents()) {
      for (CView* view : document->views()) {
        static_cast<WVGView*>(view)->SuspendRedraw();
        static_cast<WVGView*>(view)->GetTransientObjectMgr().HideObjects();
        still_.push_back(view->GetSafeHwnd());
      }
    }
    return;
  }
  for (const HWND view : std::exchange(still_, {})) {
    auto* const open = CWnd::FromHandle<WVGView>(view);
    if (!open) continue;
    open->ResumeRedraw();
    open->GetTransientObjectMgr().ShowObjects();
  }
  news().anythingChanged.tell();
}

macros::Project::Outcome WVBAApp::run(HostedProject& project, const std::string& module,
                                      const std::string& procedure,
                                      std::vector<VARIANT> arguments) {
  // One macro that starts another ends with it.
  if (runtime_->isRunning()) return project.run(module, procedure, std::move(arguments));
  auto outcome = [&] {
    const Running running;
    return project.run(module, procedure, std::move(arguments));
  }();
  // ActiveDocument and its like are nothing then.
  constexpr int notSet = 91;
  if (outcome.fault && outcome.fault->number == notSet && !GetActiveVGDoc())
    outcome.fault->text += ". " + loadString(texts::automationNoDrawing);
  if (outcome.isStopped) StatusSetMessageText(loadString(texts::macrosStopped));
  return outcome;
}

bool WVBAApp::runForUser(HostedProject& project, const std::string& module,
                         const std::string& procedure) {
  keepTyped();
  if (!project.needPermission()) return false;
  const auto outcome = run(project, module, procedure);
  // A macro may have closed the drawing that it stands in.
  const auto all = projects();
  const bool isThere = std::ranges::find(all, &project) != all.end();
  if (outcome.fault) isThere ? tellFault(project, *outcome.fault) : tellFault(*outcome.fault);
  return !outcome.fault && !outcome.isStopped;
}

void WVBAApp::tellFault(const macros::Fault& fault) {
  showWhatIsDone();
  ShowWarningText(filled(loadString(texts::macrosFault),
                         {fault.module, std::to_string(fault.at.line), fault.text}));
}

void WVBAApp::tellFault(HostedProject& project, const macros::Fault& fault) {
  showWhatIsDone();
  const std::string question =
      filled(loadString(texts::macrosFaultAndPlace),
             {project.title(), fault.module, std::to_string(fault.at.line), fault.text});
  if (AfxMessageBox(question, MB_YESNO | MB_ICONEXCLAMATION) == IDYES)
    bench_->showFault(project, fault);
}

void WVBAApp::EndScriptWith(const std::string& text, int helpId) {
  constexpr int ofMessages = 8230;
  if (script && com::VBAMethodScope::isMethodRunning())
    throw com::Error(com::basicError(1000), text, {}, helpId ? helpId : ofMessages);
}

// ---- The editor

void WVBAApp::ShowVBAEditor() {
  if (needVBA()) bench_->show();
}
void WVBAApp::showInEditor(HostedProject& project, const std::string& module, int line) {
  bench_->showPlace(project, module, line);
}
bool WVBAApp::isEditorOpen() const {
  return bench_ && bench_->isOpen();
}
HWND WVBAApp::editorWindow() const {
  return isEditorOpen() ? bench_->window()->GetSafeHwnd() : HWND();
}
void WVBAApp::closeEditor() {
  if (bench_) bench_->close();
}
void WVBAApp::keepTyped() {
  if (bench_) bench_->keepTyped();
}
void WVBAApp::print(const std::string& text) {
  if (bench_) bench_->print(text);
}

// ---- Events

bool WVBAApp::IsDesignMode() const {
  return g_pVGApp->GetAppPrefs().GetDesignMode() || raising_ > 0;
}

void WVBAApp::ToggleDesignMode() {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  preferences.SetDesignMode(!preferences.GetDesignMode());
}

bool WVBAApp::CanRaiseVBAEvents() const {
  return areEventsEnabled_ && !IsDesignMode();
}

/// A handler may unload the file that one of them belongs to.
std::vector<ComPtr<IDispatch>> WVBAApp::listeners() const {
  std::vector<ComPtr<IDispatch>> sources;
  if (const auto& application = macros::automation().application) sources.push_back(application());
  if (globals_) {
    for (const auto& each : globals_->all()) sources.push_back(ComPtr(&each->source()));
  }
  return sources;
}

bool WVBAApp::fireFor(WVGDoc& document, int event, const std::vector<VARIANT>& arguments,
                      bool isQuestion) {
  if (!CanRaiseVBAEvents() || isTellingOf(document) || !macros::automation().documentOf)
    return false;
  const ComPtr<IDispatch> object = macros::automation().documentOf(document);
  const Telling telling(toldOf_, &document);
  return fire(object.get(), event, arguments, isQuestion);
}

bool WVBAApp::tellProgram(const WVGDoc* document, int event, const std::vector<VARIANT>& arguments,
                          bool isQuestion) {
  const Telling telling(toldOf_, document);
  const Raising raising(raising_);
  return std::ranges::any_of(listeners(), [&](const auto& source) {
    return fire(source.get(), event, arguments, isQuestion);
  });
}

void WVBAApp::tellStep(WVGDoc& document, const document::StepNews& step) {
  const macros::Automation& objects = macros::automation();
  if (step.phase != document::Phase::done || !objects.documentOf || !objects.nodeOf) return;
  const ComPtr<IDispatch> object = objects.documentOf(document);
  const com::WEventSinkList* const sinks = object->events();
  const auto isHeard = [&](int event) { return sinks->isHeard(event); };
  for (const macros::DocumentNews& each : macros::newsOf(step, isHeard)) {
    std::vector<VARIANT> arguments;
    if (each.node) {
      // A handler may have deleted it.
      const WNodeHandle node = document.handle(each.node);
      if (!node) continue;
      arguments.push_back(objects.nodeOf(document, node));
    }
    if (!each.node || each.event == macros::shapeChange) arguments.push_back(each.number);
    fireFor(document, each.event, arguments);
  }
}

void WVBAApp::tellPlace(WVGDoc& document) {
  const auto now = placeIn(document);
  const auto before = std::exchange(places_[&document], now);
  const bool isPage = now.first != before.first;
  const WNodeHandle node = document.handle(isPage ? now.first : now.second);
  if (now == before || !node || !macros::automation().nodeOf) return;
  fireFor(document, isPage ? macros::pageActivate : macros::layerActivate,
          {macros::automation().nodeOf(document, node)});
}

/// True when a handler forbids what is about to happen.
bool WVBAApp::fire(IDispatch* source, int event, const std::vector<VARIANT>& arguments,
                   bool isQuestion) {
  com::WEventSinkList* const sinks = source ? source->events() : nullptr;
  if (!sinks || !sinks->isHeard(event)) return false;
  bool isForbidden = false;
  attempt([&] {
    if (isQuestion)
      isForbidden = sinks->isCancelled(event, arguments);
    else
      sinks->raise(event, arguments);
  });
  return isForbidden;
}

void WVBAApp::attempt(const std::function<void()>& work) {
  std::optional<macros::Fault> fault;
  {
    const Running running;
    // Plug-ins hear too while no macro can run.
    if (!runtime_) runtime_ = makeRuntime();
    fault = runtime_->attempt(work);
  }
  if (fault) tellFault(*fault);
}

std::vector<VARIANT> WVBAApp::FireEvent(int event, std::vector<VARIANT> arguments) {
  if (event == macros::applicationStart) isStartTold_ = true;
  if (event == macros::applicationEnd) isStartTold_ = false;
  if (!CanRaiseVBAEvents()) return arguments;
  for (const auto& source : listeners()) {
    com::WEventSinkList* const sinks = source->events();
    if (!sinks || !sinks->isHeard(event)) continue;
    const Raising raising(raising_);
    attempt([&] { arguments = sinks->raise(event, std::move(arguments)); });
  }
  return arguments;
}

bool WVBAApp::hear(const Announcement& announcement) {
  using enum Occasion;
  const Occasion occasion = announcement.occasion;
  if (occasion == maySave || occasion == mayClose || occasion == mayQuit) keepTyped();
  listenAnew();
  // A drawing that brings macros is reason enough to begin.
  const bool isNew = occasion == opened || occasion == created;
  if (isNew && macros::DocumentProject::hasMacros(*announcement.document)) InitVBA(false);
  WVGDoc* const document = announcement.document;
  if (occasion == closing) documentCloses.tell(*document);
  if (state_ == State::running) {
    if (isNew) addDocument(*document, true);
    if (occasion == saving) projectOf(*document).saveBegins();
    if (occasion == saved) {
      projectOf(*document).saveEnded();
      // It may have another name now.
      bench_->refresh();
    }
    if (occasion == reverted) {
      projectOf(*document).load();
      bench_->refresh();
    }
  }
  // Nobody may quit while changed macros can't be saved, unless he wants it so.
  if (occasion == mayQuit && globals_ && !globals_->CloseAll()) return false;
  if (occasion == quitting) {
    FireEvent(macros::applicationEnd);
    pluginManager().StopAll();
    return true;
  }
  if (!CanRaiseVBAEvents()) return true;

  // Numbers of the same situation: for the program, for the drawing.
  struct Numbers {
    int application;
    int document;
  };
  static const std::map<Occasion, Numbers> numbers{
      {mayClose, {1, 1}},   {maySave, {2, 2}},     {mayPrint, {3, 3}},   {mayExport, {4, 4}},
      {mayQuit, {5, 0}},    {opened, {6, 0}},      {created, {7, 0}},    {closing, {8, 6}},
      {reverted, {8, 6}},   {saving, {9, 7}},      {saved, {10, 8}},     {printing, {11, 9}},
      {printed, {12, 10}},  {exporting, {13, 11}}, {exported, {14, 12}}, {windowActivated, {15, 0}},
      {windowLeft, {16, 0}}};
  const auto heard = numbers.find(occasion);
  if (heard == numbers.end()) return true;
  const Numbers number = heard->second;
  const macros::Automation& objects = macros::automation();
  const ComPtr<IDispatch> object =
      document && objects.documentOf ? objects.documentOf(*document) : nullptr;

  std::vector<VARIANT> own;
  if (occasion == saving || occasion == saved) own = {announcement.flag, announcement.file};
  if (occasion == exporting || occasion == exported)
    own = {announcement.file, std::int32_t(announcement.filter), announcement.flag};
  std::vector<VARIANT> all = own;
  if (occasion == opened) all = {announcement.file};
  if (occasion == created) all = {!announcement.file.empty(), announcement.file, announcement.flag};
  if (occasion == windowActivated || occasion == windowLeft)
    all = {objects.windowOf ? VARIANT(objects.windowOf(*announcement.view)) : VARIANT::nothing()};
  if (document) all.insert(all.begin(), object ? VARIANT(object) : VARIANT::nothing());

  const bool isQuestion = occasion <= mayQuit;
  if (tellProgram(document, number.application, all, isQuestion)) return false;
  return number.document == 0 || !fireFor(*document, number.document, own, isQuestion);
}

void WVBAApp::RequestDeferredEvent(WVGDoc& changed) {
  if (!CanRaiseVBAEvents() || isTellingOf(changed)) return;
  isSelectionNewsWaiting_ = true;
  if (std::ranges::find(changed_, &changed) == changed_.end()) changed_.push_back(&changed);
}

bool WVBAApp::DoIdle(Idle kind) {
  if (!later_.empty() && !isRunning()) {
    const auto work = std::move(later_.front());
    later_.erase(later_.begin());
    work();
    return true;
  }
  if (areMacrosNew_ && !isRunning()) {
    listenAnew();
    areMacrosNew_ = false;
    offerMacros(*this);
  }
  if (kind != Idle::periodic || !CanRaiseVBAEvents() || isRunning()) return false;
  // A handler may close one of them.
  while (!changed_.empty() && macros::automation().documentOf) {
    WVGDoc& document = *changed_.back();
    changed_.pop_back();
    fireFor(document, macros::documentChange, {});
  }
  changed_.clear();
  if (std::exchange(isSelectionNewsWaiting_, false)) FireEvent(macros::selectionChange);
  return false;
}
